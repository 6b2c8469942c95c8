#include "screens/liveevents/PanelMenuEpisodeSelect.h"

#include <cmath>

#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "online/records/QV_League.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/story/StoryTitles.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelMenuDifficultyObject);
LAYOUT_CLASS(PanelMenuEpisodeSelect);

// The difficulties open with the account's level. Where they go in order, the one before comes first.
std::string PanelMenuEpisodeSelect::LockReason(const EventData& event, int difficulty) {
    const EpisodeData& map = *event.m_episodeData;
    bool inOrder = event.SequentialDifficulty || event.pveModeObjective == ePvEEventMode::TTL;
    if (inOrder && difficulty > 0 && event.m_PvEMode->GetCompletions(difficulty - 1) < 1) {
        eDifficulty before = map.GetDifficulty(difficulty - 1).GetTargetDifficulty(eDifficulty(difficulty - 1));
        return Localize("k_EVENT_COMPLETE_LOCKED") + " " + EpisodeDifficulty::GetDifficultyText(before);
    }
    const PVE_MODE_CONFIG& rules = GameVariables::Instance().PvEModeConfig;
    int levels[] = {0, rules.MediumLevelRequirement, rules.HardLevelRequirement, rules.InsaneLevelRequirement};
    auto target = std::size_t(map.GetDifficulty(difficulty).GetTargetDifficulty(eDifficulty(difficulty)));
    if (target >= std::size(levels) || GameParts::AccountLevel() >= levels[target]) return {};
    return Localize("k_EVENT_UNLOCKED_AT") + " " + Localize("k_EVENT_UNLOCKED_LEVEL", levels[target]);
}

void PanelMenuEpisodeSelect::EnableDifficultySelect(Ptr<EventData> event, Callback<int> select) {
    Object().SetActive(true);
    labelEvent->SetText(event->league->name);
    int count = event->m_episodeData->GetValidDifficultyCount();
    while (int(episodeObjects.size()) < count)
        if (!AddTile(episodeObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuDifficultyObject", *gridEpisodes)) return;
    for (int i = 0; i < int(episodeObjects.size()); ++i) {
        PanelMenuDifficultyObject& card = *episodeObjects[std::size_t(i)];
        if (i < count) card.EnableDifficulty(*event, i, select);
        else card.DisableDifficulty();
    }
    gridEpisodes->Reposition();
    ShowFromBeginning(*scrollEpisodes, std::size_t(count), *gridEpisodes);
    RestartRoutine("DelayedUpdateEventTimer", DelayedUpdateEventTimer(event));
}

std::string PanelMenuEpisodeSelect::GetTimeLeft(const EventData& event) {
    if (event.league->IsEndless()) return {};
    return Localize("k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(event.m_PvEMode->TimeRemaining()));
}

Routine PanelMenuEpisodeSelect::DelayedUpdateEventTimer(Ptr<EventData> event) {
    for (;; co_await Seconds(1)) labelEventTimer->SetText(GetTimeLeft(*event));
}

void PanelMenuDifficultyObject::OnButton_Select() { _callback(_difficulty); }

void PanelMenuDifficultyObject::ShowMap(const EventData& event, int difficulty) {
    Object().SetActive(true);
    const EpisodeData& map = *event.m_episodeData;
    const EpisodeDifficulty& way = map.GetDifficulty(difficulty);
    const PvEProgressionData& progress = *event.m_PvEMode;
    eDifficulty target = way.GetTargetDifficulty(eDifficulty(difficulty));
    labelTitle->SetText(EpisodeDifficulty::GetDifficultyText(target));
    textureEpisode->SetPicture(StoryTitles::Picture(map));
    const EpisodeNode* last = way.GetLastFight();
    auto boss = last ? last->GetOpponent(0, 0) : Ptr<OpponentData>();
    SetActive(textureCharacter, bool(boss));
    if (boss) {
        auto robot = boss->m_characterDetails ? boss->m_characterDetails : boss->MakeDetails();
        textureCharacter->SetPicture("03_UI_Assets/TexturesUI/Characters/" + robot->GetCharacterTexture());
    }
    int rating = way.m_targetRating > 0 ? way.m_targetRating : way.GetTargetRating(target);
    float grown = progress.OpponentMultiplier(difficulty);
    labelRating->SetText(rating > 0 ? FormatText("{0:n0}", std::floor(float(rating) * grown)) : "-");
    labelFights->SetText(std::to_string(way.GetTotalFights()));
    spriteEnergy->SetSprite(event.mode == eGameMode::ALLIANCE_EVENT ? "IconStaminaAlliance" : "IconStaminaSmall");
    labelEnergyRequired->SetText(std::to_string(std::max(0, map.GetEnergyInit(difficulty))));
    const Reward& reward = event.IsAllianceEventSet() ? way.m_percentageCompletionReward : way.m_difficultyReward;
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, reward.m_ItemList);
    bool isClaimed = !event.IsAllianceEventSet() && !progress.HasEndPrize(difficulty);
    spriteClaimed->SetActive(isClaimed);
    for (SceneObject* tile : gridRewards->Object().Children()) tile->Get<PanelMenuItemObject>()->SetInactive(isClaimed);
}

void PanelMenuDifficultyObject::EnableDifficulty(const EventData& event, int difficulty, Callback<int> select) {
    _difficulty = difficulty;
    _callback = std::move(select);
    ShowMap(event, difficulty);
    const PvEProgressionData& progress = *event.m_PvEMode;
    std::string reason = PanelMenuEpisodeSelect::LockReason(event, difficulty);
    bool isInside = progress.m_currentDifficultyIndex == difficulty && progress.IsUnderWay();
    bool isDone = progress.GetDifficultyStatus(difficulty) == eStatus::COMPLETED, isOpen = reason.empty() && !isDone;
    objLocked->SetActive(!reason.empty());
    labelLocked->SetText(reason);
    objCompleted->SetActive(isDone);
    textureEpisode->SetGray(!isOpen);
    spriteShine->SetActive(isInside);
    int replays = event.GetEventReplayMax(eDifficulty(difficulty));
    labelReplayCount->SetText(replays > 1 ? FormatText("{0} / {1}", progress.GetCompletions(difficulty), replays) : "");
    buttonSelect->SetActive(isOpen);
    labelSelect->SetText(Localize(isInside ? "k_UI_EVENT_CONTINUE" : "k_UI_EVENT_ENTER"));
    LoadPrice(event);
}

// Beside the word: what entering costs in money.
void PanelMenuDifficultyObject::LoadPrice(const EventData& event) {
    int price = event.EntryPrice(_difficulty);
    SetActive(spritePriceIcon, price > 0);
    if (price < 1) return;
    spritePriceIcon->SetSprite(ItemLook::GetCurrencyIcon(event.modeData->costType, true));
    labelSelect->SetText(FormatText("{0:n0}", price));
}
