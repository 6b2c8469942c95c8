#include "screens/story/PanelPopupRivalChoice.h"

#include "characters/CharMasterCollection.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerSaveData.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/PanelPopupRivalInfo.h"

LAYOUT_CLASS(PanelPopupRivalChoiceObject);
LAYOUT_CLASS(PanelPopupRivalChoice);

void PanelPopupRivalChoiceObject::Init(int i, const SquadInfo& rival, Callback<int> select, bool max) {
    _index = i;
    _callbackSelect = std::move(select);
    PanelPopupRivalInfo::LoadCharacter(rival, *buttonRival, *labelNick, *gridRewards);
    SetActive(labelOr, !max);
}

void PanelPopupRivalChoiceObject::MakeMain() {
    buttonSelect->SetSprite("ButtonGold");
    labelSelect->SetFont("buttonDark");
}

void PanelPopupRivalChoiceObject::OnButton_Select() { _callbackSelect(_index); }

bool PanelPopupRivalChoice::Offer(Callback<> chosen) {
    StoryModeProgressionData* story = StoryModeProgressionData::Current();
    if (!story || story->CurrentRivalCharacterValid() || !story->CurrentRivalChoiceValid()) return false;
    auto onChoice = [chosen](const std::string& tag, PopupButtonClick, PopUpBase* shown) {
        StoryModeProgressionData::Current()->AssignRivalForNewSeason(ParseInt(tag));
        PlayerSaveData::Changed(PlayerSaveData::PROGRESSION);
        shown->ClosePopup(true);
        PanelPopupRivalInfo::Show(true);
        chosen();
    };
    PopupManager::Open<PanelPopupRivalChoice>(onChoice).ShowPopup(story->m_currentRivalData.Choices);
    return true;
}

void PanelPopupRivalChoice::ShowPopup(const std::vector<SquadInfo>& info) {
    labelSeason->SetText(NextStoryFight().Season());
    int shown = 0, first = 0;
    for (int k = 0; k < int(info.size()); ++k) {
        const SquadInfo& rival = info[std::size_t(k)];
        if (!CharMasterCollection::Instance().GetCharacterValid(rival.ID, rival.Rarity)) continue;
        auto& object = Layout::Make<PanelPopupRivalChoiceObject>(*gridRivals);
        object.Init(k, rival, Callback<int>(this, &PanelPopupRivalChoice::OnSelectRival), k + 1 == int(info.size()));
        if (shown++ == 0) object.MakeMain(), first = k;
    }
    gridRivals->Reposition();
    if (shown <= 1) OnSelectRival(first);
}

void PanelPopupRivalChoice::OnSelectRival(int index) {
    callbackTag = std::to_string(index);
    OnButton_Center();
}
