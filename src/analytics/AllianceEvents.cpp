#include <cmath>

#include "alliance/AllianceSeason.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/war/AllianceWarManager.h"
#include "analytics/Alliance.h"
#include "analytics/Fights.h"
#include "config/inbox/Reward.h"
#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/scene/Loop.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/items/Gacha.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemFamily.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/GoalEvents.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "robots/CharacterDetails.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "ui/PopUpBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"

namespace QVA {
namespace {

using I = eItemCategory;

const EventData* Coop() {
    const bool isWar = MapPosition::Mode() == eGameMode::ALLIANCE_WAR && AllianceWarManager::Instance;
    return isWar ? AllianceWarManager::Instance->CurrentEventData().Get()
                 : MapPosition::Current().m_AllianceEvent.Get();
}

// The ids of the event and of the season, such as "12|7", and their names in the same form.
struct Names {
    std::string ids, names;
};
Names NamesNow() {
    const EventData *event = Coop(), *season = AllianceSeasonNow();
    if (!event && !season) return {};
    auto id = [](const EventData* of) { return of && of->league ? of->league->id : ""; };
    auto name = [](const EventData* of) { return of && of->league ? of->league->name : ""; };
    return {id(event) + "|" + id(season), name(event) + "|" + name(season)};
}

struct MapPlace {
    std::string difficulty, node, wanted;  // `wanted`: the recommended rating
    std::string target;                    // the difficulty that the player reads on the screen
    bool isFirst = false;                  // the first node of a map with branches
    static MapPlace Now() {
        const EventData* event = Coop();
        bool isWar = MapPosition::Mode() == eGameMode::ALLIANCE_WAR;
        const MapProgress* progress = isWar ? PlayedMap::Progress() : event ? event->m_PvEMode.Get() : nullptr;
        Ptr<EpisodeData> episode = isWar ? PlayedMap::Episode() : event ? event->m_episodeData : nullptr;
        if (!progress || !episode || progress->m_currentDifficultyIndex < 0) return {};
        int difficulty = progress->m_currentDifficultyIndex;
        const EpisodeNode* node = episode->GetNode(difficulty, std::max(progress->m_currentNodeIndex, 0));
        return {Value(eDifficulty(difficulty)).Text(), node ? Value(node->m_nodeType).Text() : "",
                NumberText(episode->GetTargetRating(eDifficulty(difficulty))),
                Value(episode->GetDifficulty(difficulty).GetTargetDifficulty(eDifficulty(difficulty))).Text(),
                progress->m_currentNodeIndex == 0 && episode->m_IsBranchNode};
    }
};

Places Record(int xpEarned = 0) {
    if (!OwnAlliance()) return Places({}, Places::Record);
    Names now = NamesNow();
    return AlliancePlaces(xpEarned).Set(12, now.ids).Set(13, now.names);
}

std::string TeamRating() {
    Team* team = PlayerData::Instance->CurrentTeam();
    const auto robots = team ? team->GetCharacters() : Robots();
    return team ? NumberText(CharacterDetails::GetTeamRating(robots, robots, MapPosition::Mode())) : "";
}

void SetTeam(Places& places) {
    std::string names, rarities, ratings;
    const Team* team = PlayerData::Instance->CurrentTeam();
    for (int i = 0; team && i < std::min(team->Count(), 5); ++i) {
        auto robot = team->m_characterSlots[std::size_t(i)].GetCharacter();
        if (!robot) continue;
        const char* bar = i ? "|" : "";
        names += bar + Value(robot->m_eNames).Text();
        rarities += bar + Value(robot->m_characterRarity).Text();
        ratings += bar + NumberText(robot->m_CharRating);
    }
    places.Set(15, "Robot").Set(16, names).Set(17, rarities).Set(18, ratings);
}

std::string Each(const Rewards& items, std::string (*text)(const RewardItem&)) {
    std::vector<std::string> texts;
    for (const RewardItem& item : items) texts.push_back(text(item));
    return Join(texts, "|");
}
std::string Quantity(const RewardItem& item) { return std::to_string(item.m_quantity); }
std::string First(const RewardItem& item) { return InboxMessage::GetType1(item.m_ItemCategory, item.m_subType1); }
std::string Second(const RewardItem& item) { return InboxMessage::GetType2(item.m_ItemCategory, item.m_subType2); }
std::string Experience(const RewardItem& item) {
    int xp = ItemFamily::Unit({eItemCategory::CHAR_LEVELUP_MATERIAL, item.m_subType1, item.m_subType2}).Value;
    return xp > 0 ? std::to_string(xp) : "";
}

template <class Is>
Rewards Those(const Rewards& rewards, Is is) {
    Rewards found;
    std::ranges::copy_if(rewards, std::back_inserter(found), is);
    return found;
}

struct Paid {
    std::string event;
    Names of;
    MapPlace map;
    Rewards items;
};

Places HeadOf(const Paid& paid, const char* label) {
    return Places({{0, OwnAlliance() ? OwnAlliance()->name : ""},
                   {1, label},
                   {11, paid.of.ids},
                   {12, paid.of.names},
                   {13, paid.map.difficulty}},
                  Places::Record);
}

auto Is(I category) {
    return [category](const RewardItem& item) { return item.m_ItemCategory == category; };
}

void TellMaterials(const Paid& paid, const char* label, I category) {
    // For each kind of material, its first place in the report. A kind has three places.
    static constexpr std::pair<int, int> levels[] = {{0, 2}, {1, 5}, {3, 8}, {4, 14}, {2, 17}, {5, 20}, {6, 23}};
    static constexpr std::pair<int, int> ranks[] = {{0, 2}, {1, 2}, {2, 5}, {4, 8}, {5, 14}, {3, 17}, {6, 20}, {7, 23}};
    if (std::ranges::none_of(paid.items, Is(category))) return;
    Places places = HeadOf(paid, label);
    std::string before[3];
    auto tell = [&](int kind, int place) {
        Rewards items = Those(paid.items, [&](const RewardItem& item) {
            return item.m_ItemCategory == category && item.m_subType2 == kind;
        });
        if (items.empty()) return;
        std::string amounts = Each(items, Quantity);
        if (category == I::CHAR_LEVELUP_MATERIAL) amounts += "||" + Each(items, Experience);
        std::string texts[] = {Second(items[0]), Each(items, First), amounts};
        bool isSecond = kind == 1 && !before[0].empty() && category == I::CHAR_RANKUP_MATERIAL;
        for (int i = 0; i < 3; ++i) {
            if (isSecond) texts[i] = before[i] + (i ? "||" : "|") + texts[i];
            before[i] = texts[i];
            places.Set(place + i, texts[i]);
        }
    };
    if (category == I::CHAR_LEVELUP_MATERIAL)
        for (auto [kind, place] : levels) tell(kind, place);
    else
        for (auto [kind, place] : ranks) tell(kind, place);
    Send(paid.event, places);
}

auto IsKit(bool heals) {
    return [heals](const RewardItem& item) {
        return item.m_ItemCategory == I::ALLIANCE_HEAL_REVIVE_KIT &&
               (First(item).find("HEAL") != std::string::npos) == heals;
    };
}
bool IsAllianceEnergy(const RewardItem& item) {
    return item.m_ItemCategory == I::ENERGY_REFILLS && item.m_subType2 == 1;
}

void TellRobotsAndKits(const Paid& paid) {
    Places places = HeadOf(paid, "Others1");
    bool isAny = false;
    auto tell = [&](int place, const char* label, auto is) {
        Rewards items = Those(paid.items, is);
        if (items.empty()) return;
        bool isRobot = items[0].IsRobot();
        places.Set(place, label)
            .Set(place + 1, Each(items, First))
            .Set(place + 2, Each(items, isRobot ? Second : Quantity));
        isAny = true;
    };
    tell(2, "Robots", Is(I::CHARACTERS));
    tell(5, "ALLIANCE_HEAL_KIT", IsKit(true));
    tell(8, "ALLIANCE_REVIVE_KIT", IsKit(false));
    tell(14, "BOOSTS", Is(I::BOOSTS));
    tell(17, "Alliance_Energy_Refills", IsAllianceEnergy);
    tell(20, "GACHA", Is(I::GACHA));
    tell(23, "GACHA_SHARDS", Is(I::GACHA_SHARDS));
    if (isAny) Send(paid.event, places);
}

void TellSkillMaterials(const Paid& paid) {
    static constexpr std::pair<I, int> materials[] = {
        {I::OVERDRIVE_MATERIAL, 2}, {I::SKILL_MATERIAL_SMASH, 6}, {I::SKILL_MATERIAL_STEAL, 14}};
    Places places = HeadOf(paid, "Others2");
    bool isAny = false;
    for (auto [category, place] : materials) {
        Rewards items = Those(paid.items, Is(category));
        if (items.empty()) continue;
        places.Set(place, category)
            .Set(place + 1, Each(items, First))
            .Set(place + 2, Each(items, Second))
            .Set(place + 3, Each(items, Quantity));
        isAny = true;
    }
    if (isAny) Send(paid.event, places);
}

// With `always`, there is also a report if the rewards contain no money.
void TellMoney(const std::string& event, const Paid& paid, const EventData& season, bool always) {
    Places places({{0, OwnAlliance() ? OwnAlliance()->name : ""},
                   {2, OwnAlliance() ? Value(OwnAlliance()->memberCount) : ""},
                   {4, GetXPLevel()},
                   {5, XpOf(paid.items)},
                   {6, GetXPBalance()},
                   {7, AlliancePlaces().At(8)},
                   {8, RankIn(season) > 0 ? Value(RankIn(season)) : "NA"},
                   {9, std::max(season.Score(), 0.0)},
                   {11, paid.of.ids},
                   {12, paid.of.names},
                   {13, paid.map.difficulty},
                   {14, paid.map.node},
                   {20, paid.map.difficulty.empty() ? "" : TeamRating()},
                   {21, paid.map.wanted}},
                  Places::Record);
    Rewards money = Those(paid.items, [](const RewardItem& item) { return item.IsMoney(); });
    for (const RewardItem& item : money) {
        auto currency = eCurrency(item.m_subType1);
        SendText(event, places.Set(1, currency).Set(25, "Source").Text(), {currency, item.m_quantity});
    }
    if (money.empty() && always) Send(event, places);
}

void OnAllianceEventRewards(const std::string& moneyEvent, const Paid& paid, const EventData& season, bool always) {
    TellMoney(moneyEvent, paid, season, always);
    TellMaterials(paid, "Levelup", I::CHAR_LEVELUP_MATERIAL);
    TellMaterials(paid, "Rankup", I::CHAR_RANKUP_MATERIAL);
    TellRobotsAndKits(paid);
    TellSkillMaterials(paid);
}

// Reports rewards, but only while a season is running.
void OnAllianceEventCaptureRewards(const char* moneyEvent, const char* event, const Rewards& items, bool always,
                                   const MapPlace& map = MapPlace::Now()) {
    if (const EventData* season = AllianceSeasonNow(); season && Coop())
        OnAllianceEventRewards(moneyEvent, {event, NamesNow(), map, items}, *season, always);
}

void Alliance_Event_Point_Multiplier() {
    auto active = AllianceBoostManager::Active(), waiting = AllianceBoostManager::Waiting();
    if (active.empty()) return;
    auto isOwn = [](const AllianceBoostItem& item) { return item.m_UserName == QV_SignedIn::userName; };
    auto own = std::ranges::count_if(active, isOwn);
    Names now = NamesNow();
    MapPlace map = MapPlace::Now();
    Send("Alliance_Event_Point_Multiplier", Places({{0, OwnAlliance() ? OwnAlliance()->name : ""},
                                                    {1, OwnAlliance() ? OwnAlliance()->tag : ""},
                                                    {2, active.size()},
                                                    {3, own + std::ranges::count_if(waiting, isOwn)},
                                                    {4, active.size() + waiting.size()},
                                                    {5, own > 0 ? "Owned" : "NotOwned"},
                                                    {11, now.ids},
                                                    {12, now.names},
                                                    {13, map.difficulty},
                                                    {14, map.node}},
                                                   Places::Record));
}

void Alliance_Event_Point_Multiplier_Earned(const Value& source, const Value& id, const Rewards& rewards) {
    if (const RewardItem* earned = RewardAnalyser::GetAllianceMultiplierReward(rewards))
        Send("Alliance_PM_Gained", {{0, source},
                                    {1, id},
                                    {2, earned->m_quantity},
                                    {3, GetXPLevel()},
                                    {4, OwnAlliance() ? OwnAlliance()->name : ""},
                                    {5, OwnAlliance() ? OwnAlliance()->tag : ""}});
}

// Such as "Story_1_Season_0_Ep_2".
std::string StoryPlaceOf(MapEnd end) {
    StoryPlace place = StoryPlace::Now();
    if (!StoryModeManager::Instance().IsExtendedStory()) end = MapEnd::Episode;
    std::string text = fmt::format("Story_{}", StoryModeManager::Instance().m_storyIndex);
    if (end != MapEnd::Story && end != MapEnd::StoryAll) text += fmt::format("_Season_{}", place.season);
    if (end == MapEnd::Episode || end == MapEnd::EpisodeAll) text += fmt::format("_Ep_{}", place.episode);
    return end == MapEnd::Season || end == MapEnd::Story ? text : text + "_100% ";
}

void TellSeasonRewards(const EventData& season, const char* what, const Rewards& rewards) {
    std::string event = fmt::format("Alliance_Season_{}_Rewards", what);
    OnAllianceEventRewards(event + "_Currency", {event, {season.LeagueID(), season.league->name}, {}, rewards}, season,
                           false);
}

void Alliance_Season_Milestone_Achieved(const EventData& event, int number) {
    if (event.mode == eGameMode::ALLIANCE_SEASONS || event.IsAllianceEventSet())
        Send("Alliance_Season_Milestone_Achieved",
             Record().Set(11, event.LeagueID()).Set(12, OwnerOf(OwnAlliance())).Set(13, number).Set(14, number));
}

void OnSeasonRank(const EventData& season, const GoalEvents::PlaceOnBoard& place, const Rewards& rewards) {
    Send("Alliance_Season_Rank_Achieved", Record()
                                              .Set(9, std::int64_t(place.rank))
                                              .Set(10, place.score)
                                              .Set(11, season.LeagueID())
                                              .Set(12, OwnerOf(OwnAlliance()))
                                              .Set(13, std::int64_t(place.rank)));
    TellSeasonRewards(season, "Rank", rewards);
}

void OnMapEnd(MapEnd end, const Rewards& rewards) {
    if (end == MapEnd::EpisodeAll)
        return OnAllianceEventCaptureRewards("Alliance_Event_Complete_100", "Alliance_Event_Complete_100_Rewards",
                                             rewards, true);
    OnAllianceEventCaptureRewards("Alliance_Event_Difficulty_Complete", "Alliance_Event_Difficulty_Complete_Rewards",
                                  rewards, true);
}

void Alliance_Event_Difficulty_Begin() {
    MapPlace map = MapPlace::Now();
    Places places = Record().Set(14, map.difficulty).Set(21, TeamRating()).Set(22, map.wanted);
    SetTeam(places);
    Send("Alliance_Event_Difficulty_Begin", places);
}

void Alliance_Event_Path_Complete(const DifficultyProgressionData& progress) {
    const EventData& event = *Coop();
    MapPlace map = MapPlace::Now();
    const auto& ways = progress.m_TraversedNodePathsStr;  // the finished paths, without the present one
    bool isNewWay = std::ranges::count(ways, progress.m_CurrentTraversingPath) == 0;
    Places now = Record(), places({{11, event.LeagueID() + "|"},
                                   {12, (event.league ? event.league->name : "") + "|"},
                                   {13, map.difficulty},
                                   {14, map.node},
                                   {15, ways.size() + (isNewWay ? 1 : 0)},
                                   {16, float(progress.NodesWon()) / float(std::max(progress.NodesCount(), 1))},
                                   {21, TeamRating()},
                                   {22, map.wanted}},
                                  Places::Record);
    for (int place = 0; place <= 2; ++place) places.Set(place, now.At(place));
    // In this report, these values stand one place earlier than in the others.
    for (int place = 4; place <= 9; ++place) places.Set(place, now.At(place + 1));
    Send("Alliance_Event_Path_Complete", places);
}

bool entersAllianceMap = false;  // the player has entered an alliance's map and hasn't fought there yet
MapPlace fought;                 // stored, because the player moves on before the end of the fight is reported

const Topic allianceEvents([] {
    When(
        MapEvents::OnFightEnds,
        [] {
            if (IsForAlliance(MapPosition::Mode())) fought = MapPlace::Now();
        },
        true);
    When(PanelMenuEventsEvents::OnEventChosen, [](const EventData& event) {
        if (event.mode == eGameMode::ALLIANCE_EVENT) Send("Alliance_Event_Enter", Record().Set(16, GetSelfClanRole()));
    });
    engine::OnReset([] { entersAllianceMap = false; });
    When(MapEvents::OnNodeEntered, [](MapProgress& progress, const EpisodeNode&) {
        entersAllianceMap |= progress.Mode() == eGameMode::ALLIANCE_EVENT && IsBeforeFirstFight(progress);
    });
    When(PanelMenuEventsEvents::OnEventEntered, [](const EventData& event, bool isIn) {
        entersAllianceMap |= isIn && event.mode == eGameMode::ALLIANCE_EVENT;
    });
    When(MapEvents::OnEndReached, [](MapProgress& progress, MapEnd end, const Rewards& rewards) {
        bool isStory = progress.Mode() == eGameMode::STORY_MODE;
        const EventData* event = IsForAlliance(progress.Mode()) ? Coop() : MapPosition::Current().m_PvEEvent.Get();
        Alliance_Event_Point_Multiplier_Earned(progress.Mode(),
                                               isStory ? StoryPlaceOf(end)
                                               : event ? event->LeagueID()
                                                       : "",
                                               rewards);
        if (!IsForAlliance(progress.Mode()) || rewards.empty()) return;
        OnMapEnd(end, rewards);
        auto episode = progress.GetCurrentEpisode();
        if (end == MapEnd::Episode && event && episode && episode->m_IsBranchNode)
            Alliance_Event_Path_Complete(*progress.GetDifficultyData());
    });
    When(GoalEvents::OnMilestoneReached, Alliance_Season_Milestone_Achieved);
    When(GoalEvents::OnMilestoneRewarded, [](EventData& event, int, const Rewards& rewards) {
        if (event.mode == eGameMode::ALLIANCE_SEASONS) TellSeasonRewards(event, "Milestone", rewards);
        Alliance_Event_Point_Multiplier_Earned(event.mode, event.LeagueID(), rewards);
    });
    When(GoalEvents::OnPlaceRewarded,
         [](EventData& event, const GoalEvents::PlaceOnBoard& place, const Rewards& rewards) {
             if (event.mode == eGameMode::ALLIANCE_SEASONS) OnSeasonRank(event, place, rewards);
             Alliance_Event_Point_Multiplier_Earned(event.mode, event.LeagueID(), rewards);
         });
    When(GoalEvents::OnTaskClaimed, [](const Quest& quest, const TaskBase& task, bool isBonus, bool byHimself) {
        const TaskDefinition& rules = task.m_TaskDefn;
        if (!byHimself)
            Alliance_Event_Point_Multiplier_Earned(quest.Event().mode, quest.Event().LeagueID(),
                                                   (isBonus ? rules.m_BonusRwds : rules.m_BasicRwds).m_ItemList);
    });
    When(PanelMenuSocialEvents::OnMessageClaimed, [](const InboxMessage& message, bool) {
        Alliance_Event_Point_Multiplier_Earned("INBOX", message.m_RefRewardMsg->rewardId, message.m_RewardItem);
    });
    When(MenuEvents::OnPopupAnswered, [](const PopUpBase& popup, PopupButtonClick answer) {
        bool isQuit = popup.callbackTag == "Quit" && answer == PopupButtonClick::RightButtonClick;
        MapPlace map = MapPlace::Now();
        if (isQuit && MapPosition::Mode() == eGameMode::ALLIANCE_EVENT)
            Send("Alliance_Event_Quit", Record().Set(14, map.difficulty).Set(15, map.node));
    });
});

}  // namespace

void TellAllianceFightStart() {
    MapPlace map = MapPlace::Now();
    if (map.isFirst) Send("Alliance_Event_Path_Begin", Record().Set(14, map.difficulty).Set(15, 0));
    const bool enters = MapPosition::Mode() == eGameMode::ALLIANCE_EVENT && std::exchange(entersAllianceMap, false);
    if (enters || map.isFirst) Alliance_Event_Difficulty_Begin();
    Send("Alliance_Event_Fight_Start", Record().Set(14, map.difficulty).Set(15, map.node).Set(16, GetSelfClanRole()));
    Alliance_Event_Point_Multiplier();
}

static void Alliance_Event_Fight_End(const FightResult& result) {
    const MapPlace& map = fought;
    AllianceProgressDisplay won;
    const auto* last = result.won ? AllianceSeason::LastFight() : nullptr;
    if (last) won = *last;
    else won.PointsMultiplier = float(AllianceBoostManager::AllianceMultiplier());
    // The points before the alliance's multiplier.
    auto plain = [&](int points) { return int(std::ceil(float(points) / won.PointsMultiplier - 0.001f)); };
    Places places = Record(FightXp());
    SetTeam(places);
    const ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    auto leads = team && !team->PlayerDetails().empty() ? team->PlayerDetails()[0] : nullptr;
    Send("Alliance_Event_Fight_End", places.Set(11, map.node)
                                         .Set(14, map.target)
                                         .Set(19, result.won ? "Win" : WordFor(result))
                                         .Set(20, plain(won.PointsBase))
                                         .Set(21, won.PointsMultiplier)
                                         .Set(22, won.PointsBonus)
                                         .Set(23, won.Total())
                                         .Set(24, Bars(plain(won.PointsHeadliner), won.PointsMultiplier))
                                         .Set(25, leads ? Bars(leads->m_eNames, leads->m_characterRarity) : ""));
}

static void TellAllianceFightRewards() {
    Rewards items = Before().certain;
    if (Before().shards > 0)  // a fight in a war brings no shards
        items.emplace_back(I::GACHA_SHARDS, Number(GachaType::ALLIANCE_SHARDS), -1, Before().shards);
    OnAllianceEventCaptureRewards("Alliance_Event_Fight_Rewards_Currency", "Alliance_Event_Fight_Rewards", items, false,
                                  fought);
}

// Reports the rewards of a won fight, and then the fight itself. A fight in a war has no report of its own.
void TellAllianceFightEnd(const FightResult& result) {
    if (result.won) TellAllianceFightRewards();
    if (MapPosition::Mode() == eGameMode::ALLIANCE_EVENT) Alliance_Event_Fight_End(result);
}

}  // namespace QVA
