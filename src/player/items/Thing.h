#pragma once
#include <functional>

enum class eItemCategory : int;

// Identifies a type of counted item, such as a chip or a kit, by a category and two numbers, which `ItemNumbers`
// explains. A number that the category doesn't use is 0.
struct Thing {
    Thing() = default;
    template <class First, class Second = int>
    Thing(eItemCategory category, First a, Second b = Second()) : category(category), a(int(a)), b(int(b)) {
        DropUnused();
    }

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
