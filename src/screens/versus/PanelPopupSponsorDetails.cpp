#include "screens/versus/PanelPopupSponsorDetails.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/resources/Settings.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "progression/events/EventData.h"
#include "progression/versus/SponsoredEvent.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelPopupSponsorDetails);

std::array<PanelPopupSponsorDetails::Detail, 3> PanelPopupSponsorDetails::Details() const {
    return {{{*labelNameTitle, *inputName, PREF_DETAIL_NAME, "k_POP_SPONSOR_NAME"},
             {*labelEmailTitle, *inputEmail, PREF_DETAIL_EMAIL, "k_POP_SPONSOR_EMAIL"},
             {*labelPhoneTitle, *inputPhone, PREF_DETAIL_PHONE, "k_POP_SPONSOR_PHONE"}}};
}

void PanelPopupSponsorDetails::ShowPopup(Ptr<EventData> data) {
    if (!data) return ClosePopup(true);
    _data = std::move(data);
    labelTitle->SetText(Localize("k_POP_SPONSOR_TITLE"));
    for (const Detail& detail : Details()) {
        detail.input.hint = Localize(std::string(detail.key) + "_ENTER");
        detail.input.SetText(Settings::GetText(QV_SignedIn::OwnSetting(detail.setting)), false);
    }
    ValidateDetails();
}

void PanelPopupSponsorDetails::ValidateDetails() {
    auto details = Details();
    for (const Detail& detail : details) detail.title.SetColor(detail.IsValid() ? colorValid : colorInvalid);
    TweenAlpha::Begin(buttonRegister.Get(), 0, std::ranges::all_of(details, &Detail::IsValid) ? 1 : 0.25f);
}

void PanelPopupSponsorDetails::AttemptRegister() {
    for (const Detail& detail : Details()) {
        if (detail.IsValid()) continue;
        std::string key = std::string(detail.key) + "_INVALID";
        PopupManager::Ask("PanelPopupOk", "",
                          {.title = Localize(key),
                           .body = Localize(key + "_DESC"),
                           .center = Localize("k_BUTTON_OK"),
                           .closeButton = true,
                           .inFront = true},
                          {this, &PanelPopupSponsorDetails::OnPopupOk});
        return;
    }
    KeepDetails();
    if (!_data->IsSponsored()) return OnButton_Close();
    SendSponsoredEventLogInData(_data);
}

void PanelPopupSponsorDetails::KeepDetails() {
    for (const Detail& detail : Details())
        Settings::SetText(QV_SignedIn::OwnSetting(detail.setting), detail.input.Text());
}

void PanelPopupSponsorDetails::SendSponsoredEventLogInData(Ptr<EventData> evtData) {
    restrictBackbutton = true;
    PanelConnectingEvents::OnDisplayConnectEvent("");
    SignUpWithSponsor question(*evtData);
    question.name = inputName->Text(), question.email = inputEmail->Text(), question.mob = inputPhone->Text();
    AskService(question, {this, [this](auto& now) {
                              PanelConnectingEvents::OnHideConnectEvent();
                              if (now) return OnButton_Center();
                              PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_ERROR_MISC"), 3);
                              ClosePopup(true);
                          }});
}

void PanelPopupSponsorDetails::OnButton_Info() {
    PopupManager::Ask("PanelPopupOkScroll", "",
                      {.title = Localize("k_POP_SPONSOR_INFO_TITLE"),
                       .body = Localize("k_POP_SPONSOR_INFO_DESC"),
                       .center = Localize("k_BUTTON_OK"),
                       .closeButton = true,
                       .inFront = true},
                      {this, &PanelPopupSponsorDetails::OnPopupOk});
}

// The close button of a message leads back to the form. Any other button closes both.
void PanelPopupSponsorDetails::OnPopupOk(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::CloseButtonClick) return;
    KeepDetails();
    PopupManager::Instance->DeactivatePopup(this);
    popup->ClosePopup(true);
}
