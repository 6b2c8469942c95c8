#include "analytics/Fights.h"
#include "core/BoostTypes.h"
#include "core/GachaTypes.h"
#include "core/MatchTypes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_League.h"
#include "online/records/QV_LeagueConfigs.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncLeagues.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ItemInventory.h"
#include "player/items/Reward.h"
#include "player/items/RwdData.h"
#include "progression/EpisodeData.h"
#include "progression/GoalEvents.h"
#include "progression/MapPosition.h"
#include "progression/OpponentData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"

namespace QVA {
namespace {

const VersusBout& Bout() { return VersusBout::Current(); }
bool IsTag() { return Bout().mode == eVersusMode::TAG && Bout().event; }
PvPProgressionData& Records() { return *PlayerProgressionData::Instance->m_PvPProgressionData; }

// The event: its league, the player's group of competitors, and the robots on each side. "1V1" without an event.
std::string Header(const EventData* event) {
    return event ? fmt::format("{}|{}|{}", event->LeagueID(), event->group, event->m_TagPlayerCount) : "1V1";
}
std::string Side(const EventData& event) { return event.m_TagPlayerCount == 2 ? "2v2" : "3v3"; }

std::string GroupOf(const EventData& event) {
    const QV_League& league = *event.league;
    bool isGrouped = league.bIsGroupingBased && league.bIsUserGroupingBased && league.groupInfo && event.bIsSelected &&
                     QV_AsyncLeagues::Instance && QV_AsyncLeagues::Instance->IsLeaguePlayed(league);
    return isGrouped ? league.groupInfo->id : "-1";
}

// Longest winning streak, wins, losses, and all fights.
std::string GetMatchStatsParam(const EventData* event) {
    if (!event) {
        const PvPStatsData& stats = Records().m_PvPStatsData;
        return Bars(stats.HighestWinstreak_1v1, stats.WinCount_1v1, stats.LoseCount_1v1,
                    stats.WinCount_1v1 + stats.LoseCount_1v1);
    }
    auto record = Records().m_EventSpecificDataHandler.GetEventSpecificData(event->LeagueID());
    return record ? Bars(record->m_BestWinSteak, record->m_WinCount, record->m_LoseCount,
                         record->m_WinCount + record->m_LoseCount)
                  : "0|0|0|0";
}

Robots Opponents() { return Bout().opponent ? Bout().opponent->GetTeamDetails() : Robots(); }

template <class Text>
std::string Each(const Robots& robots, const char* separator, Text text) {
    std::vector<std::string> texts;
    for (const auto& robot : robots) texts.push_back(text(robot.Get()));
    return Join(texts, separator);
}

// The rarities that may take part: "4|H|5".
std::string GetRarityString(const EventData& event) {
    std::vector<std::string> letters;
    if (event.modeData)
        for (eRarity rarity : event.modeData->rarityList) {
            static constexpr std::pair<eRarity, const char*> names[] = {
                {eRarity::STAR_2, "2"}, {eRarity::STAR_3, "3"}, {eRarity::STAR_4, "4"},     {eRarity::HERO, "H"},
                {eRarity::STAR_5, "5"}, {eRarity::STAR_6, "6"}, {eRarity::RISING_STAR, "R"}};
            auto known = std::ranges::find(names, rarity, &std::pair<eRarity, const char*>::first);
            letters.push_back(known == std::end(names) ? "1" : known->second);
        }
    return letters.empty() ? "1|2|3|H|4|5" : Join(letters, "|");
}

// Reports that the player enters the event, and what that costs.
void OnPVP_Enter(const EventData& event) {
    const ModeData* rules = event.modeData.Get();
    std::string rarities = GetRarityString(event);
    if (!event.bIsSelected && !event.IsSponsored() && rules && rules->costType != eCurrency::None && rules->cost > 0)
        Send("PvP_Toll", {{0, Header(&event)}, {1, "YES"}, {2, rarities}, {6, GetXPStatus()}},
             Sink(rules->costType, rules->cost));
    Send("PvP_Enter", {{0, Header(&event)}, {2, rarities}, {6, GetXPStatus()}});
}

void SetRobots(Places& places, int first, const Robots& robots) {
    for (std::size_t i = 0; i < std::min<std::size_t>(robots.size(), 3); ++i)
        places.Set(first + int(i), GetCharacterInfo1(robots[i].Get()));
}

void OnPVP_Add_Headliner() {
    Places places{{0, Header(Bout().event.Get())}, {6, GetXPStatus()}};
    SetRobots(places, 1, Bout().Squad());
    Send(IsTag() ? "PvP_Add_Robot" : "PvP1_Add_Robot", places);
}

void OnPVP_FindMatch(bool again) {
    const EventData* event = Bout().event.Get();
    Places places{{0, IsTag() ? Bars(Header(event), PvP_Tag_FightCount) : "1V1"},
                  {4, GetMatchStatsParam(event)},
                  {5, Bout().opponent->m_username},
                  {6, GetXPStatus()}};
    SetRobots(places, 1, Bout().Squad());
    SetRobots(places, 7, Opponents());
    Currency cost = Bout().SearchCost(again);
    Send(fmt::format("{}_Find_Match{}", IsTag() ? "PvP" : "PvP1", again ? "_Again" : ""), places,
         Sink(cost.Type, int(cost.Amount)));
}

eVersusMode ModeHere() { return MapPosition::Mode() == eGameMode::PVP_RIVAL ? eVersusMode::RIVALS : Bout().mode; }

void OnPvP_Headliner_Recharge(const COwnedCharacter& robot, eCurrency currency, int price) {
    const eVersusMode mode = ModeHere();
    Send(mode == eVersusMode::SINGLE ? "PvP1_Robot_Recharge" : "PvP_Robot_Recharge",
         {{0, mode == eVersusMode::RIVALS ? "" : Header(Bout().event.Get())},
          {1, GetCharacterInfo1(robot.m_character.Get())},
          {2, robot.m_PVPCoolDownTimer.m_TimeLeftInSeconds},
          {6, GetXPStatus()}},
         Sink(currency, price));
}

PvPRivalProgressionData& Run() { return PvPRivalProgressionData::Current(); }
std::string RivalPrefix() { return Bars(SessionsBefore(), PvP_Rival_FightCount); }
const char* AttackKind(const std::string& avenges) { return avenges.empty() ? "Find" : "Revenge"; }

// Fights that the player's defence team has won.
int GuardsWins() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    return player && player->profileScores ? player->profileScores->pWins : 0;
}

std::string RivalStats() {
    const PvPStatsData& stats = Records().m_PvPStatsData;
    int fights = stats.WinCount_Rivals + stats.LoseCount_Rivals;
    const auto guards = PlayerData::Instance->RivalDefenseTeam().GetCharacters();
    return Bars(stats.RespectPoints_Rivals, CharacterDetails::GetTeamRating(guards, guards, eGameMode::PVP_DEFENSE),
                stats.Winstreak_Rivals, fights < 1 ? 0 : float(stats.WinCount_Rivals) / float(fights) * 100);
}

void OnRivalDefense() {
    Team& team = PlayerData::Instance->RivalDefenseTeam();
    Places places{{0, "Rival"}, {9, Bars(GetXPLevel(), Run().Income.TotalIncome(), GuardsWins())}, {10, RivalStats()}};
    for (int i = 0; i < 8; ++i) {
        auto robot = i < team.Count() ? team.m_characterSlots[std::size_t(i)].GetCharacter() : nullptr;
        places.Set(i + 1, robot ? GetCharacterInfo(robot.Get()) : team.IsSlotUnlocked(i) ? "Unlocked" : "Locked");
    }
    Send("Rival_Defense", places);
}

void OnRivalTeamIncomeCollect(int respect) {
    Send("Rival_Team_Income_collect", {{0, "Rival"},
                                       {1, PlayerData::Instance->RivalDefenseTeam().GetNonEmptySlotCount()},
                                       {2, respect},
                                       {6, GetXPStatus()},
                                       {8, RivalStats()}});
}

void OnRivalFindOpponent(bool again) {
    const PvPStatsData& stats = Records().m_PvPStatsData;
    Currency cost = Bout().SearchCost(again);
    Send("Rival_Find_Opponent",
         {{0, RivalPrefix()},
          {1, again ? "Find_New" : "Find_Match"},
          {2, Bars(PlayerData::Instance->m_ownedCharacters.size(), stats.HighestWinsteak_Rivals, stats.WinCount_Rivals,
                   stats.LoseCount_Rivals)},
          {6, GetXPStatus()},
          {8, RivalStats()}},
         Sink(cost.Type, int(cost.Amount)));
}

void OnRivalFightBegin() {
    Team& team = PlayerData::Instance->m_teamSystem->m_pvpRivalTeam;
    const auto squad = team.GetCharacters();
    const auto map = Run().GetCurrentEpisode();
    const float rating = CharacterDetails::GetTeamRating(squad, squad, eGameMode::PVP_RIVAL);
    Places places{{0, RivalPrefix()},
                  {6, GetXPStatus()},
                  {7, Bars(AsyncGameManager::GetUserName(), Bout().opponent ? Bout().opponent->m_oppDisplayName : "")},
                  {8, RivalStats()},
                  {9, Bars(int(rating), map ? map->GetDifficulty(0).m_targetRating : 0)},
                  {10, AttackKind(Bout().avenges)}};
    for (int i = 0; i < 5; ++i) {
        auto robot = i < team.Count() ? team.m_characterSlots[std::size_t(i)].GetCharacter() : nullptr;
        places.Set(i + 1, robot ? GetCharacterInfo(robot.Get()) : team.IsSlotUnlocked(i) ? "UnLocked" : "Locked");
    }
    Send("Rival_Fight_Begin", places);
}

// Reports a milestone's reward. It may arrive while the player is in another event. So the reward's own event decides
// whether the report names the player's show.
void TellMilestone(const EventData& event, int number, const Rewards& rewards) {
    const auto& all = event.progressRewards();
    auto limit = [&](int of) { return of >= 1 && of <= std::ssize(all) ? all[std::size_t(of - 1)]->Limit() : 0; };
    std::string head = Bars(event.LeagueID(), event.group, Side(event)), team = TeamSelect(&event);
    Places places{{0, head},
                  {1, team.empty() ? std::to_string(number) : Bars(number, team)},
                  {2, limit(number)},
                  {3, limit(number + 1)},
                  {4, GetMatchStatsParam(&event)},
                  {5, event.Score()},
                  {6, GetXPStatus(LastXpOf(rewards))}};
    SendForMoney("Milestone_Achieved", places, rewards, Purses::All, "Milestone_Achieved ");
    head = (team.empty() ? head : Bars(head, team)) + ";" + std::to_string(number) + ";";
    if (auto list = GetParamList_RewardOthers_MileStoneTagNew(rewards); !list.empty())
        SendText("Milestone_Reward_Others", head + list);
    if (auto list = GetParamList_RewardRankUp_TagNew(rewards, &event); !list.empty())
        SendText("Milestone_Rank_Up_Rewards", head + list);
}

void TellRank(const EventData& event, std::int64_t rank, const Rewards& rewards) {
    std::string head = Bars(event.LeagueID(), event.group, GroupOf(event), Side(event)), team = TeamSelect(&event);
    if (!team.empty()) head = Bars(head, team);
    auto board = event.GetLeaderboard(event.Role(EventBoard::Ranked).lb_id);
    std::string size = board ? std::to_string(board->totalEntries) : "", id = board ? board->id : "";
    SendForMoney("Rank_Achieved", {{0, head}, {1, rank}, {2, size}, {3, id}, {6, GetXPStatus(LastXpOf(rewards))}},
                 rewards, Purses::All, "Rank_Achieved ");
    head += ";" + std::to_string(rank) + ";";
    SendText("Rank_Reward_Others", head + size + ";" + id + ";" + GetParamList_RewardOthers_RankTagNew(rewards));
    if (auto list = GetParamList_RewardRankUp_TagNew(rewards, &event); !list.empty())
        SendText("Rank_Rank_Up_Rewards", head + list);
}

void On_SEASON_MilestoneAchieved(const EventData& season, int number, const Rewards& rewards) {
    const auto& all = season.progressRewards();
    auto last = std::size_t(std::clamp<std::ptrdiff_t>(season.progressRewardIndex, 0, std::ssize(all) - 1));
    bool isOn = season.Status() == QV_LeagueStatus::Started;  // only a running season has progress to report
    double score = std::floor(std::max(0.0, season.Score()));
    double step = all[last]->Limit() > score ? -1 : all[last]->Limit() - (last > 0 ? all[last - 1]->Limit() : 0);
    // Begins with the mode's name, which the report leaves out.
    std::string mode = GetPVPModeStatus(ModeHere());
    SendForMoney("PvP_Global_Milestone",
                 {{0, mode.substr(mode.find('|') + 1)},
                  {1, season.LeagueID()},
                  {2, Bars(number, all.size())},
                  {3, isOn ? Bars(score, step) : ""},
                  {4, isOn ? QVAsyncTimer::FormattedTime(std::int64_t(season.league->timeRemaining)) : ""},
                  {5, isOn ? Value(all.back()->Limit()) : ""},
                  {9, GetXPStatus(LastXpOf(rewards))}},
                 rewards, Purses::GoldAndCash, "PvP_Global_Milestone ");
    SendRewards("PvP_Global_Milestone", season.LeagueID(), rewards);
}

void On_SEASON_RankAchieved(const EventData& season, std::int64_t rank, const Rewards& rewards) {
    Places places{{1, season.LeagueID()},
                  {2, rank},
                  {3, Records().m_PvPStatsData.AllModeTotalRespectPoints},
                  {9, GetXPStatus(LastXpOf(rewards))}};
    for (const RewardItem& item : rewards) {
        auto currency = eCurrency(item.m_subType1);
        if (item.IsMoney() && currency <= eCurrency::Cash)
            places.Set(currency == eCurrency::Gold ? 6 : 7, Bars(currency, item.m_quantity));
    }
    Send("PvP_Global_Rank ", places);
    SendRewards("PvP_Global_Rank", season.LeagueID(), rewards);
}

const Topic versus([] {
    When(PanelMenuVersusEvents::OnVersusEntered, [](const Ptr<EventData>& event) {
        if (event && event->Status() == QV_LeagueStatus::Started)
            OnPVP_Enter(*event);  // otherwise the player only sees a message that the event is over
    });
    When(
        PanelMenuVersusEvents::OnVersusEntered,
        [](const Ptr<EventData>& event) {
            if (!event) Send("PvP1_Enter", {{0, "1V1"}, {6, GetXPStatus()}});
        },
        true);
    When(PanelMenuVersusEvents::OnOpponentFound, [](bool again) {
        if (Bout().mode == eVersusMode::RIVALS) OnRivalFindOpponent(again);
        else OnPVP_FindMatch(again);
    });
    When(PanelMenuVersusEvents::OnDefenseShown, OnRivalDefense);
    When(PanelMenuVersusEvents::OnIncomeTaken, OnRivalTeamIncomeCollect);
    // Reported when the player goes into the fight, because the player may try other teams before.
    When(PanelMenuSquadSelectTeamEvents::OnTeamChosen, [](eGameMode mode, int, int) {
        if (mode == eGameMode::PVP_EVENT) OnPVP_Add_Headliner();
    });
    When(PanelMenuVersusEvents::OnRunBegun, OnRivalFightBegin);
    When(EconomyEvents::OnRestPaid, OnPvP_Headliner_Recharge);
    When(GoalEvents::OnMilestoneRewarded, [](EventData& event, int number, const Rewards& rewards) {
        if (event.mode == eGameMode::PVP_EVENT) TellMilestone(event, number, rewards);
        if (event.mode == eGameMode::PVP_SEASONS) On_SEASON_MilestoneAchieved(event, number, rewards);
    });
    When(GoalEvents::OnPlaceRewarded,
         [](EventData& event, const GoalEvents::PlaceOnBoard& place, const Rewards& rewards) {
             if (event.mode == eGameMode::PVP_EVENT) TellRank(event, std::int64_t(place.rank), rewards);
             if (event.mode == eGameMode::PVP_SEASONS) On_SEASON_RankAchieved(event, std::int64_t(place.rank), rewards);
         });
});

std::string VersusBoost() {
    auto boost = PlayerData::Instance->m_PlayerInventory->GetActiveVersusBoost();
    return boost ? Bars(boost->m_eVSBoostID, boost->m_Param1, boost->m_ActiveDuration) : "";
}

}  // namespace

void TellVersusFightStart() {
    const EventData* event = Bout().event.Get();
    auto info = [](Robot robot) { return GetCharacterInfo1(robot); };
    std::vector<std::string> minds, skills;
    if (Bout().opponent)
        for (const auto& robot : Bout().opponent->m_OpponentTeam) {
            minds.push_back(Value(robot->m_aiBehaviour).Text());
            skills.push_back(std::to_string(robot->m_aiDifficulty));
        }
    auto record = event ? Records().m_EventSpecificDataHandler.GetEventSpecificData(event->LeagueID()) : nullptr;
    auto boost = PlayerData::Instance->m_PlayerInventory->GetActiveVersusBoost();
    Send(IsTag() ? "PvP_Fight_Start" : "PvP1_Fight_Start",
         {{0, IsTag() ? Bars(Header(event), PvP_Tag_FightCount) : "1V1"},
          {1, Each(Bout().Squad(), "||", info)},
          {2, Each(Opponents(), "||", info)},
          {3, record && record->m_IsDeathSquad == 1 ? "Yes" : "NO"},
          {4, Join(minds, "|")},
          {5, Join(skills, "|")},
          {6, GetXPStatus()},
          {7, GetActiveBoosts()},
          {8, IsTag() && boost ? fmt::format("L{}|{:.2f}|{}", Number(boost->m_eVSBoostID),
                                             (boost->m_Param1 + 100) / 100, int(boost->m_ActiveDuration))
                               : ""}});
}

static std::string SingleRobot(Robot robot) {
    if (!robot) return {};
    return Bars(robot->m_eNames, robot->m_characterRarity, StatsOf(*robot).rating, robot->m_currentRank,
                robot->m_currentLevel, robot->m_IsMale ? "Male" : "Female", robot->m_characterColors);
}
// The rating includes the bonus from team mates. The opponent's robots get none.
static std::string TagRobots(Robots robots, const Robots& mates) {
    robots.resize(3);
    return Each(robots, "||", [&](Robot robot) -> std::string {
        if (!robot) return {};
        return Bars(robot->m_eNames, robot->m_characterRarity, robot->m_currentRank,
                    StatsOf(*robot, mates, Bout().GameMode()).rating, robot->m_IsMale ? "Male" : "Female");
    });
}

// The player's squad as it was at the start, because it is empty by now.
static Robots Fighters() {
    Robots robots;
    for (const SquadInfo& robot : Bout().fighters)
        robots.push_back(PlayerData::Instance->GetOwnedCharacterDetails(robot.ID, robot.Rarity));
    return robots;
}

void TellVersusFightEnd(const FightResult& result) {
    const EventData* event = Bout().event.Get();
    const Robots mine = Fighters();
    Rewards rewards = result.won ? Before().certain : Rewards();
    if (!event) {
        if (auto list = GetParamList_RewardOthers_1v1(rewards); !list.empty())
            SendText("PvP1_Fight_Reward_Others", "1V1;" + list);
        if (auto list = GetParamList_RewardLvlUp(rewards); !list.empty())
            SendText("PvP1_Fight_Level_Up_Rewards", "1V1;" + list);
        const auto& rounds = Fight::Current().rounds;
        const bool hasRounds =
            // If the fight has several rounds, this report is about the final one, and has a place for its number.
            rounds.info.IsBestOfNRoundMatch();
        Places places({{0, "1v1"},
                       {1, SingleRobot(At(mine, 0))},
                       {2, SingleRobot(At(Opponents(), 0))},
                       {3, Fight::Current().m_fightTime},
                       {4, result.won ? "Win" : WordFor(result)},
                       {5, GetMatchStatsParam(nullptr)},
                       {6, GetXPStatus(LastXpOf(rewards))}},
                      hasRounds ? 16 : 11);
        if (hasRounds) places.Set(15, rounds.m_currentRoundNumber);
        return SendForMoney("PvP1_Fight_End", places, rewards, Purses::All);
    }
    if (result.won && !Bout().IsCounted()) return;  // the win has brought nothing
    std::string head = Bars(event->LeagueID(), event->group, GroupOf(*event), Side(*event), PvP_Tag_FightCount);
    auto record = Records().m_EventSpecificDataHandler.GetEventSpecificData(event->LeagueID());
    SendForMoney("PvP_Fight_End",
                 {{0, event->m_isTeamSelect ? Bars(head, GetTeamSelectString()) : head},
                  {1, TagRobots(mine, mine)},
                  {2, TagRobots(Opponents(), {})},
                  {3, Fight::Current().m_fightTime},
                  {4, result.won ? "Win" : WordFor(result)},
                  {5, GetMatchStatsParam(event)},
                  {6, GetXPStatus(LastXpOf(rewards))},
                  {7, VersusBoost()},
                  {8, result.won ? Bout().points : 0},
                  {9, record ? record->m_RepectPoints : 0}},
                 rewards, Purses::All);
}

void TellRivalFightStart() {
    Send("Rival_Fight_Start", {{0, RivalPrefix()},
                               {1, GetTeamText(MyTeam())},
                               {2, GetTeamText(TheirTeam())},
                               {3, AttackKind(Run().m_activeSessionId)},
                               {4, OpponentsMinds()},
                               {5, OpponentsSkills()},
                               {6, GetXPStatus()},
                               {7, GetActiveBoosts()}});
}

static Robots OnFloor(const ZELTTagTeam* team, const Robots& left) {
    std::size_t last = team ? std::size_t(std::max(0, team->GetPlayerIndex())) : left.size();
    return last < left.size() ? Robots{left[last]} : Robots();
}

void TellRivalFightEnd(const FightResult& result) {
    Rewards rewards = result.won ? Before().certain : Rewards(), all = Run().RunReward().CertainItems();
    bool isBeaten =
        result.won && !Run().m_bPvpRivalSessionOn && Run().m_opponentData && !Run().RunReward().m_ItemList.empty();
    if (isBeaten) {
        SendForMoney(
            "Rival_Defeated",
            {{0, RivalPrefix()}, {1, Run().m_opponentData->m_OpponentTeam.size()}, {6, GetXPStatus(LastXpOf(all))}},
            all);
        SendRewards("Rival_Defeated", RivalPrefix(), all);
    }
    if (result.won) SendRewards("Rival_Fight", RivalPrefix(), rewards);
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    SendForMoney(
        "Rival_Fight_End",
        {{0, RivalPrefix()},
         {1, GetCharactersInfo(OnFloor(Fight::Current().teams.PlayerTagTeam(), Before().mine))},
         {2, GetCharactersInfo(OnFloor(Fight::Current().teams.OpponentTagTeam(), Before().theirs))},
         {3, rewards.size()},
         {4, result.won ? "Win" : "Loss"},
         {5, AttackKind(Before().avenges)},
         {6, GetXPStatus(LastXpOf(rewards))},
         {7, GuardsWins()},
         {8, RivalStats()},
         {9, result.won ? Bars(GachaType::VERSUS_SHARDS, 0, items.GetGachaShards(GachaType::VERSUS_SHARDS)) : ""}},
        rewards);
}

}  // namespace QVA
