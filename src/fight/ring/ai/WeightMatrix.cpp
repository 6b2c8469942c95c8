#include "fight/ring/ai/WeightMatrix.h"

#include <algorithm>

#include "config/TextTable.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/resources/RecordAsset.h"

namespace {

struct WeightedMatrices {
    OrderedMap<std::string, MatrixContainer> m_tables;
    FIELDS(m_tables)
};
RECORD_ASSET(WeightedMatrices)

}  // namespace

// A table from the server must name its columns, because the game's own tables leave out answers without weight.
static void TakeSent(const std::string& name, OrderedMap<std::string, MatrixContainer::Row>& rows) {
    const TextTable sent = TextTable::Sent("AI_Configs/Weighted_Matrices/" + name + ".txt");
    const auto numbers = sent.Numbers();
    if (numbers.empty()) return;
    auto warn = [&](std::string_view what, std::string_view which) {
        Log::Warn("AI", "weights {}: {} {}", name, what, which);
    };
    if (sent.columns.empty()) return warn("no columns", "");
    for (const std::string& column : sent.columns)
        if (ParseEnum(column, eMoveType::MAX) == eMoveType::MAX) warn("no answer is called", column);
    for (const auto& [row, shipped] : rows)
        if (!numbers.contains(row)) warn("the game's own are kept for", row);
    for (const auto& [row, weights] : numbers) {
        if (weights.size() < sent.columns.size()) warn("too few in", row);
        rows[row] = {};
        for (std::size_t i = 0; i < std::min(weights.size(), sent.columns.size()); ++i)
            if (eMoveType answer = ParseEnum(sent.columns[i], eMoveType::MAX);
                answer != eMoveType::MAX && !rows[row].contains(answer))
                rows[row][answer] = weights[i];
    }
}

MatrixContainer MatrixContainer::Load(const std::string& name) {
    MatrixContainer table = Shipped(name);
    TakeSent(name, table.rows);
    return table;
}

MatrixContainer MatrixContainer::Shipped(const std::string& name) {
    auto all = Resources::Load<WeightedMatrices>("04_AI_Configs/Weighted_Matrices");
    const MatrixContainer* found = all ? all->m_tables.Find(name) : nullptr;
    if (!found) {
        Log::Error("AI", "no weights {}", name);
        return {};
    }
    MatrixContainer table = *found;
    if (table.like.empty() || table.like == name) return table;
    MatrixContainer model = Shipped(table.like);
    for (auto& [row, answers] : model.rows) {
        for (auto& [answer, weight] : answers)
            if (const float* factor = table.times.Find(answer)) weight *= *factor;
        if (!table.rows.contains(row)) table.rows[row] = answers;
    }
    return table;
}

void WeightMatrix::ConfigureDecisionMatrix(const std::string& easy, const std::string& hard, float difficulty) {
    rows_ = MatrixContainer::Load(easy).rows;
    for (auto& [row, answers] : rows_)
        for (auto& [answer, weight] : answers) weight *= 1 - difficulty;
    for (const auto& [row, answers] : MatrixContainer::Load(hard).rows)
        for (const auto& [answer, weight] : answers) rows_[row][answer] += weight * difficulty;
}

// An answer with weight 0 never comes, even if there is no other.
eMoveType WeightMatrix::Draw(std::string_view row, engine::Random& chance) const {
    const MatrixContainer::Row* answers = rows_.Find(row);
    if (!answers) return eMoveType::MAX;
    float sum = 0;
    for (const auto& [answer, weight] : *answers) sum += std::max(weight, 0.0f);
    float draw = chance.Range(0.0f, sum);
    for (const auto& [answer, weight] : *answers)
        if (weight > 0 && (draw -= weight) <= 0) return answer;
    return eMoveType::MAX;
}

void MoveWeightMatrix::SetT2TBlockRate(float share) {
    for (eMoveType row : {eMoveType::TAP, eMoveType::SWIPE})
        rows_[std::string(NameOf(row))] = {
            {eMoveType::IDLE, 1 - share}, {eMoveType::BLOCK, share / 2}, {eMoveType::DASH_BACKWARD, share / 2}};
}

void MoveWeightMatrix::AdjustT2TBlockRate(float factor) {
    for (eMoveType row : {eMoveType::TAP, eMoveType::SWIPE})
        for (auto& [answer, weight] : rows_[std::string(NameOf(row))])
            if (answer == eMoveType::BLOCK || answer == eMoveType::DASH_BACKWARD) weight *= factor;
}

// The rest goes to doing nothing, because the AI would always guard otherwise.
void MoveWeightMatrix::SetChargeParryRate(float share) {
    rows_["SPECIAL_MOVE"] = {{eMoveType::BLOCK, share}, {eMoveType::IDLE, 1 - share}};
}
