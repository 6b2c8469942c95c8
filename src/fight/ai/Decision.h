#pragma once
#include <functional>
#include <vector>

#include "core/AITypes.h"

// A choice in one row of the AI's tables, and its chance. In rows of attacks, the value is the index of a move.
class Choice {
public:
    Choice() = default;
    Choice(MajorChoice value, float probability) : value_(value), probability_(probability) {}
    void Create(MajorChoice value, float probability) { *this = Choice(value, probability); }
    MajorChoice Value() const { return value_; }
    float Probability() const { return probability_; }
    void ChangeProbabilty(float amount) { probability_ += amount; }

private:
    MajorChoice value_ = MajorChoice::NONE;
    float probability_ = 0;  // percent
};

// The same seed and stream give the same numbers on every machine, and a copy continues on its own.
class DecisionRandom {
public:
    explicit DecisionRandom(unsigned seed, unsigned stream = 0) : state_(seed + stream * 0xA0761D6478BD642Full) {}
    int Range(int min, int maxExclusive);
    float Share();  // random, from 0 up to 1

private:
    unsigned Next();
    unsigned long long state_;
};

class Decision {
public:
    void NewChoice(MajorChoice newChoice, float newProbability) { choices_.emplace_back(newChoice, newProbability); }
    void Prepare();  // sorts the choices; call it after adding the last one
    void Seed(unsigned seed, unsigned row) { decisionRandomness_ = DecisionRandom(seed, row); }

    MajorChoice GetProbableChoice();
    Choice* GetChoice(MajorChoice choice);  // null if this choice has no chance
    std::vector<Choice*> GetChoicesWithProbability();
    // Multiplies each probability by its factor, then scales the row to 100 percent.
    void Weigh(const std::function<float(MajorChoice)>& factor);
    std::vector<Choice>& ChoicesList() { return choices_; }
    const std::vector<Choice>& ChoicesList() const { return choices_; }

private:
    std::size_t Taken(int randomChoice) const;

    std::vector<Choice> choices_;
    DecisionRandom decisionRandomness_{100};
};
