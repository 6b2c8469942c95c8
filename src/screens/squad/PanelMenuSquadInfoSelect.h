#pragma once
#include "engine/base/Ptr.h"
#include "screens/items/FilterTypes.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"
#include "ui/UIGridWrap.h"

class CharacterDetails;
class COwnedCharacter;
class PanelMenuFilterObject;
class PanelMenuSquadInfoSelectObject;

// The list of all robots: first those that the player owns, then the others.
class PanelMenuSquadInfoSelect : public PanelBase {
public:
    void LoadSelectObjects(bool reset);           // reset: scrolls to the top
    void HighlightSelectObjects(bool highlight);  // shows the player's robots in front of a tutorial's dark layer
    PanelMenuSquadInfoSelectObject* GetSelectObject() const;  // the first tile with one of the player's robots, or null
    PanelMenuFilterObject* robotFilterObj() const { return filterObj.Get(); }
    HANDLER(OnButton_Upgrade);

private:
    WIDGET(UIScrollView, scrollView);
    WIDGET(UIScrollBarWrap, objScrollbar);
    WIDGET(UIGridWrap, gridSquadOwned);
    WIDGET(SceneObject, objUnowned);
    WIDGET(UILabel, labelUnowned);
    WIDGET(UIGridWrap, gridSquadUnowned);
    WIDGET(SceneObject, objFilterPanel);
    WIDGET(SceneObject, objBeside);
    WIDGET(RobotPlate, plate);
    WIDGET(SceneObject, buttonUpgrade);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    static constexpr int Rows = 5;  // rows that can be visible at the same time
    static constexpr float OFFSET_UNOWNED = 64, OFFSET_UNOWNED_SCROLL = 640;
    using Tiles = std::vector<Ref<PanelMenuSquadInfoSelectObject>>;

    void Measure();
    void OnResize();
    void AddTiles(Tiles& tiles, UIGridWrap& grid, int count);
    void WrapSelectObjects(int index, int row);
    void WrapSelectUnownedObjects(int index, int row);
    void ShowOwned(int tile, int robot);
    void ShowUnowned(int tile, int robot);
    void Choose();
    const CharacterDetails* Beside() const;
    void ShowFirst();
    void PlaceUnowned();
    void Scroll(bool reset);
    void KeepWholeRows();  // only as many tiles as fill whole rows
    void OnSquadFilterToggle(bool toggle, int gridMax, float time);

    int selectGridMax = 1, selectMaxOwned = 999, selectMaxUnowned = 999;
    std::vector<Ptr<COwnedCharacter>> selectOwnedCharacters;
    std::vector<Ptr<CharacterDetails>> selectUnownedCharacters;
    Tiles selectOwnedObjects, selectUnownedObjects;
    Ref<PanelMenuFilterObject> filterObj;
    bool scrolled = false;
    FilterSorts filterSort;
    FilterChoices filterTypes;
};
