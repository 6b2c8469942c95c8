#pragma once
#include <cstdint>
#include <string>

#include "characters/CharacterTypes.h"
#include "economy/BoostTypes.h"
#include "economy/ItemInfo.h"
#include "engine/base/Color.h"

class Gacha;
namespace engine {
class UISprite;
}

// How a thing that can be given looks and what it is called, wherever one stands. Items are told by their category and
// two sub-types. What has no picture of its own shows a check mark; what has no name, none.
struct ItemLook {
    struct InfoRow {
        std::string text, icon;  // no text: the row is hidden
    };

    static std::string GetIcon(eItemCategory category, int subType1, int subType2);
    static Color GetIconColor(eItemCategory category, int subType1, int subType2);
    static std::string GetIconOverlay(eItemCategory category, int subType1, int subType2);  // coloured like the class
    static std::string GetCurrencyIcon(eCurrency type, bool small);
    static void ShowCase(engine::UISprite& sprite, engine::UISprite* mark, const Gacha& loot);  // mark: what is in it

    static std::string GetTitle(const ItemInfo& info) { return GetTitle(info.Item, info.Subtype1, info.Subtype2); }
    static std::string GetTitle(eItemCategory category, int subType1, int subType2);
    static std::string GetDesc(const ItemInfo& info, bool taught = false);  // taught: for a robot that has it already
    static std::string GetSource(const ItemInfo& info);                     // where the player gets it
    static InfoRow GetInfoRow(const ItemInfo& info);                        // what a tile tells below its picture
    static std::string GetTier(eTierType tier);
    static std::string GetRewardBoxTier(eRewardBoxTier tier);
    static std::string GetTimer(std::int64_t seconds);  // "25:01:01": hours, minutes, seconds
};
