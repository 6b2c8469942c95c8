// Checks the shipped content, such as the texts and files that the code asks for.
#include <regex>
#include <set>

#include "Test.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/ClanRulesData.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "config/TieredCountry.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "core/GachaTypes.h"
#include "core/ItemTypes.h"
#include "core/ProgressionTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/match/FightNames.h"
#include "platform/util/CSVFileReader.h"
#include "progression/quests/AchivementBase.h"
#include "robots/RobotTexts.h"

namespace {

std::string Joined(const std::set<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) text += "\n  " + line;
    return text;
}

// Calls look(text, file) for each match in the sources. `text` is what the expression's first group has matched.
template <class Look>
void ForEachInSources(const char* expression, Look look) {
    const std::regex wanted(expression);
    std::string sources = Files::ContentFolder() + "/../src";
    for (const std::string& name : Files::List(sources, true)) {
        if (!name.ends_with(".cpp") && !name.ends_with(".h")) continue;
        std::string code = *Files::Read(sources + "/" + name);
        for (std::sregex_iterator found(code.begin(), code.end(), wanted), end; found != end; ++found)
            look((*found)[1].str(), name);
    }
}

// Checks only complete keys in the code. A text that is followed by '+' is only the beginning of a key.
TEST(ContentTest, EveryTextThatTheCodeAsksForExists) {
    std::set<std::string> missing;
    for (const char* expression :
         {"\"([kK]_[A-Za-z0-9_ ]*[A-Za-z0-9])\"(?!\\s*\\+)", "(?:Localize|SetKey)\\(\"([^\"]+)\"(?!\\s*\\+)"})
        ForEachInSources(expression, [&](const std::string& key, const std::string& file) {
            if (!Localization::Has(key)) missing.insert(key + " in " + file);
        });
    EXPECT_TRUE(missing.empty()) << "no text for:" << Joined(missing);
}

// Calls with two texts are ignored, because only the second text names a shipped file.
TEST(ContentTest, EveryContentFileThatTheCodeNamesExists) {
    std::set<std::string> missing;
    ForEachInSources(
        "(?:iCDNZuvioJSON::\\w+(?:<[^>]*>)?|Get(?:Local)?FileData)\\(\\s*\"([^\"]+)\"(?!\\s*(?:\\+|,(?:\\s*\\w+,)?\\s*"
        "\"))",
        [&](const std::string& path, const std::string& file) {
            if (PluginsManager::GetFileData(path).empty()) missing.insert(path + " in " + file);
        });
    EXPECT_TRUE(missing.empty()) << "no file:" << Joined(missing);
}

template <class E, class Name>
void ExpectNames(std::set<std::string>& missing, Name name, std::initializer_list<E> none = {}) {
    for (E value : EnumValues<E>()) {
        if (std::find(none.begin(), none.end(), value) != none.end() || Number(value) < 0 ||
            ToUpper(NameOf(value)) == "MAX")
            continue;
        std::string text = name(value);
        if (text.empty() || text.starts_with("k_") || text.starts_with("K_"))
            missing.insert(std::string(NameOf(value)) + ": '" + text + "'");
    }
}

TEST(ContentTest, EnumerationMembersShownToPlayersHaveTexts) {
    std::set<std::string> missing;
    ExpectNames<eRarity>(missing, [](auto value) { return RobotTexts::GetRarityName(value); });
    ExpectNames<eCharacterColors>(missing, [](auto value) { return RobotTexts::GetClassName(value); });
    ExpectNames<eCharacterAbility>(missing, [](auto value) { return AbilityTexts::GetGameplayAbilityName(value); },
                                   {eCharacterAbility::NONE});
    ExpectNames<eCharacterNames>(missing, [](auto value) { return AbilityTexts::GetPowerAbilityName(value); },
                                 {eCharacterNames::Platzhalter});
    ExpectNames<eAbilityPowerTriggerType>(
        missing, [](auto value) { return AbilityTexts::GetPowerAbilityTrigger(value).substr(8); });
    for (float value : {0.5f, 2.0f})
        ExpectNames<eEnhancementType>(missing,
                                      [&](auto type) {
                                          return FightNames::GetGameplayEnhancementTitle(type, value) +
                                                 FightNames::GetGameplayEnhancementDesc(type, value,
                                                                                        eEnhancementPlayer::BOTH);
                                      },
                                      {eEnhancementType::NONE});
    EXPECT_TRUE(missing.empty()) << Joined(missing);
}

// Checks texts whose keys the code builds from the names of an enumeration, sometimes in capital letters.
template <class E>
void ExpectKeys(std::set<std::string>& missing, const std::string& beginning, const std::string& ending = "",
                std::initializer_list<E> none = {}) {
    auto name = [&](E value) {
        std::string key = beginning + std::string(NameOf(value)) + ending;
        return Localization::Has(key) || Localization::Has(beginning + ToUpper(NameOf(value)) + ending) ? "-" : key;
    };
    ExpectNames<E>(missing, name, none);
}

TEST(ContentTest, TextKeysBuiltFromEnumerationNamesExist) {
    std::set<std::string> missing;
    ExpectKeys<GachaType>(missing, "k_LOOT_");
    ExpectKeys<eCurrency>(missing, "k_CURRENCY_");
    ExpectKeys<eGachaSharedKeysType>(missing, "k_SHARED_KEYS_");
    ExpectKeys<eAchivementType>(missing, "k_ach_", "", {eAchivementType::None});
    for (const char* ending : {"", "_INFO"})
        ExpectKeys<eJoinRefusal>(missing, "k_BG_REFUSED_", ending, {eJoinRefusal::None});
    ExpectKeys<eNodeRefusal>(missing, "k_BG_PLACE_", "", {eNodeRefusal::None});
    EXPECT_TRUE(missing.empty()) << Joined(missing);
}

// Returns the keys for which isWrong(key, text) is true.
template <class Test>
std::string TextsThatAre(Test isWrong) {
    std::set<std::string> wrong;
    std::string folder = Files::ContentFolder() + "/text/";
    for (const std::string& file : Files::List(folder))
        for (auto& row : CSVFileReader::ReadCSV(*Files::Read(folder + file), ','))
            if (row.size() > 1 && row[0] != "Key" && isWrong(row[0], row[1]))
                wrong.insert(row[0] + " in " + file + ": " + row[1]);
    return Joined(wrong);
}

TEST(ContentTest, PlaceholdersInTextsAreComplete) {
    EXPECT_EQ(TextsThatAre([](const std::string&, const std::string& text) {
                  return std::count(text.begin(), text.end(), '{') != std::count(text.begin(), text.end(), '}');
              }),
              "");
}

// A gamepad doesn't have these keys.
TEST(ContentTest, EveryTextThatNamesAKeyboardKeyHasAVariantForGamepads) {
    const std::regex keys("\\b(Escape|Tab|Enter to|[Pp]ress Enter)\\b|Enter:");
    EXPECT_EQ(TextsThatAre([&](const std::string& key, const std::string& text) {
                  return std::regex_search(text, keys) && !Localization::Has(key + "_PAD");
              }),
              "");
}

TEST(ContentTest, NodesWithoutAFightCostNoEnergy) {
    std::set<std::string> dear;
    for (const std::string& name : Files::List(Files::ContentFolder(), true)) {
        if (name.find("12_ProgressionData/") == name.npos || !name.ends_with(".json")) continue;
        const Json map = *Json::Parse(*Files::Read(Files::ContentFolder() + "/" + name));
        // Templates of maps have the field m_difficulty, and finished maps m_episodeDifficulty.
        for (const char* ways : {"m_difficulty", "m_episodeDifficulty"})
            for (const Json& way : map[ways].Items())
                for (const Json& place : way["Nodes"].Items()) {
                    const std::string type = place["m_nodeType"].Text();
                    bool hasNoFight = type == "REWARD_ONLY" || type == "REWARD_BOX" || type == "GATE_NODE";
                    if (hasNoFight && place["m_overridenTraversalCost"].Int(-1) != 0) dear.insert(name + ": " + type);
                }
    }
    EXPECT_TRUE(dear.empty()) << Joined(dear);
}

TEST(ContentTest, TheListOfCountriesAndTheRulesForAlliancesCanBeRead) {
    TieredCountry countries;
    countries.Load();
    EXPECT_EQ(countries.GetContryTier("de"), eTierOfCountry::TIER2);
    EXPECT_EQ(countries.GetContryTier("XX"), eTierOfCountry::DEFAULT);
    EXPECT_GT(ClanRulesData::Load().cost, 0);
}

}  // namespace
