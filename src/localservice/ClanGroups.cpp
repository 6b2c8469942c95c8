#include "localservice/ClanGroups.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/base/Sort.h"
#include "localservice/Clans.h"

namespace localservice {

static std::string ClanGroupsOf(const Turn& turn) { return "clangroup/" + turn.Id() + "/"; }

std::size_t ClanGroupSize(const Turn& turn) {
    for (const Json& block : turn.plan["config"].Items())
        if (block["config_type"].Text() == "segmentation")
            return std::size_t(std::max(block["config_data"][0]["groups:clan"]["segment_size"].Int(), 0));
    return 0;
}

std::string ClanGroupOf(const State& state, const Turn& turn, const std::string& clan) {
    const std::string folder = ClanGroupsOf(turn);
    for (auto& [key, clans] : state.store.Below(folder))
        if (std::ranges::count(clans->Items(), Json(clan))) return key.substr(folder.size());
    return "";
}

std::vector<std::string> ClansIn(const State& state, const Turn& turn, const std::string& group) {
    std::vector<std::string> clans;
    const Json known = state.store.Get(ClanGroupsOf(turn) + group);
    for (const Json& clan : known.Items())
        // Leaves out alliances that were dissolved after the groups were formed.
        if (state.store.Find("clan/" + clan.Text())) clans.push_back(clan.Text());
    return clans;
}

std::string JoinClanGroup(State& state, const Turn& turn, const std::string& clan) {
    const std::size_t size = ClanGroupSize(turn);
    if (std::string known = ClanGroupOf(state, turn, clan); !known.empty() || !size) return known;
    const auto groups = state.store.Below(ClanGroupsOf(turn));
    std::set<std::string> taken{clan};
    for (auto& [key, clans] : groups)
        for (const Json& other : clans->Items()) taken.insert(other.Text());
    std::vector<std::string> near = Clan::All(state);
    std::erase_if(near, [&](const std::string& other) { return taken.contains(other); });
    auto strength = [&](const std::string& id) { return state.store.Get("clan/" + id)["scores"]["hp"].Double(); };
    StableSort(near, {}, [&, own = strength(clan)](const std::string& id) { return std::abs(strength(id) - own); });
    near.insert(near.begin(), clan);
    near.resize(std::min(near.size(), size));
    const std::string id = fmt::format("{:0>32}", turn.Id() + fmt::format("{:04}", groups.size()));
    state.store.Put(ClanGroupsOf(turn) + id, engine::ToJson(near));
    for (const std::string& one : near) BeginEvents(state, one);
    return id;
}

}  // namespace localservice
