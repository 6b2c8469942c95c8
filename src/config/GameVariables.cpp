#include "config/GameVariables.h"

#include <cmath>

#include "config/PluginsManager.h"
#include "config/iCDNZuvioJSON.h"
#include "core/AbilityTypes.h"
#include "core/Arenas.h"
#include "core/CharacterState.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/QVImageUtil.h"

namespace {

constexpr const char* balancingFile = "GameBalancing/_GameVariables.txt";

// The balancing file as it is written. If the file names no banner for the rivals' mode, the banner below counts.
struct GameVariablesWrapper : BalancingValues {
    GameVariablesWrapper() { m_PvPRivalModeBGName = "PveBannerBrawlerBg"; }
};

GameVariables ReadShipped() {
    GameVariables values;
    std::string path = fmt::format("QuorvelGamesData/game_variable_api_files/cdn_files/{}", balancingFile);
    Result<void> result =
        ReadJson(Resources::Text(path.substr(0, path.rfind('.'))), static_cast<BalancingValues&>(values));
    if (!result) Log::Error("GameVariables", "{}: {}", path, result.Error());
    return values;
}

// Applies the values of an experiment. An entry such as "StoryModeConfig^XPLevelMin": [2, 5] sets that value to 5
// during the experiment, and to 2 after its end.
void SetExperimentProperties(BalancingValues& values, const Json& data, bool experimentEnded) {
    for (const auto& [path, pair] : data.Members()) {
        if (path.empty() || pair.Items().size() != 2) continue;
        Json change = pair[experimentEnded ? 0 : 1];
        std::vector<std::string> names = Split(path, '^');
        for (auto name = names.rbegin(); name != names.rend(); ++name)
            change = Json::Object({{*name, std::move(change)}});
        if (Result<void> set = ReadJson(change, values); !set) Log::Error("GameVariables", "{}", set.Error());
    }
}

// True for about this percentage of the players. The choice depends on the experiment's name, so the next experiment
// has other players.
bool IsAmong(int percent, const std::string& experiment) {
    std::string sum = Crypto::Md5(experiment + DeviceInfoManager::GetDeviceUniqueIdentifier());
    return std::uint8_t(sum[0]) * 100 / 256 < percent;
}

}  // namespace

std::int64_t WALLET_DATA::Value(std::string_view name, std::int64_t otherwise) const {
    ForEachField(*this, [&](std::string_view field, auto value) {
        if (field == name) otherwise = std::int64_t(value);
    });
    return otherwise;
}

const GameVariables& GameVariables::Shipped() {
    static const GameVariables shipped = ReadShipped();
    return shipped;
}

const GameVariables& GameVariables::Instance() { return running_ ? *running_ : Shipped(); }

void GameVariables::Load() {
    if (auto file = iCDNZuvioJSON::GetObject<GameVariablesWrapper>(balancingFile))
        static_cast<BalancingValues&>(*this) = *file;
    JoinExperiment();
    m_AllianceWarConstants = Shipped().m_AllianceWarConstants;  // the service may not change this
    StoryModeCardConfig.UpdateImagesFromServer();
}

void GameVariables::JoinExperiment() {
    Json experiment = Json::Parse(PluginsManager::GetVariableValue("BALANCING_EXPERIMENT")).Or({});
    std::string name = experiment["name"].Text();
    bool hasEnded = experiment["ended"].Bool();
    if (!hasEnded && !IsAmong(experiment["players"].Int(100), name)) return;
    if (!hasEnded) m_Experiment = name;
    SetExperimentProperties(*this, experiment["values"], hasEnded);
}

float GameVariables::GetSpecialMoveDamageMultiplier(CharacterState state) const {
    switch (state) {
        case CharacterState::SpecialMove1:
            return m_SpecialMoveConfig.SP1_Damage_Multiplier;
        case CharacterState::SpecialMove2:
            return m_SpecialMoveConfig.SP2_Damage_Multiplier;
        case CharacterState::SpecialMove3:
            return m_SpecialMoveConfig.SP3_Damage_Multiplier;
        default:
            return 1;
    }
}

int GameVariables::GetCharacterUpgradeCost(eTierType type, int xp, bool classBonus) const {
    const UPGRADE_DATA& data = CharUpgradeData;
    float byTier[] = {data.LEVEL_UP_COST_FACTOR,        data.LEVEL_UP_COST_FACTOR_TIER_1,
                      data.LEVEL_UP_COST_FACTOR_TIER_2, data.LEVEL_UP_COST_FACTOR_TIER_3,
                      data.LEVEL_UP_COST_FACTOR_TIER_4, data.LEVEL_UP_COST_FACTOR_TIER_5};
    bool hasTier = type >= eTierType::TIER_1 && type <= eTierType::TIER_5;
    return int(std::nearbyint(byTier[classBonus && hasTier ? int(type) : 0] * float(xp)));
}

TUTORIAL_DATA::TUTORIAL_DATA()
    : TutorialChar_1(eCharacterNames::UNIT_K7R),
      TutorialChar_2_1(eCharacterNames::UNIT_K7R),
      TutorialChar_2_2(eCharacterNames::Gourd_Helm),
      SurpriseFightFTUEChar(eCharacterNames::Gravecaller),
      SurpriseFightFTUERarity(eRarity::STAR_4) {}

void STORY_MODE_CARD_CONFIG::UpdateImagesFromServer() {
    std::vector<std::string> urls = m_ExtendedStoryCardUrlList;
    urls.push_back(m_DefaultStoryCardUrl);
    std::erase_if(urls, [](const std::string& url) { return !IsImageUploadedOnServer(url); });
    if (!urls.empty()) QVImageUtil::DownloadImagesFromUrl(urls, {});
}
bool STORY_MODE_CARD_CONFIG::IsImageUploadedOnServer(const std::string& imageName) {
    return imageName.find("http") != std::string::npos;
}

void GameVOData::SortGachaVOData() {
    StableSort(m_ListGachaVOData,
               [](const StructGachaVO& a, const StructGachaVO& b) { return a.Probabilty < b.Probabilty; });
}

GachaVO_Options GameVOData::GetGachaVOType() const {
    float draw = Random::Show.Range(0.0f, 100.0f), sum = 0;
    for (const StructGachaVO& row : m_ListGachaVOData)
        if (draw <= (sum += row.Probabilty)) return row.Type;
    return GachaVO_Options::None;
}
