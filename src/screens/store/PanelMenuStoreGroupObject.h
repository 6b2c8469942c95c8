#pragma once
#include <vector>

#include "economy/store/StoreData.h"
#include "engine/widgets/Widgets.h"

class PanelMenuStoreItem;

// Products that belong together: their title, and their tiles from left to right. Small tiles stand two by two.
class PanelMenuStoreGroupObject : public engine::UIView {
public:
    void EnableGroup(const StoreSectionGroup& group, const std::vector<Ptr<StoreDataItem>>& items, float offset);
    void DisableGroup() { Object().SetActive(false); }
    float Width() const { return _width; }
    const std::vector<Ref<PanelMenuStoreItem>>& Tiles() const { return tiles; }
    float CenterOf(const PanelMenuStoreItem& tile) const;  // from the left end of all groups

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItems);
    VALUE(float, space, 14);  // between tiles
    VALUE(float, after, 54);  // the group

private:
    std::vector<Ref<PanelMenuStoreItem>> tiles;
    float _width = 0;
};
