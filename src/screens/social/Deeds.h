#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"

class QV_Activity;

// Lists what a player has done recently, with the time of each entry.
class DeedLines : public engine::UIView {
public:
    void Show(const std::string& userName);
    static std::string Text(const QV_Activity& deed);  // empty for activities that this version doesn't know

private:
    WIDGETS(UILabel, labelsDeed);
    WIDGETS(UILabel, labelsDeedTime);

    void AddOwn(List<QV_Activity> deeds);
    void Load(const List<QV_Activity>& deeds);
    std::string _userName;
};
