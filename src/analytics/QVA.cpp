#include "analytics/QVA.h"

#include "hub/GameManager.h"
#include "platform/manager/QVPluginsCPPManager.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "progression/PlayerProgressionData.h"

namespace QVA {

bool BlockAllQVA = false, BlockGameQVA = true;

engine::Tracked& Listener() {
    struct Ear : engine::Tracked {};
    static Ear* ear = new Ear;  // never deleted, because some events are raised while the program ends
    return *ear;
}

bool IsHeard() { return PlayerData::Instance && PlayerProgressionData::Instance && GameManager::Instance; }

std::string JoinBars(std::initializer_list<Value> values) {
    std::string text;
    bool isEmpty = true;
    for (const Value& value : values) {
        if (&value != values.begin()) text += '|';
        text += value.Text();
        isEmpty &= value.Text().empty();
    }
    return isEmpty ? "" : text;
}

// Balances of gold and cash that are reported in place of the present ones.
static std::optional<std::pair<std::int64_t, std::int64_t>> earlier;
Money::AsItWas::AsItWas(std::int64_t gold, std::int64_t cash) { earlier = {gold, cash}; }
Money::AsItWas::~AsItWas() { earlier.reset(); }

std::int64_t Money::BalanceOf(eCurrency currency) {
    if (earlier && currency == eCurrency::Gold) return earlier->first;
    if (earlier && currency == eCurrency::Cash) return earlier->second;
    const PlayerData* player = PlayerData::Instance;
    return player ? player->m_wallet->Balance(currency) : 0;
}
Money Source(eCurrency currency, Value amount) { return {currency, std::move(amount), "Source"}; }
Money Sink(eCurrency currency, Value amount) { return {currency, std::move(amount), "Sink"}; }

void SendText(std::string_view name, const std::string& text, const Money& money) {
    bool moves = money.currency != eCurrency::None || !money.amount.Text().empty();
    bool isFree = money.currency == eCurrency::Max && money.balance < 0;
    bool isReal = money.currency == eCurrency::InApp && money.amount.Text().empty();  // a price in the platform's store
    QVPluginsCPPManager::SendQVAEvent(std::string(name), text,
                                      !moves             ? ""
                                      : isFree || isReal ? "-1"
                                                         : std::to_string(Number(money.currency)),
                                      money.amount.Text(), moves && !isReal ? std::to_string(money.balance) : "");
}
void Send(std::string_view name, const Places& places) { SendText(name, places.Text()); }
void Send(std::string_view name, Places places, const Money& money) {
    if (!money.word.empty()) places.Set(10, money.word);
    SendText(name, places.Text(), money);
}

}  // namespace QVA
