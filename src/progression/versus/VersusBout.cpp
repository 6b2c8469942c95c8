#include "progression/versus/VersusBout.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <tuple>

#include "config/GameVariables.h"
#include "config/KeptFile.h"
#include "config/Localization.h"
#include "core/Arenas.h"
#include "core/MatchTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_League.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/OpponentData.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventMap.h"
#include "progression/events/ModeData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusRewards.h"
#include "progression/versus/VsCharWeightMatrix.h"
#include "robots/CharMasterCollection.h"
#include "robots/Outfits.h"

VersusProgressDisplay VersusProgressDisplay::Now(eVersusMode mode, const EventData* event) {
    const PvPProgressionData& progress = PvPProgressionData::Own();
    Ptr<EventData> season = PvPSeasons::Active();
    return {VersusRecord::Of(mode, progress.m_PvPStatsData, progress.m_EventSpecificDataHandler, event),
            event ? std::max(0.0, progress.PointsIn(*event)) : 0, season ? std::max(0.0, season->Score()) : 0};
}

std::string VersusProgressDisplay::Factor(int winStreak, const EventData& event) {
    auto record = PvPProgressionData::Own().m_EventSpecificDataHandler.GetEventSpecificData(event.LeagueID());
    const int isDeathSquad = record ? record->m_IsDeathSquad : 0;
    return FormatText("x{0:0.##}", EventData::GetMutiplierforTag(winStreak, &event, isDeathSquad).Multiplier);
}

VersusBout& VersusBout::Current() {
    static VersusBout bout;
    [[maybe_unused]] static const bool once =
        (engine::OnReset([] { bout = {}; }), MapEvents::OnFightForgotten.Add([] { bout.node = -1; }), true);
    return bout;
}

void VersusBout::Choose(eVersusMode newMode, Ptr<EventData> newEvent) {
    *this = {};
    mode = newMode, event = std::move(newEvent);
    MapPosition::Current().isSponsored = IsSponsored();
}

void VersusBout::Challenge(const QV_User& user, const std::string& shownName, bool asOwn) {
    Choose(eVersusMode::SINGLE, {});
    isChallenge = isDue = true, isOwn = asOwn, wanted = user.userName, wantedName = shownName;
    awaited = Awaited(user, Accept().Get());
}

Ptr<QV_Challenge> VersusBout::Accept() {
    Ptr<QV_Challenge> open = Answered();
    if (open) session = open->id, toBeat = open->theirs;
    return open;
}

bool VersusBout::IsByPoints() { return MapPosition::Mode() == eGameMode::PVP_EVENT && Current().isChallenge; }

Ptr<QV_Challenge> VersusBout::Answered() const {
    if (isOwn) return nullptr;
    Ptr<QV_Challenge> open = QV_SignedIn::isPlayerValid() ? QV_Friends::Own().OpenWith(wanted) : nullptr;
    return open && !open->isMine ? open : nullptr;
}

bool VersusBout::IsOver() const {
    if (event) return event->Status() != QV_LeagueStatus::Started;
    Ptr<QV_Challenge> open = Answered();
    return toBeat && (!open || open->IsOver());
}

bool VersusBout::IsOutdated() const {
    if (!isChallenge || !opponent || !QV_SignedIn::isPlayerValid()) return false;
    Ptr<QV_Challenge> now = Answered();
    return IsOver() || session != (now ? now->id : "");
}

std::optional<int> VersusBout::PointsOfOther() const {
    if (toBeat || !QV_SignedIn::isPlayerValid()) return toBeat;
    Ptr<QV_Challenge> begun = QV_Friends::Own().FindChallenge(session);
    bool isAnswered = begun && !begun->result.empty() && !begun->IsUnfought();
    return isAnswered ? std::optional(begun->theirs) : std::nullopt;
}

bool VersusBout::IsMissed() const { return reached < PointsOfOther().value_or(0); }

std::string VersusBout::Outcome(bool isKnockedOut) const {
    const std::string name = opponent ? opponent->ShownName() : wanted;
    std::optional<int> theirs = PointsOfOther();
    if (!theirs) return Localize("k_CHALLENGE_STANDS", reached, name);
    const char* beaten = isKnockedOut ? "k_CHALLENGE_BEATEN_KO" : "k_CHALLENGE_BEATEN";
    const char* key = reached > *theirs ? beaten : reached < *theirs ? "k_CHALLENGE_MISSED" : "k_CHALLENGE_EQUAL";
    return Localize(key, name, *theirs);
}

bool VersusBout::HasPrize() const {
    return ring && !ring->GetNode(0, 0)->m_nodeFightList[0]->m_reward.m_ItemList.empty();
}
std::string VersusBout::PrizeRule() const {
    return Localize(HasPrize() ? "k_CHALLENGE_PRIZES" : "k_CHALLENGE_NO_PRIZES");
}

static PvPRivalProgressionData& Run() { return PvPRivalProgressionData::Current(); }

void VersusBout::GoOn() {
    if (opponent && opponent == Run().m_opponentData) return;
    Choose(eVersusMode::RIVALS, {});
    opponent = Run().m_opponentData;
    before = VersusProgressDisplay::Now(mode, nullptr);
}

void VersusBout::Resume() const {
    MapPosition::Current().m_gameMode = GameMode();
    MapPosition::Current().isSponsored = IsSponsored();
    EventManager::Instance->currentEvent = event;
}

int VersusBout::Places() const {
    if (mode == eVersusMode::RIVALS) return PlayerData::Instance->m_teamSystem->GetTeam(mode)->GetUnlockedSlotCount();
    if (!event) return 1;
    const int room = PlayerData::Instance->m_teamSystem->GetTeam(mode)->Count();
    return std::max(1, std::min(event->m_TagPlayerCount, room));
}

Ptr<EntryEligibilty> VersusBout::EntryRules() const {
    if (mode == eVersusMode::RIVALS) return PvPRivalProgressionData::Rules();
    return event ? Ptr<EntryEligibilty>(event->modeData) : nullptr;
}

VersusOpponents::Robots VersusBout::Squad() const {
    VersusOpponents::Robots squad = PlayerData::Instance->m_teamSystem->GetTeam(mode)->GetCharacterListForTeam();
    squad.resize(std::min(squad.size(), std::size_t(Places())));
    return squad;
}

VersusOpponents::Robots VersusBout::Mates(bool own) const {
    if (own) return PlayerData::Instance->m_teamSystem->GetTeam(mode)->GetCharacters();
    return mode == eVersusMode::RIVALS ? opponent->GetTeamDetails() : VersusOpponents::Robots();
}

eGameMode VersusBout::GameMode() const {
    return mode == eVersusMode::RIVALS ? eGameMode::PVP_RIVAL : eGameMode::PVP_EVENT;
}

bool VersusBout::IsSponsored() const { return event && event->IsSponsored(); }
bool VersusBout::IsCounted() const { return !event || !event->league || event->league->bIsSessionBased; }
bool VersusBout::TakesBusy() const { return isChallenge || (mode == eVersusMode::TAG && IsSponsored()); }

static bool Rests(const Ptr<CharacterDetails>& robot) {
    auto owned = PlayerData::Instance->GetOwnedCharacter(robot->m_eNames, robot->m_characterRarity);
    return owned && owned->OnCoolDown();
}
bool VersusBout::IsForPointsAlone() const { return isChallenge && std::ranges::any_of(Squad(), &Rests); }

bool VersusBout::IsBadlyHurt(const CharacterDetails& robot) { return robot.HealthFactor() < 0.5f; }

static int Wounds(const Ptr<CharacterDetails>& robot) {
    return robot->CurrentHealth() <= 0 ? 2 : VersusBout::IsBadlyHurt(*robot);
}

// All robots of a proposed team for an event have the same gender. This keeps the gender with more robots that can
// fight.
static void KeepOneGender(VersusOpponents::Robots& robots, const VersusOpponents::Robots& chosen, int places) {
    auto worth = [&](bool male) {
        int count = 0, standing = 0, whole = 0, wanted = 0;
        float strength = 0;
        for (auto& robot : robots) {
            if (robot->m_IsMale != male || ++count > places) continue;
            standing += Wounds(robot) < 2, whole += Wounds(robot) == 0;
            wanted += std::ranges::count(chosen, robot) > 0, strength += robot->m_CharRating;
        }
        return std::tuple(standing, whole, wanted, strength);
    };
    std::erase_if(robots, [male = worth(true) >= worth(false)](auto& robot) { return robot->m_IsMale != male; });
}

VersusOpponents::Robots VersusBout::Able() const {
    auto robots = PlayerData::Instance->AllCharacters();
    std::erase_if(robots, [&, rules = EntryRules()](auto& robot) {
        const TeamSystem& teams = *PlayerData::Instance->m_teamSystem;
        return (rules && !rules->GetEligible(robot)) ||
               (!TakesBusy() && teams.BusyIn(robot->Info(), GameMode()) != eGameMode::NONE);
    });
    return robots;
}

VersusOpponents::Robots VersusBout::Free() const {
    auto robots = Able();
    if (TakesBusy()) return robots;
    std::erase_if(robots, &Rests);
    return robots;
}

VersusOpponents::Robots VersusBout::Proposal() const {
    const Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(mode);
    VersusOpponents::Robots robots = Free(), chosen;
    for (const CharacterSlot& slot : team.m_characterSlots)
        if (team.m_id == Team::PlayersChoice && slot.GetCharacter()) chosen.push_back(slot.GetCharacter());
    StableSort(robots, {}, [&](auto& robot) { return std::ranges::find(chosen, robot) - chosen.begin(); });
    if (isChallenge) StableSort(robots, {}, &Rests);  // resting robots come last, because they would win no reward
    VersusOpponents::Robots inOrder = robots;  // the order in which the team is proposed, whatever the robots' damage
    StableSort(robots, {}, Wounds);
    if (event) KeepOneGender(robots, chosen, Places());
    robots.resize(std::min(robots.size(), std::size_t(Places())));
    std::erase_if(inOrder, [&](auto& robot) { return !std::ranges::count(robots, robot); });
    return inOrder;
}

void VersusBout::FillTeam() {
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(mode);
    team.ResetPvPCharacters(GameMode(), Places(), TakesBusy());
    auto robots = Proposal(), before = team.GetCharacterListForTeam();
    auto comes = [&](auto& robot) { return std::ranges::count(robots, robot) > 0; };
    if (before.empty() || !std::ranges::all_of(before, comes)) team.m_id.clear();
    robots.resize(std::size_t(Places()));
    for (int place = 0; place < Places(); ++place) team.SetCharacterForSlot(robots[std::size_t(place)], place);
}

Ptr<CharacterDetails> VersusBout::WhoIsMissing() const {
    if (PlayerData::Instance->m_teamSystem->GetTeam(mode)->m_id == Team::PlayersChoice) return nullptr;
    auto squad = Squad(), robots = Free();
    auto isWeaker = [](auto& one, auto& other) { return one->m_CharRating < other->m_CharRating; };
    auto weakest = std::ranges::min_element(squad, isWeaker);
    auto missing = std::ranges::find_if(robots, [&](auto& robot) {
        return Wounds(robot) && !std::ranges::count(squad, robot) && weakest != squad.end() &&
               isWeaker(*weakest, robot);
    });
    return missing == robots.end() ? nullptr : *missing;
}

Ptr<COwnedCharacter> VersusBout::WhoRests() const {
    auto all = PlayerData::Instance->GetOwnedCharacters();
    auto best = std::ranges::max_element(all, {}, [](auto& owned) { return owned->CharacterRating(); });
    return (isChallenge || !TakesBusy()) && best != all.end() && (*best)->OnCoolDown() ? *best : nullptr;
}

Currency VersusBout::SearchCost(bool again) const {
    if (isChallenge) return {};
    const GameVariables& rules = GameVariables::Instance();
    auto costOf = [again](const auto& config) {
        return again ? Currency(config.ReMatchCostType, config.ReMatchCostAmount)
                     : Currency(config.FindCostType, config.FindCostAmount);
    };
    if (mode == eVersusMode::RIVALS) return avenges.empty() ? costOf(rules.m_PvP_Rivals_Config) : Currency();
    if (!event) return costOf(rules.m_PvP_1v1_Config);
    Currency own = again ? Currency(event->m_rematchCostType, event->m_rematchCostAmt)
                         : Currency(event->m_findCostType, event->m_findCostAmt);
    if (own.Type > eCurrency::None && own.Type < eCurrency::Max && own.Amount >= 0) return own;
    return costOf(event->IsSponsored()           ? rules.m_PVP_Tag_Config_Brisko
                  : event->m_TagPlayerCount == 3 ? rules.m_PvP_Tag_Config_3v3
                                                 : rules.m_PvP_Tag_Config);
}

SquadWeight VersusBout::Weight() const {
    if (!event) return {};
    static VsCharWeightMatrix weights;
    static KeptFile kept;
    if (kept.IsOld()) weights.Initialize();
    int streak = PvPProgressionData::Own().m_EventSpecificDataHandler.Of(*event).m_Winsteak;
    return {weights.GetMyVSTeamWeight(Squad()), VsCharWeightMatrix::GetTargetVersusTeamWeight(*event, streak)};
}

bool VersusBout::DecideDeathSquad() {
    bool isTooLight = int(Squad().size()) == Places() && Weight().IsTooLight();
    if (event) PvPProgressionData::Own().m_EventSpecificDataHandler.Of(*event).m_IsDeathSquad = isTooLight;
    return isTooLight;
}

OpponentRules VersusBout::SingleRules(const PvPStatsData& stats) {
    OpponentRules rules = RulesFor(stats.Adj_WinLoseCount_1v1 + stats.Winstreak_1v1 - stats.LossStreak_1v1,
                                   GameVariables::Instance().m_PvP_1v1_Config.BotsRatingvariation);
    rules.sparesClass = stats.WinCount_1v1 + stats.LoseCount_1v1 < 3;  // only in the player's first fights
    return rules;
}

// Opponents follow the player's form. A few wins or defeats only change how well the AI plays. After more of them, the
// robots' strength changes, too.
OpponentRules VersusBout::RulesFor(int form, float spread) {
    constexpr int OfFighters = 6;
    float more = std::clamp(0.03f * float(form - std::clamp(form, -OfFighters, OfFighters)), -0.5f, 1.5f);
    return {.least = more - spread,
            .most = more + spread,
            .rarityByRating = true,
            .difficulty = std::clamp(50 + 5 * form, 1, 99)};
}

OpponentRules VersusBout::Rules() const {
    const PvPStatsData& stats = PvPProgressionData::Own().m_PvPStatsData;
    if (mode == eVersusMode::RIVALS) {
        OpponentRules rules = RulesFor(stats.Adj_WinLoseCount_Rivals + stats.Winstreak_Rivals - stats.LossStreak_Rivals,
                                       GameVariables::Instance().m_PvP_Rivals_Config.BotsRatingvariation);
        rules.entry = EntryRules();
        return rules;
    }
    if (!event) return SingleRules(stats);
    OpponentRules rules = EventRules();
    if (rules.behaviour == eAiBalanceInfo::NONE || rules.behaviour == eAiBalanceInfo::MAX)
        rules.behaviour = eAiBalanceInfo::NONE;  // each robot has its own behaviour
    return rules;
}

bool VersusBout::HasTeam(const std::string& summary) const {
    if (!event || event->IsSponsored()) return true;
    PvPOpponentUserData met;
    met.LoadData(summary);
    return !VersusOpponents(1).Nearest(met.m_OpponetUserAllCharacter, Squad(), Rules()).empty();
}

OpponentRules VersusBout::EventRules() const {
    auto record = PvPProgressionData::Own().m_EventSpecificDataHandler.GetEventSpecificData(event->LeagueID());
    int streak = record ? record->m_Winsteak : 0, isDeathSquad = record ? record->m_IsDeathSquad : 0;
    PVP_TAG_MULTIPLIERS row = EventData::GetMutiplierforTag(streak, event.Get(), isDeathSquad);
    OpponentRules rules{.least = row.MinRange,
                        .most = row.MaxRange,
                        .behaviour = row.AIBehaviour,
                        .difficulty = row.AIDifficulty > 0 ? std::min(row.AIDifficulty, 99) : 50};
    if (event->modeData) rules.entry = event->modeData;
    if (isDeathSquad == 1) {
        auto allowed = event->modeData ? event->modeData->rarityList : std::vector<eRarity>();
        const auto squad = Squad();
        const CharacterDetails& first = *squad[0];
        const bool isMixed = std::ranges::any_of(squad, [&](auto& robot) { return robot->m_IsMale != first.m_IsMale; });
        rules.rarity = isMixed ? eRarity::STAR_4 : PlayerData::GetDeathSquadRarityForEvent(allowed, first.m_IsMale);
        return rules;
    }
    const VsThresholdData* own = event->m_VsThresholdData.Get();
    if (!own) return rules;
    auto reached = std::size_t(
        std::ranges::count_if(VsCharWeightMatrix::StreakSteps(*event), [=](int at) { return at <= streak; }));
    if (reached < own->AIBehaviourList.size()) rules.behaviour = own->AIBehaviourList[reached];
    if (reached < own->AIDifficulty.size()) {
        const int told = own->AIDifficulty[reached];
        rules.difficulty = told > 0 ? std::min(told, 99) : 50;
    }
    return rules;
}

OpponentRules VersusBout::RulesForPeople() const {
    OpponentRules rules = Rules();
    if (event) return rules;
    const auto& config = GameVariables::Instance().m_PvP_1v1_Config;
    const float more = config.PlayerMatchMakingVariations - config.BotsRatingvariation;
    rules.least -= more, rules.most += more;
    return rules;
}

static std::vector<SquadInfo> ReadRobots(const std::string& sent) {
    return engine::FromJson<std::vector<SquadInfo>>(sent).Or({});
}

// The robot that has set the points to beat, or else the first one on that player's profile.
static SquadInfo Challenger(const QV_User& user, const QV_Challenge* open) {
    if (auto fought = ReadRobots(open ? open->theirRobots : ""); !fought.empty()) return fought[0];
    PlayerProfileData page;
    page.Load(user.extras);
    auto first = page.FirstRobot();
    return first ? first->m_character->Info() : SquadInfo();
}

static VersusOpponents::Robots OnPageOf(const QV_User& user) {
    PlayerProfileData page;
    page.Load(user.extras);
    VersusOpponents::Robots robots;
    for (auto& robot : page.GetTopCharacters(page.totalNumberOfHeroes))
        if (robot) robots.push_back(robot->m_character);
    return robots;
}

// Chooses from the robots that are known of the other player. First comes the one that the player has seen, and then
// the strongest.
VersusOpponents::Team VersusBout::KnownOf(const QV_User& user, std::vector<CharacterDataSummary> robots,
                                          std::size_t most) const {
    for (auto& robot : OnPageOf(user)) robots.emplace_back(*robot);
    StableSort(robots, {}, [this](auto& one) {
        return std::tuple(one.m_eName != seen.ID, one.m_eRarityType != seen.Rarity, -one.m_rating);
    });
    VersusOpponents::Team team;
    for (auto& robot : VersusOpponents::Known(robots, Rules()))
        if (team.size() < most && !std::ranges::count(team, robot->m_eName, &OpponentData::m_eName))
            team.push_back(robot);
    return team;
}

VersusOpponents::Team VersusBout::TakeUp(const QV_User& user, const std::vector<CharacterDataSummary>& all) {
    seen = Challenger(user, Accept().Get());
    return KnownOf(user, all, 1);
}

// The rival's defence line, however strong. If the player avenges an attack by a bot, the robots on its profile are
// used. Empty if these are too strong for the player.
VersusOpponents::Team VersusBout::LineOf(const QV_User& user, const PvPOpponentUserData& saved) const {
    if (!user.bIsBot || avenges.empty()) return VersusOpponents::Known(saved.m_OpponetUserDefenceCharacter, Rules());
    auto squad = Squad();
    VersusOpponents::Team line = KnownOf(user, {}, squad.size());
    StableSort(line, {}, [](auto& robot) { return robot->m_characterDetails->m_CharRating; });
    float strength = 0, most = 0;
    for (auto& robot : line) strength += robot->m_characterDetails->m_CharRating;
    for (auto& robot : squad) most += robot->m_CharRating * (1 + Rules().most);
    return strength > most ? VersusOpponents::Team() : line;
}

static void TellApart(SquadInfo& other, const SquadInfo& own) {
    auto robot = CharMasterCollection::Instance().GetCharacter(other.ID, other.Rarity);
    if (robot && other.ID == own.ID && other.Outfit == own.Outfit)
        other.Outfit = Outfits::OtherThan(robot->m_prefabName, other.Outfit);
}

std::pair<SquadInfo, SquadInfo> VersusBout::Challengers(const QV_User& other, const QV_Challenge* fought) {
    auto met = ReadRobots(fought ? fought->robots : ""), theirs = ReadRobots(fought ? fought->theirRobots : "");
    if (met.size() == 2 && !theirs.empty()) met[1] = theirs[0];
    if (met.size() == 2 && met[0].Valid() && met[1].Valid()) {
        TellApart(met[1], met[0]);
        return {met[0], met[1]};
    }
    VersusBout bout;
    bout.mode = eVersusMode::SINGLE, bout.isChallenge = true;
    bout.FillTeam();
    auto squad = bout.Squad();
    SquadInfo own = squad.empty() ? PlayerData::Instance->m_bestCharacter : squad[0]->Info();
    SquadInfo answer = Challenger(other, fought);
    TellApart(answer, own);
    return {own, answer};
}

Ptr<CharacterDetails> VersusBout::Awaited(const QV_User& other, const QV_Challenge* open) {
    VersusBout bout;
    bout.mode = eVersusMode::SINGLE;
    bout.seen = Challenger(other, open);
    const VersusOpponents::Team known = bout.KnownOf(other, {}, 1);
    return !known.empty() && known[0]->m_eName == bout.seen.ID ? known[0]->m_characterDetails : nullptr;
}

bool VersusBout::IsFarStronger(const CharacterDetails& other, const CharacterDetails& own) {
    return other.m_CharRating > 1.5f * own.m_CharRating;
}

std::int64_t VersusBout::SeasonRespect(const EventSpecificDataHandler& events) {
    Ptr<EventData> season = PvPSeasons::Active();
    auto kept = season ? events.GetEventSpecificData(season->LeagueID()) : nullptr;
    return kept ? std::max<std::int64_t>(kept->m_RepectPoints, 0) : 0;
}

static int LevelOf(const QV_User& user) { return user.profileScores ? std::max(1, user.profileScores->level) : 1; }

// The record of a bot after this number of wins. The name is the seed, so a bot always has the same past.
static VersusRecord RecordAfterWins(const std::string& userName, int won) {
    Random chance(std::uint32_t(std::hash<std::string>()(userName)));
    const float defeats = chance.Range(0.5f, 1.0f);  // number of defeats per win
    VersusRecord record;
    for (int streakEnds = 1; record.won < won; record.Count(true)) {
        if (record.won < streakEnds) continue;
        const int longest = int(std::bit_width(unsigned(record.won))) - 1;
        streakEnds = record.won + chance.Range(1, std::max(longest, 1) + 1);
        record.lost = std::max(record.lost + 1, int(float(record.won) * defeats));
        record.streak = 0;
    }
    return record;
}

// A bot's record. After a fight against the player, it continues from that result.
static VersusRecord RecordOfBot(const QV_User& bot) {
    PlayerProfileData page;
    page.Load(bot.extras);
    const int won = int(page.totalVersusFightsWon);
    VersusRecord record = RecordAfterWins(bot.userName, won);
    const VersusRecord* known = PvPProgressionData::Own().bots.Find(bot.userName);
    if (known && known->won <= won) {
        const int lostThen = RecordAfterWins(bot.userName, known->won).lost;
        if (record.lost == lostThen) record.streak = known->streak + won - known->won;
        record.lost += known->lost - lostThen;
    }
    record.best = std::max(std::min(int(page.highestVersusWinStreak), won), record.streak);
    return record;
}

void VersusBout::Meet(const QV_User& user, std::string_view summary) {
    if (!wanted.empty()) wanted = user.userName;  // the player may have entered the shown name instead
    // For an opponent who was chosen by name, chance decides the same each time.
    Random chance(std::uint32_t(wanted.empty() ? Random::Show.Range(0, 1 << 30) : std::hash<std::string>{}(wanted)));
    VersusOpponents opponents(unsigned(chance.Range(0, 1 << 30)));
    auto found = Make<PvPOpponentUserData>();
    found->InitOpponent(user);
    found->LoadData(summary);
    OpponentRules rules = Rules();
    rules.shown = OnPageOf(user);
    if (mode == eVersusMode::RIVALS) found->m_OpponentTeam = LineOf(user, *found);
    else if (event && event->IsSponsored()) found->m_OpponentTeam = opponents.Mirror(Squad(), rules);
    else if (isChallenge) found->m_OpponentTeam = TakeUp(user, found->m_OpponetUserAllCharacter);
    else found->m_OpponentTeam = opponents.Choose(found->m_OpponetUserAllCharacter, Squad(), RulesForPeople());
    const bool isReady = !found->m_OpponentTeam.empty();
    if (!isReady && !user.bIsBot)  // tries that player's own robots first, even if their strength doesn't fit
        found->m_OpponentTeam = opponents.Nearest(found->m_OpponetUserAllCharacter, Squad(), rules);
    if (found->m_OpponentTeam.empty()) {  // no robots of the other player will do, so a team is generated
        rules.winners = winners;
        if (winners.empty()) rules.leader = seen.ID;
        found->m_OpponentTeam = opponents.Make(Squad(), rules);
    }
    if (!isReady && mode == eVersusMode::RIVALS)
        std::ranges::reverse(found->m_OpponentTeam);  // the strongest comes last
    CharacterDetails::TellApart(found->GetTeamDetails(), Squad());
    found->XpLevel = LevelOf(user);
    found->record = VersusRecord::Of(mode, found->m_OppPvPStatsData, found->m_OppEventSpecificDataHandler, event.Get());
    found->respect = SeasonRespect(found->m_OppEventSpecificDataHandler);
    if (user.bIsBot) found->record = RecordOfBot(user);
    opponent = found;
    ring = nullptr;
    found->TellTeam();
}

VersusOpponents::Robots VersusBout::AbsentWinners() const {
    VersusOpponents::Robots absent = winners, team = opponent->GetTeamDetails();
    std::erase_if(absent, [&](auto& robot) {
        return std::ranges::count(team, robot->Info(), [](auto& one) { return one->Info(); }) > 0;
    });
    return absent;
}

Ptr<EpisodeData> VersusBout::MakeRing() const {
    static constexpr const char* places[] = {"Versus_Single", "Versus_Duo", "Versus_Trio"};
    Ptr<EpisodeData> episode;
    if (event && !event->missionData.empty()) episode = ReadMapOf(*event);
    if (!episode) episode = EpisodeData::FromAsset(places[std::clamp(Places(), 1, 3) - 1]);
    if (episode->m_arenaType == eArenaType::NONE)
        episode->m_arenaType = eArenaType(Random::Show.Range(0, Number(eArenaType::MAX)));
    NodeFight& fight = *episode->GetNode(0, 0)->m_nodeFightList[0];
    fight.m_opponentList = opponent->m_OpponentTeam;
    fight.m_reward = IsSponsored() || !IsCounted() ? Reward() : PvPRewardData::Draw(mode);
    if (event && event->m_isTeamSelect)
        PlayerData::Instance->m_PlayerTeamSystem->OverrideFightRewardsForPvP_Event(fight.m_reward.m_ItemList);
    return episode;
}

void VersusBout::EnterRing() {
    if (!ring) ring = MakeRing();
    Reward& prize = ring->GetNode(0, 0)->m_nodeFightList[0]->m_reward;
    if (IsForPointsAlone()) prize = Reward();
    // Draws the missing reward if the player has changed to a robot that doesn't rest.
    else if (isChallenge && prize.m_ItemList.empty()) prize = PvPRewardData::Draw(mode);
    PlayedMap::Enter(eGameMode::PVP_EVENT, ring, *ring->GetNode(0, 0));
    MapPosition::Current().isSponsored = IsSponsored();
    before = VersusProgressDisplay::Now(mode, event.Get());
    isFought = isWon = false;
}
