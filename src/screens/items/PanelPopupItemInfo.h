#pragma once
#include <cstdint>
#include <vector>

#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

class BundlePack;
class CharacterDetails;
class Gacha;
class PanelMenuItemObject;

// Explains one thing: what it does and where it comes from, what a case or a bundle may hold, or who a robot is. It
// stands in front of the popup that it was opened from, which comes back afterwards.
class PanelPopupItemInfo : public PopUpBase {
public:
    static constexpr int COUNT_CONTENTS = 6;
    static constexpr float TIME_CONTENTS = 3;  // of a page of contents

    static void Open(const ItemInfo& info);
    static bool ShowInStore(const ItemInfo& info, int needed = 1);  // false while it isn't sold
    void ShowPopup(const ItemInfo& info);

    HANDLER(OnButton_Info);        // what a case holds with which chance
    HANDLER(OnButton_SeasonInfo);  // what a season pass brings
    HANDLER(OnButton_Prev);
    HANDLER(OnButton_Next);
    HANDLER(OnButton_Class);  // which class beats which
    HANDLER(OnButton_Store);  // where it is sold

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem, Optional);  // its tile
    WIDGET(SceneObject, buttonInfo, Optional);
    WIDGET(SceneObject, buttonSeasonInfo, Optional);
    WIDGET(SceneObject, objInfo, Optional);
    WIDGET(UILabel, labelInfo, Optional);
    WIDGET(SceneObject, objSource, Optional);
    WIDGET(UILabel, labelSource, Optional);
    WIDGET(SceneObject, buttonStore, Optional);
    WIDGET(UILabel, labelTimer, Optional);
    WIDGET(SceneObject, objCharacter, Optional);
    WIDGET(UILabel, labelHero, Optional);  // why it has no stars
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
    WIDGET(SceneObject, objOnly, Optional);  // the one robot of a case stands before it
    WIDGET(UITexture, textureOnly, Optional);

    void Appear() override { RefreshPopup(); }
    virtual void RefreshPopup();  // whenever it is seen again
    virtual void LoadBundle(const BundlePack& bundle, const ItemInfo& info);
    virtual void LoadContents(std::vector<ItemInfo> items);
    void LoadGacha(const Gacha& gacha);
    void LoadCharacter(const CharacterDetails& robot);
    void LoadDefault(const ItemInfo& info);
    void ShowHeld(int count, int most);  // where several find room

    ItemInfo _info;

private:
    void ShowSource(const ItemInfo& info);
    void ShowOnlyRobot(const ItemInfo* robot);  // null: there are others, or things
    void ShowPage(int page);
    Routine DelayedUpdateContents();
    Routine DelayedUpdateCustomTimer(std::int64_t timeEnd);

    Ref<PanelMenuItemObject> _item;  // its tile
    std::vector<ItemInfo> _contents;
    std::vector<Ref<PanelMenuItemObject>> _contentItems;
    int _contentPage = 0, pages = 1;
    std::int64_t _timeEnd = -1;
};
