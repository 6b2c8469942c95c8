#include <algorithm>
#include <numeric>

#include "Test.h"
#include "config/EPISODE_AI_CONFIG.h"
#include "config/GameVariables.h"
#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Theme.h"
#include "fight/ai/AIDifficulty.h"
#include "fight/ai/NewAIController.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/AutoFight.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/MatchKinds.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/MatchUp.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"

namespace {

HeadlessFight::Team TeamOf(int count) {
    HeadlessFight::Team team;
    while (count-- > 0) team.push_back(HeadlessFight::Robot());
    return team;
}

bool RunTillFighting(HeadlessFight& fight) {
    for (int i = 0; i < 3000 && GameStateMachine::State != ZELTGameState::Fight_With_AI; ++i) fight.Step();
    return GameStateMachine::State == ZELTGameState::Fight_With_AI;
}

}  // namespace

TEST(Match, SlowMotionDoesNotEndAPauseAndTheFightResumesWhereItStopped) {
    using S = GameStateMachine;
    S::Reset();
    S::SetState(ZELTGameState::Special);
    S::SetSlowMotion(0.1f);
    EXPECT_FLOAT_EQ(0.1f, Time::Scale());
    S::SetPauseStateActive(true);
    S::SetPauseStateActive(true);
    engine::Frame();
    EXPECT_EQ(0, Time::Scale());
    S::SetSlowMotion(1);
    EXPECT_EQ(0, Time::Scale());
    S::SetPauseStateActive(false);
    EXPECT_EQ(ZELTGameState::Special, S::State);
    EXPECT_EQ(1, Time::Scale());
    S::SetPauseStateActive(true);
    engine::Frame();
    S::SetState(ZELTGameState::GetIn_GetOut);  // a team mate comes in just as the pause begins
    EXPECT_EQ(0, Time::Scale());
    S::SetPauseStateActive(false);
    EXPECT_EQ(ZELTGameState::GetIn_GetOut, S::State);
    S::SetState(ZELTGameState::Special);
    S::UpdategamePlayTime(2);
    S::SetState(ZELTGameState::Special);
    EXPECT_EQ(1, Time::Scale());
    S::SetState(ZELTGameState::Special, true);
    EXPECT_EQ(2, Time::Scale());
    S::Reset();
    S::SetState(ZELTGameState::Init, true);
}

TEST(Match, TheArenasScreensCountDownToTheBell) {
    std::string shown;
    struct : engine::Tracked {
    } viewer;
    FightEffectEvents::OnSetBigScreenTextEvent.Add(&viewer, [&](const std::string& text, float) { shown += text; });
    HeadlessFight fight(TeamOf(1), TeamOf(1), {}, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    EXPECT_EQ(shown, "321");
    for (int i = 0; i < 60; ++i) fight.Step();
    EXPECT_EQ(shown, "321") << "the fight has begun";
}

TEST(Match, APauseDoesNotCountAsFightTime) {
    HeadlessFight fight(TeamOf(1), TeamOf(1), {}, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    GameStateMachine::SetPauseStateActive(true);
    engine::RunFrames(60 * 60);
    GameStateMachine::SetPauseStateActive(false);
    engine::RunFrames(60);
    Fight::Current().End(true);
    EXPECT_NEAR(Fight::Current().m_fightTime, 1, 0.1f);
}

TEST(Match, TheFightResumesInSlowMotionAfterAPause) {
    using S = GameStateMachine;
    S::Reset();
    S::SetState(ZELTGameState::Fight_With_AI);
    for (int frames : {3, 200}) {  // frames between two pauses; after 3, the slow motion isn't over yet
        S::SetPauseStateActive(true);
        engine::RunFrames(10);
        double from = Time::Now();
        S::SetPauseStateActive(false), S::EaseIn();
        engine::RunFrames(frames);
        EXPECT_GT(Time::Now(), from);
        if (frames == 3) continue;
        EXPECT_EQ(1, Time::Scale());
        EXPECT_NEAR(Time::Now() - from, frames / 60.0 - 0.85, 0.1);
    }
    S::Reset();
    S::SetState(ZELTGameState::Init, true);
}

// The player may pause in any frame, for example when a robot has just come in, or when a special move begins.
TEST(Match, APauseWorksAtAnyMoment) {
    struct Player : Component {
        void Update() override {
            if (pauses) GameStateMachine::SetPauseStateActive(true);
        }
        bool pauses = false;
    };
    auto team = [] { return HeadlessFight::Team{HeadlessFight::Robot(200), HeadlessFight::Robot(200)}; };
    engine::Random chance(1);
    int broken = 0;
    for (unsigned seed = 1; seed <= 60; ++seed) {
        Random::Game.Seed(seed);
        HeadlessFight fight(team(), team(), {}, FightHands::Human(seed, 0.6f));
        Player& player = *SceneObject::New("Player")->Add<Player>();
        bool ends = false;
        for (int left = 60 * 600; left > 0 && !ends; --left) {
            ends = !fight.Step();
            if (ends || !Fight::Current().IsGoingOn() || GameStateMachine::State == ZELTGameState::Init) continue;
            if (!chance.Chance(0.05f)) continue;
            player.pauses = true;
            engine::Frame();
            player.pauses = false;
            broken += GameStateMachine::State != ZELTGameState::GamePaused;
            GameStateMachine::SetPauseStateActive(false);
        }
        EXPECT_TRUE(ends) << seed;
        Destroy(&player.Object());
    }
    EXPECT_EQ(broken, 0);
}

// The result must count even if the player leaves while the winning robot still celebrates.
TEST(Match, TheMatchIsDecidedAsSoonAsItsLastRoundIsWon) {
    for (eMatchType match : {eMatchType::STANDARD, eMatchType::BestOf3Rounds}) {
        struct : engine::Tracked {
            bool isWon = false;
        } seen;
        AnimationController::OnVictory.Add(&seen, [&](AnimationController* winner, AnimationController*, float) {
            seen.isWon = Fight::Current().IsDecidedBy(winner->PlayerType());
        });
        Random::Game.Seed(1);
        FightSetup setup;
        setup.matchType = match;
        HeadlessFight fight({HeadlessFight::Robot(100)}, {HeadlessFight::Robot(100)}, setup,
                            FightHands::Human(1, 0.6f));
        int open = 0;
        while (fight.Step()) open += seen.isWon && Fight::Current().IsGoingOn();
        EXPECT_TRUE(seen.isWon);
        EXPECT_LE(open, 1) << "frames";
    }
}

TEST(Match, TheOpponentWearsAnotherOutfitIfBothRobotsLookTheSame) {
    HeadlessFight::Team mine{HeadlessFight::RobotLike("marshal410", 100, 10)},
        theirs{HeadlessFight::RobotLike("marshal410", 100, 10), HeadlessFight::RobotLike("zada", 100, 10)};
    HeadlessFight fight(mine, theirs, {}, FightHands::Nothing());
    EXPECT_EQ(mine[0]->Look(), "marshal410");
    EXPECT_NE(theirs[0]->Look(), "marshal410");
    EXPECT_EQ(theirs[1]->Look(), "zada");
}

TEST(Match, TheAIIsMoreDifficultForWeakerPlayersAndAfterVictories) {
    EPISODE_AI_CONFIG config;
    config.AIDifficultyAdjustRating = 5;
    AIDifficulty fight;
    fight.mode = eGameMode::STORY_MODE;
    fight.opponentRating = 300, fight.playerRating = 300;
    EXPECT_EQ(45, fight.Weighted(config, 40.7f));
    int even = fight.Weighted(config, 0);
    fight.playerRating = 150;
    int weak = fight.Weighted(config, 0);
    fight.playerRating = 600;
    EXPECT_LT(fight.Weighted(config, 0), even);
    EXPECT_GT(weak, even);

    fight.playerRating = 300;
    int before = fight.Classic(config, 0);
    fight.winStreak = 6;
    EXPECT_GT(fight.Classic(config, 0), before);
    int full = fight.Rated(config, 0);
    fight.winStreak = 12;
    EXPECT_GT(fight.Rated(config, 0), full) << "a streak beyond the end of the table counts most";
    config.AIDifficultyAdjustRating = 500;
    EXPECT_EQ(100, fight.Classic(config, 0));
    config.AIDifficultyAdjustRating = -500;
    EXPECT_EQ(0, fight.Classic(config, 0));

    GameVariables changed = GameVariables::Shipped();
    changed.StoryModeConfig.AIConfig = config;
    changed.StoryModeConfig.AIConfig.UseNewAIDifficulty = true;
    changed.Run();
    FightSetup setup;
    setup.fitted = fight;
    EXPECT_EQ(0, setup.ComputeAIDifficulty(0)) << "a negative difficulty would count as a high one";

    changed.StoryModeConfig.AIConfig.UseNewAIDifficulty = false;
    changed.StoryModeConfig.AIConfig.AIDifficultyAdjustRating = 5;
    setup.mode = eGameMode::PVP_EVENT, setup.aiDifficulty = 70;
    EXPECT_EQ(70, setup.ComputeRingDifficulty()) << "the AI itself adds what is added for everybody";
}

TEST(Match, OpponentsInAllianceEventsHaveTheDifficultyOfTheirMap) {
    for (eGameMode mode : {eGameMode::ALLIANCE_EVENT, eGameMode::ALLIANCE_WAR}) {
        FightSetup setup;
        setup.mode = mode, setup.aiDifficulty = 60;
        setup.fitted = {.mode = mode, .opponentRating = 300, .playerRating = 300};
        EXPECT_NEAR(60, setup.ComputeAIDifficulty(0), 1) << NameOf(mode);
    }
}

TEST(Match, AChangeOfRobotsBringsInTheChosenOneAndLocksFurtherChanges) {
    Random::Game.Seed(1);
    HeadlessFight fight(TeamOf(3), TeamOf(1), {}, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    ZELTTagManager& teams = Fight::Current().teams;
    ZELTTagTeam& mine = *teams.PlayerTagTeam();
    AnimationController* first = teams.GetCurrentPlayer();
    EXPECT_FALSE(teams.CanSwap(false));
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::USER_ROBOT, 2); }, 5));

    teams.SwapRobot(eRobotType::USER_ROBOT, 2, CharacterState::GetOut);
    EXPECT_EQ(ZELTGameState::GetIn_GetOut, GameStateMachine::State);
    EXPECT_EQ(2, mine.GetPlayerIndex());
    EXPECT_EQ(teams.GetCurrentPlayer(), teams.GetCurrentOpponent()->Opponent().Get());
    EXPECT_TRUE(teams.IsSwapLocked(true));
    ASSERT_TRUE(RunUntil([&] { return !first->Object().IsActiveInScene(); }, 3));
    ASSERT_TRUE(RunUntil([&] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 3));
    EXPECT_FALSE(teams.CanTagNow(eRobotType::USER_ROBOT, 0));
    EXPECT_TRUE(RunUntil([&] { return !teams.IsSwapLocked(true); }, 12));

    // The next robot is the next living one after the robot in the ring.
    EXPECT_EQ(0, teams.GetNextPlayerIndex());
    mine.Member(0)->HealthMgr()->m_CurrentHealth = 0.3f;
    EXPECT_EQ(1, teams.GetNextPlayerIndex());
    mine.Member(1)->HealthMgr()->m_CurrentHealth = 0;
    EXPECT_EQ(2, teams.GetNextPlayerIndex());
    EXPECT_FALSE(teams.CanSwap(true));
}

TEST(Match, ABeatenRobotIsReplacedEvenIfTheOtherTeamChangesRobotsMeanwhile) {
    HeadlessFight fight(TeamOf(2), TeamOf(2), {}, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    ZELTTagManager& teams = Fight::Current().teams;
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::USER_ROBOT, 1); }, 5));
    AnimationController& beaten = *teams.GetCurrentOpponent();
    beaten.m_HealthManager->m_CurrentHealth = 0;
    teams.SwapRobot(eRobotType::USER_ROBOT, 1, CharacterState::GetOut);
    beaten.SetState(CharacterState::Stance, 0);
    EXPECT_TRUE(RunUntil([&] { return teams.GetCurrentOpponent() != &beaten; }, 3));
}

TEST(Match, TheBellEndsATimedRoundAndDamageStays) {
    Random::Game.Seed(2);
    FightSetup setup;
    setup.matchType = eMatchType::RoundBaseFights;
    constexpr float health = 2000;  // enough that nobody is beaten before the bell
    HeadlessFight fight({HeadlessFight::Robot(health)}, {HeadlessFight::Robot(health)}, setup,
                        FightHands::Human(2, 0.5f));
    ASSERT_TRUE(RunTillFighting(fight));
    while (GameStateMachine::State != ZELTGameState::Round_End) ASSERT_TRUE(fight.Step());
    EXPECT_NEAR(30, fight.Seconds(), 5);  // the bell waits for the end of a special move
    float left = Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->m_CurrentHealth;
    EXPECT_LT(left, health);
    ASSERT_TRUE(RunTillFighting(fight));
    EXPECT_EQ(2, fight.Rounds());
    EXPECT_NEAR(left, Fight::Current().teams.GetCurrentPlayer()->m_HealthManager->m_CurrentHealth, 1);
    EXPECT_FALSE(Fight::Current().teams.GetCurrentPlayer()->blows.PerfectKO) << "the robot was hit before the bell";
}

TEST(Match, TheBellWaitsForTheTeamMateOfAFallenRobot) {
    FightSetup setup;
    setup.matchType = eMatchType::RoundBaseFights;
    HeadlessFight fight(TeamOf(1), TeamOf(2), setup, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    AnimationController& fallen = *Fight::Current().teams.GetCurrentOpponent();
    fallen.m_HealthManager->m_CurrentHealth = 0;
    Fight::Current().rounds.m_currentTime = 30;
    fight.Step();
    EXPECT_EQ(ZELTGameState::Fight_With_AI, GameStateMachine::State);
    fallen.SetState(CharacterState::Backward, 0);
    EXPECT_EQ(CharacterState::FallDown, fallen.state);
    EXPECT_TRUE(RunUntil([&] { return &fallen != Fight::Current().teams.GetCurrentOpponent(); }, 2));
    EXPECT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Round_End; }, 2));
}

// The bell waits for the end of a special move. If the robot that was hit loses its last health before, the fight is
// over and the bell must not ring any more.
TEST(Match, NoBellRingsForARobotThatIsBeatenJustBefore) {
    FightSetup setup;
    setup.matchType = eMatchType::RoundBaseFights;
    HeadlessFight fight(TeamOf(1), TeamOf(1), setup, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    ZELTTagManager& teams = Fight::Current().teams;
    AnimationController &mine = *teams.GetCurrentPlayer(), &other = *teams.GetCurrentOpponent();
    other.m_objAIComponent->SetEnabled(false);
    other.footing.PlaceAtMark(CharacterState::SpecialMove1);
    mine.specials.Connect(CharacterState::SpecialMove1);
    mine.specials.Play(CharacterState::SpecialMove1);
    Fight::Current().rounds.m_currentTime = 30;
    ASSERT_TRUE(RunUntil([&] { return !mine.IsInSpecialMoveSuccess() && !other.IsInSpecialMoveReaction(); }, 10));
    ASSERT_TRUE(Fight::Current().bIsTimerOverDuringSpecial);
    other.m_HealthManager->SetCurrentHealth(0);
    other.ending.CheckIfHealthIsZeroInSetState_HealthBleed();
    struct : engine::Tracked {
    } listener;
    bool rings = false;
    UIManagerEvents::OnGameUITransitionEvent.Add(
        &listener, [&](UIManagerEvents::GameState screen) { rings |= screen == UIManagerEvents::GameState::ROUNDEND; });
    ASSERT_TRUE(fight.Run(30));
    engine::RunFrames(240);
    EXPECT_TRUE(fight.PlayerWon());
    EXPECT_FALSE(rings);
}

// The developers' data may lack the camera animations of a special move.
TEST(Match, ASpecialMoveWithoutCameraAnimationsUsesTheNormalCamera) {
    HeadlessFight fight(TeamOf(1), TeamOf(1), {}, FightHands::Nothing());
    ASSERT_TRUE(RunTillFighting(fight));
    AnimationController& robot = *Fight::Current().teams.GetCurrentPlayer();
    const RobotConfig& body = *robot.robotConfiguration;
    eZELTMoveName first = body.m_CurrentDeck.Find(CharacterState::SpecialMove1)->m_StateInfo.m_MoveName;
    auto& moves = FightTables::Current().m_MoveDataCollection->m_MoveDataList;
    ZELTMoveData& move = *std::ranges::find(moves, first, &ZELTMoveData::moveName);
    short films = std::exchange(move.m_SPCamCount, short(0));
    SpecialCamera& camera = *robot.MySPCam();
    camera.LoadCameraAnimations(body);
    for (auto [state, isFilmed] :
         {std::pair{eSpCameraState::SpecialMove2, true}, {eSpCameraState::SpecialMove1, false}}) {
        camera.SetSPCamState(state);
        EXPECT_EQ(camera.bSPCamActive, isFilmed) << NameOf(state);
    }
    move.m_SPCamCount = films;
}

// Rules for a match in which the opponent only stands there. The object exists until the next fight is prepared.
struct StillOpponent : FightRules {
    static inline int alive = 0;
    StillOpponent() { ++alive; }
    ~StillOpponent() override { --alive; }
    void Begin(AnimationController&, AnimationController& opponent) override {
        opponent.m_objAIComponent->SetEnabled(false);
    }
    // One hit wins.
    void Change(Blow& blow) const override { blow.damage = blow.victim.m_HealthManager->FullHealth(); }
};

TEST(Match, EachKindOfMatchHasTextsAndABadgeOfItsOwn) {
    using enum eMatchType;
    for (eMatchType type : EnumValues<eMatchType>()) {
        // These kinds of match have no special rules.
        if (type == NONE || type == STANDARD || type == RANDOM || type == CAGE) continue;
        SCOPED_TRACE(NameOf(type));
        const MatchKind* kind = MatchKind::Of(type, eArenaType::NONE);
        ASSERT_TRUE(kind) << "src/fight/match/MatchKinds.h needs a row for it";
        EXPECT_NE(kind->Title(), "");
        EXPECT_NE(kind->Info(), "");
        EXPECT_TRUE(Theme::HasSprite(kind->badge.icon)) << kind->badge.icon;
        EXPECT_EQ(MatchKind::Of(kind->badge.type), kind) << "an earlier row has the same badge";
    }
}

TEST(Match, AKindOfMatchCanHaveItsOwnRules) {
    FightRules::Register<StillOpponent>({eMatchType::SUBMISSION});
    FightSetup setup;
    setup.matchType = eMatchType::SUBMISSION;
    {
        HeadlessFight fight(TeamOf(1), TeamOf(1), setup, FightHands::Human(1, 1));
        ASSERT_TRUE(fight.Run(180));
        EXPECT_TRUE(fight.PlayerWon());
        const AnimationController& winner = *Fight::Current().teams.GetCurrentPlayer();
        EXPECT_EQ(winner.m_HealthManager->m_CurrentHealth, winner.m_HealthManager->m_FullHealth);
        EXPECT_EQ(winner.blows.NoOfSucessfullHit, 1);
    }
    EXPECT_EQ(StillOpponent::alive, 1);
    Fight::Prepare({}, TeamOf(1), TeamOf(1));
    EXPECT_EQ(StillOpponent::alive, 0);
}

TEST(Match, ASceneWithoutPlacesForTheRobotsIsAnError) {
    ExpectError("Current Scene does not has player/opponent game object.");
    SceneObject::New("InitGame")->Add<InitBaseGame>();
    engine::Frame();
    EXPECT_FALSE(Fight::Current().IsInRing());
}

// An automatic fight is meant for opponents that are clearly weaker. It is a gamble against an equal one, and hopeless
// against a clearly stronger one.
TEST(Match, TheMeterBeforeAFightShowsTheChanceOfAnAutomaticFight) {
    constexpr float Even = 0.02f, Stronger = -0.15f, Weaker = 0.2f;
    auto all = CharMasterCollection::Instance().m_CharCollection;
    std::erase_if(all, [](auto& robot) { return robot->m_characterRarity != eRarity::STAR_4; });
    auto robot = [&](std::size_t number, float times) {
        auto copy = all[number % all.size()]->Copy();
        copy->InitCharacterDetailsForRankAndLevel(1, 5, times);
        copy->SetCurrentHealth(copy->m_Health);
        return copy;
    };
    auto giant = [&](std::size_t number, float health) {
        auto copy = robot(number, 1);
        if (health > 1)
            copy->InitCharacterDetailsForRankAndLevel(1, 5, health * copy->m_Health, 0, eOpponentOverride::HEALTH, 1);
        return copy;
    };
    std::vector<float> even, weaker, stronger;  // chances to win against opponents of this strength
    for (std::size_t i = 0; i < 2 * all.size(); ++i)
        for (float times : {0.4f, 0.7f, 0.85f, 1.0f, 1.2f, 1.5f, 2.0f, 2.5f, 3.0f, 4.0f})
            for (float difficulty : {10.0f, 50.0f, 90.0f}) {
                AutoFight::Robots mine{robot(i, times)}, theirs{giant(i + 1, i < all.size() ? 1 : 3)};
                float needle = MatchUp::GetMeterValue_Tag(mine, theirs);
                float chance = AutoFight::Chance(mine, theirs, difficulty);
                if (std::abs(needle) < Even) even.push_back(chance);
                if (needle < Stronger) stronger.push_back(chance);
                if (needle > Weaker) weaker.push_back(chance);
            }
    ASSERT_GT(std::min({even.size(), weaker.size(), stronger.size()}), 20u);
    auto mean = [](const auto& list) { return std::accumulate(list.begin(), list.end(), 0.0f) / float(list.size()); };
    EXPECT_GT(std::ranges::min(weaker), 0.9f);
    EXPECT_LT(std::ranges::max(stronger), 0.1f);
    EXPECT_NEAR(mean(even), 0.2f, 0.15f);
}

TEST(Match, AutomaticFightsAreWonAsOftenAsTheirChanceSays) {
    Random::Game.Seed(5);
    for (float damage : {9.0f, 11.0f, 12.0f, 14.0f}) {
        constexpr int Fights = 1000;
        float chance = 0, won = 0;
        for (int i = 0; i < Fights; ++i) {
            AutoFight::Robots mine{HeadlessFight::Robot(100, damage)}, theirs{HeadlessFight::Robot(100, 10)};
            chance = AutoFight::Chance(mine, theirs, 50);
            won += AutoFight::Run(mine, theirs, 50);
        }
        EXPECT_NEAR(won / Fights, chance, 0.05f) << damage;
    }
}
