#include <set>

#include "Test.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIParticles.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/ai/NewAIController.h"
#include "fight/body/RobotBody.h"
#include "fight/camera/GameCamera.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/ActionButton.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/view/FightEye.h"
#include "screens/fight/JoystickController.h"
#include "screens/fight/KeyCap.h"
#include "screens/fight/PanelGameControls.h"
#include "screens/fight/PanelGameNotification.h"
#include "screens/fight/PanelGamePlayer.h"
#include "screens/fight/PanelGamePlayerObject.h"
#include "screens/fight/PanelGameRoundText.h"
#include "screens/fight/WordsOffBodies.h"
#include "ui/settings/ControlText.h"
#include "ui/settings/PlayerControls.h"

using engine::Input;

namespace {

class Hud : public testing::Test {
protected:
    void TearDown() override {
        Input::ReleaseAll();
        engine::Reset();
    }
    template <class Panel>
    Panel* Show(const std::string& name) {
        auto* panel = Layout::Create<Panel>("03_UI_Assets/Prefabs/Game/" + name, &UIRoot::Get().Object());
        panel->Initialize(true);
        panel->Enable(true);
        return panel;
    }
    static int PointsOf(PanelBase& panel, const char* side) {
        return std::stoi(panel.Object().FindChild(side)->FindChild("healthValue")->Get<UILabel>()->Text());
    }
    static float BarOf(PanelBase& panel, const char* side) {
        return panel.Object().FindChild(side)->FindChild("barHealth")->Get<UIProgressBar>()->Value();
    }
};

// Records the words that appear beside the robots.
struct Ear : engine::Tracked {
    std::string said;
    Ear() { PanelGameNotification::OnWordEvent.Add(this, &Ear::Hear); }
    void Hear(int, const std::string& word, bool) { said += word; }
};

}  // namespace

class HudFight : public Hud, public testing::WithParamInterface<eMatchType> {};

TEST_P(HudFight, BarsShowTheHealthOfTheRobotsInTheRing) {
    Random::Game.Seed(11);
    auto* display = Show<PanelGamePlayer>("PanelGamePlayer");
    FightSetup setup;
    setup.matchType = GetParam();
    HeadlessFight fight({HeadlessFight::Robot(), HeadlessFight::Robot(400)},
                        {HeadlessFight::Robot(), HeadlessFight::Robot(400)}, setup, FightHands::Human(11, 0.5f));
    int wrong = 0, compared = 0;
    fight.onStep = [&] {
        if (!fight.IsFighting()) return;
        ZELTTagManager& teams = Fight::Current().teams;
        for (bool player : {true, false}) {
            auto* robot = player ? teams.GetCurrentPlayer() : teams.GetCurrentOpponent();
            float share = std::max(0.f, robot->m_HealthManager->FactorHealth());
            const char* side = player ? "playerObj" : "opponentObj";
            int points = std::max(0, int(robot->m_HealthManager->m_CurrentHealth));
            wrong += std::abs(BarOf(*display, side) - share) > 0.02f || std::abs(PointsOf(*display, side) - points) > 1;
            ++compared;
        }
    };
    ASSERT_TRUE(fight.Run(900));
    EXPECT_GT(compared, 1000);
    EXPECT_EQ(wrong, 0);
    EXPECT_EQ(BarOf(*display, fight.PlayerWon() ? "opponentObj" : "playerObj"), 0);
}

INSTANTIATE_TEST_SUITE_P(Matches, HudFight, testing::Values(eMatchType::STANDARD, eMatchType::BestOf3Rounds));

TEST_F(Hud, TheRoundTextReportsItsEndOnce) {
    Show<PanelGameRoundText>("PanelGameRoundText");
    int answers = 0;
    double begin = Time::Now();
    PanelGameRoundTextEvents::OnRoundTextDisplayEvent(2, Callback<>(&UIRoot::Get(), [&] { ++answers; }));
    ASSERT_TRUE(RunUntil([&] { return answers > 0; }, 5));
    EXPECT_NEAR(Time::Now() - begin, PanelGameRoundText::TIME_ROUND, 0.05);
    RunUntil([] { return false; }, 4);
    EXPECT_EQ(answers, 1);
}

TEST_F(Hud, NoticesThatSlideDownComeOneAfterAnother) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    auto* label = panel->Object().FindChild("labelSlideDown")->Get<UILabel>();
    auto* box = panel->Object().FindChild("objSlideDown")->Get<UIWidget>();
    for (const char* text : {"one", "two"}) PanelGameNotificationEvents::OnSlideDownEvent(text, 1);
    EXPECT_EQ(label->Text(), "one");
    ASSERT_TRUE(RunUntil([&] { return label->Text() == "two"; }, 2));
    ASSERT_TRUE(RunUntil([&] { return box->Alpha() > 0.9f && box->Place().y < 1; }, 1)) << "the second notice is seen";
    EXPECT_TRUE(RunUntil([&] { return box->Alpha() <= 0; }, 2));
}

TEST_F(Hud, TheKnockOutIsAnnouncedWithoutOtherTexts) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    auto isSeen = [](const UILabel& label) {
        float alpha = label.Text().empty() ? 0 : 1;
        for (SceneObject* object = &label.Object(); object; object = object->Parent())
            if (auto* widget = object->Get<UIWidget>()) alpha *= widget->Alpha();
        return alpha > 0;
    };
    auto shown = [&] {
        std::vector<std::string> texts;
        for (UILabel* label : panel->Object().GetAllInChildren<UILabel>(false))
            if (isSeen(*label)) texts.push_back(label->Text());
        return texts;
    };
    using Notice = PanelGameNotificationEvents;
    auto tell = [] {
        Notice::OnUpdateMoveEvent(1, "IRON CYCLONE", 3), Notice::OnUpdateDamageEvent(2, -100, true, false);
        engine::RunFrames(20);
    };
    tell();
    EXPECT_EQ(shown().size(), 2u);
    Notice::OnSpecialPerform(CharacterState::SpecialMove1, eRobotType::USER_ROBOT, true);
    engine::RunFrames(20);
    EXPECT_EQ(shown().size(), 1u) << "a special move clears earlier notices";
    tell();
    EXPECT_EQ(shown().size(), 3u);
    Notice::OnLastWordEvent("K.O.");
    Notice::OnUpdateMoveEvent(2, "COUNTER", 3);
    engine::RunFrames(20);
    EXPECT_EQ(shown(), std::vector<std::string>{"K.O."});
    Notice::OnUpdateResetEvent();
    EXPECT_TRUE(shown().empty());
}

TEST_F(Hud, NumbersAndWordsOfQuickBlowsDoNotOverlap) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    auto boxOf = [](const UILabel& label) {
        glm::vec2 half = label.PrintedSize() * glm::vec2(label.transform().LocalScale()) / 2.f, at = label.Place();
        return UIRect{at.x - half.x, at.y - half.y * 0.8f, at.x + half.x, at.y + half.y * 0.8f};
    };
    using Notice = PanelGameNotificationEvents;
    for (int blow = 0; blow < 5; ++blow) {
        if (blow % 2 == 0) Notice::OnWordEvent(2, blow ? "GUARDED" : "STOPPED", false);
        Notice::OnUpdateDamageEvent(2, -83 - blow, blow > 0, false);
        for (int frame = 0; frame < 24; ++frame, engine::RunFrames(1)) {
            if (frame < 6) continue;  // a new word may cover others for some frames
            std::vector<UIRect> seen;
            for (UILabel* label : panel->Object().FindChild("objDamageOpponent")->GetAllInChildren<UILabel>(false))
                if (label->Alpha() > 0 && !label->Text().empty()) seen.push_back(boxOf(*label));
            for (std::size_t i = 0; i < seen.size(); ++i)
                for (std::size_t k = 0; k < i; ++k) EXPECT_TRUE(seen[i].Cut(seen[k]).IsEmpty()) << blow << " " << frame;
        }
    }
}

// A robot that is hit is thrown to where the words about the hit are shown.
TEST_F(Hud, WordsAndNumbersGiveWayToARobot) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    PanelGameNotificationEvents::OnUpdateDamageEvent(1, -284, false, false);
    PanelGameNotificationEvents::OnWordEvent(1, "YOU ARE OPEN!", false);
    engine::RunFrames(15);
    std::vector<UILabel*> labels = panel->Object().FindChild("objDamagePlayer")->GetAllInChildren<UILabel>(false);
    std::erase_if(labels, [](UILabel* label) { return label->Text().empty() || label->Alpha() <= 0; });
    ASSERT_EQ(labels.size(), 2u);
    for (float high : {-60.0f, 0.0f, 60.0f, 120.0f}) {  // the head rises through the words
        const WordsOffBodies::Box head{WordsOffBodies::BoxOf(*labels[0]).middle * glm::vec2(1, 0) + glm::vec2(0, high),
                                       {50, 50}};
        WordsOffBodies room({{-464, 45}, {464, 215}}, nullptr);
        room.Take(head);
        std::array<float, 2> before{};
        for (int frame = 0; frame < 20; ++frame) {
            if (frame == 19) before = {labels[0]->Place().y, labels[1]->Place().y};
            room.GiveWay(labels, 25);
        }
        for (UILabel* label : labels) EXPECT_FALSE(WordsOffBodies::BoxOf(*label).Meets(head)) << label->Text() << high;
        EXPECT_FALSE(WordsOffBodies::BoxOf(*labels[0]).Meets(WordsOffBodies::BoxOf(*labels[1])));
        EXPECT_EQ(labels[0]->Place().y, before[0]) << "words don't tremble beside a head at rest";
        EXPECT_EQ(labels[1]->Place().y, before[1]);
    }
}

TEST_F(Hud, NoWordStaysOnAnyPartOfARobot) {
    auto* game = SceneObject::New("Game camera")->Add<GameCamera>();
    auto standing = [](const char* name, float x) {
        SceneObject* robot = SceneObject::New(name);
        robot->Add<RobotBody>(name);
        robot->transform.SetPosition({x, 0, 0});
        robot->transform.SetAngles({0, x < 0 ? 90.0f : -90.0f, 0});
        return robot;
    };
    game->Robot1 = standing("k7r", -0.9f), game->Robot2 = standing("tavro", 0.9f);
    SceneObject* lens = SceneObject::New("Eye");
    lens->Add<engine::Camera>();
    auto* eye = lens->Add<FightEye>();
    engine::RunFrames(3);
    const BodiesSeen* robots = eye->RobotsInPicture();
    ASSERT_TRUE(robots);
    const glm::vec2 half = UIRoot::Screen() / 2.0f;
    auto covers = [&](const WordsOffBodies::Box& word) {
        for (float x = -1; x <= 1; x += 0.1f)
            for (float y = -1; y <= 1; y += 0.25f)
                if (robots->At((word.middle + word.half * glm::vec2(x, y)) / half) > 0) return true;
        return false;
    };
    const WordsOffBodies room({{0, 0}, half * 0.9f}, robots);
    int covered = 0;
    for (float y : {-0.5f, 0.0f, 0.4f})
        for (float x = -0.6f; x <= 0.6f; x += 0.1f) {
            WordsOffBodies::Box word{half * glm::vec2(x, y), {100, 24}};
            covered += covers(word);
            word.middle += room.WayOut(word);
            EXPECT_FALSE(covers(word)) << x << " " << y;
        }
    EXPECT_GT(covered, 10);
}

TEST_F(Hud, WordsInTwoLinesDoNotCoverTheHitCounter) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    auto edgeOf = [&](UIWidget& widget, float height, int way) {
        return panel->transform().ToLocal(widget.transform().Position()).y + float(way) * height / 2;
    };
    PanelGameNotificationEvents::OnUpdateComboEvent(0, 3);
    auto& ribbon = *panel->Object().FindChild("spriteComboOpponent")->Get<UIWidget>();
    for (std::string word : {"UNBLOCKABLE!\nLEAP BACK: A A", "BREAK THE GUARD: W + K"}) {
        PanelGameNotificationEvents::OnWordEvent(2, word, word[0] == 'U');
        int seen = 0;
        for (int frame = 0; frame < 80; ++frame, engine::RunFrames(1))
            for (UILabel* label : panel->Object().GetAllInChildren<UILabel>(false)) {
                if (label->Text() != word || label->Alpha() <= 0) continue;
                float height = label->PrintedSize().y * label->transform().LocalScale().y;
                EXPECT_GE(edgeOf(*label, height, -1), edgeOf(ribbon, ribbon.Size().y, 1)) << word << frame;
                ++seen;
            }
        EXPECT_GT(seen, 30) << word;
    }
}

TEST_F(Hud, NoWordIsCutOffAtTheEdgeOfTheScreen) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    float edge = UIRoot::Screen().x / 2;
    for (int side : {1, 2})
        for (const char* word : {"OPEN!", "GUARD BROKEN", "UNBLOCKABLE!\nLEAP BACK: A A"}) {
            PanelGameNotificationEvents::OnWordEvent(side, word, word[0] == 'U');
            for (int i = 0; i < 20; ++i, engine::RunFrames(1))
                for (UILabel* label : panel->Object().GetAllInChildren<UILabel>(false)) {
                    if (label->Text() != word) continue;
                    float x = panel->transform().ToLocal(label->transform().Position()).x;
                    float half = label->PrintedSize().x / 2 * label->transform().LocalScale().x;
                    EXPECT_LT(std::abs(x) + half, edge) << word << " " << side;
                }
        }
}

// The words over the player's own robot are a warning, so they have another colour. They are fully visible until the
// robot can guard again.
TEST_F(Hud, TheScreenSaysWhichRobotIsOpenToAttacks) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    std::set<std::string> colors;
    for (int side : {2, 1}) PanelGameNotificationEvents::OnOpenEvent(side, 1);
    for (UILabel* label : panel->Object().GetAllInChildren<UILabel>(false))
        if (label->Text() == Localize("k_INGAME_OPEN") || label->Text() == Localize("k_INGAME_NO_GUARD"))
            colors.insert(label->GetColor().Hex());
    EXPECT_EQ(colors.size(), 2u);
    auto isClear = [&] {
        return std::ranges::any_of(panel->Object().GetAllInChildren<UILabel>(false), [](UILabel* label) {
            return label->Text() == Localize("k_INGAME_NO_GUARD") && label->Alpha() > 0.95f;
        });
    };
    engine::RunFrames(58);
    EXPECT_TRUE(isClear());
    engine::RunFrames(6);
    EXPECT_FALSE(isClear());
}

TEST_F(Hud, WhileThePlayerIsOpenToAttacksTheScreenShowsOnlyWarnings) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    for (bool isWarning : {false, true}) {
        PanelGameNotificationEvents::OnWordEvent(2, "OTHER", isWarning);
        PanelGameNotificationEvents::OnOpenEvent(1, 1);
        engine::RunFrames(12);
        bool isRead = std::ranges::any_of(panel->Object().GetAllInChildren<UILabel>(false), [](UILabel* label) {
            return label->Text() == "OTHER" && label->Alpha() > 0;
        });
        EXPECT_EQ(isRead, isWarning);
    }
}

TEST_F(Hud, IfTheOpponentIsOpenTheScreenAdvisesAReadySpecialMove) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, [](auto&) { return FightControls{}; });
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    const std::string special = "\n" + ControlText("k_INGAME_OPEN_SPECIAL");
    for (bool isCharged : {false, true}) {
        BattleGaugeSystem& gauge = *Fight::Current().teams.GetCurrentPlayer()->battleGauge;
        gauge.m_fBattleGaugePoints = isCharged ? gauge.MAX_BGP : 0;
        PanelGameNotificationEvents::OnOpenEvent(2, 1);
        EXPECT_TRUE(std::ranges::any_of(panel->Object().GetAllInChildren<UILabel>(false), [&](UILabel* label) {
            return label->Text() == Localize("k_INGAME_OPEN") + (isCharged ? special : "") && label->Alpha() > 0;
        })) << isCharged;
    }
}

TEST_F(Hud, AWarningOfABlowDisappearsWhenTheBlowEnds) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, [](auto&) { return FightControls{}; });
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    AnimationController& opponent = *Fight::Current().teams.GetCurrentOpponent();
    auto isWarned = [&](const char* word) {
        return std::ranges::any_of(panel->Object().GetAllInChildren<UILabel>(false), [&](UILabel* label) {
            return label->Text().starts_with(word) && label->Alpha() > 0;
        });
    };
    using enum CharacterState;
    for (auto [blow, end] : {std::pair{Stance, SpecialMove1Fail}, {PowerfulTurbo, LeftPunchReaction}}) {
        opponent.SetState(blow, 0);
        PanelGameNotificationEvents::OnWordEvent(2, "GUARD!", true);
        for (int i = 0; i < 6; ++i) fight.Step();
        EXPECT_TRUE(isWarned("GUARD!"));
        opponent.SetState(end, 0);
        for (int i = 0; i < 20; ++i) fight.Step();
        EXPECT_FALSE(isWarned("GUARD!")) << NameOf(end);
    }
    opponent.SetState(PowerfulTurbo, 0);
    PanelGameNotificationEvents::OnWordEvent(2, "WAIT", false);
    opponent.SetState(Stance, 0);
    for (int i = 0; i < 20; ++i) fight.Step();
    EXPECT_TRUE(isWarned("WAIT")) << "other words stay until they are read";
}

TEST_F(Hud, AMessageAboutARobotDisappearsWithTheRobot) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot(), HeadlessFight::Robot()}, {},
                        FightHands::Nothing());
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    ZELTTagManager& teams = Fight::Current().teams;
    teams.GetCurrentOpponent()->SetStunStateStunAnim(5);
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::OPPONENT_ROBOT, 1); }, 2));
    auto isCalledOpen = [&] {
        return std::ranges::any_of(panel->Object().GetAllInChildren<UILabel>(false), [](UILabel* label) {
            return label->Text() == Localize("k_INGAME_OPEN") && label->Alpha() > 0;
        });
    };
    EXPECT_TRUE(isCalledOpen());
    teams.SwapRobot(eRobotType::OPPONENT_ROBOT, 1, CharacterState::GetOut);
    engine::RunFrames(20);
    EXPECT_FALSE(isCalledOpen());
}

// Two hits are no combo if the opponent could have guarded the second one.
TEST_F(Hud, OnlyHitsWithoutAGapCountAsACombo) {
    auto* panel = Show<PanelGameNotification>("PanelGameNotification");
    auto& ribbon = *panel->Object().FindChild("objComboPlayer")->Get<UIWidget>();
    for (bool waits : {false, true}) {
        bool strikes = false;
        HeadlessFight fight({HeadlessFight::Robot(5000)}, {HeadlessFight::Robot(5000)}, {},
                            [&](auto&) { return FightControls{.light = strikes}; });
        while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
        AnimationController &one = *Fight::Current().teams.GetCurrentPlayer(), &two = *one.Opponent();
        two.m_objAIComponent->SetEnabled(false);
        one.transform().SetPosition({-0.75f, 0, 0}), two.transform().SetPosition({0.75f, 0, 0});
        for (int hit = 1; hit <= 2; ++hit) {
            strikes = true;
            fight.Step();
            strikes = false;
            for (int i = 0; i < 90 && one.blows.comboCounter < hit; ++i) fight.Step();
            ASSERT_EQ(one.blows.comboCounter, hit);
            for (int i = 0; i < 60 && waits && hit == 1; ++i) fight.Step();
        }
        for (int i = 0; i < 20; ++i) fight.Step();
        EXPECT_EQ(ribbon.Alpha() > 0.5f, !waits);
        GameStateMachine::Reset();
    }
}

TEST_F(Hud, AttackKeysAreLitOnlyWhileTheyWork) {
    auto* controls = Show<PanelGameControls>("PanelGameControls");
    const auto& keys = *controls->Object().FindChild("widgetKeys")->Get<UIWidget>();
    SceneObject& glow = *controls->Object().FindChild("m_spEffectSprite");
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, [](auto&) { return FightControls{}; });
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    ZELTTagManager& teams = Fight::Current().teams;
    auto isLitIn = [&](CharacterState opponents, float distance = 1.5f) {
        teams.GetCurrentPlayer()->transform().SetPosition({-distance / 2, 0, 0});
        teams.GetCurrentOpponent()->transform().SetPosition({distance / 2, 0, 0});
        teams.GetCurrentOpponent()->SetState(opponents, 0);
        fight.Step(), fight.Step();
        return glow.IsActive();
    };
    EXPECT_FALSE(isLitIn(CharacterState::Stance)) << "there is no energy yet";
    teams.GetCurrentPlayer()->battleGauge->SetBattleGaugePoints(100);
    EXPECT_TRUE(isLitIn(CharacterState::Stance));
    EXPECT_FALSE(isLitIn(CharacterState::Stance, 5)) << "it wouldn't reach the opponent";
    EXPECT_FALSE(isLitIn(CharacterState::PowerfulTurboReaction));
    teams.GetCurrentPlayer()->battleGauge->SetBattleGaugePoints(200);
    EXPECT_FALSE(isLitIn(CharacterState::PowerfulTurboReaction)) << "nor if the energy fills up meanwhile";
    EXPECT_TRUE(isLitIn(CharacterState::GetUp)) << "the press waits until the opponent stands";
    EXPECT_EQ(keys.Alpha(), 1);
    EXPECT_EQ(controls->Object().FindChild("labelBreaks")->Get<UIWidget>()->GetColor(), Theme::GetColor("white"))
        << "there is no guard to break";
    teams.GetCurrentPlayer()->SetState(CharacterState::GetUp, 0);
    EXPECT_FALSE(isLitIn(CharacterState::Stance)) << "the press would be forgotten before the player's robot stands";
    teams.GetCurrentPlayer()->SetState(CharacterState::PowerfulTurbo, 0);
    isLitIn(CharacterState::Stance);
    EXPECT_LT(keys.Alpha(), 0.5f) << "the blow can't be taken back";
    teams.GetCurrentPlayer()->SetState(CharacterState::RightPunch, 0);
    teams.GetCurrentPlayer()->blows.StandOpen(1);
    EXPECT_FALSE(isLitIn(CharacterState::Stance)) << "nor while the player's robot is open";
    EXPECT_LT(keys.Alpha(), 0.5f) << "no key works then";
}

// The list of keys would cover robots that lie on the floor.
TEST_F(Hud, TheListOfKeysDisappearsAfterSomeBlows) {
    auto* controls = Show<PanelGameControls>("PanelGameControls");
    const auto& list = *controls->Object().FindChild("objMoves")->Get<UIWidget>();
    HeadlessFight fight({HeadlessFight::Robot(5000)}, {HeadlessFight::Robot(5000)}, {},
                        [](auto&) { return FightControls{}; });
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    auto strike = [&] {
        for (bool down : {true, false}) {
            Input::FeedKey(Key::J, down);
            for (int i = 0; i < 15; ++i) fight.Step();
        }
    };
    strike();
    EXPECT_EQ(list.Alpha(), 1);
    for (int i = 0; i < 9; ++i) strike();
    EXPECT_EQ(list.Alpha(), 0);
}

struct FrameReader : Component {
    explicit FrameReader(std::function<void()> reads) : reads_(std::move(reads)) {}
    void Update() override { reads_(); }
    std::function<void()> reads_;
};

TEST_F(Hud, TwoQuickTapsDashOnce) {
    auto* stick = Show<JoystickController>("TapwellControlsCanvas");
    int dashes = 0;
    // Reads the stick in each frame, as a robot does.
    stick->Object().Add<FrameReader>([&, movement = stick->Get<JoystickMovement>()] {
        dashes += movement->GetDoubleTapState() == ANALOG_STATE::RIGHT;
        movement->UpdateCustom();
    });
    auto tap = [&](int frames, bool isShort = false) {
        Input::FeedKey(Key::D, true);
        if (isShort) Input::FeedKey(Key::D, false);  // a tap shorter than a frame, as on a slow machine
        engine::Frame();
        EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::RIGHT);
        Input::FeedKey(Key::D, false);
        for (int i = 0; i < frames; ++i) engine::Frame();
        EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::NULL_);
    };
    tap(3);
    EXPECT_EQ(dashes, 0);
    tap(3);
    EXPECT_EQ(dashes, 1);
    tap(60);
    EXPECT_EQ(dashes, 1) << "a third tap does not pair with the second";
    tap(60);
    EXPECT_EQ(dashes, 1) << "a slow tap is a new one";
    tap(3, true), tap(3, true);
    EXPECT_EQ(dashes, 2) << "a tap may be shorter than a frame";

    PlayerControls::SetSteering(PlayerControls::Steering::BUTTONS);
    engine::RunFrames(60);
    auto* buttons = stick->Object().GetInChildren<DpadJoystick>(true);
    glm::vec2 right(buttons->Object().GetAllInChildren<UIButton>(true)[0]->transform().Position());
    for (int i = 0; i < 2; ++i) {
        Input::FeedFinger(1, FingerPhase::Began, right), Input::FeedFinger(1, FingerPhase::Ended, right);
        engine::Frame();
        EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::RIGHT);
        engine::RunFrames(3);
    }
    EXPECT_EQ(dashes, 3) << "on the four buttons too";
    PlayerControls::SetSteering(PlayerControls::Steering::STICK);
}

TEST_F(Hud, ASecondFingerDoesNotMoveTheStick) {
    auto* stick = Show<JoystickController>("TapwellControlsCanvas");
    engine::Frame();
    glm::vec2 middle = glm::vec2(stick->StaticJoyStickObj().transform.Position());
    Input::FeedFinger(1, FingerPhase::Began, middle + glm::vec2(100, 0));
    engine::Frame();
    EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::RIGHT);
    Input::FeedFinger(2, FingerPhase::Began, {600, -300});
    engine::Frame();
    Input::FeedFinger(2, FingerPhase::Ended, {600, -300});
    engine::Frame();
    EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::RIGHT);
    Input::FeedFinger(1, FingerPhase::Moved, middle + glm::vec2(-100, 10));
    engine::Frame();
    EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::LEFT);
    Input::FeedFinger(1, FingerPhase::Ended, middle);
    engine::Frame();
    EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::NULL_);
}

// The stick on the screen is hidden during a special move and during a change of robots.
TEST_F(Hud, AStickHeldWhileItIsHiddenWorksWhenItReturns) {
    auto* stick = Show<JoystickController>("TapwellControlsCanvas");
    engine::Frame();
    glm::vec2 beside = glm::vec2(stick->StaticJoyStickObj().transform.Position()) + glm::vec2(100, 0);
    auto* buttons = stick->Object().GetInChildren<DpadJoystick>(true);
    glm::vec2 button(buttons->Object().GetAllInChildren<UIButton>(true)[0]->transform().Position());
    for (auto [steering, right] :
         {std::pair{PlayerControls::Steering::BUTTONS, button}, {PlayerControls::Steering::STICK, beside}}) {
        PlayerControls::SetSteering(steering);
        Input::FeedFinger(1, FingerPhase::Began, right);
        engine::RunFrames(2);
        ASSERT_EQ(stick->JoyStickState(), ANALOG_STATE::RIGHT);
        PanelGameControlsEvents::OnControlEnableEvent(false);
        engine::RunFrames(2);
        PanelGameControlsEvents::OnControlEnableEvent(true);
        EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::NULL_);
        engine::Frame();
        EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::RIGHT) << NameOf(steering);
        EXPECT_EQ(stick->DoubleTapState(), ANALOG_STATE::NULL_) << "else the robot would leap";

        PanelGameControlsEvents::OnControlEnableEvent(false);
        Input::FeedFinger(1, FingerPhase::Ended, right);
        engine::RunFrames(2);
        Input::FeedFinger(1, FingerPhase::Began, {600, -300});  // as if the finger were on another button now
        engine::RunFrames(2);
        PanelGameControlsEvents::OnControlEnableEvent(true);
        engine::RunFrames(2);
        EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::NULL_) << NameOf(steering);
        Input::FeedFinger(1, FingerPhase::Ended, {600, -300});
        engine::RunFrames(60);
    }
}

TEST_F(Hud, TheStickWorksInItsCornersAndRestsInItsMiddle) {
    auto* stick = Show<JoystickController>("TapwellControlsCanvas");
    engine::Frame();
    glm::vec2 middle = glm::vec2(stick->StaticJoyStickObj().transform.Position());
    Input::FeedFinger(1, FingerPhase::Began, middle);
    for (auto [x, y, direction] : {std::tuple{20, -30, ANALOG_STATE::NULL_},
                                   {10, 110, ANALOG_STATE::UP},
                                   {90, 110, ANALOG_STATE::RIGHT},
                                   {-90, -110, ANALOG_STATE::LEFT},
                                   {-10, -110, ANALOG_STATE::DOWN}}) {
        Input::FeedFinger(1, FingerPhase::Moved, middle + glm::vec2(x, y));
        engine::RunFrames(2);
        EXPECT_EQ(stick->JoyStickState(), direction) << x << "," << y;
    }
}

TEST_F(Hud, TheStickCanFollowTheFingerOrBecomeButtons) {
    auto* stick = Show<JoystickController>("TapwellControlsCanvas");
    engine::Frame();
    SceneObject& look = stick->StaticJoyStickObj();
    glm::vec2 home(look.transform.Position()), finger = home + glm::vec2(150, 120);
    PlayerControls::SetSteering(PlayerControls::Steering::FINGER);
    Input::FeedFinger(1, FingerPhase::Began, finger);
    engine::RunFrames(2);
    EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::NULL_) << "the stick rests below the finger";
    Input::FeedFinger(1, FingerPhase::Moved, finger - glm::vec2(80, 0));
    engine::RunFrames(2);
    EXPECT_EQ(stick->JoyStickState(), ANALOG_STATE::LEFT);
    Input::FeedFinger(1, FingerPhase::Ended, finger);
    engine::RunFrames(2);
    EXPECT_EQ(glm::vec2(look.transform.Position()), home);

    PlayerControls::SetSteering(PlayerControls::Steering::BUTTONS);
    EXPECT_FALSE(look.IsActive());
    auto buttons = stick->Object().GetInChildren<DpadJoystick>(true)->Object().GetAllInChildren<UIButton>();
    ASSERT_EQ(buttons.size(), 4u);
    auto press = [&](int id, std::size_t button, FingerPhase phase) {
        Input::FeedFinger(id, phase, buttons[button]->transform().Position());
        engine::RunFrames(2);
        return stick->JoyStickState();
    };
    UITouch::SetMultiple(true);
    EXPECT_EQ(press(1, 0, FingerPhase::Began), ANALOG_STATE::RIGHT);
    EXPECT_EQ(press(2, 1, FingerPhase::Began), ANALOG_STATE::UP) << "the later one in the pad's order counts";
    EXPECT_EQ(press(2, 1, FingerPhase::Ended), ANALOG_STATE::RIGHT);
    EXPECT_EQ(press(1, 0, FingerPhase::Ended), ANALOG_STATE::NULL_);
    UITouch::SetMultiple(false);
    PlayerControls::Choose(Key::J, Key::H);
    PlayerControls::ResetKeys();
    EXPECT_EQ(PlayerControls::Chosen(Key::J), Key::J);
    EXPECT_EQ(PlayerControls::GetSteering(), PlayerControls::Steering::BUTTONS) << "only the keys are reset";
    PlayerControls::SetSteering(PlayerControls::Steering::STICK);
}

// The player may press the key before the bell, or during a scene. The tap may be shorter than a frame.
TEST_F(Hud, AnAttackKeyPressedJustBeforeTheFightStrikesOnce) {
    auto* controls = Show<PanelGameControls>("PanelGameControls");
    auto buttons = controls->Object().GetAllInChildren<ActionButton>(true);
    ActionButton& light = **std::ranges::find(buttons, Key::J, &ActionButton::HotKey);
    auto countAfter = [&](int frames) {
        PanelGameControls::OnControlEnableEvent(false);
        Input::FeedKey(Key::J, true), Input::FeedKey(Key::J, false);
        engine::RunFrames(frames);
        PanelGameControls::OnControlEnableEvent(true);
        int counted = 0;
        for (int i = 0; i < 5; ++i, engine::RunFrames(1)) counted += light.GetPress();
        return counted;
    };
    EXPECT_EQ(countAfter(1), 1);
    EXPECT_EQ(countAfter(20), 1);
    EXPECT_EQ(countAfter(40), 0);
    GameStateMachine::SetPauseStateActive(true);
    engine::Frame();
    EXPECT_EQ(countAfter(1), 0) << "the key was meant for the pause menu";
    GameStateMachine::SetPauseStateActive(false);
}

TEST_F(Hud, AGuardKeyHeldBeforeTheFightWorksFromItsStart) {
    Input::FeedKey(Key::L, true);
    engine::Frame();
    auto buttons = Show<PanelGameControls>("PanelGameControls")->Object().GetAllInChildren<ActionButton>(true);
    ActionButton& guard = **std::ranges::find(buttons, Key::L, &ActionButton::HotKey);
    PanelGameControls::OnControlEnableEvent(true);
    engine::RunFrames(60);
    EXPECT_TRUE(guard.GetDown());
    Input::FeedKey(Key::L, false);
    engine::Frame();
    EXPECT_FALSE(guard.GetDown());
}

TEST_F(Hud, TheScreenSaysThatASpecialMoveLacksEnergy) {
    Ear ear;
    Show<PanelGameControls>("PanelGameControls");
    for (bool hasEnergy : {true, false}) {
        PanelGameControls::OnSPEnableEvent(hasEnergy, 0);
        GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
        ear.said.clear();
        Input::FeedKey(Key::Space, true), Input::FeedKey(Key::Space, false);
        engine::RunFrames(3);
        EXPECT_EQ(ear.said, hasEnergy ? "" : "NO ENERGY");
    }
    ear.said.clear();
    // The player still taps at the end of a special move, and doesn't ask for another one.
    for (bool isOn : {false, true}) {
        PanelGameControls::OnControlEnableEvent(isOn);
        Input::FeedKey(Key::Space, true), Input::FeedKey(Key::Space, false);
        engine::RunFrames(10);
    }
    EXPECT_EQ(ear.said, "");
}

// If the player presses the key for a change during a blow, the change waits until both robots are free. If it is
// pressed just after a change, the screen says that it is too early.
TEST_F(Hud, AChangeOfRobotsWaitsForBlowsOrIsRefusedWithAMessage) {
    Ear ear;
    HeadlessFight fight({HeadlessFight::Robot(), HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {},
                        FightHands::Nothing());
    Show<PanelGamePlayer>("PanelGamePlayer");
    ZELTTagManager& teams = Fight::Current().teams;
    auto press = [] { Input::FeedKey(Key::Tab, true), Input::FeedKey(Key::Tab, false); };
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::USER_ROBOT, 1); }, 20));
    AnimationController &mine = *teams.GetCurrentPlayer(), &other = *teams.GetCurrentOpponent();
    other.m_objAIComponent->SetEnabled(false);
    mine.SetState(CharacterState::LeftPunch, 0);
    mine.SetBufferedState(CharacterState::RightPunch);  // a blow that was pressed earlier; only the last press counts
    press();
    engine::RunFrames(15);
    EXPECT_FALSE(mine.HasBufferedState());
    other.SetState(CharacterState::PowerfulRightHook, 0);
    EXPECT_TRUE(RunUntil([&] { return teams.GetActivePlayerIndex() == 1; }, 4));
    EXPECT_EQ(ear.said, "");
    ASSERT_TRUE(RunUntil([&] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 3));
    press();
    engine::RunFrames(2);
    EXPECT_EQ(ear.said, "NO CHANGE YET");
}

// After a change of robots, covers over the team mates' portraits show that no other change is allowed yet. They must
// also appear after a forced change, and must disappear in time even if the display was hidden for a while.
TEST_F(Hud, TeamMatesAreCoveredWhileNoChangeIsAllowed) {
    const auto robot = [] { return HeadlessFight::Robot(); };
    HeadlessFight fight({robot(), robot(), robot()}, {robot()}, {}, FightHands::Nothing());
    auto* display = Show<PanelGamePlayer>("PanelGamePlayer");
    ZELTTagManager& teams = Fight::Current().teams;
    ASSERT_TRUE(RunUntil([&] { return teams.CanTagNow(eRobotType::USER_ROBOT, 1); }, 20));
    teams.GetCurrentOpponent()->m_objAIComponent->SetEnabled(false);
    auto covered = [&] {
        std::string slots;
        for (auto* slot : display->Object().GetAllInChildren<PanelGamePlayerTagObject>(true))
            slots += slot->Object().FindChild("lockTimeSprite")->Get<UISprite>()->Fill() > 0 ? 'x' : '-';
        return slots.substr(0, 3);
    };
    auto bringIn = [&](int next) {
        const int leaving = teams.GetActivePlayerIndex();
        teams.SwapRobot(eRobotType::USER_ROBOT, next, CharacterState::GetOut);
        PanelGamePlayerEvents::OnTagCharacterEvent3v3(true, next, leaving);
        engine::RunFrames(60);
        return covered();
    };
    EXPECT_EQ(covered(), "---");
    EXPECT_EQ(bringIn(1), "x-x");
    EXPECT_EQ(bringIn(2), "xx-");
    display->Disable(true), display->Enable(true);
    ASSERT_TRUE(RunUntil([&] { return !teams.IsSwapLocked(true); }, 20));
    engine::RunFrames(2);
    EXPECT_EQ(covered(), "---");
}

TEST_F(Hud, OnlyTheIconOfAStrengthenedAbilityShines) {
    auto* icon = Layout::Create<PanelGamePlayerAbilityObject>("03_UI_Assets/Prefabs/Game/PanelGamePlayerAbilityObject",
                                                              &UIRoot::Get().Object());
    auto shines = [&](bool isStrengthened) {
        auto ability = AbilityCollection::Instance().GetAbility(eCharacterAbility::DAMAGE, true);
        ability->StartAbilityForced(1);
        icon->EnableAbility(ability.Get(), 1, true, isStrengthened, true);
        engine::RunFrames(30);
        const bool isLit = icon->Object().FindChild("vfxEnhance")->GetInChildren<UIParticles>(true)->IsPlaying();
        icon->DisableAbility();
        icon->ToggleVFX(true);  // as the game does at the end of a special move
        return isLit;
    };
    EXPECT_TRUE(shines(true));
    EXPECT_FALSE(shines(false));
}

TEST_F(Hud, TheScreenNamesTheKeysOfTheDeviceInUse) {
    auto* controls = Show<PanelGameControls>("PanelGameControls");
    auto read = [&](Key key) {
        Input::FeedKey(key, true), Input::FeedKey(key, false);
        engine::RunFrames(2);
        std::string letters;
        for (KeyCap* cap : controls->Object().FindChild("m_controlsObj")->GetAllInChildren<KeyCap>())
            letters += cap->Object().FindChild("labelKey")->Get<UILabel>()->Text() + " ";
        return letters;
    };
    EXPECT_EQ(read(Key::W), "K J L SPACE ");
    EXPECT_EQ(ControlText("k_RING_TO_LADDER"), "STRIKE ON TO THE LADDER: J, K");
    EXPECT_EQ(read(Key::PadLeft), "Y X RB A ");
    EXPECT_EQ(ControlText("k_RING_TO_LADDER"), "STRIKE ON TO THE LADDER: X, Y");
    EXPECT_EQ(read(Key::S), "K J L SPACE ");
    PlayerControls::Choose(Key::J, Key::H);
    PlayerControls::Choose(Key::L, Key::J);
    PlayerControls::Choose(Key::K, Key::Escape);  // Escape can't be chosen
    EXPECT_EQ(read(Key::S), "K H J SPACE ");
    EXPECT_EQ(ControlText("k_RING_TO_LADDER"), "STRIKE ON TO THE LADDER: H, K");
    EXPECT_EQ(PlayerControls::Meant(Key::J), Key::L);
    EXPECT_EQ(PlayerControls::Meant(Key::L), Key::H) << "each key does one thing";
    PlayerControls::ResetKeys();
    EXPECT_EQ(read(Key::W), "K J L SPACE ");

    // The labels of a French keyboard, and of a gamepad whose buttons show shapes.
    Input::FeedLabels({{Key::J, "É"}, {Key::PadSouth, "✕"}, {Key::PadWest, "□"}});
    EXPECT_EQ(read(Key::S), "K É L SPACE ");
    EXPECT_EQ(read(Key::PadLeft), "Y □ RB ✕ ");
    PlayerControls::Choose(Key::PadSouth, Key::PadWest);
    EXPECT_EQ(ControlText("k_UI_TAP_TO_SKIP"), "✕: skip") << "buttons of the menus can't be changed";
    EXPECT_EQ(ControlText("k_INGAME_OPEN_SPECIAL"), "NOW YOUR SPECIAL: □");
    PlayerControls::ResetKeys();
    Input::FeedLabels({});
}

TEST_F(Hud, HoldingAKeyWorksAlmostAsWellAsTappingItFast) {
    Show<PanelBase>("PanelGameZeltQTE");
    auto fill = [](Key key, const char* move, int framesBetweenTaps) {
        QTEventManager& event = QTEventManager::Instance();
        event.StartQTE(move, eQTEType::DAMAGE_QTE);
        float most = 0;
        for (int frame = 0; frame < 240 && QTEventManager::IsActive(); ++frame, engine::RunFrames(1)) {
            const bool isNew = framesBetweenTaps ? frame % framesBetweenTaps == 0 : frame == 0;
            if (isNew) Input::FeedKey(key, false), Input::FeedKey(key, true);
            most = std::max(most, event.InputPercentage());
        }
        event.ExitQTE();
        Input::FeedKey(key, false);
        engine::RunFrames(2);
        return most;
    };
    for (auto [move, key] :
         {std::pair("SpecialMove1", Key::Space), {"SpecialMove2", Key::D}, {"SpecialMove3", Key::W}}) {
        const float held = fill(key, move, 0);
        EXPECT_GT(held, 0.6f) << move;
        EXPECT_LT(held, fill(key, move, 8)) << move;
    }
}

TEST_F(Hud, LostHealthLeavesTheBarEvenWhileMoreIsDrained) {
    auto* panel = Show<PanelGamePlayer>("PanelGamePlayer");
    auto* side = panel->Object().GetInChildren<PanelGamePlayerObject>(true);
    for (float health : {1.0f, 0.6f}) side->DamagePlayer(health, 1000 * health), engine::RunFrames(20);
    for (int drip = 1; drip <= 20; ++drip) side->DamagePlayer(0.6f - 0.001f * float(drip), 600), engine::RunFrames(6);
    EXPECT_NEAR(side->Object().FindChild("barHealthDamage")->Get<UIProgressBar>()->Value(), 0.58f, 0.02f);
}

TEST_F(Hud, TheIconOfADestroyedAbilityDisappears) {
    auto* icon = Show<PanelGamePlayer>("PanelGamePlayer")->Object().GetInChildren<PanelGamePlayerAbilityObject>(true);
    auto ability = Make<AbilityBase>();
    ability->m_eAbility = eCharacterAbility(1), ability->m_eAbilityType = eAbilityCategoryType::DAMAGE;
    ability->SetDuration(5);
    ability->StartAbilityForced(1);
    EXPECT_EQ(icon->Ability(), eCharacterAbility(1));
    ability.Reset();
    EXPECT_EQ(icon->Ability(), eCharacterAbility::NONE);
    engine::RunFrames(2);
    EXPECT_FALSE(icon->Active());
}

TEST_F(Hud, ACutSceneHidesTheNamesOfAbilities) {
    auto& names = *Show<PanelGameNotification>("PanelGameNotification")->Object().FindChild("objAbilityOpponent");
    PanelGameCinematicEvents::OnShowCinematicEvent("", true);
    EXPECT_FALSE(names.IsActiveInScene());
    PanelGameCinematicEvents::OnHideCinematicEvent(true);
    EXPECT_TRUE(names.IsActiveInScene());
}

// The message appears where the screen has named the weakness before.
TEST_F(Hud, TheScreenSaysThatAWeaknessWasRemoved) {
    auto& names = *Show<PanelGameNotification>("PanelGameNotification")->Object().FindChild("objAbilityPlayer");
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, FightHands::Nothing());
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    auto start = [](AnimationController& robot, eCharacterAbility id, int side) {
        auto ability = AbilityCollection::Instance().GetAbility(id, true);
        ability->Init(robot.ContenderRef().Get());
        ability->SetDuration(5);
        robot.ContenderRef()->m_MyAbilities[id] = ability;
        ability->StartAbilityForced(side);
    };
    auto reads = [&](const std::string& text) {
        return std::ranges::any_of(names.GetAllInChildren<UILabel>(false),
                                   [&](UILabel* line) { return line->Text().find(text) != std::string::npos; });
    };
    const std::string weakness = AbilityTexts::GetGameplayAbilityName(eCharacterAbility::REDUCE_DAMAGE);
    ZELTTagManager& teams = Fight::Current().teams;
    start(*teams.GetCurrentOpponent(), eCharacterAbility::REDUCE_DAMAGE, 2);
    EXPECT_TRUE(reads(weakness));
    start(*teams.GetCurrentPlayer(), eCharacterAbility::NO_REDUCE_DAMAGE, 1);
    EXPECT_TRUE(reads(Localize("k_INGAME_ABILITY_REMOVED")));
}

TEST_F(Hud, ABeatenRobotSmokesUntilTheNextRound) {
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, {}, FightHands::Nothing());
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    auto* panel = Show<PanelBase>("PanelGameZeltQTE");
    AnimationController& beaten = *Fight::Current().teams.GetCurrentOpponent();
    SceneObject* neck = SceneObject::New("Neck", &beaten.Object());  // this robot has no body that would bring a neck
    beaten.RobotConfiguration()->Neck = neck;
    PanelGameZeltQTEEvents::OnStartRipOffQteEvent();
    EXPECT_TRUE(neck->FindChild("beaten_smoke"));
    panel->Enable(true);
    engine::RunFrames(1);
    EXPECT_FALSE(neck->FindChild("beaten_smoke"));
}
