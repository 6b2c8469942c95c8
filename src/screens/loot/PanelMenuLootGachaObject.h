#pragma once
#include <cstdint>
#include <vector>

#include "core/GachaTypes.h"
#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"
#include "screens/store/PanelMenuStorePrice.h"

class Gacha;
class PanelMenuItemObject;
class TimedGacha;

// The tile of one kind of loot case: its picture, how many the player owns or which shards are missing, pages with its
// possible content, and a countdown.
class PanelMenuLootGachaObject : public engine::UIView {
public:
    static constexpr std::size_t MAX_CONTENTS = 6;  // items on one page

    void InitGacha();
    void EnableGacha(const Ptr<Gacha>& gacha);
    void DisableGacha() { Object().SetActive(false); }
    void UpdateContents();
    GachaType Type() const { return _type; }
    int Quantity() const { return _quantity; }

    HANDLER(OnButton_Info);
    HANDLER(OnButton_Claim);
    HANDLER(OnButton_GachaStore);
    HANDLER(OnButton_Timer);    // explains that free cases only come after some fights of the story
    HANDLER(OnButton_SpeedUp);  // shows a sponsor's film that shortens the wait for a free case
    HANDLER(OnButton_Badge);
    HANDLER(OnButton_RerollBadge);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteLight);
    WIDGET(UISprite, spriteCase);
    WIDGET(UISprite, spriteCaseMark);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, buttonSpeedUp);
    WIDGET(UILabel, labelSpeedUpTime);
    WIDGET(SceneObject, objQuantity);
    WIDGET(UILabel, labelQuantity);
    WIDGET(SceneObject, objShards);
    WIDGET(UISprite, spriteShard);
    WIDGET(UILabel, labelShards);
    WIDGET(UIProgressBar, barShards);
    WIDGET(UISprite, buttonClaim);
    WIDGET(SceneObject, objUnavailable);
    WIDGET(SceneObject, objNone);
    WIDGET(SceneObject, buttonStore);
    WIDGET(PanelMenuStorePrice, price);
    WIDGET(SceneObject, objBadgeKey);
    WIDGET(SceneObject, objBadgeReroll);
    WIDGET(UILabel, labelContents);
    WIDGET(UILabel, labelPage);
    WIDGET(UIGrid, gridContents);
    VALUE(Color, ColorBelowValue, 1, 0.77f, 0.2f, 1);
    VALUE(Color, ColorNormalValue, 1, 1, 1, 1);

    void CountHeld();
    void ShowShards();
    void ShowClaim(bool ready);
    void RefreshButton();
    Ptr<TimedGacha> Timed() const;
    std::int64_t SecondsOfFilm() const;
    void Shorten(TimedGacha& timed, int seconds);
    void LoadContents();
    void ShowPage(bool popIn);
    std::int64_t SecondsLeft() const;
    Routine DelayedUpdateTime();

    Ptr<Gacha> _gacha;
    GachaType _type = GachaType::MAX;
    int _quantity = 0, shards = 0;
    int contentIndex = -1, contentIndexMax = 0;
    std::vector<ItemInfo> contents;
    std::vector<Ref<PanelMenuItemObject>> itemObjects;
};
