#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class GameCamera;
class ZELTTagPlayer;
enum class eMusicLayers : int;
enum class eRobotType : int;

class InitBaseGame : public Component {
public:
    static InitBaseGame* Instance() { return _instance.Get(); }  // null outside a fight scene

    static Event<int /*always 0*/> OnRoundBegins;  // raised once, when the scene starts
    // The fight is decided. The last argument is for how many seconds the last animation still plays.
    static Event<AnimationController*, AnimationController*, float> OnRoundEnds;

    // Raised when a round starts, but not when the first one is repeated.
    static Event<bool /*the break was over, not ended by the player*/> OnRoundStarts;
    // Raised when the time of a timed round is up (NONE), and when a knock-out ends a round of a best-of-N match.
    static Event<eRobotType /*winner*/> OnRoundOver;

    void StartGame();
    void HandlePlayerIntroFinish();
    void HandleOpponentIntroFinish();
    void CountDownFinish();

    void GoToRoundEnd();
    void RestartRound(bool force);  // `force`: the time of the round-end screen has run out

    Ref<SceneObject> m_transPlayerIntroSpawnObject, m_transOpponentIntroSpawnObject;
    Ref<SceneObject> m_transPlayerSpawnObject, m_transOpponentSpawnObject, m_transArenaShowCasePosition;
    Ref<GameCamera> m_objGameCamera;

    bool bIsPlayerIntroInitiated = false, bIsOpponentIntroInitiated = false;
    bool m_isPlayerIntroSkipped = false, m_isOpponentIntroSkipped = false;
    double m_roundFightTime = 0;  // when the round began; after its end, its length in seconds

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    static AnimationController& Player();
    static AnimationController& Opponent();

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

    void onTimerOverEvent();
    void OnSpecialOver();
    void PostponeRoundEnd();
    Routine GoToRoundEndDelayed();
    void RoundEndComplete();
    void CloseTimedRound();
    static void EndRoundBoosts();
    void OnVictory(AnimationController* winner, AnimationController* loser, float animDuration);
    void CountRound(const AnimationController& winner);
    Routine DelayedRoundEnd(Ref<AnimationController> winner, float animDuration);

    void EnableRobotAI(bool enable);
    void StandAtSpawnPoints();
    void StandReady();
    static void ShowRobot(AnimationController& fighter, bool show);
    static void PlayRoundMusic(eMusicLayers before);

    static Ref<InitBaseGame> _instance;
};
