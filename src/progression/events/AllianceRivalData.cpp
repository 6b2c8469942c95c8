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

std::string AllianceRivalData::Pack(std::string league, bool hasPaid) const {
    return TextRecord::Pack(*this, "^", league, hasPaid);
}
void AllianceRivalData::Load(std::string_view saved) {
    std::string league;
    bool hasPaid = false;
    if (std::ranges::count(saved, '^') > 3) TextRecord::Load(saved, *this, "^", league, hasPaid);
}
void AllianceRivalData::Saved(TextRecord::Fields& text, std::string& league, bool& hasPaid) {
    text(league, hasPaid, fight, oppnName, oppnID, groupID, oppnIconName, oppnPrivacy, quitCost, bonus);
}
