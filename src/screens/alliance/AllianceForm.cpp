#include "screens/alliance/AllianceForm.h"

#include <vector>

#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "hub/AsyncGameManager.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "platform/manager/ProjectManager.h"
#include "screens/alliance/PanelPopupCountrySelect.h"
#include "screens/alliance/chat/ChatInput.h"
#include "screens/menu/ProposedName.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"

class PanelPopupAllianceIconSelectObject : public engine::UIView {
public:
    void EnableIcon(int number, bool selected);
    void SelectIcon(bool selected) { objSelected->SetActive(selected); }
    Event<int /*number*/> OnIconSelectEvent;
    HANDLER(OnButton_Select) { OnIconSelectEvent(_number); }

private:
    WIDGET(AllianceSign, sign);
    WIDGET(SceneObject, objSelected);

    int _number = 0;
};

class PanelPopupAllianceIconSelect : public PopUpBase {
public:
    using IconCallback = Callback<int /*number, from 1*/>;
    static void Open(int number, IconCallback callback);
    HANDLER(OnButton_Select);

private:
    WIDGET(UIScrollView, scrollIcons);
    WIDGET(UIGrid, gridIcons);

    void ShowPopup(int number);
    void SetIcon(int number);
    IconCallback _callback;
    int iconIndex = 0;
    std::vector<Ref<PanelPopupAllianceIconSelectObject>> iconObjects;
};

LAYOUT_CLASS(PanelPopupAllianceIconSelectObject);
LAYOUT_CLASS(PanelPopupAllianceIconSelect);

void PanelPopupAllianceIconSelectObject::EnableIcon(int number, bool selected) {
    _number = number;
    sign->Show(number);
    SelectIcon(selected);
}

void PanelPopupAllianceIconSelect::Open(int number, IconCallback callback) {
    auto& popup = PopupManager::Open<PanelPopupAllianceIconSelect>();
    popup._callback = std::move(callback);
    popup.ShowPopup(number);
}

void PanelPopupAllianceIconSelect::ShowPopup(int number) {
    iconIndex = number;
    for (int i = 1; i <= AsyncAlliance::ICON_COUNT; ++i) {
        auto& tile = AddTile(iconObjects, *gridIcons);
        tile.EnableIcon(i, i == number);
        tile.OnIconSelectEvent.Add(this, &PanelPopupAllianceIconSelect::SetIcon);
    }
    gridIcons->Reposition();
    scrollIcons->ResetPosition();
}

void PanelPopupAllianceIconSelect::SetIcon(int number) {
    UISounds::Play("Button");
    if (iconIndex > 0) iconObjects[std::size_t(iconIndex - 1)]->SelectIcon(false);
    iconObjects[std::size_t(number - 1)]->SelectIcon(true);
    iconIndex = number;
}

void PanelPopupAllianceIconSelect::OnButton_Select() {
    _callback(iconIndex);
    ClosePopup(true);
}

LAYOUT_CLASS(AllianceForm);

static const AsyncClanCreatsettings& FormRules() { return AsyncGameManager::Instance->clancreateSettings; }

std::string AllianceForm::Name() const { return Trim(inputName->Text()); }
std::string AllianceForm::Tag() const { return ToUpper(Trim(inputTag->Text())); }

void AllianceForm::Reset(const std::string& country) {
    for (auto& input : {inputName, inputTag, inputDescription}) input->SetText("", false);
    if (const std::string proposed = ProposedName(); !proposed.empty())
        inputName->SetText(proposed), inputTag->SetText(proposed.substr(0, 2) + proposed.substr(proposed.size() - 3));
    isFounded = false, selectedClantype = ::ClanPrivacy::open, selectedIcon = 1, selectedCountryCode = country;
    Show();
}

// An alliance that has never chosen an emblem has the first one.
void AllianceForm::Load(const QV_Clan& clan) {
    isFounded = true, selectedClantype = clan.privacy, selectedCountryCode = clan.country;
    selectedIcon = ParseInt(AsyncAlliance::ClanIcon(clan.customData), 1);
    inputName->SetText(clan.name, false);
    inputTag->SetText(clan.tag, false);
    inputDescription->SetText(clan.description, false);
    labelFixed->SetText(UILabel::Plain("[" + clan.tag + "] " + clan.name));
    Show();
}

void AllianceForm::Show() {
    auto limit = [](UIInput& input, UILabel& label, const AsyncSetting& rule, const char* text) {
        input.characterLimit = rule.maximumCharacters;
        label.SetText(Localize(text, rule.minimumCharacters, rule.maximumCharacters));
    };
    limit(*inputName, *labelNameLimit, FormRules().clanName, "k_ALLIANCE_AL_NAME_LIMIT");
    limit(*inputTag, *labelTagLimit, FormRules().clanTag, "k_ALLIANCE_AL_TAG_LIMIT");
    limit(*inputDescription, *labelDescriptionLimit, FormRules().clanDescription, "k_ALLIANCE_AL_CHAR_LIMIT");
    objFixed->SetActive(isFounded);
    inputName->Object().SetActive(!isFounded);
    inputTag->Object().SetActive(!isFounded);
    sign->Show(selectedIcon);
    inputType->SetText(AllianceTexts::Admission(selectedClantype));
    const bool isOpen = selectedClantype == ::ClanPrivacy::open;
    const char* open = ProjectManager::IsServiceShared() ? "k_ALLIANCE_OPEN_INFO_SHARED" : "k_ALLIANCE_OPEN_INFO";
    labelTypeInfo->SetText(Localize(isOpen ? open : "k_ALLIANCE_CLOSED_INFO"));
    labelCountryCode->SetText(AllianceTexts::Country(selectedCountryCode));
    OnChanged();
}

void AllianceForm::OnClanNameChange() {
    ChatInput::Clean(*inputName, FormRules().clanName.patternType);
    OnChanged();
}
void AllianceForm::OnClanTagChange() {
    ChatInput::Clean(*inputTag, FormRules().clanTag.patternType);
    if (std::string capitals = ToUpper(inputTag->Text()); capitals != inputTag->Text())
        inputTag->SetText(capitals, false);
    OnChanged();
}
void AllianceForm::OnClanDescChange() {
    ChatInput::Clean(*inputDescription, FormRules().clanDescription.patternType);
    OnChanged();
}

void AllianceForm::OnButton_Type() {
    UISounds::Play("Toggle");
    selectedClantype = selectedClantype == ::ClanPrivacy::closed ? ::ClanPrivacy::open : ::ClanPrivacy::closed;
    Show();
}
void AllianceForm::OnButton_Icon() {
    PanelPopupAllianceIconSelect::Open(selectedIcon, {this, [this](int number) { selectedIcon = number, Show(); }});
}
void AllianceForm::OnButton_FlagSelect() {
    PanelPopupCountrySelect::Open({this, [this](const std::string& code) { selectedCountryCode = code, Show(); }},
                                  false);
}

AllianceForm::Fault AllianceForm::FirstFault() const {
    struct Field {
        const char* key;
        std::string text;
        const AsyncSetting& rule;
    };
    const Field fields[] = {{"NAME", Name(), FormRules().clanName},
                            {"TAG", Tag(), FormRules().clanTag},
                            {"DESC", Trim(inputDescription->Text()), FormRules().clanDescription}};
    for (const Field& field : fields) {
        if (isFounded && &field != &fields[2]) continue;
        std::string key = std::string("k_POP_ALLIANCE_AL_") + field.key, text, title = Localize(key + "_TITLE");
        if (field.text.empty()) text = Localize(key);
        else if (field.rule.IsLessthanMinChar(field.text)) text = Localize(key + "_CHAR", field.rule.minimumCharacters);
        else if (RegexCheck::HasBadWord(field.text))
            text = Localize(std::string("k_POP_ALLIANCE_AL_ERROR_") + field.key + "_IN"),
            title = Localize(isFounded ? "k_NAV_ALLIANCE" : "k_POP_ALLIANCE_AL_CREATE_TITLE");
        if (!text.empty()) return {title, text};
    }
    return {};
}

bool AllianceForm::Check() const {
    Fault fault = FirstFault();
    if (fault.text.empty()) return true;
    PopupManager::TellNow(fault.title, fault.text);
    return false;
}

TextMap AllianceForm::Attributes() const {
    std::string sign = fmt::format("{:02}", selectedIcon);
    TextMap attributes{{"description", Trim(inputDescription->Text())},
                       {"membership", std::string(NameOf(selectedClantype))},
                       {"tag", Tag()},
                       {"country", selectedCountryCode},
                       {"customData", engine::Json::Object({{AsyncAlliance::IconName, sign}}).Print()}};
    if (!isFounded) attributes["name"] = Name();
    return attributes;
}
