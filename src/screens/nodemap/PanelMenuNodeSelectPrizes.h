#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "screens/nodemap/FlyingCounter.h"
#include "ui/ParticleSpawnner.h"

class CharacterDetails;
enum class eGameMode : int;

// The championship belt of a mode, with the time for which its bonus still runs.
class PanelMenuNodeSelectBeltObject : public engine::UIView {
public:
    void InitBelt(eGameMode mode);
    HANDLER(OnButton_Info);

private:
    WIDGET(UISprite, spriteBelt);
    WIDGET(UILabel, labelTimer);

    Routine DelayedUpdateBelt();
    eGameMode gameMode{};
};

// The reward boxes that the player has collected on the map.
class PanelMenuNodeSelectBoxObject : public FlyingCounter {
public:
    void SetRewardBoxes(int count);
    // `from`: where in the scene the boxes begin to fly.
    void AddRewardBox(glm::vec3 from, const std::string& icon, int amt);
    bool TweenActive() const { return tweenActive; }
    HANDLER(OnButton_Boxes);

private:
    WIDGET(UILabel, labelCount);
    WIDGET(ParticleSpawnner, vfxCollect);

    Routine DelayedAddRewardBox(glm::vec3 from);

    int total = 0;
    bool tweenActive = false;
};

// The rival whom the player meets at the end of the season.
class PanelMenuNodeSelectRivalObject : public engine::UIView {
public:
    void DisableRival() { Object().SetActive(false); }
    void EnableRival(const Ptr<CharacterDetails>& robot);
    void EndAt(float right);  // the touch area ends at `right`, because the player's team stands beyond it
    void Reveal();
    HANDLER(OnButton_Info);

private:
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGET(ParticleSpawnner, vfxProgress);
    WIDGETS(UISprite, spriteStars);

    Routine DelayedReveal();
};
