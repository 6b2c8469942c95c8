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
class RobotCategoryCollection;
class RobotCategoryData;
class RobotConfig;
class SpecialCamera;
class ZELTHealthManager;
class ZELTTagPlayer;
enum class eCommentryTriggerConditions : int;
struct DeckFeel;
struct StateInfo;

// One robot in a fight: a state, and the clip that goes with it. Player and AI only ask for states; whether one comes
// about is decided here, and what follows from it in the fighter's parts. It stands on the robot's torso.
class AnimationController : public Component, public FighterCommentary, public RobotInRing {
public:
    static constexpr float ReadyEarly = 0.05f;  // seconds of its clip
    // After every change of any robot: the fighter, its old state, its new one.
    static Event<AnimationController*, CharacterState, CharacterState> OnStateChangeEvent;
    // It has won the round, and celebrates for so many seconds.
    static inline Event<AnimationController* /*winner*/, AnimationController* /*loser*/, float> OnVictory;

    FighterAbilities abilities{*this};
    Footing footing{*this};
    Blows blows{*this};
    SpecialMoves specials{*this};
    Ending ending{*this};

    // --- set-up, in this order; then battleGauge, m_HealthManager and the AI are set
    void SetContender(const Ptr<Contender>& contender);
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
    bool MayBegin() const;                         // what its player asks for
    bool MayBeginSoon(float within = 0.2f) const;  // seconds: by the time that he has read a word about it
    bool IsHeldUp() const;      // in a blow that lands, or until another opponent stands there: all can wait
    bool KeepsPresses() const;  // then, during its own blows, and while it gets up, they don't grow old
    static constexpr float TIME_LIMIT_FOR_BUFFERED_STATE = 0.5f;
    void SetBufferedState(CharacterState value);  // entered as soon as the robot may begin it, within that time
    bool HasBufferedState() const { return bufferedState != CharacterState::None; }
    const AnimationInfo* Info(CharacterState s) const {  // null: this robot has no such state
        return int(s) >= 0 && std::size_t(s) < animInfoList.size() ? animInfoList[std::size_t(s)].Get() : nullptr;
    }
    float HitFrameTime() const;     // in its clip, which runs faster for a quick robot
    float ClipSeconds() const;      // since it began
    float SecondsUntilHit() const;  // below 0 after it
    float SecondsUntilReady() const;
    static CharacterState GetReactionState(CharacterState action) { return States::ReactionTo(action); }
    // While others lead this robot: the state and its clip (or another one) alone, without the rules that belong to
    // them.
    void Show(CharacterState value, const std::string& clip, float fadeLength);

    static bool IsThisGetOut(CharacterState s) { return States::IsTagging(s) && !IsThisGetIn(s); }
    bool IsInIdle() const { return IsItIdle(state); }
    bool IsInMovement() const;
    bool IsDashing() const { return state == CharacterState::DashForward || state == CharacterState::DashBackward; }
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
    bool CanStrike() const;

    // --- dodges and stuns
    void DecDCounter();  // a dodge is spent
    void SetStunStateStunAnim(float stunTime) override;
    bool IsInPhysicalStun_Anim() const { return m_isInPhysicalStun && m_isInStunAnim; }

    Routine SuccessfulSpecialMove(CharacterState value, float waitTime);  // a scene of its own

    // --- intro and start
    void ResetForRound();
    bool HasDoneIntro() const;
    bool CheckForSkipIntro();
    void InvokeStateFight();  // fighting goes on in 0.6 s

    void EnableRootMotionComputer();  // of both robots: their clips bring their way with them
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
    std::string Tag() const;  // for the log

    void PlayCommentry(eCommentryTriggerConditions cond);

    void FixedUpdate() override;
    void Update() override;

    Ref<AnimationController> Opponent() const;  // whoever of the other team is on the floor now

    // --- who it is
    int playerNum = 0;  // 1 the player's side, 2 the opponent's
    Ptr<CharacterDetails> m_CharacterDetailsRef;
    Ptr<Contender> m_ContenderRef;                     // the same robot in this fight
    const RobotCategoryData* robotCategory = nullptr;  // null: its attacks reach nothing
    RobotConfig* robotConfiguration = nullptr;         // its tag player's
    ZELTTagPlayer* m_tagPlayer = nullptr;              // owns this robot
    Ref<MoveSetScriptZELT> myMoveSet;
    Ref<BattleGaugeSystem> battleGauge;
    Ref<ZELTHealthManager> m_HealthManager;
    Ref<NewAIController> m_objAIComponent;
    Ref<AnimationControllerObserver> observer;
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
    bool m_isInStunAnim = false;

private:
    static constexpr int maxDodgeAvailable = 6;

    void AddDataToInfoList(const AnimationInfo& temp, const StateInfo& info);
    void TakeFeel(AnimationInfo& info) const;
    void UpdateAnimationSpeed();

    // a step of both fighters: first their clips, then their blows, then the rest
    void BeginStep();
    void EndStep();
    void CheckReadyToActState();
    void StateTransition();
    void ProcessBufferState();

    // its state, and a change of it
    static bool IsItIdle(CharacterState s) { return s == CharacterState::Stance; }
    static bool IsItCinematic(CharacterState s);
    static bool IsThisGetIn(CharacterState s) { return s == CharacterState::GetIn; }
    bool IsInGetUp() const { return state == CharacterState::GetUp; }
    bool IsReadyToReactState() const;
    bool SetStateDirectly(CharacterState value, float fadeLength);
    void SetStateFight();
    bool IsChangeAllowed(CharacterState& value);
    void EnterClip(float fadeLength);
    void EnterVictory();

    // dodges and stuns
    void ReportDodges() const;
    void OneSecTickFun();  // a dodge is regained, one in four seconds
    void GoOnStunned(float fadeLength);
    void ResetStunAnim();

    Ptr<const RobotCategoryCollection> categories;
    Ref<SpecialCamera> m_objSpecialCamera;
    ClipPlayer::Motion motion;  // of this step
    unsigned changes = 0;       // of its state
    CharacterState bufferedState = CharacterState::None;
    float bufferedFor = 0;  // seconds
    float m_fCurrentIdelTime = 0, IdelThresholdTime = 2.5f;
    bool m_isInPhysicalStun = false;
    double stunnedTill = 0;
    int currentDodgeAvailable = maxDodgeAvailable;
    float DodgeRegenTime = 4, DodgeRegenCounter = 4, dodgeTick = 0;
};
