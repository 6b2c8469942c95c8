#include "alliance/economy/AllianceGifts.h"

#include <algorithm>

#include "alliance/economy/AllianceWallet.h"
#include "alliance/economy/DonationRequestData.h"
#include "config/ClanRulesData.h"
#include "config/PluginsManager.h"
#include "core/ItemCategory.h"
#include "engine/base/Log.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"

static PlayerWallet& Purse() { return *PlayerData::Instance->m_wallet; }
static AllianceParcels& Post() { return AllianceWallet::Instance->parcels; }

std::int64_t AllianceGifts::Total(eCurrency currency, int amount, int gold) {
    return amount + (gold < 1 ? 0 : Purse().BoughtWith(gold, currency));
}
std::int64_t AllianceGifts::Loyalty(eCurrency currency, int amount, int gold) {
    const DonationRequestData& rules = DonationRequestData::Get();
    std::int64_t before = Post().Given(currency), after = before + Total(currency, amount, gold);
    return rules.LoyaltyOf(currency, after) - rules.LoyaltyOf(currency, before);
}
std::int64_t AllianceGifts::MissingForMore(eCurrency currency, int amount, int gold) {
    std::int64_t step = Total(currency, 0, 1);
    return step - (Post().Given(currency) + Total(currency, amount, gold)) % step;
}

std::int64_t AllianceGifts::Room(eCurrency currency) {
    return std::max<std::int64_t>(0, AllianceWallet::Room(currency) - Post().OnWay(QV_SignedIn::ClanId(), currency));
}

bool AllianceGifts::Donate(eCurrency currency, int amount, int gold, AllianceParcels::Done done) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    AllianceParcel parcel{.money = {currency, double(Total(currency, amount, gold))}};
    if (gold > 0) parcel.paid.emplace_back(eCurrency::Gold, gold);
    if (amount > 0) parcel.paid.emplace_back(currency, amount);
    bool isCovered = std::ranges::all_of(parcel.paid, [](auto& price) { return Purse().isValidAmount(price); });
    // A gift must fit into the treasury as a whole, because the player pays for all of it.
    bool hasRoom = Total(currency, amount, gold) <= Room(currency);
    if (!clan || parcel.paid.empty() || !isCovered || !hasRoom) return false;
    parcel.clanId = clan->id;
    for (const Currency& price : parcel.paid)
        Purse().AttemptDebit(price.Type, int(price.Amount), "Alliance" + std::string(engine::NameOf(currency)));
    Post().Send(std::move(parcel), std::move(done));
    return true;
}

int AllianceGifts::MostADay() {
    const DonorConfig& rules = DonationRequestData::Get().DonorConfig;
    const QV_Player& player = *QV_SignedIn::Player();
    const int most = rules.MaxGifts;
    const bool hasFilter = std::ranges::any_of(rules.DonorFilter, [](int ofRole) { return ofRole != 0; });
    if (!player.HasJoinedClan() || !hasFilter) return most;
    const int last = int(rules.DonorFilter.size()) - 1, rank = int(player.clanRole) - int(::ClanRole::owner);
    const int ofRole = rules.DonorFilter[std::size_t(rank < 0 ? last : std::min(rank, last))];
    return ofRole >= 0 && (most < 0 || ofRole < most) ? ofRole : most;
}
bool AllianceGifts::AreAllowed() {
    auto hasGifts = [](const ItemRequestData& group) { return !group.ItemRequests.empty(); };
    return QV_SignedIn::Player() && MostADay() != 0 &&
           std::ranges::any_of(DonationRequestData::Get().ItemRequestData, hasGifts);
}
int AllianceGifts::LeftToday() {
    int most = MostADay();
    return most < 0 ? most : std::max(0, most - Post().GiftsSentToday());
}

std::int64_t AllianceGifts::DayLeft() { return Post().GiftDayLeft(); }

std::string AllianceGifts::NameOf(const RewardItem& item) {
    return fmt::format("{}`{}`{}", engine::NameOf(item.m_ItemCategory), item.m_subType1, item.m_subType2);
}

// Takes an item from the player's stock. Only works for things that are held as single units. Otherwise one press in
// the chat could cost a robot, a loot case or all shards of a robot.
static bool TakeFromStock(const std::string& name) {
    const PlayerInventory& items = *PlayerData::Instance->m_PlayerInventory;
    const ItemInfo item = AllianceParcel::ItemOf(name);
    if (items.Count(item) < 1) return false;
    items.m_ItemsInventory->Take(item);
    return true;
}

void AllianceGifts::Store(const QV_Item& item, AllianceParcels::Done done) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (clan && TakeFromStock(item.name)) Post().Send({.clanId = clan->id, .item = item.name}, std::move(done));
}

std::int64_t AllianceGifts::LoyaltyFor(const QV_User& receiver, const ItemRequest& gift) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return clan && clan->GetMember(receiver.userName) ? gift.DonorReward.LoyaltyEarned : 0;
}

int AllianceGifts::UnitsAtOnce() {
    return LeftToday() == 0 ? 0 : std::max(ClanRulesData::Instance().oneClickdonatecount, 1);
}

// Sends this many units of the gift for the price of one.
static void Buy(AllianceParcel parcel, const ItemRequest& gift, int units, AllianceParcels::Done done) {
    if (AllianceGifts::LeftToday() == 0) return;
    parcel.paid = {gift.Price};
    parcel.xp = gift.DonorReward.XPEarned;
    Purse().AttemptDebit(gift.Price.Type, int(gift.Price.Amount), "GiftItem", [parcel, units, done](bool isPaid) {
        for (int i = 1; isPaid && i < units; ++i) Post().Send({.userName = parcel.userName, .item = parcel.item}, {});
        if (isPaid) Post().Send(parcel, done);
    });
}

void AllianceGifts::Give(Ptr<QV_User> user, const ItemRequest& gift, AllianceParcels::Done done) {
    const int units = UnitsAtOnce();
    auto told = [user, gift, units, done = std::move(done)](AllianceParcels::Outcome outcome) {
        if (outcome != AllianceParcels::Refused) OnGiven(*user, gift, units);
        done(outcome);
    };
    Buy({.userName = user->userName, .item = NameOf(gift.Item), .loyalty = LoyaltyFor(*user, gift)}, gift, units,
        std::move(told));
}

static std::int64_t RequestSeconds() {
    return PluginsManager::GetVariableNumber("DONATION_EXPIRY_SEC", ClanRulesData::Instance().donatedCardExpiry);
}

SendItemRequests AllianceGifts::RequestFor(const ItemRequest& wanted) {
    const DonationRequestData& rules = DonationRequestData::Get();
    int rating = int(QV_SignedIn::Player()->profileScores->hp);
    return SendItemRequests::Own(QV_GlobalInventory::GetItemID(NameOf(wanted.Item)),
                                 rules.UnitsToAskFor(wanted.Item, rating), RequestSeconds());
}

const ItemRequest* AllianceGifts::OfferFor(const QV_ClanActivityItemRequested& asked) {
    std::string name = QV_GlobalInventory::GetItemName(asked.itemId);
    for (const ItemRequestData& group : DonationRequestData::Get().ItemRequestData)
        for (const ItemRequest& request : group.ItemRequests)
            if (NameOf(request.Item) == name) return &request;
    return nullptr;
}

int AllianceGifts::Owned(const ItemRequest& gift) {
    return PlayerData::Instance->m_PlayerInventory->Count(AllianceParcel::ItemOf(NameOf(gift.Item)));
}

// Gives one unit of the item that another member has asked for. If the player doesn't have it, it is bought.
static void GiveOne(const QV_ClanActivityItemRequested& asked, const ItemRequest& offer, AllianceParcels::Done done) {
    Log::Debug("Online", "timeRemaining {}", asked.timeRemaining);
    AllianceParcel parcel{.userName = asked.user->userName,
                          .item = asked.itemId,
                          .xp = offer.DonorReward.XPEarned,
                          .loyalty = AllianceGifts::LoyaltyFor(*asked.user, offer),
                          .request = asked.id};
    std::string own = AllianceGifts::NameOf(offer.Item);
    if (!TakeFromStock(own)) return Buy(std::move(parcel), offer, 1, std::move(done));
    parcel.own = own;
    Post().Send(std::move(parcel), std::move(done));
}

// Gives as many units as `most` and the rules allow. More than one come only from the player's own stock.
void AllianceGifts::Answer(const QV_ClanActivityItemRequested& asked, AllianceParcels::Done done, int most) {
    const ItemRequest* offer = OfferFor(asked);
    if (!offer || !asked.CanDonate() || UnitsAtOnce() == 0) return;
    int units = std::min({most, UnitsAtOnce(), int(asked.quantity - asked.itemsReceived), Owned(*offer)});
    if (int left = LeftToday(); left > 0) units = std::min(units, left);  // each unit counts as a gift
    for (; units > 1; --units) GiveOne(asked, *offer, {});
    GiveOne(asked, *offer, std::move(done));
}
