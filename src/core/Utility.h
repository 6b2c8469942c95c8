#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Text.h"

namespace engine {
class SceneObject;
}  // namespace engine
class ItemInfo;
class RewardItem;
enum class eItemCategory : int;

// Small helpers that every part of the game calls.
class Utility {
public:
    // --- reading names: the default for anything that is no such value
    // A name, any number, or several of them between commas, which are combined.
    template <NamedEnum E>
    static E ParseEnum(E fallback, std::string_view value) {
        int number = 0;
        return ReadEnum(EnumTableOf(fallback), value, number) ? E(number) : fallback;
    }
    // A name in any case of letters.
    template <NamedEnum E>
    static E EnumValue(E fallback, std::string_view value) {
        int number = 0;
        return FindEnum(EnumTableOf(fallback), value, number) ? E(number) : fallback;
    }

    // --- comparing
    static bool Equals(std::string_view a, std::string_view b);  // without case and white space around
    // -1, 0 or 1 for versions such as "1.20.3". What is no version counts as lower.
    static int CompareVersions(std::string_view a, std::string_view b);

    // --- time: "05:09"; whole hours are dropped
    static std::string getTimeMinAndSec(float seconds);

    // Between two places on the earth: in kilometres for 'K', nautical miles for 'N', else in miles.
    static double DistanceTo(double latitude1, double longitude1, double latitude2, double longitude2, char unit);

    // A shipped content file as it is, never the service's copy. Throws when it is missing.
    static std::string GetFileData(const std::string& path);

    // --- texts that only those with the key can read, as Base64
    static std::string Encrypt_Aes(std::string_view plainText, std::string_view key, std::string_view iv);
    static std::string Decrypt_Aes(std::string_view cipherText, std::string_view key, std::string_view iv);

    // --- items
    // What the store calls an item: "zelt2.boosts.xp_boost_1". "Invalid ..." for what it never sells.
    static std::string GetProductId(eItemCategory category, int subtype1, int subtype2 = -1);
    static std::string GetProductId(const ItemInfo& info);
    // Those that are certain, as copies, their quantities times the multiplier and cut to whole numbers.
    static std::vector<RewardItem> GenerateValidRewardList(const std::vector<RewardItem>& rewards, float multiplier);

    // --- scene objects. Searches go depth first and answer null when there is none.
    static engine::SceneObject* FindTransform(engine::SceneObject* parent, std::string_view name);  // itself first
    static engine::SceneObject* FindDeepChild(engine::SceneObject* parent, std::string_view name);  // in any case
    static std::string GetCompleteBoneNameInHierarchy(const engine::SceneObject& top, const engine::SceneObject& bone);

private:
    static bool ReadEnum(const engine::EnumTable& table, std::string_view text, int& number);
    static bool FindEnum(const engine::EnumTable& table, std::string_view text, int& number);
};
