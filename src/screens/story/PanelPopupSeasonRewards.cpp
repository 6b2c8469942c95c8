#include "screens/story/PanelPopupSeasonRewards.h"

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "player/items/ItemLists.h"
#include "progression/MapEvents.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/story/StoryTitles.h"

LAYOUT_CLASS(PanelPopupSeasonRewardsObject);
LAYOUT_CLASS(PanelPopupSeasonRewards);

static void ShowPrizes(UIGrid& grid, const Reward& rewards, bool isClaimed) {
    const auto items = ItemLists::Certain(rewards.m_ItemList);
    PanelMenuItemObject::ShowSmallItems(grid, items);
    PanelMenuItemObject::GrayOut(grid, isClaimed);
    grid.transform().SetLocalScale(glm::vec3(std::min(1.0f, 3 / std::max(float(items.size()), 1.0f))));
}

void PanelPopupSeasonRewardsObject::EnableRewards(const std::string& title, const Reward& rewardsComplete, bool claimed,
                                                  const Reward& rewardsCompleteFull, bool claimedFull) {
    Object().SetActive(!rewardsComplete.m_ItemList.empty() || !rewardsCompleteFull.m_ItemList.empty());
    labelTitle->SetText(title);
    ShowPrizes(*gridComplete, rewardsComplete, claimed);
    ShowPrizes(*gridCompleteFull, rewardsCompleteFull, claimedFull);
    objClaimed->SetActive(claimed);
    objClaimedFull->SetActive(claimedFull);
}

void PanelPopupSeasonRewards::Open(int storyIndex) {
    auto tour = StoryModeManager::Instance().GetStory(storyIndex);
    if (!tour) return;
    auto& popup = PopupManager::Open<PanelPopupSeasonRewards>();
    popup.labelTitle->SetText(StoryTitles::Story(storyIndex));
    // Adds the rewards of the whole tour or of one season. `record` is the player's progress there.
    auto add = [&popup](const std::string& title, const auto& rewards, const auto* record) {
        Layout::Make<PanelPopupSeasonRewardsObject>(*popup.tableRewards)
            .EnableRewards(title, rewards.m_completionReward, record && record->m_CompletionRwdGiven,
                           rewards.m_completionReward100, record && record->m_Completion100RwdGiven);
    };
    StoryModeProgressionData* progress = StoryModeProgressionData::Of(storyIndex);
    add(Localize("k_POP_REWARDS_SEASON_TOUR_TITLE"), *tour, progress);
    for (int i = 0; i < tour->Count(); ++i)
        add(Localize("k_POP_REWARDS_SEASON_TITLE", i + 1), *tour->GetSeason(i),
            progress ? progress->GetSeasonData(i) : nullptr);
    popup.tableRewards->Reposition();
    popup.panelScroll->ResetPosition();
    MapEvents::OnPrizesShown(storyIndex, -1, -1);
}
