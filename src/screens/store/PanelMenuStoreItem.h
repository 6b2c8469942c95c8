#pragma once
#include <functional>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"
#include "player/store/StoreDataItem.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/store/PanelMenuStorePrice.h"

// A product on its shelf. Its layout says how much room it has: a small one shows the thing itself, a tall one also
// what may be in it, and the robots of a case come forward one after the other.
class PanelMenuStoreItem : public engine::UIView {
public:
    static bool IsTall(const StoreDataItem& item);
    static const char* LayoutOf(const StoreDataItem& item);

    void EnableItem(const Ptr<StoreDataItem>& item, int indexDisplay);
    void UpdateItem(const StoreCustomer& customer);               // what changes as time passes
    Ptr<StoreDataItem> Sold(const std::string& productId) const;  // here, or in this container; else none

    // `common` when it has none of its own, and while that is still on its way from the makers.
    static std::string Picture(const std::string& name, const char* common);
    static std::string PictureOf(const StoreDataItem& item, const char* common);

    HANDLER(OnButton_Info);
    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Bonus);             // what comes on top
    std::function<void()> onPurchase{};  // in place of the popup

private:
    WIDGET(UIWidget, widgetInfo);  // all but the button
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelLimit);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(UIWidget, lockedWidget);  // pales behind the lock
    WIDGET(SceneObject, objButton);
    WIDGET(UISprite, spriteButton);
    WIDGET(PanelMenuStorePrice, price);
    WIDGET(PanelMenuStoreQuantity, objQuantityDiscount, Optional);
    WIDGET(SceneObject, objUnavailable);
    WIDGET(UILabel, labelLimitResetTime);
    WIDGET(SceneObject, objBonus, Optional);
    WIDGET(UISprite, objVARDO, Optional);  // it is advertised on the home screen
    WIDGET(PanelMenuItemObject, itemObject, Optional);
    WIDGET(UISprite, spriteIconStore, Optional);  // of what has a picture of its own there
    WIDGET(UISprite, spriteIcon, Optional);       // of a bundle
    WIDGET(UISprite, spriteGacha, Optional);
    WIDGET(UISprite, spriteGachaOverlay, Optional);
    WIDGET(UISprite, spriteItemBadge, Optional);  // it can be tried again, or needs keys
    WIDGET(UITexture, textureRobot, Optional);
    WIDGET(UISprite, spriteRarity, Optional);  // the light behind it
    WIDGET(UILabel, labelRobot, Optional);
    WIDGET(UIGrid, gridStars, Optional);
    WIDGETS(UISprite, spriteStars, Optional);
    WIDGET(UILabel, labelContents, Optional);
    WIDGET(UIGrid, gridContents, Optional);
    WIDGET(UILabel, labelPageNo, Optional);

    VALUE(int, maxContents, 6);  // on one page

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
    std::size_t _page = 0;           // of its contents
    bool _isForAFilm = false;        // when it was filled
    int _pictures = 0;               // the theme's version when it was filled: one may have come since
    int _quantity = 0;               // likewise: a bonus may have begun or ended
    std::vector<ItemInfo> contents;  // that a case may hold: the best robots first
    std::vector<Ref<PanelMenuItemObject>> choiceObjects;
};
