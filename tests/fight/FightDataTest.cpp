#include <algorithm>
#include <set>

#include "Test.h"
#include "core/CharacterTypes.h"
#include "engine/resources/Resources.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/RobotCategory.h"
#include "fight/fighter/RobotSpeedInfo.h"
#include "fight/moves/CommonFightData.h"
#include "fight/moves/ZELTMoveData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

struct FightData : testing::Test {
    void SetUp() override { moves.Load(); }

    // A robot with its moves and clips.
    struct Fighter {
        std::string name;
        std::unique_ptr<NormalRobotConfig> robot;
        ClipPlayer* clips;
    };
    static std::vector<Fighter> AllFighters();
    const ZELTMoveData* Data(const StateInfo& info) const { return moves.GetMoveDataByName(info.m_MoveName); }

    ZELTMoveDataCollection moves;
};

}  // namespace

#include "core/AbilityTypes.h"
#include "fight/fighter/MoveSetScriptZELT.h"

std::vector<FightData::Fighter> FightData::AllFighters() {
    std::vector<Fighter> all;
    std::set<eCharacterNames> seen;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (!seen.insert(robot->m_eNames).second) continue;
        auto built = std::make_unique<NormalRobotConfig>(robot, eRobotType::USER_ROBOT);
        ClipPlayer* clips = &built->Torso->Get<MoveSetScriptZELT>()->clips;
        all.push_back({std::string(NameOf(robot->m_eNames)), std::move(built), clips});
    }
    return all;
}

// In a fight, a robot can't perform a move that lacks its numbers or its animation clip.
TEST_F(FightData, EveryRobotHasItsMoves) {
    auto fighters = AllFighters();
    ASSERT_GE(fighters.size(), 30u);
    for (auto& [name, robot, clips] : fighters) {
        std::set<CharacterState> playable;
        for (const ZELTDeckObject& move : robot->m_CurrentDeck.m_playerDeckList)
            for (const StateInfo* info :
                 {&move.m_StateInfo, move.m_ReactionStateInfo ? &*move.m_ReactionStateInfo : nullptr,
                  move.m_BlockReactionStateInfo ? &*move.m_BlockReactionStateInfo : nullptr}) {
                if (!info) continue;
                EXPECT_TRUE(Data(*info)) << name << " " << NameOf(info->m_MoveName);
                playable.insert(info->m_State);
            }
        for (int s = 1; s < int(CharacterState::Last); ++s) {
            auto state = CharacterState(s);
            bool isUnused = States::IsOneOf(state, CharacterState::Knockdown, CharacterState::RipOffFail);
            EXPECT_EQ(playable.count(state), isUnused ? 0u : 1u) << name << " " << NameOf(state);
        }
    }
}

// Wrong times can make a fight hang, or a blow miss.
TEST_F(FightData, TheTimesOfEachMoveFitItsClip) {
    for (auto& [name, robot, clips] : AllFighters()) {
        robot->LoadUniqueReactions(*robot);
        for (const ZELTDeckObject& move : robot->m_CurrentDeck.m_playerDeckList) {
            const StateInfo& info = move.m_StateInfo;
            // This move is only loaded for fights for a belt.
            if (info.m_State == CharacterState::TitleVictory) continue;
            const ClipRecord* clip = clips->Find(std::string(NameOf(info.m_MoveName)));
            ASSERT_TRUE(clip) << name << " " << NameOf(info.m_MoveName);
            const AnimationInfo& numbers = Data(info)->m_AnimInfo;
            EXPECT_LT(numbers.hitFrameTime, clip->length) << NameOf(info.m_MoveName);
            // Usually a robot can act again before the clip of its move ends. Special moves, rip-offs and robots that
            // leave the ring play the whole clip.
            bool isStaged = States::IsSpecial(info.m_State) || info.m_State == CharacterState::RipOff;
            float ready = float(numbers.animOverFrame_fast) / 30 - 0.05f;
            if (numbers.nextState != CharacterState::None) {
                EXPECT_EQ(ready > clip->length, isStaged || AnimationController::IsThisGetOut(info.m_State))
                    << NameOf(info.m_MoveName);
            }
            EXPECT_LE(numbers.animOverFrame_fast, numbers.animOverFrame_normal) << NameOf(info.m_MoveName);
            for (auto& event : Data(info)->m_EventList) EXPECT_LE(event.eventTime, clip->length) << event.eventName;
            if (!isStaged) continue;
            // In a special move, the clips of both robots must be equally long.
            const ClipRecord* victim = clips->Find(std::string(NameOf(move.m_ReactionStateInfo->m_MoveName)));
            ASSERT_TRUE(victim) << NameOf(move.m_ReactionStateInfo->m_MoveName);
            EXPECT_EQ(victim->length, clip->length) << NameOf(info.m_MoveName);
            EXPECT_GT(float(Data(*move.m_ReactionStateInfo)->m_AnimInfo.animOverFrame_fast) / 30 - 0.05f, clip->length);
        }
    }
}

// An event that no move raises never happens, and an event that the code doesn't know does nothing.
TEST_F(FightData, EveryEventOfAMoveIsKnownAndRaised) {
    std::set<std::string> raised, known;
    for (auto& move : moves.m_MoveDataList)
        for (auto& event : move.m_EventList) raised.insert(event.eventName);
    for (const std::string& name : AnimationEvents::OperationNames()) known.insert(name);
    // The code knows these events, but no move raises them.
    const std::set<std::string> unused{"SetSuccessiveHitLimit", "SetHitSuccessionDelay"};
    for (const std::string& name : known) EXPECT_NE(raised.contains(name), unused.contains(name)) << name;
    for (const std::string& name : raised) EXPECT_TRUE(known.contains(name)) << name;
}

TEST_F(FightData, EveryAttackReachesTheWidestRobot) {
    auto categories = Resources::Load<RobotCategoryCollection>(RobotCategoryCollection::ResourcePath);
    ASSERT_TRUE(categories);
    std::array<float, 3> widest{};
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        float& radius = widest.at(std::size_t(robot->m_robotCategory));
        radius = std::max(radius, robot->m_capsuleRadius);
    }
    float any = *std::ranges::max_element(widest);
    for (int build = 0; build < 3; ++build) {
        const RobotCategoryData& data = *categories->GetCategory(RobotCategoryData::Type(build));
        EXPECT_EQ(int(data.id), build);
        for (int s = int(CharacterState::LeftPunch); s <= int(CharacterState::PowerfulTurbo); ++s) {
            const MoveData* move = data.GetMove(CharacterState(s));
            ASSERT_TRUE(move) << NameOf(CharacterState(s));
            EXPECT_GT(move->hit.distance, widest[std::size_t(build)] + any)
                << build << " " << NameOf(CharacterState(s));
            EXPECT_GE(move->hit.range, move->hit.distance);
        }
        EXPECT_EQ(data.GetRange(data.range.FarRange.maxRange), Range::Is::Far);
        EXPECT_EQ(data.GetRange(data.range.FarRange.maxRange + 0.01f), Range::Is::Out);
    }
}

TEST_F(FightData, EveryAttackHasAReactionForAHitAndForAGuard) {
    auto data = CommonFightDataSO::Load()->CommonFightData;
    for (int s = int(CharacterState::LeftPunch); s <= int(CharacterState::PowerfulTurbo); ++s) {
        const ReactionStateInfo* reaction = data.GetReactionData(CharacterState(s));
        ASSERT_TRUE(reaction) << NameOf(CharacterState(s));
        EXPECT_EQ(reaction->reactionState, States::ReactionTo(CharacterState(s)));
        EXPECT_NE(reaction->UpperBlockState, CharacterState::None) << "a blocked blow would count as a miss";
        EXPECT_EQ(reaction->DodgeLeftState, CharacterState::None);
    }
    EXPECT_EQ(data.GetControlMappingState("Right+LeftPunch"), CharacterState::RightPunch);
    EXPECT_EQ(data.GetControlMappingState("LeftPunch+Right"), CharacterState::None);
    EXPECT_TRUE(data.isStateBaseBufferMappingListContainsKey("LeftPunch,RightPunch"));
}

TEST_F(FightData, EveryAbilityOfARobotIsInTheCatalogue) {
    const AbilityCollection& catalogue = AbilityCollection::Instance();
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        for (const SharedAbility* slot : {&robot->m_SignatureAbility, &robot->m_PassiveAbility,
                                          &robot->m_SharedAbility1, &robot->m_SharedAbility2, &robot->m_SharedAbility3})
            if (slot->abilityName != eCharacterAbility::NONE) {
                EXPECT_TRUE(catalogue.GetAbility(slot->abilityName, false)) << NameOf(slot->abilityName);
            }
    EXPECT_EQ(catalogue.m_AbilitiesCollection.size(), std::size_t(eCharacterAbility::MAX) - 1);
    EXPECT_EQ(RobotSpeedInfo::Load()->GetSpeedPercentage(eRarity::STAR_1, 99), 0);
}
