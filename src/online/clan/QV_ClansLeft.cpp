#include "online/clan/QV_ClansLeft.h"

#include "engine/base/Text.h"
#include "online/records/ProfileText.h"

void QV_ClansLeft::Add(const std::string& clan_id, std::int64_t timestamp) {
    if (!clan_id.empty() && timestamp > ClanLeftTimestamp(clan_id)) clansData_[clan_id] = NumberText(timestamp);
}
void QV_ClansLeft::Load(const std::string& data) {
    TextMap saved;
    profile::ReadMap(data, saved);
    for (auto& [clan_id, left] : saved) Add(clan_id, ParseLong(left));
}

std::string QV_ClansLeft::Pack() const {
    TextMap newest = clansData_;
    newest.Sort([](auto& a, auto& b) { return ParseLong(a.second) > ParseLong(b.second); });
    while (newest.size() > 5) newest.erase(std::prev(newest.end()));
    return PrintJson(newest);
}

std::int64_t QV_ClansLeft::ClanLeftTimestamp(const std::string& clan_id) const {
    const std::string* left = clansData_.Find(clan_id);
    return left ? ParseLong(*left) : 0;
}
