#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_ClanActivity;
struct AllianceMessage;
struct SquadInfo;

// Tells the player in short lines what happens in his alliance while he plays, and his alliance of his good robots.
class AllianceNews : public engine::Tracked {
public:
    AllianceNews();
    ~AllianceNews() { ExpireMark(); }
    static inline Event<const QV_ClanActivity&> OnOwnNews;  // what concerns the player himself, once
    static void Post(const AllianceMessage& message);
    static void TellOf(const SquadInfo& robot, int rank = 0);  // he has found it, or raised it to that rank

private:
    void OnActivities(List<QV_ClanActivity> activities);
    void AnnounceEvents();  // that they have begun, are half over, or end soon: once for all members
    bool isAnnouncing_ = false;
    static std::string Tell(const QV_ClanActivity& activity);  // empty when there is nothing to say
};
