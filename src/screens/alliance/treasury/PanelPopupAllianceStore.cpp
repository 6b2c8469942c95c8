#include "screens/alliance/treasury/PanelPopupAllianceStore.h"

#include <algorithm>

#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/AllianceWallet.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UISteady.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanStoreCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "screens/items/ItemLook.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupAllianceStoreMemberObject);
LAYOUT_CLASS(PanelPopupAllianceStore);

void PanelPopupAllianceStoreMemberObject::EnableMember(const QV_User& member, Callback<> give) {
    Object().SetActive(true);
    labelName->SetText(MachineSign::Name(member));
    _give = std::move(give);
}

static int CountOwn(const QV_Item& item) {
    return PlayerData::Instance->m_PlayerInventory->Count(AllianceParcel::ItemOf(item.name));
}

void PanelPopupAllianceStore::Open() {
    auto& popup = PopupManager::Open<PanelPopupAllianceStore>();
    popup.ToggleMembers(false);
    AllianceActions::CloseWithAlliance(popup);
    popup.ShowItems();
    popup.Ask();
    QV_ClanWallet::OnClanWalletUpdatedEvent.Add(&popup, &PanelPopupAllianceStore::Ask);
}

// Makes the other members' games load the treasury again, because the store room is part of it.
static void TellOthers() {
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.SendClanWalletRefresh(); });
}

void PanelPopupAllianceStore::Ask() {
    AskService(GetClanStore{ClanCall::Own()}, {this, [this](auto& now) {
                                                   if (now) Follow(*now);
                                               }});
}

// Takes over changes that other members have made. If the chosen item is gone, the list of receivers closes, so that
// the player doesn't give away another item by mistake.
void PanelPopupAllianceStore::Follow(const std::vector<QV_Item>& now) {
    const bool isFirst = _items.empty();
    const std::string chosen = isFirst ? "" : _items[_chosen].name;
    _items = now;
    auto same = std::ranges::find(_items, chosen, &QV_Item::name);
    if (isFirst) ChooseOwn();
    else if (same != _items.end()) _chosen = std::size_t(same - _items.begin());
    else ToggleMembers(false);
    ShowItems();
    if (isFirst) scrollItems->ResetPosition();
}

void PanelPopupAllianceStore::ShowItems() {
    ShowTiles(_tiles, *gridItems, _items.size(), [&](auto& tile, std::size_t i) {
        ItemInfo item = AllianceParcel::ItemOf(_items[i].name);
        tile.EnableRequest({RewardItem(item.Item, item.Subtype1, item.Subtype2, 1)}, true, false);
        tile.ShowCount(_items[i].quantity);
        tile.OnRequestSelectEvent.RemoveAll(this);
        tile.OnRequestSelectEvent.Add(this, [this, i](auto*) { Choose(i); });
    });
    objChosen->SetActive(!_items.empty());
    if (!_items.empty()) Choose(std::min(_chosen, _items.size() - 1));
}

void PanelPopupAllianceStore::ChooseOwn() {
    auto own = std::ranges::find_if(_items, [](auto& item) { return CountOwn(item) > 0; });
    if (own != _items.end()) _chosen = std::size_t(own - _items.begin());
}

void PanelPopupAllianceStore::Choose(std::size_t index) {
    _chosen = index;
    for (std::size_t i = 0; i < _tiles.size(); ++i) _tiles[i]->SelectRequest(i == index);
    const QV_Item& item = _items[index];
    UISteady::Shows(*objChosen, item.name);
    labelItem->SetText(ItemLook::GetTitle(AllianceParcel::ItemOf(item.name)));
    labelDesc->SetText(engine::Replace(ItemLook::GetDesc(AllianceParcel::ItemOf(item.name)), "\n\n", " "));
    labelOwn->SetText(Localize("k_STORE_ROOM_COUNT", item.quantity, CountOwn(item)));
    buttonPutIn->SetActive(!_isGiving && CountOwn(item) > 0);
    buttonGive->SetActive(!_isGiving && AllianceWallet::MaySpend() && item.quantity > 0);
}

void PanelPopupAllianceStore::TellWhyNot(bool isGift) {
    AskService(GetClanMembers{QV_SignedIn::ClanId()},
               {this, [this, isGift](auto& members) {
                    if (!members || !QV_SignedIn::Clan()) return;
                    PopupManager::TellNow(Localize("k_STORE_ROOM"),
                                          Localize(!isGift                      ? "k_STORE_ROOM_FULL"
                                                   : AllianceWallet::MaySpend() ? "k_STORE_ROOM_GONE"
                                                                                : "k_STORE_ROOM_INFO"));
                    ShowItems();
                }});
}

void PanelPopupAllianceStore::OnButton_PutIn() {
    AllianceGifts::Store(_items[_chosen], {this, [this](AllianceParcels::Outcome outcome) {
                                               outcome == AllianceParcels::Refused ? TellWhyNot(false) : TellOthers();
                                               Ask();
                                           }});
    Choose(_chosen);
}

void PanelPopupAllianceStore::ToggleMembers(bool shown) {
    _isGiving = shown;
    scrollItems->Object().SetActive(!shown);
    scrollMembers->Object().SetActive(shown);
    labelInfo->SetText(Localize(shown ? "k_STORE_ROOM_WHO" : "k_STORE_ROOM_INFO"));
}

void PanelPopupAllianceStore::OnButton_Give() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (!clan) return;
    ToggleMembers(true);
    Choose(_chosen);
    ShowTiles(_members, *gridMembers, clan->members.size(), [&](auto& row, std::size_t i) {
        const QV_User& member = *clan->members[i];
        row.EnableMember(member, {this, [this, name = member.userName] { GiveTo(name); }});
    });
    scrollMembers->ResetPosition();
}

bool PanelPopupAllianceStore::EscapeKeyHandler() {
    if (!_isGiving) return PopUpBase::EscapeKeyHandler();
    ToggleMembers(false);
    Choose(_chosen);
    return false;
}

void PanelPopupAllianceStore::GiveTo(const std::string& userName) {
    if (!_isGiving) return;
    ToggleMembers(false);
    TransferClanItem gift{ClanCall::Own(), _items[_chosen].id};
    gift.target_id = userName;
    AskService(gift, {this, [this, userName](auto& now) {
                          if (now && QV_AsyncChat::IsConnected())
                              QV_AsyncChat::Instance->ChatHandler()->SendItemsRefresh(userName);
                          if (now) TellOfGift(AllianceParcels::Arrived), TellOthers();
                          // Refused: another leader may have given the last one of these items away.
                          else if (!now.IsLost()) TellWhyNot(true);
                          Ask();
                      }});
}
