#include "online/records/QV_League.h"

#include <cmath>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/OBLeague.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"
#include "plugins/native/DeviceInfoManager.h"

namespace {

Ptr<QV_Player> Player() { return QV_SignedIn::Player(); }

// The type under which a list of the player's names the league: "3_L7" for L7.
std::string TypeIn(const TextMap& leagues, const std::string& id) {
    for (auto& [key, entry] : leagues)
        if (std::size_t split = key.find('_'); split != key.npos && key.substr(split + 1) == id)
            return key.substr(0, split);
    return "";
}

}  // namespace

void QV_LeagueGroup::CopyFrom(const OBLeagueSegmentInfo& segment) {
    id = segment.segment_id, leagueId = segment.event_id, bIsFull = segment.is_full, createdAt = segment.created_at;
    bIsClanBased = segment.of_clans, bIsUserBased = !segment.of_clans;
    if (segment.clans.empty() && segment.users.empty()) return;  // not told this time
    clanList.clear(), userList.clear();
    for (auto& clan : segment.clans)
        if (auto read = engine::FromJson<Ptr<QV_Clan>>(*clan)) clanList.push_back(*read);
    for (auto& user : segment.users)
        if (!user->UserName().empty()) userList.push_back(QV_User::Create(user));
}

Ptr<QV_League> QV_League::Create(const OBLeague& league) {
    if (league.start_time.IsEmpty()) return nullptr;
    auto made = Make<QV_League>();
    made->CopyFrom(league);
    return made;
}

void QV_League::CopyFrom(const OBLeague& league) {
    if (league.start_time.IsEmpty()) return;
    id = league.league_id, name = league.name, description = league.description;
    startTimeStamp = league.start_time_timestamp, endTimeStamp = league.end_time_timestamp;
    timeRemaining = double(league.remaining_time);
    auto oldBoards = std::exchange(leaderboardConfigs, {});
    eligiblityConfigs.clear(), rewardConfigs.clear(), customConfigs.clear(), extrasConfigs.clear();
    platformConfigs.clear(), groupConfigs.clear(), skipProcessingConfig.clear();
    for (const OBLeagueConfig& config : league.configs) ReadConfig(ToLower(config.config_type), *config.config_data);
    for (auto& board : leaderboardConfigs)
        for (auto& old : oldBoards) {
            if (old->id != board->id) continue;
            if (!board->gameScores) board->gameScores = old->gameScores;
            if (!board->you) board->you = old->you;
        }
    JoinExisting();
}

void QV_League::ReadConfig(const std::string& type, const Json& blocks) {
    if (type == "leaderboards") return ReadBoards(blocks);
    if (type == "localization") return ReadNames(blocks);
    for (const Json& block : blocks.Items()) {
        if (!block.IsObject() || !block.Size()) continue;
        if (type == "rewards") rewardConfigs.emplace_back(block);
        if (type == "eligibility") eligiblityConfigs.emplace_back(block);
        if (type == "custom") customConfigs.emplace_back(block);
        if (type == "extras") extrasConfigs.emplace_back(block);
        if (type == "skip_processing" && skipProcessingConfig.empty()) skipProcessingConfig.emplace_back(block);
        if (type == "platform") bIsCrossPlatform |= platformConfigs.emplace_back(block).IsCrossPlatform();
        if (type == "segmentation" && groupConfigs.emplace_back(block).groupSize > 0) {
            bIsGroupingBased = true;
            bIsClanGroupingBased = groupConfigs.back().IsClanBased;
            bIsUserGroupingBased = groupConfigs.back().IsUserBased;
        }
    }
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

void QV_League::ReadBoards(const Json& blocks) {
    for (const Json& block : blocks.Items()) {
        if (!block.IsObject() || !block.Size()) continue;
        auto board = leaderboardConfigs.emplace_back(Make<QV_LeaderboardConfig>(block));
        board->league_id = id;
        bIsSessionBased |= board->bIsSessionBased, bIsLeagueBased |= board->bIsLeagueBased;
        bIsProfileScoreBased |= board->bIsProfileScoreBased, bIsClanBased |= board->bIsClanBased;
    }
}

// Whoever is in a league's list takes part in it, even when the service no longer says under which type.
void QV_League::JoinExisting() {
    Ptr<QV_Player> player = Player();
    if (!player) return;
    std::string type = TypeIn(player->existingLeagues, id);
    IsInExisting = !type.empty();
    if (type.empty()) type = TypeIn(player->pastLeagues, id);
    if (type.empty()) return;
    bIsEligible = true;
    if (type_id.empty()) type_id = type;
}

bool QV_League::IsValidLeague() const {
    Ptr<QV_Player> player = Player();
    std::string device = player && player->login ? player->login->device : "";
    for (const QV_PlatformConfig& platform : platformConfigs) {
        if (platform.IsCrossPlatform()) return true;
        if (!platform.game_id.empty() && !platform.device.empty() && platform.game_id == QV_ServerLayer::QV_GameID &&
            engine::EqualsIgnoreCase(platform.device, device))
            return true;
    }
    return false;
}

// ---- Status ----

QV_LeagueStatus QV_League::GetStatus(const OBLeague& league) {
    bool hasEnd = league.end_time_timestamp > 0;
    if (league.remaining_time == -2 || GameClock::Seconds() < league.start_time_timestamp)
        return QV_LeagueStatus::UpComing;
    if (hasEnd && (league.remaining_time == -1 || GameClock::Seconds() >= league.end_time_timestamp))
        return QV_LeagueStatus::Completed;
    return QV_LeagueStatus::Started;
}

double QV_League::Until(std::int64_t moment) const {
    double left = double(moment - GameClock::Seconds());
    return left > 0 ? left + timeOffsetSec : left;
}

void QV_League::UpdateStatus(const OBLeague& league) {
    if (status_ != QV_LeagueStatus::None) return;
    SetStatus(GetStatus(league));
    RefreshTimeRemaining();
}

void QV_League::SetStatus(QV_LeagueStatus status) {
    if (status == status_) return;
    QV_LeagueStatus before = std::exchange(status_, status);
    if (status == QV_LeagueStatus::Completed) {
        for (auto& board : leaderboardConfigs)  // a place read before the end may have changed since
            if (before == QV_LeagueStatus::Started && board->you && board->you->timestamp < endTimeStamp)
                board->you = nullptr;
        timeRemaining = 0;
    }
    if (before != QV_LeagueStatus::None)
        QV_AsyncLeagues::OnLeagueStatusChangedEvent(Ptr<QV_League>(shared_from_this()), before, status, "");
}

void QV_League::RefreshTimeRemaining() {
    if (status_ == QV_LeagueStatus::Started && !IsEndless()) timeRemaining = Until(endTimeStamp);
    if (status_ == QV_LeagueStatus::UpComing) timeRemaining = Until(startTimeStamp);
}

void QV_League::Update(double seconds) {
    bool started = status_ == QV_LeagueStatus::Started;
    if ((!started && status_ != QV_LeagueStatus::UpComing) || (started && IsEndless())) return;
    timeRemaining -= seconds;
    if (timeRemaining >= 0) return;
    timeRemaining = started || IsEndless() ? 0 : Until(endTimeStamp);
    SetStatus(started ? QV_LeagueStatus::Completed : QV_LeagueStatus::Started);
    if (QV_AsyncNotices::Instance) QV_AsyncNotices::Instance->PollNotificationsOnce();
}

QV_LeagueRewardData::QV_LeagueRewardData(Ptr<QV_League> ofLeague, Ptr<QV_GameScore> row)
    : userName(row->userName), league(ofLeague), you(row) {
    for (auto& board : league->leaderboardConfigs) {
        if (board->id != row->id) continue;
        lbConfig = board;
        const Ptr<QV_GameScore>& known = board->you;
        if (known && known->delta == row->delta && known->rank == row->rank && known->score == row->score &&
            board->totalEntries != -1)
            continue;
        board->you = row, board->totalEntries = row->totalEntries, board->totalScore = row->totalScore;
        break;
    }
    ID = league->id + "_" + (lbConfig ? lbConfig->id : "");
}
