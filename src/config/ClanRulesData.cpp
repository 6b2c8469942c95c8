#include "config/ClanRulesData.h"

#include "config/iCDNZuvioJSON.h"

ClanRulesData ClanRulesData::Load() {
    auto file = iCDNZuvioJSON::GetObject<ClanRulesData>("Alliance/_ClanRulesDataList.txt");
    return file ? *file : ClanRulesData();
}
