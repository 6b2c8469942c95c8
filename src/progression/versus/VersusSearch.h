#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_User;
struct VersusBout;

// Looks for an opponent: somebody whose robots are about as strong as the player's, with what the service keeps of
// them. Who is not found in time is made up.
class VersusSearch : public engine::Tracked {
public:
    enum class State { Idle, Running, Found, Failed };

    ~VersusSearch() { ExpireMark(); }

    void Begin(const VersusBout& bout, bool isDeathSquad);
    void Cancel() { RenewMark(), state_ = State::Idle; }  // answers that still come are not heard
    State Now() const { return state_; }
    bool IsUnknown() const { return isUnknown_; }  // nobody else has the name that was asked for
    const Ptr<QV_User>& User() const { return user_; }
    const std::string& Summary() const { return summary_; }  // of his robots; empty for the service's own players

    static TextMap Query(const VersusBout& bout);  // empty for a team that no rule fits

private:
    void AskFor(const std::string& userName);
    void AskForNamed(const std::string& name);
    void OnFound(Ptr<QV_User> user);
    void TakeBot(bool isExchange = false);

    State state_ = State::Idle;
    std::string summary_;
    Ptr<QV_User> user_;
    bool isBotAsked_ = false, isNamed_ = false, isUnknown_ = false;
};
