#include "player/items/ShardCompletionManager.h"

#include "config/GameSwitches.h"
#include "core/TextRecord.h"

void ShardCompletionManager::Initialize() {
    m_ShardCompletionInfo = {{GachaType::VERSUS_SHARDS, 0}};
    m_MaxShardCompletionCount = GameSwitches::Now().m_MaxShardFills;
}

bool ShardCompletionManager::CheckIfShardsFillMaxIterationsDone(GachaType type) const {
    const int* done = m_ShardCompletionInfo.Find(type);
    return done && m_MaxShardCompletionCount > 0 && *done >= m_MaxShardCompletionCount;
}

std::string ShardCompletionManager::Pack() const {
    std::string text;
    for (const auto& [type, done] : m_ShardCompletionInfo) text += fmt::format("{}_{}%&", Number(type), done);
    return text;
}

void ShardCompletionManager::LoadData(std::string_view text) {
    TextRecord::ForEachPiece(text, "%&", [this](std::string_view piece) {
        const std::size_t mark = piece.find('_');
        if (mark == piece.npos) return;
        auto gacha = ParseEnum(Trim(piece.substr(0, mark)), GachaType::VERSUS_SHARDS);
        m_ShardCompletionInfo[gacha] = ParseInt(piece.substr(mark + 1));
    });
}
