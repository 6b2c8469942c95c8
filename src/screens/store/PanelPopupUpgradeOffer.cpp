#include "screens/store/PanelPopupUpgradeOffer.h"

#include <numeric>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/offers/OfferWarehouse.h"
#include "progression/MapPosition.h"
#include "progression/RepairKits.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/StoreOffers.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"

LAYOUT_CLASS(PanelPopupTitleOfferItemObject);
LAYOUT_CLASS(PanelPopupUpgradeOffer);

void PanelPopupTitleOfferItemObject::InitItem(int tier, const ItemInfo& info) {
    using Frame = PanelMenuItemObject::eItemFrame;
    item->EnableItem(info);
    item->SetFrame(tier >= 3 ? Frame::MDM : tier == 2 ? Frame::SMALL : Frame::DEFAULT);
    item->ToggleInput(false);
    SetActive(spriteGlow, tier >= 2);
    if (spriteGlow) spriteGlow->SetAlpha(tier >= 3 ? 1 : 0.4f);
    objHidden->SetActive(true);
    objItem->SetAlpha(0);
}

void PanelPopupTitleOfferItemObject::ToggleItem(bool answers) {
    objHidden->SetActive(false);
    objItem->SetAlpha(1);
    item->ToggleInput(answers);
}

static bool StrikesPrices() { return !GameSwitches::Now().m_DisableSlashedPricing; }

// The offers for the current game mode. They have no repair kits in versus events and some live events, which forbid
// them.
static UpgradeOfferData OffersHere() {
    UpgradeOfferData offers = *OfferWarehouse::Instance().m_Upgrade_OfferData;
    if (!RepairKits::AreAllowed(MapPosition::Mode())) offers.LeaveOutKits();
    return offers;
}

bool PanelPopupUpgradeOffer::AttemptOffer() {
    UpgradeOfferData::Robots beaten;
    for (const SquadInfo& robot : MapPosition::Current().fighters)
        if (auto own = PlayerData::Instance->GetOwnedCharacterDetails(robot.ID, robot.Rarity)) beaten.push_back(own);
    UpgradeOfferItem offer = OffersHere().GetUpgradeOffer(1, beaten);
    return offer.Valid() && Open(offer);
}
bool PanelPopupUpgradeOffer::Open(const UpgradeOfferItem& offer) {
    if (!PopupManager::Instance) return false;
    PopupManager::Open<PanelPopupUpgradeOffer>([](const std::string&, PopupButtonClick button, PopUpBase* shown) {
        if (button != PopupButtonClick::CloseButtonClick) shown->ClosePopup(true);
    }).ShowPopup(offer);
    return true;
}

void PanelPopupUpgradeOffer::ShowPopup(UpgradeOfferItem offer) {
    _offer = std::move(offer);
    for (std::size_t i = 0; i < _offer.RewardsItemList.size(); ++i) {
        auto* tile = AddTile(itemObjects, "03_UI_Assets/Prefabs/Popup/PanelPopupTitleOfferObject", *gridItems);
        tile->InitItem(i < _offer.RewardTiers.size() ? _offer.RewardTiers[i] : 0, ItemInfo(_offer.RewardsItemList[i]));
    }
    gridItems->Reposition();
    gridItems->transform().SetLocalPosition({0, -120, 0});
    gridItems->transform().SetLocalScale(glm::vec3(1.5f));
    const auto& fighters = MapPosition::Current().fighters;
    textureRobot->SetPicture(
        SquadLook::Portrait(fighters.empty() ? PlayerData::Instance->m_bestCharacter : fighters.front()));
    labelInfo->SetText(Localize("k_POP_TITLE_OFFER_DESC_INIT"));
    labelCostInit->SetNumber(_offer.CostBase);
    spriteCostArrow->SetAlpha(0), labelCostDiscount->SetAlpha(0);
    SetActive(spriteCostSlash, false);
    labelCost->SetNumber(_offer.CostTotal);
    widgetCost->SetAlpha(0);
    objBadge->SetAlpha(0);
    objButtons->SetActive(false);
    buttonClose->SetActive(false);
    restrictBackbutton = true;
    Filled();
}

void PanelPopupUpgradeOffer::Appear() {
    if (_offer.isSeen) return ShowOffer();
    RestartRoutine("DelayedLoadItems", DelayedLoadItems());
}

Routine PanelPopupUpgradeOffer::DelayedLoadItems() {
    _offer.isSeen = true;  // another popup or the store may interrupt the animation, which then isn't repeated
    co_await RealSeconds(1);
    for (auto& tile : itemObjects) {
        tile->ToggleItem(false);
        UISounds::Play("Upgrade_Level");
        vfxReveal->PlayParticle(tile->transform().Position());
        co_await RealSeconds(0.5f);
    }
    co_await RealSeconds(0.5f);
    MakeRoom();
    co_await RevealPrice();
    co_await RealSeconds(0.5f);
    ShowOffer();
}

Routine PanelPopupUpgradeOffer::RevealPrice() {
    engine::TweenAlpha::Begin(&widgetCost->Object(), 0.25f, 1);
    vfxReveal->PlayParticle(labelCostInit->transform().Position());
    co_await RealSeconds(0.5f);
    engine::TweenAlpha::Begin(&labelCostInit->Object(), 0.5f, 0.5f);
    labelCostDiscount->SetNumber(_offer.CostBase);
    engine::TweenAlpha::Begin(&spriteCostArrow->Object(), 0.25f, 1);
    engine::TweenAlpha::Begin(&labelCostDiscount->Object(), 0.25f, 1);
    co_await RealSeconds(0.5f);
    vfxReveal->PlayParticle(labelCostDiscount->transform().Position());
    if (_offer.CostTotal < _offer.CostBase) {
        const CountingSound sound;
        SetActive(spriteCostSlash, StrikesPrices());
        float shown = float(_offer.CostBase), step = float(_offer.CostTotal) - shown;
        for (; int(shown) > _offer.CostTotal; shown += step * Time::UnscaledDelta()) {
            labelCostDiscount->SetNumber(int(shown));
            co_await NextFrame();
        }
    }
    labelCostDiscount->SetNumber(_offer.CostTotal);
}

void PanelPopupUpgradeOffer::MakeRoom() {
    engine::TweenPosition::Begin(&gridItems->Object(), 0.25f, {0, 0, 0});
    engine::TweenScale::Begin(&gridItems->Object(), 0.25f, 1);
}

void PanelPopupUpgradeOffer::ShowOffer() {
    MakeRoom();
    for (auto& tile : itemObjects) tile->ToggleItem(true);
    widgetCost->SetAlpha(1);
    spriteCostArrow->SetAlpha(1), labelCostDiscount->SetAlpha(1), labelCostInit->SetAlpha(0.5f);
    labelCostDiscount->SetNumber(_offer.CostTotal);
    SetActive(spriteCostSlash, _offer.CostTotal < _offer.CostBase && StrikesPrices());
    int worth = std::accumulate(_offer.RewardTiers.begin(), _offer.RewardTiers.end(), 0);
    int deal = worth >= hugeDeal ? 3 : worth >= bigDeal ? 2 : 1;
    labelBadge->SetText(Localize("k_POP_TITLE_OFFER_DEAL_" + std::to_string(deal)));
    objBadge->transform().SetLocalScale(glm::vec3(1.6f));
    engine::TweenScale::Begin(&objBadge->Object(), 0.2f, 0.7f + 0.1f * float(deal));
    engine::TweenAlpha::Begin(&objBadge->Object(), 0.2f, 1);
    labelInfo->SetText(_offer.RewardsItemList.size() == 1
                           ? ItemLook::GetTitle(ItemInfo(_offer.RewardsItemList[0]))
                           : Localize("k_POP_TITLE_OFFER_DESC_" + std::to_string(Random::Show.Range(1, 4))));
    spriteNPC->SetSprite("HostSmirk");
    UISounds::Play("Badge_Unlock");
    bool canPay = PlayerData::Instance->m_wallet->Gold() >= _offer.CostTotal;
    SetActive(buttonCost, canPay), buttonStore->SetActive(!canPay);
    // A press that was meant to skip the animation must not buy anything.
    buttonCost->SetEnabled(false);
    CallLater("Cost", 1, [this] { buttonCost->SetEnabled(true); });
    objButtons->SetActive(true);
    buttonClose->SetActive(true);
    restrictBackbutton = false;
    MainButton::Rest(1);
}

void PanelPopupUpgradeOffer::OnButton_Skip() {
    if (!restrictBackbutton) return;
    StopRoutine("DelayedLoadItems");
    ShowOffer();
}

// Closes the offer because the player has too little gold. The statistics count this as the middle button.
void PanelPopupUpgradeOffer::CloseUnpaid() {
    MenuEvents::OnPopupAnswered(*this, PopupButtonClick::CenterButtonClick);
    ClosePopup(true);
}
void PanelPopupUpgradeOffer::OnButton_Store() {
    StoreOffers::KeepForLater(_offer, isForTitle);
    CloseUnpaid();
    UIManager::Instance->ShowStoreCategory(eItemCategory::CURRENCY, 0);
}

void PanelPopupUpgradeOffer::OnButton_Purchase() {
    if (_offer.isPurchased) return;
    Ref<PanelPopupUpgradeOffer> self = this;
    auto give = [self, offer = _offer](bool paid) {
        if (!paid) {  // the currency bar has said where the player can get gold
            if (self) self->CloseUnpaid();
            return;
        }
        if (self) self->_offer.isPurchased = true;
        // Keeps the currency bar from counting up before the items reach it.
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
        RewardAnalyser::ProcessRewardList(offer.RewardsItemList);
        if (PlayerSaveData* save = PlayerSaveData::Instance) save->Save();
        PopupManager::Open<PanelPopupItemReward>().ShowPopup(Localize("k_POP_TITLE_OFFER_REWARDS"), "",
                                                             offer.RewardsItemList);
        if (self) self->OnButton_Right();
    };
    PlayerData::Instance->m_wallet->AttemptDebit(eCurrency::Gold, _offer.CostTotal, sink, give);
}
