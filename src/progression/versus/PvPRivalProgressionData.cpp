#include "progression/versus/PvPRivalProgressionData.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/Arenas.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "core/VersusMode.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/widgets/UILabel.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "player/AccountLevel.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/EconomyEvents.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/versus/PvPOpponentUserData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRecords.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusRewards.h"
#include "robots/CharacterDetails.h"
#include "ui/events/PanelNotificationEvents.h"

void PvPRivalProgressionData::Begin(Ptr<PvPOpponentUserData> rival, const std::string& avenges, int points) {
    m_opponentData = std::move(rival);
    pointsPromised = points;
    m_activeSessionId = avenges;
    m_currentNodeIndex = m_currentDifficultyIndex = 0;
    std::ranges::fill(streaksInRun_, 0);
    BuildMap();
    m_episodeProgressionData = {};
    m_episodeProgressionData.m_status = eStatus::ACTIVE;
    m_episodeProgressionData.InitFromSO(*m_episodeData, Mode());
    m_bPvpRivalSessionOn = true;
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(Mode());
    team.m_id = Team::PlayersChoice;
    team.SetTeamEditable(false);  // the same robots fight until all fights against this rival are over
}

void PvPRivalProgressionData::BuildMap() {
    m_episodeData = Make<EpisodeData>();
    m_episodeData->m_arenaType = eArenaType(Random::Show.Range(0, Number(eArenaType::MAX)));
    m_episodeData->m_traversalCost = GameVariables::Instance().m_PvP_Rivals_Config.NodeTraversalCost;
    EpisodeDifficulty& map = m_episodeData->GetDifficulty(0);
    for (const auto& robot : m_opponentData->m_OpponentTeam) {
        auto node = Make<EpisodeNode>();
        node->m_id = int(map.Nodes.size());
        node->m_nodeType = eNodeType::FIGHT_REWARD;
        node->m_nodeFightList[0]->m_opponentList = {robot};
        node->m_nodeFightList[0]->m_reward = PvPRivalsRewardData::Draw(PvPRivalsRewardData::Fight);
        map.Nodes.push_back(node);
    }
    map.m_difficultyReward = PvPRivalsRewardData::Draw(PvPRivalsRewardData::Run);
    map.m_targetRating = map.GetTargetRating(eDifficulty::EASY);
}

const Reward& PvPRivalProgressionData::RunReward() const { return m_episodeData->GetDifficulty(0).m_difficultyReward; }

static List<QV_Session> Raids(bool (*isMeant)(const QV_Session&)) {
    constexpr std::size_t Most = 10;  // older attacks aren't shown
    if (!QV_SignedIn::isPlayerValid()) return {};
    List<QV_Session> raids = QV_SignedIn::Player()->sessions->sessionList;
    Ptr<QV_Clan> alliance = QV_SignedIn::Clan();  // the player may have joined the alliance of a former rival
    // Leaves out only bots; people who have chosen each other by name stay rivals.
    auto isFellow = [&](const QV_Session& fight) {
        return fight.OppnInfo().bIsBot && alliance && alliance->HasMember(fight.OppnName());
    };
    std::erase_if(raids, [&](auto& fight) {
        return fight->gameType != NameOf(eVersusMode::RIVALS) || !isMeant(*fight) || isFellow(*fight);
    });
    StableSort(raids, std::greater(), &QV_Session::updatedOn);
    raids.resize(std::min(raids.size(), Most));
    return raids;
}
List<QV_Session> PvPRivalProgressionData::Revenges() {
    return Raids([](auto& fight) { return fight.CanTakeRevenge(); });
}
List<QV_Session> PvPRivalProgressionData::HeldRaids() {
    return Raids(
        [](auto& fight) { return fight.from.userName != fight.userName && fight.UserResult() == QV_Result_Type::Win; });
}

// Reads "NAME|RARITY", which the attacker's game has written.
SquadInfo PvPRivalProgressionData::FaceOf(const QV_Session& raid) {
    std::vector<std::string> words = Split(raid.OppnInfo().customData, '|');
    if (words.size() != 2) return {};
    return {ParseEnum(words[0], eCharacterNames::None), ParseEnum(words[1], eRarity::NONE)};
}

bool PvPRivalProgressionData::FinishNode() {
    if (!m_bPvpRivalSessionOn || !GetNodePlayable(m_currentNodeIndex)) return false;
    HandleNodeReward();
    DifficultyProgressionData& map = *GetDifficultyData();
    map.GetNode(m_currentNodeIndex)->m_status = eStatus::COMPLETED;
    NodeProgressionData* next = map.GetNode(m_currentNodeIndex + 1);
    if (!next) return End(true), false;
    ++m_currentNodeIndex;
    next->m_status = eStatus::UNLOCKED;
    return true;
}

void PvPRivalProgressionData::ResetProgression() {
    if (m_bPvpRivalSessionOn) End(false);
}

void PvPRivalProgressionData::End(bool won) {
    m_bPvpRivalSessionOn = false;
    RepairRobots();
    OnEnded(won);
    pointsPromised = 0;
    m_activeSessionId.clear();
    m_currentNodeIndex = 0;
    if (!won) return;
    Give(RunReward());
    std::string word = fmt::format("k_VS_RIVAL_COMPLETE_DESC_{}", Random::Show.Range(1, 6));
    if (RunReward().m_ItemList.empty())
        PanelNotificationEvents::AddMessage("RivalBeaten", Localize(word, Title()), 3, 0);
    else
        RewardAnalyser::CacheRewards(eGameMode::MAX, Localize("k_VS_RIVAL_COMPLETE"), Localize(word, Title()),
                                     RunReward().m_ItemList);
}

double PvPRivalProgressionData::GetSquadCoins() const {
    const VERSUS_SQUAD& v = GameVariables::Instance().VersusSquad;
    struct Row {
        int coinMin, coinMax, ratingMin, ratingMax;
    };
    const Row rows[] = {{v.CoinMin1Star, v.CoinMax1Star, v.RatingMin1Star, v.RatingMax1Star},
                        {v.CoinMin2Star, v.CoinMax2Star, v.RatingMin2Star, v.RatingMax2Star},
                        {v.CoinMin3Star, v.CoinMax3Star, v.RatingMin3Star, v.RatingMax3Star},
                        {v.CoinMin4Star, v.CoinMax4Star, v.RatingMin4Star, v.RatingMax4Star},
                        {v.CoinMinHero, v.CoinMaxHero, v.RatingMinHero, v.RatingMaxHero}};
    double coins = 0;
    for (const auto& robot : PlayerData::Instance->RivalDefenseTeam().GetCharacterListForTeam()) {
        // Rarities without a row of their own earn as much as four stars.
        const Row& row = rows[robot->m_characterRarity <= eRarity::HERO ? Number(robot->m_characterRarity) : 3];
        // A robot's rating includes overdrive, so robots with more of it earn more.
        const float range = float(row.ratingMax - row.ratingMin), above = robot->m_CharRating - float(row.ratingMin);
        const float part = range > 0 ? std::clamp(above / range, 0.0f, 1.0f) : 0;
        coins += std::lerp(float(row.coinMin), float(row.coinMax), part);
    }
    return coins;
}

PvPRivalProgressionData& PvPRivalProgressionData::Current() { return *PvPRecords::Instance->m_pvpRivalMode; }
bool PvPRivalProgressionData::IsOpen() {
    return AccountLevel::OfPlayer() >= GameVariables::Instance().m_PvP_Rivals_Config.LevelRequirement;
}

void PvPRivalProgressionData::OnDefenseChanged() {
    Income.Synchronize();
    double coins = GetSquadCoins();
    if (Income.State() == eCoinGenerationStates::Claim) return;
    if (coins <= 0) return Income.Clear();
    if (Income.State() == eCoinGenerationStates::Active) return Income.SetCoins(coins);
    Income.Intiate(coins);
}

// Whether the player can claim what the defending robots have earned. Also updates the rate at which they earn.
bool PvPRivalProgressionData::HasIncome() {
    Income.Synchronize();
    if (Income.State() == eCoinGenerationStates::Active) Income.SetCoins(GetSquadCoins());
    return Income.State() == eCoinGenerationStates::Claim;
}

int PvPRivalProgressionData::ClaimIncome() {
    if (!HasIncome()) return 0;
    int respect = int(Income.TotalIncome());
    Income.Clear();
    totalInomeEarnedThroughDefense += respect;
    PvPProgressionData::Own().m_PvPStatsData.AddRespect(eVersusMode::RIVALS, respect);
    PvPSeasons::Add(respect);
    EconomyEvents::OnProgress(eItemCategory::MAX, 0, float(respect) * 0.0001f);
    OnDefenseChanged();
    SaveProgress();
    return respect;
}

eGameMode PvPRivalProgressionData::Mode() const { return eGameMode::PVP_RIVAL; }
std::string PvPRivalProgressionData::Title() const { return m_opponentData ? m_opponentData->ShownName() : ""; }

std::string PvPRivalProgressionData::HowFar() const {
    return Localize("k_VS_RIVAL_PROGRESS", m_currentNodeIndex, m_episodeData->GetDifficulty(0).Nodes.size());
}

std::string PvPRivalProgressionData::RivalAlliance() const {
    return m_opponentData ? UILabel::Plain(m_opponentData->alliance) : "";
}
int PvPRivalProgressionData::RivalLevel() const { return m_opponentData ? m_opponentData->XpLevel : 0; }

DifficultyProgressionData* PvPRivalProgressionData::GetDifficultyData(int difficulty) {
    return m_episodeProgressionData.GetDifficulty(difficulty);
}

void PvPRivalProgressionData::SaveProgress() { SaveChanges::Changed(SaveChanges::PROGRESSION); }

MapProgress::Streaks PvPRivalProgressionData::GetStreaks() {
    return {streaksInRun_[0], streaksInRun_[1], streaksInRun_[2], streaksInRun_[3]};
}

Ptr<EntryEligibilty> PvPRivalProgressionData::Rules() {
    auto rules = Make<EntryEligibilty>();
    rules->moveGender = {eMoveGender::MALE_ONLY};
    return rules;
}

const EntryEligibilty* PvPRivalProgressionData::EntryRules() const {
    static const Ptr<EntryEligibilty> rules = Rules();
    return rules.Get();
}

// The outfits of the rival's robots as numbers, such as "3,0,1".
static std::string OutfitsOf(const PvPOpponentUserData& rival) {
    std::vector<std::string> worn;
    for (const auto& robot : rival.GetTeamDetails()) worn.push_back(std::to_string(Number(robot->m_eAppliedOutFit)));
    return engine::Join(worn, ",");
}

static void Dress(const PvPOpponentUserData& rival, const std::string& outfits) {
    std::vector<std::string> worn = Split(outfits, ',');
    worn.resize(rival.m_OpponentTeam.size());
    for (std::size_t i = 0; const auto& robot : rival.GetTeamDetails())
        robot->m_eAppliedOutFit = ParseEnum(worn[i++], eCharOutFitIDs::None);
}

std::string PvPRivalProgressionData::Pack() const {
    PvPOpponentUserData rival;
    TextRecord::Part map, progress, outfits;
    if (m_bPvpRivalSessionOn && m_opponentData) {
        rival = *m_opponentData;
        map = m_episodeData->Pack();
        progress = m_episodeProgressionData.Pack(0, Mode(), m_currentNodeIndex);
        outfits = OutfitsOf(rival);
    }
    return TextRecord::Pack(*this, "a;", rival, map, progress, outfits);
}
void PvPRivalProgressionData::Saved(TextRecord::Fields& text, PvPOpponentUserData& rival, TextRecord::Part& map,
                                    TextRecord::Part& progress, TextRecord::Part& outfits) {
    VersusRecord& record = rival.record;
    text(m_bPvpRivalSessionOn, m_currentNodeIndex, map, progress, rival.m_oppDisplayName, Income, rival.m_username,
         totalInomeEarnedThroughDefense, m_activeSessionId, rival.alliance, rival.XpLevel, rival.m_bIsBot, record.best,
         record.streak, record.won, record.lost, pointsPromised, outfits);
}

void PvPRivalProgressionData::Load(std::string_view text) {
    auto rival = Make<PvPOpponentUserData>();
    TextRecord::Part mapText, progress, outfits;
    TextRecord::Load(text, *this, "a;", *rival, mapText, progress, outfits);
    m_currentDifficultyIndex = 0;
    auto episode = Make<EpisodeData>();
    Result<void> map = mapText.empty() ? Fail("there is none") : episode->Load(mapText);
    if (m_bPvpRivalSessionOn && !map) Log::Error("Rivals", "the map that he was on: {}", map.Error());
    m_bPvpRivalSessionOn = m_bPvpRivalSessionOn && map;
    if (!m_bPvpRivalSessionOn) return void(m_currentNodeIndex = 0);
    m_episodeData = episode;
    m_episodeProgressionData = {};
    m_episodeProgressionData.InitFromSO(*episode, Mode());
    m_episodeProgressionData.Load(progress, Mode(), -1, *episode);
    for (const auto& node : episode->GetDifficulty(0).Nodes) rival->m_OpponentTeam.push_back(node->GetOpponent(0, 0));
    Dress(*rival, outfits);
    m_opponentData = rival;
}
