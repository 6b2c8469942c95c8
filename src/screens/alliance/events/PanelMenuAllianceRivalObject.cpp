#include "screens/alliance/events/PanelMenuAllianceRivalObject.h"

#include <cmath>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/EventData.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"

LAYOUT_CLASS(PanelMenuAllianceRivalObject);

static void ShowSide(AllianceSign& sign, const Ptr<QV_Clan>& clan, UILabel& score, const Ptr<QV_GameScore>& row) {
    sign.Object().SetActive(bool(clan));
    if (clan) sign.Show(*clan);
    score.SetText(row ? FormatText("{0:n0}", std::floor(row->score)) : "");
}

void PanelMenuAllianceRivalObject::ShowDuel(const EventData& event) {
    const AllianceRivalData* duel = event.allianceRivalData.Get();
    Object().SetActive(duel != nullptr);
    if (!duel) return;
    _rival = duel->RivalClan();
    ShowSide(*signOwn, QV_SignedIn::Clan(), *labelScoreOwn, duel->Own());
    ShowSide(*signRival, _rival, *labelScoreRival, duel->Rival());
    labelName->SetText(duel->RivalName().empty() ? Localize("k_RIVAL_NONE")
                                                 : Localize("k_RIVAL_NAME", UILabel::Plain(duel->RivalName())));
    labelBonus->SetText(duel->FightBonus() > 1 ? Localize("k_RIVAL_BONUS", duel->FightBonus()) : "");
}

void PanelMenuAllianceRivalObject::OnButton_Rival() {
    if (_rival) PanelPopupAllianceClanInfo::Open(_rival, "");
}
