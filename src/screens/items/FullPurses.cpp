#include "screens/items/FullPurses.h"

#include <utility>

#include "config/Localization.h"
#include "core/Currency.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardItem.h"
#include "ui/PopupManager.h"

namespace {

using Purse = std::pair<eCurrency, int /*what comes*/>;

std::vector<Purse> Overflowing(const std::vector<RewardItem>& items) {
    engine::OrderedMap<int, int> sums;
    for (const RewardItem& item : items)
        if (item.IsMoney()) sums[item.m_subType1] += item.m_quantity;
    std::vector<Purse> full;
    for (auto& [currency, sum] : sums)
        if (!PlayerData::Instance->m_wallet->GetCanCredit(eCurrency(currency), sum))
            full.emplace_back(eCurrency(currency), sum);
    return full;
}

void AskForEach(std::vector<Purse> full, const Callback<>& take) {
    if (full.empty()) return take();
    const Purse purse = full.front();
    full.erase(full.begin());
    std::string name = Localize("k_CURRENCY_" + ToUpper(NameOf(purse.first)));
    PopupManager::Ask("PanelPopupYesNo", "CurrencyFull",
                      {.title = ToUpper(Localize("k_POP_CURRENCY_MAX_TITLE", name)),
                       .body = Localize(Currency::GetMaxedString(purse.first), name, name),
                       .closeButton = true,
                       .tellsBackKey = true},
                      [=](const std::string&, PopupButtonClick button, PopUpBase*) {
                          if (button != PopupButtonClick::CloseButtonClick) PopupManager::Instance->DeactivatePopup();
                          const bool agrees = button == PopupButtonClick::RightButtonClick;
                          EconomyEvents::OnOverflowAnswered(purse.first, purse.second, agrees);
                          if (agrees) AskForEach(full, take);
                      });
}

}  // namespace

void FullPurses::Ask(const std::vector<RewardItem>& items, const Callback<>& take) {
    AskForEach(Overflowing(items), take);
}
