#include "save/PlayerData.h"

#include "app/GameSwitches.h"
#include "app/GameTypes.h"
#include "characters/COwnedCharacter.h"
#include "characters/CharMasterCollection.h"
#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "characters/PlayerTeamSystem.h"
#include "characters/TeamSystem.h"
#include "core/TextRecord.h"
#include "economy/BeltBonus.h"
#include "economy/ItemInventory.h"
#include "economy/PlayerWallet.h"
#include "economy/RewardAnalyser.h"
#include "economy/ShardCompletionManager.h"
#include "economy/SpecialCurrencyManager.h"
#include "economy/XpLevels.h"
#include "online/records/QV_ProfileScores.h"
#include "progression/MapPosition.h"
#include "save/PlayerModeEnergy.h"
#include "save/ProfileSelectData.h"

PlayerData* PlayerData::Instance = nullptr;

PlayerData::PlayerData()
    : m_XpLevels(std::make_unique<XpLevels>()),
      m_wallet(std::make_unique<PlayerWallet>()),
      m_PlayerInventory(std::make_unique<PlayerInventory>()),
      m_teamSystem(std::make_unique<TeamSystem>()),
      m_PlayerTeamSystem(std::make_unique<PlayerTeamSystem>()),
      m_PlayerModeEnergy(std::make_unique<PlayerModeEnergy>()),
      m_SpecialCurrencyMgr(std::make_unique<SpecialCurrencyManager>()),
      m_shardCompletionManager(std::make_unique<ShardCompletionManager>()),
      m_activeBeltBonusList(std::make_unique<BeltBonusList>()),
      m_profileSelectData(Make<ProfileSelectData>()) {
    Instance = this;
}

PlayerData::~PlayerData() {
    if (Instance == this) Instance = nullptr;
}

void PlayerData::Clear() {
    m_ownedCharacters.clear();
    m_newOwnedCharacters.clear();
    unknownRobots_.clear();
    m_bestCharacter = {};
    m_averageRatingTopChars = 0;
    static_cast<PlayerFlags&>(*this) = {};
    static_cast<PlayerAccount&>(*this) = {};
    *m_XpLevels = {};
    *m_wallet = {};
    m_wallet->Initialize();
    m_PlayerInventory->Clear();
    m_teamSystem->Reset();
    m_PlayerTeamSystem->Load({});
    *m_PlayerModeEnergy = {};
    *m_SpecialCurrencyMgr = {};
    m_shardCompletionManager->Initialize();
    *m_activeBeltBonusList = {};
    *m_profileSelectData = {};
    profileScores.Reset();
    RewardAnalyser::ClearQueues();
}

void PlayerData::Initialiaze() {
    for (const auto& [key, owned] : m_ownedCharacters) owned->UpdateOverDrive();
    m_XpLevels->Initialize();
    m_PlayerModeEnergy->Initialize();
    CalculateTopCharactersAverage();
}

void PlayerData::InitialiazeTeamSystem() {
    m_teamSystem->Initialize();
    m_PlayerTeamSystem->Initialize();
}

static std::string MarkOf(eGameMode mode) { return fmt::format(";{};", Number(mode)); }
bool PlayerData::HasOpened(eGameMode mode) const { return ModesUnlocked.find(MarkOf(mode)) != std::string::npos; }
void PlayerData::Open(eGameMode mode) {
    if (!HasOpened(mode)) ModesUnlocked += MarkOf(mode);
}

Team* PlayerData::CurrentTeam() const { return m_teamSystem->GetTeam(MapPosition::Mode()); }

Team& PlayerData::RivalDefenseTeam() const { return m_teamSystem->m_pvpRivalDefenseTeam; }

// ---- the player's record: its parts stand between "^" signs, and add only new ones at the end ----

std::string PlayerData::Pack() const {
    auto print = [](const SquadInfo& robot) { return fmt::format("{},{}", NameOf(robot.ID), NameOf(robot.Rarity)); };
    std::vector<std::string> newRobots = {print(m_bestCharacter)};
    for (const SquadInfo& robot : m_newOwnedCharacters) newRobots.push_back(print(robot));
    return engine::Join(
        {m_PlayerInventory->Pack(), m_SpecialCurrencyMgr->Pack(), TextRecord::PackFields<PlayerFlags>(*this, "|"),
         m_PlayerModeEnergy->Pack(), engine::Join(newRobots, "|"), m_activeBeltBonusList->Pack(),
         m_shardCompletionManager->Pack(), TextRecord::PackFields<PlayerAccount>(*this, "|"), m_teamSystem->Pack(),
         m_PlayerTeamSystem->Pack(), PackScores()},
        "^");
}

void PlayerData::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, '^');
    fields.resize(std::max<std::size_t>(fields.size(), 11));
    m_PlayerInventory->LoadData(fields[0]);
    m_SpecialCurrencyMgr->LoadData(fields[1]);
    TextRecord::ReadFields<PlayerFlags>(fields[2], *this, "|");
    m_PlayerModeEnergy->Load(fields[3]);
    LoadNewRobots(fields[4]);
    m_activeBeltBonusList->Load(fields[5]);
    m_shardCompletionManager->LoadData(fields[6]);
    TextRecord::ReadFields<PlayerAccount>(fields[7], *this, "|");
    m_teamSystem->Load(fields[8]);
    m_PlayerTeamSystem->Load(fields[9]);
    std::string scores = TextRecord::Unescape(fields[10]);
    profileScores = scores == "{}" ? nullptr : QV_ProfileScores::Create(scores);
}

// Without an account the scores are kept here: they are the first that one is told.
std::string PlayerData::PackScores() const {
    QV_ProfileScores scores = profileScores ? *profileScores : QV_ProfileScores();
    if (GameSwitches::IsLocalProfile) {
        scores.level = m_XpLevels->GetCurrentXpLevel();
        scores.xp = double(m_XpLevels->m_CurrentTotalXp);
        scores.x9 = double(m_PlayerInventory->m_ItemsInventory->GetIconicPoints());
    } else if (!profileScores) return "{}";
    return TextRecord::Escape(scores.ToJson());
}

void PlayerData::LoadNewRobots(std::string_view text) {
    std::vector<std::string> robots = Split(text, '|');
    auto read = [](const std::string& robot) {
        auto parts = Split(robot, ',');
        parts.resize(2);
        return SquadInfo(ParseEnum(parts[0], eCharacterNames::None), ParseEnum(parts[1], eRarity::NONE));
    };
    m_bestCharacter = read(robots[0]);
    m_newOwnedCharacters.clear();
    for (std::size_t i = 1; i < robots.size(); ++i)
        if (SquadInfo robot = read(robots[i]); robot.ID != eCharacterNames::None) m_newOwnedCharacters.push_back(robot);
}

// ---- the roster ----

std::string PlayerData::PackCharacters() const {
    std::vector<std::string> robots;
    for (const auto& [key, owned] : m_ownedCharacters) {
        const CharacterDetails& robot = *owned->m_character;
        robots.push_back(
            fmt::format("{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}", NameOf(owned->m_CharacterName),
                        NameOf(owned->m_RarityType), owned->Quantity(), robot.m_currentRank, robot.m_currentLevel,
                        robot.m_currentXp, robot.m_OverDriveLevel, robot.m_iOwnClassODMats, robot.m_iColourlessODMats,
                        robot.m_iCountAppliedSmashSkill, robot.m_iCountAppliedStealSkill,
                        Number(robot.m_eAppliedOutFit), owned->m_PVPCoolDownTimer.TimeInSeconds(),
                        NumberText(robot.HealthFactor(eGameMode::STORY_MODE)), Number(robot.m_ActiveMode),
                        robot.m_iCountAppliedStyleSkill, NumberText(robot.HealthFactor(eGameMode::PVE_EVENT)),
                        NumberText(robot.HealthFactor(eGameMode::ALLIANCE_EVENT)),
                        NumberText(robot.HealthFactor(eGameMode::ALLIANCE_WAR))));
    }
    robots.insert(robots.end(), unknownRobots_.begin(), unknownRobots_.end());
    return engine::Join(robots, ";");
}

void PlayerData::LoadCharacters(std::string_view text) {
    constexpr std::size_t MostRobots = 10000;
    m_ownedCharacters.clear();
    unknownRobots_.clear();
    std::vector<std::string> robots = Split(text, ';');
    if (robots.size() > MostRobots) robots.resize(MostRobots);
    for (const std::string& robot : robots)
        if (!robot.empty() && !LoadCharacter(Split(robot, '|'))) unknownRobots_.push_back(robot);
}

// False when this version does not know the robot's name: its text is kept as it is. One that only the catalogue lacks
// shows as the placeholder.
bool PlayerData::LoadCharacter(const std::vector<std::string>& fields) {
    if (fields.size() < 3) return false;
    auto name = ParseEnum(fields[0], eCharacterNames::None);
    auto rarity = ParseEnum(fields[1], eRarity::NONE);
    if (!IsDefined(name) || !IsDefined(rarity) || !SquadInfo(name, rarity).Valid()) return false;
    Ptr<CharacterDetails> robot = CharMasterCollection::Instance().GetCharacter(name, rarity, true);
    if (!robot) return false;

    constexpr int Most = 1000000;  // counts are added up
    auto number = [&](std::size_t index) {
        return index < fields.size() ? std::clamp(ParseInt(fields[index]), 0, Most) : 0;
    };
    robot->m_currentRank = std::min(number(3), std::max(robot->MaxRank(), 0));
    robot->m_currentLevel = std::min(number(4), robot->CurrentRank() ? robot->CurrentRank()->MaxLevel() : 0);
    robot->m_currentXp = number(5);
    robot->m_iOwnClassODMats = number(7);
    robot->m_iColourlessODMats = number(8);
    robot->m_iCountAppliedSmashSkill = number(9);
    robot->m_iCountAppliedStealSkill = number(10);
    robot->m_eAppliedOutFit = eCharOutFitIDs(number(11));
    constexpr std::pair<std::size_t, eGameMode> healths[] = {{13, eGameMode::STORY_MODE},
                                                             {16, eGameMode::PVE_EVENT},
                                                             {17, eGameMode::ALLIANCE_EVENT},
                                                             {18, eGameMode::ALLIANCE_WAR}};
    for (auto [index, mode] : healths)
        if (index < fields.size()) robot->SetHealthFactor(ParseFloat(fields[index], 1), mode);
    robot->m_ActiveMode = eGameMode(number(14));
    robot->m_iCountAppliedStyleSkill = number(15);

    auto owned = Make<COwnedCharacter>(robot, std::max(number(2), 1));
    owned->m_CharacterName = name;
    owned->m_RarityType = rarity;
    if (fields.size() > 12) owned->m_PVPCoolDownTimer.SetTimeInSeconds(ParseLong(fields[12], QVAsyncTimer::NotSet));
    owned->UpdateOverDrive();
    m_ownedCharacters[owned->Key()] = owned;
    return true;
}
