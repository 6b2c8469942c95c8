#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"

#include "alliance/economy/AllianceGifts.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_User.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/social/FriendActions.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupAllianceDonateSelectItemObject);
LAYOUT_CLASS(PanelPopupAllianceDonateSelectGroupObject);
LAYOUT_CLASS(PanelPopupAllianceDonateSelect);

void PanelPopupAllianceDonateSelectItemObject::EnableRequest(const ItemRequest& request, bool valid, bool hasPrice) {
    _request = request, _canSelect = valid;
    if (!_item) _item = &Layout::Make<PanelMenuItemObject>(*objItem);
    if (_item) _item->EnableItem(ItemInfo(request.Item)), _item->SetInactive(!valid), _item->TellNamePointed();
    SetActive(spriteCost, hasPrice);
    SetActive(labelCost, hasPrice);
    spriteCost->SetSprite(ItemLook::GetCurrencyIcon(request.Price.Type, true));
    labelCost->SetNumber(int(request.Price.Amount));
    SelectRequest(false);
}
void PanelPopupAllianceDonateSelectItemObject::ShowCount(std::int64_t count) {
    SetActive(labelCost, count > 0);
    labelCost->SetText(FormatText("x{0}", count));
}
void PanelPopupAllianceDonateSelectItemObject::SelectRequest(bool selected) {
    spriteSelected->SetAlpha(selected ? 1 : 0);
}
void PanelPopupAllianceDonateSelectItemObject::OnButton_Select_Req() {
    if (_canSelect) OnRequestSelectEvent(this);
}

// The title of a group is for example "From level 10".
void PanelPopupAllianceDonateSelectGroupObject::EnableObject(const ItemRequestData& group) {
    std::string key = "k_" + std::string(engine::NameOf(group.DonationFilter));
    labelTitle->SetText(group.MaxValue < 0 ? Localize(key + "_FROM_ABOVE", group.MinValue)
                                           : Localize(key + "_FROM_TO", group.MinValue, group.MaxValue));
    labelTitle->SetAlpha(group.IsOpen() ? 1 : 0.6f);
}

void PanelPopupAllianceDonateSelect::Open(Ptr<QV_User> user) { Open(user, false); }
void PanelPopupAllianceDonateSelect::Open(Ptr<QV_User> user, bool asksFriends) {
    if (user && !MayGive()) return;
    auto& popup = PopupManager::Open<PanelPopupAllianceDonateSelect>();
    popup._asksFriends = asksFriends;
    popup.ShowPopup(user);
}

static std::string GiftsLeft() {
    int left = AllianceGifts::LeftToday(), most = AllianceGifts::MostADay();
    std::int64_t time = AllianceGifts::DayLeft();
    if (left < 0) return "";
    return time > 0 ? Localize("k_GIFT_LEFT_FOR", left, most, QVAsyncTimer::ToldTime(time))
                    : Localize("k_GIFT_LEFT", left, most);
}

void PanelPopupAllianceDonateSelect::ShowPopup(Ptr<QV_User> user) {
    _user = user;
    enterSaysYes = !user;  // the Enter key may confirm a request at once, because asking for an item costs nothing
    labelTitle->SetText(user ? Localize("k_GIFT_FOR", MachineSign::Name(*user)) : Localize("k_GIFT_ASK_TITLE"));
    labelLeft->SetText(user ? GiftsLeft() : Localize(_asksFriends ? "k_FRIENDS_WISH_INFO" : "k_GIFT_ASK_INFO"));
    labelSend->SetText(Localize(user ? "k_GIFT_SEND" : "k_GIFT_ASK"));
    objGain->SetActive(bool(user));
    for (const ItemRequestData& group : DonationRequestData::Get().ItemRequestData) AddGroup(group);
    labelEmpty->SetActive(_items.empty());
    SetRequest(nullptr);
    tableItems->Reposition();
    scrollItems->ResetPosition();
    AllianceActions::CloseWithAlliance(*this);
}

void PanelPopupAllianceDonateSelect::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    if (_user) RestartRoutine("ShowLeft", ShowLeft());
}

Routine PanelPopupAllianceDonateSelect::ShowLeft() {
    for (;; co_await Seconds(1)) labelLeft->SetText(GiftsLeft());
}

void PanelPopupAllianceDonateSelect::AddGroup(const ItemRequestData& data) {
    auto& group = Layout::Make<PanelPopupAllianceDonateSelectGroupObject>(*tableItems);
    group.EnableObject(data);
    for (const ItemRequest& request : data.ItemRequests) {
        auto& item = AddTile(_items, *group.gridGroup);
        item.EnableRequest(request, data.IsOpen(), bool(_user));
        item.OnRequestSelectEvent.Add(this, &PanelPopupAllianceDonateSelect::SetRequest);
    }
    group.gridGroup->Reposition();
}

// Whether the user is in an alliance. For other players, this partly comes from data that their game has uploaded,
// which may be old.
static bool HasAlliance(const QV_User& user) {
    const std::string noted = profile::Text(user.clanMiscData, "currently_joined");
    return user.HasJoinedClan() || (noted != "0" && !profile::Text(user.clanMiscData, "clan_tag").empty());
}

void PanelPopupAllianceDonateSelect::TellUse(const ItemInfo& item) {
    const bool isUseless = ItemLook::IsForAlliances(item) && !(_user ? HasAlliance(*_user) : bool(QV_SignedIn::Clan()));
    labelDesc->SetText(!isUseless ? engine::Replace(ItemLook::GetDesc(item), "\n\n", " ")
                       : _user    ? Localize("k_GIFT_NO_USE", MachineSign::Name(*_user))
                                  : Localize("k_GIFT_NO_USE_YOU"));
    labelDesc->SetColor(Theme::GetColor(isUseless ? "red" : "white"));
}

void PanelPopupAllianceDonateSelect::SetRequest(PanelPopupAllianceDonateSelectItemObject* item) {
    if (_chosen) _chosen->SelectRequest(false);
    objChosen->SetActive(item != nullptr);
    if (!item) return;
    _chosen = item;
    enterShowsPrice = true;
    item->SelectRequest(true);
    const ItemRequest& request = item->Request();
    const int units = _user ? AllianceGifts::UnitsAtOnce() : 1;
    labelItem->SetText((units > 1 ? FormatText("{0} x ", units) : "") + ItemLook::GetTitle(ItemInfo(request.Item)));
    TellUse(ItemInfo(request.Item));
    std::int64_t loyalty = _user ? AllianceGifts::LoyaltyFor(*_user, request) : 0;
    objLoyalty->SetActive(loyalty > 0);
    labelLoyalty->SetText(FormatText("+{0}", loyalty));
    labelXP->SetText(FormatText("+{0}", request.DonorReward.XPEarned));
}

void PanelPopupAllianceDonateSelect::Give() {
    if (!MayGive()) return ClosePopup(true);
    const Currency& price = _chosen->Request().Price;
    PlayerData::Instance->m_wallet->Ensure(price.Type, int(price.Amount),
                                           {this, [this](bool isThere) {
                                                if (!isThere) return;
                                                AllianceGifts::Give(_user, _chosen->Request(), &TellOfGift);
                                                ClosePopup(true);
                                            }});
}

void PanelPopupAllianceDonateSelect::OnButton_Donate() {
    if (!_chosen) return;
    if (_user) return Give();
    if (_asksFriends) FriendActions::Wish(_chosen->Request());
    else AllianceActions::AskFor(_chosen->Request());
    ClosePopup(true);
}
