#include "config/GameVariables.h"
#include "config/Localization.h"
#include "fight/arena/ArenaFile.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "robots/CharacterDetails.h"

namespace {

// Makes the difference in height between two robots a little larger.
void SetHighCharacterScale(AnimationController& robot, const AnimationController& other) {
    const int taller = robot.ContenderRef()->robot->m_heightClass - other.ContenderRef()->robot->m_heightClass;
    const float scale = 1 + float(taller) / 100 * GameVariables::Instance().CharacterSetupData.m_characterScaleFactor;
    robot.transform().SetLocalScale(glm::vec3(scale));
}

struct RingRules : FightRules {
    void Face(AnimationController& player, AnimationController& opponent) override {
        SetHighCharacterScale(player, opponent), SetHighCharacterScale(opponent, player);
    }
    static void AddAI(AnimationController& robot) {
        if (!robot.IsUserRobot()) return robot.Object().GetOrAdd<BrakkaRandomAI>()->UpdateAI();
        bool playsItself = Fight::Current().setup.IsAIvsAIModeEnabled && !robot.Get<RingHands>();
        if (playsItself)
            robot.Object().Add<RingHands>(RingHands::OfSkill(0.5f), unsigned(Random::Game.Range(0, 1 << 30)));
    }
    void Begin(AnimationController& player, AnimationController& opponent) override {
        RingMatch::Begin(player, opponent, AddAI);
    }
    bool Stun(AnimationController& robot, float seconds) override {
        auto* leader = robot.Get<ControlsScript>();
        if (leader) leader->Daze(seconds);  // a simple Stun would be ended by the blow that starts it
        return leader;
    }
    // A hold begins with the grab, which is its first hit.
    bool IsInHold(const AnimationController& robot) const override {
        const RingMatch* match = RingMatch::Current();
        const auto* leader = robot.Get<ControlsScript>();
        bool isGripping = leader && leader->Role() == eRingRole::Gripping && leader->Playing().isSpecial();
        return isGripping || (match && match->Exchange().IsOn());
    }
    bool SwapPlayer(int robot) override {
        RingMatch* match = RingMatch::Current();
        bool isBusy = match && (match->Exchange().IsOn() || !match->Player().IsFree());
        if (isBusy)
            // The press waits. If the player's robot holds the opponent, it calls a team mate to help.
            match->CallMate(robot), match->Player().Press(eButton::TAG);
        else if (match) match->ChangeRobot(match->Player(), robot);
        return match;
    }
    const char* Furniture() const override {
        const FightSetup& fight = Fight::Current().setup;
        bool hasRopes = ArenaDrop::Of(ArenaScenes::NameOf(fight.arena)).deep > 0;
        return fight.matchType == eMatchType::MELEE && hasRopes ? nullptr : RingKind::Of(fight.matchType).furniture;
    }
    std::string EndWord() const override {
        const RingMatch* match = RingMatch::Current();
        if (match && match->IsTimeUp()) return Localize("k_RING_END_TIME");
        const RingKind& kind = RingKind::Of(Fight::Current().setup.matchType);
        // The text speaks to the player who has given up.
        bool isPlayers = kind.hasSubmissions && match && match->HasLost();
        return Localize(isPlayers ? "k_RING_END_YOU_GAVE" : kind.endWord);
    }
    bool FallsAtZero() const override { return false; }
    bool IsWon() const override {
        const RingMatch* match = RingMatch::Current();
        return match && match->IsWon();
    }
    bool IsKnockOut() const override { return false; }  // the match has already said how it ended
    const char* Controls() const override { return "Game/PanelGameInput"; }
};

const bool hasRingRules =
    FightRules::Register<RingRules>({eMatchType::ELIMINATION, eMatchType::SUBMISSION, eMatchType::MELEE,
                                     eMatchType::SPECIAL_8, eMatchType::LADDER, eMatchType::SPECIAL_9});

}  // namespace
