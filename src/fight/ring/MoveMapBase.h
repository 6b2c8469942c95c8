#pragma once
#include <array>
#include <vector>

#include "fight/ring/Card.h"

// Which card lies on which button. The three that cost energy lie on MOVE_1, the super one, MOVE_2, the signature, and
// MOVE_3, the shared one. A played card makes room for the next of its tier.
class MoveMapBase {
public:
    void Init(const Deck& deck);
    const Card* GetCard(eButton button, std::size_t index = 0) const;  // null for a button without one
    std::size_t CountOf(eButton button) const { return slots_[std::size_t(button)].size(); }
    void RemoveUsedButton(eButton button);

private:
    std::array<std::vector<Card>, std::size_t(eButton::MAX)> slots_;
};

// Which cards answer which.
struct MoveRelation {
    static eCardTier GetReversalTierFor(eCardTier tier);  // the lowest that answers it; NONE: nothing does
    static bool Answers(const Card& answer, const Card& held);
};
