#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_User;
struct VersusBout;

// Searches for an opponent whose robots are about as strong as the player's. If nobody is found, the opponent may be a
// bot.
class VersusSearch : public engine::Tracked {
public:
    enum class State { Idle, Running, Found, Failed };

    ~VersusSearch() { ExpireMark(); }

    void Begin(const VersusBout& bout, bool isDeathSquad);
    void Cancel() { RenewMark(), state_ = State::Idle; }
    State Now() const { return state_; }
    bool IsUnknown() const { return isUnknown_; }  // no other player has the requested name
    const Ptr<QV_User>& User() const { return user_; }
    const std::string& Summary() const { return summary_; }  // robots that the last player found has uploaded; or empty

    // Empty for a team that no rule of the service fits.
    static TextMap Query(const VersusBout& bout);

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
