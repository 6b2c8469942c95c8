#include "hub/AsyncUserInventory.h"

#include "alliance/AllianceManager.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityManager.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_Item.h"
#include "online/service/QV_AsyncInventory.h"
#include "player/items/InboxMessage.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelNotificationEvents.h"

static RewardItem GiftIn(const QV_Item& item) { return RewardItem::FromItemName(item.name, int(item.quantity)); }

AsyncUserInventory::AsyncUserInventory() {
    QV_AsyncInventory::MayTake = [] { return !AllianceManager::IsMultipleConnectionDetected; };
    // Players with a newer version of the game may send items that this version doesn't know. Those stay with the
    // service.
    QV_AsyncInventory::Knows = [](const QV_Item& item) { return GiftIn(item).m_ItemCategory != eItemCategory::NONE; };
    QV_AsyncInventory::OnItemTakenEvent.Add(this, [](const QV_Item& item) { OnTaken(item); });
    PlayerSaveData::OnAdoptedEvent.Add(this, [] { QV_AsyncInventory::Instance->LoadUserInventory(); });
    ClanActivityManager::OnClanActivitiesReceived.Add(this, [](const QV_ClanActivities::News& news) {
        if (!news.received.empty()) QV_AsyncInventory::Instance->LoadUserInventory();
    });
}

// The giver's name for display. The signature of a bot has its account name and its display name.
static std::string NameOfGiver(const std::string& signature) {
    const std::vector<std::string> names = Split(signature, '\t');
    return MachineSign::InText(names.front(), names.back());
}

void AsyncUserInventory::OnTaken(const QV_Item& item) {
    RewardItem gift = GiftIn(item);
    if (gift.m_ItemCategory == eItemCategory::NONE || gift.m_quantity < 1)
        return Log::Warn("Online", "{} was sent, which this version does not know", item.name);
    const std::string* sender = item.attributes.Find("User");
    std::vector<std::string> names = sender ? Split(*sender, '\n') : std::vector<std::string>();
    const bool isOwn = names.size() == 1 && QV_SignedIn::IsMatched(names[0], QV_SignedIn::userName);
    for (std::string& name : names) name = NameOfGiver(name);
    std::string title = engine::Replace(Localize("k_INBOX_GIFT_TITLE"), "{x}",
                                        names.empty() ? Localize("k_INBOX_GIFT_TITLE_GENERIC_NAME") : names[0]);
    // The gift may be from several players. The title then has their number, and the message their names.
    std::string message =
        names.empty() ? Localize("k_INBOX_GIFT_MESSAGE") : Localize("k_INBOX_GIFTS_MESSAGE", Join(names, ", "));
    std::string giver = names.size() == 1 ? names[0] : "";
    if (isOwn) {
        title = Localize("k_INBOX_OWN_GIFT_TITLE"), giver.clear();
        message = Localize("k_INBOX_OWN_GIFT_MESSAGE");
    } else if (names.size() > 1) {
        title = Localize("k_INBOX_GIFTS_TITLE", int(names.size()));
    }
    InboxMessage::Push(title, message, {gift}, 0, "");
    PanelNotificationEvents::AddGift(title, giver, gift);
    PlayerSaveData::Instance->SetDirty(PlayerSaveData::ALLIANCE);
}
