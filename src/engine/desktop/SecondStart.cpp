#include "engine/desktop/SecondStart.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace engine::SecondStart {
namespace {

int listener = -1;

// The address of the running game's socket. It may have only 107 characters, and the folder's path may be longer. So
// the address names the folder by its file descriptor.
class Door {
public:
    explicit Door(const std::string& folder) : folder_(open(folder.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {
        fmt::format_to_n(address_.sun_path, sizeof address_.sun_path - 1, "/proc/self/fd/{}/running.socket", folder_);
    }
    Door(const Door&) = delete;
    ~Door() { close(folder_); }
    const char* Name() const { return address_.sun_path; }
    const sockaddr* Address() const { return reinterpret_cast<const sockaddr*>(&address_); }
    static constexpr socklen_t Size = sizeof(sockaddr_un);

private:
    int folder_;
    sockaddr_un address_{AF_UNIX, {}};
};

int Socket() { return socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0); }

}  // namespace

void Listen(const std::string& folder) {
    Door door(folder);
    listener = Socket();
    unlink(door.Name());  // removes the socket of an earlier game
    if (bind(listener, door.Address(), door.Size)) Log::Warn("SecondStart", "a second start can't be heard");
}

bool Tell(const std::string& folder, const Call& call, double patience) {
    Door door(folder);
    int speaker = Socket();
    // The system gives this socket a name, so that the game can answer.
    const sockaddr_un any{AF_UNIX, {}};
    bind(speaker, reinterpret_cast<const sockaddr*>(&any), sizeof any.sun_family);
    std::string text = call.screen + '\n' + call.token;
    bool told = sendto(speaker, text.data(), text.size(), MSG_NOSIGNAL, door.Address(), door.Size) >= 0;
    pollfd answer{speaker, POLLIN, 0};
    bool taken = told && poll(&answer, 1, int(patience * 1000)) > 0;
    close(speaker);
    return taken;
}

bool IsHeard(const std::string& folder) {
    Door door(folder);
    int speaker = Socket();
    bool heard = connect(speaker, door.Address(), door.Size) == 0;
    close(speaker);
    return heard;
}

std::optional<Call> Heard() {
    char text[4096];
    sockaddr_un from{};
    socklen_t length = sizeof from;
    auto caller = reinterpret_cast<sockaddr*>(&from);
    ssize_t size = listener < 0 ? -1 : recvfrom(listener, text, sizeof text, 0, caller, &length);
    if (size < 0) return {};
    sendto(listener, "taken", 5, MSG_NOSIGNAL, caller, length);
    std::string_view words(text, std::size_t(size));
    std::size_t end = std::min(words.find('\n'), words.size());
    return Call{std::string(words.substr(0, end)), std::string(words.substr(std::min(end + 1, words.size())))};
}

std::string Token() {
    for (const char* name : {"XDG_ACTIVATION_TOKEN", "DESKTOP_STARTUP_ID"})
        if (const char* token = std::getenv(name); token && *token) return token;
    return {};
}

void Become(const Call& call) {
    setenv("XDG_ACTIVATION_TOKEN", call.token.c_str(), 1);
    std::string program = Files::Program(), argument = "--screen=" + call.screen;
    execl(program.c_str(), program.c_str(), argument.c_str(), nullptr);
}

}  // namespace engine::SecondStart
