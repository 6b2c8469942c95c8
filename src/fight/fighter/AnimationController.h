#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationInfo.h"
#include "fight/fighter/Blows.h"
#include "fight/fighter/ClipPlayer.h"
#include "fight/fighter/Ending.h"
#include "fight/fighter/FighterAbilities.h"
#include "fight/fighter/FighterCommentary.h"
#include "fight/fighter/Footing.h"
#include "fight/fighter/RobotInRing.h"
#include "fight/fighter/SpecialMoves.h"

class AnimationControllerObserver;
class BattleGaugeSystem;
class CharacterDetails;
class Contender;
class GameCamera;
class MoveSetScriptZELT;
class NewAIController;
class QuickCharacterController;
class RobotConfig;
class SpecialCamera;
class ZELTHealthManager;
class ZELTTagPlayer;
enum class eCommentryTriggerConditions : int;
struct DeckFeel;
struct StateInfo;

// One robot in a fight. The player's input and the AI request states, and this class decides whether it enters them.
class AnimationController : public Component, public FighterCommentary, public RobotInRing {
public:
    static constexpr float ReadyEarly = 0.05f;  // seconds by which the robot can act before its clip says so
    // Arguments: the robot, its old state, its new state.
    static Event<AnimationController*, CharacterState, CharacterState> OnStateChangeEvent;
    // The last argument is the length of the winner's celebration in seconds.
    static inline Event<AnimationController* /*winner*/, AnimationController* /*loser*/, float> OnVictory;

    FighterAbilities abilities{*this};
    Footing footing{*this};
    Blows blows{*this};
    SpecialMoves specials{*this};
    Ending ending{*this};

    // The functions that set the robot up, from here to `UpdateSPReactionNames`, are called in this order.
    void SetContender(const Ptr<Contender>& contender);
    void GetRigidBody();
    void AnimationInfoLoader();
    void GetHandles();
    void SetMySpecialCamera(SpecialCamera* camera);
    void UpdateSPReactionNames();

    CharacterState GetState() const { return state; }
    // Requests a state. The rules may choose another one: a robot without health falls, or is replaced by a team mate.
    // Returns false if nothing has changed, or if the rules have changed the state themselves.
    bool SetState(CharacterState value, float fadeLength);
    // Like SetState, but leaves the call of `TellObserver` to the caller.
    bool SetStateDirectly(CharacterState value, float fadeLength);
    void TellObserver();
    bool MayBegin() const;
    // Whether the robot may begin a move now, or in less than `within` seconds.
    bool MayBeginSoon(float within = 0.2f) const;
    // The robot can't act: it is in a hit stop, a robot is being replaced, or the opponent is beaten.
    bool IsHeldUp() const;
    // Presses are remembered without a time limit while the robot can't act (`IsHeldUp`), and from its own attack until
    // it can act again.
    bool KeepsPresses() const;
    static constexpr float TIME_LIMIT_FOR_BUFFERED_STATE = 0.5f;
    // Remembers a state until the robot may begin it. It expires after TIME_LIMIT_FOR_BUFFERED_STATE seconds, unless
    // `KeepsPresses`.
    void SetBufferedState(CharacterState value);
    bool HasBufferedState() const { return bufferedState != CharacterState::None; }
    const AnimationInfo* Info(CharacterState s) const {  // null: this robot has no such state
        return int(s) >= 0 && std::size_t(s) < animInfoList.size() ? animInfoList[std::size_t(s)].Get() : nullptr;
    }
    float HitFrameTime() const;     // seconds into the clip until the attack hits
    float ClipSeconds() const;      // seconds that the clip has run, at its present speed
    float SecondsUntilHit() const;  // below 0 after the hit
    float SecondsUntilReady() const;
    static CharacterState GetReactionState(CharacterState action) { return States::ReactionTo(action); }
    // Sets the state and plays its clip, or `clip`, without the rules in SetState.
    void Show(CharacterState value, const std::string& clip, float fadeLength);

    static bool IsThisGetOut(CharacterState s) { return States::IsTagging(s) && !IsThisGetIn(s); }
    bool IsInIdle() const { return IsItIdle(state); }
    bool IsInMovement() const;
    bool IsDashing() const { return state == CharacterState::DashForward || state == CharacterState::DashBackward; }
    bool IsInDodge() const { return state == CharacterState::DodgeLeft || state == CharacterState::DodgeRight; }
    bool IsInBlock() const { return States::IsBlock(state); }
    bool IsDown() const;  // the robot was thrown to the floor, or is getting up
    bool IsAboutToDie() const { return state == CharacterState::WeakStance; }
    bool IsTagging() const { return States::IsTagging(state); }
    bool IsInOffense() const { return States::IsOffensive(state); }
    bool IsInLPAttack() const { return States::IsLightAttack(state); }
    bool IsInHPAttack() const { return States::IsHeavyAttack(state); }
    bool IsInBlockReaction() const { return States::IsBlockReaction(state); }
    bool IsInAttackReaction() const { return States::IsAttackReaction(state); }
    bool IsInReactionToBlow() const { return IsInBlockReaction() || IsInAttackReaction(); }
    bool IsInReaction() const { return States::IsReaction(state); }
    bool IsInSpecialMoveSuccess() const override { return States::IsSpecial(state); }
    bool IsInSpecialMoveFail() const { return States::IsSpecialFail(state); }
    bool IsInSpecialMoveReaction() const { return States::IsSpecialReaction(state); }
    bool IsInSpecialMoveBlockReaction() const { return States::IsSpecialBlockReaction(state); }
    bool IsInRipOffAction() const { return state == CharacterState::RipOff; }
    bool IsInRipOffReaction() const { return state == CharacterState::RipOffReaction; }
    bool IsCinematicAnimationPlaying() const { return IsItCinematic(state); }
    bool isInCenamaticActionOrReaction() const;
    bool IsGameAboutToGetOver() const { return gameOver || States::IsBeaten(state); }
    bool IsReadyToAct() const { return bIsReadyToAct; }
    bool IsCharacterDead() const;
    bool CanStrike() const;

    void DecDCounter();
    void SetStunStateStunAnim(float stunTime) override;

    Routine SuccessfulSpecialMove(CharacterState value, float waitTime);

    void ResetForRound();
    bool HasDoneIntro() const;
    bool CheckForSkipIntro();
    void InvokeStateFight();  // continues the fight after a change of robots, 0.6 seconds after this call

    void EnableRootMotionComputer();  // turns on root motion for both robots
    void DisableRootMotionComputer();

    const Ptr<CharacterDetails>& CharacterDetailsRef() const { return m_CharacterDetailsRef; }
    const Ptr<Contender>& ContenderRef() const override { return m_ContenderRef; }
    float FactorHealth() const override;
    float Energy() const override;
    float MostEnergy() const override;
    int ComboCount() const override { return blows.comboCounter; }
    NewAIController* AIHandler() const { return m_objAIComponent.Get(); }
    RobotConfig* RobotConfiguration() const { return robotConfiguration; }
    const DeckFeel& Feel() const;
    SpecialCamera* MySPCam() const { return m_objSpecialCamera.Get(); }
    eRobotType PlayerType() const { return eRobotType(playerNum - 1); }
    QuickCharacterController* m_myCharacterController() const;
    bool IsUserRobot() const { return playerNum == 1; }
    std::string Tag() const;

    void PlayCommentry(eCommentryTriggerConditions cond);

    void FixedUpdate() override;
    void Update() override;

    Ref<AnimationController> Opponent() const;

    int playerNum = 0;  // 1 the player's side, 2 the opponent's
    Ptr<CharacterDetails> m_CharacterDetailsRef;
    Ptr<Contender> m_ContenderRef;
    const RobotCategoryData* robotCategory = nullptr;  // null: only the robot's special moves reach the opponent
    RobotConfig* robotConfiguration = nullptr;         // owned by m_tagPlayer
    ZELTTagPlayer* m_tagPlayer = nullptr;
    Ref<MoveSetScriptZELT> myMoveSet;
    Ref<BattleGaugeSystem> battleGauge;
    Ref<ZELTHealthManager> m_HealthManager;
    Ref<NewAIController> m_objAIComponent;
    Ref<AnimationControllerObserver> observer;
    Ref<GameCamera> m_objGameCamera;
    Ref<SceneObject> InitialTransform;  // where the robot stands at the start, on its side of the ring
    glm::vec3 myPos{0, 0, 0};
    glm::quat myRot{1, 0, 0, 0};
    int m_mirror = 1;  // 1 if the robot's clips are mirrored, on the opponent's side; otherwise -1

    CharacterState state = CharacterState::None;
    std::array<Ptr<AnimationInfo>, std::size_t(CharacterState::Last)> animInfoList;
    ClipRecord* mechanimanimState = nullptr;
    bool bIsReadyToAct = true;
    bool isGoingToAttack = false;
    bool gameOver = false;
    float animTime = 0;
    bool m_isInStunAnim = false;

private:
    static constexpr int maxDodgeAvailable = 6;

    void AddDataToInfoList(const AnimationInfo& temp, const StateInfo& info);
    void TakeFeel(AnimationInfo& info) const;
    void UpdateAnimationSpeed();

    void BeginStep();
    void EndStep();
    void CheckReadyToActState();
    void StateTransition();
    void ProcessBufferState();

    static bool IsItIdle(CharacterState s) { return s == CharacterState::Stance; }
    static bool IsItCinematic(CharacterState s);
    static bool IsThisGetIn(CharacterState s) { return s == CharacterState::GetIn; }
    bool IsInGetUp() const { return state == CharacterState::GetUp; }
    bool IsReadyToReactState() const;
    void SetStateFight();
    bool IsChangeAllowed(CharacterState& value);
    void EnterClip(float fadeLength);
    void EnterVictory();

    void ReportDodges() const;
    void OneSecTickFun();
    void GoOnStunned(float fadeLength);
    void ResetStunAnim();

    Ptr<const RobotCategoryCollection> categories;
    Ref<SpecialCamera> m_objSpecialCamera;
    ClipPlayer::Motion motion;
    unsigned changes = 0;
    CharacterState bufferedState = CharacterState::None;
    float bufferedFor = 0;  // seconds until the remembered state expires
    float m_fCurrentIdelTime = 0, IdelThresholdTime = 2.5f;
    double stunnedTill = 0;
    int currentDodgeAvailable = maxDodgeAvailable;
    float DodgeRegenTime = 4, DodgeRegenCounter = 4, dodgeTick = 0;
};
