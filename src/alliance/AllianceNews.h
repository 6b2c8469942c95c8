#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_ClanActivity;
class QV_User;

// Tells the player in short lines what happens in his alliance while he plays.
class AllianceNews : public engine::Tracked {
public:
    AllianceNews();
    ~AllianceNews() { ExpireMark(); }

private:
    void OnActivities(const List<QV_ClanActivity>& activities);
    static std::string Tell(const QV_ClanActivity& activity);  // empty when there is nothing to say
};
