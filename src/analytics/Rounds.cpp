#include "analytics/Fights.h"
#include "core/BoostTypes.h"
#include "core/GameTypes.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"

namespace QVA {
namespace {

bool IsInEvent() { return MapPosition::Mode() == eGameMode::PVE_EVENT && MapPosition::Current().m_PvEEvent; }
const char* SmallYesNo(bool value) { return value ? "yes" : "no"; }

Currency PaidInBreak() {
    const Fight& fight = Fight::Current();
    auto offers = FightDataCollection::Current();
    Currency paid(eCurrency::Gold, 0);
    auto add = [&paid](const Currency& price) { paid = {price.Type, paid.Amount + price.Amount}; };
    const ZELTTagTeam* team = fight.teams.PlayerTagTeam();
    const Ptr<CharacterDetails> robot = team ? team->OnFloor() : nullptr;
    for (const RarityBasedCost& repair : offers->m_HealthReviveCostRarityBased)
        if (fight.isHealEquipped && robot && repair.m_CharRairty == robot->m_characterRarity) add(repair.m_Currency);
    if (fight.IsRoundBasedBoostEquipped) add(offers->m_BoostCost);
    return paid;
}

// Timed rounds of the default story are reported like those of a tour: "SEO1..." becomes "TDefault_ACT1...".
Places AsOfTour(Places places) {
    const std::string& place = places.At(0);
    return place.starts_with("SEO") ? places.Set(0, "TDefault_ACT" + place.substr(3)) : places;
}

void SendRound(const std::string& name, Places places, bool isLate) {
    const Fight& fight = Fight::Current();
    int round = fight.rounds.m_currentRoundNumber;
    places.Set(16, round).Set(17, round > 1 ? SmallYesNo(!isLate) : "");
    places.Set(20, SmallYesNo(fight.IsRoundBasedBoostEquipped));
    if (fight.IsRoundBasedBoostEquipped) places.Set(21, FightDataCollection::Current()->m_BoostToPurchase);
    Currency paid = PaidInBreak();
    if (paid.Amount <= 0) return Send(name, places);
    SendText(name, places.Set(25, "Sink").Text(), {paid.Type, paid.Amount});
}

Places Duel() {
    return Places({{0, "1V1"}, {1, GetCharacterInfo1(At(MyTeam(), 0))}, {2, GetCharacterInfo1(At(TheirTeam(), 0))}},
                  Places::Record);
}

}  // namespace

void TellRoundStart(bool isLate) {
    if (Fight::Current().rounds.info.IsBestOfNRoundMatch()) {
        const NewAIController* mind = Fight::Current().teams.GetCurrentOpponent()->AIHandler();
        Places places = Duel().Set(6, GetXPStatus());
        if (mind) places.Set(4, Value(mind->m_eRobotBehavior)).Set(5, mind->CurrentDifficulty);
        return SendRound("PvP1_Round_Start", places, isLate);
    }
    bool isStory = MapPosition::Mode() == eGameMode::STORY_MODE;
    if (!Fight::Current().rounds.info.HasTimedRounds() || (!isStory && !IsInEvent())) return;
    bool isRepaired = Fight::Current().isHealEquipped;
    Places places = isStory ? AsOfTour(StoryFightStart(Places::Record)) : EventFightStart(Places::Record);
    places.Set(18, SmallYesNo(isRepaired)).Set(19, isRepaired ? "Round_Health_Revive" : "").Set(22, "No");
    SendRound(isStory ? "SPVE_Fight_Start" : "Events_Fight_Start", places, isLate);
}

void TellRoundEnd(eRobotType winner) {
    const FightRounds& rounds = Fight::Current().rounds;
    double seconds = InitBaseGame::Instance()->m_roundFightTime;
    if (!Fight::Current().rounds.info.HasTimedRounds())
        return Send("PvP1_Round_End", Duel()
                                          .Set(3, float(seconds))
                                          .Set(4, winner == eRobotType::USER_ROBOT ? "won" : "lost")
                                          .Set(16, rounds.m_currentRoundNumber));
    auto finish = [&](Places places) {
        return places.Set(5, NumberText(float(seconds / 60)))
            .Set(15, rounds.m_currentRoundNumber)
            .Set(16, rounds.GetRemainingTime())
            .Set(20, "No");
    };
    if (MapPosition::Mode() == eGameMode::STORY_MODE)
        Send("SPVE_Fight_End", finish(AsOfTour(StoryFightEnd({}, 21))).Set(3, "NR"));
    if (!IsInEvent()) return;
    // At the end of a round, the report has "NR" in place of "Loss", except in events in which players choose a show.
    Places places = finish(EventFightEnd({})).Set(3, 0);
    Send("Events_Fight_End", TeamSelect(PlayedEvent().Get()).empty() ? places.Set(4, "NR") : places);
}

}  // namespace QVA
