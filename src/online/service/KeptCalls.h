#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/SaveChanges.h"
#include "engine/base/Guid.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"

// Calls that must arrive even if the connection breaks or the program ends, such as what a fight has brought to other
// players. They stay in the player's save until the service has answered. Include this header in sources only.
class KeptCalls : public engine::Tracked {
public:
    static KeptCalls& Own();
    // A call that was sent again has brought the player points in a league.
    static inline Event<const std::string& /*league*/> OnPointsArrivedEvent;
    // Registers kinds of calls. Calls of other kinds can't be sent again.
    template <class... Calls>
    static bool Learn() {
        return (Kinds().emplace(Calls::Way.path, &SendAgain<Calls>), ...), true;
    }
    ~KeptCalls() { ExpireMark(); }

    template <class Call>
    void Ask(const Call& call, WhoAsks<typename Call::Reply> who = {}) {
        kept_.push_back({NewGuid(), std::string(Call::Way.path), engine::ToJson(call)});
        SaveChanges::Changed(SaveChanges::PROGRESSION);
        Send(call, kept_.back().id, std::move(who));
    }
    // Keeps a call for the next run of the game, which sends it unless Drop was called.
    template <class Call>
    void Hold(const Call& call) {
        kept_.push_back({NewGuid(), std::string(Call::Way.path), engine::ToJson(call), true});
        SaveChanges::Changed(SaveChanges::PROGRESSION);
    }
    void Drop();
    template <class Call>
    std::vector<Call> Waiting() const {
        std::vector<Call> calls;
        for (const Kept& one : kept_)
            if (!one.isHeld && one.path == Call::Way.path) calls.push_back(engine::FromJson<Call>(one.call).Or({}));
        return calls;
    }
    void Update();  // sends due calls again; call it often
    void Load(const std::string& saved);
    std::string Pack() const;

private:
    struct Kept {
        std::string id, path;
        engine::Json call;
        bool isHeld = false;
        FIELDS(id, path, call, isHeld)
    };
    template <class Call>
    void Send(const Call& call, const std::string& id, WhoAsks<typename Call::Reply> who) {
        TryAgainIn(60);
        auto answered = [this, id, who](auto& now) {
            // An unreadable reply counts as an answer, because a retry would bring the same one.
            const bool isAnswered = now.Error().err_code == OBException::Unreadable;
            now.IsLost() && !isAnswered ? TryAgainIn(3) : Forget(id);
            who.Tell(now);
        };
        AskService(call, {this, answered}, id);
    }
    using Again = void (*)(KeptCalls&, const Kept&);
    static std::map<std::string, Again>& Kinds();  // how to send each kind of call again, by its path
    template <class Call>
    static void SendAgain(KeptCalls& all, const Kept& one) {
        auto call = engine::FromJson<Call>(one.call);
        if (!call) return all.Forget(one.id);
        // The player may have a new name since the call was kept.
        engine::ForEachField(*call, []<class T>(std::string_view, T& field) {
            if constexpr (std::is_same_v<T, UserId>) field = QV_SignedIn::Me();
        });
        WhoAsks<typename Call::Reply> who;
        if constexpr (requires { call->league_id; })
            who = {&all, [league = call->league_id](auto& now) {
                       if (now && !league.empty()) OnPointsArrivedEvent(league);
                   }};
        all.Send(*call, one.id, std::move(who));
    }
    void TryAgainIn(int seconds);
    void Forget(const std::string& id);

    std::vector<Kept> kept_;
    double nextTry_ = 0;
};
