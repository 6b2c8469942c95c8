#include <cmath>

#include "analytics/Fights.h"
#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "engine/scene/Loop.h"
#include "online/records/QV_League.h"
#include "online/records/QV_LeagueConfigs.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/Team.h"
#include "player/items/ItemInventory.h"
#include "progression/EpisodeData.h"
#include "progression/GoalEvents.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "robots/CharacterDetails.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "ui/PopUpBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuEventsEvents.h"

namespace QVA {
namespace {

const EventData* Event() { return MapPosition::Current().m_PvEEvent.Get(); }
bool IsEvent(const MapProgress& progress) { return progress.Mode() == eGameMode::PVE_EVENT && Event(); }

template <class E>
std::string ListOf(const std::vector<E>& values, const char* separator) {
    std::vector<std::string> names;
    for (E value : values) names.push_back(Value(value).Text());
    return Join(names, separator);
}

int FirstXp(const EpisodeNode& node) {
    const RewardItem* first = FirstOf(node.m_nodeReward.m_ItemList);
    return first && first->m_ItemCategory == eItemCategory::XP ? first->m_quantity : 0;
}

std::string OpponentsOf(const EpisodeNode& node) {
    Robots robots;
    for (const auto& opponent : node.GetAllOpponentsList()) robots.push_back(opponent->m_characterDetails);
    return robots.size() > 3 ? "" : GetCharacterInfo_(robots);
}

// Which robots may take part: "CLASS|COMBAT||RARITY|STAR_2".
std::string RulesOf(const EventData& event) {
    std::string text;
    if (const ModeData* rules = event.modeData.Get()) {
        auto add = [&](const char* what, const std::string& list) {
            if (!list.empty()) text += std::string(text.empty() && *what == 'C' ? "" : "||") + what + "|" + list;
        };
        add("CLASS", ListOf(rules->colorList, "|"));
        add("RARITY", ListOf(rules->rarityList, "|"));
        add("OVERDRIVE", ListOf(rules->overDriveList, "|"));
        add("SHOWTYPE", ListOf(rules->showTypeList, "|"));
    }
    return event.m_isTeamSelect ? text + "||" + GetTeamSelectString() : text;
}

std::string ReplaysOf(const EventData& event) {
    return event.CanReplay || event.EnableDifficultyScaling ? "YES" : "NO";
}

// Many special currencies share two wallets, one after the other. So a report names the currency by its own number.
eCurrency KindOf(eCurrency currency) {
    const GameVariables& rules = GameVariables::Instance();
    return currency == eCurrency::Special    ? eCurrency(rules.m_SpecialCurrency.currencyId)
           : currency == eCurrency::Special2 ? eCurrency(rules.m_Special2Currency.currencyId)
                                             : currency;
}

// What the next report is about: a refused entry to the event, a paid one, or the way into the first fight.
enum class Visit { Refused, Paid, GoesOn };
void OnEventsBegin(const EventData& event, Visit visit, const std::string& head, const std::string& replays) {
    std::vector<std::string> fields = {head};
    if (const Team* team = PlayerData::Instance->CurrentTeam())
        for (const CharacterSlot& slot : team->m_characterSlots) {
            auto robot = slot.GetCharacter();
            fields.push_back(!slot.IsUnlocked() ? "Locked" : robot ? GetCharacterInfo(robot.Get()) : "Empty");
        }
    fields.insert(fields.end(),
                  {GetXPStatus(), event.league->name, RulesOf(event), BoolEvaluator(visit != Visit::Refused)});
    const ModeData* rules = event.modeData.Get();
    bool isPaid = visit == Visit::Paid && rules && rules->costType != eCurrency::None && rules->cost > 0;
    fields.push_back(isPaid ? "Sink" : "");
    fields.push_back(replays);
    Money price;
    if (isPaid) price = {KindOf(rules->costType), rules->cost, "Sink", Money::BalanceOf(rules->costType)};
    SendText("Events_Begin", Join(fields, ";"), price);
    if (!rules || !rules->GetEligibilityLocation()) return;
    Places place({{0, head}, {1, rules->longitude}, {2, rules->latitude}, {3, rules->radius}, {8, TeamSelect(&event)}},
                 isPaid ? 11 : 10);
    if (isPaid) Send("Events_Begin_Loc", place, price);
    else Send("Events_Begin_Loc", place);
}

std::string HeadOf(const EventData& event) { return fmt::format("EV{}_{}", event.league->id, event.league->name); }

// Reports that the player goes into the event's first fight. If the event can be repeated, also reports how often the
// player has finished this difficulty, and how often it may still be played.
void OnTeamChosen(const EventData& event) {
    std::string replays = ReplaysOf(event);
    if (replays == "YES" && event.m_PvEMode) {
        int difficulty = event.m_PvEMode->m_currentDifficultyIndex, runs = event.m_PvEMode->GetCompletions(difficulty);
        replays = fmt::format("YES ;{};{}", runs, event.m_PvEMode->ReplayMax(difficulty) - runs);
    }
    OnEventsBegin(event, Visit::GoesOn, GetPvEEventModeStatus(), replays);
}

void OnEvents_Node_Selection(const MapProgress& progress, const EpisodeNode& node) {
    const RewardItem* first = FirstOf(node.m_nodeReward.m_ItemList);
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    Places places{{0, GetPvEEventModeStatus()},
                  {1, first ? GetItemNameQty(*first) : ""},
                  {3, first ? Value(first->m_ItemCategory) : ""},
                  {4, items.GetGachaShards(GachaType::EVENT_SHARDS)},
                  {6, GetXPStatus(FirstXp(node))},
                  {7, Event()->league->groupInfo ? Event()->league->groupInfo->id : ""},
                  {8, TeamSelect(Event())},
                  {9, Bars(CostOf(progress, node), GetEnergy())}};
    bool isMoney = first && first->IsMoney();
    SendForMoney("Events_Node_Selection", places, isMoney ? Rewards{*first} : Rewards());
}

const EnhancementData& HelpAt(const EpisodeNode& node) {
    return node.GetUserChosenEnhancementValid() ? node.m_UserChosenEnhancement : node.GetEnhancement();
}

void OnEvents_Node_Selection_Enhancements(const EpisodeNode& node) {
    const EnhancementData& help = HelpAt(node);
    static constexpr const char* whom[] = {"Both", "Player", "AI"};
    const bool isKnown = IsDefined(help.playerType);
    Send("Events_Node_Selection_Enhancements", Places({{0, GetPvEEventModeStatus()},
                                                       {1, OpponentsOf(node)},
                                                       {2, Bars(help.enhancementType, help.value)},
                                                       {9, isKnown ? whom[Number(help.playerType)] : ""},
                                                       {10, GetXPStatus(FirstXp(node))}},
                                                      Places::Record));
}

void OnEventsFightEndBranch(const std::string& way, bool ends) {
    for (const char* event : {"Events_Fight_End_Branch", "Event_Path_Complete"}) {
        Send(event, {{0, GetPvEEventModeStatus()}, {1, way}, {8, TeamSelect(Event())}});
        if (!ends) return;
    }
}

void OnEvent_Exit_Episode(bool leaves) {
    Send("Events_Exit_Episode",
         {{0, GetPvEEventModeStatus()}, {1, leaves ? "Yes" : "Cancel"}, {6, GetXPLevel()}, {8, TeamSelect(Event())}});
}

std::string Head(const EventData& event, int difficulty) {
    return fmt::format("EV{}_{}|{}", event.league->id, event.league->name, Value(eDifficulty(difficulty)).Text());
}

Places PrizeOf(const EventData& event, const Rewards& rewards) {
    return {{0, PlaceIn(event)}, {4, event.rank}, {6, GetXPStatus(LastXpOf(rewards))}};
}

void OnEventsRankReward(const EventData& event, std::int64_t rank, const Rewards& rewards) {
    Money money = Source(eCurrency::None, -1);
    for (const RewardItem& item : rewards)
        if (item.IsMoney(eCurrency::Gold) || item.IsMoney(eCurrency::Cash))
            money = Source(eCurrency(item.m_subType1), item.m_quantity);
    Send("Events_Rank_Reward", PrizeOf(event, rewards).Set(3, rank), money);
}

void TellEnd(const EventData& event, const std::string& place, bool all, const Rewards& rewards) {
    SendRewards(all ? "Events_Complete_100" : "Events_Difficulty", place, rewards, &event);
    const char* name = all ? "Event_Complete_100" : "Event_Difficulty_Complete";
    Places places{{0, place},
                  {2, all ? "Yes" : ""},
                  {6, GetXPStatus(all ? LastXpOf(rewards) : XpOf(rewards))},
                  {8, all ? TeamSelect(&event) : ""}};
    bool isPaid = false;
    for (const RewardItem& item : rewards) {
        auto currency = eCurrency(item.m_subType1);
        if (!item.IsMoney() || currency > eCurrency::Cash) continue;
        Send(name, places.Set(1, currency).Set(8, TeamSelect(&event)), Source(currency, item.m_quantity));
        isPaid = true;
    }
    if (!isPaid) Send(name, places);
}

void OnBoxOpened(const EventData& event, const std::string& place, eRewardBoxTier tier, int index,
                 const Rewards& contents) {
    SendBox("Events_Difficulty_Box_Rewards", place, tier, index, contents, &event);
    for (const RewardItem& item : contents) {
        auto currency = eCurrency(item.m_subType1);
        if (!item.IsMoney() || currency > eCurrency::Cash) continue;
        Send("Events_Difficulty_Box_Rewards_Currency", {{0, place}, {1, Bars(tier, index)}, {6, GetXPStatus()}},
             {currency, item.m_quantity});
    }
}

bool entersEvent = false;  // the player has entered an event and hasn't fought there yet

const Topic events([] {
    When(PanelMenuEventsEvents::OnEventEntered, [](const EventData& event, bool isIn) {
        entersEvent |= isIn && event.mode == eGameMode::PVE_EVENT;
        if (event.mode == eGameMode::PVE_EVENT)
            OnEventsBegin(event, isIn ? Visit::Paid : Visit::Refused, HeadOf(event), isIn ? ReplaysOf(event) : "NO");
        if (event.mode == eGameMode::ALLIANCE_WAR) OnEventsBegin(event, Visit::Refused, HeadOf(event), "NO|0");
    });
    engine::OnReset([] { entersEvent = false; });
    When(MapEvents::OnNodeEntered, [](MapProgress& progress, const EpisodeNode&) {
        entersEvent |= progress.Mode() == eGameMode::PVE_EVENT && IsBeforeFirstFight(progress);
    });
    When(MapEvents::OnNodeEntered, [](MapProgress& progress, const EpisodeNode& node) {
        if (IsEvent(progress)) OnEvents_Node_Selection(progress, node);
    });
    When(
        MapEvents::OnNodeEntered,
        [](MapProgress& progress, const EpisodeNode& node) {
            if (!IsEvent(progress)) return;
            if (node.GetAbilityValid())
                TellNodeAbilities("Events_Node_Selection_Abilities", GetPvEEventModeStatus(), node);
            if (HelpAt(node).IsValid()) OnEvents_Node_Selection_Enhancements(node);
        },
        true);
    When(MapEvents::OnNodeEntered, [](MapProgress& progress, const EpisodeNode& node) {
        if (IsEvent(progress) && node.GetEligibilityValid())
            TellNodeRules("Events_Node_Req", GetPvEEventModeStatus(), node);
    });
    When(MapEvents::OnNodeRefused, [](MapProgress& progress, const EpisodeNode& node, int index) {
        if (IsEvent(progress)) TellNodeRules("Events_Node_Req", GetPvEEventModeStatus({}, index), node);
    });
    When(MapEvents::OnWayExtended, [](MapProgress& progress, const std::string& way, bool ends) {
        if (IsEvent(progress) && progress.GetCurrentEpisode()->GetBranching())
            OnEventsFightEndBranch(NodesOf(way), ends);
    });
    When(MapEvents::OnEndReached, [](MapProgress& progress, MapEnd end, const Rewards& rewards) {
        if (!IsEvent(progress)) return;
        AfterFight([event = MapPosition::Current().m_PvEEvent,
                    place = Head(*Event(), progress.m_currentDifficultyIndex), end,
                    rewards] { TellEnd(*event, place, end == MapEnd::EpisodeAll, rewards); });
    });
    When(MapEvents::OnBoxOpened, [](MapProgress& progress, eRewardBoxTier tier, int index, const Rewards& contents) {
        if (!IsEvent(progress)) return;
        AfterFight([event = MapPosition::Current().m_PvEEvent,
                    place = Head(*Event(), progress.m_currentDifficultyIndex), tier, index,
                    contents] { OnBoxOpened(*event, place, tier, index, contents); });
    });
    When(GoalEvents::OnPlaceRewarded,
         [](EventData& event, const GoalEvents::PlaceOnBoard& place, const Rewards& rewards) {
             if (event.mode == eGameMode::PVE_EVENT) OnEventsRankReward(event, std::int64_t(place.rank), rewards);
         });
    When(GoalEvents::OnMilestoneRewarded, [](EventData& event, int, const Rewards& rewards) {
        if (event.mode == eGameMode::PVE_EVENT) Send("Events_Milestone_Completed", PrizeOf(event, rewards));
    });
    When(PanelMenuEventsEvents::OnEventRunOut, [](EventData& event) {
        if (event.m_PvEMode && event.m_PvEMode->IsCompleted()) return;  // reported when the player finished the event
        int difficulty = event.m_PvEMode ? event.m_PvEMode->m_currentDifficultyIndex : 0;
        Send("Event_Complete_100",
             {{0, Head(event, difficulty)}, {2, "No"}, {6, GetXPStatus()}, {8, TeamSelect(&event)}});
    });
    When(MenuEvents::OnPopupAnswered, [](const PopUpBase& popup, PopupButtonClick answer) {
        bool isEvent = popup.callbackTag == "Quit" && MapPosition::Mode() == eGameMode::PVE_EVENT;
        if (isEvent && answer != PopupButtonClick::CloseButtonClick)
            OnEvent_Exit_Episode(answer == PopupButtonClick::RightButtonClick);
    });
});

}  // namespace

void TellNodeRules(const std::string& event, const std::string& place, const EpisodeNode& node) {
    const EntryEligibilty& rules = node.m_entryEligibility;
    Team* team = PlayerData::Instance->CurrentTeam();
    std::string unused;
    Send(event, {{0, place},
                 {1, YesNo(team && rules.GetEligible(team->GetCharacterListForTeam(), true, unused))},
                 {2, ListOf(rules.showTypeList, "+")},
                 {3, ListOf(rules.moveGender, "+")},
                 {4, ListOf(rules.colorList, "+")},
                 {5, ListOf(rules.characterList, "+")},
                 {6, ListOf(rules.rarityList, "+")},
                 {7, ListOf(rules.overDriveList, "+")}});
}

void TellNodeAbilities(const char* event, const std::string& place, const EpisodeNode& node) {
    Places places{{0, place}, {1, OpponentsOf(node)}, {10, GetXPStatus(FirstXp(node))}};
    const auto& groups = node.m_dynamicAbility.m_abilityGroupList;  // the report has places for the first eight
    for (std::size_t i = 0; i < std::min<std::size_t>(groups.size(), 8); ++i)
        places.Set(int(i) + 2, Bars(groups[i]->m_ability, groups[i]->m_abilityTrigger));
    Send(event, places);
}

std::string NodesOf(const std::string& way) {
    std::vector<std::string> nodes;
    for (int node : DifficultyProgressionData::GetNodeListFromString(way)) nodes.push_back(std::to_string(node));
    return Join(nodes, "|");
}

int CostOf(const MapProgress& progress, const EpisodeNode& node) {
    return progress.GetCurrentEpisode()->GetEnergy(progress.m_currentDifficultyIndex, node.m_id);
}

static std::string RobotAt(const Robots& team, std::size_t i) { return GetCharacterInfoForEvent(At(team, i)); }

static std::string ChosenHelp() {
    const EpisodeNode* node = MapPosition::Current().m_episodeNode;
    if (!node || !node->GetEnhancementChoicesValid() || !node->GetUserChosenEnhancementValid()) return {};
    const EnhancementData& help = node->m_UserChosenEnhancement;
    return Bars(help.enhancementType, help.value, help.playerType);
}

// For a cooperative event, such as "20|20|G7": number of players in the player's group, its maximum, and its id.
static std::string Company() {
    const QV_League& league = *Event()->league;
    if (!Event()->coopTargets || !league.groupInfo || league.groupConfigs.empty()) return {};
    return Bars(league.groupInfo->Count(), league.groupConfigs[0].groupSize, league.groupInfo->id);
}

double HarmDone() {
    const EventData* event = MapPosition::Mode() == eGameMode::PVE_EVENT ? Event() : nullptr;
    auto* target =
        event && event->coopTargets ? event->coopTargets->GetTargetByFightIndex(Before().eventNode) : nullptr;
    return target ? target->yourScore : -1;
}

// The number of items from the fight. For a co-operative event, also the group's id and the player's damage.
static std::string Gain(std::size_t things) {
    std::string text = std::to_string(things);
    if (!Event()->coopTargets) return text;
    if (auto& group = Event()->league->groupInfo; group && !Event()->m_isTeamSelect) text += "|" + group->id;
    return HarmDone() < 0 ? text : fmt::format("{}|{}", text, int(std::ceil(HarmDone() - Before().harmDone)));
}

Places EventFightStart(int count) {
    Robots mine = MyTeam(), theirs = TheirTeam();
    std::string boosts = GetActiveBoosts(), team = TeamSelect(Event());
    return Places({{0, GetPvEEventModeStatus()},
                   {1, RobotAt(mine, 0)},
                   {2, RobotAt(theirs, 0)},
                   {3, Company()},
                   {4, OpponentsMinds()},
                   {5, OpponentsSkills()},
                   {6, GetXPStatus()},
                   {7, BoolEvaluator(GetSynergyStatus(mine))},
                   {8, team.empty() ? boosts : boosts + "||" + team},
                   {9, GetEnergy()},
                   {10, ChosenHelp()},
                   {11, RobotAt(mine, 1)},
                   {12, RobotAt(mine, 2)},
                   {13, RobotAt(theirs, 1)},
                   {14, RobotAt(theirs, 2)}},
                  count);
}

void TellEventFightStart(bool byItself) {
    if (std::exchange(entersEvent, false) && Event()) OnTeamChosen(*Event());
    Send("Events_Fight_Start", EventFightStart(23).Set(22, YesNo(byItself)));
}

static std::string PlaceOfFight() { return GetPvEEventModeStatus({}, Before().eventNode, Before().eventDifficulty); }

Places EventFightEnd(const FightResult& result) {
    const FightBefore& fight = Before();
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    Robots mine = MyTeam(), theirs = TheirTeam();
    std::string team = TeamSelect(Event());
    Places places({{0, PlaceOfFight()},
                   {1, RobotAt(mine, 0)},
                   {2, RobotAt(theirs, 0)},
                   {3, Gain(result.won ? 1 + fight.certain.size() + fight.ofBelt.size() : 0)},
                   {4, WordFor(result)},
                   {5, MinutesFought()},
                   {6, GetXPStatus(result.won ? FightXp() : 0)},
                   {7, BoolEvaluator(GetSynergyStatus(mine))},
                   {8, team.empty() ? BeltsHeld() : BeltsHeld() + "|" + team},
                   {9, Bars("EVENTS", result.won && !result.quit ? fight.shards : 0,
                            items.GetGachaShards(GachaType::EVENT_SHARDS))},
                   {15, 0},
                   {16, 0},
                   {20, YesNo(result.byItself)}},
                  21);
    if (result.won)
        places.Set(11, RobotAt(mine, 1))
            .Set(12, RobotAt(mine, 2))
            .Set(13, RobotAt(theirs, 1))
            .Set(14, RobotAt(theirs, 2));
    return places;
}

void TellEventFightEnd(const FightResult& result) {
    SendFightEnd("Events_Fight_End", EventFightEnd(result), result.won);
    if (result.won) SendRewards("Events_Fight", PlaceOfFight(), FightRewards(), Event());
}

}  // namespace QVA
