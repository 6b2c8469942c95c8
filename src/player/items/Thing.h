#pragma once
#include <functional>

class ItemInfo;
enum class eItemCategory : int;

// The name of something that is held by the unit: a category and two numbers, whose meaning ItemNumbers tells. A
// number that the category has no use for is 0, so that the same thing always has the same name.
struct Thing {
    Thing() = default;
    template <class First, class Second = int>
    Thing(eItemCategory category, First a, Second b = Second()) : category(category), a(int(a)), b(int(b)) {
        DropUnused();
    }
    Thing(const ItemInfo& item);

    eItemCategory category{};
    int a = 0, b = 0;
    bool operator==(const Thing&) const = default;

private:
    void DropUnused();
};

template <>
struct std::hash<Thing> {
    std::size_t operator()(const Thing& thing) const noexcept {
        return std::size_t(int(thing.category) * 65536 + thing.a * 256 + thing.b);
    }
};
