#pragma once
#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/Text.h"

// Reports for the developers about what players do and what it brings them. A report has a name, and values in numbered
// places. Names and places must not change, because scripts rely on them.
//
//   When(PlayerTeamSystem::OnTeamSelectedEvent, [] { Send("Choose_Faction", {{0, GetShowTypeString()}}); });
namespace QVA {

extern bool BlockAllQVA;   // the developers have switched off all reports but those that are sent `always`
extern bool BlockGameQVA;  // no reports about single steps of lessons, unless the developers want them
bool IsHeard();
engine::Tracked& Listener();

// Calls `told` whenever the event is raised. With `always`, even if reports are switched off.
template <class... Args>
void When(const Event<Args...>& moment, std::type_identity_t<std::function<void(Args...)>> told, bool always = false) {
    const_cast<Event<Args...>&>(moment).Add(&Listener(), [told = std::move(told), always](Args... args) {
        if (IsHeard() && (always || !BlockAllQVA)) told(std::forward<Args>(args)...);
    });
}

// A group of reports. Each one is a global object, whose function subscribes to events before `main`.
struct Topic {
    explicit Topic(void (*listen)()) { listen(); }
};

// A value as text: enumerations by their names, and fractions with a point, such as "0.5".
class Value {
public:
    Value(std::string text) : text_(std::move(text)) {}
    Value(std::string_view text) : text_(text) {}
    Value(const char* text) : text_(text) {}
    template <class T>
    Value(T number) requires(std::is_arithmetic_v<T> && !std::same_as<T, bool>) : text_(NumberText(number)) {}
    template <NamedEnum E>
    Value(E value) : text_(IsDefined(value) ? std::string(NameOf(value)) : std::to_string(int(value))) {}
    const std::string& Text() const { return text_; }

private:
    std::string text_;
};

// Joins several values in one place: "12|250|40120". Empty if all values are empty.
std::string JoinBars(std::initializer_list<Value> values);
template <class... T>
std::string Bars(const T&... values) {
    return JoinBars({Value(values)...});
}
inline const char* YesNo(bool value) { return value ? "Yes" : "No"; }
inline const char* BoolEvaluator(bool value) { return value ? "YES" : "NO"; }

// The values of a report, usually 11, or 26 in a large one (`Record`). They count from 0, and places without a value
// stay empty.
class Places {
public:
    static constexpr int Record = 26;

    Places(std::initializer_list<std::pair<int, Value>> values, int count = 11) : values_(std::size_t(count)) {
        for (auto& [place, value] : values) Set(place, value);
    }
    Places& Set(int place, const Value& value) {
        values_.at(std::size_t(place)) = value.Text();
        return *this;
    }
    const std::string& At(int place) const { return values_.at(std::size_t(place)); }
    std::string Text() const { return Join(values_, ";"); }

private:
    std::vector<std::string> values_;
};

// Money in a report. `word` says whether the player got it or paid it. `Send` puts the word in place 10.
struct Money {
    eCurrency currency = eCurrency::None;
    Value amount = "";
    std::string word;
    std::int64_t balance = BalanceOf(currency);

    static std::int64_t BalanceOf(eCurrency currency);
    struct AsItWas {  // as long as the object exists, these are the reported balances
        AsItWas(std::int64_t gold, std::int64_t cash);
        ~AsItWas();
    };
    // Reported as "-1" in all three fields about money: a gift in a report about purchases.
    static Money Free() { return {eCurrency::Max, -1, "", -1}; }
};
Money Source(eCurrency currency, Value amount);
Money Sink(eCurrency currency, Value amount);

void Send(std::string_view name, const Places& places);
void Send(std::string_view name, Places places, const Money& money);
void SendText(std::string_view name, const std::string& text, const Money& money = {});

}  // namespace QVA
