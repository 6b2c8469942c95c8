#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"

namespace engine {

// Lines of text to and from a server, beside the game: what comes is told on the main thread, at the start of a frame,
// and nothing more once this is gone.
class TcpLines : public Tracked {
public:
    static constexpr std::size_t LongestLine = 4096;  // a longer one ends the connection

    TcpLines(const std::string& host, int port);  // connects at once
    ~TcpLines();
    TcpLines(const TcpLines&) = delete;

    void Send(std::string_view line);  // lost unless the connection stands
    static void WaitInFrame();         // for what servers say next, as Http::SetFrameWait says: most lines are answered

    Event<> OnOpened;
    Event<const std::string&> OnLine;
    Event<const std::string& /*why*/> OnClosed;  // also when it never opened

private:
    struct Link;
    std::shared_ptr<Link> link_;
};

}  // namespace engine

using engine::TcpLines;
