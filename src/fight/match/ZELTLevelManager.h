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

// Leads one fight from the start of its scene to the results.
class ZELTLevelManager : public Component {
public:
    ZELTLevelManager();

    static ZELTLevelManager* Instance() { return instance_.Get(); }
    static bool Init() { return init_; }

    void AttemptStartGame();
    void LoadData();
    void CompleteStartGame();
    void RemoveLoadingAfterDelay();
    void DisableTagTeamMembers();

    void OnGameUITransition(UIManagerEvents::GameState state);
    void OnRoundBegins(int);
    void OnRoundEnds(AnimationController* winner, AnimationController* loser, float animDuration);
    void DisplayResults();
    void ResumePollingNotifications();

    Ref<SceneObject> gameEngine;  // the object "Game", parent of both teams' robots
    std::vector<eRobotSize> m_CurrentFightRobtsCategaryList;

    bool m_isGameLoaded = false;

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
    bool m_isPlayerThere = true;
    Ref<PopUpBase> networkErrorPopup;
};
