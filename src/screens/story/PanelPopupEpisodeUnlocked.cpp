#include "screens/story/PanelPopupEpisodeUnlocked.h"

#include "config/Localization.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupEpisodeUnlocked);

void PanelPopupEpisodeUnlocked::ShowStory(int story) {
    Open("k_STORY_UNLOCKED_STORY_TITLE", Localize("k_STORY_EX_TITLE"), std::to_string(story + 1));
}
void PanelPopupEpisodeUnlocked::ShowEpisode(int season, int episode, bool seasonComplete) {
    if (seasonComplete) Open("k_STORY_UNLOCKED_SEASON_TITLE", Localize("k_SEASON_TITLE"), std::to_string(season + 1));
    else Open("k_STORY_UNLOCKED_EPISODE_TITLE", Localize("k_EPISODE_TITLE"), std::to_string(episode + 1));
}
void PanelPopupEpisodeUnlocked::ShowAutoFight() {
    Open("k_UNLOCKED_AUTOFIGHT_TITLE", Localize("k_UNLOCKED_AUTOFIGHT_DESC"), Localize("k_UI_AUTO"));
}

void PanelPopupEpisodeUnlocked::Open(const char* title, const std::string& info, const std::string& badge) {
    auto& popup = PopupManager::Open<PanelPopupEpisodeUnlocked>();
    popup.labelTitle->SetText(Localize(title));
    popup.labelInfo->SetText(info);
    popup.labelIndex->SetText(badge);
    popup.StartRoutine("DelayedShowPopup", popup.DelayedShowPopup());
}

Routine PanelPopupEpisodeUnlocked::DelayedShowPopup() {
    SetActive(labelIndex, false);
    co_await Seconds(0.35f);
    vfxUnlock->PlayParticle();
    SetActive(labelIndex, true);
    co_await Seconds(0.5f);
    UISounds::Play("Badge_Unlock");
}
