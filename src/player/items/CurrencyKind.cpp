#include "player/items/CurrencyKind.h"

#include <algorithm>
#include <iterator>

#include "config/AccountBalancing.h"
#include "config/GameVariables.h"

using W = WALLET_DATA;
static constexpr CurrencyKind Kinds[] = {
    {eCurrency::Gold, "EpisodeEnd", "IconGold", &W::GoldInitial, &W::GoldMax, &W::GoldMax},
    {eCurrency::Cash, "Fight", "IconCash", &W::CashInitial, &W::CashMax, &W::CashMax, &W::GoldToCash},
    {eCurrency::Mettle, "METTLE", "IconCurrencyAlliance", &W::MettleInitial, &W::MettleMax, &W::LoyaltyMax,
     &W::GoldToMettle},
    {eCurrency::MatchChips, "MATCHCHIPS", "IconCurrencyVersus", &W::MatchChipsInitial, &W::MatchChipsMax,
     &W::RespectMax, &W::GoldToMatchChips},
    {eCurrency::Respect, "RESPECT", "IconRespect", &W::RespectInitial, &W::RespectMax, &W::RespectMax,
     &W::GoldToRespect},
    {eCurrency::Special, "SPECIAL", "IconSpecial", &W::SpecialInitial, &W::SpecialMax, nullptr, &W::GoldToSpecial},
    {eCurrency::Special2, "SPECIAL2", "IconSpecial2", &W::Special2Initial, &W::Special2Max, nullptr,
     &W::GoldToSpecial2}};
static_assert(std::ranges::equal(Currencies::All, Kinds, {}, {}, &CurrencyKind::currency),
              "each currency of Currencies::All needs a row here, in the same order");

const CurrencyKind* CurrencyKind::Find(eCurrency currency) {
    auto kind = std::ranges::find(Kinds, currency, &CurrencyKind::currency);
    return kind == std::end(Kinds) ? nullptr : kind;
}
std::int64_t CurrencyKind::Get(eCurrency currency, Value value, std::int64_t otherwise) {
    const CurrencyKind* kind = Find(currency);
    return kind && kind->*value ? GameVariables::Instance().PlayerWallet.*(kind->*value) : otherwise;
}
