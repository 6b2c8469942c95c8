/*
 * Manages the handlers of an event. A change builds a new list and puts it into list_, while
 * Event's call operator holds the list it is going through by a shared pointer of its own.
 * Handlers of destroyed subscribers are skipped there and dropped by the next Append.
 */
#include "engine/base/Event.h"

#include "engine/base/Log.h"

namespace engine {

void ReportHandlerError() { Log::Exception("Event", "a handler failed"); }

Handlers::~Handlers() = default;

// Makes a new list instead of changing the old one, because the event may be going through that one right now.
void Handlers::Append(Handler handler) {
    auto next = std::make_shared<List>();
    if (list_) {
        next->reserve(list_->size() + 1);
        for (const Handler& old : *list_)
            if (!old.IsOver()) next->push_back(old);
    }
    next->push_back(std::move(handler));
    list_ = std::move(next);
}

void Handlers::Append(const Tracked* subscriber, void (*call)(), void* object, const Method& method) {
    Handler handler{.call = call, .object = object, .method = method, .subscriber = subscriber};
    // Without a subscriber the mark stays empty, which IsOver ignores.
    if (subscriber) handler.alive = subscriber->AliveMark();
    Append(std::move(handler));
}

void Handlers::Append(const Tracked* subscriber, void (*call)(), Function* function) {
    // Takes ownership before anything else can throw. Unlike the overload above, this one needs a
    // subscriber that isn't null.
    std::shared_ptr<Function> kept(function);
    Append(
        Handler{.call = call, .subscriber = subscriber, .alive = subscriber->AliveMark(), .function = std::move(kept)});
}

void Handlers::RemoveLast(const Tracked* subscriber, const Method& method) {
    if (!list_) return;
    // Goes backwards to find the latest match first.
    for (std::size_t i = list_->size(); i-- > 0;) {
        const Handler& handler = (*list_)[i];
        if (handler.subscriber != subscriber || handler.method != method) continue;
        auto next = std::make_shared<List>(*list_);
        next->erase(next->begin() + std::ptrdiff_t(i));
        list_ = std::move(next);
        return;
    }
}

void Handlers::RemoveAll(const Tracked* subscriber) {
    if (!list_) return;
    auto next = std::make_shared<List>(*list_);
    // A null subscriber matches all free functions.
    std::erase_if(*next, [&](const Handler& handler) { return handler.subscriber == subscriber; });
    list_ = std::move(next);
}

bool Handlers::HasHandlers() const {
    if (!list_) return false;
    // A list can consist of expired handlers only, so its size doesn't answer the question.
    for (const Handler& handler : *list_)
        if (!handler.IsOver()) return true;
    return false;
}

}  // namespace engine
