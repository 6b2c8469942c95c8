#include "screens/alliance/events/PanelMenuAllianceRivalObject.h"

#include "alliance/AsyncAlliance.h"
#include "alliance/rival/AllianceRivalData.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/records/QV_GameScore.h"
#include "progression/events/EventData.h"

LAYOUT_CLASS(PanelMenuAllianceRivalObject);

static void ShowSide(AllianceSign& sign, UILabel& score, const Ptr<QV_GameScore>& row) {
    sign.Object().SetActive(bool(row));
    if (row) sign.Show(ParseInt(AsyncAlliance::ClanIcon(row->customData), 1));
    score.SetText(row ? FormatText("{0:n0}", row->score) : "");
}

void PanelMenuAllianceRivalObject::ShowDuel(const EventData& event) {
    const AllianceRivalData* duel = event.allianceRivalData.Get();
    Object().SetActive(duel != nullptr);
    if (!duel) return;
    ShowSide(*signOwn, *labelScoreOwn, duel->Own());
    ShowSide(*signRival, *labelScoreRival, duel->Rival());
    labelName->SetText(duel->RivalName().empty() ? Localize("k_RIVAL_NONE")
                                                 : Localize("k_RIVAL_NAME", UILabel::Plain(duel->RivalName())));
    labelBonus->SetText(duel->FightBonus() > 1 ? Localize("k_RIVAL_BONUS", duel->FightBonus()) : "");
}
