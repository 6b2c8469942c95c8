#include "screens/story/PanelMenuNarration.h"

#include <algorithm>

#include "config/Localization.h"
#include "fight/menu/MenuManager.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/SquadLook.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuNarration);

Event<bool> PanelMenuNarration::OnTalkEvent;

// The name that replaces "{0}" in the lines: the season's rival at the beginning of an episode, otherwise the opponent.
static std::string Subject() {
    StoryModeProgressionData* story = StoryModeProgressionData::Current();
    Ptr<CharacterDetails> robot;
    if (MapPosition::Mode() == eGameMode::STORY_MODE && story && story->m_currentNodeIndex == 0)
        robot = CharMasterCollection::Instance().GetCharacterByCharacterName(story->m_currentRivalCharacter);
    const Ptr<FightBase>& fight = MapPosition::Current().m_currentFight;
    if (!robot && fight && !fight->GetAllOpponents().empty()) robot = fight->GetAllOpponents().front();
    return robot ? robot->GetNameDisplay() : "";
}

void PanelMenuNarration::ShowNarration(const std::vector<NarrationDataDisplay>& lines, NarrationCallback callback) {
    auto* panel =
        UIManager::Instance ? dynamic_cast<PanelMenuNarration*>(UIManager::Instance->_pnlMenuNarration.Get()) : nullptr;
    if (panel && !lines.empty()) panel->EnableNarration(lines, std::move(callback));
    else callback();
}

void PanelMenuNarration::EnableNarration(const std::vector<NarrationDataDisplay>& lines, NarrationCallback callback) {
    _data = lines;
    _callback = std::move(callback);
    PanelTooltipEvents::Leave();
    OnTalkEvent(true);
    Enable(false);
}

void PanelMenuNarration::InitializePanel() {
    posTextOn = objText->transform().LocalPosition();
    posTextOff = posTextOn - glm::vec3(0, 600, 0);
    objText->transform().SetLocalPosition(posTextOff);
    ResetText("");
}

void PanelMenuNarration::PrepareEnablePanel(bool instant) {
    ResetText("");
    if (!_data.empty()) ShowSpeaker(_data.front());
    TweenAlpha::Begin(&spriteBackground->Object(), instant ? 0 : delayOn, ALPHA_DARKEN);
    TweenPosition::Begin(&objText->Object(), instant ? 0 : delayOn, posTextOn);
}

void PanelMenuNarration::PrepareDisablePanel(bool instant) {
    StopAllRoutines();
    TweenAlpha::Begin(&spriteBackground->Object(), instant ? 0 : delayOff, 0);
    TweenAlpha::Begin(&spriteListener->Object(), instant ? 0 : delayOff, 0);
    TweenPosition::Begin(&objText->Object(), instant ? 0 : delayOff, posTextOff);
}

void PanelMenuNarration::CompleteDisablePanel() {
    OnTalkEvent(false);
    std::exchange(_callback, nullptr)();
}

Routine PanelMenuNarration::DelayedUpdateNarration() {
    std::string subject = Subject();
    co_await RealSeconds(delayOn);
    for (const NarrationDataDisplay& line : _data) {
        ShowSpeaker(line);
        std::string said = Localize(line.Text, subject);
        co_await DelayedUpdateText(said);
        co_await DelayedTextDelay();
    }
    Disable(false);
}

static bool StandsOnStage(const NarrationDataDisplay& line) {
    const MenuManager* stage = MenuManager::Instance();
    const Ptr<FightBase>& fight = MapPosition::Current().m_currentFight;
    return stage && stage->View() == eMenuView::FIGHT && fight &&
           std::ranges::any_of(fight->GetAllOpponents(),
                               [&](auto& robot) { return robot->GetCharacterIcon() == line.Icon; });
}

void PanelMenuNarration::ShowSpeaker(const NarrationDataDisplay& line) {
    const bool isOnStage = StandsOnStage(line);
    TweenAlpha::Begin(&widgetDark->Object(), delayOn, isOnStage ? 0 : 1);
    TweenAlpha::Begin(&spriteListener->Object(), delayOn, isOnStage ? ALPHA_DARKEN : 0);
    SetActive(spriteHost, line.IsHost());
    SetActive(textureCharacter, !line.IsHost() && !isOnStage);
    if (line.IsHost()) spriteHost->SetSprite(line.Icon);
    else textureCharacter->SetPicture(SquadLook::Portrait(line.Icon));
    labelSpeaker->SetText(ToUpper(line.Speaker));
}
