#pragma once
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "fight/ring/RingTypes.h"

namespace engine {
class Random;
}

// What has happened to the AI, or how far away the other one stands.
ENUM(eAiCustEnum, None, CloseRange, MediumRange, FarRange, BlockSuccess, BlockSuccessEnder, HitSuccess, HitBlocked,
     GotHit, GotHitEnder, OppStun, BlockSuccessSpecial, MAX)

// How likely each answer is: a row for each thing that may have happened.
struct MatrixContainer {
    using Row = OrderedMap<eMoveType, float>;
    std::string like;  // the table whose rows it has, with each answer so many `times` as likely
    Row times;
    OrderedMap<std::string, Row> rows;
    FIELDS(like, times, rows)

    // With what the service has sent for it. Empty, and the log says so, where there is none.
    static MatrixContainer Load(const std::string& name);

private:
    static MatrixContainer Shipped(const std::string& name);
};

// Draws from an easy table and a hard one, mixed as the difficulty asks, from 0 to 1.
class WeightMatrix {
public:
    void ConfigureDecisionMatrix(const std::string& easy, const std::string& hard, float difficulty);

protected:
    eMoveType Draw(std::string_view row, engine::Random& chance) const;  // MAX: it has no answer
    OrderedMap<std::string, MatrixContainer::Row> rows_;
};

// What the AI answers to what the other one does.
class MoveWeightMatrix : public WeightMatrix {
public:
    eMoveType GetMoveByHash(eMoveType move, bool isUnblockable, engine::Random& chance) const {
        return Draw(NameOf(isUnblockable ? eMoveType::UNBLOCKABLE : move), chance);
    }
    // Shares from 0 to 1, in place of what the tables say.
    void SetT2TBlockRate(float share);
    void SetChargeParryRate(float share);
    void AdjustT2TBlockRate(float factor);  // of what they say: taken from the rate itself it would count twice
};

// What it does by itself.
class ReactionWeightMatrix : public WeightMatrix {
public:
    eMoveType GetMoveByHash(eAiCustEnum situation, engine::Random& chance) const {
        return Draw(NameOf(situation), chance);
    }
};
