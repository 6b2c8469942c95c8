#pragma once
#include <functional>

#include "engine/widgets/Widgets.h"
#include "screens/items/ItemLook.h"

class Gacha;
class RewardItem;

// The square tile that shows any one thing that can be given: as an icon, as a robot's portrait, or as a loot case. A
// tile is reused freely. Once grey, it shows the next thing grey too.
class PanelMenuItemObject : public engine::UIView, public ItemLook {
public:
    MEMBER_ENUM(eItemState, MAIN, CHARACTER, LOOT)
    MEMBER_ENUM(eItemFrame, DEFAULT, TITLE, MDM, SMALL)

    // A tile for each that is certain, to look at. A grid that is shown again uses its tiles again.
    static void ShowRewards(UIGrid& grid, const std::vector<RewardItem>& rewards);
    static void ShowSmallRewards(UIGrid& grid, const std::vector<RewardItem>& rewards);  // small, the six best
    static void ShowSmallItems(UIGrid& grid, const std::vector<ItemInfo>& items);        // as they are

    static void GrayOut(UIGrid& grid, bool isGray);  // all tiles of those

    void InitItem(bool disable);  // once, after it was made
    void EnableItem(const ItemInfo& info);
    void InitItemInfo(const ItemInfo& info);  // shows it without appearing
    void DisableItem();
    void PopIn(int place);                         // as one of a page that has turned, after those before it
    void ShowPicture(const std::string& picture);  // in place of its own, after EnableItem; empty: that stays
    void SetInactive(bool inactive);
    void SetFrame(eItemFrame frame);  // after EnableItem
    void ToggleInput(bool toggle);
    void TellName();         // where no popup fits, pointing at it or a press names the thing in a bubble
    void TellNamePointed();  // only pointing does: presses go through to the card beneath
    void SetLootItemScale(float scale);
    eItemCategory Item() const { return _info.Item; }
    const ItemInfo& Info() const { return _info; }
    // What a case's badges mean. Its popup says so: on a tile they are too small to be pressed by themselves.
    static std::string GetBadgeText(const Gacha& loot);

    HANDLER(OnButton_Select);                         // explains it
    std::function<bool(const ItemInfo&)> onSelect{};  // comes first; true when that was all
    static inline Event<const ItemInfo&> OnExplain;   // PanelPopupItemInfo does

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
    WIDGET(UISprite, spriteLootOverlay, Optional);  // the mark on a case
    WIDGET(SceneObject, objInfo);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelTitle, Optional);  // what it is called, where there is room
    WIDGET(UISprite, spriteInfo);

    static void ShowItems(UIGrid& grid, const std::vector<ItemInfo>& items, const char* resource);
    bool IsSmall() const;  // one of many together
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
    float countWidth = 0;  // as the layout has it
    Color iconColor = Color::White, frameColor = Color::White;
    LootPicture lootPicture;
};
