#include "screens/story/PanelMenuEpisodeSelectObject.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "engine/widgets/UIPin.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/squadselect/IdealRating.h"
#include "screens/story/StoryTitles.h"
#include "ui/PopupManager.h"

LAYOUT_CLASS(PanelMenuEpisodeSelectObject);

void PanelMenuEpisodeSelectObject::ShowRewards(int story, int season, int episode, int difficulty) {
    auto data = StoryModeManager::Instance().GetStory(story)->GetSeason(season)->GetEpisode(episode);
    const EpisodeDifficulty& map = data->GetDifficulty(difficulty);
    StoryModeProgressionData& progress = *StoryModeProgressionData::Of(story);
    auto& popup = PopupManager::Open<PanelPopupRewards>();
    popup.ShowPopup(Localize("k_EPISODE_REWARDS", episode + 1), Localize("k_POP_REWARDS_EPISODE_COMPLETION"),
                    map.m_difficultyReward.m_ItemList,
                    progress.GetDifficultyRewardsClaimed(season, episode, difficulty),
                    Localize("k_POP_REWARDS_COMPLETION_FULL"), map.m_completionReward.m_ItemList,
                    progress.GetDifficultyCompleteRewardsClaimed(season, episode, difficulty));
    MapEvents::OnPrizesShown(story, season, episode);
}

void PanelMenuEpisodeSelectObject::ShowWide(bool isWide) {
    constexpr float Usual = 440, Wide = 820;
    Get<UIWidget>()->SetWidth(isWide ? Wide : Usual);
    for (std::size_t i = 0; i < Object().ChildCount(); ++i) UIPin::ResolveBelow(*Object().Child(i));
}

void PanelMenuEpisodeSelectObject::ShowPictures(const EpisodeData& episode, bool isLocked, bool isPast) {
    textureEpisode->SetPicture(StoryTitles::Picture(episode));
    textureEpisode->SetGray(isLocked);
    std::string boss =
        StoryTitles::Boss(episode.GetDifficulty(_difficulty), isPast ? eGameMode::NONE : eGameMode::STORY_MODE);
    textureCharacter->Object().SetActive(!boss.empty());
    if (boss.empty()) return;
    textureCharacter->SetPicture(boss);
    textureCharacter->SetColor(isLocked ? Color::Black : Color::White);
}

void PanelMenuEpisodeSelectObject::ShowMap(const EpisodeData& episode, float grown) {
    ShowIdealRating(*labelRating, episode, _difficulty, grown, eGameMode::STORY_MODE);
    PanelMenuItemObject::ShowSmallRewards(*gridRewards,
                                          episode.GetDifficulty(_difficulty).m_difficultyReward.m_ItemList);
}

// How many fights the episode has, and how many are won. A completed episode only counts those on the path that the
// player has taken.
static FightCount CountFights(const EpisodeDifficulty& map, const DifficultyProgressionData& record, bool isDone) {
    FightCount fights = record.CountFights(map);
    if (!isDone) return fights;
    if (const auto& ways = record.m_TraversedNodePathsStr; !ways.empty())
        fights.all =
            int(std::ranges::count_if(DifficultyProgressionData::GetNodeListFromString(ways.back()),
                                      [&map](int id) { return map.GetNode(id) && map.GetNode(id)->HasFight(); }));
    return {fights.all, fights.all};
}

// Energy for the next step on a map that has been begun. 0 if the player has already paid for it.
static int NextStep(const EpisodeData& map, int difficulty, const DifficultyProgressionData& record) {
    auto next = std::ranges::find_if(record.m_nodes, [](const NodeProgressionData& node) {
        return node.m_status == eStatus::UNLOCKED || node.m_status == eStatus::ACTIVE;
    });
    bool isPaid = next == record.m_nodes.begin() || next == record.m_nodes.end() || next->m_status == eStatus::ACTIVE;
    return isPaid ? 0 : map.GetEnergy(difficulty, int(next - record.m_nodes.begin()));
}

static int DifficultyOf(StoryModeProgressionData& progress, int season, int episode, bool isCurrent, int hardest) {
    int difficulty = std::min(progress.m_currentDifficultyIndex, hardest);
    for (int i = 0; !isCurrent && i <= hardest; ++i)
        if (auto* left = progress.GetDifficultyData(season, episode, i); left && !left->m_CurrentTraversingPath.empty())
            difficulty = i;
    return difficulty;
}

void PanelMenuEpisodeSelectObject::EnableEpisode(int story, int season, int episode, Callback<int> select) {
    _story = story, _season = season, _index = episode;
    _callback = std::move(select);
    StoryModeProgressionData& progress = *StoryModeProgressionData::Of(story);
    auto data = StoryModeManager::Instance().GetStory(story)->GetSeason(season)->GetEpisode(episode);
    const bool isCurrent = season == progress.m_currentSeasonIndex && episode == progress.m_currentEpisodeIndex;
    const bool isDone = progress.IsFinished(season, episode);
    const bool isLocked = !isDone && !isCurrent && progress.GetEpisodeStatus(season, episode) == eStatus::LOCKED;
    _difficulty = DifficultyOf(progress, season, episode, isCurrent, std::max(0, data->GetValidDifficultyCount() - 1));

    Object().SetActive(true);
    labelNumber->SetText(Localize("k_EPISODE_INDEX", episode + 1));
    labelTitle->SetText(StoryTitles::Episode(story, season, episode));
    ShowPictures(*data, isLocked, isDone && story < 0);
    ShowMap(*data, progress.OpponentMultiplierAt(season, episode, _difficulty));
    // A locked episode has no rating yet, because the rating will depend on the player's team when the episode opens.
    if (isLocked) labelRating->SetText("?"), labelRating->SetColor(Color::White);
    const DifficultyProgressionData* record = progress.GetDifficultyData(season, episode, _difficulty);
    const bool isDoneSo = isDone && (story < 0 || (record && record->WasFinished()));  // completed at this difficulty
    gridRewards->Object().SetActive(!isDoneSo && !progress.GetDifficultyRewardsClaimed(season, episode, _difficulty));
    const bool goesOn = ShowWay(*data, record, isDoneSo);
    if (story >= 0 && isDoneSo) ShowSeen(progress.GetEpisodeData(season, episode)->GetProgressTotal());
    labelSelect->SetText(Localize(isDoneSo ? "k_UI_EPISODE_AGAIN"
                                  : goesOn ? "k_UI_EPISODE_OPEN"
                                           : "k_UI_EPISODE_START"));
    ShowState(isLocked, isDone, isCurrent);
    objCompleted->SetActive(isDoneSo);
}

bool PanelMenuEpisodeSelectObject::ShowWay(const EpisodeData& episode, const DifficultyProgressionData* record,
                                           bool isDone) {
    const EpisodeDifficulty& map = episode.GetDifficulty(_difficulty);
    const FightCount fights = record ? CountFights(map, *record, isDone) : FightCount{0, map.GetTotalFights()};
    labelFights->SetNumber(fights.all);
    barProgress->SetValue(fights.all > 0 ? float(fights.won) / float(fights.all) : 0);
    labelProgress->SetText(Localize("k_UI_EPISODE_NODES", fights.won, fights.all));
    const bool isBegun = !isDone && record && record->IsBegun();
    int energy = isBegun ? NextStep(episode, _difficulty, *record) : episode.GetEnergyInit(_difficulty);
    labelEnergyRequired->SetText(std::to_string(std::max(0, energy)));
    return isBegun || fights.won > 0;
}

// Shows how much of the episode the player has completed, on all difficulties together.
void PanelMenuEpisodeSelectObject::ShowSeen(float share) {
    barProgress->SetValue(share);
    labelProgress->SetText(Localize("k_EVENT_COMPLETE_PROGRESS", int(std::floor(100 * share))));
}

// Episodes of the main story can't be repeated. Those of the additional stories (tours) can.
void PanelMenuEpisodeSelectObject::ShowState(bool isLocked, bool isDone, bool isCurrent) {
    const bool canEnter = !isLocked && (!isDone || _story >= 0);
    SetActive(barProgress, !isLocked);
    SetActive(labelProgress, !isLocked);
    objLocked->SetActive(isLocked);
    labelLocked->SetText(_index > 0 ? Localize("k_EVENT_COMPLETE_LOCKED") + " " + Localize("k_EPISODE_INDEX", _index)
                                    : "");
    spriteShine->SetActive(isCurrent && !isDone);
    objNeeds->SetActive(canEnter || isLocked);
    SetActive(buttonSelect, canEnter);
    buttonSelect->SetSprite(isCurrent ? "ButtonGold" : "ButtonBlue");
    labelSelect->SetFont(isCurrent ? "buttonDark" : "button");
}
