#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class GameCamera;
class ZELTTagPlayer;
enum class eMusicLayers : int;
enum class eRobotType : int;

// The bootstrap that every arena scene carries: binds the robots to the arena, plays the intros and the count-down,
// and runs the rounds. The level manager builds the robots before and takes the result afterwards.
class InitBaseGame : public Component {
public:
    static InitBaseGame* Instance() { return _instance.Get(); }  // null while no fight scene lives

    static Event<int /*always 0*/> OnRoundBegins;  // once, when the scene starts
    // The fight is decided: winner, loser, seconds that the deciding animation still plays.
    static Event<AnimationController*, AnimationController*, float> OnRoundEnds;

    // A round begins: the player has asked for it, or the break before it was over. One has ended: won by that side, or
    // by nobody, since the bell rang.
    static Event<bool /*the break was over*/> OnRoundStarts;
    static Event<eRobotType /*NONE: nobody*/> OnRoundOver;

    // --- the start
    void StartGame();
    void HandlePlayerIntroFinish();
    void HandleOpponentIntroFinish();
    void CountDownFinish();

    void GoToRoundEnd();
    void RestartRound(bool force);  // force: the round-end screen's time ran out
    GameCamera* GameCam() const { return m_objGameCamera.Get(); }

    // Where robots stand in their intros and at a round's start, and the camera before the fade-in.
    Ref<SceneObject> m_transPlayerIntroSpawnObject, m_transOpponentIntroSpawnObject;
    Ref<SceneObject> m_transPlayerSpawnObject, m_transOpponentSpawnObject, m_transArenaShowCasePosition;
    Ref<GameCamera> m_objGameCamera;

    bool bIsPlayerIntroInitiated = false, bIsOpponentIntroInitiated = false;  // it plays and its end is awaited
    bool m_isPlayerIntroSkipped = false, m_isOpponentIntroSkipped = false;
    double m_roundFightTime = 0;  // when the round began; at its end its length

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    static AnimationController& Player();  // who is on the floor
    static AnimationController& Opponent();

    // the start, in this order
    bool SetUpScene();
    void BindRobot(ZELTTagPlayer& robot, SceneObject& spawnPoint);
    void SetUpGame();
    void LoadRobotSounds();
    void PlayPlayerIntro();
    Routine SwitchRootMotionAnew();
    void PlayOpponentIntro();
    void BeginGame();
    void StartCountDown();
    Routine CountOnScreens();
    void StartGuidedFight();
    void StartFreeFight();

    // the rounds
    void onTimerOverEvent();
    void OnSpecialOver();
    void PostponeRoundEnd();
    Routine GoToRoundEndDelayed();
    void RoundEndComplete();
    void CloseTimedRound();
    static void EndRoundBoosts();  // those bought for one round
    void OnVictory(AnimationController* winner, AnimationController* loser, float animDuration);
    void CountRound(const AnimationController& winner);
    Routine DelayedRoundEnd(Ref<AnimationController> winner, float animDuration);

    void EnableRobotAI(bool enable);
    void StandAtSpawnPoints();
    void StandReady();  // there, seen, and in their stance
    static void ShowRobot(AnimationController& fighter, bool show);
    static void PlayRoundMusic(eMusicLayers before);

    static Ref<InitBaseGame> _instance;
};
