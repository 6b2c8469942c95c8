#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include <glm/fwd.hpp>

#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace engine {
class Camera;
class SceneObject;
class UITexture;
struct Color;
}  // namespace engine
class CharacterDetails;
class ItemInfo;
class QV_Item;
class RewardItem;
enum class eCharacterNames : int;
enum class eItemCategory : int;
enum class eRankUpMaterialTypes : int;
enum class eTrainingTypes : int;

// Small helpers that every part of the game calls.
class Utility {
public:
    // --- reading texts: the default for anything that is no such value
    static int ParseStrToInt(std::string_view value, int fallback) { return ParseInt(value, fallback); }
    static std::int64_t ParseStrToInt64(std::string_view value, std::int64_t fallback) {
        return ParseLong(value, fallback);
    }
    static float ParseStrToFloat(std::string_view value, float fallback) { return ParseFloat(value, fallback); }
    static double ParseStrToDouble(std::string_view value, double fallback) { return ParseDouble(value, fallback); }
    static bool ParseStrToBool(std::string_view value, bool fallback) { return ParseBool(value, fallback); }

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
    template <class E>
    static E ToEnum(int number) {
        return E(number);
    }

    // --- comparing
    static bool Equals(std::string_view a, std::string_view b);          // without case and white space around
    static bool Contains(std::string_view text, std::string_view part);  // likewise
    template <class T>
    static bool ValueIsInBetween(T value, T min, T max) {
        return min < value && value < max;
    }
    template <class T>
    static bool ValueIsInBetweenInclusive(T value, T min, T max) {
        return min <= value && value <= max;
    }
    static bool isDigits(std::string_view text);
    static bool isImageUploadedOnServer(std::string_view imageSource) {
        return imageSource.find("http") != imageSource.npos;
    }
    // -1, 0 or 1 for versions such as "1.20.3". What is no version counts as lower.
    static int CompareVersions(std::string_view a, std::string_view b);

    // --- time: "05:09"; whole hours are dropped
    static std::string getTimeMinAndSec(float seconds);
    static std::string getTimeMin(float seconds);
    static std::string getTimeSec(float seconds);

    // --- chance
    template <class T>
    static void ShuffleList(std::vector<T>& list) {  // each with any: the order that seeded runs rely on
        int count = int(list.size());
        for (int i = 0; i < count; ++i)
            std::swap(list[std::size_t(i)], list[std::size_t(Random::Game.Range(0, count))]);
    }
    template <class Range>
    static float ChooseRandomValBetwRange(const Range& range) {
        return range.x + (range.y - range.x) * Random::Game.Value();
    }

    // Between two places on the earth: in kilometres for 'K', nautical miles for 'N', else in miles.
    static double DistanceTo(double latitude1, double longitude1, double latitude2, double longitude2, char unit);

    // A shipped content file as it is, never the service's copy. Throws when it is missing.
    static std::string GetFileData(const std::string& path);

    // --- texts that only those with the key can read, as Base64
    static std::string Encrypt_Aes(std::string_view plainText, std::string_view key, std::string_view iv);
    static std::string Decrypt_Aes(std::string_view cipherText, std::string_view key, std::string_view iv);

    // --- lines for the log that are silent until somebody looks for a fault
    static bool isDebugLogOn;
    static void ZELTDebugLog(std::string_view message);
    static void ZELTDebugWarning(std::string_view message);
    static void ZELTDebugLogError(std::string_view message);

    // --- items
    // What the store calls an item: "zelt2.boosts.xp_boost_1". "Invalid ..." for what it never sells.
    static std::string GetProductId(eItemCategory category, int subtype1, int subtype2 = -1);
    static std::string GetProductId(const ItemInfo& info);
    // Those that are certain, as copies, their quantities times the multiplier and cut to whole numbers.
    static std::vector<RewardItem> GenerateValidRewardList(const std::vector<RewardItem>& rewards, float multiplier);
    static ItemInfo GetItemInfoFromQVItem(const QV_Item& item);  // a gift as the service names it
    static eRankUpMaterialTypes GetRankUpMatFromTrainingType(eTrainingTypes type, const CharacterDetails& robot);
    static eTrainingTypes GetTrainingfromRankUpMat(eRankUpMaterialTypes material);

    // --- colours
    static engine::Color ColorConvert(float r, float g, float b, float a = 1);  // r, g, b of 255; a of 1
    static engine::Color ColorMultiply(const engine::Color& color, float factor);
    static engine::Color ColorHueShift(const engine::Color& color,
                                       float hue);  // the same colour in another hue, 0 to 1

    // --- scene objects. Searches go depth first and answer null when there is none.
    static engine::SceneObject* FindTransform(engine::SceneObject* parent, std::string_view name);  // itself first
    static engine::SceneObject* FindChild(engine::SceneObject* start, std::string_view name) {
        return FindTransform(start, name);
    }
    static engine::SceneObject* FindDeepChild(engine::SceneObject* parent, std::string_view name);  // in any case
    static void ChangeLayer(engine::SceneObject& object, int layer);              // with all active ones below
    static void ChangeLayersRecursively(engine::SceneObject& object, int layer);  // with all below
    static void HideTransform(engine::SceneObject& object, float zValue);         // moves it to that depth
    static void UnhideTransform(engine::SceneObject& object, float zValue) { HideTransform(object, zValue); }
    static void ResetLocalPosition(engine::SceneObject& object);
    static void ResetPosition(engine::SceneObject& object);
    static std::string GetCompleteBoneNameInHierarchy(const engine::SceneObject& top, const engine::SceneObject& bone);
    static void TextureRemove(engine::UITexture* picture);
    static void SetCharacterIcon(engine::UITexture& picture, eCharacterNames robot);

    // --- directions and boxes
    static glm::vec3 ProjectToPlane(const glm::vec3& v, const glm::vec3& normal);
    static glm::vec3 RotateToPlane(const glm::vec3& v, const glm::vec3& normal);  // with the length that v had
    static glm::vec3 RotateZ(const glm::vec3& point, const glm::vec3& centre, float radians);  // seen from above
    static std::vector<glm::vec3> GetBoundingBoxCorners(const glm::vec3& min, const glm::vec3& max);
    // Where an object's solid lies on the screen: its lowest and highest x and y.
    static void GetScreenBounds(const engine::Camera& camera, const engine::SceneObject& object, glm::vec2& min,
                                glm::vec2& max);

private:
    static bool ReadEnum(const engine::EnumTable& table, std::string_view text, int& number);
    static bool FindEnum(const engine::EnumTable& table, std::string_view text, int& number);
};
