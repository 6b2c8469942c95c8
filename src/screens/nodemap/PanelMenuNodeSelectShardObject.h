#pragma once
#include <string>

#include "screens/nodemap/FlyingCounter.h"
#include "ui/ParticleSpawnner.h"

enum class eDifficulty : int;
enum class eGameMode : int;

// How far the fights of a mode have filled its loot case. What a fight gives flies in and is counted up; a full case
// can be opened from here.
class PanelMenuNodeSelectShardObject : public FlyingCounter {
public:
    // brought: by the last fight. TallyShards will count them in.
    void SetShards(eGameMode mode, int brought);
    void TallyShards(glm::vec3 from);  // a place in the world
    bool TallyActive() const { return tallyActive; }

    HANDLER(OnButton_Collect);

private:
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(UIProgressBar, barCount);
    WIDGET(UISprite, spriteShard);
    WIDGET(SceneObject, objCollect);
    WIDGET(UISprite, spriteLoot);
    WIDGET(UISprite, spriteShine);  // while it counts
    WIDGET(ParticleSpawnner, vfxCollect);
    VALUE(bool, pointsAtFirst, true);                // a hint at the first full case; there has to be room for it
    VALUE(std::string, missingKey, "k_CASE_FILLS");  // what fills one that is pressed too early

    void Bound() override;
    void Disabled() override { tallyActive = false; }  // its count ends with it
    void ShowCount(int count, bool isCounting = false);
    Routine DelayedTallyShards(glm::vec3 from);
    Routine CountUp(float time);
    Routine DelayedPulseShards();
    void PointAtFirst();

    eGameMode gameMode{};
    int total = 0, limit = 1, earned = 0;
    bool tallyActive = false;
};
