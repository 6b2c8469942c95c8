#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Enumerations that know their names, for names are data here: resource paths, product ids, localisation keys.
//
//   ENUM(eRarity, NONE = -1, STAR_1, STAR_2, MAX = STAR_2 + 6)     at namespace scope
//   MEMBER_ENUM(State, NULL_, RUNNING)                             inside a class
//
// A member named like a macro or a C++ word takes a trailing underscore, which its text name has not.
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
    EnumTable(EnumTable&&) = default;  // the names point into the members' own texts, which only a move keeps
    const std::vector<Member>& Members() const { return members_; }
    const Member* Find(int value) const;  // the first member of that value
    const Member* Find(std::string_view name) const;

private:
    std::vector<Member> members_;
    std::unordered_map<int, std::size_t> byValue_;
    std::unordered_map<std::string_view, std::size_t> byName_;
};

// Stands in for the enumerators: the list is declared once more as variables of this type, which record their values.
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

// Empty for a value that is no member.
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

// A member's name or any whole number. Several names give the fallback, since no enumeration here is a set.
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
