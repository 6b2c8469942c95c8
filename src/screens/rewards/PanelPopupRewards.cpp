#include "screens/rewards/PanelPopupRewards.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/widgets/Layout.h"
#include "player/items/Gacha.h"
#include "player/items/ItemLists.h"
#include "player/items/RewardItem.h"
#include "progression/events/EventData.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "screens/items/PanelMenuItemObject.h"

class PanelMenuRewardObject : public engine::UIView {
public:
    static PanelMenuRewardObject* Create(SceneObject* parent);  // makes a hidden reward with a tile for its item

    void InitReward(PanelMenuItemObject* item);
    void EnableReward(const ItemInfo& info, bool claimed);
    void DisableReward() { Object().SetActive(false); }
    void ToggleClaimed(bool toggle, bool inactive);  // inactive: greyed out without a check mark
    PanelMenuItemObject* Item() const { return _item.Get(); }

private:
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, objClaimed);

    Ref<PanelMenuItemObject> _item;
};

LAYOUT_CLASS(PanelMenuRewardObject);

PanelMenuRewardObject* PanelMenuRewardObject::Create(SceneObject* parent) {
    auto& tile = Layout::Make<PanelMenuRewardObject>(*parent);
    tile.InitReward(&Layout::Make<PanelMenuItemObject>(*tile.objItem));
    tile.DisableReward();
    return &tile;
}

void PanelMenuRewardObject::InitReward(PanelMenuItemObject* item) {
    _item = item;
    if (item) item->InitItem(true);
}

void PanelMenuRewardObject::EnableReward(const ItemInfo& info, bool claimed) {
    if (_item) _item->EnableItem(info);
    ToggleClaimed(claimed, false);
    Object().SetActive(true);
}

void PanelMenuRewardObject::ToggleClaimed(bool toggle, bool inactive) {
    objClaimed->SetActive(toggle);
    if (_item) _item->SetInactive(toggle || inactive);
}

LAYOUT_CLASS(PanelPopupRewards);

void PanelPopupRewards::Open(const std::string& title) {
    labelTitle->SetText(title);
    ShowArrows(false, false);
}

void PanelPopupRewards::ShowArrows(bool left, bool right) {
    buttonLeft->SetActive(left);
    buttonRight->SetActive(right);
}

void PanelPopupRewards::ShowPopup(const std::string& title, const Rewards& rewards, bool claimed) {
    Open(title);
    ShowOne(ItemLists::Certain(rewards), claimed ? Look::Claimed : Look::Plain);
}

void PanelPopupRewards::ShowPopup(const std::string& title, const std::string& titleRewards, const Rewards& rewards,
                                  bool claimed, const std::string& titleAltRewards, const Rewards& altRewards,
                                  bool altClaimed) {
    auto alt = ItemLists::Certain(altRewards);
    if (alt.empty()) return ShowPopup(title, rewards, claimed);
    Open(title);
    labelFightRewards->SetText(titleRewards);
    labelBeltRewards->SetText(titleAltRewards);
    ShowTwo(ItemLists::Certain(rewards), claimed ? Look::Claimed : Look::Plain, alt,
            altClaimed ? Look::Claimed : Look::Plain);
}

void PanelPopupRewards::ShowPopup(const std::string& title, eGameMode mode, const Rewards& rewards,
                                  const Rewards& beltRewards) {
    Open(title);
    auto items = ItemLists::Certain(rewards);
    if (const VersusBout& bout = VersusBout::Current();
        mode == eGameMode::PVP_EVENT && bout.event && bout.event->IsSponsored()) {
        ItemInfo points(eItemCategory::SPONSORED_EV_POINTS, -1);
        points.Value = VersusResult::PointsOfWin(bout);
        items.insert(items.begin(), points);
        ItemLists::Sort(items);
    }
    auto ofBelt = ItemLists::Certain(beltRewards);
    if (ofBelt.empty()) return ShowOne(items, Look::Plain);
    labelFightRewards->SetText(Localize("k_REWARDS_FIGHT"));
    labelBeltRewards->SetText(Localize("k_REWARDS_BELT"));
    ShowTwo(items, Look::Plain, ofBelt, Look::Title);
}

void PanelPopupRewards::ShowOne(const std::vector<ItemInfo>& items, Look look) {
    objFight->SetActive(false);
    objEpisode->SetActive(true);
    Fill(*gridEpisodeRewards, *panelEpisodes, items, look);
}

void PanelPopupRewards::ShowTwo(const std::vector<ItemInfo>& items, Look look, const std::vector<ItemInfo>& alt,
                                Look altLook) {
    objEpisode->SetActive(false);
    objFight->SetActive(true);
    Fill(*gridFightRewards, *scrollFightRewards, items, look);
    Fill(*gridBeltRewards, *scrollBeltRewards, alt, altLook);
}

void PanelPopupRewards::Fill(UIGrid& grid, UIScrollView& scroll, const std::vector<ItemInfo>& items, Look look) {
    for (const ItemInfo& item : items) {
        PanelMenuRewardObject* tile = PanelMenuRewardObject::Create(&grid.Object());
        if (!tile) return;
        tile->EnableReward(item, look == Look::Claimed);
        if (look == Look::Title) tile->Item()->SetFrame(PanelMenuItemObject::eItemFrame::TITLE);
    }
    grid.Reposition();
    bool fits = int(items.size()) <= 2 * grid.maxPerLine;
    scroll.contentPivot = fits ? engine::Pivot::Center : engine::Pivot::Top;
    scroll.ResetPosition();
}
