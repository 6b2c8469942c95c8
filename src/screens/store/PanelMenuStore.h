#pragma once
#include <string>
#include <vector>

#include "player/store/StoreData.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuStoreEvents.h"

class PanelMenuStoreGroupObject;
class PanelMenuStoreNavObject;

// The store, with a tab for each section.
class PanelMenuStore : public PanelBase, public PanelMenuStoreEvents {
public:
    int State() const { return _state; }
    // The number of gifts to collect, for a badge. Without gifts, -1 for offers that the player hasn't seen, else 0.
    static int GetNavBadge(eStoreDisplay display);

private:
    WIDGET(UIScrollView, scrollNav);
    WIDGET(UIGrid, gridNav);
    WIDGET(UIScrollView, scrollGroups);
    WIDGET(UIWidget, widgetGoods);  // moves up where there are no tabs
    WIDGET(SceneObject, objGroups);
    WIDGET(RobotPlate, plate);
    WIDGET(UILabel, labelWanted);
    HANDLER(OnButton_Wanted);
    WIDGET(SceneObject, labelPromise);  // shown if nothing is sold for real money
    WIDGET(SceneObject, objRestricted);
    WIDGET(UILabel, labelRestricted);
    WIDGET(UISprite, spriteNPCRestricted);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    using Shelf = std::vector<std::vector<Ptr<StoreDataItem>>>;  // products by group

    void ShowWanted();
    Ptr<StoreDataItem> FirstWithRobots() const;
    void InitNav();
    void LoadNav();
    void ShowBadges();
    void SeeSection();
    void ChangeState(int newState);
    float PlaceGroups(const std::vector<StoreSectionGroup>& groups);
    void LoadGroups(bool fromStart);
    void ShowNeededParts();
    void LoadRestricted(const StoreSection& section);
    Shelf ForSale(const std::vector<StoreSectionGroup>& groups) const;
    bool HasTabsOfNow() const;
    Routine UpdateStoreItems();
    void Seek(const std::string& productId, bool popup, bool isAsked, int packs = 1);
    void GoToTarget();
    bool ShowProduct(const std::string& productId);  // false if there is no tile for the product
    void OnStoreSubNavigation(int newState, eStoreDisplay newDisplay);
    void OnStoreRefresh();
    void OnStoreBack();

    int _state = -1, _statePrev = -1;
    eStoreDisplay _display = eStoreDisplay::ALL, _displayPrev = eStoreDisplay::NONE;
    std::string target;  // id of the product to which the player is led
    std::string wanted;  // id of the product that contains the robot beside the page
    bool targetPopup = false, isTargetAsked = false;
    int targetPacks = 1;
    Shelf shown;
    std::vector<Ref<PanelMenuStoreNavObject>> navObjects;
    std::vector<Ref<PanelMenuStoreGroupObject>> groupObjects;
};
