#pragma once
#include <cstdint>

#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;
class RewardItem;

class PanelPopupLevelUp : public PopUpBase {
public:
    static constexpr float TIME_TALLY = 0.75f;  // approximate seconds for each level that the experience bar passes

    static inline Event<int> OnLevelReached;
    static bool ShowLevelUp(PopupCallback callback);  // returns false if there is no new level
    void ShowPopup(int levelPrev, std::int64_t xpPrev, const std::vector<RewardItem>& rewards);

    void OnButton_Close() override;
    void OnButton_Center() override;
    bool EscapeKeyHandler() override;

private:
    void Appear() override;
    WIDGET(UITexture, textureBest);
    WIDGET(UILabel, labelLevelTitle);
    WIDGET(UILabel, labelLevel);
    WIDGET(ParticleSpawnner, vfxLevelUp);
    WIDGET(UIProgressBar, barExperience);
    WIDGET(UILabel, labelExperience);
    WIDGET(SceneObject, objRewards);
    WIDGET(UILabel, labelGains);
    WIDGET(UIScrollView, scrollRewards);
    WIDGET(UIGrid, gridRewards);
    WIDGET(ParticleSpawnner, vfxRewards);
    WIDGET(SceneObject, labelClose);

    void InitRewards(const std::vector<RewardItem>& rewards);
    Routine DelayedLevelUp(int level, int levelPrev, std::int64_t xp, std::int64_t xpPrev);
    Routine DelayedTallyExperience(int level, int levelPrev, std::int64_t xp, std::int64_t xpPrev);
    Routine DelayedRewards();
    void ShowLevel(int level);
    void ShowExperience(int level, double xp);
    void ShowRewards();
    void Finish();

    bool stateAnim = false, stateInit = false;
    int _levelPrev = 0;
    std::int64_t _xpPrev = 0;
    std::vector<Ref<PanelMenuItemObject>> itemObjects;
};
