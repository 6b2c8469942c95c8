#pragma once
#include <string>

#include "core/ProgressionTypes.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

enum class eGameMode : int;

// Something has opened, or is done: a badge says what.
class PanelPopupEpisodeUnlocked : public PopUpBase {
public:
    static void ShowStory(int story);
    static void ShowEpisode(int story, int season, int episode, bool seasonComplete);
    static void ShowAutoFight(PopupCallback read);
    // The tours, and the seasons in which he goes on there, that have waited for his level. The story's page may have
    // opened them before he hears of it.
    static void ShowOpened();
    static bool IsNews(const auto* part) {  // of a story: it is open, and wasn't before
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

// A new mode has opened with the player's level: what it is, and what it pays.
class PanelPopupModeUnlocked : public PopUpBase {
public:
    static bool ShowModeUnlocked(PopupCallback callback);  // the next one that he has not heard of; false without any
    void ShowPopup(eGameMode mode);

private:
    WIDGET(UISprite, spriteMode);
    WIDGET(UILabel, labelInfoTitle);
    WIDGETS(UILabel, labelInfo);
    WIDGET(UILabel, labelOthers);  // who the other players are
    WIDGET(ParticleSpawnner, vfxUnlock);
    void Appear() override { StartRoutine(DelayedUnlock()); }

    Routine DelayedUnlock();
};
