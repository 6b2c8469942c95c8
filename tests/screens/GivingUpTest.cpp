#include "InMenu.h"
#include "app/GameManager.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "screens/story/NextStoryFight.h"
#include "ui/UIManager.h"

using GivingUp = InMenu;

TEST_F(GivingUp, EndsTheFightOnceAndTimeGoesOnInTheMenu) {
    ASSERT_TRUE(Start());
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    engine::RunFrames(60);

    auto* player = ZELTTagManager::Current().GetCurrentPlayer();
    player->Get<AnimationEvents>()->SlowMotionEffectFor("5");  // as in the middle of a special move
    UIManager::OnGameUITransitionEvent(UIManager::GameState::PAUSE);
    EXPECT_EQ(Time::Scale(), 0);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(RunUntil([] { return !InitBaseGame::Instance(); }, 20));
    engine::RunFrames(30);
    EXPECT_EQ(Time::Scale(), 1);
}
