#include "progression/versus/VersusResult.h"

#include <algorithm>
#include <vector>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/KeptCalls.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProfileData.h"
#include "progression/UnFinishedFightData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusRewards.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

EventSpecificDataHandler& Records() { return PvPProgressionData::Own().m_EventSpecificDataHandler; }

float Strength(const VersusBout& bout, bool own) {
    float sum = 0;
    const auto mates = bout.Mates(own);
    for (const auto& robot : own ? bout.Squad() : bout.opponent->GetTeamDetails())
        sum += StatsOf(*robot, mates, bout.GameMode()).rating;
    return sum;
}

float Mean(const std::vector<Ptr<CharacterDetails>>& team) {
    float sum = 0;
    for (const auto& robot : team) sum += robot->m_CharRating;
    return team.empty() ? 0 : sum / float(team.size());
}
// The average rating of the player's team, with the bonus that a slot of the team gives to a robot of the slot's class.
float MeanOfOwn(const VersusBout& bout) {
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(bout.mode);
    return team.GetTotalRating(true) / float(std::max(1, team.GetNonEmptySlotCount()));
}

float Boost() {
    auto boost = PlayerData::Instance->m_PlayerInventory->GetActiveVersusBoost();
    return boost ? boost->m_Param1 : 0;
}

// Sends the result to the service, even that of a lost fight or of one without points.
void Tell(const VersusBout& bout, QV_Result_Type result, double points, Callback<bool> done = {}) {
    if (!QV_SignedIn::isPlayerValid()) return;
    QV_User opponent;
    opponent.userName = bout.opponent->m_username, opponent.name = bout.opponent->m_oppDisplayName;
    bool isRival = bout.mode == eVersusMode::RIVALS;
    const std::string& avenges = PvPRivalProgressionData::Current().m_activeSessionId;
    Ptr<QV_Session> lost = isRival ? QV_SignedIn::Player()->sessions->GetSession(avenges) : nullptr;
    Ptr<QV_Session> session =
        QV_Session::Create(opponent, lost, points > 0 && bout.event ? bout.event->league : nullptr);
    if (!session) return;
    session->gameType = NameOf(bout.mode);
    session->result = result;
    session->from.score = points;
    session->bTempSession = !isRival && GameSwitches::Now().m_obTempSessionEnabled == 1;
    if (isRival) {
        // The attacked player's list shows the attacker's robot, even for attacks that were held off.
        SquadInfo face = PlayerProfileData::Face();
        session->from.customData = fmt::format("{}|{}", NameOf(face.ID), NameOf(face.Rarity));
        session->to.profileScores->level = bout.opponent->XpLevel;
        session->bRevengeLooping = true;
    }
    KeptCalls::Own().Ask(SendSession::Of(*session), done);
}

// Points below the leaderboard's lowest score stay in the player's record. The fight that reaches that score sends all
// of them.
void ScoreInEvent(const VersusBout& bout, int unboosted) {
    EventData& event = *bout.event;
    if (event.ValidateDeltaScore(unboosted) == 0) return Tell(bout, QV_Result_Type::Win, 0);
    const double before = std::max(0.0, PvPProgressionData::Own().PointsIn(event));
    const double now = before + bout.points;
    const bool isTooLow = event.IsScoreLessMinScoreForLB(now);
    if (isTooLow && event.Status() != QV_LeagueStatus::Started)  // the event ended during the fight
        return Tell(bout, QV_Result_Type::Win, 0);
    Records().Of(event).m_locScore = now;
    if (isTooLow) {
        event.UpdateProgress(event.rank, now);
        return Tell(bout, QV_Result_Type::Win, 0);
    }
    double points = event.IsScoreLessMinScoreForLB(before) ? now : bout.points;
    if (event.maxDeltaScore > 0) event.scoresData->Accept(points);
    Tell(bout, QV_Result_Type::Win, points, EventManager::Instance->Follow(bout.event, points));
}

// Gives the reward for a won fight, except against a rival: there the map gives it.
void GiveReward(const VersusBout& bout) {
    if (bout.mode == eVersusMode::RIVALS) return;
    const EpisodeNode* node = MapPosition::Current().m_episodeNode;
    if (node) RewardAnalyser::ProcessRewardList(node->m_nodeFightList[0]->m_reward.m_ItemList);
}

void Lose(eVersusMode mode, EventSpecificData* inEvent) {
    PvPProgressionData::Own().m_PvPStatsData.Lose(mode);
    if (!inEvent) return;
    ++inEvent->m_LoseCount;
    inEvent->m_Winsteak = inEvent->m_IsDeathSquad = 0;
}

int Points(const VersusBout& bout, float boost) {
    if (bout.mode == eVersusMode::RIVALS) {
        int promised = PvPRivalProgressionData::Current().pointsPromised;
        return promised > 0 ? promised : VersusRespect::OfRival(MeanOfOwn(bout), Mean(bout.opponent->GetTeamDetails()));
    }
    if (!bout.event) return VersusRespect::OfSingle(Strength(bout, true), Strength(bout, false));
    const EventSpecificData& record = Records().Of(*bout.event);
    return VersusRespect::OfTag(bout.event, Strength(bout, true), record.m_Winsteak, record.m_IsDeathSquad, boost);
}

void Win(const VersusBout& bout, int unboosted) {
    PvPStatsData& stats = PvPProgressionData::Own().m_PvPStatsData;
    // A duel isn't decided yet, so only its points count.
    if (bout.isChallenge) return stats.AddRespect(bout.mode, bout.points);
    stats.Win(bout.mode, bout.points);
    if (!bout.event)
        return Tell(bout, QV_Result_Type::Win, bout.points, [](bool isSent) {
            if (!isSent) EventManager::TellNotSent(eGameMode::PVP_EVENT);
        });
    EventSpecificData& record = Records().Of(*bout.event);
    ++record.m_WinCount;
    record.IncrementWinsteak();
    record.m_RepectPoints += bout.points;
    ScoreInEvent(bout, unboosted);
}

}  // namespace

[[maybe_unused]] static const bool areKept = KeptCalls::Learn<SendChallenge, ReplyChallenge, SendSession>();

static ChallengeCall PointsFor(const VersusBout& bout, int points) {
    return {QV_SignedIn::Me(),
            {{"username", bout.wanted}},
            double(points),
            engine::PrintJson(std::vector{bout.Squad().at(0)->Info(), bout.opponent->GetTeamDetails().at(0)->Info()})};
}

static void SendPoints(VersusBout& bout) {
    ChallengeCall points = PointsFor(bout, bout.reached);
    if (bout.toBeat) {
        auto answered = [late = Localize("k_CHALLENGE_LATE", bout.opponent->ShownName())](auto& now) {
            if (now.IsRefused()) PanelNotificationEvents::AddMessage("TooLate", late, 3, 0);
        };
        KeptCalls::Own().Ask(ReplyChallenge{points, bout.session}, {&KeptCalls::Own(), answered});
        return GetChallenges::HideAnswered();
    }
    auto begun = [opponent = bout.opponent](auto& now) {
        if (now && VersusBout::Current().opponent == opponent) VersusBout::Current().session = now->sess_id;
    };
    KeptCalls::Own().Ask(SendChallenge{points}, {&KeptCalls::Own(), begun});
}

int VersusResult::PointsOfWin(const VersusBout& bout) { return bout.IsCounted() ? Points(bout, Boost()) : 0; }

void VersusResult::Apply(bool won, int points) {
    VersusBout& bout = VersusBout::Current();
    if (!bout.opponent || bout.isFought) return;
    double& season = bout.before.seasonScore;  // if a new season has begun during the fight, its lower score counts
    season = std::min(season, VersusProgressDisplay::Now(bout.mode, bout.event.Get()).seasonScore);
    bout.points = bout.boosted = 0;
    if (won && bout.IsCounted()) {
        GiveReward(bout);
        // Calculated anew, because dividing the rounded points by the boost could lose one.
        int unboosted = Points(bout, 0);
        bout.points = bout.IsForPointsAlone() ? 0 : PointsOfWin(bout);  // calculated before the streak grows
        bout.boosted = std::max(bout.points - unboosted, 0);
        Win(bout, unboosted);
        // Duels don't count for the season, because friends could repeat them without end.
        if (!bout.IsSponsored() && !bout.isChallenge) PvPSeasons::Add(bout.points);
        EconomyEvents::OnProgress(eItemCategory::MAX, 0, float(bout.points) * 0.0001f);
    } else if (!won && !bout.isChallenge) {  // a duel is decided by points, even after a knockout
        Lose(bout.mode, bout.event ? &Records().Of(*bout.event) : nullptr);
        Tell(bout, QV_Result_Type::Loss, 0);
    }
    if (bout.opponent->m_bIsBot && !bout.isChallenge) {
        bout.opponent->record.Count(!won);
        PvPProgressionData::Own().bots.Keep(bout.opponent->m_username, bout.opponent->record);
    }
    bout.reached = points;
    if (bout.isChallenge) SendPoints(bout);
    bout.isFought = true, bout.isWon = won;
    bout.fighters.clear();
    for (const auto& robot : bout.Squad()) bout.fighters.push_back(robot->Info());
    if (!bout.TiresNobody()) PlayerData::Instance->SetPvpCooldowns();
    PlayerData::Instance->m_teamSystem->GetTeam(bout.mode)->ResetAllPlayerSelections();
    SaveChanges::ProfileChanged();
}

[[maybe_unused]] static const bool endsRuns = (PvPRivalProgressionData::OnEnded.Add([](bool won) {
    VersusBout& bout = VersusBout::Current();
    bout.GoOn();
    // Reads the player's record again, because the defence may have earned respect during the fights.
    bout.before = VersusProgressDisplay::Now(eVersusMode::RIVALS, nullptr);
    VersusResult::Apply(won);
}),
                                               true);

void VersusResult::HoldChallenge() {
    const VersusBout& bout = VersusBout::Current();
    ChallengeCall none = PointsFor(bout, 0);
    bout.toBeat ? KeptCalls::Own().Hold(ReplyChallenge{none, bout.session})
                : KeptCalls::Own().Hold(SendChallenge{none});
}

void VersusResult::LoseUnfinished(UnFinishedFightData& fight) {
    bool isRival = fight.m_gameMode == eGameMode::PVP_RIVAL;
    if (fight.m_squad.empty() || !fight.IsVersus()) return;
    if (fight.m_eventID == UnFinishedFightData::ChallengeID)
        return void(fight.m_untold = Localize("k_VS_CUT_OFF_DUEL_EARLY"));
    PlayerData& player = *PlayerData::Instance;
    for (const SquadInfo& robot : fight.m_squad) {
        Ptr<COwnedCharacter> owned = player.GetOwnedCharacter(robot.ID, robot.Rarity);
        if (owned && isRival) owned->m_character->SetCurrentHealth(0);
        else if (owned && fight.m_restsSince > 0) owned->RestSince(fight.m_restsSince);
    }
    bool isLostDuel = fight.m_eventID == UnFinishedFightData::LostChallengeID;
    fight.m_untold = Localize(isRival ? "k_VS_CUT_OFF_RIVAL" : isLostDuel ? "k_VS_CUT_OFF_DUEL" : "k_VS_CUT_OFF");
    if (isRival || isLostDuel) return;  // the run against a rival continues, and duels don't enter the player's record
    bool isSingle = fight.m_eventID.empty();
    Lose(isSingle ? eVersusMode::SINGLE : eVersusMode::TAG, Records().GetEventSpecificData(fight.m_eventID).Get());
}
