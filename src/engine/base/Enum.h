#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Enumerations that know the names of their members. The game's data use these names: in resource paths, product ids
// and localisation keys.
//
//   ENUM(eRarity, NONE = -1, STAR_1, STAR_2, MAX = STAR_2 + 6)     at namespace scope
//   MEMBER_ENUM(State, NULL_, RUNNING)                             inside a class
//
// If a member's name is also a macro or a C++ keyword, add an underscore: the name as text drops it.
#define ENUM(Name, ...)                    \
    enum class Name : int { __VA_ARGS__ }; \
    ENUM_TABLE_(inline, Name, __VA_ARGS__)
#define MEMBER_ENUM(Name, ...)             \
    enum class Name : int { __VA_ARGS__ }; \
    ENUM_TABLE_(friend, Name, __VA_ARGS__)
#define ENUM_TABLE_(scope, Name, ...)                           \
    scope const ::engine::EnumTable& EnumTableOf(Name) {        \
        static const ::engine::EnumTable table = [] {           \
            ::engine::EnumCounter::Begin();                     \
            [[maybe_unused]] ::engine::EnumCounter __VA_ARGS__; \
            return ::engine::EnumCounter::End(#__VA_ARGS__);    \
        }();                                                    \
        return table;                                           \
    }

namespace engine {

class EnumTable {
public:
    struct Member {
        std::string name;
        int value;
    };

    explicit EnumTable(std::vector<Member> members);
    // The maps point into the members' names. Moving the table keeps them in place, copying would not.
    EnumTable(EnumTable&&) = default;
    const std::vector<Member>& Members() const { return members_; }
    const Member* Find(int value) const;  // the first member with this value, or null
    const Member* Find(std::string_view name) const;

private:
    std::vector<Member> members_;
    std::unordered_map<int, std::size_t> byValue_;
    std::unordered_map<std::string_view, std::size_t> byName_;
};

// `ENUM` declares the members a second time, as variables of this type, and each variable records its value.
class EnumCounter {
public:
    EnumCounter();
    EnumCounter(long long value);
    EnumCounter(const EnumCounter& other) : EnumCounter(other.value_) {}
    operator int() const { return int(value_); }

    static void Begin();
    static EnumTable End(std::string_view names);

private:
    long long value_;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    EnumTableOf(e);
};

template <class E>
constexpr int Number(E value) requires std::is_enum_v<E> {
    return int(value);
}

// Returns an empty text if the value is not a member.
template <NamedEnum E>
std::string_view NameOf(E value) {
    const EnumTable::Member* member = EnumTableOf(value).Find(int(value));
    return member ? std::string_view(member->name) : std::string_view();
}
template <NamedEnum E>
bool IsDefined(E value) {
    return EnumTableOf(value).Find(int(value));
}

bool ParseEnumNumber(std::string_view text, int& number);

// Reads a member's name or a whole number. Any other text gives `fallback`.
template <NamedEnum E>
E ParseEnum(std::string_view text, E fallback = E{}) {
    if (const EnumTable::Member* member = EnumTableOf(fallback).Find(text)) return E(member->value);
    int number = 0;
    return ParseEnumNumber(text, number) ? E(number) : fallback;
}

template <NamedEnum E>
const std::vector<E>& EnumValues() {
    static const std::vector<E> values = [] {
        std::vector<E> list;
        for (auto& member : EnumTableOf(E{}).Members()) list.push_back(E(member.value));
        return list;
    }();
    return values;
}

}  // namespace engine

using engine::EnumValues;
using engine::IsDefined;
using engine::NamedEnum;
using engine::NameOf;
using engine::Number;
using engine::ParseEnum;
