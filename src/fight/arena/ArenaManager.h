#pragma once
#include <string>

#include "engine/scene/Component.h"

class AnimationController;
enum class CharacterState : int;
enum class eCardTier : int;
enum class eVFXArenaDocks : int;
enum class eVFXName : int;
struct ScreenCard;

class ArenaManager : public Component {
public:
    static void AttachCharacterLight(SceneObject& camera);  // lights the robots, wherever the camera is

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
    // Begins or ends the effects of a special move or a rip-off. For the strongest special move of a robot with five
    // stars, the picture also loses its colours.
    void OnSetSPMoment(bool enable, bool star5, eCardTier tier, bool isPlayers = true);
    void PlayAtDocks(eVFXName effect, std::initializer_list<eVFXArenaDocks> docks, float seconds = -1);

    // Title on the big screens before the fight; also a line below the robots' names in their intros.
    std::string kindOfFight_;
    Ref<SceneObject> m_SpecialMomentVFX;
};
