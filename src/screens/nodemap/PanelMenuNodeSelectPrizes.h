#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "screens/nodemap/FlyingCounter.h"
#include "ui/ParticleSpawnner.h"

class CharacterDetails;
enum class eGameMode : int;

// What waits at the end of a map's ways.

// The championship belt of a mode, as long as its bonus runs.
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

// The boxes that the player has gathered on his way. They are opened at its end.
class PanelMenuNodeSelectBoxObject : public FlyingCounter {
public:
    void SetRewardBoxes(int count);                                       // without any it hides
    void AddRewardBox(glm::vec3 from, const std::string& icon, int amt);  // from a place in the world
    bool TweenActive() const { return tweenActive; }
    HANDLER(OnButton_Boxes);  // shows them

private:
    WIDGET(UILabel, labelCount);
    WIDGET(ParticleSpawnner, vfxCollect);

    Routine DelayedAddRewardBox(glm::vec3 from);

    int total = 0;
    bool tweenActive = false;
};

// Who waits at the end of the season.
class PanelMenuNodeSelectRivalObject : public engine::UIView {
public:
    void DisableRival() { Object().SetActive(false); }
    void EnableRival(const Ptr<CharacterDetails>& robot);
    void EndAt(float right);  // no press beyond this place of the screen is for him: there the team stands
    void Reveal();            // he has just been chosen
    HANDLER(OnButton_Info);

private:
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGET(ParticleSpawnner, vfxProgress);
    WIDGETS(UISprite, spriteStars);

    Routine DelayedReveal();
};
