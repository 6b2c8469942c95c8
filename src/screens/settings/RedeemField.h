#pragma once
#include "engine/widgets/Widgets.h"

class ReedemRewardData;

// Takes a code and gives its reward. That of another player makes both friends.
class RedeemField : public engine::UIView {
public:
    HANDLER(OnButton_Redeem);

protected:
    WIDGET(UIInput, inputCode);
    WIDGET(UILabel, labelAnswer);
    void Disabled() override;

private:
    static bool Give(const ReedemRewardData& result);  // false when there is nothing to give
    void OnFriendCode(const std::string& code);
    void OnAnswer(const ReedemRewardData& result, bool isGiven);
    bool asks = false;
};
