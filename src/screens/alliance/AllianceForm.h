#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceSign.h"

class QV_Clan;

// The form in which the player describes a new alliance, or edits an existing one.
class AllianceForm : public engine::UIView {
public:
    void Reset(const std::string& country);
    void Load(const QV_Clan& clan);
    struct Fault {
        std::string title, text;
    };
    // The first editable field that is empty, too short or has a forbidden word. Without a fault, `text` is empty.
    Fault FirstFault() const;
    bool Check() const;  // tells the player about the first fault; true if there is none
    TextMap Attributes() const;
    std::string Name() const;
    std::string Tag() const;

    HANDLER(OnClanNameChange);
    HANDLER(OnClanTagChange);
    HANDLER(OnClanDescChange);
    HANDLER(OnButton_Type);
    HANDLER(OnButton_Icon);
    HANDLER(OnButton_FlagSelect);
    Event<> OnChanged;

private:
    WIDGET(AllianceSign, sign);
    WIDGET(UIInput, inputName);
    WIDGET(UIInput, inputTag);
    WIDGET(UIInput, inputDescription);
    WIDGET(UILabel, labelNameLimit);
    WIDGET(UILabel, labelTagLimit);
    WIDGET(UILabel, labelDescriptionLimit);
    WIDGET(UILabel, inputType);
    WIDGET(UILabel, labelTypeInfo);
    WIDGET(UILabel, labelCountryCode);
    WIDGET(SceneObject, objFixed);  // shown in place of the name and tag if they can't be changed
    WIDGET(UILabel, labelFixed);

    void Show();
    bool isFounded = false;
    ::ClanPrivacy selectedClantype = ::ClanPrivacy::open;
    int selectedIcon = 1;
    std::string selectedCountryCode;
};
