#include "player/PlayerData.h"

#include "config/GameSwitches.h"
#include "core/GameTypes.h"
#include "core/PlayedMode.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "online/records/QV_ProfileScores.h"
#include "player/AccountLevel.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/PlayerTeamSystem.h"
#include "player/ProfileSelectData.h"
#include "player/TeamSystem.h"
#include "player/items/BeltBonus.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/SeasonPass.h"
#include "player/items/ShardCompletionManager.h"
#include "player/items/SpecialCurrencyManager.h"
#include "player/items/XpLevels.h"
#include "robots/CharMasterCollection.h"

PlayerData* PlayerData::Instance = nullptr;

PlayerData::PlayerData()
    : m_XpLevels(Make<XpLevels>()),
      m_wallet(Make<PlayerWallet>()),
      m_PlayerInventory(Make<PlayerInventory>()),
      m_teamSystem(Make<TeamSystem>()),
      m_PlayerTeamSystem(Make<PlayerTeamSystem>()),
      m_PlayerModeEnergy(Make<PlayerModeEnergy>()),
      m_SpecialCurrencyMgr(Make<SpecialCurrencyManager>()),
      m_shardCompletionManager(Make<ShardCompletionManager>()),
      m_activeBeltBonusList(Make<BeltBonusList>()),
      m_profileSelectData(Make<ProfileSelectData>()) {
    Instance = this;
    AccountLevel::Instance = m_XpLevels.Get();
    PlayerWallet::Instance = m_wallet.Get();
    ShardCompletionManager::Instance = m_shardCompletionManager.Get();
    PlayerInventory::Instance = m_PlayerInventory.Get();
    OwnedSeasonPass::Instance = m_PlayerInventory->m_OwnedSeasonPass.Get();
}

PlayerData::~PlayerData() {
    if (Instance != this) return;
    Instance = nullptr;
    AccountLevel::Instance = nullptr, PlayerWallet::Instance = nullptr, ShardCompletionManager::Instance = nullptr;
    PlayerInventory::Instance = nullptr, OwnedSeasonPass::Instance = nullptr;
}

static void CountMoney(eCurrency currency, std::int64_t, int change) {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    if (currency == eCurrency::Gold) (change > 0 ? player->GoldCredit : player->GoldDebit) += std::abs(change);
    if (currency == eCurrency::Cash) (change > 0 ? player->CashCredit : player->CashDebit) += std::abs(change);
}
[[maybe_unused]] static const bool counts = (PlayerWallet::OnCurrencyChangeEvent.Add(&CountMoney), true);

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

Team* PlayerData::CurrentTeam() const { return m_teamSystem->GetTeam(PlayedMode::Mode()); }

Team& PlayerData::RivalDefenseTeam() const { return m_teamSystem->m_pvpRivalDefenseTeam; }

// The saved text has its parts separated by "^". New parts are only added at the end.

std::string PlayerData::Pack() const {
    auto print = [](const SquadInfo& robot) { return fmt::format("{},{}", NameOf(robot.ID), NameOf(robot.Rarity)); };
    std::vector<std::string> newRobots = {print(m_bestCharacter)};
    for (const SquadInfo& robot : m_newOwnedCharacters) newRobots.push_back(print(robot));
    return engine::Join(
        {m_PlayerInventory->Pack(), m_SpecialCurrencyMgr->Pack(), TextRecord::Pack<PlayerFlags>(*this, "|"),
         m_PlayerModeEnergy->Pack(), engine::Join(newRobots, "|"), m_activeBeltBonusList->Pack(),
         m_shardCompletionManager->Pack(), TextRecord::Pack<PlayerAccount>(*this, "|"), m_teamSystem->Pack(),
         m_PlayerTeamSystem->Pack(), PackScores()},
        "^");
}

void PlayerData::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, '^');
    fields.resize(std::max<std::size_t>(fields.size(), 11));
    // The account is read first, because loading the inventory may clear the stash, and analytics report that with the
    // number of the session.
    TextRecord::Load<PlayerAccount>(fields[7], *this, "|");
    m_PlayerInventory->LoadData(fields[0]);
    m_SpecialCurrencyMgr->LoadData(fields[1]);
    TextRecord::Load<PlayerFlags>(fields[2], *this, "|");
    m_PlayerModeEnergy->Load(fields[3]);
    LoadNewRobots(fields[4]);
    m_activeBeltBonusList->Load(fields[5]);
    m_shardCompletionManager->LoadData(fields[6]);
    m_PlayerInventory->m_ItemsInventory->CompleteShards(*m_shardCompletionManager);
    m_teamSystem->Load(fields[8]);
    m_PlayerTeamSystem->Load(fields[9]);
    std::string scores = TextRecord::Unescape(fields[10]);
    profileScores = scores == "{}" ? nullptr : QV_ProfileScores::Create(scores);
}

std::string PlayerData::PackScores() const {
    QV_ProfileScores scores = profileScores ? *profileScores : QV_ProfileScores();
    if (GameSwitches::IsLocalProfile) {
        scores.level = m_XpLevels->GetCurrentXpLevel();
        scores.xp = double(m_XpLevels->m_CurrentTotalXp);
        scores.x12 = m_totalAmountSpent;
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

namespace {

struct SavedRobot {
    std::string name, rarity;
    int quantity = 0, rank = 0, level = 0, xp = 0, overdrive = 0;
    int ownClassCores = 0, colourlessCores = 0, smashChips = 0, stealChips = 0;
    int outfit = 0;
    std::int64_t versusPause = QVAsyncTimer::NotSet;
    float health = 1;
    int activeMode = 0, styleChips = 0;
    float healthInEvents = 1, healthInAllianceEvents = 1, healthInWars = 1;
    FIELDS(name, rarity, quantity, rank, level, xp, overdrive, ownClassCores, colourlessCores, smashChips, stealChips,
           outfit, versusPause, health, activeMode, styleChips, healthInEvents, healthInAllianceEvents, healthInWars)

    SavedRobot() = default;
    explicit SavedRobot(const COwnedCharacter& owned);
    void ApplyTo(CharacterDetails& robot) const;
};

SavedRobot::SavedRobot(const COwnedCharacter& owned) {
    const CharacterDetails& robot = *owned.m_character;
    name = NameOf(owned.m_CharacterName), rarity = NameOf(owned.m_RarityType);
    quantity = owned.Quantity();
    rank = robot.m_currentRank, level = robot.m_currentLevel, xp = robot.m_currentXp;
    overdrive = robot.m_OverDriveLevel;
    ownClassCores = robot.m_iOwnClassODMats, colourlessCores = robot.m_iColourlessODMats;
    smashChips = robot.m_iCountAppliedSmashSkill, stealChips = robot.m_iCountAppliedStealSkill;
    styleChips = robot.m_iCountAppliedStyleSkill;
    outfit = Number(robot.m_eAppliedOutFit), activeMode = Number(robot.m_ActiveMode);
    versusPause = owned.m_PVPCoolDownTimer.TimeInSeconds();
    health = robot.HealthFactor(eGameMode::STORY_MODE), healthInEvents = robot.HealthFactor(eGameMode::PVE_EVENT);
    healthInAllianceEvents = robot.HealthFactor(eGameMode::ALLIANCE_EVENT);
    healthInWars = robot.HealthFactor(eGameMode::ALLIANCE_WAR);
}

void SavedRobot::ApplyTo(CharacterDetails& robot) const {
    // Keeps later sums of these numbers from overflowing.
    auto sound = [](int number) { return std::clamp(number, 0, 1000000); };
    robot.m_currentRank = std::min(sound(rank), std::max(robot.MaxRank(), 0));
    robot.m_currentLevel = std::min(sound(level), robot.CurrentRank() ? robot.CurrentRank()->MaxLevel() : 0);
    robot.m_currentXp = sound(xp);
    robot.m_iOwnClassODMats = sound(ownClassCores), robot.m_iColourlessODMats = sound(colourlessCores);
    robot.m_iCountAppliedSmashSkill = sound(smashChips), robot.m_iCountAppliedStealSkill = sound(stealChips);
    robot.m_iCountAppliedStyleSkill = sound(styleChips);
    robot.m_eAppliedOutFit = eCharOutFitIDs(sound(outfit)), robot.m_ActiveMode = eGameMode(sound(activeMode));
    robot.SetHealthFactor(health, eGameMode::STORY_MODE), robot.SetHealthFactor(healthInEvents, eGameMode::PVE_EVENT);
    robot.SetHealthFactor(healthInAllianceEvents, eGameMode::ALLIANCE_EVENT);
    robot.SetHealthFactor(healthInWars, eGameMode::ALLIANCE_WAR);
}

}  // namespace

std::string PlayerData::PackCharacters() const {
    std::vector<std::string> robots;
    for (const auto& [key, owned] : m_ownedCharacters) robots.push_back(TextRecord::Pack(SavedRobot(*owned), "|"));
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
        if (!robot.empty() && !LoadCharacter(robot)) unknownRobots_.push_back(robot);
}

// Returns false if this version doesn't know the robot.
bool PlayerData::LoadCharacter(const std::string& text) {
    SavedRobot saved;
    TextRecord::Load(text, saved, "|");
    auto name = ParseEnum(saved.name, eCharacterNames::None);
    auto rarity = ParseEnum(saved.rarity, eRarity::NONE);
    if (!IsDefined(name) || !IsDefined(rarity) || !SquadInfo(name, rarity).Valid()) return false;
    Ptr<CharacterDetails> robot = CharMasterCollection::Instance().GetCharacter(name, rarity, true);
    if (!robot) return false;

    saved.ApplyTo(*robot);
    auto owned = Make<COwnedCharacter>(robot, std::clamp(saved.quantity, 1, 1000000));
    owned->m_CharacterName = name;
    owned->m_RarityType = rarity;
    owned->m_PVPCoolDownTimer.SetTimeInSeconds(saved.versusPause);
    owned->UpdateOverDrive();
    m_ownedCharacters[owned->Key()] = owned;
    return true;
}
