#include "OnService.h"
#include "config/inbox/Inbox.h"
#include "engine/base/Json.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "save/PlayerSaveData.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

namespace {

class EarlierProgress : public OnService {
protected:
    static bool IsRich() { return PlayerData::Instance->m_wallet->Balance(eCurrency::Cash) >= 20000; }
    void OfferDay(const std::string& day) const {
        Json message = Json::Object({{"rwd_id", 77},
                                     {"rwd_name", "Your progress"},
                                     {"rwd_data", "YES,,,,INBOX_PROGRESSION;" + day},
                                     {"create_ts", now * 1000},
                                     {"expire_ts", (now + 30 * 86400) * 1000}});
        *Files::WriteWhole(offered + "/inbox.json",
                           Json::Object({{"rewardResponseList", Json::List({message})}}).Print());
    }
    bool ComeBack() {
        if (!StartAgain()) return false;
        for (int i = 0; i < 10; ++i) {  // closes the popups that open at the start
            engine::RunFrames(60);
            if (PopupManager::Instance->PopupActive()) PutAway();
        }
        return true;
    }
    bool Answer(std::string_view button) {
        if (!ui.Find("PanelMenuSocial") && !Press("PanelMenuPlayer", "OnButton_Inbox")) return false;
        engine::RunFrames(90);
        if (!Press("PanelMenuSocial", "OnButton_Collect") || !ShownWithin("PanelPopupSaveEarlier", 10)) return false;
        engine::RunFrames(60);
        return Press("PanelPopupSaveEarlier", button);
    }
};

TEST_F(EarlierProgress, CanBeRestoredFromTheInbox) {
    ASSERT_TRUE(OpenEvents());  // on the way, the player gets an account
    ASSERT_TRUE(Send());
    OfferDay("2027-01-15");  // offers the player a return to the progress of this day, by a message in the inbox
    now += 86400;
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 20000);
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, levels.m_CurrentXpLevel + 5)));
    ASSERT_TRUE(Send());
    ASSERT_TRUE(ComeBack());

    ASSERT_TRUE(Answer("OnButton_Left"));
    engine::RunFrames(60);
    EXPECT_TRUE(IsRich()) << "the player chose to keep his progress";

    ASSERT_TRUE(Answer("OnButton_Right")) << "the message is still there";
    ASSERT_TRUE(ComeBack());  // the restored progress stays, although the service still has the newer one
    EXPECT_FALSE(IsRich());
    PlayerData::Instance->m_XpLevels->AddXp(1);
    EXPECT_GT(PlayerSaveData::Instance->m_fOverAllGameProgressionCount, 0) << "progress made from there counts";
    EXPECT_FALSE(Inbox::GetReward(77) && Inbox::GetReward(77)->IsActive());
    ASSERT_TRUE(Send());
    ASSERT_TRUE(ComeBack());
    EXPECT_FALSE(IsRich()) << "now the service has it, too";
}

}  // namespace
