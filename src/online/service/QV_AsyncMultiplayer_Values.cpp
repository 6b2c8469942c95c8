// Scores, wallet and items of the player and of others.
#include "engine/base/Text.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBInventory.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/QV_UserInventory.h"
#include "online/records/QV_Wallet.h"
#include "online/service/QV_Competition.h"
#include "online/service/QV_Forward.h"

using S = QV_AsyncMultiplayer;

// ---- Scores ----

void S::UpdateProfileScores(Text user, TextMap scores, Text leagueId, Tag tag) {
    if (scores.empty() || user.empty() || !isPlayerValid() || !InitialCheck(tag)) return;
    for (auto& [name, value] : scores) {
        if (value.starts_with("--")) value = engine::Replace(value, "--", "-");
        if (value.starts_with("++")) value = engine::Replace(value, "++", "+");
    }
    if (player->IsMatched(user) && !scores.contains("days")) scores["days"] = NumberText(player->joinedDays);
    GetUser(QV_Login_Type::UserName, user)
        ->UpdateScores(scores, IsNumeric(leagueId) ? leagueId : "", tag.empty() ? user : tag);
}
void S::GetProfileScores(Text user, Tag tag) {
    if (!user.empty() && isPlayerValid() && InitialCheck(tag))
        GetUser(QV_Login_Type::UserName, user)->RefreshScores(tag.empty() ? user : tag);
}
void S::GetProfileScores(Ptr<QV_User> user, Tag tag) {
    if (user) GetProfileScores(user->userName, tag);
}

Ptr<QV_ProfileScores> S::ProcessScores(const OBUser& user) {
    if (!isPlayerValid()) return nullptr;
    if (!IsPlayers(user)) return QV_ProfileScores::Create(user);
    player->profileScores->CopyFrom(user);
    return player->profileScores;
}

// A board's row had asked for them.
void S::UpdateRows(Ptr<QV_ProfileScores> scores, Tag tag) {
    std::vector<std::string> row = Split(tag, ';');
    if (row[0] != QV_GameScore::ScoresTag || row.size() < 3) return;
    if (competition_->gameScores) competition_->gameScores->UpdateProfileScores(scores, row[1]);
    if (competition_->gameScore) competition_->gameScore->UpdateProfileScores(scores, row[1]);
}

void S::WireScores() {
    using Events::Scores;
    auto read = [this](Ptr<OBUser> user, const OBProfileScores&, Tag tag) {
        Ptr<QV_ProfileScores> scores = ProcessScores(*user);
        if (scores) UpdateRows(scores, tag);
        return scores;
    };
    Forward(Scores::OnProfileScoresUpdated, OnUpdateProfileScoresSuccessEvent, read);
    Forward(Scores::OnProfileScoresRetrieved, OnGetProfileScoresSuccessEvent, read);
    Forward(Scores::OnProfileScoreUpdateFailed, OnUpdateProfileScoresFailureEvent);
    Forward(Scores::OnProfileScoresRetrievalFailed, OnGetProfileScoresFailureEvent);
}

// ---- Wallet ----

void S::GetWallet(Text user, Tag tag) {
    if (!user.empty() && InitialCheck(tag))
        GetUser(QV_Login_Type::UserName, user)->wallet.Refresh(tag.empty() ? user : tag);
}
void S::CreditWallet(Text user, const Amounts& amounts, Tag tag) {
    if (!amounts.empty() && !user.empty() && isPlayerValid() && InitialCheck(tag))
        GetUser(QV_Login_Type::UserName, user)->wallet.Credit(amounts, tag.empty() ? user : tag);
}
void S::DebitWallet(Text user, const Amounts& amounts, Tag tag) {
    if (!amounts.empty() && !user.empty() && isPlayerValid() && InitialCheck(tag))
        GetUser(QV_Login_Type::UserName, user)->wallet.Debit(amounts, tag.empty() ? user : tag);
}

Ptr<QV_Wallet> S::ProcessWallet(const OBWallet& wallet) {
    if (!player || !player->IsMatched(wallet.owner.UserName())) return QV_Wallet::Create(wallet);
    player->wallet->CopyFrom(wallet);
    return player->wallet;
}

// Whoever follows OnGetWallet... sees every change.
void S::WireWallet() {
    using Events::Wallet;
    auto done = [this](Event<Ptr<QV_Wallet>, Tag>* event) {
        return [this, event](Ptr<OBWallet> wallet, Tag tag) {
            Ptr<QV_Wallet> record = ProcessWallet(*wallet);
            OnSuccess(tag);
            if (!isPlayerValid()) return;
            OnGetWalletSuccessEvent(record, tag);
            if (event) (*event)(record, tag);
        };
    };
    auto failed = [](FailureEvent* event) {
        return [event](const OBException& error, Tag tag) {
            OnFaliure(error, tag);
            OnGetWalletFailureEvent(error.err_code, error.err_str, tag);
            if (event) (*event)(error.err_code, error.err_str, tag);
        };
    };
    Wallet::OnWalletUpdated.Add(wiring_.get(), done(nullptr));
    Wallet::OnWalletCreditSuccess.Add(wiring_.get(), done(&OnCreditWalletSuccessEvent));
    Wallet::OnWalletDebitSuccess.Add(wiring_.get(), done(&OnDebitWalletSuccessEvent));
    Wallet::OnWalletUpdateFailed.Add(wiring_.get(), failed(nullptr));
    Wallet::OnWalletCreditFailed.Add(wiring_.get(), failed(&OnCreditWalletFailureEvent));
    Wallet::OnWalletDebitFailed.Add(wiring_.get(), failed(&OnDebitWalletFailureEvent));
}

// ---- Items ----

void S::LoadGlobalInventory(Tag tag) {
    if (!IsLoginCreated() || !isPlayerValid() || !InitialCheck(tag)) return;
    QV_ServerLayer::InitInventory(currentPlayerUser);
    QV_ServerLayer::OBGlobalInventory->Refresh("", tag);
}
void S::LoadUserInventory(Tag tag) {
    constexpr int Patience = 5;  // seconds until another load may start beside a silent one
    if (!IsLoginCreated() || !isPlayerValid() || TimeInSeconds() - inventoryLoad_ <= Patience || !InitialCheck(tag))
        return;
    inventoryLoad_ = TimeInSeconds();
    QV_ServerLayer::InitInventory(currentPlayerUser);
    QV_ServerLayer::OBUserInventory_->Refresh(tag);
}
void S::UpdateUserInventoryItem(Ptr<QV_Item> item, const TextMap& attributes, Tag tag) {
    if (!IsLoginCreated() || !isPlayerValid() || !item) return;
    QV_ServerLayer::InitInventory(currentPlayerUser);
    auto* held = QV_ServerLayer::OBUserInventory_->items.Find(item->id);
    if (held && InitialCheck(tag)) QV_ServerLayer::OBUserInventory_->UpdateItem(*held, {.attribs = attributes}, tag);
}
void S::DebitUserInventory(Ptr<QV_Item> item, Tag tag) {
    if (!IsLoginCreated() || !isPlayerValid() || !item || item->quantity <= 0 || !userInv_) return;
    Ptr<QV_Item> held = userInv_->GetItem(item->name);
    if (!held || held->quantity < item->quantity || !InitialCheck(tag)) return;
    QV_ServerLayer::InitInventory(currentPlayerUser);
    QV_ServerLayer::OBUserInventory_->DebitItem(item->id, item->quantity, tag);
}
void S::TransferItemGlobalToUserInventory(Ptr<QV_Item> item, Tag tag) {
    if (!IsLoginCreated() || !isPlayerValid() || !item || item->quantity <= 0 || !InitialCheck(tag)) return;
    QV_ServerLayer::InitInventory(currentPlayerUser);
    QV_ServerLayer::OBUserInventory_->AcquireItem(item->id, item->quantity, tag);
}
void S::TransferItemGlobalToUserInventory(Ptr<QV_Item> item, Ptr<QV_User> toUser, Tag tag) {
    if (!IsLoginCreated() || !isPlayerValid() || !item || item->quantity <= 0 || !toUser || !InitialCheck(tag)) return;
    OBUserInventory::AcquireItem(toUser->GetOBUser(), item->id, item->quantity, tag);
}

void S::WireInventory() {
    using Events::Inventory;
    auto own = [this](const Ptr<OBUserInventory>& inventory) {
        if (!inventory || !player || !player->IsMatched(inventory->owner->id)) return false;
        if (!userInv_) userInv_ = Make<QV_UserInventory>();
        userInv_->CopyFrom(*inventory);
        return true;
    };
    Inventory::OnGlobalInventoryRetrieved.Add(wiring_.get(), [this](Ptr<OBInventory> inventory, Text, Tag tag) {
        if (!globalInv_) globalInv_ = Make<QV_GlobalInventory>();
        globalInv_->CopyFrom(*inventory);
        if (!userInv_ || userInv_->IsEmpty()) inventoryLoad_ = 0, LoadUserInventory(tag);
        OnSuccess(tag);
        OnGlobalInventroySuccessEvent(globalInv_, tag);
    });
    Inventory::OnUserInventoryRetrieved.Add(wiring_.get(), [this, own](Ptr<OBUserInventory> inventory, Tag tag) {
        inventoryLoad_ = 0;
        own(inventory);
        OnSuccess(tag);
        OnUserInventroySuccessEvent(userInv_, tag);
        OnUserInventoryUpdated(userInv_, tag);
    });
    auto booked = [this, own](Event<Ptr<QV_UserInventory>, Ptr<QV_Item>, Tag>& event) {
        return [this, own, &event](Ptr<OBUserInventory> inventory, Ptr<OBUserInventoryItem> item, Tag tag) {
            bool players = own(inventory);
            OnSuccess(tag);
            event(players ? userInv_ : nullptr, QV_UserInventory::Create(*item), tag);
            if (players) OnUserInventoryUpdated(userInv_, tag);
        };
    };
    Inventory::OnUserInventoryItemAcquired.Add(wiring_.get(), booked(OnUserInventoryCreditedEvent));
    Inventory::OnUserInventoryItemDebited.Add(wiring_.get(), booked(OnUserInventoryDebitedEvent));
    Inventory::OnUserInventoryItemUpdated.Add(wiring_.get(), [this](Ptr<OBUserInventoryItem> item, Tag tag) {
        if (userInv_) userInv_->CopyFrom(*item);
        OnSuccess(tag);
        OnUpdateUserItemSuccessEvent(userInv_, QV_UserInventory::Create(*item), tag);
    });
    Inventory::OnUserInventoryClearSuccess.Add(wiring_.get(),
                                               [this, own](Ptr<OBUserInventory> inventory, Ptr<OBUser>, Text, Tag tag) {
                                                   own(inventory);
                                                   OnSuccess(tag);
                                                   OnUserInventoryItemsClearedEvent(userInv_, tag);
                                                   OnUserInventoryUpdated(userInv_, tag);
                                               });
    Inventory::OnUserInventoryListFailed.Add(wiring_.get(), [this](const OBException&, Tag) { inventoryLoad_ = 0; });
    Forward(Inventory::OnGlobalInventoryListFailed, OnGlobalInventroyFailureEvent);
    Forward(Inventory::OnUserInventoryListFailed, OnUserInventroyFailureEvent);
    Forward(Inventory::OnUserInventoryItemAcquisitionFailed, OnUserInventroyCreditFailureEvent);
    Forward(Inventory::OnUserInventoryItemDebitFailed, OnUserInventroyDebitFailureEvent);
    Forward(Inventory::OnUserInventoryItemUpdateFailed, OnUpdateUserItemFailureEvent);
    Forward(Inventory::OnUserInventoryClearFailed, OnUserInventoryItemsClearFailureEvent);
}
