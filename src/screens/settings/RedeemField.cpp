#include "config/Localization.h"
#include "config/services/ReedemReward.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/widgets/Widgets.h"
#include "player/items/RewardAnalyser.h"
#include "save/PlayerSaveData.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/social/FriendActions.h"
#include "ui/events/PanelMenuPlayerEvents.h"

// A field for gift codes. It also takes the friend code of another player, which makes the two players friends.
class RedeemField : public engine::UIView {
public:
    HANDLER(OnButton_Redeem);

private:
    WIDGET(UIInput, inputCode);
    WIDGET(UILabel, labelAnswer);
    void Disabled() override;

    static bool Give(ReedemRewardData& result);  // false: the code gives nothing
    void OnFriendCode(const std::string& code);
    void OnAnswer(const ReedemRewardData& result, bool isGiven);
    bool asks = false;
};

LAYOUT_CLASS(RedeemField);

void RedeemField::Disabled() {
    inputCode->SetText(""), labelAnswer->SetText("");
    UIView::Disabled();
}

void RedeemField::OnButton_Redeem() {
    std::string code = ToUpper(Trim(inputCode->Text()));
    if (asks) return;
    if (code.empty()) return inputCode->Select(true);
    if (FriendActions::IsCode(code)) return OnFriendCode(code);
    asks = true;
    labelAnswer->SetKey("k_CONNECT_FETCH");
    // The player gets the reward even if the page was closed meanwhile.
    ReedemReward::Reedem(code, [field = Ref(this)](ReedemRewardData& result) {
        bool isGiven = Give(result);
        if (field) field->OnAnswer(result, isGiven);
    });
}

void RedeemField::OnFriendCode(const std::string& code) {
    FriendActions::ComeByCode(code, {this, [this](const std::string& says, bool isFriend) {
                                         labelAnswer->SetText(says);
                                         if (isFriend) inputCode->SetText("");
                                     }});
}

void RedeemField::OnAnswer(const ReedemRewardData& result, bool isGiven) {
    asks = false;
    if (isGiven) return inputCode->SetText(""), labelAnswer->SetText("");
    if (result.isError && result.errorCode == ReedemRewardData::Error::None)
        return labelAnswer->SetText(UILabel::Plain(result.errorDesc));
    auto why = result.isError ? result.errorCode : ReedemRewardData::Error::E002;
    labelAnswer->SetKey("k_REDEEM_" + std::string(NameOf(why)));
}

bool RedeemField::Give(ReedemRewardData& result) {
    auto rewards = FromJson<std::vector<RewardItem>>(result.developerData).Or({});
    if (result.isError) return false;
    result.isCollected = !rewards.empty();
    if (!result.isCollected) return false;
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    RewardAnalyser::ProcessRewardList(rewards);
    if (PlayerSaveData* save = PlayerSaveData::Instance) save->Save();
    PopupManager::Open<PanelPopupItemReward>().ShowPopup(Localize("k_REDEEM_TITLE"), "", rewards);
    return true;
}
