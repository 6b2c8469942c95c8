#pragma once
#include <array>

#include "engine/base/Ptr.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"

class CharacterDetails;

// The page after an upgrade, on which the old stats count up to the new ones.
class PanelMenuSquadInfoLevelUp : public PanelBase {
public:
    static constexpr float TIME_ADD = 0.25f, TIME_ADD_DELAY = 0.75f, TIME_TALLY = 0.75f;

    // To be called before the upgrade, to remember the old stats.
    void SetLevelUp(const CharacterDetails& details, bool rankUp, bool overdrive);
    void TallyLevelUp(const Ptr<CharacterDetails>& details, bool rankUp, bool overdrive);
    bool TallyActive() const { return statTallyActive; }
    HANDLER(OnButton_Skip);

private:
    WIDGET(SceneObject, objLeft);
    WIDGET(UILabel, labelFirstName);
    WIDGET(UILabel, labelLastName);
    WIDGET(UISprite, spriteType);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelHealth);
    WIDGET(UILabel, labelPower);
    WIDGET(SceneObject, objStatLevel);
    WIDGET(UILabel, labelLevelTitle);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelSkip);
    WIDGETS(UILabel, labelAdd);
    WIDGET(ParticleSpawnner, vfxStat);
    WIDGET(ParticleSpawnner, vfxOverdrive);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    struct Stat {
        int before = 0, after = 0;
    };
    static constexpr int Stats = 4;
    UILabel* LabelOf(int stat) const;
    void Place();
    void ShowStat(int stat, int value);
    int LevelOf(const CharacterDetails& details) const;
    std::array<int, Stats> ValuesOf(const CharacterDetails& details) const;
    Routine DelayedTallyLevelUp();
    Routine DelayedTallyStat(int stat, float time);
    Routine DelayedSkipTally();

    Stat stats[Stats];
    std::string colour;
    bool statSkip = false, statRankUp = false, statOverdrive = false, statTallyActive = false;
    glm::vec3 posLeftOn{0}, posLeftOff{0};
    float heightAdd = 0;
};
