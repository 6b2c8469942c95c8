#pragma once
#include <array>
#include <vector>

#include "fight/ring/Card.h"

// Which cards each button plays: the super card on MOVE_1, the signature on MOVE_2 and the shared one on MOVE_3. After
// a card was played, the next one of its tier takes its place.
class MoveMapBase {
public:
    void Init(const Deck& deck);
    const Card* GetCard(eButton button, std::size_t index = 0) const;  // null if the button has no such card
    std::size_t CountOf(eButton button) const { return slots_[std::size_t(button)].size(); }
    void RemoveUsedButton(eButton button);

private:
    std::array<std::vector<Card>, std::size_t(eButton::MAX)> slots_;
};

struct MoveRelation {
    // The lowest tier of cards that answers a card of this tier; NONE: no card does.
    static eCardTier GetReversalTierFor(eCardTier tier);
    static bool Answers(const Card& answer, const Card& held);
};
