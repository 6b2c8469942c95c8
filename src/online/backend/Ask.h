#pragma once
#include <functional>
#include <optional>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "engine/scene/Routine.h"
#include "online/backend/CallFields.h"
#include "online/backend/OBException.h"

// Sends a call to the online service and reports the answer to the caller. Include this header in sources only.
//
//   AskService(CreditWallet{Me(), amounts}, {this, [this](auto& now) { if (now) Show(*now); }});
//
// The answer comes exactly once, in a later frame, even if the call is refused, the network is down or the player has
// signed out. If `this` is destroyed first, the callback isn't called, but the call still runs and updates the game's
// records.

template <class Reply>
class ServiceAnswer {
public:
    ServiceAnswer(Reply reply) : reply_(std::move(reply)) {}
    ServiceAnswer(OBException error) : error_(std::move(error)) {}

    explicit operator bool() const { return reply_.has_value(); }
    const Reply& operator*() const& { return reply_.value(); }
    Reply operator*() && { return std::move(reply_).value(); }
    const Reply* operator->() const { return &reply_.value(); }
    const OBException& Error() const { return error_; }
    bool IsRefused() const { return !reply_ && !error_.IsLost(); }
    bool IsLost() const { return !reply_ && error_.IsLost(); }  // the call may have worked: retry it with the same id

private:
    std::optional<Reply> reply_;
    OBException error_;
};

// The callback for an answer. It isn't called once the object that owns it is destroyed.
template <class Reply>
class WhoAsks {
public:
    WhoAsks() = default;
    template <std::derived_from<engine::Tracked> T, std::invocable<const ServiceAnswer<Reply>&> F>
    WhoAsks(T* owner, F hear) : hear_(owner, std::move(hear)) {}
    WhoAsks(engine::Callback<bool> done) : hear_([done](const ServiceAnswer<Reply>& answer) { done(bool(answer)); }) {}
    void Tell(const ServiceAnswer<Reply>& answer) const { hear_(answer); }

private:
    engine::Callback<const ServiceAnswer<Reply>&> hear_;
};

struct ServiceGate {
    using Ended = std::function<void(const engine::Json* reply, const OBException&)>;
    static void Send(BaseRequest request, const ServiceCall& way, bool isWhole, const Ended& ended);
    static OBException Unreadable(const std::string& path, const std::string& why);
    // The part of the reply that holds the answer. Throws if it is missing, or if the field `needed` is.
    static const engine::Json& Answer(const engine::Json& reply, const ServiceCall& way, std::string_view needed = {});

    template <class Call>
    static ServiceAnswer<typename Call::Reply> Read(const std::string& path, const engine::Json& reply) try {
        std::string_view needed;
        if constexpr (Call::Way.answer.empty()) needed = callfields::Needed<Call>();
        if constexpr (requires { Call::NullIsEmpty; })
            if (reply.Has(Call::Way.answer) && !reply[Call::Way.answer]) return typename Call::Reply{};
        typename Call::Reply answer{};
        auto read = engine::ReadJson(Answer(reply, Call::Way, needed), answer);
        if (!read) return Unreadable(path, read.Error());
        if constexpr (engine::fields::IsPtr<typename Call::Reply>::value)
            if (!answer) return Unreadable(path, "it holds nothing");
        return answer;
    } catch (const std::runtime_error& lack) {
        return Unreadable(path, lack.what());
    }
    template <class Call>
    static ServiceAnswer<typename Call::Reply> Understand(const OBException& error) {
        if constexpr (requires { Call::Nothing; })
            if (error.err_code == Call::Nothing) return typename Call::Reply{};
        if constexpr (requires { Call::NothingInWords; })
            if (error.err_str == Call::NothingInWords) return typename Call::Reply{};
        return error;
    }
};

// To retry a call, pass its `id` again: the service recognises it, even from an earlier run of the game. Without an
// `id`, the call is a new one.
template <class Call>
void AskService(const Call& call, WhoAsks<typename Call::Reply> who = {}, const std::string& id = "") {
    BaseRequest request{.type = Call::Way.type, .path = std::string(Call::Way.path), .id = id};
    bool isWhole = callfields::Write(call, request);
    if constexpr (requires { call.Address(); }) request.address = call.Address();
    if constexpr (requires { call.Body(); }) request.json = call.Body();
    auto ended = [call, who, path = request.path](const engine::Json* reply, const OBException& error) {
        auto answer = reply ? ServiceGate::Read<Call>(path, *reply) : ServiceGate::Understand<Call>(error);
        if constexpr (requires { call.IsAnsweredBy(*answer); })
            if (answer && !call.IsAnsweredBy(*answer))
                answer = ServiceGate::Unreadable(path, "it doesn't fit the question");
        if constexpr (requires { call.Keep(*answer); })
            if (answer) call.Keep(*answer);
        if constexpr (requires { call.KeepRefusal(error); })
            if (answer.IsRefused()) call.KeepRefusal(error);
        who.Tell(answer);
    };
    ServiceGate::Send(std::move(request), Call::Way, isWhole, ended);
}

// Asks the service from a routine, which continues when the answer is there:
//
//   Asking lock(AcquireClanLock::Own(key, 60));
//   co_await lock;
//   if (*lock) ...
template <class Call>
class Asking : public engine::Tracked {
public:
    using Answer = ServiceAnswer<typename Call::Reply>;
    explicit Asking(const Call& call, const std::string& id = "") {
        AskService(call, {this, [this](const Answer& answer) { answer_ = answer; }}, id);
    }
    ~Asking() { ExpireMark(); }
    Asking(const Asking&) = delete;

    const Answer& operator*() const { return answer_.value(); }
    const Answer* operator->() const { return &answer_.value(); }

    struct Wait {
        const std::optional<Answer>& answer;
        bool await_ready() const { return answer.has_value(); }
        void await_suspend(Routine::Handle routine) const {
            engine::detail::Suspend(routine, engine::detail::WaitKind::Condition, 0,
                                    [&answer = answer] { return answer.has_value(); });
        }
        void await_resume() const {}
    };
    Wait operator co_await() & { return {answer_}; }
    Wait operator co_await() && = delete;  // only a named object can be awaited: see compiler.md

private:
    std::optional<Answer> answer_;
};
