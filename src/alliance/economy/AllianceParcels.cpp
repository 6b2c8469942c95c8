#include "alliance/economy/AllianceParcels.h"

#include <algorithm>

#include "alliance/economy/DonationRequestData.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/PauseLeft.h"
#include "core/SaveChanges.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanStoreCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemFamily.h"
#include "player/items/PlayerWallet.h"
#include "player/items/ServerWallet.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProfileData.h"

using Text = const std::string&;

static constexpr std::int64_t TryPause = 60;  // seconds until unconfirmed gifts are sent again; an answer takes less

ItemInfo AllianceParcel::ItemOf(const std::string& name) {
    std::vector<std::string> parts = engine::Split(name, '`');
    parts.resize(3);
    return ItemFamily::Unit({ParseEnum(parts[0], eItemCategory::NONE), ParseInt(parts[1]), ParseInt(parts[2])});
}

static void SaveNow() {
    if (!SaveChanges::AreKept()) return;
    SaveChanges::Changed(SaveChanges::ALLIANCE | SaveChanges::WALLET | SaveChanges::XP_LEVEL | SaveChanges::MY_PLAYER,
                         true);
    FileWriter::Flush();
}

void AllianceParcels::Send(AllianceParcel parcel, Done done) {
    parcel.id = NewGuid();
    saved_.parcels.push_back(parcel);
    SaveNow();
    waiting_[parcel.id] = std::move(done);
    Deliver(parcel);
}

const AllianceParcel* AllianceParcels::Founding() const {
    auto found = std::ranges::find(saved_.parcels, false, [](auto& parcel) { return parcel.founds.empty(); });
    return found == saved_.parcels.end() ? nullptr : &*found;
}

void AllianceParcels::Found(const TextMap& alliance, const Currency& price, Done done) {
    if (auto* waits = const_cast<AllianceParcel*>(Founding())) {
        waits->founds = alliance;
        waiting_[waits->id] = std::move(done);
        return Deliver(*waits);
    }
    PlayerData::Instance->m_wallet->AttemptDebit(price.Type, int(price.Amount), "AllianceClanCreate");
    Send({.paid = {price}, .founds = alliance}, std::move(done));
}

void AllianceParcels::Deliver(const AllianceParcel& parcel) {
    nextTry_ = GameClock::Seconds() + TryPause;
    auto answered = [this, id = parcel.id](auto& now) {
        if (now) return End(id, Arrived);
        if (now.Error().IsLost()) return Tell(id, OnItsWay);  // no answer came, but the service may have the gift
        refusal_ = now.Error();
        End(id, Refused);
    };
    if (!parcel.founds.empty()) return AskService(CreateClan::Own(parcel.founds), {this, answered}, parcel.id);
    if (!parcel.clanId.empty() && parcel.item.empty())
        return AskService(CreditClanWallet{parcel.clanId,
                                           QV_SignedIn::Me(),
                                           {{ServerWallet::KeyOf(parcel.money.Type), double(parcel.money.Amount)}}},
                          {this, answered}, parcel.id);
    if (!parcel.request.empty())
        return AskService(ReplyItemRequest::Own(parcel.request, parcel.item), {this, answered}, parcel.id);
    if (QV_GlobalInventory::IsEmpty()) {  // without the catalogue, the item's id isn't known
        QV_AsyncInventory::Instance->LoadUserInventory();
        return Tell(parcel.id, OnItsWay);
    }
    std::string item = QV_GlobalInventory::GetItemID(parcel.item);
    if (item.empty()) return refusal_ = {}, End(parcel.id, Refused);
    if (!parcel.clanId.empty())
        return AskService(CreditClanItem{{parcel.clanId, QV_SignedIn::Me()}, item}, {this, answered}, parcel.id);
    AskService(SendGifts::Own(item, parcel.userName), {this, answered}, parcel.id);
}

void AllianceParcels::End(Text id, Outcome outcome) {
    auto found = std::ranges::find(saved_.parcels, id, &AllianceParcel::id);
    if (found == saved_.parcels.end()) return;
    AllianceParcel parcel = *found;
    saved_.parcels.erase(found);
    if (outcome == Arrived) Reward(parcel);
    else GiveBack(parcel);
    SaveNow();
    if (outcome == Arrived && !parcel.userName.empty() && QV_AsyncChat::IsConnected())
        QV_AsyncChat::Instance->ChatHandler()->SendItemsRefresh(parcel.userName);
    if (outcome == Arrived) OnArrivedEvent();
    if (!waiting_.contains(id)) OnLateEnd(parcel, outcome);
    Tell(id, outcome);
}

void AllianceParcels::GiveBack(const AllianceParcel& parcel) {
    for (const Currency& price : parcel.paid)
        PlayerData::Instance->m_wallet->AttemptCredit(price.Type, int(price.Amount));
    bool wasStored = !parcel.clanId.empty() && !parcel.item.empty();
    const std::string& own = wasStored ? parcel.item : parcel.own;
    if (!own.empty()) PlayerData::Instance->m_PlayerInventory->Add(AllianceParcel::ItemOf(own));
}

std::int64_t AllianceParcels::Given(eCurrency currency) const {
    const std::int64_t* arrived = saved_.given.Find(currency);
    std::int64_t given = arrived ? *arrived : 0;
    for (const AllianceParcel& parcel : saved_.parcels)
        if (parcel.money.Type == currency) given += std::int64_t(parcel.money.Amount);
    return given;
}
std::int64_t AllianceParcels::OnWay(Text clanId, eCurrency currency) const {
    std::int64_t sum = 0;
    for (const AllianceParcel& parcel : saved_.parcels)
        if (parcel.clanId == clanId && parcel.money.Type == currency) sum += std::int64_t(parcel.money.Amount);
    return sum;
}
std::int64_t AllianceParcels::CountGiven(const Currency& money) {
    const DonationRequestData& rules = DonationRequestData::Get();
    if (!Currencies::Has(money.Type)) return 0;
    std::int64_t& given = saved_.given[money.Type];
    std::int64_t before = rules.LoyaltyOf(money.Type, given);
    given += std::int64_t(money.Amount);
    return rules.LoyaltyOf(money.Type, given) - before;
}

void AllianceParcels::Reward(const AllianceParcel& parcel) {
    PlayerData::Instance->m_XpLevels->AddXp(int(parcel.xp));
    PlayerProfileData& profile = *PlayerProfileData::Mine;
    profile.EarnAllianceLoyalty(parcel.money.Valid() ? CountGiven(parcel.money) : parcel.loyalty);
    if (!parcel.IsPresent()) return;
    profile.SetAllianceGiftsGiven(profile.allianceGiftsGiven + 1);
    saved_.GiftsSentToday = Counted() + 1;
    saved_.SavedTimeForLastGiftSent = GameClock::Seconds();
}

// The number of gifts returns to 0 some time after the last one. So the developers' "day" is shorter than 24 hours.
// With a full day, a player who gives something every day would never get new gifts.
std::int64_t AllianceParcels::GiftDayLeft() const {
    const std::int64_t day = DonationRequestData::Get().DonorConfig.DayLengthInSeconds;
    return PauseLeft(saved_.SavedTimeForLastGiftSent + day, day);
}
int AllianceParcels::Counted() const { return GiftDayLeft() > 0 ? saved_.GiftsSentToday : 0; }
int AllianceParcels::GiftsSentToday() const {
    return Counted() + int(std::ranges::count_if(saved_.parcels, &AllianceParcel::IsPresent));
}

void AllianceParcels::Tell(Text id, Outcome outcome) {
    Done* waiting = waiting_.Find(id);
    if (!waiting) return;
    Done done = *waiting;
    waiting_.erase(id);
    done(outcome);
}

void AllianceParcels::Update() {
    if (IsEmpty() || !QV_SignedIn::IsInitialized() || PauseLeft(nextTry_, TryPause) > 0) return;
    for (const AllianceParcel& parcel : std::vector(saved_.parcels)) Deliver(parcel);
}

void AllianceParcels::Load(Text saved) {
    saved_ = engine::FromJson<Saved>(saved).Or({});
    waiting_.clear();
}
std::string AllianceParcels::Pack() const { return engine::PrintJson(saved_); }
