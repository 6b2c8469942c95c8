#pragma once
#include "fight/fighter/FighterPart.h"

enum class CharacterState : int;

// How a fight ends for a fighter: out of health it falls or makes room for a team mate, loses a part, or celebrates.
class Ending : public FighterPart {
public:
    using FighterPart::FighterPart;

    bool IsDue() const;  // for a robot without health, where the rules say so
    // Whether a state asked for comes about at the robot's health, and which one in its place.
    bool CheckIfHealthIsZeroInSetState(CharacterState& newProbableState);
    void CheckIfHealthIsZeroInSetState_HealthBleed();
    bool GoesDownNow() const;
    void ShowIfBeaten();
    bool isOneOfThePlayerHealthZero() const;
    CharacterState BeatenBy() const;  // a special move also when it ends before its damage does
    void ResetAbilitiesOnFightEnd();

    void setWinOrTitelVictoryFromCHeckZeroHealth();  // on the loser, once it has been seen to fall
    void WinAfterClip();
    void PerformRipOffOnQTESuccess(bool resetCameraSetting);
    void PerformWinOnRipOffQTEFail();

    bool isBeatenShown = false;
    // The camera before the quick-time event that ends a fight; its panel sets them.
    float AzimuthAngleBeforeRipOffQTE = 0, InclinationAngleBeforeRipOffQTE = 0;
    float GameCamSpecificRadiusBeforeRipOffQTE = 0, LookAtHeightBeforeRipOffQTE = 0;
    bool bIsSpecificRadiusBeforeRipOffQTE = false;

private:
    bool DecideOpponentAtZero(CharacterState& s);
    bool DecideOpponentGetUp(CharacterState& s);
    bool DecideUserAtZero(CharacterState& s);
    CharacterState FallBeforeLeaving();
    void LeaveBeaten();
    void TagOutBeatenOpponent(CharacterState exit);
    void ShowLastBlow();
    void LoseFight();
    void Celebrate(bool setsFightState);
    std::string WinnersName() const;
    void DelayedWinAnimation();
    void LoadnPlayRobotWinVO();
    void SetGameCameraSettingsToBeforeRipOffQTE();
    void AdjustRobotPosForRipOff();
};
