#include "fight/match/Fight.h"

#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/fighter/Contender.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"

struct Fight::Parts {
    FightSetup setup;
    FightRounds rounds{FightDataCollection::Current()->GetFightInfo(setup.matchType)};
    ZELTTagManager teams;
    std::unique_ptr<FightRules> rules = FightRules::Of(setup.matchType);
    CommentaryMemory commentary;
};

namespace {

std::unique_ptr<Fight>& Last() {
    // Never destroyed, because other objects may still use it while the program exits.
    static auto* last = new std::unique_ptr<Fight>;
    return *last;
}
const bool fightResets = (engine::OnReset([] { Last().reset(); }), true);

}  // namespace

Fight::Fight(const FightSetup& asked)
    : parts_(new Parts{asked}),
      setup(parts_->setup),
      rounds(parts_->rounds),
      teams(parts_->teams),
      rules(*parts_->rules),
      commentary(parts_->commentary) {}
Fight::~Fight() = default;

Fight& Fight::Current() {
    if (!Last()) Last() = std::make_unique<Fight>(FightSetup());
    return *Last();
}

void Fight::Prepare(const FightSetup& setup, const Contenders& player, const Contenders& opponent) {
    Last() = std::make_unique<Fight>(setup);
    ZELTTagManager& teams = Last()->teams;
    teams.InitPlayerTagTeam(player);
    teams.InitOpponentTagTeam(opponent);
    CharacterDetails::TellApart(teams.OpponentTagTeam()->PlayerDetails(), teams.PlayerTagTeam()->PlayerDetails());
}

void Fight::Prepare(const FightSetup& setup, const Robots& player, const Robots& opponent) {
    Prepare(setup, Contender::Alone(player), Contender::Alone(opponent));
}

bool Fight::IsDecidedBy(eRobotType winner) const {
    return !rounds.info.IsBestOfNRoundMatch() || rounds.checkBestOfNWinlooseCondition(winner) != eRobotType::NONE;
}

bool Fight::IsWonInRing() const {
    return stage == Stage::On && IsDecidedBy(eRobotType::USER_ROBOT) &&
           (rules.FallsAtZero() ? teams.AreAllDead(eRobotType::OPPONENT_ROBOT) : rules.IsWon());
}

void Fight::End(bool won) {
    if (std::exchange(hasEnded_, true)) return;
    if (stage != Stage::Left) stage = Stage::Decided;
    hasPlayerWon = won;
    if (m_fightTime > 0) m_fightTime = float(Time::Now()) - m_fightTime;
    Log::Debug("Fight", "{} after {:.0f} seconds and {} special moves", won ? "won" : "lost", m_fightTime,
               specialsDone);
    OnEnded(*this);
}
