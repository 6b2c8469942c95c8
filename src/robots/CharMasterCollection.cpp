#include "robots/CharMasterCollection.h"

#include <map>

#include "config/KeptFile.h"
#include "config/iCDNZuvioJSON.h"
#include "core/AITypes.h"
#include "core/AbilityTypes.h"
#include "core/CardTypes.h"
#include "core/GameTypes.h"
#include "core/ShowTypes.h"
#include "core/SynergyTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "robots/CharRankConfigCollection.h"
#include "robots/SynergyCollection.h"

namespace {

constexpr const char* FilePath = "CharacterFiles/Char_Master_Collection.txt";

struct RarityStats {
    eRarity m_rarity = eRarity::STAR_1;
    StatRange m_rating, m_health, m_damage;
    FIELDS(m_rarity, m_rating, m_health, m_damage)
};

struct RosterFile {
    std::vector<RarityStats> m_rarityStats;
    std::vector<std::string> m_robots;  // the robots' files, in a folder beside this file
    FIELDS(m_rarityStats, m_robots)
};

// The part of a robot's file that isn't its definition. The factors apply to the stats of each rarity.
struct RobotFile {
    std::vector<eRarity> m_rarities;
    float m_ratingFactor = 1, m_healthFactor = 1, m_damageFactor = 1;
    FIELDS(m_rarities, m_ratingFactor, m_healthFactor, m_damageFactor)
};

void SetRange(float& min, float& max, StatRange range, float factor) {
    min = std::round(range.Min * factor);
    max = std::round(range.Max * factor);
}

Ptr<CharacterDetails> InRarity(const CharacterDetails& robot, const RobotFile& file, const RarityStats& stats) {
    auto variant = Make<CharacterDetails>(robot);
    variant->m_characterRarity = stats.m_rarity;
    SetRange(variant->m_MinCharRating, variant->m_MaxCharRating, stats.m_rating, file.m_ratingFactor);
    SetRange(variant->m_MinHealth, variant->m_MaxHealth, stats.m_health, file.m_healthFactor);
    SetRange(variant->m_MinDamage, variant->m_MaxDamage, stats.m_damage, file.m_damageFactor);
    return variant;
}

void FillNames(CharacterDetails& robot) {
    std::string name(NameOf(robot.m_eNames)), upper = ToUpper(name), lower = ToLower(name);
    auto fill = [](std::string& field, std::string text) {
        if (field.empty()) field = std::move(text);
    };
    fill(robot.m_name, "k_NAME_" + upper);
    fill(robot.m_nameLast, upper);
    fill(robot.m_nickName, "k_NICK_" + upper);
    fill(robot.m_iconName, "hud_" + lower + "_0");
    fill(robot.m_logoName, "logo_" + lower);
    fill(robot.m_blobShadowName, "blob_shadow");
    fill(robot.m_charAssetName, robot.m_prefabName);
    fill(robot.m_soundAssetName, robot.m_prefabName);
    fill(robot.m_commonDeckKey, "Deck_Common");
    fill(robot.m_currentDeckKey, "Deck_" + name);
    if (robot.m_IsActualChar == eCharacterNames::None) robot.m_IsActualChar = robot.m_eNames;
}

Ptr<CharacterDetails> ReadRobot(const std::string& name, RobotFile& file) {
    std::string path = "CharacterFiles/Characters/" + name + ".txt";
    std::string asset = "08_CharacterDataAssets/Characters/" + name;
    auto robot = iCDNZuvioJSON::GetObject<CharacterDetails>(path, asset);
    if (!robot || !iCDNZuvioJSON::ReadInto(path, file, asset)) return {};
    if (robot->m_prefabName.empty()) robot->m_prefabName = name;
    FillNames(*robot);
    return robot;
}

}  // namespace

CharMasterCollection* CharMasterCollection::current_ = nullptr;

CharMasterCollection::~CharMasterCollection() {
    if (current_ == this) current_ = nullptr;
}

CharMasterCollection& CharMasterCollection::Instance() {
    static std::unique_ptr<CharMasterCollection> shipped;
    static KeptFile kept;
    if (kept.IsOld()) shipped.reset();
    if (!current_) {
        shipped = std::make_unique<CharMasterCollection>();
        shipped->Initialize();
    }
    return *current_;
}

void CharMasterCollection::Initialize() {
    current_ = this;
    m_CharCollection.clear();
    m_characterDict.clear();
    RosterFile roster;
    if (!iCDNZuvioJSON::ReadInto(FilePath, roster, AssetPath)) return;
    for (const std::string& name : roster.m_robots) {
        RobotFile file;
        Ptr<CharacterDetails> robot = ReadRobot(name, file);
        if (!robot) continue;
        for (const RarityStats& stats : roster.m_rarityStats)
            if (std::ranges::count(file.m_rarities, stats.m_rarity)) Add(InRarity(*robot, file, stats));
    }
    AddClassSynergies();
}

// Adds the synergies between robots of the same class, which aren't in the robots' files.
void CharMasterCollection::AddClassSynergies() {
    std::map<eCharacterColors, Names> members;
    for (const Robot& robot : m_CharCollection) {
        Names& names = members[robot->m_characterColors];
        if (IsInPlay(*robot) && !std::ranges::count(names, robot->m_eNames)) names.push_back(robot->m_eNames);
    }
    for (const Robot& robot : m_CharCollection) {
        if (!IsInPlay(*robot) || robot->m_characterColors == eCharacterColors::TRANSPERENT) continue;
        SynergyConfig synergy;
        synergy.m_eSynergyID = eSynergyID(Number(eSynergyID::Zaduzod) - 1 + Number(robot->m_characterColors));
        synergy.m_SynergyData = SynergyCollection::Instance().GetSynergy(synergy.m_eSynergyID);
        synergy.m_Requirements.m_eEnablingCharName = members[robot->m_characterColors];
        std::erase(synergy.m_Requirements.m_eEnablingCharName, robot->m_eNames);
        if (synergy.m_SynergyData) robot->m_SynergyList.push_back(std::move(synergy));
    }
}

void CharMasterCollection::Add(Robot robot) {
    std::string key = robot->GetCharacterKey();
    if (m_characterDict.contains(key)) return Log::Error("Robots", "{} is there twice", key);
    robot->m_characterRankList = CharRankConfigCollection::Instance().RanksOf(robot->m_characterRarity);
    for (SynergyConfig& synergy : robot->m_SynergyList)
        synergy.m_SynergyData = SynergyCollection::Instance().GetSynergy(synergy.m_eSynergyID);
    robot->InitItem();
    robot->CalculateCharStatsForCurrentRankLevel();
    m_characterDict[key] = robot;
    m_CharCollection.push_back(std::move(robot));
}

auto CharMasterCollection::GetCharacter(eCharacterNames name, eRarity rarity, bool createNew) const -> Robot {
    const Robot* robot = m_characterDict.Find(CharacterKey(name, rarity));
    if (!createNew) return robot ? *robot : Robot();
    if (!robot) robot = m_characterDict.Find(CharacterKey(eCharacterNames::Platzhalter, rarity));
    return robot ? (*robot)->Copy() : Robot();
}

bool CharMasterCollection::GetCharacterValid(eCharacterNames name, eRarity rarity) const {
    Robot robot = GetCharacter(name, rarity);
    return robot && !robot->m_disableCharacter;
}

auto CharMasterCollection::GetCharacterByCharacterName(eCharacterNames name) const -> Robot {
    for (const Robot& robot : m_CharCollection)
        if (robot->m_eNames == name) return robot;
    return {};
}

std::string CharMasterCollection::GetNameDisplay(eCharacterNames name) const {
    Robot robot = GetCharacterByCharacterName(name);
    return robot ? robot->GetNameDisplay() : std::string();
}

eCharacterNames CharMasterCollection::GetActualCharacterNameEnum(eCharacterNames name) const {
    Robot robot = GetCharacterOfLowestRarity(name, false, false);
    return robot ? robot->m_IsActualChar : name;
}

eCharacterNames CharMasterCollection::GetActualCharacterNameEnum(eCharacterNames name, eRarity rarity) const {
    Robot robot = GetCharacter(name, rarity);
    return robot ? robot->m_IsActualChar : name;
}

template <class Test>
auto CharMasterCollection::Lowest(Test test) const -> Robot {
    for (int rarity = 0; rarity < Number(eRarity::MAX); ++rarity)
        for (const Robot& robot : m_CharCollection)
            if (Number(robot->m_characterRarity) == rarity && test(*robot)) return robot;
    return {};
}

auto CharMasterCollection::GetCharacterOfLowestRarity(eCharacterNames name, bool createNew, bool excludeDisabled) const
    -> Robot {
    Robot robot = Lowest([&](const CharacterDetails& candidate) {
        return candidate.m_eNames == name && !(excludeDisabled && candidate.m_disableCharacter);
    });
    return robot && createNew ? robot->Copy() : robot;
}

auto CharMasterCollection::GetCharacterOfLowestRarityForSynergy(eCharacterNames baseName, bool excludeDisabled) const
    -> Robot {
    return Lowest([&](const CharacterDetails& candidate) {
        return candidate.m_IsActualChar == baseName && !(excludeDisabled && candidate.m_disableCharacter);
    });
}

eRarity CharMasterCollection::GetLowestRarityForID(eCharacterNames name) const {
    Robot robot = Lowest([&](const CharacterDetails& candidate) {
        return candidate.m_eNames == name && candidate.m_characterRarity <= eRarity::STAR_6;
    });
    return robot ? robot->m_characterRarity : eRarity::NONE;
}

float CharMasterCollection::StrongestRating() const {
    float strongest = 0;
    for (const auto& robot : m_CharCollection) strongest = std::max(strongest, robot->m_MaxCharRating);
    return strongest;
}

eRarity CharMasterCollection::GetMaxRarityForWhichCharEnabled(bool isMale) const {
    for (int rarity = Number(eRarity::RISING_STAR); rarity >= Number(eRarity::STAR_1); --rarity) {
        if (eRarity(rarity) == eRarity::HERO) continue;
        for (const Robot& robot : m_CharCollection)
            if (Number(robot->m_characterRarity) == rarity && robot->m_IsMale == isMale && IsInPlay(*robot))
                return eRarity(rarity);
    }
    return eRarity::STAR_2;
}

bool CharMasterCollection::IsInPlay(const CharacterDetails& robot) {
    return !robot.m_disableCharacter && robot.m_eNames != eCharacterNames::Platzhalter;
}

template <class Test>
auto CharMasterCollection::DrawCopy(Test test) const -> Robot {
    std::vector<Robot> candidates;
    for (const Robot& robot : m_CharCollection)
        if (IsInPlay(*robot) && test(*robot)) candidates.push_back(robot);
    return candidates.empty() ? Robot() : Random::Game.Pick(candidates)->Copy();
}

auto CharMasterCollection::GetRandomCharacterByRarity(eRarity rarity, const Names& exclude) const -> Robot {
    return DrawCopy([&](const CharacterDetails& robot) {
        return robot.m_characterRarity == rarity && !std::ranges::count(exclude, robot.m_eNames);
    });
}
