#pragma once
#include <string>

#include "engine/scene/Component.h"

class AnimationController;
enum class CharacterState : int;
enum class eCardTier : int;
enum class eVFXArenaDocks : int;
enum class eVFXName : int;
struct ScreenCard;

// What an arena makes of a fight: who and what stands on its big screens, a floor that glows while a special move runs,
// and fireworks for the winner. It comes with the arena's stage.
class ArenaManager : public Component {
public:
    static void AttachCharacterLight(SceneObject& camera);  // for the fighters, wherever it looks from

    void Created() override;
    void Update() override;

private:
    void OnStateChange(AnimationController* robot, CharacterState old, CharacterState now);
    void OnVictory(AnimationController* winner, AnimationController* loser, float seconds);
    void OnLastBlow(AnimationController* beaten, float seconds);
    void OnSetBigScreenText(const std::string& text, float seconds);
    void OnBigScreenShatter();

    void SetDefaultJumbotron();
    void OnSetBigScreen(const AnimationController& robot, const std::string& line, float seconds);
    void ShowOnScreens(const ScreenCard& card, float seconds);
    // The strongest special move of a robot with five stars takes the colours out of the picture, too.
    void OnSetSPMoment(bool enable, bool star5, eCardTier tier, bool isPlayers = true);
    void PlayAtDocks(eVFXName effect, std::initializer_list<eVFXArenaDocks> docks, float seconds = -1);

    std::string kindOfFight_;             // stands above the robots until it begins
    Ref<SceneObject> m_SpecialMomentVFX;  // the floor's light, and what rises from it
};
