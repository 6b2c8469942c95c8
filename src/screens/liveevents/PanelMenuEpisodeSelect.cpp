#include "screens/liveevents/PanelMenuEpisodeSelect.h"

#include <fmt/format.h>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "online/records/QV_League.h"
#include "player/AccountLevel.h"
#include "progression/EpisodeData.h"
#include "progression/MatchUp.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/ModeData.h"
#include "screens/frame/MainButton.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/squadselect/IdealRating.h"
#include "screens/story/StoryTitles.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelMenuDifficultyObject);
LAYOUT_CLASS(PanelMenuEpisodeSelect);

// Says at which account level a difficulty opens. Empty if the player has reached that level.
template <class Rules>
static std::string LockReason(const Rules& rules, eDifficulty target) {
    const int levels[] = {0, rules.MediumLevelRequirement, rules.HardLevelRequirement, rules.InsaneLevelRequirement};
    auto at = std::size_t(target);
    if (at >= std::size(levels) || AccountLevel::OfPlayer() >= levels[at]) return {};
    return Localize("k_EVENT_UNLOCKED_AT") + " " + Localize("k_EVENT_UNLOCKED_LEVEL", levels[at]);
}

// In some events each difficulty must be completed once before the next one opens. Only "medium", "hard" and "insane"
// can be locked.
std::string PanelMenuEpisodeSelect::LockReason(const EventData& event, int difficulty) {
    const EpisodeData& map = *event.m_episodeData;
    const eDifficulty target = map.GetDifficulty(difficulty).GetTargetDifficulty(eDifficulty(difficulty));
    if (target == eDifficulty::EASY || target > eDifficulty::INSANE) return {};
    bool inOrder = event.SequentialDifficulty || event.pveModeObjective == ePvEEventMode::TTL;
    if (inOrder && difficulty > 0 && event.m_PvEMode->GetCompletions(difficulty - 1) < 1) {
        std::string before = map.GetDifficulty(difficulty - 1).Name(difficulty - 1);
        return Localize("k_EVENT_COMPLETE_LOCKED") + " " + before;
    }
    return ::LockReason(GameVariables::Instance().PvEModeConfig, target);
}

std::string PanelMenuEpisodeSelect::LockReason(const EpisodeData& episode, int difficulty) {
    return ::LockReason(GameVariables::Instance().StoryModeConfig,
                        episode.GetDifficulty(difficulty).GetTargetDifficulty(eDifficulty(difficulty)));
}

// The player chooses a difficulty unless the map has only one or the event prescribes it.
bool PanelMenuEpisodeSelect::IsOffered(const EventData& event) {
    return event.m_episodeData && event.m_episodeData->GetValidDifficultyCount() != 1 && !event.IsCoopEventInEvents() &&
           event.pveModeObjective != ePvEEventMode::SINGLE_DIFFICULTY;
}

bool PanelMenuEpisodeSelect::IsPlayedOut(const EventData& event) {
    if (!event.m_episodeData || !event.m_PvEMode || event.IsAllianceEventSet()) return false;
    for (int i = 0; i < event.m_episodeData->GetValidDifficultyCount(); ++i)
        if (event.m_PvEMode->GetDifficultyStatus(i) != eStatus::COMPLETED && LockReason(event, i).empty()) return false;
    return true;
}

void PanelMenuEpisodeSelect::Created() { UIRoot::OnResize.Add(this, &PanelMenuEpisodeSelect::Place); }

void PanelMenuEpisodeSelect::Place() {
    objPage->transform.SetLocalPosition({plate->Object().IsActive() ? RobotPlate::Room() / 2 : 0, 0, 0});
}

// If the event's map has only one difficulty, the map's last opponent stands beside the card.
void PanelMenuEpisodeSelect::ShowBoss(const EventData& event) {
    const EpisodeData& map = *event.m_episodeData;
    const bool isAlone = map.GetValidDifficultyCount() == 1;
    const auto boss = isAlone ? StoryTitles::BossRobot(map.GetDifficulty(0), event.mode, &event) : nullptr;
    objDim->SetActive(!boss);
    SetActive(plate, bool(boss));
    if (boss) plate->ShowBeside(boss.Get(), event.mode);
    Place();
}

void PanelMenuEpisodeSelect::EnableDifficultySelect(Ptr<EventData> event, Callback<int> select) {
    ShowBoss(*event);
    labelEvent->SetText(event->league->name);
    LoadCards(event, *event->m_episodeData, select);
    // The Return key opens the hardest difficulty for which the player's team is strong enough.
    for (auto& card : episodeObjects)
        if (card->Object().IsActive() && card->IsOpen() && !card->IsTooHard()) MainButton::Prefer(card->Object());
    RestartRoutine("DelayedUpdateEventTimer", DelayedUpdateEventTimer(event));
    const bool hasChoice = event->m_episodeData->GetValidDifficultyCount() > 1;
    labelSides->SetText(hasChoice ? Localize("k_SELECT_EVENT_DIFFICULTY") : "");
    RestartRoutine("DelayedLoadSides", UIEvent::LoadSides(event, *labelSides, "     "));
}

void PanelMenuEpisodeSelect::EnableDifficultySelect(StoryModeProgressionData& story, bool isFirstTime,
                                                    Callback<int> select) {
    const std::string title = StoryTitles::Current(), season = Localize("k_SEASON_NUM", story.m_currentSeasonIndex + 1),
                      number = Localize("k_EPISODE_NUM", story.m_currentEpisodeIndex + 1, story.m_currentSeasonLength);
    labelEvent->SetText(title);
    labelSides->SetText(number == title ? season : season + "     " + number);
    labelEventTimer->SetText(Localize("k_SELECT_DIFFICULTY"));
    LoadCards(story, *story.GetCurrentEpisode(), select);
    // The difficulty played last; an easier one is chosen below if it is too hard.
    auto proposed = std::size_t(story.m_currentDifficultyIndex);
    while (isFirstTime && proposed > 0 && episodeObjects.at(proposed)->IsTooHard()) --proposed;
    for (std::size_t i = 0; i < episodeObjects.size(); ++i) episodeObjects[i]->Propose(i == proposed);
}

template <class Owner>
void PanelMenuEpisodeSelect::LoadCards(Owner& owner, const EpisodeData& map, const Callback<int>& select) {
    if (!Object().IsActive()) UISounds::Play("Levels");
    Object().SetActive(true);
    auto count = std::size_t(map.GetValidDifficultyCount());
    ShowTiles(episodeObjects, *gridEpisodes, count,
              [&](auto& card, std::size_t i) { card.EnableDifficulty(owner, int(i), select); });
    ShowFromBeginning(*scrollEpisodes, count, *gridEpisodes);
}

Routine PanelMenuEpisodeSelect::DelayedUpdateEventTimer(Ptr<EventData> event) {
    for (;; co_await Seconds(1)) labelEventTimer->SetText(UIEvent::TimeLine(*event));
}

void PanelMenuDifficultyObject::OnButton_Select() { _callback(_difficulty); }

void PanelMenuDifficultyObject::OnButton_Rewards() {
    if (_event) PanelPopupEventRewards::Open(_event);
    else ShowRewards(_map, _difficulty, _paid);
}

// What an alliance gets for capturing the whole map.
static Reward ForWholeMap(const EpisodeDifficulty& map) {
    Reward whole = map.m_percentageCompletionReward;
    whole.AddRewardToReward(map.m_completionReward);
    return whole;
}

static void ShowSetRewards(PanelPopupRewards& popup, const std::string& title, const EpisodeDifficulty& map) {
    const Reward whole = ForWholeMap(map);
    popup.ShowPopup(title, Localize("k_BG_REWARD_WHOLE"), whole.m_ItemList, false, Localize("k_BG_REWARD_CONQUERED"),
                    map.m_conquerorReward.m_ItemList, false);
}

void PanelMenuDifficultyObject::ShowRewards(Ptr<EpisodeData> map, int difficulty, const Payments& paid) {
    auto turn = [map, difficulty, paid](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        PopupManager::Instance->DeactivatePopup(popup);
        if (button == PopupButtonClick::LeftButtonClick) ShowRewards(map, difficulty - 1, paid);
        if (button == PopupButtonClick::RightButtonClick) ShowRewards(map, difficulty + 1, paid);
    };
    auto& popup = PopupManager::Open<PanelPopupRewards>(turn);
    auto at = std::size_t(difficulty);
    const EpisodeDifficulty& way = map->GetDifficulty(difficulty);
    std::string title = Localize("k_DIFFICULTY_REWARDS", way.Name(difficulty));
    if (way.m_difficultyReward.m_ItemList.empty()) ShowSetRewards(popup, title, way);
    else
        popup.ShowPopup(title, Localize("k_POP_REWARDS_COMPLETION"), way.m_difficultyReward.m_ItemList, paid[at].end,
                        Localize("k_POP_REWARDS_COMPLETION_FULL"), way.m_completionReward.m_ItemList, paid[at].all);
    popup.ShowArrows(difficulty > 0, difficulty + 1 < map->GetValidDifficultyCount());
}

// True if the event gives prizes for each fight, or none for the end of its map.
static bool PaysOtherwise(const EventData& event, int difficulty) {
    return !EventPrizeList::OfChain(event).empty() ||
           event.m_episodeData->GetDifficulty(difficulty).m_difficultyReward.m_ItemList.empty();
}

PanelMenuDifficultyObject::Payments PanelMenuDifficultyObject::PaidIn(const EventData& event) {
    Payments paid;
    for (int i = 0; i < event.m_episodeData->GetValidDifficultyCount(); ++i) {
        const DifficultyProgressionData* played = event.m_PvEMode->GetDifficultyData(i);
        const bool isEndPaid = !event.IsAllianceEventSet() && !event.m_PvEMode->HasEndPrize(i);
        paid.push_back({isEndPaid, played && played->m_Completion100RwdGiven});
    }
    return paid;
}

void PanelMenuDifficultyObject::ShowRewards(const Ptr<EventData>& event, int difficulty) {
    if (PaysOtherwise(*event, difficulty)) PanelPopupEventRewards::Open(event);
    else ShowRewards(event->m_episodeData, difficulty, PaidIn(*event));
}

void PanelMenuDifficultyObject::ShowMap(const EventData& event, int difficulty) {
    const EpisodeDifficulty& way = event.m_episodeData->GetDifficulty(difficulty);
    _mode = event.mode;
    bool isSet = event.IsAllianceEventSet(), isClaimed = !isSet && !event.m_PvEMode->HasEndPrize(difficulty);
    ShowWay(event.m_episodeData, difficulty, event.m_PvEMode->OpponentMultiplier(difficulty),
            isSet                              ? ForWholeMap(way)
            : PaysOtherwise(event, difficulty) ? Reward(EventPrizeList::Best(event))
                                               : way.m_difficultyReward,
            isClaimed);
    spriteEnergy->SetSprite(event.mode == eGameMode::ALLIANCE_EVENT ? "IconStaminaAlliance" : "IconStaminaSmall");
    _difficulty = difficulty;
    ShowRating(event.m_PvEMode->EntryRules());
    _paid = PaidIn(event);
}

void PanelMenuDifficultyObject::ShowWay(Ptr<EpisodeData> map, int difficulty, float grown, const Reward& prize,
                                        bool isClaimed) {
    Object().SetActive(true);
    const EpisodeDifficulty& way = map->GetDifficulty(difficulty);
    labelTitle->SetText(way.Name(difficulty));
    textureEpisode->SetPicture(StoryTitles::Picture(*map, difficulty));
    // Each easier difficulty shows an earlier opponent.
    const int easier = map->GetValidDifficultyCount() - 1 - difficulty;
    std::string boss = StoryTitles::Boss(way, _mode, easier);
    SetActive(textureCharacter, !boss.empty());
    if (!boss.empty()) textureCharacter->SetPicture(boss);
    // Whether the player can take only one of the map's paths.
    const bool isOneWay = map->m_IsBranchNode && _mode != eGameMode::ALLIANCE_EVENT;
    const auto [fewest, fights] =
        isOneWay ? way.GetFightsFrom(0) : EpisodeDifficulty::Fights{way.GetTotalFights(), way.GetTotalFights()};
    labelFights->SetText(fewest < fights ? fmt::format("{}-{}", fewest, fights) : std::to_string(fights));
    labelEnergyRequired->SetText(std::to_string(std::max(0, map->GetEnergyInit(difficulty))));
    bool isForEach = fights > 1 && map->GetEnergy(difficulty, 1) > 0;
    labelEnergyInfo->SetText(Localize(isForEach ? "k_UI_EV_ENERGY_EACH" : "k_UI_EV_ENERGY"));
    labelPriceText->SetText("");
    labelPlaces->SetText("");
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, prize.m_ItemList);
    spriteClaimed->SetActive(isClaimed);
    PanelMenuItemObject::GrayOut(*gridRewards, isClaimed);
    _map = std::move(map), _grown = grown;
}

void PanelMenuDifficultyObject::ShowRating(const EntryEligibilty* rules) {
    _isTooHard = !ShowIdealRating(*labelRating, *_map, _difficulty, _grown, _mode, rules);
}

void PanelMenuDifficultyObject::ShowState(const std::string& whyLocked, bool isDone, bool isInside) {
    bool isOpen = whyLocked.empty() && !isDone;
    objLocked->SetActive(!whyLocked.empty());
    labelLocked->SetText(whyLocked);
    objCompleted->SetActive(isDone);
    textureEpisode->SetGray(!isOpen);
    spriteShine->SetActive(isInside);
    buttonSelect->SetActive(isOpen);
    labelSelect->SetText(Localize(isInside ? "k_UI_EVENT_CONTINUE" : "k_UI_EVENT_ENTER"));
}

void PanelMenuDifficultyObject::ShowMain(bool isMain) {
    buttonSelect->Get<UISprite>()->SetSprite(isMain ? "ButtonGold" : "ButtonBlue");
    for (auto& label : {labelSelect, labelEntry}) label->SetFont(isMain ? "buttonDark" : "button");
    spriteEntry->SetColor(Theme::GetColor(isMain ? "ink" : "white"));
}

void PanelMenuDifficultyObject::EnableDifficulty(const Ptr<EventData>& owner, int difficulty, Callback<int> select) {
    const EventData& event = *owner;
    _callback = std::move(select);
    ShowMap(event, difficulty);
    _event = PaysOtherwise(event, difficulty) ? owner : nullptr;
    PvEProgressionData& progress = *event.m_PvEMode;
    ShowState(PanelMenuEpisodeSelect::LockReason(event, difficulty),
              progress.GetDifficultyStatus(difficulty) == eStatus::COMPLETED,
              progress.m_currentDifficultyIndex == difficulty && progress.IsUnderWay());
    ShowMain(progress.m_currentDifficultyIndex == difficulty || !progress.IsUnderWay());
    const int runs = progress.GetCompletions(difficulty), replays = event.GetEventReplayMax(eDifficulty(difficulty));
    SetActive(labelReplayCount, replays > 1);
    labelReplayCount->SetText(FormatText("{0}/{1}", runs, replays));
    labelReplayCount->SetColor(Theme::GetColor(runs < replays ? "white" : "red"));
    const DifficultyProgressionData* map = progress.GetDifficultyData(difficulty);
    // Shows how many nodes of a map with several paths are taken, until all of them are.
    const bool isPaid = map && event.m_episodeData->m_IsBranchNode && !map->IsAllNodesCaptured();
    labelPlaces->SetText(isPaid ? Localize("k_UI_EV_PLACES_TAKEN", map->NodesWon(), map->NodesCount()) : "");
    LoadPrice(event);
    const bool isFree = event.IsAllianceEventSet() || spriteShine->IsActive() || event.EntryPrice(difficulty) > 0;
    ShowEntry(isFree ? 0 : event.m_episodeData->GetEnergyInit(difficulty));
}

void PanelMenuDifficultyObject::EnableDifficulty(StoryModeProgressionData& story, int difficulty,
                                                 Callback<int> select) {
    _mode = eGameMode::STORY_MODE;
    _event = nullptr;
    _difficulty = difficulty;
    _callback = std::move(select);
    auto map = story.GetCurrentEpisode();
    int season = story.m_currentSeasonIndex, episode = story.m_currentEpisodeIndex;
    _paid.clear();
    for (int i = 0; i < map->GetValidDifficultyCount(); ++i)
        _paid.push_back({story.GetDifficultyRewardsClaimed(season, episode, i),
                         story.GetDifficultyCompleteRewardsClaimed(season, episode, i)});
    ShowWay(map, difficulty, story.OpponentMultiplierAt(season, episode, difficulty),
            map->GetDifficulty(difficulty).m_difficultyReward, _paid[std::size_t(difficulty)].end);
    ShowRating(story.EntryRules());
    ShowState(PanelMenuEpisodeSelect::LockReason(*map, difficulty), false, false);
    SetActive(labelReplayCount, false);
    SetActive(spritePriceIcon, false);
    labelPriceText->SetText(RuleFor(story.EntryRules()));
    ShowEntry(0);  // shows no energy here, because the button on the map asks for it
}

void PanelMenuDifficultyObject::ShowEntry(int energy) {
    objEntry->SetActive(energy > 0);
    labelEntry->SetNumber(energy);
    labelSelect->SetPlace({energy > 0 ? -40 : 0, 2});
    spriteEntry->SetSprite(_mode == eGameMode::ALLIANCE_EVENT ? "IconStaminaAlliance" : "IconStaminaSmall");
}

std::string PanelMenuDifficultyObject::RuleFor(const EntryEligibilty* rules) const {
    if (!buttonSelect->IsActive()) return "";
    return MatchUp::GenderRuleOf(_map->GetDifficulty(_difficulty), rules, _mode, _grown);
}

void PanelMenuDifficultyObject::LoadPrice(const EventData& event) {
    // Returning to the current difficulty costs nothing.
    int price = spriteShine->IsActive() ? 0 : event.EntryPrice(_difficulty);
    std::string rule = RuleFor(event.m_PvEMode->EntryRules());
    labelPriceText->SetText(rule);
    SetActive(spritePriceIcon, price > 0);
    if (price < 1) return;
    spritePriceIcon->SetSprite(ItemLook::GetCurrencyIcon(event.modeData->costType, true));
    labelSelect->SetText(FormatText("{0:n0}", price));
    bool isEachTime = event.mode != eGameMode::ALLIANCE_EVENT &&
                      event.m_episodeData->m_costDebitFrequencey == eCostDebitFrequencey::EVERY_ENTRY_DIFFICULTY;
    std::string often = Localize(isEachTime ? "k_ENTRY_COST_PER" : "k_ENTRY_COST_ONCE");
    labelPriceText->SetText(rule.empty() ? often : often + ". " + rule);
}
