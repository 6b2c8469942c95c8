#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceSign.h"

class QV_Clan;

// What the founder of an alliance says of it, and its owner may change.
class AllianceForm : public engine::UIView {
public:
    void Reset(const std::string& country);
    void Load(const QV_Clan& clan);  // name and tag stay as they are
    struct Fault {
        std::string title, text;
    };
    Fault FirstFault() const;    // what is missing, too short, or can't be said; no text: it will do
    bool Check() const;          // tells the player of it
    TextMap Attributes() const;  // as CreateClan and UpdateClan take them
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
    WIDGET(SceneObject, objFixed);  // over a name that stays
    WIDGET(UILabel, labelFixed);

    void Show();
    bool isFounded_ = false;
    ::ClanPrivacy selectedClantype = ::ClanPrivacy::open;
    int selectedIcon = 1;
    std::string selectedCountryCode;
};
