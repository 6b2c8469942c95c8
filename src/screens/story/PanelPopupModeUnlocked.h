#pragma once
#include <string>

#include "core/ProgressionTypes.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

enum class eGameMode : int;

class PanelPopupEpisodeUnlocked : public PopUpBase {
public:
    static void ShowStory(int story);
    static void ShowEpisode(int story, int season, int episode, bool seasonComplete);
    static void ShowAutoFight(PopupCallback read);
    // Announces additional stories (tours), and new seasons of them, that have opened with the player's level.
    static void ShowOpened();
    // `part`: a story, season or episode. True if it was unlocked and not announced yet.
    static bool IsNews(const auto* part) {
        return part && part->m_status == eStatus::UNLOCKED && part->m_statusPrev == eStatus::LOCKED;
    }

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelIndex);
    WIDGET(ParticleSpawnner, vfxUnlock);

    static PanelPopupEpisodeUnlocked& Open(const char* title, const std::string& info, const std::string& badge,
                                           const std::string& name, PopupCallback callback = {});
    void Appear() override { RestartRoutine("DelayedShowPopup", DelayedShowPopup()); }
    Routine DelayedShowPopup();
};

// Announces a new game mode, such as versus, that has opened with the player's level.
class PanelPopupModeUnlocked : public PopUpBase {
public:
    // Returns false if there is no mode to announce now.
    static bool ShowModeUnlocked(PopupCallback callback);
    void ShowPopup(eGameMode mode);
    HANDLER(OnButton_Go);  // opens the page of the mode

private:
    WIDGET(UISprite, spriteMode);
    WIDGET(UILabel, labelInfoTitle);
    WIDGETS(UILabel, labelInfo);
    WIDGET(UILabel, labelOthers);
    WIDGET(ParticleSpawnner, vfxUnlock);
    void Appear() override { StartRoutine(DelayedUnlock()); }

    Routine DelayedUnlock();

    eGameMode mode_{};
};
