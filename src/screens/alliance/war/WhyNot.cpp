#include "screens/alliance/war/WhyNot.h"

#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "screens/alliance/MemberName.h"

std::string WhyNotFightAt(int node) {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    if (war.MapData.IsTaken(node))
        return Localize("k_WAR_PLACE_FALLEN", MemberName(war.MapData.Places[std::size_t(node)].CapturedBy));
    std::string other = war.HolderOf(node);
    return other.empty() ? Localize("k_ALLIANCE_SERVER_ERROR") : Localize("k_WAR_PLACE_BUSY", BusyMemberName(other));
}
