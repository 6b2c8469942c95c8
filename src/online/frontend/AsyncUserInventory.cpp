#include "online/frontend/AsyncUserInventory.h"

#include "app/GameManager.h"
#include "config/Localization.h"
#include "economy/InboxMessage.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/widgets/UILabel.h"
#include "online/clan/ClanActivityManager.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_UserInventory.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_SignedIn.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelNotificationEvents.h"

using Service = QV_AsyncInventory;
constexpr const char *Taken = "CONSUME", *GiftTag = "Gift";

AsyncUserInventory::AsyncUserInventory() {
    auto playsWithout = [](int, Service::Text, Service::Tag) {
        if (GameManager::Instance) GameManager::Instance->OnInitializationCompleted(false);
    };
    Service::OnGlobalInventroyFailureEvent.Add(this, playsWithout);
    Service::OnUserInventroyFailureEvent.Add(this, playsWithout);
    Service::OnUserInventoryDebitedEvent.Add(this, [this](Ptr<QV_UserInventory>, Ptr<QV_Item> item, Service::Tag tag) {
        if (item && tag.starts_with(Taken)) OnTaken(*item, tag);
    });
    Service::OnUserInventoryUpdated.Add(this, &AsyncUserInventory::OnUserInventoryUpdated);
    QV_AsyncChat::OnChatCustomDataRefreshEvent.Add(this, [](const std::string& receiver, const std::string& tag) {
        if (tag == "IN_R" && QV_SignedIn::Player()->IsMatched(receiver))
            Service::Instance->LoadUserInventory("");  // somebody has sent him something
    });
    ClanActivityManager::OnClanActivitiesReceived.Add(this, [](const QV_ClanActivities::News& news) {
        if (!news.received.empty()) Service::Instance->LoadUserInventory("");
    });
}

// What others sent or the service granted is taken out one item at a time: each debit brings the next update.
void AsyncUserInventory::OnUserInventoryUpdated(Ptr<QV_UserInventory> inventory, const std::string&) {
    if (!GameManager::Instance) return;
    for (auto& item : inventory->items)
        if (item->quantity > 0) {
            Service::Instance->DebitUserInventory(item, fmt::format("{}{}`{}", Taken, item->id, item->quantity));
            break;
        }
    GameManager::Instance->OnInitializationCompleted(false);
}

// The service has given it away: it waits in the inbox from now on.
void AsyncUserInventory::OnTaken(const QV_Item& item, const std::string& tag) {
    std::vector<std::string> about = Split(std::string_view(tag).substr(std::string_view(Taken).size()), '`');
    if (about.size() != 2 || about[0] != item.id) return;
    RewardItem gift = RewardItem::FromItemName(item.name, ParseInt(about[1]));
    if (gift.m_ItemCategory == eItemCategory::NONE || gift.m_quantity < 1)
        return Log::Warn("Online", "{} was sent, which this version does not know", item.name);
    const std::string* sender = item.attributes.Find("User");
    std::string title = engine::Replace(Localize("k_INBOX_GIFT_TITLE"), "{x}",
                                        sender ? UILabel::Plain(*sender) : Localize("k_INBOX_GIFT_TITLE_GENERIC_NAME"));
    InboxMessage::Push(title, Localize("k_INBOX_GIFT_MESSAGE"), {gift}, 0, "");
    if (PanelNotificationEvents::GetNotificationsWithTag(GiftTag).empty())  // of many at once the inbox tells
        PanelNotificationEvents::AddMessage(GiftTag, title, 3, 0);
    PlayerSaveData::Instance->SetDirty(PlayerSaveData::ALLIANCE);
}
