#include "screens/squad/SquadLook.h"

#include <algorithm>

#include "core/CharacterTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/Log.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "player/GiantMatch.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/WholeRating.h"

namespace {

Color Bytes(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 1}; }

struct ClassLook {
    const char* sprite;
    Color color;
};
const ClassLook* FindClass(eCharacterColors type) {
    static const ClassLook looks[] = {{"ClassGeneral", Color::White},         {"ClassBrawler", Bytes(227, 43, 43)},
                                      {"ClassWildcard", Bytes(41, 151, 191)}, {"ClassTechnical", Bytes(42, 147, 30)},
                                      {"ClassIronback", Bytes(237, 182, 30)}, {"ClassSkyleaper", Bytes(24, 51, 210)},
                                      {"ClassDazzler", Bytes(120, 34, 180)}};
    int index = Number(type);
    return index >= 0 && index < 7 ? &looks[index] : nullptr;
}

// The robot class that uses this material. MAX for the two materials that all classes use.
eCharacterColors ClassOf(eRankUpMaterialTypes type) {
    return type >= eRankUpMaterialTypes::ZADUZOD && type <= eRankUpMaterialTypes::UNDERGROUND
               ? eCharacterColors(Number(type) - Number(eRankUpMaterialTypes::ZADUZOD) + 1)
               : eCharacterColors::MAX;
}

}  // namespace

int SquadLook::GetStars(eRarity rarity) { return std::max(0, CharacterDetails::GetCharacterStars(rarity)); }

std::string SquadLook::GetCharacterFrame(eRarity rarity, bool list) {
    std::string stars = GetStars(rarity) ? std::to_string(GetStars(rarity)) + "Star" : "";
    return std::string("SquadFrame") + (list ? "Large" : "") + stars + "Base";
}

Color SquadLook::GetCharacterFrameColor(eRarity rarity, bool inactive) {
    if (inactive) return Bytes(115, 115, 115);
    if (rarity == eRarity::HERO) return Bytes(61, 240, 229);
    return GetStars(rarity) || rarity == eRarity::RISING_STAR ? Color::White : Bytes(189, 189, 189);
}

bool SquadLook::HasFrameSheen(eRarity rarity) { return GetStars(rarity) >= 5 || rarity == eRarity::RISING_STAR; }

std::string SquadLook::GetSelectFrame(eRarity rarity, bool list) {
    std::string best = rarity == eRarity::RISING_STAR ? "RisingStar" : GetStars(rarity) >= 5 ? "5Star" : "";
    return "SquadFrameSelect" + best + (list && !best.empty() ? "Large" : "");
}

std::string SquadLook::Portrait(const std::string& name) {
    const std::string folder = "03_UI_Assets/TexturesUI/Characters/",
                      none = CharacterDetails::GetNoneCharacterTexture();
    const bool isThere = Resources::Has<Texture>(folder + name);
    if (!isThere) Log::Error("SquadLook", "there is no picture {}", name);
    return folder + (isThere ? name : none);
}
std::string SquadLook::Portrait(const SquadInfo& robot) {
    auto known = CharMasterCollection::Instance().GetCharacter(robot.ID, robot.Rarity);
    return Portrait(known ? known->PictureIn(robot.Outfit) : CharacterDetails::GetNoneCharacterTexture());
}

std::string SquadLook::GetRaritySprite(eRarity rarity, bool overdrive) {
    if (rarity == eRarity::RISING_STAR) return overdrive ? SPRITE_RISING_OVERDRIVE : SPRITE_RISING;
    if (rarity == eRarity::HERO) return overdrive ? SPRITE_HERO_OVERDRIVE : SPRITE_HERO;
    return overdrive ? SPRITE_STAR_OVERDRIVE : SPRITE_STAR;
}
std::string SquadLook::GetRaritySprite(const CharacterDetails& robot) {
    return GetRaritySprite(robot.m_characterRarity, robot.m_OverDriveLevel > 0);
}

std::string SquadLook::GetTypeSprite(eCharacterColors type) {
    const ClassLook* look = FindClass(type);
    return look ? look->sprite : "";
}
std::string SquadLook::GetTypeSprite(eRankUpMaterialTypes type) {
    if (type == eRankUpMaterialTypes::BASIC || type == eRankUpMaterialTypes::ADVANCED) return "ClassGeneral";
    return GetTypeSprite(ClassOf(type));
}
Color SquadLook::GetTypeColor(eCharacterColors type) {
    const ClassLook* look = FindClass(type);
    return look ? look->color : Color::White;
}
Color SquadLook::GetTypeColor(eRankUpMaterialTypes type) { return GetTypeColor(ClassOf(type)); }

std::string SquadLook::GetGenderSprite(eMoveGender gender) {
    return gender == eMoveGender::FEMALE_ONLY ? "IconFemaleWhite" : "IconMaleWhite";
}
std::string SquadLook::GetGenderSprite(eFightGender fighters) {
    return GetGenderSprite(fighters == eFightGender::MALE ? eMoveGender::MALE_ONLY : eMoveGender::FEMALE_ONLY);
}
std::string SquadLook::GetGenderSprite(const CharacterDetails& robot) {
    return GetGenderSprite(robot.m_IsMale ? eMoveGender::MALE_ONLY : eMoveGender::FEMALE_ONLY);
}

std::string SquadLook::GetShowSprite(eShowType type) {
    switch (type) {
        case eShowType::DUVIZIRUD:
        case eShowType::ANNIVERSARY:
            return "IconDuvizirudSmall";
        case eShowType::VEDEZADUZ:
            return "IconVedezaduzSmall";
        case eShowType::ZURERARIDUZ:
            return "IconZurerariduzSmall";
        case eShowType::FREE_AGENTS:
            return "IconFreeAgentsSmall";
        case eShowType::LEGENDS:
            return "IconLegendsSmall";
        default:
            return "";
    }
}

int SquadLook::GetRating(float rating) { return WholeRating(rating); }
int SquadLook::GetRating(const CharacterDetails& robot, float rating) {
    return GetRating(GiantMatch(robot, rating, robot.m_Health).rating);
}
