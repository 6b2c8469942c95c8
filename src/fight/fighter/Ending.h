#pragma once
#include "engine/base/Event.h"
#include "fight/fighter/FighterPart.h"

enum class CharacterState : int;

// How a fight ends for one robot: it falls, is replaced by a team mate, loses a part, or celebrates.
class Ending : public FighterPart {
public:
    using FighterPart::FighterPart;
    static inline Event<> OnLoserDown;  // the beaten robot has fallen, and the winner begins to celebrate

    bool IsDue() const;  // the robot has no health, and the rules say that it loses then
    // May change the state to another one, such as a fall. Returns false if the robot must not enter it.
    bool CheckIfHealthIsZeroInSetState(CharacterState& newProbableState);
    void CheckIfHealthIsZeroInSetState_HealthBleed();
    bool GoesDownNow() const;
    void ShowIfBeaten();
    bool isOneOfThePlayerHealthZero() const;
    // The attack that beat this robot.
    CharacterState BeatenBy() const;
    void ResetAbilitiesOnFightEnd();

    void setWinOrTitelVictoryFromCHeckZeroHealth();
    void WinAfterClip();
    void PerformRipOffOnQTESuccess(bool resetCameraSetting);
    void PerformWinOnRipOffQTEFail();

    bool isBeatenShown = false;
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
