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

// What the makers hear of the game: what players do, and what it brings them. The game does not know that it is
// watched. Each source of this folder listens to the events that the game raises anyway, and writes down those of one
// topic: a name, and values in their places. Names, places and words are fixed: whoever evaluates them relies on them.
//
//   When(StoryEvents::OnRivalChosen, [](SquadInfo rival) {
//       Send("PVE_Select_Rival", {{0, Place()}, {1, Bars(rival.ID, rival.Rarity)}, {6, GetXPLevel()}});
//   });
namespace QVA {

// ---- when

extern bool BlockAllQVA;   // the makers want silence
extern bool BlockGameQVA;  // and no single steps of the guided fights
bool IsHeard();            // there is a game with a player
engine::Tracked& Listener();

// Hears that moment for as long as the program runs.
template <class... Args>
void When(const Event<Args...>& moment, std::type_identity_t<std::function<void(Args...)>> told, bool always = false) {
    const_cast<Event<Args...>&>(moment).Add(&Listener(), [told = std::move(told), always](Args... args) {
        if (IsHeard() && (always || !BlockAllQVA)) told(std::forward<Args>(args)...);
    });
}

// One a source: subscribes before the program begins.
struct Topic {
    explicit Topic(void (*listen)()) { listen(); }
};

// ---- what

// Enumerations go by their names, numbers in the "C" form. For yes and no each event has words of its own.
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

// Several values in one place: "12|250|40120". Nothing when all are empty.
std::string JoinBars(std::initializer_list<Value> values);
template <class... T>
std::string Bars(const T&... values) {
    return JoinBars({Value(values)...});
}
inline const char* YesNo(bool value) { return value ? "Yes" : "No"; }
inline const char* BoolEvaluator(bool value) { return value ? "YES" : "NO"; }

// An event has eleven places, a record of many values 26. They count from 0; those that nobody names stay empty. The
// game's version, the network and the time are no part of it: they never went along, and the file has its own clock.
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

// Money that goes along: which, how much, and what the player has now. The word that tells whether it came or went
// stands in the event's place for it, 10.
struct Money {
    eCurrency currency = eCurrency::None;
    Value amount = "";
    std::string word;
    std::int64_t balance = BalanceOf(currency);

    static std::int64_t BalanceOf(eCurrency currency);
    struct AsItWas {  // while it stands, that is the balance
        AsItWas(std::int64_t gold, std::int64_t cash);
        ~AsItWas();
    };
    static Money Free() { return {eCurrency::Max, -1, "", -1}; }  // three times "-1": a present in a buyer's place
};
Money Source(eCurrency currency, Value amount);
Money Sink(eCurrency currency, Value amount);

void Send(std::string_view name, const Places& places);
void Send(std::string_view name, Places places, const Money& money);
void SendText(std::string_view name, const std::string& text, const Money& money = {});  // in a form of its own

}  // namespace QVA
