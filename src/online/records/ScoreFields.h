#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

// Changes the score that the service calls `key`. Ignores unknown names. Include this header in sources only.
template <class Scores, class F>
void ChangeScoreField(const std::string& key, Scores& scores, F change) {
    static constexpr std::pair<std::string_view, std::string_view> wireNames[] = {{"active_wins", "aWins"},
                                                                                  {"active_losses", "aLosses"},
                                                                                  {"passive_wins", "pWins"},
                                                                                  {"passive_losses", "pLosses"}};
    std::string_view field = key;
    for (auto& [wire, own] : wireNames)
        if (wire == key) field = own;
        else if (own == key) return;  // the service doesn't use this name
    engine::ForEachField(scores, [&](std::string_view name, auto& member) {
        using Member = std::remove_cvref_t<decltype(member)>;
        if (name != field) return;
        if constexpr (std::is_same_v<Member, double>) member = change(member);
        if constexpr (std::is_same_v<Member, int>) member = int(std::clamp(change(member), -2e9, 2e9));
    });
}
template <class Scores>
void CopyScoreField(const std::string& key, double value, Scores& scores) {
    ChangeScoreField(key, scores, [=](double) { return value; });
}
// "+5" and "-5" change a score. Any other number is its new value.
template <class Scores>
void ChangeScoreFields(const OrderedMap<std::string, std::string>& changes, Scores& scores) {
    for (auto& [key, text] : changes) {
        bool isRelative = text.starts_with("+") || text.starts_with("-");
        const std::optional<double> value = engine::ReadDouble(text);
        if (!value) Log::Warn("Online", "{} can't become {}", key, text);
        else ChangeScoreField(key, scores, [=](double now) { return isRelative ? now + *value : *value; });
    }
}

// Turns "++5" into "+5" and "--5" into "-5". Some callers write a sign in front of a signed number.
inline void FoldSigns(OrderedMap<std::string, std::string>& changes) {
    for (auto& [name, value] : changes)
        for (const char* twice : {"--", "++"})
            if (value.starts_with(twice)) value = engine::Replace(value, twice, {twice, 1});
}

// Copies all scores that the service sent. "sum_x1" and "avg_x1" win over "x1".
template <class Scores>
void CopyScoreFields(const OrderedMap<std::string, double>& sent, Scores& scores) {
    OrderedMap<std::string, double> aggregated;
    for (auto& [key, value] : sent) {
        std::string plain = Trim(engine::Replace(engine::Replace(key, "sum_", ""), "avg_", ""));
        if (plain == key) CopyScoreField(key, value, scores);
        else aggregated[plain] = value;
    }
    for (auto& [key, value] : aggregated) CopyScoreField(key, value, scores);
}
