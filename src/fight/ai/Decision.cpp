#include "fight/ai/Decision.h"

#include <algorithm>

#include "engine/base/Sort.h"

unsigned DecisionRandom::Next() {
    state_ += 0x9E3779B97F4A7C15ull;
    unsigned long long mixed = state_;
    mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9ull;
    mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBull;
    return unsigned(mixed >> 32);
}

int DecisionRandom::Range(int min, int maxExclusive) {
    if (maxExclusive <= min) return min;
    return min + int((unsigned long long)(Next()) * unsigned(maxExclusive - min) >> 32);
}

float DecisionRandom::Share() { return float(Next() >> 8) / float(1 << 24); }

void Decision::Prepare() {
    StableSort(choices_, [](const Choice& a, const Choice& b) { return a.Probability() < b.Probability(); });
}

// The choice at which the running sum of probabilities reaches the drawn number. If it has probability 0, the first
// choice with a chance replaces it.
std::size_t Decision::Taken(int randomChoice) const {
    std::size_t taken = 0;
    float cumulative = 0;
    for (; taken + 1 < choices_.size(); ++taken) {
        cumulative += choices_[taken].Probability();
        if (float(randomChoice) <= cumulative) break;
    }
    if (choices_[taken].Probability() > 0) return taken;
    auto chance = [](const Choice& choice) { return choice.Probability() > 0; };
    return std::size_t(std::find_if(choices_.begin(), choices_.end(), chance) - choices_.begin());
}

MajorChoice Decision::GetProbableChoice() {
    if (choices_.empty()) return MajorChoice::NONE;
    std::size_t taken = Taken(decisionRandomness_.Range(0, 100));
    if (taken == choices_.size()) return MajorChoice::NONE;
    float probability = choices_[taken].Probability();
    auto ties = std::count_if(choices_.begin(), choices_.end(),
                              [=](const Choice& choice) { return choice.Probability() == probability; });
    if (ties < 2) return choices_[taken].Value();
    int pick = decisionRandomness_.Range(0, int(ties));
    for (const Choice& choice : choices_)
        if (choice.Probability() == probability && pick-- == 0) return choice.Value();
    return MajorChoice::NONE;
}

Choice* Decision::GetChoice(MajorChoice wanted) {
    for (Choice& choice : choices_)
        if (choice.Value() == wanted && choice.Probability() > 0) return &choice;
    return nullptr;
}

std::vector<Choice*> Decision::GetChoicesWithProbability() {
    std::vector<Choice*> found;
    for (Choice& choice : choices_)
        if (choice.Probability() > 0) found.push_back(&choice);
    return found;
}

void Decision::Weigh(const std::function<float(MajorChoice)>& factor) {
    float sum = 0;
    for (Choice& choice : choices_) {
        choice.ChangeProbabilty(choice.Probability() * (factor(choice.Value()) - 1));
        sum += choice.Probability();
    }
    for (Choice& choice : choices_)
        if (sum > 0) choice.ChangeProbabilty(choice.Probability() * (100 / sum - 1));
    Prepare();
}
