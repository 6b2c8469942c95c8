#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "player/items/ItemInfo.h"
#include "player/items/LootPicture.h"

class Gacha;
enum class eCurrency : int;
enum class eEnergyMode : int;
enum class eRewardBoxTier : int;
enum class eTierType : int;
namespace engine {
class UISprite;
class UITexture;
}  // namespace engine

// How an item looks and what it is called, on every screen.
struct ItemLook {
    enum class eItemState { MAIN, CHARACTER, LOOT };
    struct InfoRow {
        std::string text, icon;  // the line below an item's picture; hidden if `text` is empty
    };

    static std::string GetIcon(const ItemInfo& info);
    // The picture of a robot, or of an outfit on a robot. Empty for other items.
    static std::string GetPortrait(const ItemInfo& info);
    static Color GetIconColor(const ItemInfo& info);
    // A second picture that is drawn over the icon, and doesn't take the icon's colour. Empty if there is none.
    static std::string GetIconOverlay(const ItemInfo& info);
    static std::string GetCurrencyIcon(eCurrency type, bool small);
    static const char* GetEnergyIcon(eEnergyMode energy);
    static void Show(const ItemInfo& info, engine::UISprite& icon, engine::UISprite& mark, engine::UITexture& portrait);
    // Shows the picture of a loot case, whose layers lie over each other. `mark` is the sprite for the middle layer, or
    // null if the layout has none.
    static void ShowLoot(engine::UISprite& sprite, engine::UISprite* mark, const LootPicture& picture,
                         const Color& tint = Color::White);

    static std::string GetTitle(const ItemInfo& info);
    // `taught`: the text for a robot that has already learnt a part of the skill.
    static std::string GetDesc(const ItemInfo& info, bool taught = false);
    // Whether this is a kit or refill that only helps members of an alliance.
    static bool IsForAlliances(const ItemInfo& info);
    static std::string GetSource(const ItemInfo& info);
    static InfoRow GetInfoRow(const ItemInfo& info);
    static std::string GetTier(eTierType tier);
    static std::string GetRewardBoxTier(eRewardBoxTier tier);
    // The heading above the possible contents of a loot case, such as "One of 5 prizes".
    static std::string GetContents(const Gacha& gacha, const std::vector<ItemInfo>& possible);
    // Number of the page and of all pages, such as "2/3"; empty if there is only one.
    static std::string GetPage(int page, int pages);
    static std::string GetTimer(std::int64_t seconds);  // "25:01:01": hours, minutes, seconds
};
