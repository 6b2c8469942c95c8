#include "screens/squad/PanelMenuSquadObject.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "robots/CharMasterCollection.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(PanelMenuSquadObject);

namespace {

bool ShowsInfo(eSquadState state) { return state >= eSquadState::ALL && state <= eSquadState::DEFENSE; }

void Tint(UIWidget& widget, const Color& color, float seconds = 0) {
    TweenColor::Begin(&widget.Object(), seconds, color);
}

}  // namespace

void PanelMenuSquadObject::InitSquad(eCharacterNames id, eRarity rarity, bool owned) {
    _id = id, _rarity = rarity, _owned = owned;
    _stats.reset();
}

void PanelMenuSquadObject::InitSquad(const Ptr<CharacterDetails>& details, bool owned) {
    if (details) InitSquad(details->m_eNames, details->m_characterRarity, owned);
    RefreshSquad(details);
}

void PanelMenuSquadObject::ChangeState(eSquadState newState) {
    _state = newState;
    Object().SetActive(newState != eSquadState::NONE);
    if (newState == eSquadState::NONE || newState == eSquadState::PROGRESS) return;
    SetActive(widgetInfo, ShowsInfo(newState));
    SetActive(widgetHidden, newState == eSquadState::HIDDEN);
}

void PanelMenuSquadObject::Show(eSquadState state, const Ptr<CharacterDetails>& details) {
    _stats.reset();
    ChangeState(state);
    RefreshSquad(details);
}

void PanelMenuSquadObject::Show(eSquadState state, const Ptr<CharacterDetails>& details, const RobotStats& stats) {
    _stats = stats;
    ChangeState(state);
    RefreshSquad(details);
}

void PanelMenuSquadObject::EnableSquadAll() {
    _stats.reset();
    ChangeState(eSquadState::ALL);
    if (_owned) RefreshSquad(PlayerData::Instance->GetOwnedCharacter(_id, _rarity));
    else RefreshSquad(CharMasterCollection::Instance().GetCharacter(_id, _rarity, false));
}

void PanelMenuSquadObject::RefreshSquad(const Ptr<COwnedCharacter>& owned) {
    RefreshSquad(owned ? owned->m_character : Ptr<CharacterDetails>());
}

void PanelMenuSquadObject::RefreshSquad(const Ptr<CharacterDetails>& details) {
    if (!details) {
        engine::Log::Error("PanelMenuSquadObject", "No CharacterDetails!");
        return ChangeState(eSquadState::NONE);
    }
    eRarity rarity = details->m_characterRarity;
    bool hidden = _state == eSquadState::HIDDEN;
    textureCharacter->SetPicture(SquadLook::Portrait(details->GetCharacterTexture()));
    if (labelName) labelName->SetText(ToUpper(details->GetNameDisplay()));
    spriteType->SetSprite(GetTypeSprite(details->m_characterColors));
    ShowClassAdvantageOnPreFight(_stats && _state == eSquadState::SELECT ? _stats->classBonus : 0);
    spriteFrame->SetSprite(hidden ? "SquadFrameBase" : GetCharacterFrame(rarity, SquadLarge()));
    if (SquadLarge()) spriteFrame->SetSheen(_state != eSquadState::INACTIVE && HasFrameSheen(rarity));
    RobotHead::ShowStars(*details, *gridStars, spriteStars, *spriteHero);
    ColourByState(rarity);

    ShowRating(GetRating(*details, _stats ? _stats->rating : details->m_CharRating));
}

void PanelMenuSquadObject::ColourByState(eRarity rarity) {
    bool defeated = _state == eSquadState::INACTIVE;
    float seconds = defeated ? 0.5f : 0;
    Color dark{0.75f, 0.75f, 0.75f, 1};
    textureCharacter->SetGray(defeated);
    Tint(*textureCharacter, defeated ? dark : _state == eSquadState::HIDDEN ? Color::Black : Color::White, seconds);
    if (spriteFrameOverlay) Tint(*spriteFrameOverlay, defeated ? dark : Color::White, seconds);
    Tint(*spriteFrame, GetCharacterFrameColor(rarity, defeated), seconds);
}

void PanelMenuSquadObject::EnableSquadInactive(bool inactive) {
    Color tint = inactive ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White;
    for (UIWidget* widget : std::initializer_list<UIWidget*>{spriteFrameOverlay.Get(), spriteHero.Get(),
                                                             spriteType.Get(), labelRating.Get(), labelName.Get(),
                                                             textureCharacter.Get(), spriteInfoBkg.Get()})
        if (widget) Tint(*widget, tint);
    for (auto& star : spriteStars) Tint(*star, tint);
    Tint(*spriteFrame, GetCharacterFrameColor(_rarity, inactive));
    spriteFrame->SetSheen(!inactive && HasFrameSheen(_rarity));
}
