#include <ranges>
#include <set>

#include "analytics/PlayerState.h"
#include "analytics/RewardTexts.h"
#include "config/inbox/Reward.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/scene/Loop.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerTeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/pricing/PricingItem.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "progression/GoalEvents.h"
#include "screens/frame/UIManager.h"
#include "screens/home/UIFeed.h"
#include "ui/PopUpBase.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/settings/GameSettingsData.h"

namespace QVA {
namespace {

std::string shownTab;  // open tab of the inventory; empty while the inventory is closed

void OnSettings(std::string_view page) {
    if (page != "SETTINGS") return SendText("Settings", std::string(page));
    const GameSettingsData& settings = *GameSettingsData::Instance;
    auto sound = [](AudioSwitches::Kind kind) { return AudioSwitches::IsMuted(kind) ? "Off" : "On"; };
    int level = settings.GraphicsLevel;
    Send("Settings", {{0, page},
                      {1, "MUSIC"},
                      {2, sound(AudioSwitches::Kind::Music)},
                      {3, "SFX"},
                      {4, sound(AudioSwitches::Kind::Effects)},
                      {5, "Battery_Saver"},
                      {6, settings.IsBatterySaverOn ? "On" : "Off"},
                      {7, "Graphics"},
                      {8, level == 0   ? "Low"
                          : level == 3 ? "Med"
                                       : "High"},
                      {9, "Resolution"},
                      {10, settings.ResoultionFactor * 100}});
}

// Reported when the player opens the inventory or another tab, but not each time that the list is filled again.
void OnLootSectionTab(std::string_view page) {
    std::string tab(page.substr(0, page.find('|')));
    if (tab == shownTab) return;
    shownTab = tab;
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    if (tab == "GACHA") tab += fmt::format(";{}", items.GetAllGachaClaimStateQuantity(eGachaTabType::MAIN));
    if (tab == "GACHA_SHARDS") tab += fmt::format(";{}", items.GetAllGachaClaimStateQuantity(eGachaTabType::SHARDS));
    SendText("Inventory", tab);
}

// Reports up to ten offers on the home screen, each once in a run of the game.
void OnVARDOOffers() {
    constexpr std::size_t MaxOffers = 10;
    static std::set<std::string> told;
    [[maybe_unused]] static const bool once = (engine::OnReset([] { told.clear(); }), true);
    std::string text;
    auto offers = StoreDataManager::Instance->GetAllStoreDataItemVARDO();
    for (const auto& offer : offers | std::views::take(MaxOffers)) {
        if (!told.insert(offer->m_ItemID).second) continue;
        const PricingItem* sheet = offer->m_StoreItemRef.Get();
        const int quantity = sheet ? sheet->quantity : 0;
        text += ";" + Bars(offer->m_ItemID, offer->GetState().secondsLeft,
                           quantity ? offer->m_QtyBonus * 100 / quantity : 0, sheet ? sheet->discountAmount : "");
    }
    if (!text.empty()) SendText("VARDO_Offers", text);
}

void OnSocialInbox(bool isInvites) {
    bool isUnread = std::ranges::any_of(InboxMessage::All(), [&](const InboxMessage& message) {
        return message.m_isInvite == isInvites && !message.m_RefRewardMsg->IsRewardVisited();
    });
    SendText("Social", fmt::format("{};{};Inbox", isInvites ? "INVITES" : "MESSAGES", isUnread ? "UNREAD" : "READ"));
}

void OnInbox(const InboxMessage& message, bool isAll) {
    for (const RewardItem& item : message.m_RewardItem) {
        Places places{{0, message.m_RefRewardMsg->rewardId},
                      {1, item.m_ItemCategory},
                      {2, isAll ? "Claim_All" : "Claim"},
                      {6, GetXPLevel()}};
        auto currency = eCurrency(item.m_subType1);
        if (item.IsMoney() && currency <= eCurrency::Cash) {
            Send("Inbox", places, Source(currency, item.m_quantity));
            continue;
        }
        std::string text = GetItemNameQty(item);
        if (item.IsRobot()) {
            auto owned =
                PlayerData::Instance->GetOwnedCharacter(eCharacterNames(item.m_subType1), eRarity(item.m_subType2));
            places.Set(8, owned && owned->Quantity() > item.m_quantity ? "Owned" : "UnOwned");
            text = Bars(text, item.m_quantity);
        }
        Send("Inbox", places.Set(3, text));
    }
}

Places Message(const InboxMessage& message) {
    return Places({{0, message.m_RefRewardMsg->rewardId},
                   {3, GetXPLevel()},
                   {4, YesNo(!message.m_URL.empty())},
                   {5, YesNo(!message.m_RefRewardMsg->rwdUrl.empty())}},
                  Places::Record);
}

void OnInboxNav(const InboxMessage& message, bool isFollowed) {
    if (message.navigate == UIFeedNavigation::NONE) return;
    Places places = Message(message);
    places.Set(1, isFollowed ? "GoTo" : "Delete");
    if (isFollowed) places.Set(2, message.navigate);
    Send("Inbox_Nav", places);
}

void OnDailyReward(const std::string& calendar, int day, const RewardItem& item) {
    Places places{{0, calendar}, {1, GetItemNameQty(item)}, {2, item.m_ItemCategory}, {3, day},
                  {4, "Claim"},  {6, GetXPLevel()}};
    auto currency = eCurrency(item.m_subType1);
    if (!item.IsMoney() || currency > eCurrency::Cash) return Send("Daily_Reward", places);
    Send("Daily_Reward", places, Source(currency, item.m_quantity));
}

void OnCurrencyOverflow(eCurrency currency, int amount, bool takesIt) {
    Send("Currency_Overflow",
         Places(
             {{0, YesNo(takesIt)}, {3, PlayerData::Instance->m_wallet->GetCurrencyLimit(currency)}, {6, GetXPLevel()}},
             Places::Record),
         Source(currency, amount));
}

const Topic home([] {
    When(PanelMenuHomeEvents::OnFeedOpened, [](const Ptr<UIFeed>& feed) {
        if (feed->category == UIFeedCategory::FEATURE) return;  // this banner shows a robot, which has its own report
        if (feed->newFeed) return SendText("News_Feed", fmt::format("Banner;{}", feed->newFeed->feedId));
        SendText("News_Feed", "Banner;0" + (feed->tag.empty() ? "" : ";" + feed->tag));
    });
    When(PanelMenuHomeEvents::OnFeedSeen,
         [](int id, int times) { SendText("News_Feed_Counter", fmt::format("{};{}", id, times)); });
    When(PanelMenuHomeEvents::OnFreeLootPressed, [] { SendText("Home_Menu", "FreeLoot"); });
    When(PanelMenuHomeEvents::OnRobotPressed, [](const CharacterDetails& robot) {
        if (TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1))
            SendText("Home_Menu", "Robot_info;" + GetCharacterInfo(&robot));
    });
    When(PanelMenuPlayerEvents::OnStoreOfferEvent, [](bool isOffered) {
        if (isOffered) OnVARDOOffers();
    });
    // Reports how many seconds the offer is still available.
    When(PanelMenuHomeEvents::OnOfferPressed, [](const StoreDataItem& offer) {
        SendText("VARDO_Portal", fmt::format("{};{}", offer.m_ItemID, offer.GetState().secondsLeft));
    });
    When(PlayerTeamSystem::OnTeamSelectedEvent, [] { Send("Choose_Faction", {{0, GetShowTypeString()}}); });
    When(PlayerTeamSystem::OnTeamDisolveEvent, [] { Send("Conclude_Faction", {{0, GetShowTypeString()}}); });
    When(MenuEvents::OnPopupOpened, [](const PopUpBase& popup) {
        if (popup.Object().name == "PanelPopupMoreGames") SendText("More_Games", "");
    });
    When(PanelMenuNavigationEvents::OnScreenShownEvent, [] {
        if (UIManager::StateMenu() != UIManager::MenuState::LOOT) shownTab.clear();
    });
    // The inbox has two lists of messages. Only the list that the player looks at is reported.
    When(MenuEvents::OnPageShown, [](std::string_view screen, std::string_view page) {
        if (screen == "SETTINGS") OnSettings(page);
        if (screen == "LOOT") OnLootSectionTab(page);
        if (screen == "SOCIAL" && (page == "INBOX" || page == "INVITES")) OnSocialInbox(page == "INVITES");
    });
    When(PanelMenuSocialEvents::OnMessageShown, [](const InboxMessage& message) {
        if (message.navigate != UIFeedNavigation::NONE) Send("Inbox_Open", Message(message));
    });
    When(PanelMenuSocialEvents::OnMessageClaimed, OnInbox);
    When(PanelMenuSocialEvents::OnMessageLeft, OnInboxNav);
    When(GoalEvents::OnDayRewarded, OnDailyReward);
    When(EconomyEvents::OnOverflowAnswered, OnCurrencyOverflow);
});

}  // namespace
}  // namespace QVA
