#pragma once
#include <cstdint>
#include <vector>

#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

class BundlePack;
class CharacterDetails;
class Gacha;
class PanelMenuItemObject;

// Explains one item: what it does and where it comes from, what a loot case or bundle contains, or a robot's strengths.
class PanelPopupItemInfo : public PopUpBase {
public:
    static constexpr int COUNT_CONTENTS = 6;
    static constexpr float TIME_CONTENTS = 3;

    static void Open(const ItemInfo& info);
    // Opens the store at the product that sells the item; returns false if there is none.
    static bool ShowInStore(const ItemInfo& info, int needed = 1);
    void ShowPopup(const ItemInfo& info);

    HANDLER(OnButton_Info);  // shows the chances of a loot case
    HANDLER(OnButton_SeasonInfo);
    HANDLER(OnButton_Prev);
    HANDLER(OnButton_Next);
    HANDLER(OnButton_Class);
    HANDLER(OnButton_Store);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem, Optional);
    WIDGET(SceneObject, buttonInfo, Optional);
    WIDGET(SceneObject, buttonSeasonInfo, Optional);
    WIDGET(SceneObject, objInfo, Optional);
    WIDGET(UILabel, labelInfo, Optional);
    WIDGET(SceneObject, objSource, Optional);
    WIDGET(UILabel, labelSource, Optional);
    WIDGET(SceneObject, buttonStore, Optional);
    WIDGET(UILabel, labelTimer, Optional);
    WIDGET(SceneObject, objCharacter, Optional);
    WIDGET(UILabel, labelHero, Optional);  // says that the robot is a hero, a rarity without stars
    WIDGET(UILabel, labelClass, Optional);
    WIDGET(UISprite, spriteClass, Optional);
    WIDGET(UISprite, spriteBeats, Optional);
    WIDGET(UISprite, spriteBeatenBy, Optional);
    WIDGET(UILabel, labelHealth, Optional);
    WIDGET(UILabel, labelPower, Optional);
    WIDGET(SceneObject, objContents, Optional);
    WIDGET(UILabel, labelContentsGacha, Optional);
    WIDGET(UIGrid, gridContents, Optional);
    WIDGET(UIWidget, widgetContentPrev, Optional);
    WIDGET(UIWidget, widgetContentNext, Optional);
    WIDGET(UILabel, labelPageNo, Optional);
    WIDGET(SceneObject, objOnly, Optional);
    WIDGET(UITexture, textureOnly, Optional);

    void Appear() override { RefreshPopup(); }
    virtual void RefreshPopup();
    virtual void LoadBundle(const BundlePack& bundle, const ItemInfo& info);
    virtual void LoadContents(std::vector<ItemInfo> items);
    void LoadGacha(const Gacha& gacha);
    void LoadCharacter(const CharacterDetails& robot);
    void LoadDefault(const ItemInfo& info);
    void ShowHeld(int count, int most);  // says how many the player has and may still get, if more than one is possible

    ItemInfo _info;

private:
    void ShowSource(const ItemInfo& info);
    // `robot`: null unless the case or bundle contains one robot and nothing else.
    void ShowOnlyRobot(const ItemInfo* robot);
    void ShowPage(int page);
    Routine DelayedUpdateContents();
    Routine DelayedUpdateCustomTimer(std::int64_t timeEnd);

    Ref<PanelMenuItemObject> _item;
    std::vector<ItemInfo> _contents;
    std::vector<Ref<PanelMenuItemObject>> _contentItems;
    int _contentPage = 0, pages = 1;
    std::int64_t _timeEnd = -1;
};
