#include "online/records/QV_League.h"

#include <cmath>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_Clan.h"
#include "online/records/LeagueEvents.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "platform/native/DeviceInfoManager.h"

namespace {

Ptr<QV_Player> Player() { return QV_SignedIn::Player(); }

// The type of a league, from one of the player's lists: for the league L7, the list has "3_L7" and an entry that begins
// with "L7|||", and the type is "3".
std::string TypeIn(const TextMap& leagues, const std::string& id) {
    for (auto& [key, entry] : leagues)
        if (entry.starts_with(id + "|||")) return key.substr(0, key.find('_'));
    return "";
}

}  // namespace

// Leaves out members that can't be read, such as a user without a name. The others still compete.
template <class T>
static List<T> ReadMembers(const Json& told) {
    List<T> read;
    for (const Json& one : told.Items())
        if (auto member = engine::FromJson<Ptr<T>>(one); member && *member) read.push_back(*member);
    return read;
}

void QV_LeagueGroup::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = GuidDigits(told["segment_id"].Text()), leagueId = told["evt_id"].Text();
    if (id.empty() || leagueId.empty()) return reader.Misfit(node, "a group");
    bIsClanBased = told["member_type"].Text() == "groups:clan", bIsUserBased = !bIsClanBased;
    if (bIsClanBased) clanList = ReadMembers<QV_Clan>(told["members"]);
    else userList = ReadMembers<QV_User>(told["members"]);
}

void QV_League::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = told["league_id"].Text();
    auto isNumber = [&told](const char* time) { return told[time].Long(1) == told[time].Long(0); };
    if (id.empty() || !isNumber("start_time_timestamp") ||
        (told["end_time_timestamp"] && !isNumber("end_time_timestamp")) || (told["config"] && !told["config"].IsList()))
        return reader.Misfit(node, "a league");
    ReadTold(told, "name", name, "description", description, "time_remaining.total_seconds", timeRemaining, "type_id",
             type_id, "leagueHashCode", LeagueHashCode);
    if (!told["start_time"].Text().empty()) startTimeStamp = GameClock::Limit(told["start_time_timestamp"].Long());
    endTimeStamp = GameClock::Limit(told["end_time_timestamp"].Long());
    if (Ptr<QV_League> known = Player() && Player()->leagues ? Player()->leagues->GetLeague(id) : nullptr)
        Category = known->Category;  // stays as it was, because not every answer has the category
    // An answer must give the category's name: a number is ignored.
    if (auto* named = EnumTableOf(Category).Find(std::string_view(told["category"].Text())))
        Category = QV_LeagueCategory(named->value);
    for (const Json& config : told["config"].Items())
        ReadConfig(ToLower(config["config_type"].Text()), config["config_data"]);
    JoinExisting();
}

void QV_League::EmptyGameScores() {
    for (auto& board : leaderboardConfigs)
        if (board->IsClanBased()) board->gameScores = nullptr, board->you = nullptr;
}

void QV_League::CopyFrom(const QV_League& told) {
    LeagueDetails before = std::exchange(static_cast<LeagueDetails&>(*this), told);
    if (type_id.empty()) type_id = before.type_id;
    if (LeagueHashCode.empty()) LeagueHashCode = before.LeagueHashCode;
    for (auto& board : leaderboardConfigs)
        for (auto& old : before.leaderboardConfigs)
            if (old->id == board->id) board->KeepFrom(*old);
    JoinExisting();
}

void QV_League::ReadConfig(const std::string& type, const Json& blocks) {
    if (type == "leaderboards") return ReadBoards(blocks);
    if (type == "localization") return ReadNames(blocks);
    for (const Json& block : blocks.Items()) {
        if (!block.IsObject() || !block.Size()) continue;
        if (type == "rewards") {
            rewardConfigs.emplace_back(block);
            Log::Debug("Online", "league {} rewards {}", id, block.Print());
        }
        if (type == "eligibility") eligiblityConfigs.emplace_back(block);
        if (type == "custom") customConfigs.emplace_back(block);
        if (type == "extras") extrasConfigs.emplace_back(block);
        if (type == "skip_processing" && skipProcessingConfig.empty()) skipProcessingConfig.emplace_back(block);
        if (type == "platform") platformConfigs.emplace_back(block);
        if (type == "segmentation" && groupConfigs.emplace_back(block).groupSize > 0) {
            bIsGroupingBased = true;
            bIsClanGroupingBased = groupConfigs.back().IsClanBased;
            bIsUserGroupingBased = groupConfigs.back().IsUserBased;
        }
    }
}

bool QV_League::IsProcessSkipped(QV_SkipProcessingConfig::eProcessing process) const {
    return !skipProcessingConfig.empty() && skipProcessingConfig[0][std::string(NameOf(process)).c_str()].Text() == "1";
}

void QV_League::ReadNames(const Json& blocks) {
    for (const Json& block : blocks.Items()) {
        const Json& texts = block[DeviceInfoManager::GetLanguage()];
        if (!texts) continue;
        if (std::string text = texts["name"].Text(); !text.empty()) name = text;
        if (std::string text = texts["description"].Text(); !text.empty()) description = text;
        return;
    }
}

static constexpr std::size_t MaxBoards = 50;  // an upper limit, because the game fetches each leaderboard

void QV_League::ReadBoards(const Json& blocks) {
    for (const Json& block : blocks.Items()) {
        if (!block.IsObject() || !block.Size() || leaderboardConfigs.size() >= MaxBoards) continue;
        auto board = leaderboardConfigs.emplace_back(Make<QV_LeaderboardConfig>(block));
        board->league_id = id;
        bIsSessionBased |= board->bIsSessionBased, bIsLeagueBased |= board->bIsLeagueBased;
        bIsProfileScoreBased |= board->bIsProfileScoreBased, bIsClanBased |= board->bIsClanBased;
    }
}

void QV_League::JoinExisting() {
    Ptr<QV_Player> player = Player();
    if (!player) return;
    std::string type = TypeIn(player->existingLeagues, id);
    if (type.empty()) type = TypeIn(player->pastLeagues, id);
    if (type.empty()) return;
    bIsEligible = true;
    if (type_id.empty()) type_id = type;
}

bool QV_League::IsValidLeague() const {
    Ptr<QV_Player> player = Player();
    std::string device = player && player->login ? player->login->device : "";
    for (const QV_PlatformConfig& platform : platformConfigs) {
        Log::Debug("Online", "league {}: game_id {}, device {}, IsCrossPlatform {}", id, platform.game_id,
                   platform.device, platform.IsCrossPlatform());
        if (platform.IsCrossPlatform()) return true;
        if (!platform.game_id.empty() && !platform.device.empty() && platform.game_id == QV_ServerLayer::QV_GameID &&
            engine::EqualsIgnoreCase(platform.device, device))
            return true;
    }
    return false;
}

QV_LeagueStatus QV_League::GetStatus() const {
    std::int64_t now = GameClock::Seconds();
    if (timeRemaining == -2 || now < startTimeStamp) return QV_LeagueStatus::UpComing;
    bool isOver = endTimeStamp > 0 && (timeRemaining == -1 || now >= endTimeStamp);
    return isOver ? QV_LeagueStatus::Completed : QV_LeagueStatus::Started;
}

// Seconds until `timeOffsetSec` after `moment`. Once these are over, the seconds since `moment`, below 0.
double QV_League::Until(std::int64_t moment) const {
    double left = double(moment - GameClock::Seconds());
    return left > -timeOffsetSec ? left + timeOffsetSec : left;
}

void QV_League::UpdateStatus() {
    if (status_ == QV_LeagueStatus::None) SetStatus(GetStatus());
}

void QV_League::SetStatus(QV_LeagueStatus status) {
    if (status == status_) return;
    QV_LeagueStatus before = std::exchange(status_, status);
    if (status == QV_LeagueStatus::Completed) {
        // Forgets ranks that were read before the end, because they may have changed.
        for (auto& board : leaderboardConfigs)
            if (before == QV_LeagueStatus::Started && board->you && board->you->timestamp < endTimeStamp)
                board->you = nullptr;
    }
    RefreshTimeRemaining();  // so that listeners of the event see the right time
    if (before != QV_LeagueStatus::None) LeagueEvents::OnLeagueStatusChangedEvent(Ptr<QV_League>(shared_from_this()));
}

void QV_League::RefreshTimeRemaining() {
    constexpr double Years = 1e9;  // an endless league always has time left
    if (status_ == QV_LeagueStatus::Started) timeRemaining = IsEndless() ? Years : Until(endTimeStamp);
    if (status_ == QV_LeagueStatus::UpComing) timeRemaining = Until(startTimeStamp);
    if (status_ == QV_LeagueStatus::Completed) timeRemaining = 0;
}

void QV_League::Update(double seconds) {
    bool started = status_ == QV_LeagueStatus::Started;
    if ((!started && status_ != QV_LeagueStatus::UpComing) || (started && IsEndless())) return;
    timeRemaining -= seconds;
    constexpr double Leap = 5;  // seconds; a larger difference means that the clock was set or the program was stopped
    if (std::abs(timeRemaining - Until(started ? endTimeStamp : startTimeStamp)) > Leap) RefreshTimeRemaining();
    if (timeRemaining >= 0) return;
    SetStatus(started ? QV_LeagueStatus::Completed : QV_LeagueStatus::Started);
    LeagueEvents::OnLeagueTimeOverEvent();
}
