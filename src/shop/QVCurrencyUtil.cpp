/*
 * Keeps a table of exchange rates in a file and converts prices with it. Initialize asks the
 * service for new rates, and KeepCurrencyTable merges the answer into the file and notes the time.
 * GetPriceInUSD reads the file again for each foreign price, so new rates count as soon as they
 * are written.
 */
#include "shop/QVCurrencyUtil.h"

#include <algorithm>
#include <vector>

#include "core/GameClock.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"

namespace {

constexpr const char* UpdatedKey = "QV_CURRENCY_LAST_UPDATED_TIME";

struct CurrencyData {
    std::string name, currencySymbol, currencyCode, countryCode;
    double amount = 0;  // how much of this currency one US dollar is worth
    FIELDS(name, currencySymbol, currencyCode, countryCode, amount)
};
using CurrencyTable = std::vector<CurrencyData>;

std::string CurrencyTablePath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/currency_data.txt"; }

// A file that is missing or can't be parsed gives an empty table, which makes Initialize ask the
// service.
CurrencyTable KnownCurrencies() { return FromJson<CurrencyTable>(Files::Read(CurrencyTablePath()).Or({})).Or({}); }

// Updates the stored table of currencies. Those that the new table lacks stay.
void KeepCurrencyTable(const std::string& text) {
    Result<CurrencyTable> told = FromJson<CurrencyTable>(text);
    // On failure the file and the stored time stay as they were, so the next Initialize asks
    // again. An empty answer isn't worth a warning.
    if (!told) return text.empty() ? void() : Log::Warn("Currencies", "{}", told.Error());
    CurrencyTable table = KnownCurrencies();
    for (const CurrencyData& currency : *told) {
        // Removing the old entry first keeps one entry per code. If the answer names a code twice,
        // the later one wins.
        std::erase_if(table, [&](auto& known) { return known.currencyCode == currency.currencyCode; });
        table.push_back(currency);
    }
    Files::Keep(CurrencyTablePath(), engine::PrintJson(table));
    QVPlayerPref::SetString(UpdatedKey, std::to_string(GameClock::Seconds() * 1000));
}

}  // namespace

void QVCurrencyUtil::Initialize() {
    std::int64_t updated = ParseLong(QVPlayerPref::GetString(UpdatedKey)) / 1000;
    // 86400 seconds are one day. An empty table is asked for even if the stored time is recent.
    if (GameClock::Seconds() - GameClock::Past(updated) < 86400 && !KnownCurrencies().empty()) return;
    AskWebService(HttpRequest::Get(ProjectManager::GetInstance().currencyUrl), &KeepCurrencyTable);
}

double QVCurrencyUtil::GetPriceInUSD(double priceInLocalCurrency, const std::string& currencyCode) {
    if (currencyCode == "USD") return priceInLocalCurrency;
    const CurrencyTable table = KnownCurrencies();
    auto found = std::ranges::find(table, currencyCode, &CurrencyData::currencyCode);
    // At 4 units to the dollar, a price of 10 becomes 2.5. An entry without an amount has 0 and
    // must not be divided by.
    if (found != table.end() && found->amount > 0) return priceInLocalCurrency / found->amount;
    Log::Warn("Currencies", "nobody says what a {} is worth", currencyCode.empty() ? "null" : currencyCode);
    return 0;
}
