#pragma once
#include <string>
#include <vector>

#include "player/store/StoreData.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuStoreEvents.h"

class PanelMenuStoreGroupObject;
class PanelMenuStoreNavObject;

// The store: a tab for each section, and its goods in a row of groups. It shows what is for sale, and follows it as
// time passes; what a press on a product leads to is the StoreCounter's.
class PanelMenuStore : public PanelBase, public PanelMenuStoreEvents {
public:
    int State() const { return _state; }  // the section
    // Gifts that wait, and goods whose time runs out and that the player hasn't seen yet, in sections of that kind.
    static int GetNavBadge(eStoreDisplay display);

private:
    WIDGET(UIScrollView, scrollNav);
    WIDGET(UIGrid, gridNav);
    WIDGET(UIScrollView, scrollGroups);
    WIDGET(UIWidget, widgetGoods);  // around it
    WIDGET(SceneObject, objGroups);
    WIDGET(RobotPlate, plate);
    WIDGET(UILabel, labelWanted);  // where he who stands there is to be had
    HANDLER(OnButton_Wanted);
    WIDGET(SceneObject, labelPromise);  // where nothing is sold for money
    WIDGET(SceneObject, objRestricted);
    WIDGET(UILabel, labelRestricted);
    WIDGET(UISprite, spriteNPCRestricted);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    using Shelf = std::vector<std::vector<Ptr<StoreDataItem>>>;  // what is shown, by group

    void ShowWanted();
    Ptr<StoreDataItem> FirstWithRobots() const;
    void InitNav();
    void LoadNav();
    void ShowBadges();
    void SeeSection();
    void ChangeState(int newState);
    float PlaceGroups(const std::vector<StoreSectionGroup>& groups);
    void LoadGroups(bool fromStart);
    void LoadRestricted(const StoreSection& section);
    Shelf ForSale(const std::vector<StoreSectionGroup>& groups) const;
    bool HasTabsOfNow() const;
    Routine UpdateStoreItems();
    void Seek(const std::string& productId, bool popup, bool isAsked, int packs = 1);
    void GoToTarget();
    bool ShowProduct(const std::string& productId);  // false: it is on no tile
    void OnStoreSubNavigation(int newState, eStoreDisplay newDisplay);
    void OnStoreRefresh();
    void OnStoreBack();

    int _state = -1, _statePrev = -1;
    eStoreDisplay _display = eStoreDisplay::ALL, _displayPrev = eStoreDisplay::NONE;
    std::string target;  // the product that the player was sent to
    std::string wanted;  // the one that holds the robot on the stage
    bool targetPopup = false, isTargetAsked = false;
    int targetPacks = 1;
    Shelf shown;
    std::vector<Ref<PanelMenuStoreNavObject>> navObjects;
    std::vector<Ref<PanelMenuStoreGroupObject>> groupObjects;
};
