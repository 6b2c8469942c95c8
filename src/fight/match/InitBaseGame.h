#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class GameCamera;
class ZELTTagPlayer;
enum class eMusicLayers : int;
enum class eRobotType : int;

// Starts and runs the rounds of a fight. Each arena scene has one. It places the robots in the arena, plays the intros
// and the count-down, and ends the rounds. `ZELTLevelManager` builds the robots before, and handles the result
// afterwards.
class InitBaseGame : public Component {
public:
    static InitBaseGame* Instance() { return _instance.Get(); }  // null outside a fight scene

    static Event<int /*always 0*/> OnRoundBegins;  // raised once, when the scene starts
    // The fight is decided. Arguments: winner, loser, and for how many seconds the last animation still plays.
    static Event<AnimationController*, AnimationController*, float> OnRoundEnds;

    // Raised when a round starts, but not when the first one is repeated.
    static Event<bool /*the break was over, not ended by the player*/> OnRoundStarts;
    // Raised when the time of a timed round is up (NONE), and when a knock-out ends a round of a best-of-N match.
    static Event<eRobotType /*winner*/> OnRoundOver;

    // --- the start
    void StartGame();
    void HandlePlayerIntroFinish();
    void HandleOpponentIntroFinish();
    void CountDownFinish();

    void GoToRoundEnd();
    void RestartRound(bool force);  // `force`: the time of the round-end screen has run out

    // Places of the robots in the intros and at the start of a round, and of the camera before the fade-in.
    Ref<SceneObject> m_transPlayerIntroSpawnObject, m_transOpponentIntroSpawnObject;
    Ref<SceneObject> m_transPlayerSpawnObject, m_transOpponentSpawnObject, m_transArenaShowCasePosition;
    Ref<GameCamera> m_objGameCamera;

    bool bIsPlayerIntroInitiated = false, bIsOpponentIntroInitiated = false;  // the intro is playing
    bool m_isPlayerIntroSkipped = false, m_isOpponentIntroSkipped = false;
    double m_roundFightTime = 0;  // when the round began; after its end, its length in seconds

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    static AnimationController& Player();  // the player's robot that is fighting
    static AnimationController& Opponent();

    // --- the start, in the order of the calls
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

    // --- the rounds
    void onTimerOverEvent();
    void OnSpecialOver();
    void PostponeRoundEnd();
    Routine GoToRoundEndDelayed();
    void RoundEndComplete();
    void CloseTimedRound();
    static void EndRoundBoosts();  // boosts that were bought for one round
    void OnVictory(AnimationController* winner, AnimationController* loser, float animDuration);
    void CountRound(const AnimationController& winner);
    Routine DelayedRoundEnd(Ref<AnimationController> winner, float animDuration);

    void EnableRobotAI(bool enable);
    void StandAtSpawnPoints();
    void StandReady();  // puts both robots in their places, visible and in their stance
    static void ShowRobot(AnimationController& fighter, bool show);
    static void PlayRoundMusic(eMusicLayers before);

    static Ref<InitBaseGame> _instance;
};
