#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "ui/PopupManager.h"
#include "ui/events/UIManagerEvents.h"

class AnimationController;
enum class eRobotSize : int;

// Carries one robot fight from its scene's start to the results: loads the fight's data, builds both teams, brings in
// the arena, and hands the result to the mode that started the fight. One lives as long as the fight scene.
class ZELTLevelManager : public Component {
public:
    ZELTLevelManager();

    static ZELTLevelManager* Instance() { return instance_.Get(); }
    static bool Init() { return init_; }  // the arena is in: the start is complete

    // --- the start. The fight HUD calls it once it is loaded.
    void AttemptStartGame();
    void LoadData();
    void CompleteStartGame();
    void RemoveLoadingAfterDelay();
    void DisableTagTeamMembers();

    // --- begin, round end, results
    void OnGameUITransition(UIManagerEvents::GameState state);
    void OnRoundBegins(int);
    void OnRoundEnds(AnimationController* winner, AnimationController* loser, float animDuration);
    void DisplayResults();
    void ResumePollingNotifications();

    Ref<SceneObject> gameEngine;  // "Game", which holds both teams' robots
    std::vector<eRobotSize> m_CurrentFightRobtsCategaryList;

    bool m_isGameLoaded = false;  // the arena is in and the loading screen gone

    void Created() override;
    void Start() override;
    void Paused(bool paused) override { FollowPlayer(!paused); }
    void Focused(bool focused) override { FollowPlayer(focused); }
    void Quitting() override;
    void Destroyed() override;

private:
    void LoadFightAudio();
    void LoadRobotAudio();
    static std::string HitSounds(eRobotSize size);
    void MakeTeams();
    void StartTagging();
    Routine TryLoadArena();
    void GiveUpOnArena();
    void FollowPlayer(bool isThere);
    Routine PauseForWhoIsAway();

    Routine DelayedRoundBegins();
    Routine DelayedRoundEndForNetworkCheck(Ref<AnimationController> winner, float animDuration);
    static bool NeedsNetworkAtEnd();
    void ShowOfflinePopup();
    void OnPopupNetworkError(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    Routine DelayedRoundEnds(float time);
    void ShowResultText();

    UIManagerEvents::GameState m_screen = UIManagerEvents::GameState::NULL_;
    static Ref<ZELTLevelManager> instance_;
    static bool init_;
    Ref<AnimationController> m_winner;
    bool m_isPlayerThere = true;  // he sees the fight, and steers it
    Ref<PopUpBase> networkErrorPopup;
};
