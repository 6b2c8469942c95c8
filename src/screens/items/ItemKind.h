#pragma once
#include "screens/items/PanelMenuItemObject.h"

enum class eItemCategory : int;

// How the things of one category look and what they say, wherever one stands: a row each, in ItemKind.cpp. ItemLook
// reads them.
struct ItemKind {
    // The same for all things of the category, or told by the thing itself.
    struct Text {
        using Teller = std::string (*)(const ItemInfo&);
        const char* fixed = "";
        Teller of = nullptr;

        constexpr Text() = default;
        constexpr Text(const char* text) : fixed(text) {}
        template <class F>
        constexpr Text(F teller) requires std::is_convertible_v<F, Teller> : of(teller) {}
        explicit operator bool() const { return of || *fixed; }
        std::string operator()(const ItemInfo& info) const { return of ? of(info) : fixed; }
    };
    using Tile = PanelMenuItemObject::eItemState;

    eItemCategory category;
    const char* key = "";  // from which tellers that serve several categories make those of their texts
    Text icon = "Check";
    Text overlay{};  // lies on the icon, in the colour of the thing's class
    Color (*color)(const ItemInfo&) = nullptr;
    Text title{}, desc{};     // fixed ones are keys; without its own the description is the title's key and "_desc"
    Text taught{};            // the description for a robot that has it already
    Text source = "Playing";  // where the player gets it: "k_SOURCE_Playing"
    ItemLook::InfoRow (*row)(const ItemInfo&) = nullptr;  // below the tile's picture
    Tile tile = Tile::MAIN;
    const char* badge = "";                     // in the tile's corner
    eItemCategory filter{};                     // lists filter it as one of these
    int (*classOf)(const ItemInfo&) = nullptr;  // for the lists' filter by class

    static const ItemKind& Of(eItemCategory category);
};
