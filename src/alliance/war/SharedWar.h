#pragma once
#include <set>
#include <string>
#include <vector>

#include "alliance/war/WarRecords.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_AsyncMultiplayer.h"

namespace SharedWar {

// Keys in the alliance's shared data begin with the war's id and one of these words.
constexpr const char *StatusWord = "Status", *MapWord = "WarMap", *MembersWord = "MemInfo-", *FighterWord = "Fighter-";
inline std::string KeyOf(const std::string& leagueId, const std::string& word) { return leagueId + ":_" + word; }

inline Ptr<QV_Clan> OwnClan() {  // null if the player has no alliance
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    return service && service->Clan() && service->Clan()->IsValid() ? service->Clan() : Ptr<QV_Clan>();
}

using MemberList = std::vector<ActiveMemberInfo>;

template <class T>
T ReadShared(const QV_Clan& clan, const std::string& key) {
    T record;
    const std::string* text = clan.savedData.Find(key);
    if (!text || text->empty()) return record;
    if (auto read = engine::ReadJson(*text, record); !read)  // the part that can be read is used
        engine::Log::Error("Alliance", "{} can't be read: {}", key, read.Error());
    return record;
}

template <class T>
bool IsDamaged(const QV_Clan& clan, const std::string& key) {
    const std::string* text = clan.savedData.Find(key);
    T record;
    return text && !text->empty() && !engine::ReadJson(*text, record);
}

// Two members may have chosen the same place for their robots. The first member in the list keeps it.
inline MemberList ReadMembers(const QV_Clan& clan, const std::string& prefix) {
    MemberList members;
    std::set<int> taken;
    for (auto& [key, text] : clan.savedData) {
        if (!key.starts_with(prefix)) continue;
        ActiveMemberInfo& member = members.emplace_back(ReadShared<ActiveMemberInfo>(clan, key));
        if (member.UserName.empty()) member.UserName = key.substr(prefix.size());
        for (DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (robot.m_NodeID >= 0 && !taken.insert(robot.m_NodeID).second) robot.m_NodeID = -1;
    }
    return members;
}

}  // namespace SharedWar
