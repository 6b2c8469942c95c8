#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

// Something has opened, or is done: a badge says what.
class PanelPopupEpisodeUnlocked : public PopUpBase {
public:
    static void ShowStory(int story);
    static void ShowEpisode(int season, int episode, bool seasonComplete);
    static void ShowAutoFight();

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelIndex);
    WIDGET(ParticleSpawnner, vfxUnlock);

private:
    static void Open(const char* title, const std::string& info, const std::string& badge);
    Routine DelayedShowPopup();
};
