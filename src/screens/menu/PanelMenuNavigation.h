#pragma once
#include <string>
#include <vector>

#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuNavigationEvents.h"

class PanelMenuNavigationObject;
enum class eGameMode : int;

// The bar with the main tabs at the bottom of the menu's screens, with badges for what is new.
class PanelMenuNavigation : public PanelBase, public PanelMenuNavigationEvents {
public:
    static UIManager::MenuState GetNavigationState(NavigationState state);
    static NavigationState GetNavigationState(UIManager::MenuState state);
    SceneObject* GetNavigationObject(NavigationState state) const;  // null if there is no such tab
    static int CountOpenCases();
    static int CountNews(NavigationState state);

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
    int depth_ = 0;  // 0 on the first page of a tab, more on the pages inside it
    int widthTotal = 0, widthNav = 0;
    std::vector<Ref<PanelMenuNavigationObject>> navObjects;
};
