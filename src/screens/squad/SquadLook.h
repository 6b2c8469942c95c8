#pragma once
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"

ENUM(eSquadState, NONE = -1, ALL, INFO, INFO_TAG, SELECT, DEFENSE, PROGRESS, HIDDEN, INACTIVE)

class CharacterDetails;
enum class eFightGender : int;
enum class eCharacterColors : int;
enum class eMoveGender : int;
enum class eRankUpMaterialTypes : int;
enum class eRarity : int;
enum class eShowType : int;
struct SquadInfo;

// How a robot is drawn wherever one stands: its rarity's frame and stars, its class's emblem and colour. The character
// card derives from it. `list`: the large card of lists.
struct SquadLook {
    static constexpr const char *SPRITE_STAR = "SquadStar", *SPRITE_STAR_OVERDRIVE = "SquadStarOverdrive",
                                *SPRITE_HERO = "StarHero", *SPRITE_HERO_OVERDRIVE = "StarHeroOverdrive",
                                *SPRITE_RISING = "RisingStar", *SPRITE_RISING_OVERDRIVE = "RisingStarOverdrive";

    static int GetStars(eRarity rarity);  // 0: an emblem in their place
    static std::string GetCharacterFrame(eRarity rarity, bool list);
    static Color GetCharacterFrameColor(eRarity rarity, bool inactive);
    static bool HasFrameSheen(eRarity rarity);                     // a light runs over the frames of the strongest
    static std::string GetSelectFrame(eRarity rarity, bool list);  // around a chosen card: all are of one size
    static std::string Portrait(const std::string& name);          // the picture of that name
    static std::string Portrait(const SquadInfo& robot);  // in what he wears; of nobody when there is no such robot
    static std::string GetRaritySprite(eRarity rarity, bool overdrive);
    static std::string GetRaritySprite(const CharacterDetails& robot);  // blue for an overdriven one
    static std::string GetTypeSprite(eCharacterColors type);
    static std::string GetTypeSprite(eRankUpMaterialTypes type);
    static Color GetTypeColor(eCharacterColors type);
    static Color GetTypeColor(eRankUpMaterialTypes type);
    static std::string GetGenderSprite(eMoveGender gender);
    static std::string GetGenderSprite(eFightGender fighters);
    static std::string GetGenderSprite(const CharacterDetails& robot);
    static std::string GetShowSprite(eShowType type);
    static int GetRating(float rating);                                 // as every page writes it
    static int GetRating(const CharacterDetails& robot, float rating);  // of a giant what his health is worth, too
};
