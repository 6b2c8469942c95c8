#include "Test.h"
#include "Ui.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "hub/GameManager.h"
#include "hub/RateUsManager.h"
#include "player/TutorialProgressionData.h"
#include "progression/PlayerProgressionData.h"
#include "ui/PopupManager.h"

TEST(RateUs, AsksAfterSomeFightsAndNotAgainAfterAnAnswer) {
    auto* game = SceneObject::New("GameManager")->Add<GameManager>();
    game->SetEnabled(false);  // the whole game must not start
    SceneObject::New("PopupManager")->Add<PopupManager>();
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::UPGRADE_1);
    const RateUsConfig& config = GameVariables::Instance().m_RateUsConfig;
    std::int64_t now = 1'000'000;
    GameClock::SetTest(now);
    Ui ui;
    RateUsManager rating;
    rating.Load();
    rating.UpdateBackendVars();  // the service has set nothing, so the configured values are used
    rating.URL = "https://example.org";
    for (int i = 0; i < config.FightCountPerSessionForShow; ++i) {
        rating.CountFight(false, true);  // the player has given up
        EXPECT_FALSE(rating.ShowPopup()) << i << " fights";
        rating.CountFight(true);
    }
    rating.CountFight(false);
    EXPECT_FALSE(rating.ShowPopup()) << "the player has just lost";
    rating.CountFight(true);
    for (int asked = 0; asked <= config.RateUsLaterCount; ++asked) {
        ASSERT_TRUE(rating.ShowPopup()) << asked;
        engine::RunFrames(30);
        bool last = asked == config.RateUsLaterCount;
        EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelButtonLeft"),
                  Localize(last ? "k_BUTTON_NO_THANKS" : "k_BUTTON_MAYBE"));
        if (asked == 0) EXPECT_TRUE(PopupManager::Instance->AttemptClosePopup());  // as the back key does
        else ui.Press("PanelPopupYesNo", "OnButton_Left");
        engine::RunFrames(30);
        EXPECT_FALSE(rating.ShowPopup()) << "the player has just postponed it";
        // After the second time, the clock goes back by a day, as if it had been ahead before.
        GameClock::SetTest(now += asked == 1 ? -86400 : config.TimePeriodForNextShowInSeconds);
    }
    EXPECT_FALSE(rating.ShowPopup());
    rating.DeletePrefs();
    GameClock::SetTest(now += config.TimePeriodForNextShowInSeconds);
    EXPECT_TRUE(rating.ShowPopup()) << "a newer version may ask again";
    engine::RunFrames(30);
    std::vector<RateUsAnswer> answers;
    RateUsManager::OnAnswered.Add(&rating, [&answers](RateUsAnswer answer) { answers.push_back(answer); });
    rating.URL = "nowhere";
    ui.Press("PanelPopupYesNo", "OnButton_Right");
    EXPECT_EQ(answers, std::vector{RateUsAnswer::RateUs}) << "even if no browser opens";
    engine::RunFrames(30);
    EXPECT_FALSE(rating.ShowPopup()) << "the player has answered";
    GameClock::SetTest(0);
    engine::Reset();
}
