#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_ClanActivity;
struct SquadInfo;

class AllianceNews : public engine::Tracked {
public:
    AllianceNews();
    ~AllianceNews() { ExpireMark(); }
    static inline Event<const QV_ClanActivity&> OnOwnNews;  // news about the player
    // Tells the alliance that the player has found this robot, or has upgraded it to `rank`, if it has at least 3
    // stars.
    static void TellOf(const SquadInfo& robot, int rank = 0);

private:
    void OnActivities(List<QV_ClanActivity> activities);
    void AnnounceEvents();
    bool isAnnouncing_ = false;
    static std::string Tell(const QV_ClanActivity& activity);  // empty when there is nothing to say
};
