#include "screens/store/PanelMenuStoreGroupObject.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "screens/store/PanelMenuStoreItem.h"

LAYOUT_CLASS(PanelMenuStoreGroupObject);

void PanelMenuStoreGroupObject::EnableGroup(const StoreSectionGroup& group,
                                            const std::vector<Ptr<StoreDataItem>>& items, float offset) {
    for (auto& tile : tiles) Destroy(&tile->Object());
    tiles.clear();
    float x = 0;
    bool below = false;  // a small tile waits for the one under it
    for (const Ptr<StoreDataItem>& item : items) {
        auto* tile = Layout::Create<PanelMenuStoreItem>(PanelMenuStoreItem::LayoutOf(*item), objItems.Get());
        if (!tile) continue;
        auto* root = tile->Get<UIWidget>();
        bool tall = PanelMenuStoreItem::IsTall(*item);
        if (below && tall) x += tiles.back()->Get<UIWidget>()->Width() + space, below = false;
        float y = below ? -(root->Height() + space) : 0;
        root->SetPlace({x + root->Width() / 2, y - root->Height() / 2});
        if (tall || below) x += root->Width() + space;
        below = !tall && !below;
        tile->EnableItem(item, int(tiles.size()));
        tiles.push_back(tile);
    }
    if (below) x += tiles.back()->Get<UIWidget>()->Width() + space;
    _width = x + after;
    labelTitle->SetText(Localize(group.m_StoreGroupID));
    transform().SetLocalPosition({offset, transform().LocalPosition().y, 0});
    Object().SetActive(true);
}

float PanelMenuStoreGroupObject::CenterOf(const PanelMenuStoreItem& tile) const {
    return transform().LocalPosition().x + tile.transform().LocalPosition().x;
}
