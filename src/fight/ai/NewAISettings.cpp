#include "fight/ai/NewAISettings.h"

#include <charconv>
#include <stdexcept>

#include "engine/base/Log.h"

namespace {

std::string_view Trimmed(std::string_view text) {
    auto first = text.find_first_not_of(" \t\r\n\v\f");
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n\v\f") - first + 1);
}

std::vector<std::string_view> SplitTrimmed(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (std::size_t at = 0;;) {
        std::size_t end = std::min(text.find(separator, at), text.size());
        parts.push_back(Trimmed(text.substr(at, end - at)));
        if (end == text.size()) return parts;
        at = end + 1;
    }
}

template <class T>
bool ReadNumber(std::string_view text, T& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return !text.empty() && error == std::errc() && end == text.data() + text.size();
}

// Reads numbers line by line. An error names the line, counted from 1.
class LineReader {
public:
    explicit LineReader(std::string_view text) : lines_(SplitTrimmed(text, '\n')) {}

    void Rows(std::vector<Decision>& table, int count) {
        table.clear();
        table.reserve(std::size_t(count));
        while (count-- > 0) {
            Decision& row = table.emplace_back();
            int column = 0;
            for (float number : Numbers(1)) row.NewChoice(MajorChoice(column++), number);
            row.Prepare();
        }
    }
    float Number() { return Numbers(1)[0]; }
    glm::vec2 Pair() {
        auto numbers = Numbers(2);
        return {numbers[0], numbers[1]};
    }
    std::vector<float> LenientNumbers(std::size_t atLeast) { return Numbers(atLeast, false); }
    std::vector<float> Numbers(std::size_t atLeast, bool strict = true) {
        if (at_ == lines_.size()) throw std::runtime_error(fmt::format("ends after line {}", at_));
        std::vector<float> numbers;
        std::string_view line = lines_[at_++];
        for (std::string_view part : SplitTrimmed(line, ',')) {
            float number = 0;
            if (!ReadNumber(part, number)) {
                if (strict) throw std::runtime_error(fmt::format("line {}: \"{}\" is no number", at_, part));
                Log::Warn("AI", "Value integer/float. Error: \"{}\" in line {}", part, at_);
            }
            numbers.push_back(number);
        }
        if (numbers.size() < atLeast)
            throw std::runtime_error(fmt::format("line {} has {} of {} numbers", at_, numbers.size(), atLeast));
        return numbers;
    }

private:
    std::vector<std::string_view> lines_;
    std::size_t at_ = 0;
};

void ReadAll(LineReader& file, NewAISettings& s) {
    for (auto* table : {&s.AggressiveDecisions, &s.DefensiveDecisions, &s.CorneredCounterDecisions})
        file.Rows(*table, NewAISettings::MAX_MAJOR_PROBABLE_CHOICE);
    // The game doesn't use the numbers that are read and dropped here.
    s.MinRange = file.Number(), file.Number(), file.Number();
    s.AIUpdateStepSecs = file.Number();
    for (int unread = 0; unread < 3; ++unread) file.Pair();
    s.MoveAwayHoldMinMax = file.Pair(), file.Number();
    auto show = file.LenientNumbers(6);
    s.ShowAggressivenessAfterMinMax = {show[0], show[1]};
    file.Rows(s.AttackChoicesLP_HP_HPFar, 3);
    file.Rows(s.AttackChoicesCounterMove, NewAISettings::MAX_COUNTER_ATTACK_CHOICES);
    file.Rows(s.LPComboAttackChoices, NewAISettings::MAX_ATTACT_MOVES);
    file.Rows(s.HPComboAttackChoices, NewAISettings::MAX_ATTACT_MOVES);
    auto ripOff = file.Numbers(s.RipOffProbabilities.size());
    std::copy_n(ripOff.begin(), s.RipOffProbabilities.size(), s.RipOffProbabilities.begin());
}

}  // namespace

Result<void> NewAISettings::ReadAIDatafromFile() {
    NewAISettings read = *this;
    try {
        LineReader file(aiDataFile);
        ReadAll(file, read);
    } catch (const std::runtime_error& fault) {
        return Fail("the AI data file is faulty: {}", fault.what());
    }
    *this = std::move(read);
    return {};
}

// With equal random streams, all rows would lean to the same side, because a row is used only a few times in a fight.
void NewAISettings::Seed(unsigned seed) {
    unsigned number = 0;
    for (auto* table : {&AggressiveDecisions, &DefensiveDecisions, &CorneredCounterDecisions, &AttackChoicesLP_HP_HPFar,
                        &AttackChoicesCounterMove, &LPComboAttackChoices, &HPComboAttackChoices})
        for (Decision& row : *table) row.Seed(seed, ++number);
}

Result<void> NewAISettings::ReadSPMoveProbabilites(std::string_view text) {
    auto rows = SpMovePobabilities;
    std::size_t row = 0;
    int lineNumber = 0;
    for (std::string_view line : SplitTrimmed(text, '\n')) {
        ++lineNumber;
        if (line.empty() || line.front() == '#') continue;
        auto fields = SplitTrimmed(line, ',');
        if (row == rows.size()) return Fail("the special moves' weights have more than {} rows", row);
        if (fields.size() < 4) return Fail("the special moves' weights are faulty: line {} is too short", lineNumber);
        for (std::size_t move = 0; move < 3; ++move)
            if (!ReadNumber(fields[move + 1], rows[row][move]))
                return Fail("the special moves' weights are faulty: line {}: \"{}\"", lineNumber, fields[move + 1]);
        ++row;
    }
    SpMovePobabilities = rows;
    return {};
}
