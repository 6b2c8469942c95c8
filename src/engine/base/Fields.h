#pragma once
#include <algorithm>
#include <array>
#include <concepts>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

// A record lists its fields once. JSON, save texts, deep copies and comparisons are made from that list.
//
//   struct CoolDownCost {
//       int CooldownTime = 240;
//       float CooldownCostAmountPerMinute = 0.5f;
//       FIELDS(CooldownTime, CooldownCostAmountPerMinute)
//   };
//
// The list must be complete and in the order of declaration: the compiler finds most mistakes by the record's size.
// FIELDS_OF(Base, ...) adds to the list of a base class. To leave out members, use FIELDS_SOME or FIELDS_SOME_OF.
// If a field's name is also a C++ keyword, add an underscore: the name as text drops it. If JSON has another name for a
// field, write it in front: FIELDS(id, CALLED(image_url) picUrl).
#define FIELDS_LIST_(complete, Base, text, ...)         \
    using FieldsBase = Base;                            \
    static constexpr bool FieldsComplete = complete;    \
    static constexpr std::string_view FieldText = text; \
    template <class V>                                  \
    void VisitOwnFields(V&& visit) {                    \
        visit(__VA_ARGS__);                             \
    }                                                   \
    template <class V>                                  \
    void VisitOwnFields(V&& visit) const {              \
        visit(__VA_ARGS__);                             \
    }
#define FIELDS(...) FIELDS_LIST_(true, void, #__VA_ARGS__, __VA_ARGS__)
#define FIELDS_OF(Base, ...) FIELDS_LIST_(true, Base, #__VA_ARGS__, __VA_ARGS__)
#define FIELDS_SOME(...) FIELDS_LIST_(false, void, #__VA_ARGS__, __VA_ARGS__)
#define FIELDS_SOME_OF(Base, ...) FIELDS_LIST_(false, Base, #__VA_ARGS__, __VA_ARGS__)
#define CALLED(name)

namespace engine {

template <class T>
concept Record = requires {
    std::remove_cvref_t<T>::FieldText;
};

namespace fields {

consteval std::size_t Count(std::string_view text) {
    std::size_t count = text.empty() ? 0 : 1;
    for (char c : text) count += c == ',';
    return count;
}

template <class T>
consteval auto Names() {
    constexpr std::string_view text = T::FieldText;
    std::array<std::string_view, Count(text)> names{};
    std::size_t at = 0;
    for (auto& name : names) {
        at = std::min(text.find_first_not_of(" ,", at), text.size());
        constexpr std::string_view called = "CALLED(";
        const bool hasOther = text.substr(at).starts_with(called);
        if (hasOther) at += called.size();
        name = text.substr(at, text.find_first_of(hasOther ? ")" : " ,", at) - at);
        if (!hasOther && name.size() > 1 && name.back() == '_') name.remove_suffix(1);
        at = text.find(',', at);
    }
    return names;
}
template <class T>
inline constexpr auto names = Names<T>();

constexpr std::size_t RoundUp(std::size_t at, std::size_t align) { return (at + align - 1) / align * align; }

template <class... M>
constexpr std::size_t EndAfter(std::size_t at) {
    ((at = RoundUp(at, alignof(M)) + sizeof(M)), ...);
    return at;
}

// Derived fields may begin inside the padding at the end of the base class, so each possible start is tried.
template <class T, class... M>
consteval bool IsComplete() {
    if constexpr (!T::FieldsComplete) {
        return true;
    } else if constexpr (std::is_void_v<typename T::FieldsBase>) {
        return RoundUp(EndAfter<M...>(std::is_polymorphic_v<T> ? sizeof(void*) : 0), alignof(T)) == sizeof(T);
    } else {
        constexpr std::size_t base = sizeof(typename T::FieldsBase);
        for (std::size_t padding = 0; padding < alignof(typename T::FieldsBase); ++padding)
            if (RoundUp(EndAfter<M...>(base - padding), alignof(T)) == sizeof(T)) return true;
        return std::is_empty_v<typename T::FieldsBase>;
    }
}

}  // namespace fields

// Calls visit(name, value) for each field, those of the base classes first.
template <class T, class V>
void ForEachField(T& record, V&& visit) {
    using Plain = std::remove_const_t<T>;
    using Base = typename Plain::FieldsBase;
    if constexpr (!std::is_void_v<Base>)
        ForEachField(static_cast<std::conditional_t<std::is_const_v<T>, const Base&, Base&>>(record), visit);
    record.VisitOwnFields([&]<class... M>(M&... members) {
        static_assert(sizeof...(M) == fields::names<Plain>.size());
        static_assert(fields::IsComplete<Plain, std::remove_const_t<M>...>(),
                      "a member is missing in FIELDS, or stands in another order there");
        std::size_t index = 0;
        (visit(fields::names<Plain>[index++], members), ...);
    });
}

// Replaces what the record's `Ptr` members share with other records by copies of its own.
template <class T>
void Unshare(T& value);

template <class T>
Ptr<T> Clone(const Ptr<T>& record) {
    if (!record) return {};
    if constexpr (requires {
                      { record->Copy() } -> std::convertible_to<Ptr<T>>;
                  }) {
        return record->Copy();
    } else {
        static_assert(!std::is_polymorphic_v<T> || std::is_final_v<T> || Record<T>,
                      "give it a virtual Ptr<T> Copy() const");
        auto copy = Make<T>(*record);
        Unshare(*copy);
        return copy;
    }
}
template <Record T>
T Clone(const T& record) {
    T copy = record;
    Unshare(copy);
    return copy;
}

namespace fields {
template <class T>
struct IsPtr : std::false_type {};
template <class T>
struct IsPtr<Ptr<T>> : std::true_type {};
template <class T>
concept Sequence = requires(T& t) {
    t.begin();
    t.end();
}
&&!std::convertible_to<T, std::string_view>;
template <class T>
concept Pair = requires(T& t) {
    t.first;
    t.second;
};
}  // namespace fields

template <class T>
void Unshare(T& value) {
    if constexpr (fields::IsPtr<T>::value) value = Clone(value);
    else if constexpr (Record<T>) ForEachField(value, [](std::string_view, auto& member) { Unshare(member); });
    else if constexpr (fields::Pair<T>) Unshare(value.second);
    else if constexpr (fields::Sequence<T> && !std::same_as<T, std::vector<bool>>) {
        for (auto& item : value)
            if constexpr (!std::is_const_v<std::remove_reference_t<decltype(item)>>) Unshare(item);
    }
}

// Compares field by field. `Ptr` members are equal if the records that they point to are.
template <class T>
bool SameFields(const T& a, const T& b);

namespace fields {
template <class T>
bool Same(const T& a, const T& b) {
    if constexpr (IsPtr<T>::value) return bool(a) == bool(b) && (!a || a == b || Same(*a, *b));
    else if constexpr (Record<T>) return SameFields(a, b);
    else if constexpr (Pair<T>) return a.first == b.first && Same(a.second, b.second);
    else if constexpr (Sequence<T>) {
        if (a.size() != b.size()) return false;
        auto other = b.begin();
        for (const auto& item : a)
            if (!Same(item, static_cast<const std::remove_cvref_t<decltype(item)>&>(*other++))) return false;
        return true;
    } else return a == b;
}
}  // namespace fields

// Calls visit(field, the other record's field) for each field.
template <class R, class T, class V>
void ForBothFields(R& record, const T& other, V&& visit) {
    std::vector<const void*> others;
    ForEachField(other, [&](std::string_view, const auto& value) { others.push_back(&value); });
    std::size_t index = 0;
    ForEachField(record, [&]<class M>(std::string_view, M& value) {
        visit(value, *static_cast<const std::remove_const_t<M>*>(others[index++]));
    });
}

template <class T>
bool SameFields(const T& a, const T& b) {
    bool same = true;
    ForBothFields(a, b, [&](const auto& value, const auto& other) { same = same && fields::Same(value, other); });
    return same;
}

// Takes from `other` what is empty, false or 0 in `record`.
template <class T>
void FillGaps(T& record, const T& other) {
    ForBothFields(record, other, []<class M>(M& value, const M& known) {
        if (value == M{}) value = known;
    });
}

}  // namespace engine

using engine::Clone;
using engine::ForEachField;
using engine::SameFields;
