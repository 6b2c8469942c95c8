#include "config/Localization.h"
#include "config/services/ReedemReward.h"
#include "economy/ItemCategory.h"
#include "economy/RewardAnalyser.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/widgets/Widgets.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/FriendCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"
#include "save/PlayerSaveData.h"
#include "screens/items/PanelPopupItemReward.h"

// Takes a code and gives its reward. That of another player makes both friends.
class RedeemField : public engine::UIView {
public:
    HANDLER(OnButton_Redeem);

private:
    WIDGET(UIInput, inputCode);
    WIDGET(UILabel, labelAnswer);
    void Disabled() override;

    static bool Give(const ReedemRewardData& result);  // false when there is nothing to give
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
    if (TrackInvite::IsCode(code)) return OnFriendCode(code);
    asks = true;
    labelAnswer->SetKey("k_CONNECT_FETCH");
    // The reward is the player's as soon as it is known, whether he still looks or not.
    ReedemReward::Reedem(code, [field = Ref(this)](const ReedemRewardData& result) {
        bool isGiven = Give(result);
        if (field) field->OnAnswer(result, isGiven);
    });
}

static const char* AnswerTo(const ServiceAnswer<TrackInvite::Reply>& told) {
    if (told) return "k_FRIENDS_BY_CODE";
    const std::string& why = told.Error().err_str;
    return why == "E_OWN_INVITE"        ? "k_FRIENDS_OWN_CODE"
           : why == "E_FRIENDS_ALREADY" ? "k_FRIENDS_ALREADY"
           : why == "E_FRIENDS_FULL"    ? "k_FRIENDS_FULL"
           : told.IsLost()              ? "k_REDEEM_E000"
                                        : "k_REDEEM_E002";
}

void RedeemField::OnFriendCode(const std::string& code) {
    if (!AsyncGameManager::Instance->IsLoginCreated()) return labelAnswer->SetKey("k_FRIENDS_NEED_NAME");
    AskService(TrackInvite{code, QV_SignedIn::Me()}, {this, [this](auto& answer) {
                                                          labelAnswer->SetKey(AnswerTo(answer));
                                                          if (answer) inputCode->SetText("");
                                                      }});
}

void RedeemField::OnAnswer(const ReedemRewardData& result, bool isGiven) {
    asks = false;
    if (isGiven) return inputCode->SetText(""), labelAnswer->SetText("");
    auto why = result.isError ? result.errorCode : ReedemRewardData::Error::E002;
    labelAnswer->SetKey("k_REDEEM_" + std::string(NameOf(why)));
}

bool RedeemField::Give(const ReedemRewardData& result) {
    auto rewards = FromJson<std::vector<RewardItem>>(result.developerData).Or({});
    if (result.isError || rewards.empty()) return false;
    RewardAnalyser::ProcessRewardList(rewards);
    if (PlayerSaveData* save = PlayerSaveData::Instance) save->Save();
    PopupManager::Open<PanelPopupItemReward>().ShowPopup(Localize("k_REDEEM_TITLE"), "", rewards);
    return true;
}
