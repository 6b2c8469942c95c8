#pragma once
#include <string>

#include "screens/nodemap/FlyingCounter.h"
#include "ui/ParticleSpawnner.h"

enum class eGameMode : int;

// Shows how many shards for a loot case the player has from the fights of a mode.
class PanelMenuNodeSelectShardObject : public FlyingCounter {
public:
    // `brought`: shards from the fight that the player has just won. TallyShards adds them to the counter.
    void SetShards(eGameMode mode, int brought);
    void TallyShards(glm::vec3 from);  // `from`: where in the scene the shards begin to fly
    bool TallyActive() const { return tallyActive; }

    HANDLER(OnButton_Collect);

private:
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(UIProgressBar, barCount);
    WIDGET(UISprite, spriteShard);
    WIDGET(SceneObject, objCollect);
    WIDGET(UISprite, spriteLoot);
    WIDGET(UISprite, spriteShine);
    WIDGET(ParticleSpawnner, vfxCollect);
    VALUE(bool, pointsAtFirst, true);                // gives a hint at the player's first full case
    VALUE(std::string, missingKey, "k_CASE_FILLS");  // text for a press on a case that isn't full yet

    void Bound() override;
    void Disabled() override { tallyActive = false; }
    void ShowCount(int count, bool isCounting = false);
    Routine DelayedTallyShards(glm::vec3 from);
    Routine CountUp(float time);
    Routine DelayedPulseShards();
    void PointAtFirst();

    eGameMode gameMode{};
    int total = 0, limit = 1, earned = 0;
    bool tallyActive = false;
};
