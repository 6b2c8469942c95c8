#include "player/pricing/PricingPlugin.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Loop.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/CryptoUtil.h"
#include "player/pricing/PricingTool.h"

namespace {

using PriceSheet = std::shared_ptr<PricingItemCollection>;

// A sheet with only changes may have no prices: it can also say to which groups the player belongs.
PriceSheet ReadSheet(const std::string& text, const char* from) {
    if (text.empty()) return nullptr;
    auto sheet = std::make_shared<PricingItemCollection>();
    if (auto read = ReadJson(text, *sheet); !read) return Log::Error("Prices", "{}: {}", from, read.Error()), nullptr;
    if (sheet->error) Log::Debug("Prices", "{} are told as an error", from);
    return sheet->IsValid() || (sheet->shouldMergeWithLocalData && !sheet->error) ? sheet : nullptr;
}

// The older and the newer pricing service have a file each, so that their prices aren't mixed up.
std::string KeptSheetPath() {
    return QVZuvioManager::GetQVPluginsDataFolderPath() +
           (PricingTool::Serves() ? "/item_data.bin" : "/items_data_v2.bin");
}
PriceSheet KeptSheet() { return ReadSheet(CryptoUtil::PlainFile(KeptSheetPath()), "the prices kept from the service"); }
PriceSheet ShippedSheet() {
    std::string path = "QuorvelGamesData/pricing_tool_data/pricing_data_android_v2";
    return ReadSheet(CryptoUtil::PlainText(Resources::Text(path)), "the shipped prices");
}

// Returns the sheet that counts: `offered` if it is good, otherwise `kept`, otherwise `shipped`. A sheet with only
// changes is merged with the known one.
PriceSheet ChooseSheet(PriceSheet offered, PriceSheet kept, PriceSheet shipped) {
    const PriceSheet known = kept ? kept : shipped;
    if (offered && offered->shouldMergeWithLocalData && known) {
        auto whole = std::make_shared<PricingItemCollection>(*known);  // a copy, because the known sheet may be in use
        whole->Merge(*offered);
        offered = whole;
    }
    return offered && offered->IsValid() ? offered : known;
}

}  // namespace

PricingPlugin& PricingPlugin::Instance() {
    static PricingPlugin plugin;
    static const bool resets = (engine::OnReset([] { plugin.refreshing_ = 0; }), true);
    (void)resets;
    return plugin;
}

void PricingPlugin::UseShipped() { sheet_ = ShippedSheet(); }

void PricingPlugin::RefreshPricingItems(int timeoutInSec) {
    ++refreshing_;
    PriceSheet kept = KeptSheet(), shipped = ShippedSheet();
    if (!sheet_) sheet_ = kept ? kept : shipped;
    Json request = Json::Object({{"gameId", ProjectManager::GetInstance().GameId()},
                                 {"deviceId", DeviceInfoManager::GetDeviceUniqueIdentifier()},
                                 {"serverItemVersion", kept ? kept->serverItemVersion : -1.0}});
    auto take = [=, this](const PriceSheet& offered) {
        PriceSheet chosen = ChooseSheet(offered, kept, shipped);
        sheet_ = chosen;
        --refreshing_;
        return offered && chosen && Files::Keep(KeptSheetPath(), CryptoUtil::EncryptData(PrintJson(*chosen)));
    };
    if (PricingTool::Serves()) return PricingTool::Fetch(bool(kept), timeoutInSec, take);
    // Reading a sheet takes only a few milliseconds, so it happens on the main thread.
    std::string address = ProjectManager::GetInstance().pricingToolUrl_v2 + "getItemData2.0";
    AskWebService(HttpRequest::PostJson(address, request.Print(), timeoutInSec),
                  [=](const std::string& told) { take(ReadSheet(told, "the service's prices")); });
}
