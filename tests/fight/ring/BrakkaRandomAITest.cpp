#include "Test.h"
#include "config/Localization.h"
#include "engine/base/Random.h"
#include "engine/base/Tracked.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"

namespace {

// The player's wins in that many fights. `teach` adds what presses the keys of the player's robot.
template <class F>
int WinsOf(eMatchType match, int difficulty, int fights, F teach) {
    int wins = 0;
    for (int seed = 0; seed < fights; ++seed) {
        Random::Game.Seed(unsigned(seed + 1));
        FightSetup setup;
        setup.matchType = match, setup.aiDifficulty = difficulty, setup.playerLevel = 10;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        bool hasHands = false;
        fight.onStep = [&] {
            if (RingMatch* ring = RingMatch::Current(); ring && !std::exchange(hasHands, true))
                teach(ring->Player().Object(), unsigned(seed));
        };
        EXPECT_TRUE(fight.Run(400));
        wins += fight.PlayerWon();
    }
    return wins;
}

}  // namespace

TEST(BrakkaRandomAI, EveryBehaviourHasItsTablesOfMoves) {
    for (int key = int(eAiBalanceInfo::B1_Normal); key < int(eAiBalanceInfo::MAX); ++key) {
        OpponentBalanceInfo info = OpponentBalanceManager::GetBalanceInfo(eAiBalanceInfo(key));
        EXPECT_EQ(info.m_key, eAiBalanceInfo(key));
        for (eAICounterMatrix matrix : {info.m_matrixCounterEasy, info.m_matrixCounterHard})
            EXPECT_TRUE(MatrixContainer::Load(info.getMatrixName(matrix, "Counter")).rows.contains("TAP"));
        for (eAIDecisionMatrix matrix : {info.m_matrixDecisionEasy, info.m_matrixDecisionHard})
            EXPECT_TRUE(MatrixContainer::Load(info.getMatrixName(matrix, "Decision")).rows.contains("CloseRange"));
    }
}

TEST(BrakkaRandomAI, DifficultyMixesTheEasyAndTheHardTables) {
    engine::Random chance(1);
    MoveWeightMatrix weights;
    auto guards = [&](float difficulty) {
        weights.ConfigureDecisionMatrix("ai_Normal_CounterEasy", "ai_Normal_CounterHard", difficulty);
        int count = 0;
        for (int i = 0; i < 1000; ++i)
            count += weights.GetMoveByHash(eMoveType::TAP, false, chance) == eMoveType::BLOCK;
        return count;
    };
    int easy = guards(0), hard = guards(1), middle = guards(0.5f);
    EXPECT_GT(hard, easy * 3 / 2);
    EXPECT_NEAR(middle, (easy + hard) / 2, 60);
    EXPECT_EQ(weights.GetMoveByHash(eMoveType::TAG_TRANSITION, false, chance), eMoveType::MAX);
}

TEST(BrakkaRandomAI, AMoreDifficultOpponentWinsMoreOften) {
    auto person = [](SceneObject& robot, unsigned seed) { robot.Add<RingHands>(RingHands::OfSkill(0.5f), seed); };
    int easy = WinsOf(eMatchType::ELIMINATION, 0, 40, person), hard = WinsOf(eMatchType::ELIMINATION, 100, 40, person);
    EXPECT_GE(easy, hard + 8);
}

TEST(BrakkaRandomAI, LosesMoreOftenToThinkingPlayersThanToBlindlyPressedKeys) {
    int thinking = 0, row = 0, random = 0;
    for (eMatchType match : {eMatchType::ELIMINATION, eMatchType::SUBMISSION, eMatchType::MELEE, eMatchType::LADDER}) {
        auto blind = [](std::vector<eButton> keys) {
            return [keys](SceneObject& robot, unsigned seed) { robot.Add<BlindHands>(keys, 24, seed); };
        };
        thinking += WinsOf(match, 25, 10, [](SceneObject& robot, unsigned seed) {
            robot.Add<RingHands>(RingHands::OfSkill(0.9f), seed);
        });
        row += WinsOf(match, 25, 10, blind({eButton::TAP, eButton::TAP, eButton::MOVE_2}));
        random += WinsOf(match, 25, 10, blind({}));
    }
    EXPECT_GE(thinking, row + 10);
    EXPECT_GE(thinking, random + 10);
}

// An AI that only stands there would seem to be asleep.
TEST(BrakkaRandomAI, DoesNotStandStillForLong) {
    Random::Game.Seed(5);
    FightSetup setup;
    setup.matchType = eMatchType::SUBMISSION, setup.aiDifficulty = 60, setup.playerLevel = 10;
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
    int frames = 0, longest = 0;
    fight.onStep = [&] {
        RingMatch* ring = RingMatch::Current();
        if (!ring || ring->IsDecided()) return;
        CharacterState does = ring->Opponent().Robot().GetState();
        bool isWalking = does == CharacterState::Forward || does == CharacterState::Backward;
        bool isStill = ring->Player().Role() == eRingRole::Free && ring->Opponent().IsFree() && !isWalking;
        longest = std::max(longest, frames = isStill ? frames + 1 : 0);
    };
    EXPECT_TRUE(fight.Run(400));
    EXPECT_LE(longest, 140);
}

// Otherwise both robots might wait in their guards for ever.
TEST(BrakkaRandomAI, FightsOnIfItCannotPayForAChangeOfRobots) {
    FightSetup setup;
    setup.matchType = eMatchType::ELIMINATION;
    HeadlessFight::Team team{HeadlessFight::Robot(), HeadlessFight::Robot()};
    HeadlessFight fight(team, team, setup, FightHands::Nothing());
    while (!RingMatch::Current()) fight.Step();
    const RingMatch& match = *RingMatch::Current();
    for (int left = 1200; left > 0 && match.Player().Health() >= 1; --left) {
        ControlsScript& weak = match.Opponent();
        weak.Robot().m_HealthManager->SetCurrentHealth(0.1f * weak.Robot().m_HealthManager->FullHealth());
        weak.Energy().ConsumeEnergy(weak.Energy().Value());
        fight.Step();
    }
    EXPECT_LT(match.Player().Health(), 1);
}

TEST(BrakkaRandomAI, IsWeakerOnlyAgainstARobotWhoseSynergyWeakensTheAI) {
    FightSetup setup;
    setup.matchType = eMatchType::ELIMINATION, setup.aiDifficulty = 60;
    HeadlessFight::Team team{HeadlessFight::Robot(), HeadlessFight::Robot()};
    HeadlessFight fight(team, team, setup, FightHands::Nothing());
    while (!RingMatch::Current()) fight.Step();
    const RingMatch& match = *RingMatch::Current();
    const ZELTTagManager& teams = Fight::Current().teams;
    auto difficulty = [&] { return match.Opponent().Get<BrakkaRandomAI>()->Difficulty(); };
    int usual = difficulty();
    teams.PlayerTagTeam()->InFight()[1]->m_AIDifficultyReduceSynergy = 0.5f;
    for (int robot : {1, 0}) {
        for (int left = 1200; left > 0 && teams.GetActivePlayerIndex() != robot; --left) {
            match.Player().Energy().fillEnergy();
            match.Player().Press(eButton::TAG);
            fight.Step();
        }
        for (int left = 120; left > 0; --left) fight.Step();
        EXPECT_NEAR(difficulty(), robot == 1 ? usual / 2 : usual, 1);
    }
}

TEST(BrakkaRandomAI, DoesNotGuardForLongWhileThePlayerGuards) {
    int longest = 0;
    for (int seed = 0; seed < 12; ++seed) {
        Random::Game.Seed(unsigned(seed + 1));
        FightSetup setup;
        setup.matchType = eMatchType::SUBMISSION, setup.aiDifficulty = 60, setup.playerLevel = 10;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        int frames = 0, still = 0;
        fight.onStep = [&] {
            RingMatch* ring = RingMatch::Current();
            if (!ring || ring->IsDecided()) return;
            constexpr int Strikes = 600;
            if (++frames < Strikes && frames % 20 == 0) ring->Player().Press(eButton::TAP);
            if (frames > Strikes) ring->Player().Press(eButton::BLOCK);
            bool isStandoff =
                ring->Player().Role() == eRingRole::Guarding && ring->Opponent().Role() == eRingRole::Guarding;
            longest = std::max(longest, still = isStandoff ? still + 1 : 0);
        };
        for (int left = 3000; left-- && fight.Step();) {
        }
    }
    EXPECT_LE(longest, 150);
}

TEST(BrakkaRandomAI, KeepsAttackingAPlayerWhoOnlyWaits) {
    for (eMatchType match : {eMatchType::ELIMINATION, eMatchType::SUBMISSION, eMatchType::MELEE, eMatchType::LADDER})
        for (bool strikesOpen : {true, false})
            for (int difficulty : {25, 90}) {
                Random::Game.Seed(3);
                FightSetup setup;
                setup.matchType = match, setup.aiDifficulty = difficulty, setup.playerLevel = 10;
                HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
                int still = 0, longest = 0;
                fight.onStep = [&] {
                    RingMatch* ring = RingMatch::Current();
                    if (!ring || ring->IsDecided()) return;
                    SceneObject& robot = ring->Player().Object();
                    if (!robot.Get<RingHands>())
                        robot.Add<WaitingHands>(WaitingHands::Way{.strikesOpen = strikesOpen}, 3u);
                    longest =
                        std::max(longest, still = ring->Player().IsFree() && ring->Opponent().IsFree() ? still + 1 : 0);
                };
                for (int left = 90 * 60; left-- && fight.Step();) {
                }
                EXPECT_LE(longest, 6 * 60) << NameOf(match) << " " << difficulty << " " << strikesOpen;
            }
}

// A guard that is tapped again and again is as good as one that stays up, so the AI must feint here, too.
TEST(BrakkaRandomAI, BeatsAPlayerWhoTapsTheGuardAndStrikesAtAnnouncedCharges) {
    struct Tapper : Component {
        void Created() override {
            PanelGameNotificationEvents::OnWordEvent.Add(this, [this](int side, const std::string&, bool isDanger) {
                if (side == 2 && isDanger && strikesIn < 0) strikesIn = 24;
            });
        }
        void Update() override {
            auto* own = Get<ControlsScript>();
            if (strikesIn >= 0 && strikesIn-- == 0) own->Release(eButton::BLOCK), own->Press(eButton::TAP), frame = -12;
            if (++frame < 0) return;
            if (frame % 9 == 0) own->Press(eButton::BLOCK);
            if (frame % 9 == 3) own->Release(eButton::BLOCK);
        }
        int frame = 0, strikesIn = -1;
    };
    int wins = WinsOf(eMatchType::MELEE, 75, 12, [](SceneObject& robot, unsigned) { robot.Add<Tapper>(); });
    EXPECT_LE(wins, 5);
}

// The screen must not announce a charge as certain if it may be a feint.
TEST(BrakkaRandomAI, MakesAWaitingPlayerGuessWhichChargesAreFeints) {
    Random::Game.Seed(4);
    FightSetup setup;
    setup.matchType = eMatchType::ELIMINATION, setup.aiDifficulty = 90, setup.playerLevel = 10;
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
    struct : engine::Tracked {
    } listener;
    int takenBack = 0, guesses = 0;
    std::string said;
    PanelGameNotificationEvents::OnWordEvent.Add(&listener, [&](int side, const std::string& word, bool) {
        if (side == 2) said = word, guesses += word == Localize("k_RING_FEINT");
    });
    eRingRole before{};
    fight.onStep = [&] {
        RingMatch* ring = RingMatch::Current();
        if (!ring || ring->IsDecided()) return;
        SceneObject& robot = ring->Player().Object();
        if (!robot.Get<RingHands>()) robot.Add<WaitingHands>(WaitingHands::Way{}, 4u);
        eRingRole role = ring->Opponent().Role();
        bool isTakenBack = before == eRingRole::Gripping && (role == eRingRole::Free || role == eRingRole::Guarding);
        takenBack += isTakenBack;
        EXPECT_FALSE(isTakenBack && said.starts_with(Localize("k_RING_CHARGE") + "\n")) << said;
        before = role;
    };
    for (int left = 60 * 60; left-- && fight.Step();) {
    }
    EXPECT_GE(takenBack, 3);
    EXPECT_GE(guesses, 3);
}

// Otherwise such a player could strike at each announced charge, without ever taking a risk.
TEST(BrakkaRandomAI, MakesAPlayerGuessWhoTakesEachChargeBack) {
    struct : engine::Tracked {
    } listener;
    int guesses = 0, certain = 0;
    PanelGameNotificationEvents::OnWordEvent.Add(&listener, [&](int side, const std::string& word, bool) {
        guesses += side == 2 && word == Localize("k_RING_FEINT");
        certain += side == 2 && word.starts_with(Localize("k_RING_CHARGE") + "\n");
    });
    WinsOf(eMatchType::MELEE, 75, 8, [](SceneObject& robot, unsigned seed) {
        using enum eButton;
        robot.Add<BlindHands>(std::vector{CHARGE, BLOCK, BLOCK}, 14, seed);
    });
    EXPECT_GT(guesses, 6 * certain);
}

TEST(BrakkaRandomAI, MostlyBeatsFixedPatternsOfKeys) {
    using enum eButton;
    struct {
        eMatchType match;
        std::vector<eButton> row;
        int pace, difficulty = 75;
    } cases[] = {{eMatchType::ELIMINATION, {TAP, DASH_BACK, DASH_BACK}, 36},
                 {eMatchType::ELIMINATION, {MOVE_1, BLOCK, TAP, BLOCK}, 36},
                 {eMatchType::MELEE, {MOVE_2, BLOCK, CHARGE, BLOCK}, 34},
                 {eMatchType::MELEE, {RIGHT_SWIPE, MOVE_3, CHARGE, BLOCK}, 36},
                 {eMatchType::MELEE, {TAP, BLOCK, CHARGE}, 24},
                 {eMatchType::MELEE, {CHARGE, BLOCK, TAP}, 24, 90},
                 {eMatchType::ELIMINATION, {MOVE_1, CHARGE, BLOCK}, 12},
                 {eMatchType::LADDER, {MOVE_2, CHARGE, BLOCK, BLOCK}, 24},
                 {eMatchType::ELIMINATION, {MOVE_2, BLOCK}, 64},
                 {eMatchType::LADDER, {TAP, MOVE_1, MOVE_1}, 48},
                 {eMatchType::MELEE, {TAP, BLOCK, DASH_BACK, MOVE_3}, 12, 50},
                 {eMatchType::MELEE, {RIGHT_SWIPE, TAP, DASH_BACK, BLOCK}, 36},
                 {eMatchType::MELEE, {RIGHT_SWIPE, BLOCK, MOVE_3, BLOCK}, 36, 25},
                 {eMatchType::MELEE, {TAP, TAP, BLOCK, CHARGE}, 12, 25},
                 {eMatchType::MELEE, {TAP, MOVE_1, TAP, BLOCK}, 12, 50},
                 {eMatchType::MELEE, {TAP}, 125}};
    for (const auto& c : cases)
        EXPECT_LE(WinsOf(c.match, c.difficulty, 12,
                         [&](SceneObject& robot, unsigned seed) {
                             RingHands::Person person = RingHands::OfSkill(0.5f);
                             person.fights = false;  // this person only plays the mini-games
                             robot.Add<RingHands>(person, seed);
                             robot.Add<BlindHands>(c.row, c.pace, seed);
                         }),
                  4)
            << NameOf(c.match) << " " << NameOf(c.row[0]) << " " << NameOf(c.row[1 % c.row.size()]);
}

// The AI grabs a player who has no health left, even though the player might answer the hold by luck.
TEST(BrakkaRandomAI, SoonBeatsAPlayerWithoutHealthWhoHammersTheKeys) {
    using enum eButton;
    int frames = 0;
    for (unsigned seed : {1, 2, 3}) {
        Random::Game.Seed(seed);
        FightSetup setup;
        setup.matchType = eMatchType::SUBMISSION, setup.aiDifficulty = 75, setup.playerLevel = 10;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        fight.onStep = [&] {
            RingMatch* ring = RingMatch::Current();
            if (!ring || ring->IsDecided()) return;
            SceneObject& robot = ring->Player().Object();
            if (!robot.Get<BlindHands>()) robot.Add<BlindHands>(std::vector{CHARGE, TAUNT, MOVE_3, BLOCK}, 24, seed);
            frames += ring->Player().IsBeaten();
        };
        EXPECT_TRUE(fight.Run(400));
    }
    EXPECT_LT(frames, 3 * 30 * 60) << "half a minute each";
}

// The AI also learns at low difficulty, and doesn't forget during a hold.
TEST(BrakkaRandomAI, OftenStopsAPlayerWhoOnlyCharges) {
    int charges = 0, stops = 0;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        Random::Game.Seed(seed);
        FightSetup setup;
        setup.matchType = eMatchType::ELIMINATION, setup.aiDifficulty = 10, setup.playerLevel = 10;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        // `early` is what the AI had done by the eighth charge. It is left out, because the AI was still learning.
        ControlsScript::Tally mine, theirs, early;
        fight.onStep = [&] {
            RingMatch* ring = RingMatch::Current();
            if (!ring || ring->IsDecided()) return;
            ring->Player().Press(eButton::CHARGE);
            mine = ring->Player().tally, theirs = ring->Opponent().tally;
            if (mine.charges <= 8) early = theirs;
        };
        EXPECT_TRUE(fight.Run(400));
        charges += std::max(mine.charges - 8, 0), stops += theirs.stops - early.stops;
    }
    EXPECT_GT(charges, 30);
    EXPECT_GT(stops, charges / 3) << charges;
}

// A player who guards for long seems to wait only. The AI charges at such a player, but not while a charge comes.
TEST(BrakkaRandomAI, OftenStopsChargesThatFollowALongGuard) {
    int charges = 0, stops = 0;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        Random::Game.Seed(seed);
        FightSetup setup;
        setup.matchType = eMatchType::MELEE, setup.aiDifficulty = 90, setup.playerLevel = 10;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        int frame = 0;
        ControlsScript::Tally mine, theirs;
        fight.onStep = [&] {
            RingMatch* ring = RingMatch::Current();
            if (!ring || ring->IsDecided()) return;
            constexpr int Guards = 100, Cycle = 180;
            int at = ++frame % Cycle;
            if (at == 0) ring->Player().Press(eButton::BLOCK);
            if (at == Guards) ring->Player().Release(eButton::BLOCK), ring->Player().Press(eButton::CHARGE);
            mine = ring->Player().tally, theirs = ring->Opponent().tally;
        };
        EXPECT_TRUE(fight.Run(400));
        charges += mine.charges, stops += theirs.stops;
    }
    EXPECT_GT(charges, 60);
    EXPECT_GT(stops, charges / 3) << charges;
}

// The screen says that a charge goes through a guard. That must mostly be true, whatever the AI does meanwhile.
TEST(BrakkaRandomAI, MostlyLetsAChargeBreakItsGuard) {
    for (int difficulty : {25, 75}) {
        int charges = 0, broken = 0;
        for (unsigned seed = 1; seed <= 16; ++seed) {
            Random::Game.Seed(seed);
            FightSetup setup;
            setup.matchType = eMatchType::SUBMISSION, setup.aiDifficulty = difficulty, setup.playerLevel = 10;
            HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
            bool isOn = false;
            int frame = 0;
            fight.onStep = [&] {
                RingMatch* ring = RingMatch::Current();
                if (!ring || ring->IsDecided()) return;
                ControlsScript& robot = ring->Player();
                if (isOn && robot.Role() != eRingRole::Gripping)
                    isOn = false, broken += robot.Role() == eRingRole::Holding;
                if (robot.Role() != eRingRole::Free) return;
                if (ring->Opponent().StandsInGuard()) robot.Press(eButton::CHARGE), isOn = true, ++charges;
                else if (++frame % 40 == 0) robot.Press(frame % 80 ? eButton::TAP : eButton::RIGHT_SWIPE);
            };
            EXPECT_TRUE(fight.Run(400));
        }
        EXPECT_GT(charges, 30) << difficulty;
        EXPECT_GT(broken, charges * 3 / 5) << difficulty << ": of " << charges;
    }
}
