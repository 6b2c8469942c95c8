#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "player/items/ItemInfo.h"
#include "player/items/LootPicture.h"

enum class eCurrency : int;
enum class eEnergyMode : int;
enum class eRewardBoxTier : int;
enum class eTierType : int;
namespace engine {
class UISprite;
class UITexture;
}  // namespace engine

// How a thing that can be given looks and what it is called, wherever one stands. What has no picture of its own shows
// a check mark; what has no name, none.
struct ItemLook {
    struct InfoRow {
        std::string text, icon;  // no text: the row is hidden
    };

    static std::string GetIcon(const ItemInfo& info);
    static std::string GetPortrait(
        const ItemInfo& info);  // of a robot, or of one in the outfit; empty for other things
    static Color GetIconColor(const ItemInfo& info);
    static std::string GetIconOverlay(const ItemInfo& info);  // coloured like the class
    static std::string GetCurrencyIcon(eCurrency type, bool small);
    static const char* GetEnergyIcon(eEnergyMode energy);
    // As its icon, or a robot's portrait, or a case with its mark: whichever fits is shown.
    static void Show(const ItemInfo& info, engine::UISprite& icon, engine::UISprite& mark, engine::UITexture& portrait);
    // mark: where the layout has a place for it.
    static void ShowLoot(engine::UISprite& sprite, engine::UISprite* mark, const LootPicture& picture,
                         const Color& tint = Color::White);

    static std::string GetTitle(const ItemInfo& info);
    static std::string GetDesc(const ItemInfo& info, bool taught = false);  // taught: for a robot that has it already
    static bool IsForAlliances(const ItemInfo& info);                       // of no use to a player without one
    static std::string GetSource(const ItemInfo& info);                     // where the player gets it
    static InfoRow GetInfoRow(const ItemInfo& info);                        // what a tile tells below its picture
    static std::string GetTier(eTierType tier);
    static std::string GetRewardBoxTier(eRewardBoxTier tier);
    static std::string GetContents(const std::vector<ItemInfo>& possible);  // what one gets of them
    static std::string GetPage(int page, int pages);    // of a case's contents; empty: all are seen at once
    static std::string GetTimer(std::int64_t seconds);  // "25:01:01": hours, minutes, seconds
};
