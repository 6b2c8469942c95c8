#include "fight/ring/ai/OpponentEyes.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/scene/Time.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingTuning.h"

namespace {

constexpr std::size_t Remembers = 20, Context = 2;  // moves; so many before one say what it follows
constexpr int Convinced = 3;                        // times
constexpr std::size_t Rests = 8;                    // show how much somebody thinks
constexpr float LongRest = 1;                       // seconds; a longer one says no more

eMoveType MoveOf(const Card& card) {
    switch (card.m_specialTier) {
        case eCardTier::SP_SUPER:
            return eMoveType::SUPER;
        case eCardTier::SP_SIGNATURE:
            return eMoveType::SIGNATURE;
        case eCardTier::SP_SHARED:
            return eMoveType::SPECIAL_MOVE;
        default:
            return card.m_type;
    }
}

}  // namespace

void OpponentEyes::Watch(const ControlsScript& other, float late) {
    const Card& card = other.Playing();
    bool isUnblockable = card.m_blockableType == eCardBlockableType::UNBLOCKABLE && !card.IsCharge();
    double now = Time::Now();
    looks_.push_back({other.Role(), other.IsWindingUp(), other.Blows(), MoveOf(card), isUnblockable,
                      now + double(other.LandsIn()), now});
    while (looks_.size() > 1 && looks_[1].at <= now - double(late) + 1e-4) looks_.pop_front();
}

void OpponentHabits::Note(eMoveType move) {
    past_.push_back(move);
    if (past_.size() > Remembers) past_.pop_front();
}

void OpponentHabits::NoteRest(float seconds) {
    rests_.push_back(std::min(seconds, LongRest));
    if (rests_.size() > Rests) rests_.pop_front();
}
float OpponentHabits::Haste() const {
    if (rests_.size() < Rests) return 0;
    float mean = std::accumulate(rests_.begin(), rests_.end(), 0.0f) / float(Rests);
    return std::clamp(2 * (1 - mean / RingTuning::Now().restless), 0.0f, 1.0f);
}

OpponentHabits::Guess OpponentHabits::Next() const {
    if (past_.size() <= Context) return {};
    std::map<eMoveType, int> followed;
    int all = 0;
    for (auto at = past_.begin(); at + Context != past_.end(); ++at)
        if (std::equal(at, at + Context, past_.end() - Context)) ++followed[*(at + Context)], ++all;
    auto best = std::ranges::max_element(followed, {}, [](auto& entry) { return entry.second; });
    if (best == followed.end()) return {};
    return {best->first, float(best->second) / float(std::max(all, Convinced))};
}
