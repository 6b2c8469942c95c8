#include "analytics/Fights.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/Team.h"
#include "player/items/ItemInventory.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "ui/PopUpBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/TutorialEvents.h"

// Reports about the story. Their names begin with "PVE_" for the default story and "SPVE_" for tours.

namespace QVA {
namespace {

bool IsTour() { return StoryModeManager::Instance().IsExtendedStory(); }
std::string Named(const char* event) { return (IsTour() ? "SPVE_" : "PVE_") + std::string(event); }

bool IsStory(const MapProgress& progress) { return progress.Mode() == eGameMode::STORY_MODE; }

std::string NodeText(int node) {
    StoryPlace place = StoryPlace::Now();
    place.node = node;
    return GetStoryModeStatus({}, place);
}

std::string EpisodeText() {
    StoryPlace place = StoryPlace::Now();
    place.node = 0;
    return GetStoryModeStatus({}, place, Form::Short);
}

// The episode that the player has entered. It isn't reported before the first fight there.
std::string entered;
// The player's answer to the warning that the team is too weak: "Continue" or "Edit_Team".
std::string toWarning;

void OnPveBeginEpisode(const MapProgress& progress) {
    std::string text = GetStoryModeStatus();
    if (const Team* team = PlayerData::Instance->CurrentTeam())
        for (const CharacterSlot& slot : team->m_characterSlots) {
            auto robot = slot.GetCharacter();
            text += ";" + (!slot.IsUnlocked() ? "Locked" : robot ? GetCharacterInfo(robot.Get()) : "Empty");
        }
    text += ";" + GetXPStatus() + ";" + progress.GetCurrentEpisode()->m_episodeName;
    if (!toWarning.empty()) text += ";" + std::exchange(toWarning, "");
    SendText(Named("Begin_Episode"), text);
}

void OnPveNodeSelection(const MapProgress& progress, const EpisodeNode& node) {
    const RewardItem* first = FirstOf(node.m_nodeReward.m_ItemList);
    Places places{{0, GetStoryModeStatus()},
                  {1, first ? GetItemNameQty(*first) : ""},
                  {3, first ? Value(first->m_ItemCategory) : ""},
                  {6, GetXPLevel()},
                  {9, Bars(CostOf(progress, node), GetEnergy())}};
    if (IsTour() && first && first->m_ItemCategory == eItemCategory::REWARD_BOX)
        places.Set(2, Bars(eRewardBoxTier(first->m_subType1), first->m_quantity));
    if (!first || !first->IsMoney() || first->m_subType1 > Number(eCurrency::Cash))
        return Send(Named("Node_Selection"), places);
    Money money = Source(eCurrency(first->m_subType1), first->m_quantity);
    money.balance += first->m_quantity;  // the balance that the player would have with this reward
    Send(Named("Node_Selection"), places, money);
}

void OnPVE_Exit_Episode(bool leaves) {
    SendText(Named("Exit_Episode"), GetStoryModeStatus() + (leaves ? ";Yes" : ";Cancel"));
}

void OnPVE_Select_Rival(const StoryModeProgressionData& story) {
    Places places{{0, fmt::format("SEO{}_EP{}", story.m_currentSeasonIndex, story.m_currentEpisodeIndex)},
                  {1, Bars(story.m_currentRivalCharacter, story.m_currentRivalRarity)},
                  {6, GetXPLevel()}};
    // The two rivals that the player didn't choose. Without a choice, the places stay empty.
    auto others = story.m_currentRivalData.Choices;
    auto chosen = std::ranges::find(others, story.m_currentRivalCharacter, &SquadInfo::ID);
    if (chosen == others.end()) others.clear();
    else others.erase(chosen);
    for (std::size_t i = 0; i < std::min<std::size_t>(others.size(), 2); ++i)
        places.Set(int(i) + 8, Bars(others[i].ID, others[i].Rarity));
    Send("PVE_Select_Rival", places);
}

void OnSPVE_WayExtended(const std::string& way, bool byFight, bool ends) {
    Places places{{0, GetStoryModeStatus()}, {1, way}};
    if (byFight) Send("SPVE_Fight_End_Branch", places);
    if (ends) Send("SPVE_Path_Complete", places);
}

// At the end of an act or a tour, the player has already left the last episode, and may be on another difficulty.
std::string EndPlace(const StoryModeProgressionData& story, bool isLeft) {
    int tour = StoryModeManager::Instance().m_storyIndex;
    return Bars(fmt::format("{}{}_EP{}", IsTour() ? fmt::format("T{}_ACT", tour) : "SEO", story.m_currentSeasonIndex,
                            isLeft ? story.m_prevEpisodeIndex : story.m_currentEpisodeIndex),
                eDifficulty(isLeft ? story.m_prevDifficultyIndex : story.m_currentDifficultyIndex));
}

// Reports the end of an episode, season or story, with one report for each sum of gold or cash that it brings. An end
// without money is reported as well, but not one that only brings other currencies.
void TellEnd(const std::string& what, const std::string& place, const Rewards& rewards) {
    SendRewards(Named(what.c_str()), place, rewards);
    bool paysOther = false, pays = false;
    for (const RewardItem& item : rewards) {
        if (!item.IsMoney()) continue;
        (item.m_subType1 <= Number(eCurrency::Cash) ? pays : paysOther) = true;
    }
    Places places{{0, place}, {1, IsTour() ? "" : "Reward"}, {6, GetXPStatus(LastXpOf(rewards))}};
    if (!pays && paysOther) return;
    if (!IsTour() || !pays) return SendForMoney(Named((what + "_End").c_str()), places, rewards);
    for (const RewardItem& item : rewards)
        if (item.IsMoney() && item.m_subType1 <= Number(eCurrency::Cash))
            Send(Named((what + "_End").c_str()), places.Set(1, eCurrency(item.m_subType1)),
                 Source(eCurrency(item.m_subType1), item.m_quantity));
}

void OnEndReached(const StoryModeProgressionData& story, MapEnd end, const Rewards& rewards) {
    const char* seasons = IsTour() ? "Act" : "Season";
    std::string what = end == MapEnd::Episode || end == MapEnd::EpisodeAll ? "Episode"
                       : end == MapEnd::Season || end == MapEnd::SeasonAll ? seasons
                                                                           : "Tour";
    bool all = end == MapEnd::EpisodeAll || end == MapEnd::SeasonAll || end == MapEnd::StoryAll;
    std::string place = EndPlace(story, IsTour() && what != "Episode");
    AfterFight([what = what + (all ? "_100" : ""), place, rewards] { TellEnd(what, place, rewards); });
}

const Topic story([] {
    When(MapEvents::OnNodeEntered, [](MapProgress& progress, const EpisodeNode& node) {
        if (!IsStory(progress)) return;
        auto* map = progress.GetDifficultyData();
        // An episode also counts as entered if the player has paid for it earlier, and left before the first fight.
        if (map && (map->m_status != eStatus::ACTIVE || IsBeforeFirstFight(progress)))
            entered = EpisodeText(), toWarning = "";
        OnPveNodeSelection(progress, node);
        TellFirstTourNode();
    });
    When(
        MapEvents::OnNodeEntered,
        [](MapProgress& progress, const EpisodeNode& node) {
            if (IsStory(progress) && IsTour() && node.GetAbilityValid())
                TellNodeAbilities("SPVE_Node_Selection_Abilities", GetStoryModeStatus(), node);
        },
        true);
    When(MapEvents::OnNodeEntered, [](MapProgress& progress, const EpisodeNode& node) {
        if (IsStory(progress) && node.GetEligibilityValid())
            TellNodeRules(Named("Node_Req"), GetStoryModeStatus(), node);
    });
    When(MapEvents::OnNodeRefused, [](MapProgress& progress, const EpisodeNode& node, int index) {
        if (IsStory(progress)) TellNodeRules(Named("Node_Req"), NodeText(index), node);
    });
    When(MapEvents::OnWayExtended, [](MapProgress& progress, const std::string& way, bool ends) {
        if (IsStory(progress)) OnSPVE_WayExtended(NodesOf(way), progress.GetCurrentNode()->HasFight(), ends);
    });
    When(MapEvents::OnEndReached, [](MapProgress& progress, MapEnd end, const Rewards& rewards) {
        if (IsStory(progress)) OnEndReached(static_cast<StoryModeProgressionData&>(progress), end, rewards);
    });
    When(MapEvents::OnRivalChosen, OnPVE_Select_Rival);
    When(PanelMenuSquadSelectTeamEvents::OnTeamChosen, [](eGameMode mode, int rating, int recommended) {
        if (mode == eGameMode::STORY_MODE && entered == EpisodeText())
            toWarning = rating < recommended ? "Continue" : "";
    });
    When(MenuEvents::OnPopupAnswered, [](const PopUpBase& popup, PopupButtonClick answer) {
        if (popup.Object().name == "PanelPopupRatingWarning" && MapPosition::Mode() == eGameMode::STORY_MODE &&
            entered == EpisodeText() && answer == PopupButtonClick::LeftButtonClick) {
            toWarning = "Edit_Team";
            OnPveBeginEpisode(*StoryModeProgressionData::Current());
        }
        bool isStory = popup.callbackTag == "Quit" && MapPosition::Mode() == eGameMode::STORY_MODE;
        if (isStory && answer != PopupButtonClick::CloseButtonClick)
            OnPVE_Exit_Episode(answer == PopupButtonClick::RightButtonClick);
    });
});

}  // namespace

Places StoryFightStart(int count) {
    return Places({{0, GetStoryModeStatus()},
                   {1, GetTeamText(MyTeam())},
                   {2, GetTeamText(TheirTeam())},
                   {4, OpponentsMinds()},
                   {5, OpponentsSkills()},
                   {6, GetXPStatus()},
                   {7, YesNo(GetSynergyStatus(MyTeam()))},
                   {8, GetActiveBoosts()},
                   {9, GetEnergy()}},
                  count);
}

void TellEpisodeBegin() {
    // A new player's very first fight doesn't begin on a map, so no episode was entered.
    if (entered != EpisodeText() && TutorialEvents::Tutorial() != eTutorial::GAMEPLAY_1) return;
    entered.clear();
    OnPveBeginEpisode(*StoryModeProgressionData::Current());
    TellFirstTourBegin();
}

void TellStoryFightStart(bool byItself) {
    Places places = StoryFightStart(IsTour() ? 23 : 11);
    if (IsTour()) places.Set(22, YesNo(byItself));
    Send(Named("Fight_Start"), places);
}

Places StoryFightEnd(const FightResult& result, int count) {
    const FightBefore& fight = Before();
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    std::size_t things = (IsTour() ? fight.certain.size() : 1) + fight.ofBelt.size();
    return Places({{0, GetStoryModeStatus({}, fight.place)},
                   {1, GetTeamText(fight.mine)},
                   {2, GetTeamText(fight.theirs)},
                   {3, result.won ? things : 0},
                   {4, WordFor(result)},
                   {5, MinutesFought()},
                   {6, GetXPStatus(result.won ? FightXp() : 0)},
                   {7, BoolEvaluator(GetSynergyStatus(MyTeam()))},
                   {8, BeltsHeld()},
                   {9, Bars("STORY", result.won && !result.quit ? fight.shards : 0,
                            items.GetGachaShards(GachaType::STORY_SHARDS))}},
                  count);
}

void TellStoryFightEnd(const FightResult& result) {
    Places places = StoryFightEnd(result, IsTour() ? 21 : 11);
    if (IsTour()) places.Set(15, 0).Set(16, 0).Set(20, YesNo(result.byItself));
    SendFightEnd(Named("Fight_End"), places, result.won);
    if (result.won) SendRewards(Named("Fight"), GetStoryModeStatus({}, Before().place), FightRewards());
}

}  // namespace QVA
