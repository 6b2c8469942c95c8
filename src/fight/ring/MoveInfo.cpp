#include "fight/ring/MoveInfo.h"

#include "engine/base/Log.h"
#include "engine/resources/RecordAsset.h"
#include "fight/events/FightFaultEvents.h"

RECORD_ASSET(MoveAssetRepository)

const MoveAssetRepository& MoveAssetRepository::Get() {
    static const MoveAssetRepository none;
    auto loaded = Resources::Load<MoveAssetRepository>("16_MoveAssets/Moves");
    return loaded ? *loaded : none;  // the resources keep the moves, so the reference stays valid
}

namespace {

template <class F>
const MoveInfo& Find(eReversalResult kind, F fits) {
    const MoveInfo* other = nullptr;
    for (const MoveInfo& move : MoveAssetRepository::Get().m_AllMoveList) {
        if (move.m_reversalType != kind) continue;
        if (fits(move)) return move;
        if (!other) other = &move;
    }
    static const MoveInfo none;
    if (!other) {
        Log::Error("Ring", "no move of the kind {}", NameOf(kind));
        FightFaultEvents::OnFault(fmt::format("no move of the kind {}", NameOf(kind)), nullptr);
    }
    return other ? *other : none;
}

}  // namespace

const MoveInfo& MoveLookUpInfo::GetInitMoveForCard(const Card& card) {
    return Find(eReversalResult::INIT_1, [&](const MoveInfo& move) {
        return move.m_blockableType == card.m_blockableType && move.m_chargeType == card.m_chargeType;
    });
}
const MoveInfo& MoveLookUpInfo::GetLoopMoveForCard(const Card& card) {
    return Find(eReversalResult::LOOP, [&](const MoveInfo& m) { return m.m_sourceLoopType == card.m_loopType; });
}
const MoveInfo& MoveLookUpInfo::GetLoopDamageMoveForCard(const Card& card) {
    return Find(eReversalResult::LOOP_DAMAGE, [&](const MoveInfo& m) { return m.m_sourceLoopType == card.m_loopType; });
}
const MoveInfo& MoveLookUpInfo::GetCounterMoveForCard(const Card& card) {
    return Find(eReversalResult::COUNTER, [&](const MoveInfo& m) { return m.m_sourceLoopType == card.m_loopType; });
}
const MoveInfo& MoveLookUpInfo::GetSuccessMoveForCard(const Card& card) {
    return Find(eReversalResult::SUCCESS, [&](const MoveInfo& m) { return m.myButton == card.m_myButton; });
}
const MoveInfo& MoveLookUpInfo::GetReverseMoveForCard(const Card& current) {
    return Find(eReversalResult::REVERSE, [&](const MoveInfo& m) { return m.m_sourceLoopType == current.m_loopType; });
}
const MoveInfo& MoveLookUpInfo::GetInitMoveForPin(ePinType type) {
    const MoveInfo& move = Find(eReversalResult::PIN, [&](const MoveInfo& m) { return m.m_pinType == type; });
    if (move.m_pinType != type) Log::Error("Ring", "there is no move for the pin {}", NameOf(type));
    return move;
}
const MoveInfo& MoveLookUpInfo::GetBasicMoveForCard(const Card& card) {
    return Find(eReversalResult::BASIC, [&](const MoveInfo& m) { return m.myButton == card.m_myButton; });
}
