#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"

class QV_Activity;

// What a player has done lately, in lines with their times.
class DeedLines : public engine::UIView {
public:
    void Show(const std::string& userName);            // asks the service about him
    static std::string Text(const QV_Activity& deed);  // empty for what this game doesn't know

private:
    WIDGETS(UILabel, labelsDeed);
    WIDGETS(UILabel, labelsDeedTime);

    void AddOwn(List<QV_Activity> deeds);
    void Load(const List<QV_Activity>& deeds);
    std::string _userName;
};
