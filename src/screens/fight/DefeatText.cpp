#include "screens/fight/DefeatText.h"

#include <algorithm>
#include <cmath>

#include "alliance/AllianceManager.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "player/PlayerData.h"
#include "player/SquadUpgrade.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/MatchUp.h"
#include "progression/NodeFight.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/RepairKits.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/mapfight/MapPlace.h"
#include "progression/mapfight/OpponentHealth.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/nodemap/BeatenByOthers.h"

namespace {

// Whether the player's robot was much weaker, and the player can come back with a stronger one.
bool WasTooWeak(const Contender& own, const Contender& winner) {
    return DefeatText::CanComeBackStronger() && own.rating < 0.8f * winner.rating;
}

// Advice after at least three defeats in a row.
std::string Advice(const Contender& winner) {
    const CharacterDetails& other = *winner.robot;
    MapProgress* map = PlayedMap::Progress();
    if (!map || map->GetStreaks().losses < 3 || !DefeatText::CanComeBackStronger()) return "";
    if (const auto next = MatchUp::WhoDoesBestNext();
        next && winner.classBonus >= 0 && next->m_CharRating > 0.8f * other.m_CharRating &&
        CharacterDetails::checkClassBonus(next->m_characterColors, other.m_characterColors) > 0)
        return Localize("k_RESULT_DEFEAT_CLASS", other.GetNameDisplay(),
                        RobotTexts::GetClassName(next->m_characterColors));
    bool canGrow = !std::ranges::all_of(PlayerData::Instance->AllCharacters(), &CharacterDetails::IsMaxedOut);
    return Localize(canGrow ? "k_RESULT_DEFEAT_AGAIN" : "k_RESULT_DEFEAT_BOOST", other.GetNameDisplay());
}

// The health in percent. A robot that still stands has at least 1.
int Percent(float health) { return std::max(1, int(std::lround(100 * health))); }

// On a map, an opponent keeps part of its damage until the next try, and this text says so. Empty if none of the
// opponents keeps any.
std::string OfDents(const std::string& text = "k_RESULT_DEFEAT_STORY") {
    const ZELTTagTeam* team = Fight::Current().teams.OpponentTagTeam();
    for (int i = 0; team && i < team->PlayerCount(); ++i) {
        const CharacterDetails& opponent = *team->GetPlayerDetails(i);
        const float next = std::max(team->HealthLeft(i), OpponentHealth::PatchedUp(opponent));
        if (next < 0.995f) return Localize(text, opponent.GetNameDisplay(), Percent(next));
    }
    return "";
}

// Whether the opponent is an event's giant, or one that several players fight together.
bool IsGiant() {
    const MapPosition& place = MapPosition::Current();
    if (Fight::Current().setup.mode != eGameMode::PVE_EVENT) return false;
    bool isOfMany = place.m_episodeNode && place.m_episodeNode->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
    return isOfMany || (place.m_PvEEvent && place.m_PvEEvent->pveModeObjective == ePvEEventMode::UNSTOPPABLE_GIANT);
}

// Whether the beaten robot can only fight again after a repair.
bool MustRepair() { return PlayedFight::KnocksOutLosers(Fight::Current()) && !FreeRepair::IsDue(MapPlace()); }

const char* HowToWin() {
    constexpr int ManyBreakers = 4;
    if (Fight::Current().isByItself) return "k_RESULT_DEFEAT_ALONE";
    const AnimationController* own = Fight::Current().teams.GetActivePlayerControlScript();
    return own && own->blows.turbosTaken >= ManyBreakers ? "k_RESULT_DEFEAT_TURBO" : "k_RESULT_DEFEAT_GUARD";
}

std::string MeaningOfDefeat(eGameMode mode) {
    const VersusBout& bout = VersusBout::Current();
    switch (mode) {
        case eGameMode::STORY_MODE: {
            const NodeFight* fight = PlayedMap::NodesFight();
            if (fight && FightForm::GetFightTitle(fight->m_fightType)) {
                std::string ofBelt =
                    Fight::Current().setup.isDefence ? "k_RESULT_DEFEAT_DEFENCE" : "k_RESULT_DEFEAT_TITLE";
                std::string dents = OfDents(ofBelt + "_DENTS");
                return dents.empty() ? Localize(ofBelt) : dents;
            }
            std::string dents = OfDents();
            return dents.empty() ? Localize(HowToWin()) : dents;
        }
        case eGameMode::PVE_EVENT: {
            const auto& event = MapPosition::Current().m_PvEEvent;
            bool isRunOver = event && event->m_PvEMode && event->m_PvEMode->HasLostRun();
            if (isRunOver) return Localize("k_RESULT_DEFEAT_RUN");
            std::string dents = OfDents();
            return dents.empty() ? Localize(MustRepair() ? "k_RESULT_DEFEAT_EVENT" : HowToWin()) : dents;
        }
        case eGameMode::ALLIANCE_EVENT: {
            auto* map = AllianceEventProgressionData::Of(MapPosition::Current().m_AllianceEvent);
            bool isShared = map && map->GetNodeData(map->m_currentNodeIndex);
            return Localize(isShared ? "k_RESULT_DEFEAT_ALLIANCE" : "k_RESULT_DEFEAT_EVENT");
        }
        case eGameMode::ALLIANCE_WAR:
            return Localize("k_RESULT_DEFEAT_ALLIANCE");
        case eGameMode::PVP_EVENT:
            if (bout.mode == eVersusMode::TAG) return Localize("k_RESULT_DEFEAT_TAG");
            return Localize(bout.before.record.streak > 0 ? "k_RESULT_DEFEAT_1V1" : HowToWin());
        case eGameMode::PVP_RIVAL: {
            bool isNamed = bout.opponent && !bout.opponent->m_oppDisplayName.empty();
            return Localize("k_RESULT_DEFEAT_RIVAL", isNamed ? bout.opponent->ShownName() : Localize("k_NO_FB_NAME"));
        }
        default:
            return "";
    }
}

}  // namespace

// True in the story and in live events, except in a fight that lends robots to the player, and on a map that is over.
bool DefeatText::CanComeBackStronger() {
    const FightSetup& fight = Fight::Current().setup;
    return (fight.mode == eGameMode::STORY_MODE || fight.mode == eGameMode::PVE_EVENT) &&
           fight.fightType != eFightType::FIGHT_SURPRISE && !PlayedMap::IsOver();
}

Ptr<CharacterDetails> DefeatText::WhomToRepair() {
    const Fight& fight = Fight::Current();
    const auto &own = fight.teams.PlayerTagTeam()->FightsOnFloor(),
               &winner = fight.teams.OpponentTagTeam()->FightsOnFloor();
    const bool helps = RepairKits::AreAllowed(fight.setup.mode) && !IsGiant() && !FreeRepair::IsDue(MapPlace());
    if (!WasTooWeak(*own, *winner) || !helps) return {};
    auto isMissed = [&](auto& robot) {
        return !robot->IsFit() && robot->Info() != own->robot->Info() && robot->m_CharRating >= 0.8f * winner->rating;
    };
    const MatchUp::Robots robots = MatchUp::WhoMayEnterNext();
    auto strongest = std::ranges::find_if(robots, isMissed);
    return strongest == robots.end() ? nullptr : *strongest;
}

// After every third defeat in a row on a harder difficulty of an episode: how to get to an easier one. Otherwise empty.
static std::string EasierWay() {
    MapProgress* map = PlayedMap::Progress();
    const bool isHard =
        map && Fight::Current().setup.mode == eGameMode::STORY_MODE && map->m_currentDifficultyIndex > 0;
    if (!isHard || !DefeatText::CanComeBackStronger()) return "";
    const int losses = map->GetStreaks().losses;
    if (losses < 1 || losses % 3 != 0) return "";
    return Localize("k_RESULT_DEFEAT_HARD", EpisodeDifficulty::GetDifficultyText(eDifficulty(map->TargetDifficulty())));
}

std::string DefeatText::Reason() {
    const Fight& fight = Fight::Current();
    if (std::string way = EasierWay(); !way.empty()) return way;
    if (IsGiant()) return Localize("k_RESULT_DEFEAT_GIANT");
    if (fight.setup.isDefence) return MeaningOfDefeat(fight.setup.mode);
    auto own = fight.teams.PlayerTagTeam()->OnFloor(), winner = fight.teams.OpponentTagTeam()->OnFloor();
    if (auto robot = WhomToRepair()) {
        const bool isWholeAtHome = CharacterDetails::HasOwnHealth(fight.setup.mode);
        return Localize(isWholeAtHome ? "k_RESULT_DEFEAT_HURT_EVENT" : "k_RESULT_DEFEAT_HURT", winner->GetNameDisplay(),
                        robot->GetNameDisplay());
    }
    if (WasTooWeak(*fight.teams.PlayerTagTeam()->FightsOnFloor(), *fight.teams.OpponentTagTeam()->FightsOnFloor())) {
        const bool lacksGear = own->IsRankUpAvailable() && !SquadUpgrade::HasParts(*own);
        return Localize(own->IsMaxedOut() ? "k_RESULT_DEFEAT_OUTGROWN"
                        : lacksGear       ? "k_RESULT_DEFEAT_GEAR"
                                          : "k_RESULT_DEFEAT_TOO_WEAK",
                        winner->GetNameDisplay());
    }
    std::string advice = fight.isByItself ? "" : Advice(*fight.teams.OpponentTagTeam()->FightsOnFloor());
    return advice.empty() ? MeaningOfDefeat(fight.setup.mode) : advice;
}

std::string DefeatText::HealthLeft() {
    const ZELTTagTeam* team = Fight::Current().teams.OpponentTagTeam();
    if (!team || Fight::Current().rounds.info.IsBestOfNRoundMatch()) return "";
    const std::string reason = Reason();
    for (const char* dents : {"k_RESULT_DEFEAT_STORY", "k_RESULT_DEFEAT_TITLE_DENTS", "k_RESULT_DEFEAT_DEFENCE_DENTS"})
        if (!reason.empty() && reason == OfDents(dents)) return "";
    float left = 0;
    for (int i = 0; i < team->PlayerCount(); ++i) left += team->HealthLeft(i);
    return Localize("k_RESULT_HEALTH_LEFT", Percent(left / float(team->PlayerCount())));
}

static bool HasLeftAlliance() { return IsForAlliance(Fight::Current().setup.mode) && !AllianceManager::IsInAlliance(); }

bool DefeatText::HaveAlliesWon() { return !HasLeftAlliance() && !PlayedMap::IsOver() && IsBeatenByOthers(); }

std::string DefeatText::News() {
    if (HasLeftAlliance()) return Localize("k_RESULT_DEFEAT_OUT");
    if (PlayedMap::IsOver()) return Localize("k_RESULT_DEFEAT_OVER");
    return HaveAlliesWon() ? Localize("k_RESULT_DEFEAT_TAKEN") : "";
}
