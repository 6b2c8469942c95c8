#pragma once
#include "OnService.h"
#include "config/inbox/Reward.h"
#include "engine/input/Input.h"
#include "engine/widgets/UIInput.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/ProfileCalls.h"
#include "player/items/InboxMessage.h"
#include "player/items/PlayerWallet.h"
#include "save/PlayerSaveData.h"

// For tests about a player with an account, who can use it on several machines.
class WithAccount : public OnService {
protected:
    void SignIn(const char* button, const char* name = "AnaVolt") {
        PutAway(), engine::RunFrames(60), PutAway(), engine::RunFrames(60);
        AsyncGameManager::Instance->SocialLogin().Begin();
        Register(button, name);
    }
    // Fills in the user name and the password in the popup that asks for an account, and presses `button`.
    void Register(const char* button, const char* name = "AnaVolt") {
        ASSERT_TRUE(ShownWithin("PanelPopupSocialLogin", 5));
        engine::RunFrames(30);
        UIInput::Selected()->Type(name);
        for (bool down : {true, false}) Input::FeedKey(engine::Key::Tab, down), engine::RunFrames(5);
        UIInput::Selected()->Type("a long one");
        ASSERT_TRUE(Press("PanelPopupSocialLogin", button));
    }
    void MakeAccount() {
        ASSERT_TRUE(Start());
        Reach(8);
        SignIn("OnButton_Create");
        ASSERT_TRUE(RunUntil([] { return AsyncSocialLogin::IsLinked(); }, 20));
        EXPECT_EQ(AsyncGameManager::GetUserName(), "AnaVolt");
        ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
        ASSERT_TRUE(TakeRewards()) << "once for each account";
    }
    static void End() {  // ends the game once the service has the player's save
        ASSERT_TRUE(Send());
        AskService(UpdateProfile::Own({{"device_id", "the first machine"}}));
        engine::RunFrames(60);
        engine::Reset();
    }
    // Plays on another machine without an account, up to a higher level. Then signs in there, and chooses the profile
    // that belongs to the account.
    void GoOnElsewhere() {
        ForgetEverything();
        ASSERT_TRUE(Start());
        Reach(20);
        InboxMessage::Push("For somebody", "", {RewardItem(eCurrency::Gold, 5)});
        SignIn("OnButton_Login");
        ASSERT_TRUE(Press("PanelPopupProfileSelect", "OnButton_Left"));
        ASSERT_TRUE(RunUntil([] { return AsyncGameManager::Instance && AsyncSocialLogin::IsLinked(); }, 60));
        ASSERT_TRUE(ShownWithin("PanelMenuIntro", 30));
    }
};
