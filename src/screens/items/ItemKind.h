#pragma once
#include "screens/items/ItemLook.h"

enum class eItemCategory : int;

// The look and the texts of all items of one category, on every screen.
struct ItemKind {
    // Either one text for the whole category, or a function that makes it for an item.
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
    using Tile = ItemLook::eItemState;

    eItemCategory category;
    const char* key = "";  // text key, for functions that serve several categories
    Text icon = "Check";
    Text overlay{};
    Color (*color)(const ItemInfo&) = nullptr;
    // Constant texts are localisation keys. If `desc` is empty, the description has the title's key with "_desc".
    Text title{}, desc{};
    Text taught{};            // description for a robot that has learnt the skill already
    Text source = "Playing";  // part of the key of the text that says where to get the item: "k_SOURCE_Playing"
    ItemLook::InfoRow (*row)(const ItemInfo&) = nullptr;
    Tile tile = Tile::MAIN;
    const char* badge = "";  // small picture in the tile's corner
    eItemCategory filter{};
    int (*classOf)(const ItemInfo&) = nullptr;

    static const ItemKind& Of(eItemCategory category);
};
