#include "alliance/economy/AllianceParcels.h"

#include <algorithm>

#include "alliance/economy/DonationRequestData.h"
#include "app/GameManager.h"
#include "core/GameClock.h"
#include "economy/PlayerWallet.h"
#include "economy/ServerWallet.h"
#include "economy/XpLevels.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "online/backend/OBException.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_SignedIn.h"
#include "save/PlayerData.h"
#include "save/PlayerProfileData.h"
#include "save/PlayerSaveData.h"

using Text = const std::string&;

AllianceParcels::AllianceParcels() {
    QV_AsyncInventory::OnUserInventoryCreditedEvent.Add(
        this, [this](Ptr<QV_UserInventory>, Ptr<QV_Item>, Text id) { End(id, Arrived); });
    auto failed = [this](int code, Text, Text id) { Fail(code, id); };
    for (auto* failure : {&QV_AsyncInventory::OnUserInventroyCreditFailureEvent,
                          &QV_AsyncMultiplayer::OnServerErrorEvent, &QV_AsyncMultiplayer::OnNetworkFailureEvent})
        failure->Add(this, failed);
    QV_AsyncMultiplayer::OnLoginSuccessEvent.Add(this, [this](auto&&...) { asked_.clear(), nextTry_ = 0; });
}

static void KeepOnDisk() {  // before anything is sent, or told
    if (!PlayerSaveData::Instance) return;
    PlayerSaveData::Instance->SetDirty(PlayerSaveData::ALLIANCE | PlayerSaveData::WALLET | PlayerSaveData::XP_LEVEL,
                                       true);
    PlayerSaveData::Flush();
}

void AllianceParcels::Send(AllianceParcel parcel, Done done) {
    parcel.id = NewGuid();
    saved_.parcels.push_back(parcel);
    KeepOnDisk();
    waiting_[parcel.id] = std::move(done);
    Deliver(parcel);
}

void AllianceParcels::Deliver(const AllianceParcel& parcel) {
    asked_.insert(parcel.id);
    auto answered = [this, id = parcel.id](auto& now) { now ? End(id, Arrived) : Fail(now.Error().err_code, id); };
    if (!parcel.clanId.empty())
        return AskService(CreditClanWallet{parcel.clanId,
                                           QV_SignedIn::Me(),
                                           {{ServerWallet::KeyOf(parcel.money.Type), double(parcel.money.Amount)}}},
                          {this, answered}, parcel.id);
    if (!parcel.request.empty())
        return AskService(ReplyItemRequest::Own(parcel.request, parcel.item), {this, answered}, parcel.id);
    if (auto item = QV_GlobalInventory::CreateItem(parcel.item, 1))
        QV_AsyncInventory::Instance->TransferItemGlobalToUserInventory(
            item, QV_User::Create(parcel.userName, QV_Login_Type::UserName), parcel.id);
    else End(parcel.id, Refused);
}

// A connection that broke, or an answer that can't be read, says nothing of what the service has done.
void AllianceParcels::Fail(int code, Text id) {
    if (!asked_.erase(id)) return;
    if (!OBException{code}.IsLost()) return End(id, Refused);
    nextTry_ = GameClock::Seconds() + 30;
    Tell(id, OnItsWay);
}

void AllianceParcels::End(Text id, Outcome outcome) {
    auto found = std::ranges::find(saved_.parcels, id, &AllianceParcel::id);
    if (found == saved_.parcels.end()) return;
    AllianceParcel parcel = *found;
    saved_.parcels.erase(found), asked_.erase(id);
    if (outcome == Arrived) Reward(parcel);
    else
        for (const Currency& price : parcel.paid)
            PlayerData::Instance->m_wallet->AttemptCredit(price.Type, int(price.Amount));
    KeepOnDisk();
    if (outcome == Arrived && !parcel.userName.empty() && QV_AsyncChat::IsConnected())
        QV_AsyncChat::Instance->ChatHandler()->SendUserCustomRefresh(parcel.userName, parcel.userName, "IN_R");
    if (outcome == Arrived) OnArrivedEvent();
    Tell(id, outcome);
}

void AllianceParcels::Reward(const AllianceParcel& parcel) {
    PlayerData::Instance->m_XpLevels->AddXp(int(parcel.xp));
    PlayerProfileData& profile = *GameManager::Instance->MyPlayerProfileData();
    profile.EarnAllianceLoyalty(parcel.loyalty);
    if (parcel.userName.empty()) return;
    profile.SetAllianceGiftsGiven(profile.allianceGiftsGiven + 1);
    saved_.GiftsSentToday = Counted() + 1;
    saved_.SavedTimeForLastGiftSent = GameClock::Seconds();
}

int AllianceParcels::Counted() const {
    std::int64_t dayLength = DonationRequestData::Get().DonorConfig.DayLengthInSeconds;
    return GameClock::Seconds() - saved_.SavedTimeForLastGiftSent < dayLength ? saved_.GiftsSentToday : 0;
}
int AllianceParcels::GiftsSentToday() const {
    auto isGift = [](auto& parcel) { return !parcel.userName.empty(); };
    return Counted() + int(std::ranges::count_if(saved_.parcels, isGift));
}

void AllianceParcels::Tell(Text id, Outcome outcome) {
    Done* waiting = waiting_.Find(id);
    if (!waiting) return;
    Done done = *waiting;
    waiting_.erase(id);
    done(outcome);
}

void AllianceParcels::Update() {
    if (IsEmpty() || !QV_SignedIn::IsInitialized() || GameClock::Seconds() < nextTry_) return;
    nextTry_ = GameClock::Seconds() + 30;
    for (const AllianceParcel& parcel : std::vector(saved_.parcels))
        if (!asked_.contains(parcel.id)) Deliver(parcel);
}

void AllianceParcels::Load(Text saved) {
    saved_ = engine::FromJson<Saved>(saved).Or({});
    waiting_.clear(), asked_.clear();
}
std::string AllianceParcels::Pack() const { return engine::PrintJson(saved_); }
