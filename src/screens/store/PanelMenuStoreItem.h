#pragma once
#include <functional>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"
#include "player/store/StoreDataItem.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/store/PanelMenuStorePrice.h"

class PanelMenuStoreItem : public engine::UIView {
public:
    static bool IsTall(const StoreDataItem& item);
    static const char* LayoutOf(const StoreDataItem& item);

    void EnableItem(const Ptr<StoreDataItem>& item, int indexDisplay);
    void UpdateItem(const StoreCustomer& customer);  // updates what changes with time
    // The product with this id if it is on this tile, alone or as a choice in a container. Otherwise null.
    Ptr<StoreDataItem> Sold(const std::string& productId) const;

    // Returns `common` if there is no such picture.
    static std::string Picture(const std::string& name, const char* common);
    static std::string PictureOf(const StoreDataItem& item, const char* common);

    HANDLER(OnButton_Info);
    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Bonus);
    // If set, a press on the button calls this and doesn't sell the product.
    std::function<void()> onPurchase{};

private:
    WIDGET(UIWidget, widgetInfo);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelLimit);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(UIWidget, lockedWidget);
    WIDGET(SceneObject, objButton);
    WIDGET(UISprite, spriteButton);
    WIDGET(PanelMenuStorePrice, price);
    WIDGET(PanelMenuStoreQuantity, objQuantityDiscount, Optional);
    WIDGET(SceneObject, objUnavailable);
    WIDGET(UILabel, labelLimitResetTime);
    WIDGET(SceneObject, objBonus, Optional);
    WIDGET(UISprite, objVARDO, Optional);  // shown if the home page advertises the product
    WIDGET(PanelMenuItemObject, itemObject, Optional);
    WIDGET(UISprite, spriteIconStore, Optional);
    WIDGET(UISprite, spriteIcon, Optional);
    WIDGET(UISprite, spriteGacha, Optional);
    WIDGET(UISprite, spriteGachaOverlay, Optional);
    WIDGET(UISprite, spriteItemBadge, Optional);  // marks a loot case that allows a second draw, or needs keys
    WIDGET(UITexture, textureRobot, Optional);
    WIDGET(UISprite, spriteRarity, Optional);
    WIDGET(UILabel, labelRobot, Optional);
    WIDGET(UIGrid, gridStars, Optional);
    WIDGETS(UISprite, spriteStars, Optional);
    WIDGET(UILabel, labelContents, Optional);
    WIDGET(UIGrid, gridContents, Optional);
    WIDGET(UILabel, labelPageNo, Optional);

    VALUE(int, maxContents, 6);  // items on one page

    static constexpr float TIME_CONTENTS = 3.5f;
    void LoadIcon();
    void LoadGacha();
    void LoadBundle();
    std::vector<ItemInfo> Contents() const;
    std::string Explanation() const;
    void ShowRobot(const ItemInfo& info);
    std::size_t PageCount() const;
    void ShowPage(std::size_t page);
    void LoadChoices(const std::vector<ItemInfo>& choices);
    void ShowChoice();
    void ShowBanner(std::size_t choice);
    bool IsForAFilm() const;
    void ShowFilm();
    Routine DelayedUpdateContents(int indexDisplay);

    Ptr<StoreDataItem> _item;
    std::size_t _page = 0;
    bool _isForAFilm = false;        // the player could pay with a sponsor's film when the tile was filled
    int _pictures = 0;               // version of the theme when the tile was filled
    int _quantity = 0;               // how many items the product gave when the tile was filled
    std::vector<ItemInfo> contents;  // what a loot case can contain
    std::vector<Ref<PanelMenuItemObject>> choiceObjects;
};
