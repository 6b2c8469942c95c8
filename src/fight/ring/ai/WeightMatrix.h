#pragma once
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "fight/ring/RingTypes.h"

namespace engine {
class Random;
}

// The distance to the player, or how the last attack ended.
ENUM(eAiCustEnum, None, CloseRange, MediumRange, FarRange, BlockSuccess, BlockSuccessEnder, HitSuccess, HitBlocked,
     GotHit, GotHitEnder, OppStun, BlockSuccessSpecial, MAX)

// A table of weights for the AI's answers, with one row for each move or situation.
struct MatrixContainer {
    using Row = OrderedMap<eMoveType, float>;
    std::string like;  // supplies the rows that are missing here, with each answer's weight multiplied by `times`
    Row times;
    OrderedMap<std::string, Row> rows;
    FIELDS(like, times, rows)

    // Logs an error if there is no table of that name.
    static MatrixContainer Load(const std::string& name);

private:
    static MatrixContainer Shipped(const std::string& name);
};

// Draws from a mix of an easy and a hard table. The difficulty, from 0 to 1, is the share of the hard one.
class WeightMatrix {
public:
    void ConfigureDecisionMatrix(const std::string& easy, const std::string& hard, float difficulty);

protected:
    eMoveType Draw(std::string_view row, engine::Random& chance) const;  // MAX if there is no answer
    OrderedMap<std::string, MatrixContainer::Row> rows_;
};

class MoveWeightMatrix : public WeightMatrix {
public:
    eMoveType GetMoveByHash(eMoveType move, bool isUnblockable, engine::Random& chance) const {
        return Draw(NameOf(isUnblockable ? eMoveType::UNBLOCKABLE : move), chance);
    }
    // Shares from 0 to 1, which replace the tables' values.
    void SetT2TBlockRate(float share);
    void SetChargeParryRate(float share);
    // Multiplies the weights of guarding and of leaping back, against light and heavy attacks.
    void AdjustT2TBlockRate(float factor);
};

class ReactionWeightMatrix : public WeightMatrix {
public:
    eMoveType GetMoveByHash(eAiCustEnum situation, engine::Random& chance) const {
        return Draw(NameOf(situation), chance);
    }
};
