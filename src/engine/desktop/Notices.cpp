#include "engine/desktop/Notices.h"

#include <list>

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/desktop/Bus.h"

namespace engine::Notices {

Event<const std::string&, const std::string&> OnClick;

namespace {

constexpr const char *Service = "org.freedesktop.Notifications", *Path = "/org/freedesktop/Notifications";

struct Shown {
    std::string screen, token;
    std::uint32_t id = 0;  // given by the desktop; 0 until it has answered
};
std::list<Shown> all;

Shown* Find(std::uint32_t id) {
    for (Shown& shown : all)
        if (shown.id == id) return &shown;
    return nullptr;
}

// A C library calls the next functions, and exceptions must not pass through it.
int Answered(sd_bus_message* answer, void* data, sd_bus_error*) {
    auto shown = static_cast<Shown*>(data);
    if (sd_bus_message_read(answer, "u", &shown->id) > 0) return 0;
    const sd_bus_error* error = sd_bus_message_get_error(answer);
    Log::Info("Notices", "the desktop shows none: {}", error && error->message ? error->message : "no answer");
    all.remove_if([shown](const Shown& other) { return &other == shown; });
    return 0;
}

int Told(sd_bus_message* signal, void*, sd_bus_error*) {
    std::uint32_t id = 0;
    const char* text = "";
    bool closed = sd_bus_message_is_signal(signal, Service, "NotificationClosed");
    if (sd_bus_message_read(signal, closed ? "u" : "us", &id, &text) < 0) return 0;
    Shown* shown = Find(id);
    if (!shown) return 0;  // the notification belongs to another program, or was cleared
    if (closed) all.remove_if([id](const Shown& other) { return other.id == id; });
    else if (sd_bus_message_is_signal(signal, Service, "ActivationToken")) shown->token = text;
    else if (sd_bus_message_is_signal(signal, Service, "ActionInvoked"))
        MainThread::Post([clicked = *shown] { OnClick(clicked.screen, clicked.token); });
    return 0;
}

sd_bus* Connection() {
    static const Bus bus = [] {
        Bus opened = OpenBus(sd_bus_open_user);
        if (opened)
            sd_bus_match_signal_async(opened.get(), nullptr, Service, Path, Service, nullptr, Told, nullptr, nullptr);
        return opened;
    }();
    return bus.get();
}

// Escapes the markup that desktops allow in the text of a notification.
std::string Plain(const std::string& text) {
    std::string plain;
    for (char c : text) plain += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
    return plain;
}

}  // namespace

bool Show(const Notice& notice) {
    if (!Connection()) return false;
    Shown& shown = all.emplace_back(notice.screen);
    int sent = sd_bus_call_method_async(Connection(), nullptr, Service, Path, Service, "Notify", Answered, &shown,
                                        "susssasa{sv}i", "Iron Night", 0, "iron-night", notice.title.c_str(),
                                        Plain(notice.text).c_str(), 2, "default", "", 1, "desktop-entry", "s",
                                        "iron-night", notice.stays ? 0 : -1);
    if (sent < 0) all.pop_back();
    return sent >= 0;
}

void Handle() {
    if (all.empty()) return;
    while (sd_bus_process(Connection(), nullptr) > 0) continue;
}

void Clear() {
    std::erase_if(all, [](const Shown& shown) {
        return shown.id && sd_bus_call_method_async(Connection(), nullptr, Service, Path, Service, "CloseNotification",
                                                    nullptr, nullptr, "u", shown.id) >= 0;
    });
}

bool Wait(double seconds) { return sd_bus_wait(Connection(), std::uint64_t(seconds * 1e6)) > 0; }
int Count() { return int(all.size()); }

}  // namespace engine::Notices
