#include "player/pricing/PricingTool.h"

#include "config/GameSwitches.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/prefs/QVPlayerPref.h"

bool PricingTool::Serves() {
    const ProjectManager& project = ProjectManager::GetInstance();
    if (project.pricingToolUrl.empty()) return false;
    return project.pricingToolUrl_v2.empty() || !GameSwitches::Now().m_NewPricing;
}

constexpr const char* KeptVersion = "QV_PRICING_DATA_VERSION";

void PricingTool::Fetch(bool isKept, int timeoutInSec, Take take) {
    std::string kept = isKept ? QVPlayerPref::GetString(KeptVersion, "0.0.0") : "0.0.0";
    auto ask = [=](const char* action, const char* page, auto answer) {
        std::string question = Json::Object({{"Action", action},
                                             {"GameId", ProjectManager::GetInstance().GameId()},
                                             {"UniqueIdentifier", DeviceInfoManager::GetDeviceUniqueIdentifier()},
                                             {"GameVersion", kept}})
                                   .Print();
        AskWebService(
            HttpRequest::PostJson(ProjectManager::GetInstance().pricingToolUrl + page, question, timeoutInSec), answer);
    };
    ask("GetVersion", "getVersion", [=](const std::string& told) {
        std::string version = Json::Parse(told).Or({})["Version"].Text();
        Log::Debug("Prices", "the older service has {}, kept is {}", version, kept);
        if (version.empty() && !told.empty()) Log::Warn("Prices", "the older service names no version");
        if (isKept && version == kept) return void(take(nullptr));
        ask("GetAllItems", "getItemData", [=](const std::string& list) {
            Result<PricingItemCollection> sheet = Read(list);
            if (!sheet && !list.empty()) Log::Warn("Prices", "the older service's list: {}", sheet.Error());
            bool isWhole = sheet && sheet->IsValid();  // an empty list would empty the store, so the kept list stays
            bool isSafe = take(isWhole ? std::make_shared<PricingItemCollection>(*std::move(sheet)) : nullptr);
            if (isWhole && isSafe && !version.empty()) QVPlayerPref::SetString(KeptVersion, version);
        });
    });
}

static bool IsYes(const Json& value) { return ToLower(value.Text()) == "y"; }

// The list may be a text in quotes. Each product has up to eleven prices, each with the name of its currency.
Result<PricingItemCollection> PricingTool::Read(const std::string& told) {
    std::string text = engine::Replace(told, "\\\"", "\"");
    if (text.starts_with('"')) text = text.substr(1, text.rfind('"') - 1);
    Result<Json> list = Json::Parse(text);
    if (!list) return Failure{list.Error()};
    PricingItemCollection sheet;
    for (const Json& item : (*list)["Items"].Items()) {
        auto& records = sheet.items[item["ItemName"].Text()];
        if (!records.empty()) continue;  // if a product is in the list twice, its first entry counts
        auto priced = Make<PricingItem>();
        priced->discountAmount = item["DiscountValue"].Text();
        priced->isOnSell = IsYes(item["OnSale"]);
        priced->isDiscounted = IsYes(item["IsDiscounted"]);
        priced->quantity = item["Quantity"].Int();
        priced->itemOrder = item["Order"].Int();
        for (int place = 11; place >= 1; --place) {
            std::string number = std::to_string(place), currency = item["Currency"]["Currency" + number].Text();
            if (!currency.empty()) priced->currencies.Set(currency, item["Price"]["Price" + number].Text());
            if (place <= 10) priced->extras.Set("Extra_" + number, item["Extra_" + number].Text());
        }
        records["0"] = priced;
    }
    return sheet;
}
