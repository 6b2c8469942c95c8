#pragma once
#include <array>
#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationInfo.h"
#include "fight/fighter/ClipPlayer.h"
#include "fight/fighter/FighterCommentary.h"
#include "fight/fighter/Range.h"
#include "fight/fighter/RobotInRing.h"

class AnimationControllerObserver;
class BattleGaugeSystem;
class CharacterDetails;
class CollisionController;
class GameCamera;
class MoveSetScriptZELT;
class NewAIController;
class QuickCharacterController;
class RobotCategoryCollection;
class RobotCategoryData;
class RobotConfig;
class SpecialCamera;
class ZELTHealthManager;
class ZELTTagPlayer;
enum class eCommentryTriggerConditions : int;
enum class eCharacterNames : int;
enum class eSpCameraState : int;
struct DeckFeel;
struct StateInfo;

// One robot in a fight: a state, the clip that goes with it, and all that follows from both. Player and AI only ask for
// states; whether one comes about, what it hits and what it costs is decided here. It stands on the robot's torso.
class AnimationController : public Component, public FighterCommentary, public RobotInRing {
public:
    static constexpr float MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL = 7;

    // After every change of any robot: the fighter, its old state, its new one.
    static Event<AnimationController*, CharacterState, CharacterState> OnStateChangeEvent;
    // It has won the round, and celebrates for so many seconds.
    static inline Event<AnimationController* /*winner*/, AnimationController* /*loser*/, float> OnVictory;
    static inline Event<> OnSpecialOver;

    // --- set-up, in this order; then battleGauge, m_HealthManager and the AI are set
    void SetCharacterDetailsRef(const Ptr<CharacterDetails>& character);
    void GetRigidBody();
    void AnimationInfoLoader();  // the table of states, from the fight's move data and the robot's deck
    void GetHandles();
    void SetMySpecialCamera(SpecialCamera* camera);
    void UpdateSPReactionNames();  // its reactions to specials are the ones that the current opponent's moves ask for

    // --- its state
    CharacterState GetState() const { return state; }
    // What follows is for the rules to say: a robot hit may fall, a beaten one change places with a team mate. Nothing
    // happens on a robot that is off the floor. A looping clip is not begun anew.
    // True when it has changed.
    bool SetState(CharacterState value, float fadeLength);
    void SetBufferedState(CharacterState value);         // entered as soon as the robot is ready, within half a second
    const AnimationInfo* Info(CharacterState s) const {  // null: this robot has no such state
        return int(s) >= 0 && std::size_t(s) < animInfoList.size() ? animInfoList[std::size_t(s)].Get() : nullptr;
    }
    float HitFrameTime() const;     // in its clip, which runs faster for a quick robot
    float ClipSeconds() const;      // since it began
    float SecondsUntilHit() const;  // below 0 after it
    static CharacterState GetReactionState(CharacterState action) { return States::ReactionTo(action); }
    // While others lead this robot: the state and its clip (or another one) alone, without the rules that belong to
    // them.
    void Show(CharacterState value, const std::string& clip, float fadeLength);

    static bool IsThisGetOut(CharacterState s) { return States::IsTagging(s) && !IsThisGetIn(s); }
    bool IsInIdle() const { return IsItIdle(state); }
    bool IsInMovement() const;
    bool IsInDodge() const { return state == CharacterState::DodgeLeft || state == CharacterState::DodgeRight; }
    bool IsInBlock() const { return States::IsBlock(state); }
    bool IsDown() const;  // thrown to the floor, until it stands again
    bool IsAboutToDie() const { return state == CharacterState::WeakStance; }
    bool IsTagging() const { return States::IsTagging(state); }
    bool IsInOffense() const { return States::IsOffensive(state); }
    bool IsInLPAttack() const { return States::IsLightAttack(state); }
    bool IsInHPAttack() const { return States::IsHeavyAttack(state); }
    bool IsInBlockReaction() const { return States::IsBlockReaction(state); }
    bool IsInAttackReaction() const { return States::IsAttackReaction(state); }
    bool IsInReaction() const { return States::IsReaction(state); }
    bool IsInSpecialMoveSuccess() const override { return States::IsSpecial(state); }
    bool IsInSpecialMoveFail() const { return States::IsSpecialFail(state); }
    bool IsInSpecialMoveReaction() const { return States::IsSpecialReaction(state); }
    bool IsInSpecialMoveBlockReaction() const { return States::IsSpecialBlockReaction(state); }
    bool IsInRipOffAction() const { return state == CharacterState::RipOff; }
    bool IsInRipOffReaction() const { return state == CharacterState::RipOffReaction; }
    bool IsCinematicAnimationPlaying() const { return IsItCinematic(state); }
    bool isInCenamaticActionOrReaction() const;  // in it a robot lands no critical hits
    bool IsGameAboutToGetOver() const { return gameOver || States::IsBeaten(state); }
    bool IsReadyToAct() const { return bIsReadyToAct; }
    bool IsCharacterDead() const;

    // --- distance
    float OpponentDistance() const { return dist_between; }
    bool IsCloseRange() const { return CurrentRange() == Range::Is::Close; }
    bool IsMediumRange() const { return CurrentRange() == Range::Is::Medium; }
    bool IsFarRange() const { return CurrentRange() == Range::Is::Far; }
    bool IsOutOfRange() const { return CurrentRange() == Range::Is::Out; }
    bool AttackWillHit() const;  // its attack began near enough
    bool CanPerformSpecial(CharacterState special) const;
    bool IsOpponentInRange(CharacterState attack) const;
    bool IsOpponentSufficientlyAligned();

    // --- blows
    CharacterState BlowState() const {  // the attack that hits now, though its robot may be hit itself by then
        return strikingState != CharacterState::None ? strikingState : state;
    }
    bool CanHitSuccessively() const { return hitSuccessCount < maxHitSuccess; }
    void LetsDoSuccessiveHits() { hitSuccessCount = 0; }
    void DontLetSuccessiveHits() { hitSuccessCount = maxHitSuccess; }
    void SetSuccessiveHitLimit(int limit) { maxHitSuccess = limit; }
    void SetHitSuccessionDelay(float seconds) { delayAfterSuccessiveHits = seconds; }
    void IncrementMyComboCount();
    void ResetMyComboHitCounter() { comboCounter = 0; }
    void CheckForComboHit() const;
    void StopInBlow(float seconds);  // both robots
    // A light blow that has landed may go over into another blow before its end.
    bool MayFlowOn() const;
    bool IsStoppedByBlow() const { return hitStop > 0; }

    // --- dodges, stuns, bleeding
    void DecDCounter();  // a dodge is spent
    void SetStunStateStunAnim(float stunTime) override;
    bool IsInPhysicalStun_Anim() const { return m_isInPhysicalStun && m_isInStunAnim; }
    void CheckIfHealthIsZeroInSetState_HealthBleed();

    // --- special moves
    void PerformSpecialMove(CharacterState value);
    void TutorialSP();  // goes on with a special that the first guided fight has frozen
    void UpdateHealthOnSPDamageEvent(float damage);
    static float GetDamageMultiplierBaseOnSPReaction(CharacterState reaction);
    void FilmSpecial(CharacterState value);
    void ReportSpecialDone(CharacterState value);  // to the player's quests
    void TakeTaps(CharacterState reaction);        // what the player's tapping has earned, or saved, in a special move
    void CheckForAbilityTriggersAtMoveEnd();
    // The same event for both: `owner` did it, to `other` it was done.
    static void RaiseTrigger(AnimationController& owner, AnimationController& other, eAbilityTriggerType trigger);

    // --- the end
    void PerformRipOffOnQTESuccess(bool resetCameraSetting);
    void PerformWinOnRipOffQTEFail();
    void setWinOrTitelVictoryFromCHeckZeroHealth();  // on the loser, once it has been seen to fall
    void ResetAbilitiesOnFightEnd();
    bool isOneOfThePlayerHealthZero() const;
    void ResetForRound();

    // --- intro and start
    bool HasDoneIntro() const;
    bool CheckForSkipIntro();
    void InvokeStateFight();  // fighting goes on in 0.6 s
    void checkAbilityStart();

    // --- its place
    void SetDefaultCapsuleRadius();
    void DisableRobotColliders() { isColliderEnabled = false; }
    void EnableRootMotionComputer();  // of both robots
    void DisableRootMotionComputer();
    void ResetPosition();  // both robots back to their places, and the camera

    const Ptr<CharacterDetails>& CharacterDetailsRef() const override { return m_CharacterDetailsRef; }
    float FactorHealth() const override;
    float Energy() const override;
    float MostEnergy() const override;
    int ComboCount() const override { return comboCounter; }
    std::string MoveName(CharacterState action) const;  // as players read it
    AnimationController* OppAnimController() const { return opponentAnimController.Get(); }
    NewAIController* AIHandler() const { return m_objAIComponent.Get(); }
    RobotConfig* RobotConfiguration() const { return robotConfiguration; }
    const DeckFeel& Feel() const;
    SpecialCamera* MySPCam() const { return m_objSpecialCamera.Get(); }
    eRobotType PlayerType() const { return m_ePlayerType; }
    QuickCharacterController* m_myCharacterController() const;
    bool IsUserRobot() const { return m_ePlayerType == eRobotType::USER_ROBOT; }
    std::string Tag() const;  // for the log

    void PlayCommentry(eCommentryTriggerConditions cond);

    void FixedUpdate() override;
    void Update() override;

    // --- who it is and whom it faces
    int playerNum = 0;  // 1 the player's side, 2 the opponent's
    eRobotType m_ePlayerType = eRobotType::NONE;
    Ptr<CharacterDetails> m_CharacterDetailsRef;
    const RobotCategoryData* robotCategory = nullptr;  // null: its attacks reach nothing
    RobotConfig* robotConfiguration = nullptr;         // its tag player's
    ZELTTagPlayer* m_tagPlayer = nullptr;              // owns this robot
    Ref<MoveSetScriptZELT> myMoveSet;
    Ref<BattleGaugeSystem> battleGauge;
    Ref<ZELTHealthManager> m_HealthManager;
    Ref<NewAIController> m_objAIComponent;
    Ref<AnimationControllerObserver> observer;
    Ref<SceneObject> opponent;
    Ref<AnimationController> opponentAnimController;
    Ref<CollisionController> opponentCollisionController;
    Ref<GameCamera> m_objGameCamera;
    Ref<SceneObject> InitialTransform;  // where it stands at a round's start
    glm::vec3 myPos{0, 0, 0};
    glm::quat myRot{1, 0, 0, 0};
    int m_mirror = 1;  // -1 for the player's side

    // --- its state; change it through SetState
    CharacterState state = CharacterState::None;
    std::array<Ptr<AnimationInfo>, std::size_t(CharacterState::Last)> animInfoList;
    ClipRecord* mechanimanimState = nullptr;  // the state's clip
    bool bIsReadyToAct = true;
    bool isGoingToAttack = false;
    bool gameOver = false;  // the fight is decided for it
    float animTime = 0;
    float dist_between = 0;

    // --- its counts
    std::int16_t comboCounter = 0;  // hits landed in a row
    int maxHitSuccess = 0;
    float delayAfterSuccessiveHits = 0;
    float hitStop = 0;       // seconds for which it stands still in a blow that has just landed
    bool hasLanded = false;  // the blow of this state
    int NoOfSucessfullHit = 0;
    bool PerfectKO = true;        // it has taken no hit
    bool FlawLessVictory = true;  // nor blocked one
    bool m_isInStunAnim = false;
    float specialFactor = 1;  // on the damage of its special moves, where other rules price them

    // --- abilities that wait for the end of a special move
    bool m_eSavedTriggerForHealth = false, m_eSavedTriggerForBigDamage = false;

    // --- movement
    bool isRobotCollidingRing = false;  // the opponent's robot has its back to the wall
    float capsuleHeight = 2.4f, capsuleRadius = 0.5f, defaultCapsuleRadius = 0.5f;

    // The camera before the quick-time event that ends a fight; its panel sets them.
    float AzimuthAngleBeforeRipOffQTE = 0, InclinationAngleBeforeRipOffQTE = 0;
    float GameCamSpecificRadiusBeforeRipOffQTE = 0, LookAtHeightBeforeRipOffQTE = 0;
    bool bIsSpecificRadiusBeforeRipOffQTE = false;

private:
    static constexpr int maxDodgeAvailable = 6;
    static constexpr std::int16_t MaxComboMoves = 5;
    static constexpr float MAX_DISTANCE_BETWEEN_ROBOTS_HIGHER = 20, TIME_LIMIT_FOR_BUFFERED_STATE = 0.5f;
    static bool m_isFirstHitDone;                     // the fight's first hit has been announced
    static int PlayerDodgeCount, OpponentDodgeCount;  // in this fight

    void AddDataToInfoList(const AnimationInfo& temp, const StateInfo& info);
    void TakeFeel(AnimationInfo& info) const;
    void UpdateAnimationSpeed();
    const std::string& RobotName() const;

    // a step of both fighters: first their clips, then their blows, then the rest
    void BeginStep();
    void EndStep();
    bool CanStrike() const;
    void UpdateAbilities();
    bool MustFaceOpponent() const;
    void FaceOpponent();
    void FaceOpponentAtOnce();
    void CheckReadyToActState();
    void StateTransition();
    void ProcessBufferState();

    // movement
    Range::Is CurrentRange() const;
    void ReduceCapsuleRadius();
    void DisableBothRobotColliders();
    void MovementUsingRootMotionStateMachine(float forward, float up);
    bool IsBlockedByOpponent(float step) const;
    bool IsBlockedByRing(float step, float reach) const;
    void PushAttacker(float& step);
    void Move(float step);
    float MeasureDistance() const;
    void ResetCamera();

    // its state, and a change of it
    static bool IsItIdle(CharacterState s) { return s == CharacterState::Stance; }
    static bool IsItCinematic(CharacterState s);
    static bool IsThisGetIn(CharacterState s) { return s == CharacterState::GetIn; }
    bool IsInBackward() const { return state == CharacterState::Backward; }
    bool IsInBackwardMovement() const { return IsInBackward() || state == CharacterState::DashBackward; }
    bool IsInDash() const { return state == CharacterState::DashForward || state == CharacterState::DashBackward; }
    bool IsInBackwardBlock() const { return state == CharacterState::BackwardBlock; }
    bool IsInGetUp() const { return state == CharacterState::GetUp; }
    bool IsInLPFarAttack() const;
    bool IsReadyToReactState() const;
    bool SetStateDirectly(CharacterState value, float fadeLength);
    void SetStateFight();
    void SetLightState(Light_State value);
    // Whether a state asked for comes about at the robot's health, and which one in its place.
    bool CheckIfHealthIsZeroInSetState(CharacterState& newProbableState);
    bool IsChangeAllowed(CharacterState& value);
    void EnterClip(float fadeLength);
    void EnterVictory();
    void BeCountered(CharacterState reaction);

    // blows
    static void ExchangeBlows(AnimationController& first, AnimationController& second);
    void CheckForHitFrame();
    bool HasReachedHitFrame() const;
    bool IsBlowInReach();
    void DealBlow(bool isInReach);
    void LandHit(bool isCounter);
    void CheckHitSuccess();
    void CountCombo();
    void ReportMiss(AnimationController& other);
    void UpdateHealthAndBGWhenReactionSet();
    void TakeBlocked(AnimationController& attacker);
    void TakeHit(AnimationController& attacker);
    void FeelBlow(const AnimationController& attacker);
    void TakeBlow(float damage, bool isBlocked);
    void UpdateBGPNormal();
    void AnnounceFirstHit();
    void ReportDodges() const;
    void OneSecTickFun();  // a dodge is regained, one in four seconds
    void ResetStunAnim();

    // special moves and the end
    Routine SuccessfulSpecialMove(CharacterState value, float waitTime);
    void BlockedSpecialMove(CharacterState value);
    void MissedSpecialMove(CharacterState value);
    void ShowSPMissVFX(CharacterState value);
    void UpdateBGPSpecial();
    void PlaceForSpecial(CharacterState value);
    void PlaceAtMark(CharacterState value);
    float RoomFor(CharacterState value) const;  // between the performer and his victim
    void Freeze();
    void EndSpecialMove();
    bool MayTaunt(CharacterState special) const;
    void Taunt();
    void EndSpecialReaction();
    void SetGameCameraSettingsToBeforeRipOffQTE();
    void AdjustRobotPosForRipOff(const std::string& robotName);
    void LoadnPlayRobotWinVO(const std::string& robotName, bool isPlayer);
    void DelayedWinAnimation();
    void WinAfterClip();
    void Celebrate(bool setsFightState);
    bool DecideOpponentAtZero(CharacterState& s);
    bool DecideOpponentGetUp(CharacterState& s);
    bool DecideUserAtZero(CharacterState& s);
    void TagOutBeatenOpponent(CharacterState exit);
    void ShowIfBeaten();
    void ShowLastBlow();
    bool HasMoreToTake() const;  // of the special move that it is in
    void LoseFight();
    bool GoesDownNow() const;
    int Side() const { return IsUserRobot() ? 1 : 2; }

    Ptr<const RobotCategoryCollection> categories;
    Ref<SpecialCamera> m_objSpecialCamera;
    Light_State LState = Light_State::Light_On;
    ClipPlayer::Motion motion;                            // of this step
    unsigned changes = 0;                                 // of its state
    CharacterState strikingState = CharacterState::None;  // the attack whose blow is being dealt
    CharacterState bufferedState = CharacterState::None;
    double bufferFlushTime = 0;
    bool isBeatenShown = false, hasTaunted = false;
    float prevFrameRenderAnimTime = 0;
    float defaultSpeed = 1;  // of the clips, before a special move was frozen

    int hitSuccessCount = 0;
    float hitSuccessSince = 0;
    int hitsInARow = 0;  // taken since it could act last
    float m_fDamageVal = 0;
    bool m_isInPhysicalStun = false;
    int currentDodgeAvailable = maxDodgeAvailable;
    float DodgeRegenTime = 4, DodgeRegenCounter = 4, dodgeTick = 0;

    // abilities that wait for the end of a special move, or for their time
    bool m_eSavedTriggerForHit = false, m_eSavedTriggerForCombo = false;
    bool abilityTimeInterval = false, powerAbilityTimeInterval = false;
    float abilityTimeIntervalTracker = 0, powerAbilityTimeIntervalTracker = 0;

    bool isColliderEnabled = true;
    float MAX_DISTANCE_BETWEEN_ROBOTS = MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL;
    float dist_before_state_change = 0, angle_between = 0;
    float m_fDashSpeedMultiplier = 1.6f;
    glm::vec3 dashBackValue{0, 0, 0};  // pushed back by so much in the next step
    float percentageDash = 0.25f;      // the share of a clip in which that happens
    float dashBackRate = 0, dashBackTime = 0;
    float m_fCurrentIdelTime = 0, IdelThresholdTime = 2.5f;
};
