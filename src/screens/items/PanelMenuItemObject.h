#pragma once
#include <functional>

#include "engine/widgets/Widgets.h"
#include "screens/items/ItemLook.h"

class Gacha;
class RewardItem;

// The square tile for any item: an icon, a robot's portrait, or a loot case.
class PanelMenuItemObject : public engine::UIView, public ItemLook {
public:
    MEMBER_ENUM(eItemFrame, DEFAULT, TITLE, MDM, SMALL)

    // Shows one tile for each reward that is certain; equal rewards share one.
    static void ShowRewards(UIGrid& grid, const std::vector<RewardItem>& rewards);
    static void ShowSmallRewards(UIGrid& grid, const std::vector<RewardItem>& rewards);  // at most six tiles
    static void ShowSmallItems(UIGrid& grid, const std::vector<ItemInfo>& items);

    static void GrayOut(UIGrid& grid, bool isGray);

    void InitItem(bool disable);  // disable: hides the tile until it gets an item
    void EnableItem(const ItemInfo& info);
    void InitItemInfo(const ItemInfo& info);  // changes the item without activating the tile
    void DisableItem();
    void PopIn(int place);  // the tile leaps into view; with a higher `place` it does so later
    // Shows another picture in place of the item's own. Call it after EnableItem, which shows the item's own picture.
    // An empty name changes nothing.
    void ShowPicture(const std::string& picture);
    void SetInactive(bool inactive);
    void SetFrame(eItemFrame frame);  // call it after EnableItem, which sets the usual frame
    void ToggleInput(bool toggle);
    // Shows the item's name and description in a bubble when the tile is pressed or pointed at, on screens where no
    // popup fits.
    void TellName();
    // Shows the item's name and description when the player points at the tile. A press goes through the tile, to the
    // card on which it lies.
    void TellNamePointed();
    void SetLootItemScale(float scale);
    eItemCategory Item() const { return _info.Item; }
    const ItemInfo& Info() const { return _info; }
    // The text that explains a loot case's badges.
    static std::string GetBadgeText(const Gacha& loot);

    HANDLER(OnButton_Select);
    // Called first when the tile is pressed; returns true if nothing else should happen.
    std::function<bool(const ItemInfo&)> onSelect{};
    static inline Event<const ItemInfo&> OnExplain;

private:
    void Bound() override;
    Routine DelayedPopIn(float wait);
    void ShowName();
    WIDGET(UISprite, spriteFrame);
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(UISprite, spriteCount);
    WIDGET(SceneObject, objIcon);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UISprite, spriteBadge);
    WIDGET(UISprite, spriteRerollBadge, Optional);
    WIDGET(SceneObject, objCharacter);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(SceneObject, objLoot);
    WIDGET(UISprite, spriteLoot);
    WIDGET(UISprite, spriteLootOverlay, Optional);
    WIDGET(SceneObject, objInfo);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelTitle, Optional);
    WIDGET(UISprite, spriteInfo);

    static void ShowItems(UIGrid& grid, const std::vector<ItemInfo>& items, const char* resource);
    bool IsSmall() const;
    void SetItem();
    void ShowCount();
    void ShowIcon(bool withInfo);
    void ShowCharacter();
    void ShowLoot(bool withInfo);
    void ShowBadge();
    void Tint();

    ItemInfo _info;
    eItemState _state = eItemState::MAIN;
    bool _inactive = false;
    float countWidth = 0;
    Color iconColor = Color::White, frameColor = Color::White;
    LootPicture lootPicture;
};
