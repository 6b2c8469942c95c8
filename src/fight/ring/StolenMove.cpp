#include "fight/ring/StolenMove.h"

#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"

namespace {

template <class Load>
std::string LearnClip(AnimationController& robot, const StateInfo& info, Load load) {
    std::string clip{NameOf(info.m_MoveName)};
    auto* config = dynamic_cast<NormalRobotConfig*>(robot.robotConfiguration);
    if (!config || robot.myMoveSet->AnimationExists(clip)) return clip;
    load(*config);
    const ZELTMoveData* data = FightTables::Current().m_MoveDataCollection->GetMoveDataByName(info.m_MoveName);
    auto* events = robot.Get<AnimationEvents>();
    if (data && events)
        for (const AnimationEventDetail& event : data->m_EventList) events->AddEvent(clip, event);
    return clip;
}

}  // namespace

StolenMove StolenMove::Learn(AnimationController& thief, AnimationController& owner, CharacterState move) {
    const ZELTDeckObject* known = owner.robotConfiguration->m_CurrentDeck.Find(move);
    if (!known || !known->m_ReactionStateInfo) return {};
    return {
        LearnClip(thief, known->m_StateInfo, [&](NormalRobotConfig& robot) { robot.LoadSpecial(known->m_StateInfo); }),
        LearnClip(owner, *known->m_ReactionStateInfo, [&](NormalRobotConfig& robot) { robot.LoadReaction(*known); })};
}
