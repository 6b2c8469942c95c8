#include "fight/ring/ai/OpponentEyes.h"

#include <algorithm>
#include <numeric>

#include "engine/scene/Time.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingTuning.h"

namespace {

// Moves that are remembered; how many moves before one count as its context.
constexpr std::size_t Remembers = 20, Context = 2;
constexpr float Convinced = 3;  // how often a move must have followed before the AI is sure of it
constexpr std::size_t Known = 5;
constexpr int Latest = 8;  // latest attacks, which show the player's favourite
// Share of one attack among the latest ones: of a varied player, and of one who insists on that attack.
constexpr float Variety = 0.35f, Insistence = 0.65f;
constexpr float LongestWait = 9;      // seconds
constexpr std::size_t Rests = 4;      // pauses that show how much the player thinks
constexpr float LongRest = 1;         // seconds; a longer pause counts as this one
constexpr std::size_t FewRests = 2;   // pauses that are enough to judge a player who hardly pauses
constexpr float NoRest = 0.05f;       // seconds; a shorter pause counts as none
constexpr double GuardsAgain = 0.15;  // seconds; a guard that is lowered for a shorter time still counts as up
constexpr float Soon = 0.7f;          // seconds after which an attack of the AI that begins now has landed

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

// As in rock, paper, scissors: a guard beats a blow, a charge beats a guard, and a blow beats a charge.
enum class Hand { Blow, Guard, Charge, Other };
Hand HandOf(eMoveType move) {
    switch (move) {
        case eMoveType::TAP:
        case eMoveType::SWIPE:
        case eMoveType::SPECIAL_MOVE:
        case eMoveType::SIGNATURE:
        case eMoveType::SUPER:
            return Hand::Blow;
        case eMoveType::BLOCK:
            return Hand::Guard;
        case eMoveType::CHARGE:
            return Hand::Charge;
        default:
            return Hand::Other;
    }
}
bool IsAttack(eMoveType move) { return HandOf(move) == Hand::Blow || HandOf(move) == Hand::Charge; }
int Beats(Hand one, Hand other) {
    if (one == Hand::Other || other == Hand::Other || one == other) return 0;
    return (int(one) + 2) % 3 == int(other) ? 1 : -1;
}

}  // namespace

void OpponentEyes::Watch(const ControlsScript& other, float late) {
    const Card& card = other.Playing();
    bool isUnblockable = card.m_blockableType == eCardBlockableType::UNBLOCKABLE && !card.IsCharge();
    double now = Time::Now();
    Look look{other.Role(),  other.IsWindingUp(),          other.Blows(), other.Chain() == 1, MoveOf(card),
              isUnblockable, now + double(other.LandsIn())};
    if (other.MayStillStrike()) look = looks_.back();
    if (look.role == eRingRole::Guarding) guardedAt_ = now;
    if (look.role == eRingRole::Free && now - guardedAt_ < GuardsAgain) look.role = eRingRole::Guarding;
    look.at = now, look.own = other.Other().Role();
    looks_.push_back(look);
    while (looks_.size() > 1 && looks_[1].at <= now - double(late) + 1e-4) looks_.pop_front();
}

void OpponentHabits::Note(eMoveType move, double at) {
    // The guard belongs to the charge that was taken back.
    if (move == eMoveType::BLOCK && !past_.empty() && past_.back().isTakenBack) return;
    past_.push_back({move, at});
    if (past_.size() > Remembers) past_.pop_front();
}

void OpponentHabits::NoteEnd(bool isTakenBack) {
    if (past_.empty()) return;
    Past& charge = past_.back();
    charge.isTakenBack = isTakenBack, charge.isMeant = !isTakenBack;
    if (isTakenBack) charge.move = eMoveType::BLOCK;
}

void OpponentHabits::NoteRest(float seconds) {
    rests_.push_back(std::min(seconds, LongRest));
    if (rests_.size() > Rests) rests_.pop_front();
}
float OpponentHabits::Attacks() const {
    if (past_.size() < Known) return 1;
    auto attacks = float(std::ranges::count_if(past_, IsAttack, &Past::move));
    return std::clamp(8 * attacks / float(past_.size()) - 1, 0.0f, 1.0f);
}
float OpponentHabits::Restlessness() const {
    bool isAtOnce = rests_.size() >= FewRests && std::ranges::max(rests_) < NoRest;
    if (rests_.size() < Rests && !isAtOnce) return 0;
    float mean = std::accumulate(rests_.begin(), rests_.end(), 0.0f) / float(rests_.size());
    return std::clamp(2 * (1 - mean / RingTuning::Now().restless), 0.0f, 1.0f);
}

template <class F>
void OpponentHabits::ForEachAfter(std::size_t context, F note) const {
    if (past_.size() <= context) return;
    auto latest = past_.end() - int(context);
    for (auto at = past_.begin(); at != latest; ++at)
        if (std::equal(latest, past_.end(), at, [](auto& one, auto& other) { return one.move == other.move; }))
            note(at + int(context));
}
std::vector<OpponentHabits::Guess> OpponentHabits::Followed(std::size_t context) const {
    std::vector<Guess> found;
    float all = 0;
    ForEachAfter(context, [&](auto next) {
        auto guess = std::ranges::find(found, next->move, &Guess::move);
        if (guess == found.end()) guess = found.insert(guess, {next->move, 0, LongestWait});
        ++guess->sure, ++all;
        guess->after = std::min(guess->after, float(next->at - std::prev(next)->at));
    });
    for (Guess& guess : found) guess.sure /= std::max(all, Convinced);
    return found;
}
// Charges that followed the same moves as now count first.
float OpponentHabits::TakesBack() const {
    for (std::size_t context : {Context, std::size_t(1), std::size_t(0)}) {
        float meant = 0, takenBack = 0;
        ForEachAfter(context, [&](auto next) { takenBack += next->isTakenBack, meant += next->isMeant; });
        if (takenBack + meant >= 2) return takenBack / (takenBack + meant);
    }
    return 0;
}
OpponentHabits::Guess OpponentHabits::Next() const {
    auto moves = Followed(Context);
    auto best = std::ranges::max_element(moves, {}, &Guess::sure);
    return best == moves.end() ? Guess() : *best;
}

// How good an answer is against the player's likely next moves. Moves that never come so soon don't count.
float OpponentHabits::Worth(eMoveType answer, double at) const {
    float sum = 0, since = past_.empty() ? 0 : float(at - past_.back().at);
    for (const Guess& next : Followed(1))
        if (next.after <= since + Soon) sum += next.sure * float(Beats(HandOf(answer), HandOf(next.move)));
    return sum;
}
float OpponentHabits::Share(eMoveType move) const {
    float share = 0;
    for (const Guess& next : Followed(Context)) share += next.move == move ? next.sure : 0;
    return share;
}
float OpponentHabits::Insists(eMoveType move) const {
    int attacks = 0, same = 0;
    for (auto one = past_.rbegin(); one != past_.rend() && attacks < Latest; ++one)
        attacks += IsAttack(one->move), same += one->move == move;
    float share = float(same) / std::max(float(attacks), float(Known));
    return std::clamp((share - Variety) / (Insistence - Variety), 0.0f, 1.0f);
}
