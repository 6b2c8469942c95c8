#pragma once
#include <string>
#include <vector>

#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuNavigationEvents.h"

class PanelMenuNavigationObject;
enum class eGameMode : int;

// The tabs below every menu screen. It follows the screen that is shown, and counts what is new behind each tab.
// On maps, too: he keeps his place there, and one press leads him anywhere and back.
class PanelMenuNavigation : public PanelBase, public PanelMenuNavigationEvents {
public:
    static std::string GetNavigationText(NavigationState state);
    static std::string GetNavigationSprite(NavigationState state);
    static UIManager::MenuState GetNavigationState(NavigationState state);
    static NavigationState GetNavigationState(UIManager::MenuState state);
    SceneObject* GetNavigationObject(NavigationState state) const;  // null for what has no tab
    static int CountOpenCases();
    static int CountNews(NavigationState state);  // what waits behind that tab, as NewsBadge shows it

private:
    static constexpr float TIME_SHIFT = 0.175f;
    WIDGET(UISprite, spriteBkg);
    WIDGET(SceneObject, objNav);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    void Measure();
    void OnResize();
    void ShiftNavigationObjects(NavigationState newState, bool instant);
    Routine DelayedEnable();
    void OnAttemptNavigation(NavigationState newState);
    void GoUp();
    void FollowScreen();
    void OnRefreshNavigation(NavigationState state);
    void RefreshNavigationObjects();
    void WatchRewards();
    static int CountNewRobots();
    static int CountNewEvents(eGameMode mode);

    bool navInit = false;
    int depth_ = 0;  // of the page that is shown: 0 is its tab's first one
    int widthTotal = 0, widthNav = 0;
    std::vector<Ref<PanelMenuNavigationObject>> navObjects;
};
