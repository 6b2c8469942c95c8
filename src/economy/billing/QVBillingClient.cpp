#include "economy/billing/QVBillingClient.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "plugins/native/AndroidNativeManager.h"

Event<const std::vector<SKUDetails>&> QVBillingClient::onSKUQueryComplete;
Event<const PurchaseDetails&> QVBillingClient::onPurchaseComplete;

namespace {

const char* StoreTypeName(QVPurchaseType type) {
    return type == QVPurchaseType::SUBSCRIPTION ? "SUBS" : type == QVPurchaseType::NONE ? "NONE" : "INAPP";
}

std::string AskStore(const char* method, std::vector<std::string> arguments) {
    AndroidNativeManager::Arguments all{AndroidNativeManager::GetContextForAndroid()};
    all.insert(all.end(), arguments.begin(), arguments.end());
    return AndroidNativeManager::CallStatic<std::string>(AndroidNativeManager::CLASS_STORE, method, all);
}

// The store may pack a list into a text.
template <class T>
std::vector<T> ReadStoreList(const Json& list) {
    Json items = list.IsText() ? Json::Parse(list.Text()).Or({}) : list;
    Result<std::vector<T>> read = FromJson<std::vector<T>>(items);
    if (!read) Log::Error("Billing", "the store's answer: {}", read.Error());
    return read.Or({});
}

}  // namespace

void QVBillingClient::QuerySKUDetails(const Products& products) {
    Json request = Json::Object();
    for (const auto& [id, type] : products) request.Set(id, StoreTypeName(type));
    AskStore("querySkuDetails", {request.Print()});
}

void QVBillingClient::PurchaseItem(const std::string& productId, QVPurchaseType type) {
    AskStore("purchaseItem", {productId, StoreTypeName(type)});
}

void QVBillingClient::ConsumeItem(const std::string& productId, const std::string& purchaseToken) {
    AskStore("consumeProduct", {productId, purchaseToken});
}

std::vector<PurchaseDetails> QVBillingClient::GetAllPurchasedItems() {
    std::vector<PurchaseDetails> all;
    for (const char* type : {"INAPP", "SUBS"}) {
        std::string answer = AskStore("getAlreadyPurchasedItems", {type});
        if (answer.empty()) continue;
        std::vector<PurchaseDetails> items = ReadStoreList<PurchaseDetails>(Json(answer));
        all.insert(all.end(), items.begin(), items.end());
    }
    return all;
}

void QVBillingClient::OnQuerySKUDetailsNativeCompleteListener(const std::string& jsonData) {
    onSKUQueryComplete(ReadStoreList<SKUDetails>(Json::Parse(jsonData).Or({})["skuDetails"]));
}

void QVBillingClient::OnPurchaseCompleteNativeListener(const std::string& jsonData) {
    Json answer = Json::Parse(jsonData).Or({});
    auto code = ParseEnum(ToUpper(answer["responseCode"].Text()), QVIAPErrorCodes::NONE);
    std::vector<PurchaseDetails> purchases = ReadStoreList<PurchaseDetails>(answer["purchaseList"]);
    if (purchases.empty()) purchases.emplace_back();  // refused before it named a product
    for (PurchaseDetails& purchase : purchases) {
        if (purchase.errCode == QVIAPErrorCodes::NONE) purchase.errCode = code;
        if (purchase.errorMsg.empty()) purchase.errorMsg = answer["responseMessage"].Text();
        onPurchaseComplete(purchase);
    }
}
