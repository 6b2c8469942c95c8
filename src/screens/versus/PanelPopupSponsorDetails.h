#pragma once
#include <array>

#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class EventData;

// The form with which the player signs up for a sponsored event. The sponsor gets the entered contact details.
class PanelPopupSponsorDetails : public PopUpBase {
public:
    static constexpr const char *PREF_DETAIL_NAME = "SPONSOR_DETAIL_NAME", *PREF_DETAIL_EMAIL = "SPONSOR_DETAIL_EMAIL",
                                *PREF_DETAIL_PHONE = "SPONSOR_DETAIL_PHONE";

    void ShowPopup(Ptr<EventData> data);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelNameTitle);
    WIDGET(UIInput, inputName);
    WIDGET(UILabel, labelEmailTitle);
    WIDGET(UIInput, inputEmail);
    WIDGET(UILabel, labelPhoneTitle);
    WIDGET(UIInput, inputPhone);
    WIDGET(SceneObject, buttonRegister);
    VALUE(Color, colorInvalid, 0.95f, 0.25f, 0.23f, 1);
    VALUE(Color, colorValid, 1, 1, 1, 1);
    HANDLER(OnChangedDetails) { ValidateDetails(); }
    HANDLER(OnButton_Register) { AttemptRegister(); }
    HANDLER(OnButton_Info);

    struct Detail {
        UILabel& title;
        UIInput& input;
        // `setting` keeps the text that was entered; `key` is the beginning of the field's localisation keys.
        const char *setting, *key;
        bool IsValid() const { return !input.Text().empty() && input.Text() != input.hint; }
    };
    std::array<Detail, 3> Details() const;
    void ValidateDetails();
    void AttemptRegister();
    void KeepDetails();
    void SendSponsoredEventLogInData(Ptr<EventData> evtData);
    void OnPopupOk(const std::string& tag, PopupButtonClick button, PopUpBase* popup);

    Ptr<EventData> _data;
};
