#include <algorithm>
#include <iterator>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/LaunchEvents.h"
#include "core/MatchTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "online/service/KeptCalls.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ScoreWait.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/QuestSystemManager.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

namespace {

bool IsGuided() {
    return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2 || TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_3;
}

void ForgetUnfinishedFight() {
    if (PlayerProgressionData* progress = PlayerProgressionData::Instance)
        progress->m_unFinishedFightData->ResetSquad();
    KeptCalls::Own().Drop();
}

void TellQuestsOfWin(const Fight& fight) {
    const ZELTTagTeam *player = fight.teams.PlayerTagTeam(), *opponent = fight.teams.OpponentTagTeam();
    auto mine = player ? player->OnFloor() : nullptr, theirs = opponent ? opponent->OnFloor() : nullptr;
    if (!mine || !theirs) return;
    const FightSetup& about = fight.setup;
    QuestCallbackManager& quests = QuestCallbackManager::Instance();
    quests.m_OnP1WinAgainst(theirs->m_eNames, theirs->m_characterRarity, theirs->m_characterColors, about.mode,
                            theirs->m_ShowType);
    quests.m_OnP1Win(mine->m_eNames, mine->m_characterRarity, mine->m_characterColors, about.mode, about.fightType,
                     mine->m_ShowType, about.matchType);
}

bool LeavesDamage(const Fight& fight) {
    return fight.setup.fightType != eFightType::FIGHT_SURPRISE && !IsGuided() &&
           !fight.rounds.info.IsBestOfNRoundMatch();
}

void SavePlayerHealth(const Fight& fight) {
    if (!LeavesDamage(fight)) return;
    const ZELTTagTeam* team = fight.teams.PlayerTagTeam();
    if (!team) return Log::Error("Fight", "Unable to save Save PlayerHealth {}", fight.teams.GetPlayerTeamSize());
    // No robot of a won story fight stays knocked out, unless the robots fought by themselves.
    bool isCarried = fight.hasPlayerWon && !fight.isByItself && fight.setup.mode == eGameMode::STORY_MODE;
    for (int i = 0; i < team->PlayerCount(); ++i) {
        CharacterDetails& robot = *team->GetPlayerDetails(i);
        float left = team->HealthLeft(i);
        if (isCarried && left <= 0) left = 0.1f;
        if (!fight.hasPlayerWon && i == team->GetPlayerIndex()) left = 0;
        if (GuidedFight::IsBeginner()) left = 1;
        robot.SetCurrentHealth(left * robot.FullHealth());
    }
}

void SaveOpponentHealth(const Fight& fight, MapProgress& progress) {
    ZELTTagTeam* team = fight.teams.OpponentTagTeam();
    if (!team) return Log::Error("Fight", "Unable to save SaveOpponentHealth {}", fight.teams.GetOpponentTeamSize());
    team->KeepHealth();
    for (int i = 0; i < team->PlayerCount(); ++i)
        progress.SetOpponentHealthAfterFight(progress.m_currentDifficultyIndex, progress.m_currentNodeIndex,
                                             MapPosition::Current().m_currentFightIndex, i,
                                             team->GetPlayerDetails(i)->CurrentHealth());
}

MapProgress* MapOf(const Fight& fight) { return fight.setup.mode == eGameMode::NONE ? nullptr : PlayedMap::Progress(); }

// Saves the opponents' health first, because a won fight moves the player on.
void EndMapFight(const Fight& fight, MapProgress& progress) {
    if (fight.setup.isFightNode) {
        SavePlayerHealth(fight);
        SaveOpponentHealth(fight, progress);
    }
    if (fight.hasPlayerWon) {
        if (EpisodeNode* node = progress.GetCurrentNode()) node->ResetUserChosenEnhancement();
        MapEvents::OnFightWon(progress.FinishNode());
    } else {
        progress.KeepChosenEnhancement();
        progress.ResetWinStreak();
    }
    progress.SaveProgress();
}

// Points that decide a duel. After a win, they grow with the health and time that are left; after a defeat, with the
// damage to the opponent.
int PointsOf(const Fight& fight) {
    constexpr float Long = 120;  // seconds; a win that takes longer gets no points for its time
    if (!fight.hasPlayerWon) return int(800 * (1 - fight.teams.OpponentTagTeam()->HealthLeft(0)));
    return 1000 + int(500 * fight.teams.PlayerTagTeam()->HealthLeft(0)) +
           int(2 * std::max(0.f, Long - fight.m_fightTime));
}

// The player may try again without paying energy. So only the first defeat in a row is rewarded.
bool IsTriedAgainInVain(const Fight& fight) {
    MapProgress* progress = MapOf(fight);
    return !fight.hasPlayerWon && progress && progress->GetStreaks().losses > 1;
}

void Settle(const Fight& fight) {
    bool won = fight.hasPlayerWon, isLeft = fight.stage == Fight::Stage::Left;
    bool isVersus = fight.setup.mode == eGameMode::PVP_EVENT;
    if (isLeft && PlayedFight::IsFreeToLeave()) return;
    MapEvents::OnFightEnds();
    ForgetUnfinishedFight();
    if (won) TellQuestsOfWin(fight);
    MapProgress* progress = MapOf(fight);
    if (progress) EndMapFight(fight, *progress);
    if (isVersus) VersusResult::Apply(won, PointsOf(fight));
    RewardAnalyser::ProcessRewardList(PlayedFight::ShowTeamPrize(fight));
    if (AchivementManager::Instance) AchivementManager::Instance->ReportProgressAtGameEnd();
    if (QuestSystemManager::Instance) QuestSystemManager::Instance->OnFightEnd();
    bool isSent = isVersus || (won && progress);
    SaveChanges::Write(isSent ? SaveTo::ServiceNow : SaveTo::Soon);
    Fight::Current().isSettled = true;
    MapEvents::OnFightSettled({.won = won, .quit = isLeft, .byItself = fight.isByItself});
}

// If the developers' switch says so, the player waits after a won fight for an alliance until the service has the
// points.
void SettleAndWaitForPoints(const Fight& fight) {
    const Ptr<ScoreSubmission> before = EventManager::Instance->LastSubmission();
    Settle(fight);
    if (!GameSwitches::Now().WaitForScoreResponse || !fight.hasPlayerWon || !IsForAlliance(fight.setup.mode)) return;
    if (auto points = EventManager::Instance->LastSubmission(); points && points != before)
        ScoreWait::For(points, [](bool) {});
}

// A won fight of a live event is sent to the service first. With the switch IsCompletionRewardCallback, most of these
// fights count only once the service has the points.
void OnFightEnded(Fight& fight) {
    if (fight.isForgotten) return MapEvents::OnFightEnds(), ForgetUnfinishedFight(), MapEvents::OnFightForgotten();
    if (!EventManager::Instance) return Settle(fight);
    if (!fight.hasPlayerWon || fight.setup.mode != eGameMode::PVE_EVENT) return SettleAndWaitForPoints(fight);
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    bool waits = GameSwitches::Now().IsCompletionRewardCallback && !event->IsCoopEventInEvents() && !fight.isByItself;
    auto submission = EventManager::Instance->SubmitFight(event, waits);
    if (!submission || !waits) return Settle(fight);
    ScoreWait::For(submission, [](bool hasArrived) {
        if (hasArrived) return Settle(Fight::Current());
        ForgetUnfinishedFight();  // the fight doesn't count: the robots and the map stay as before it
        if (ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam()) team->ForgetWounds();
        MapEvents::OnFightForgotten();
        LaunchEvents::OnGoTo(eGameState::MENU);
    });
}

bool IsAtItsPlace(const Fight& fight, const MapProgress& map) {
    const Ptr<EpisodeData> episode = map.GetCurrentEpisode(), fought = MapPosition::Current().m_currentEpisode;
    const StoryModeProgressionData* story =
        fight.setup.mode == eGameMode::STORY_MODE ? StoryModeProgressionData::Current() : nullptr;
    return episode && fought && episode->m_episodeName == fought->m_episodeName &&
           map.m_currentNodeIndex == fight.setup.nodeIndex &&
           PlayedMap::GetDifficulty() == fight.setup.nodeDifficulty &&
           (!story || story->m_currentSeasonIndex == fight.setup.seasonIndex);
}

void LeaveForgotten() {
    PanelNotificationEvents::AddFightReport(Localize("k_FIGHT_PASSED"), [] {});
    PlayedFight::Leave();
}

// A save from another computer has arrived during this fight. A fight on a map of the player's own counts only if the
// save is at the same node.
void OnSaveAdopted() {
    Fight& fight = Fight::Current();
    const bool isOnOwnMap = fight.setup.mode == eGameMode::STORY_MODE || fight.setup.mode == eGameMode::PVE_EVENT ||
                            fight.setup.mode == eGameMode::PVP_RIVAL;
    const MapProgress* map = isOnOwnMap ? PlayedMap::Progress() : nullptr;
    if (!isOnOwnMap || fight.stage > Fight::Stage::On || (map && IsAtItsPlace(fight, *map))) return;
    fight.isForgotten = true;
    LaunchEvents::State() == eGameState::GAME ? LeaveForgotten() : MapEvents::OnFightForgotten();
}

// Notes the fight in the save, in case the game is closed before the end.
void OnFightBegins(int) {
    if (Fight::Current().isForgotten) return LeaveForgotten();
    PlayerProgressionData* progress = PlayerProgressionData::Instance;
    if (!progress || !SaveChanges::AreKept()) return;
    const Fight& fight = Fight::Current();
    if (MapProgress* map = MapOf(fight)) {
        map->KeepChosenEnhancement();
        if (fight.setup.mode == eGameMode::PVE_EVENT) map->SaveProgress();
    }
    for (auto& robot : fight.teams.PlayerTagTeam()->PlayerDetails()) PlayerData::Instance->MarkSeen(robot->Info());
    UnFinishedFightData& unfinished = *progress->m_unFinishedFightData;
    bool isVersus = IsAgainstPlayer(fight.setup.mode);
    unfinished.m_isBeforeFirstBlow = !isVersus;
    if (!GameSwitches::Now().EnableInjureCharacteronForceQuit) SaveChanges::Write(SaveTo::Disk);
    bool isSpared =
        !GameSwitches::Now().EnableInjureCharacteronForceQuit || GuidedFight::IsBeginner() || !LeavesDamage(fight);
    if (isSpared && !isVersus) return;
    for (auto& robot : fight.teams.PlayerTagTeam()->PlayerDetails())
        unfinished.AddSquad(robot->Info(), fight.setup.mode);
    if (isVersus && !VersusBout::Current().TiresNobody()) unfinished.m_restsSince = GameClock::Seconds();
    if (const auto& event = VersusBout::Current().event; isVersus && event) unfinished.m_eventID = event->LeagueID();
    if (VersusBout::IsByPoints()) unfinished.m_eventID = UnFinishedFightData::ChallengeID;
    SaveChanges::Write(SaveTo::Disk);
}

// In a war, the first hit makes the fight count as an attempt, and its energy isn't given back any more.
void OnFirstBlow(UnFinishedFightData& unfinished) {
    unfinished.m_isBeforeFirstBlow = false;
    if (MapProgress* map = MapOf(Fight::Current())) map->OnFirstBlow();
    const bool wasPaid = std::exchange(unfinished.m_paidWarEnergy, 0) > 0;
    SaveChanges::Write(wasPaid ? SaveTo::Service : SaveTo::Disk);
}

// Saves a member's damage to an opponent that the alliance fights together, in case the game is closed during the
// fight.
void SaveDamageDuringFight(const Fight& fight) {
    constexpr double Interval = 1;  // seconds between two such saves
    static double last = 0;
    MapProgress* map = fight.setup.mode == eGameMode::ALLIANCE_EVENT ? MapOf(fight) : nullptr;
    if (!map || std::abs(Time::Now() - last) < Interval) return;
    last = Time::Now();
    const ZELTTagTeam& team = *fight.teams.OpponentTagTeam();
    map->SaveDamageDuringFight(team.HealthLeft(0) * team.GetPlayerDetails(0)->FullHealth());
}

constexpr int JustBegun = 10;  // seconds after which closing the game loses a duel
void OnDamage(bool, int damage, float, float) {
    const Fight& fight = Fight::Current();
    const PlayerProgressionData* progress = PlayerProgressionData::Instance;
    if (!progress || !progress->m_unFinishedFightData || fight.stage != Fight::Stage::On) return;
    UnFinishedFightData& unfinished = *progress->m_unFinishedFightData;
    if (damage > 0 && unfinished.m_isBeforeFirstBlow) OnFirstBlow(unfinished);
    if (damage > 0) SaveDamageDuringFight(fight);
    if (unfinished.m_eventID != UnFinishedFightData::ChallengeID || Time::Now() < fight.m_fightTime + JustBegun) return;
    unfinished.m_eventID = UnFinishedFightData::LostChallengeID;
    VersusResult::HoldChallenge();
    SaveChanges::Write(SaveTo::Disk);
}

const bool listens =
    (Fight::OnEnded.Add(&OnFightEnded), InitBaseGame::OnRoundBegins.Add(&OnFightBegins),
     SaveChanges::OnAdoptedEvent.Add(&OnSaveAdopted), PanelGamePlayerEvents::OnHealthDamageEvent.Add(&OnDamage), true);

}  // namespace

// Leaves the fight for the menu, also during a pause.
void PlayedFight::Leave() {
    GameStateMachine::SetState(ZELTGameState::GameOver, true);
    Fight::Current().stage = Fight::Stage::Left;
    Fight::Current().End(false);
    LaunchEvents::OnGoTo(eGameState::MENU);
}

std::vector<RewardItem> PlayedFight::ShowTeamPrize(const Fight& fight) {
    const ZELTTagTeam* team = fight.teams.PlayerTagTeam();
    if (!team || team->PlayerCount() < 2 || fight.stage == Fight::Stage::Left || IsTriedAgainInVain(fight)) return {};
    eShowType show = team->GetPlayerDetails(0)->m_ShowType;
    if (std::ranges::any_of(team->PlayerDetails(), [=](auto& robot) { return robot->m_ShowType != show; })) return {};
    const OverDriveRwdData& table = *Warehouse::Instance().MyOverDriveRwdData;
    std::vector<RewardItem> prize;
    for (const Reward* reward :
         {table.GetRewardForShowType_TeamParticipate(show),
          fight.hasPlayerWon ? table.GetRewardForShowType_TeamWin(show) : table.GetRewardForShowType_TeamLose(show)})
        if (reward) std::ranges::transform(reward->CertainItems(), std::back_inserter(prize), GrownPrize);
    return prize;
}

std::string PlayedFight::ShowTeamText(const Fight& fight) {
    int cash = 0;
    for (const RewardItem& item : ShowTeamPrize(fight))
        if (item.IsMoney()) cash += RewardAnalyser::WithBoosts(ItemInfo(item), item.m_quantity);
    if (cash < 1) return "";
    eShowType show = fight.teams.PlayerTagTeam()->GetPlayerDetails(0)->m_ShowType;
    return Localize("k_SHOW_TEAM_PAID", RobotTexts::GetShowTypeName(show), cash);
}

std::string PlayedFight::PartText() {
    const MapProgress* map = PlayedMap::Progress();
    const PartTaken part = map ? map->TakenPart() : PartTaken();
    if (part.IsAll() || part.IsNothing()) return "";
    const bool isRaised = part.PaidIfWon().before < part.before;
    return isRaised ? Localize("k_RESULT_LAST_PART") : Localize("k_RESULT_PART", part.Percent());
}

bool PlayedFight::IsFreeToLeave() {
    return PlayerProgressionData::Instance && !(TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_2) &&
                                                TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3));
}
std::string PlayedFight::PriceOfClosing() {
    const PlayerProgressionData* progress = PlayerProgressionData::Instance;
    const UnFinishedFightData* fight = progress ? progress->m_unFinishedFightData.Get() : nullptr;
    if (!fight || fight->m_squad.empty() || fight->m_isBeforeFirstBlow) return "";
    if (VersusBout::IsByPoints()) return Localize("k_PAUSE_CLOSED_DUEL", JustBegun);
    if (fight->IsVersus())
        return Localize(fight->m_gameMode == eGameMode::PVP_RIVAL ? "k_PAUSE_CLOSED_RIVAL" : "k_PAUSE_CLOSED_VS");
    return fight->TextOfHealth("k_PAUSE_CLOSED");
}
bool PlayedFight::KnocksOutLosers(const Fight& fight) { return LeavesDamage(fight) && !GuidedFight::IsBeginner(); }
