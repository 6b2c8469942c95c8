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

// The icons, frames and colours with which all pages draw robots. If a parameter `list` is true, the frame is for the
// large cards in lists.
struct SquadLook {
    static constexpr const char *SPRITE_STAR = "SquadStar", *SPRITE_STAR_OVERDRIVE = "SquadStarOverdrive",
                                *SPRITE_HERO = "StarHero", *SPRITE_HERO_OVERDRIVE = "StarHeroOverdrive",
                                *SPRITE_RISING = "RisingStar", *SPRITE_RISING_OVERDRIVE = "RisingStarOverdrive";

    static int GetStars(eRarity rarity);  // 0 if the rarity is shown as an emblem
    static std::string GetCharacterFrame(eRarity rarity, bool list);
    static Color GetCharacterFrameColor(eRarity rarity, bool inactive);
    static bool HasFrameSheen(eRarity rarity);
    static std::string GetSelectFrame(eRarity rarity, bool list);
    static std::string Portrait(const std::string& name);
    // The robot's portrait, or a placeholder if there is no such robot.
    static std::string Portrait(const SquadInfo& robot);
    static std::string GetRaritySprite(eRarity rarity, bool overdrive);
    // The picture of the robot's rarity: a star, or an emblem for heroes. It is blue if the robot has overdrive levels.
    static std::string GetRaritySprite(const CharacterDetails& robot);
    static std::string GetTypeSprite(eCharacterColors type);
    static std::string GetTypeSprite(eRankUpMaterialTypes type);
    static Color GetTypeColor(eCharacterColors type);
    static Color GetTypeColor(eRankUpMaterialTypes type);
    static std::string GetGenderSprite(eMoveGender gender);
    static std::string GetGenderSprite(eFightGender fighters);
    static std::string GetGenderSprite(const CharacterDetails& robot);
    static std::string GetShowSprite(eShowType type);
    static int GetRating(float rating);  // the whole number that all pages show
    // The rating that pages show for this robot. A giant has more health or power than its rating says, so its rating
    // is raised.
    static int GetRating(const CharacterDetails& robot, float rating);
};
