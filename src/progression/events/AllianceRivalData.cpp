#include "progression/events/AllianceRivalData.h"

#include <algorithm>

#include "core/TextRecord.h"
#include "engine/base/Json.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"

void AllianceRivalData::Read(const Json& plan) {
    if (!plan["bonusList"].IsList()) return;
    bonusList.clear();
    for (const Json& times : plan["bonusList"].Items()) bonusList.push_back(times.Int(1));
}

void AllianceRivalData::Follow(const QV_GameScores& board, const std::string& clanId) {
    if (!board.bIsClanBased) return;
    for (auto& row : board.global) (row->clanId == clanId ? own_ : rival_) = row;
    if (!rival_) return;
    oppnName = rival_->name, oppnID = rival_->clanId, oppnIconName = AsyncAlliance::ClanIcon(rival_->customData);
    std::size_t place = own_ && own_->score >= rival_->score ? 1 : 0;
    if (place < bonusList.size()) bonus = std::max(1, bonusList[place]);
}

void AllianceRivalData::BeginAnew() {
    fight = -1, bonus = 1;
    own_ = rival_ = nullptr;
    oppnName.clear(), oppnID.clear(), oppnIconName.clear();
}

Ptr<QV_Clan> AllianceRivalData::RivalClan() const {
    if (oppnID.empty()) return nullptr;
    auto clan = Make<QV_Clan>();
    clan->id = oppnID, clan->name = oppnName;
    clan->customData = Json::Object({{AsyncAlliance::IconName, oppnIconName}}).Print();
    return clan;
}

std::string AllianceRivalData::Pack(const std::string& league, bool hasPaid) const {
    return Saved()([&](auto&... fields) { return TextRecord::JoinEnded("^", league, hasPaid, fields...); });
}

void AllianceRivalData::Load(std::string_view saved) {
    if (std::ranges::count(saved, '^') < 4) return;
    std::string league;
    bool hasPaid = false;
    saved = saved.substr(0, saved.rfind('^'));
    Saved()([&](auto&... fields) { TextRecord::Load(saved, "^", league, hasPaid, fields...); });
}
