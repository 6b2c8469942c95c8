#include "screens/alliance/PanelMenuAllianceClanObject.h"

#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"

LAYOUT_CLASS(PanelMenuAllianceClanObject);

void PanelMenuAllianceClanObject::EnableClan(Ptr<QV_Clan> clan) {
    _clan = clan;
    Object().SetActive(true);
    sign->Show(*clan);
    labelName->SetText(UILabel::Plain(clan->name));
    labelTag->SetText(UILabel::Plain("[" + clan->tag + "]"));
    labelMembers->SetText(FormatText("{0}/{1}", clan->memberCount, clan->memberMax));
    labelTrophy->SetText(FormatText("{0:N0}", std::int64_t(clan->profileScores->hp)));
    labelType->SetText(AllianceTexts::Admission(clan->privacy));
}

void PanelMenuAllianceClanObject::OnButton_Select() { PanelPopupAllianceClanInfo::Open(_clan, ""); }
