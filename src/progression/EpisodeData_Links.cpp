#include <algorithm>
#include <map>
#include <set>

#include "core/TextRecord.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeLists.h"

namespace {

struct Links {
    std::vector<std::vector<int>> children;
    std::vector<std::pair<int, int>> positions;
};

// "label81;links86;positions". Links, such as "node84;child83;child", are separated by "85;", and positions, such as
// "label83;x83;y", by "84;".
Result<Links> ReadBlock(std::string_view block, int nodes) {
    std::vector<std::string> halves = engine::Split(block, "81;");
    if (halves.size() < 2) return Fail("a difficulty without links");
    std::vector<std::string> sections = engine::Split(halves[1], "86;");
    if (sections.size() < 2) return Fail("a difficulty without positions");
    Links links;
    links.children.resize(std::size_t(nodes));
    for (const std::string& entry : engine::Split(sections[0], "85;")) {
        std::vector<std::string> parts = engine::Split(entry, "84;");
        if (parts.size() < 2) return Fail("a link without a node");
        int node = ParseInt(parts[0]);
        if (node < 0 || node >= nodes) break;
        for (const std::string& text : engine::Split(parts[1], "83;")) {
            int child = ParseInt(text, -1);
            if (child == -1) continue;
            if (child < 0 || child >= nodes) return Fail("node {} leads to {} of {}", node, child, nodes);
            links.children[std::size_t(node)].push_back(child);
        }
    }
    for (const std::string& entry : engine::Split(sections[1], "84;")) {
        std::vector<std::string> parts = engine::Split(entry, "83;");
        if (parts.size() < 3) return Fail("a position without a place");
        if (int(links.positions.size()) == nodes) break;
        links.positions.emplace_back(ParseInt(parts[1]), ParseInt(parts[2]));
    }
    return links;
}

Links OneRow(int nodes) {
    constexpr int Step = 170;
    Links links;
    for (int i = 0; i < nodes; ++i) {
        links.children.push_back(i + 1 < nodes ? std::vector{i + 1} : std::vector<int>());
        links.positions.emplace_back(Step * i, 0);
    }
    return links;
}

// Removes nodes without parents, one after the other. If some nodes remain, there is a cycle.
bool HasCycle(const Links& links) {
    std::vector<int> parents(links.children.size());
    for (const auto& children : links.children)
        for (int child : children) ++parents[std::size_t(child)];
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < parents.size(); ++i)
        if (parents[i] == 0) open.push_back(i);
    std::size_t taken = 0;
    for (; !open.empty(); ++taken) {
        std::size_t node = open.back();
        open.pop_back();
        for (int child : links.children[node])
            if (--parents[std::size_t(child)] == 0) open.push_back(std::size_t(child));
    }
    return taken < parents.size();
}

void AddOnce(std::vector<int>& list, int id) {
    if (std::ranges::count(list, id) == 0) list.push_back(id);
}

Result<std::vector<Links>> ReadLinks(const std::string& text, const std::vector<EpisodeDifficulty>& difficulties) {
    std::vector<Links> all;
    for (const std::string& block : engine::Split(text, "82;")) {
        if (all.size() == difficulties.size()) return Fail("links for more difficulties than there are");
        int nodes = int(difficulties[all.size()].Nodes.size());
        Links links = nodes == 0 ? Links() : TRY(ReadBlock(block, nodes));
        if (HasCycle(links)) return Fail("the ways of difficulty {} go in a circle", all.size());
        all.push_back(std::move(links));
    }
    return all;
}

}  // namespace

bool EpisodeData::LoadNodeLinkData() {
    if (m_nodeLinkData.empty()) return false;
    auto read = ReadLinks(m_nodeLinkData, m_difficulty);
    if (!read) {
        Log::Error("Story", "the map {} can't branch: {}", m_episodeName, read.Error());
        m_nodeLinkData.clear();
        return false;
    }
    for (std::size_t d = 0; d < m_difficulty.size(); ++d) {
        auto& nodes = m_difficulty[d].Nodes;
        const bool isTold = d < read->size();
        // If the text says nothing about this difficulty, its own links stay.
        if (!isTold && std::ranges::any_of(nodes, &EpisodeNode::BranchValid)) continue;
        const Links links = isTold ? (*read)[d] : OneRow(int(nodes.size()));
        for (const auto& node : nodes) {
            node->m_childrenID.clear(), node->m_parentID.clear();
            node->m_eBranchNodeType = eBranchNodeType::NONE;
        }
        for (std::size_t i = 0; i < nodes.size(); ++i) {
            nodes[i]->m_id = int(i);
            for (int child : links.children[i]) {
                AddOnce(nodes[i]->m_childrenID, child);
                AddOnce(nodes[std::size_t(child)]->m_parentID, int(i));
            }
            if (i < links.positions.size())
                nodes[i]->m_positionX = float(links.positions[i].first),
                nodes[i]->m_positionY = float(links.positions[i].second);
        }
        SetPositionsByOrigin(m_difficulty[d]);
        IdentifyRootAndTailNodes(m_difficulty[d]);
    }
    return true;
}

void EpisodeData::SetPositionsByOrigin(EpisodeDifficulty& difficulty) {
    if (!difficulty.IsValid()) return;
    float x = difficulty.Nodes.front()->m_positionX, y = difficulty.Nodes.front()->m_positionY;
    for (const auto& node : difficulty.Nodes) {
        node->m_positionX = (node->m_positionX - x) * 3;
        node->m_positionY = -(node->m_positionY - y) * 3;
    }
}

void EpisodeData::IdentifyRootAndTailNodes(EpisodeDifficulty& difficulty) {
    for (const auto& node : difficulty.Nodes) {
        if (node->m_parentID.empty()) node->m_eBranchNodeType = eBranchNodeType::START_NODE;
        if (node->m_childrenID.empty()) node->m_eBranchNodeType = eBranchNodeType::END_NODE;
    }
}

// Reads "HARDinf1;3inf3;1inf4;2inf2;5inf3;4": node 3 gets abilities from nodes 1 and 2, and node 5 from node 4.
// Difficulties are separated by "inf0;".
bool EpisodeData::LoadNodeInfluenceData() {
    for (EpisodeDifficulty& difficulty : m_difficulty)
        for (const auto& node : difficulty.Nodes) node->m_InfluenceData = {};
    bool isReadable = true;
    auto number = [&](const std::string& text) {
        const int id = ParseInt(text, -1);
        isReadable &= id >= 0 || text.empty();
        return id;
    };
    for (const std::string& entry : engine::Split(m_nodeInfluenceData, "inf0;")) {
        std::vector<std::string> parts = engine::Split(entry, "inf1;");
        int index = parts.size() == 2 ? Number(ParseEnum(parts[0], eDifficulty(-1))) : -1;
        isReadable &= index >= 0 || entry.empty();
        if (!IsDifficultyValid(index)) continue;
        const EpisodeDifficulty& difficulty = GetDifficulty(index);
        for (const std::string& nodeText : engine::Split(parts[1], "inf2;")) {
            std::vector<std::string> sides = engine::Split(nodeText, "inf3;");
            isReadable &= sides.size() == 2 || nodeText.empty();
            EpisodeNode* target = sides.size() == 2 ? difficulty.GetNode(number(sides[0])) : nullptr;
            if (!target) continue;
            for (const std::string& text : engine::Split(sides[1], "inf4;")) {
                EpisodeNode* influencer = difficulty.GetNode(number(text));
                if (!influencer) continue;
                AddOnce(target->m_InfluenceData.m_influencers, influencer->m_id);
                AddOnce(influencer->m_InfluenceData.m_nodesInfluenced, target->m_id);
            }
        }
    }
    if (!isReadable)
        Log::Error("Story", "the map {} can't lend all its abilities: their text is broken", m_episodeName);
    return isReadable;
}

bool EpisodeDifficulty::IsAncestor(int ancestor, int node) const {
    std::set<int> seen;
    std::vector<int> open{node};
    while (!open.empty()) {
        const EpisodeNode* at = GetNode(open.back());
        open.pop_back();
        if (!at || !seen.insert(at->m_id).second) continue;
        if (std::ranges::count(at->m_parentID, ancestor)) return true;
        open.insert(open.end(), at->m_parentID.begin(), at->m_parentID.end());
    }
    return false;
}

// Counts the fights from a node to the end. Paths may join again, so `known` keeps the result for each node. That also
// ends the search on a path in a circle.
using FightsBehind = std::map<int, EpisodeDifficulty::Fights>;
static EpisodeDifficulty::Fights FightsFrom(const EpisodeDifficulty& map, int node, FightsBehind& known) {
    const EpisodeNode* at = map.GetNode(node);
    if (!at) return {};
    auto [place, isNew] = known.try_emplace(node);
    if (!isNew) return place->second;
    EpisodeDifficulty::Fights behind;
    for (bool isFirst = true; int child : at->m_childrenID) {
        auto [fewest, most] = FightsFrom(map, child, known);
        behind = {isFirst ? fewest : std::min(behind.fewest, fewest), std::max(behind.most, most)};
        isFirst = false;
    }
    return place->second = {behind.fewest + at->HasFight(), behind.most + at->HasFight()};
}

EpisodeDifficulty::Fights EpisodeDifficulty::GetFightsFrom(int node) const {
    FightsBehind known;
    return FightsFrom(*this, node, known);
}

std::vector<int> EpisodeDifficulty::GetInvalidChildren(int node, int next) const {
    std::vector<int> invalid, open{node};
    while (!open.empty()) {
        const EpisodeNode* at = GetNode(open.back());
        open.pop_back();
        if (!at) continue;
        for (int child : at->m_childrenID) {
            if (child == next || IsAncestor(next, child) || std::ranges::count(invalid, child)) continue;
            invalid.push_back(child);
            open.push_back(child);
        }
    }
    return invalid;
}
