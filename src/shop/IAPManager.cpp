#include "shop/IAPManager.h"

#include <algorithm>
#include <map>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/LocalTime.h"
#include "core/ShowTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Settings.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ScoreCalls.h"
#include "online/service/AsyncErrorHandler.h"
#include "platform/internet/Online.h"
#include "platform/manager/QVZuvioManager.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/RewardAnalyser.h"
#include "player/offers/OfferManager.h"
#include "player/pricing/PricingItem.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreDelivery.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/PlayerProgressionData.h"
#include "robots/OutfitIds.h"
#include "save/PlayerSaveData.h"
#include "shop/QVCurrencyUtil.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"

namespace {

// The file with the prices from earlier answers of the platform's store.
std::string KeptPrices() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/QVBillingData/SKUDetails.bin"; }

StoreSubscriptionSaveData& Subscriptions() { return *PlayerProgressionData::Instance->m_SubscriptionData; }

// The key of the setting that remembers which bundle of a container the player has chosen. The platform's store doesn't
// know the choice, and may confirm the purchase only after the next start of the game.
std::string ChosenKey(const StoreDataItem& item) { return "ChosenBundle." + item.m_ItemID; }

void RememberChoice(const StoreDataItem& item, int choice) {
    if (item.m_ItemCategory != eItemCategory::CONTAINER) return;
    Settings::SetInt(ChosenKey(item), item.containerBundleList.at(std::size_t(choice)));
    Settings::Save();
}

int ChoiceOf(const StoreDataItem& item) {
    const std::vector<int>& bundles = item.containerBundleList;
    auto chosen = std::ranges::find(bundles, Settings::GetInt(ChosenKey(item), -1));
    return chosen == bundles.end() ? 0 : int(chosen - bundles.begin());
}

}  // namespace

// The tokens of delivered purchases are stored as purchases of products with this id.
static std::string PurchaseOfToken(const PurchaseDetails& purchase) { return "paid." + purchase.purchaseToken; }

IAPManager& IAPManager::Instance() {
    static IAPManager manager;
    return manager;
}

IAPManager::IAPManager() {
    QVBillingClient::onPurchaseComplete.Add(this, &IAPManager::OnPurchaseCompleted);
    QVBillingClient::onRestoreComplete.Add(this, &IAPManager::OnRestored);
    QVBillingClient::onSKUQueryComplete.Add(this, [this](const std::vector<SKUDetails>& products) {
        for (const SKUDetails& product : products) m_IAPItemList[product.productId] = product;
        Files::Keep(KeptPrices(), PrintJson(m_IAPItemList));
        PanelMenuStoreEvents::OnStoreRefreshEvent();
    });
}

void IAPManager::Init(const StoreDataManager& store) {
    store_ = &store;
    if (!QVBillingClient::Instance) return;
    QVCurrencyUtil::Initialize();
    m_types.clear(), unconfirmed_.clear();
    // Includes products that are no longer offered. The player may have paid for one, and the store may still report
    // that.
    store.ForEachProduct([&](const Ptr<StoreDataItem>& item) {
        if (item->GetItemCost(false).Type == eCurrency::InApp && !m_types.contains(item->m_ItemID))
            m_types[item->m_ItemID] = item->m_PurchaseType;
    });
    AddCatalogue();
    if (auto kept = FromJson<decltype(m_IAPItemList)>(Files::Read(KeptPrices()).Or("{}"))) m_IAPItemList = *kept;
    if (!m_types.empty()) QVBillingClient::Instance->QuerySKUDetails(m_types);
    QVBillingClient::Instance->RestoreAlreadyPurchasedItems();
}

void IAPManager::AddCatalogue() {
    static const std::map<std::string, QVPurchaseType> types{{"Consumable", QVPurchaseType::CONSUMABLE},
                                                             {"NonConsumable", QVPurchaseType::NON_CONSUMABLE},
                                                             {"Subscription", QVPurchaseType::SUBSCRIPTION}};
    const std::string text = Resources::Text("pelloraInventory");
    const Json catalogue = Json::Parse(text).Or({});
    if (!text.empty() && !catalogue["purchasableItems"].IsObject())
        Log::Error("Billing", "pelloraInventory names no products");
    subscritionGroups = FromJson<decltype(subscritionGroups)>(catalogue["subscriptionGroups"]).Or({});
    for (const auto& group : subscritionGroups)
        for (const std::string& id : group)
            if (!m_types.contains(id)) m_types[id] = QVPurchaseType::SUBSCRIPTION;
    for (auto& [id, product] : catalogue["purchasableItems"].Members()) {
        auto type = types.find(product["@purchaseType"].Text());
        if (!m_types.contains(id)) m_types[id] = type == types.end() ? QVPurchaseType::NONE : type->second;
    }
}

QVPurchaseType IAPManager::TypeOf(const std::string& productId) const {
    const QVPurchaseType* type = m_types.Find(productId);
    return type ? *type : QVPurchaseType::CONSUMABLE;
}

std::string IAPManager::RunningOfGroup(const std::string& productId) const {
    for (const auto& group : subscritionGroups)
        if (std::ranges::count(group, productId))
            for (const std::string& other : group)
                if (auto* running = other == productId ? nullptr : Subscriptions().GetSubscription(other);
                    running && running->isStoreSubscription)
                    return other;
    return "";
}

static void Refuse(const char* title, const char* reason) {
    PopupManager::Ask(
        "PanelPopupOk", "purchase_fail",
        {.title = Localize(title), .body = Localize(reason), .center = Localize("k_BUTTON_OK"), .closeButton = true});
}
static void TellPending() { Refuse("k_PURCHASE_PENDING_LABEL", "k_PURCHASE_PENDING"); }

void IAPManager::PurchaseIAPItem(const StoreDataItem& item, int choice, const Callback<const Goods*>& answer) {
    const bool isOpen = unconfirmed_.contains(item.m_ItemID);
    if (!QVBillingClient::Instance || isOpen || !Online()) {
        if (!QVBillingClient::Instance) Refuse("k_PURCHASE_FAILURE_LABEL", "k_IAP_BLOCK_SETTINGS");
        else if (isOpen) TellPending();
        else AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::Offline, "a purchase");
        return answer(nullptr);
    }
    RememberChoice(item, choice);
    asked_ = item.m_ItemID;
    answer_ = answer;
    QVCurrencyUtil::Initialize();
    PanelConnectingEvents::ShowWaiting();
    std::string old = RunningOfGroup(item.m_ItemID);
    const bool isOfGroup = std::ranges::any_of(
        subscritionGroups, [&](auto& group) { return std::ranges::count(group, item.m_ItemID) > 0; });
    if (old.empty())
        return QVBillingClient::Instance->PurchaseItem(
            item.m_ItemID, isOfGroup ? QVPurchaseType::SUBSCRIPTION : TypeOf(item.m_ItemID));
    QVBillingClient::Instance->UpgradeOrDowngradeSubscription(item.m_ItemID, old,
                                                              QVProrationType::IMMEDIATE_WITH_TIME_PRORATION);
}

void IAPManager::OnPurchaseCompleted(const PurchaseDetails& purchase) {
    const PlayerProgressionData* progression = PlayerProgressionData::Instance;
    bool known = progression && progression->m_StoreData->GetPurchaseCount(PurchaseOfToken(purchase), 0) > 0;
    if (!purchase.isPurchased && !purchase.isPending)
        Log::Debug("Billing", "{} isn't bought: {}", purchase.productId, purchase.errorMsg);
    if (purchase.isPending) unconfirmed_.insert(purchase.productId);
    else if (purchase.isPurchased) unconfirmed_.erase(purchase.productId);
    const bool isAnswer = !asked_.empty() && (purchase.productId == asked_ || purchase.productId.empty());
    const auto given = purchase.isPurchased && !known ? Deliver(purchase, isAnswer) : std::nullopt;
    QVPurchaseType type = TypeOf(purchase.productId);
    bool isConsumed = type != QVPurchaseType::NON_CONSUMABLE && type != QVPurchaseType::SUBSCRIPTION;
    // If the save can't be written, the purchase stays open. The store then reports it again at the next start.
    bool isSafe = !PlayerSaveData::Instance || PlayerSaveData::Instance->Trouble().empty();
    if ((given || known) && isConsumed && isSafe)
        QVBillingClient::Instance->ConsumeItem(purchase.productId, purchase.purchaseToken);
    if (!isAnswer) return;
    asked_.clear();
    PanelConnectingEvents::OnHideConnectEvent();
    const bool isOff = purchase.errCode == QVIAPErrorCodes::PAYMENT_DISABLED_FROM_SETTINGS;
    if (!given && (purchase.isPending || purchase.isPurchased)) TellPending();
    else if (!given) Refuse("k_PURCHASE_FAILURE_LABEL", isOff ? "k_IAP_BLOCK_SETTINGS" : "k_PURCHASE_FAILURE_DESC");
    std::exchange(answer_, {})(given ? &*given : nullptr);
    // The store has an unfinished purchase of this product. After it is delivered, the player can buy the next one.
    if (purchase.errCode == QVIAPErrorCodes::ITEM_ALREADY_OWNED)
        QVBillingClient::Instance->RestoreAlreadyPurchasedItems();
}

// A subscription that the store no longer reports has ended.
void IAPManager::OnRestored(const std::vector<PurchaseDetails>& owned) {
    if (!PlayerProgressionData::Instance) return;
    unconfirmed_.clear();
    for (const PurchaseDetails& purchase : owned) OnPurchaseCompleted(purchase);
    bool changed = false;
    for (SavedSubscription* running : Subscriptions().GetStoreSubscriptions()) {
        auto named = std::ranges::find(owned, running->productId, &PurchaseDetails::productId);
        changed = true;
        if (named == owned.end()) Subscriptions().Remove(std::string(running->productId));
        else running->storeSubscriptionExpTime = named->expiryTimeMillis / 1000;
    }
    if (!changed) return;
    PlayerSaveData::Changed(PlayerSaveData::PROGRESSION);
    PanelMenuStoreEvents::OnStoreRefreshEvent();
}

// Delivers a purchase. Returns nothing if that isn't possible; the purchase then stays open.
std::optional<IAPManager::Goods> IAPManager::Deliver(const PurchaseDetails& purchase, bool isAwaited) {
    Ptr<StoreDataItem> item = store_ ? store_->GetBoughtItem(purchase.productId) : nullptr;
    PlayerData* player = PlayerData::Instance;
    if (!item || !player || purchase.purchaseToken.empty()) {
        Log::Error("Billing", "a purchase of {} can't be given", purchase.productId);
        return {};
    }
    PlayerProgressionData::Instance->m_StoreData->SetPurchaseCount(PurchaseOfToken(purchase), 1, 0);
    const int choice = ChoiceOf(*item);
    if (isAwaited) PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    Goods goods = Give(*item, choice);
    if (!isAwaited && !goods.empty())
        RewardAnalyser::CacheRewards(eGameMode::QUEST, Localize("k_PURCHASE_SUCCESS_LABEL"),
                                     Localize("k_PURCHASE_CONFIRMED"), goods);
    if (auto* subscription = Subscriptions().GetSubscription(item->m_ItemID))
        subscription->storeSubscriptionExpTime = purchase.expiryTimeMillis / 1000;
    OfferManager::Instance().OnStoreItemPurchaseSuccess(*item, 1);
    player->m_lastSpentIAPDate = LocalTime().Text();
    player->m_lastAmountSpent = GetIAPPriceInUSD(purchase.productId);
    player->m_totalAmountSpent += player->m_lastAmountSpent;
    player->m_lastIapItem = purchase.productId;
    // Raises the count of the player's progress, so that no other save without the purchase replaces this one.
    EconomyEvents::OnProgress(eItemCategory::MAX, 0, 3);
    if (QV_SignedIn::IsInitialized()) SendProfileScores({{"x12", engine::NumberText(player->m_totalAmountSpent)}});
    if (PlayerSaveData* save = PlayerSaveData::Instance) {
        save->SetDirty(PlayerSaveData::MY_PLAYER | PlayerSaveData::PROGRESSION);
        save->Save(GameSwitches::Now().m_IAPForcedServerEnabled ? SaveTo::ServiceNow : SaveTo::Service);
        PlayerSaveData::Flush();
    }
    PanelMenuStoreEvents::OnStoreItemPurchaseSuccessEvent(item, 1, choice);
    PanelMenuStoreEvents::OnStoreRefreshEvent();
    return goods;
}

// Another subscription of the same group continues the running one, so the player doesn't get the daily reward twice.
IAPManager::Goods IAPManager::Give(const StoreDataItem& item, int choice) {
    std::string old = RunningOfGroup(item.m_ItemID);
    if (old.empty()) return ProcessStoreItem(item, 1, choice, StoreCustomer::Now());
    Subscriptions().Change(old, item.m_ItemID, item.m_SubscriptionDays);
    return {};
}

std::string IAPManager::GetIAPPriceWithLocalCurrency(std::string_view id) const {
    const SKUDetails* product = m_IAPItemList.Find(id);
    return product ? product->priceWithLocalCurrencySymbol : "";
}
// The price before the discount. It takes the place of the number in the store's text, which also names the currency.
std::string IAPManager::GetIAPPriceBefore(std::string_view id, float discount) const {
    const SKUDetails* product = m_IAPItemList.Find(id);
    if (!product || discount <= 0) return "";
    std::string text = product->priceWithLocalCurrencySymbol;
    const char* digits = "0123456789";
    const std::size_t from = text.find_first_of(digits), to = text.find_last_of(digits);
    if (from == text.npos) return "";
    const double before = ParseDouble(product->price) * (1 + double(discount) / 100);
    return text.replace(from, to + 1 - from, FormatText("{0:0.00}", before));
}
double IAPManager::GetIAPPriceInUSD(std::string_view id) const {
    const SKUDetails* product = m_IAPItemList.Find(id);
    return product ? QVCurrencyUtil::GetPriceInUSD(ParseDouble(product->price), product->priceCurrencyCode) : 0;
}
