#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class GameCamera;
class ZELTTagPlayer;
enum class eCommentryTriggerConditions : int;
enum class eMusicLayers : int;
enum class eRobotType : int;

// The bootstrap that every arena scene carries: binds the robots to the arena, plays the intros and the count-down,
// and runs the rounds. The level manager builds the robots before and takes the result afterwards.
class InitBaseGame : public Component {
public:
    static InitBaseGame* Instance() { return _instance.Get(); }         // null while no fight scene lives
    static bool IsLoaded() { return _instance && b_LoadingCompleted; }  // fight logic does nothing before

    static Event<int /*always 0*/> OnRoundBegins;  // once, when the scene starts
    // The fight is decided: winner, loser, seconds that the deciding animation still plays.
    static Event<AnimationController*, AnimationController*, float> OnRoundEnds;

    // --- the start
    void StartGame();
    void HandlePlayerIntroFinish();
    void HandleOpponentIntroFinish();
    void CountDownFinish();

    // --- rounds
    void GoToRoundEnd();
    void PostponeRoundEnd();        // the bell waits until a fallen robot's team mate is in
    void RestartRound(bool force);  // force: the round-end screen's time ran out
    // In a best-of-N match a robot has begun its victory clip of that length.
    void ChickWinLoseOnRoundEnds(AnimationController* winner, AnimationController* loser, float animDuration);

    // --- commentary
    void PlayMatchStartCommentry(eCommentryTriggerConditions condition);
    void PlayAbilityVO(const std::string& key, float delay);
    void EndRoundBoosts();  // those bought for one round

    GameCamera* GameCam() const { return m_objGameCamera.Get(); }

    // Where robots stand in their intros and at a round's start, and the camera before the fade-in.
    Ref<SceneObject> m_transPlayerIntroSpawnObject, m_transOpponentIntroSpawnObject;
    Ref<SceneObject> m_transPlayerSpawnObject, m_transOpponentSpawnObject, m_transArenaShowCasePosition;
    Ref<GameCamera> m_objGameCamera;

    bool bIsPlayerIntroInitiated = false, bIsOpponentIntroInitiated = false;  // it plays and its end is awaited
    bool bIsStartGame = false;                                                // the first count-down has ended
    bool m_isPlayerIntroSkipped = false, m_isOpponentIntroSkipped = false;
    bool IsRoundBasedBoostEquipped = false, isHealEquipped = false;  // bought on the round-end screen
    double m_roundFightTime = 0;                                     // when the round began; at its end its length
    bool bIsTimerOverDuringSpecial = false;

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
    void StartGuidedFight();
    void StartFreeFight();

    // the rounds
    void onTimerOverEvent();
    Routine GoToRoundEndDelayed();
    void RoundEndComplete();
    void CloseTimedRound();
    Routine DelayedRoundEnd(Ref<AnimationController> winner, Ref<AnimationController> loser, float animDuration);

    void EnableRobotAI(bool enable);
    void StandAtSpawnPoints();
    void StandReady();  // there, seen, and in their stance
    static void ShowRobot(AnimationController& fighter, bool show);
    static void PlayRoundMusic(eMusicLayers before);

    static Ref<InitBaseGame> _instance;
    static bool b_LoadingCompleted;
};
