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

// All robots there are: the player's own, then the ones that he does not own yet. Two grids with few tiles each, which
// are filled anew as they are scrolled.
class PanelMenuSquadInfoSelect : public PanelBase {
public:
    void LoadSelectObjects(bool reset);                       // reset: begins at the top again
    void HighlightSelectObjects(bool highlight);              // the player's own, above the tutorial's darkness
    PanelMenuSquadInfoSelectObject* GetSelectObject() const;  // the first of them; null when there is none
    PanelMenuFilterObject* robotFilterObj() const { return filterObj.Get(); }
    HANDLER(OnButton_Upgrade);  // who stands beside the list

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

    static constexpr int Rows = 5;  // seen at once while the list is between two of them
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
    const CharacterDetails* Beside() const;  // the first of the list who isn't beaten
    void ShowFirst();
    void PlaceUnowned();
    void Scroll(bool reset);
    void KeepWholeRows();  // of the tiles only those stay in use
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
