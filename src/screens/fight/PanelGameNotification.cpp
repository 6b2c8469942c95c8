#include "screens/fight/PanelGameNotification.h"

#include <algorithm>
#include <cctype>

#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/render/Camera.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIRoot.h"
#include "fight/body/RobotBody.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityKinds.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/view/FightEye.h"
#include "progression/FightBase.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/WordsOffBodies.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelGameNotification);

namespace {

constexpr float Rest = 700, Slide = 0.25f, SlideHeight = 50;
constexpr float ScaleAtFirst = 1.25f;
constexpr float RiseHeight = 80;       // how far a damage number rises, in units of the screen
constexpr float DangerSeconds = 1.4f;  // longest time for which a warning stays
constexpr float WordFades = 0.1f;

void SetDanger(UILabel& word) {
    word.SetColor(Color::White);
    word.SetEffect(true, {0.9f, 0, 0, 1});
}

void PlaceX(UIWidget& box, float x) { box.SetPlace({x, box.Place().y}); }
void SlideX(UIWidget& box, float x, float alpha) {
    TweenAlpha::Begin(&box.Object(), Slide, alpha);
    TweenPosition::Begin(&box.Object(), Slide, {x, box.Place().y, 0});
}

}  // namespace

void PanelGameNotification::InitializePanel() {
    PlaceSides();
    UIRoot::OnResize.Add(this, &PanelGameNotification::PlaceSides);
    player.number = 1, player.rest = -Rest, player.abilityLines = &labelAbilityPlayer;
    opponent.number = 2, opponent.rest = Rest, opponent.abilityLines = &labelAbilityOpponent;
    InitLabels(*objDamagePlayer, player.damage);
    InitLabels(*objDamageOpponent, opponent.damage);
    RefreshAbility(player), RefreshAbility(opponent);
    for (auto* label : {&labelComboPlayer, &labelComboOpponent, &labelMovePlayer, &labelMoveOpponent, &labelTickPlayer,
                        &labelTickOpponent})
        (*label)->SetText("");
    RestBoxes();
    eMatchType match = Fight::Current().setup.matchType;
    bool melee = match == eMatchType::MELEE || match == eMatchType::SPECIAL_8;
    for (auto* box : {&spriteMovePlayer, &spriteComboPlayer})
        (*box)->SetColor(melee ? colorNotifMelee : colorNotifDefault);

    OnUpdateAbilityEvent.Add(this, &PanelGameNotification::OnUpdateAbility);
    OnRemoveAbilityEvent.Add(this, &PanelGameNotification::OnRemoveAbility);
    PanelGamePlayerEvents::OnAbilityEndEvent.Add(this, &PanelGameNotification::OnAbilityEnd);
    OnUpdateComboEvent.Add(this, &PanelGameNotification::OnUpdateCombo);
    OnSceneBeginsEvent.Add(this, &PanelGameNotification::PutAwayBlows);
    OnUpdateDamageEvent.Add(this, &PanelGameNotification::OnUpdateDamage);
    OnHealthTickEvent.Add(this, &PanelGameNotification::OnHealthTick);
    FightEffectEvents::OnLastBlow.Add(this, [](AnimationController* beaten, float) {
        const bool isBySpecial = beaten->IsInSpecialMoveReaction() && beaten->IsDown();
        OnLastWordEvent(isBySpecial ? Localize("special_finish_text") : Fight::Current().rules.EndWord());
    });
    OnLastWordEvent.Add(this, &PanelGameNotification::OnLastWord);
    OnWordEvent.Add(this, &PanelGameNotification::OnWord);
    OnAlarmEvent.Add(this, &PanelGameNotification::OnAlarm);
    OnOpenEvent.Add(this, &PanelGameNotification::OnOpen);
    OnAdviceEvent.Add(this, &PanelGameNotification::OnAdvice);
    OnWordOverEvent.Add(this, &PanelGameNotification::OnWordOver);
    AnimationController::OnStateChangeEvent.Add(this, &PanelGameNotification::OnState);
    OnUpdateActionEvent.Add(this, &PanelGameNotification::OnUpdateAction);
    OnUpdateMoveEvent.Add(this, &PanelGameNotification::OnUpdateMove);
    OnSlideDownEvent.Add(this, &PanelGameNotification::OnSlideDown);
    OnUpdateResetEvent.Add(this, &PanelGameNotification::OnUpdateReset);
    OnToggleCinematicEvent.Add(this, &PanelGameNotification::OnToggleCinematic);
    OnSpecialPerform.Add(this, &PanelGameNotification::SpecialPerform);
    QTEventManager::OnInputOver.Add(this, [this] { ShowSpecial(false); });
    auto showAbilities = [this](bool isShown) {
        for (auto* lines : {&objAbilityPlayer, &objAbilityOpponent}) (*lines)->SetActive(isShown);
        for (auto* tick : {&labelTickPlayer, &labelTickOpponent}) SetActive(*tick, isShown);
    };
    PanelGameCinematicEvents::OnShowCinematicEvent.Add(this, [=](const std::string&, bool) { showAbilities(false); });
    PanelGameCinematicEvents::OnHideCinematicEvent.Add(this, [=](bool) { showAbilities(true); });
}

void PanelGameNotification::PlaceSides() {
    float half = UIRoot::Screen().x / 2;
    objLeft->transform.SetLocalPosition({-half, 0, 0});
    objRight->transform.SetLocalPosition({half, 0, 0});
}

void PanelGameNotification::InitLabels(SceneObject& obj, std::vector<Ref<UILabel>>& labels) {
    auto* first = obj.GetInChildren<UILabel>(true);
    if (!first) return;
    labels.push_back(first);
    while (labels.size() < std::size_t(INIT_LABELS)) {
        auto* label = SceneObject::New("damage", &obj)->Add<UILabel>();
        label->SetFont(first->Font());
        label->SetSize(first->Size());
        labels.push_back(label);
    }
    for (auto& label : labels) label->SetText(""), label->SetAlpha(0);
}

void PanelGameNotification::OnUpdateAbility(int number, eCharacterNames owner, AbilityBase* ability, float seconds) {
    Side& side = Of(number);
    eAbilityCategoryType category = ability->m_eAbilityType;
    auto known = std::find_if(side.queue.begin(), side.queue.end(),
                              [&](const AbilityNotification& n) { return n.Ability == ability->m_eAbility; });
    if (known != side.queue.end()) {
        known->Timer = seconds;
    } else {
        std::string name = ability->GetIsPowerAbility() ? AbilityTexts::GetPowerAbilityName(owner)
                                                        : AbilityTexts::GetGameplayAbilityName(ability->m_eAbility);
        int buff = AbilityBase::GetAbilityPlayer(category, 1) == 1 ? 1 : -1;
        // In ring fights, this ability is a rule that applies to both robots.
        bool isRule = ability->m_eAbility == eCharacterAbility::STUN_LOW_HEALTH;
        // Whether the other side has caused the ability. The text then names the robot that did.
        bool isOthers = ability->m_PlayerNum != number && ability->a_charRef && !isRule;
        std::string does = std::string("k_ABILITY_DOES_") + AbilityKind::Of(category).icon;
        if (isOthers) name = Localize("k_INGAME_GIVEN_BY", ability->a_charRef->GetNameDisplay(), name);
        if (Localization::Has(does)) name += ": " + Localize(does);
        std::string text = fmt::format("[{}]{}[-]", AbilityKind::Of(category).look.fill.Hex(), name);
        side.queue.push_back({ability->m_eAbility, category, text, seconds, buff});
        RefreshAbility(side);
    }
    if (!IsRoutineRunning("DelayedUpdateAbility")) StartRoutine("DelayedUpdateAbility", DelayedUpdateAbility());
}

void PanelGameNotification::RefreshAbility(Side& side) {
    for (std::size_t i = 0; i < side.abilityLines->size(); ++i) {
        UILabel& line = *(*side.abilityLines)[i];
        line.SetText(i < side.queue.size() ? side.queue[i].Text : "");
        line.Object().Parent()->SetActive(!line.Text().empty());
    }
    FitGrounds(side);
}

// Fits the dark ground behind each line to its text, which makes it readable in any arena.
void PanelGameNotification::FitGrounds(const Side& side) {
    constexpr float Margin = 12;
    for (auto& line : *side.abilityLines) {
        auto* ground = line->Object().Parent()->Get<UIWidget>();
        ground->SetSize({line->PrintedSize().x + 2 * Margin, ground->Size().y});
    }
}

// Counts down the seconds for which the lines about abilities are shown. Lines that wait for a free place don't count
// down.
Routine PanelGameNotification::DelayedUpdateAbility() {
    while (!player.queue.empty() || !opponent.queue.empty()) {
        for (Side* side : {&player, &opponent}) {
            std::size_t before = side->queue.size();
            for (std::size_t i = std::min(before, side->abilityLines->size()); i-- > 0;)
                if (side->queue[i].Shown += Time::Delta(); (side->queue[i].Timer -= Time::Delta()) <= 0)
                    side->queue.erase(side->queue.begin() + std::ptrdiff_t(i));
            side->queue.size() != before ? RefreshAbility(*side) : FitGrounds(*side);
        }
        co_await NextFrame();
    }
}

// Removes the line of an ability that is used up, but leaves time to read it.
void PanelGameNotification::OnAbilityEnd(int owner, eCharacterAbility ability, eAbilityCategoryType category) {
    constexpr float Read = 1.2f;
    for (AbilityNotification& n : Of(AbilityBase::GetAbilityPlayer(category, owner)).queue)
        if (n.Ability == ability) n.Timer = std::min(n.Timer, std::max(Read - n.Shown, 0.0f));
}

void PanelGameNotification::OnRemoveAbility(int number, eAbilityCategoryType category) {
    Side& side = Of(number);
    bool debuffs = category == eAbilityCategoryType::NONE, buffs = category == eAbilityCategoryType::MAX;
    std::size_t removed = std::erase_if(side.queue, [&](const AbilityNotification& n) {
        return debuffs ? n.Buff < 0 : buffs ? n.Buff > 0 : n.Category == category;
    });
    if (!removed) return;
    std::string text = Localize(debuffs ? "k_INGAME_DEBUFFS_REMOVED"
                                : buffs ? "k_INGAME_BUFFS_REMOVED"
                                        : "k_INGAME_ABILITY_REMOVED");
    // The text stays plain if the opponent loses a single ability, because that is no warning for the player.
    const bool isPlain = number != 1 && !debuffs && !buffs;
    auto color = debuffs && number == 1 ? eAbilityCategoryType::NO_DEBUFFS : eAbilityCategoryType::MAX;
    if (!isPlain) text = AbilityTexts::GetGameplayAbilityColor(color, text);
    side.queue.push_back({eCharacterAbility::NONE, category, text, 4, 0});
    RefreshAbility(side);
}

// The number of hits to show as a combo. The robots count all hits that follow each other, but it is only a combo if
// the opponent couldn't act in between.
static int Joined(int count, const AnimationController* victim) {
    return victim && victim->IsEnabled() ? std::min(count, victim->blows.hitsInARow) : count;
}

void PanelGameNotification::OnUpdateCombo(int playerCount, int opponentCount) {
    const ZELTTagManager& teams = Fight::Current().teams;
    playerCount = Joined(playerCount, teams.GetCurrentOpponent());
    opponentCount = Joined(opponentCount, teams.GetCurrentPlayer());
    ShowCombo(player, *objComboPlayer, *objComboPlayerScale, *labelComboPlayer, playerCount);
    ShowCombo(opponent, *objComboOpponent, *objComboOpponentScale, *labelComboOpponent, opponentCount);
}

void PanelGameNotification::ShowCombo(Side& side, UIWidget& box, SceneObject& scaled, UILabel& label, int count) {
    std::string routine = "Combo" + std::to_string(side.number);
    if (count < 2) {
        StopRoutine(routine);
        TweenAlpha::Begin(&box.Object(), 0, 0);
        TweenPosition::Begin(&box.Object(), 0, {side.rest, box.Place().y, 0});
        return;
    }
    label.SetText(std::to_string(count) + "x");
    scaled.transform.SetLocalScale({1.25f, 1.25f, 1});
    TweenScale::Begin(&scaled, 0.125f, 1);
    ShowBox(routine, box, side.rest, 2);
}

void PanelGameNotification::ShowBox(const std::string& name, UIWidget& box, float rest, float seconds) {
    RestartRoutine(name, DelayedBox(&box, rest, seconds));
}

Routine PanelGameNotification::DelayedBox(Ref<UIWidget> box, float rest, float seconds) {
    SlideX(*box, 0, 1);
    co_await Seconds(Slide + seconds);
    SlideX(*box, rest, 0);
    co_await Seconds(Slide);
}

void PanelGameNotification::OnUpdateAction(int number, const std::string& text, float seconds) {
    (number == 1 ? labelActionPlayer : labelActionOpponent)->SetText(text);
    UIWidget& box = number == 1 ? *objActionPlayer : *objActionOpponent;
    ShowBox("Action" + std::to_string(Of(number).number), box, Of(number).rest, seconds);
}

// Shows the name of a move. The same name isn't shown again for some seconds.
void PanelGameNotification::OnUpdateMove(int number, const std::string& text, float seconds) {
    constexpr double pause = 8;  // seconds
    Side& side = Of(number);
    if (text == side.toldMove && Time::Now() < side.toldMoveUntil) return;
    side.toldMove = text, side.toldMoveUntil = Time::Now() + pause;
    (number == 1 ? labelMovePlayer : labelMoveOpponent)->SetText(text);
    UIWidget& box = number == 1 ? *objMovePlayer : *objMoveOpponent;
    ShowBox("Move" + std::to_string(side.number), box, side.rest, seconds);
}

void PanelGameNotification::OnUpdateDamage(int number, int amount, bool critical, bool tally) {
    Side& side = Of(number);
    if (side.damage.empty()) return;
    UILabel& label = *side.damage[side.nextDamage];
    SetUpdateDamage(label, amount, critical, tally);
    if (!tally) RiseNext(side);
}

void PanelGameNotification::OnWord(int number, const std::string& word, bool isDanger) {
    Side& side = Of(number);
    if (side.damage.empty()) return;
    for (UILabel* before : StillRead(side, true)) TweenAlpha::Begin(&before->Object(), 0, 0);
    UILabel& label = *side.damage[side.nextDamage];
    SetUpdateDamage(label, 0, false, false);
    side.isWarned = isDanger;
    label.SetText(word);
    label.SetColor(colorDamageCritical);
    if (isDanger) SetDanger(label);
    RiseNext(side, isDanger ? 1.5f : 1);
    if (isDanger) TweenAlpha::Begin(&label.Object(), Slide, 0)->With(Ease::InOut, DangerSeconds - Slide);
}

void PanelGameNotification::OnAlarm(int number, const std::string& word) {
    constexpr float Begins = 1.7f, Rests = 1.5f, Shrinks = 0.2f;
    OnWord(number, word, true);
    for (UILabel* label : StillRead(Of(number), true)) {
        label->SetColor({1, 0.92f, 0.1f, 1});
        label->SetEffect(true, Color::Black);
        TweenScale::Begin(&label->Object(), 0, Begins);
        TweenScale::Begin(&label->Object(), Shrinks, Rests);
    }
    FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Button_QTE", false, 0);
}

// Shows advice for about as long as it applies.
void PanelGameNotification::OnAdvice(int number, const std::string& advice, float seconds) {
    bool isThere = std::ranges::any_of(StillRead(Of(number), true), [&](UILabel* word) {
        if (word->Text() == advice) word->SetAlpha(1);
        return word->Text() == advice;
    });
    if (!isThere) OnWord(number, advice, false);
    for (UILabel* word : StillRead(Of(number), true))
        TweenAlpha::Begin(&word->Object(), WordFades, 0)->With(Ease::InOut, std::max(seconds - WordFades, 0.0f));
}
// The word above a robot that can't guard now.
static std::string OpeningOf(int number) {
    if (number == 1) return Localize("k_INGAME_NO_GUARD");
    const AnimationController* player = Fight::Current().teams.GetCurrentPlayer();
    bool hasSpecial = player && player->IsEnabled() && player->battleGauge->IsInSpecial();
    return Localize("k_INGAME_OPEN") + (hasSpecial ? "\n" + ControlText("k_INGAME_OPEN_SPECIAL") : "");
}

void PanelGameNotification::OnOpen(int number, float seconds) {
    const int other = 3 - number;  // number of the other robot; it can act, so an older word above it is out of date
    if (!Of(other).isWarned) OnWordOver(other);
    OnAdvice(number, OpeningOf(number), number == 1 ? seconds + WordFades : seconds);
    if (number == 1)
        for (UILabel* word : StillRead(player, true)) SetDanger(*word);
}
void PanelGameNotification::OnWordOver(int number) {
    for (UILabel* word : StillRead(Of(number), true)) TweenAlpha::Begin(&word->Object(), WordFades, 0);
}

// A warning disappears when its attack is over, whether that has hit or not.
void PanelGameNotification::OnState(AnimationController* fighter, CharacterState before, CharacterState now) {
    int number = fighter->IsUserRobot() ? 1 : 2;
    bool isOver = !CollisionController::CanGuardStop(before) || States::IsSpecialFail(now);
    if (isOver && Of(number).isWarned) OnWordOver(number);
}

static bool IsWord(const UILabel& label) {
    return !label.Text().empty() && !std::isdigit(static_cast<unsigned char>(label.Text().back()));
}

// The visible words or, if `areWords` is false, the visible numbers. The latest comes first.
std::vector<UILabel*> PanelGameNotification::StillRead(const Side& side, bool areWords) {
    std::vector<UILabel*> labels;
    for (std::size_t i = 1, count = side.damage.size(); i < count; ++i) {
        UILabel* label = side.damage[(side.nextDamage + count - i) % count].Get();
        if (label->Alpha() > 0 && IsWord(*label) == areWords) labels.push_back(label);
    }
    return labels;
}

void PanelGameNotification::RiseNext(Side& side, float scale) {
    UILabel& label = *side.damage[side.nextDamage];
    glm::vec2 beside = BesideStruck(side);
    if (IsWord(label)) {
        constexpr float Line = 80;
        const bool isHigh = scale > 1 || label.PrintedSize().y > Line;
        Rise(label, beside.x, isHigh ? 20 : -60, isHigh ? 0 : -70, scale);
    } else {
        float from = MakeRoom(side, beside.y);
        Rise(label, beside.x + (side.nextDamage % 2 ? 20 : -20), from + RiseHeight, from, scale);
    }
    side.nextDamage = (side.nextDamage + 1) % side.damage.size();
    KeepOffBodies(side, 1e6f);
}

// Limits how far a label is moved to the side, so that it stays on the screen.
static float InPicture(const UILabel& label, float aside, float scale) {
    constexpr float Margin = 32;
    float fromEdge = label.Object().Parent()->transform.LocalPosition().x;
    float free = std::abs(fromEdge) - label.PrintedSize().x * scale / 2 - Margin;
    return fromEdge > 0 ? std::max(aside, -free) : std::min(aside, free);
}

// Where the next damage number appears: behind the struck robot's head, far enough to stay visible when the robot is
// thrown back. If there is no room, the number appears below the head.
glm::vec2 PanelGameNotification::BesideStruck(const Side& side) {
    constexpr float Guarded = 350, Thrown = 640, Above = 70, Lowest = -60, Highest = 60, Face = 130, Below = 280;
    const ZELTTagManager& teams = Fight::Current().teams;
    const AnimationController* robot = side.number == 1 ? teams.GetCurrentPlayer() : teams.GetCurrentOpponent();
    const auto* body = robot ? robot->Get<RobotBody>() : nullptr;
    const engine::Camera* camera = engine::Camera::Main();
    if (!body || !camera) return {0, 0};
    glm::vec3 head = camera->ToScreen(body->Joint(RobotSkeleton::Head)->transform.Position());
    glm::vec3 off = side.damage[0]->Object().Parent()->transform.ToLocal({head.x, head.y, 0});
    const UILabel& label = *side.damage[side.nextDamage];
    const float half = label.PrintedSize().x / 2, aside = half + (robot->IsInBlockReaction() ? Guarded : Thrown);
    const float x = InPicture(label, off.x + (side.number == 1 ? -aside : aside), ScaleAtFirst);
    const bool isBeside = std::abs(x - off.x) > Face + half;
    return {x, isBeside ? std::clamp(off.y + Above, Lowest, Highest) : off.y - Below};
}

// Moves the older numbers up to make room for the next one. Returns the height for the next one, above any visible
// word.
float PanelGameNotification::MakeRoom(const Side& side, float from) {
    auto half = [](const UILabel& number) { return std::max(number.PrintedSize().y, 62.0f) / 2; };
    const float own = half(*side.damage[side.nextDamage]);
    float free = from;
    for (UILabel* word : StillRead(side, true)) {
        float above = word->PrintedSize().y * word->transform().LocalScale().y / 2;
        free = std::max(free, word->Place().y + above + own);
    }
    float top = free + own;
    for (UILabel* number : StillRead(side, false)) {
        const float y = std::max(top + half(*number), number->Place().y);
        top = y + half(*number);
        number->SetPlace({number->Place().x, y});
        TweenPosition::Begin(&number->Object(), TIME_DAMAGE_MOVE, {number->Place().x, y + RiseHeight, 0});
    }
    return free;
}

void PanelGameNotification::KeepOffBodies(const Side& side, float farthest) {
    std::vector<UILabel*> labels;
    for (auto& label : side.damage)
        if (label->Alpha() > 0 && !label->Text().empty()) labels.push_back(label.Get());
    if (labels.empty()) return;
    // The robot's half of the screen, between the keys, and the health bars with the pictures of the team.
    constexpr float Margin = 32, Highest = 260, Lowest = -215;
    const bool isPlayers = side.number == 1;
    const float wide = UIRoot::Screen().x / 2 - Margin;
    FightEye* eye = FightEye::Current();
    WordsOffBodies room({{(isPlayers ? -wide : wide) / 2, (Lowest + Highest) / 2}, {wide / 2, (Highest - Lowest) / 2}},
                        eye ? eye->RobotsInPicture() : nullptr);
    for (const Ref<UIWidget>* ribbon :
         {isPlayers ? &objComboPlayer : &objComboOpponent, isPlayers ? &objMovePlayer : &objMoveOpponent,
          isPlayers ? &objActionPlayer : &objActionOpponent})
        if ((*ribbon)->Alpha() > 0) room.Take({glm::vec2((*ribbon)->transform().Position()), (*ribbon)->Size() / 2.0f});
    room.GiveWay(labels, farthest);
}

void PanelGameNotification::LateUpdate() {
    constexpr float Speed = 5000;  // units of the screen in a second
    for (const Side* side : {&player, &opponent}) KeepOffBodies(*side, Speed * Time::UnscaledDelta());
}

void PanelGameNotification::OnHealthTick(int number, int amount) {
    UILabel& label = number == 1 ? *labelTickPlayer : *labelTickOpponent;
    SetUpdateDamage(label, amount, false, false);
    Rise(label, 0, 4, -16);
}

void PanelGameNotification::Rise(UILabel& label, float aside, float height, float from, float scale) {
    SceneObject* object = &label.Object();
    aside = InPicture(label, aside, std::max(scale, ScaleAtFirst));
    TweenPosition::Begin(object, 0, {aside, from, 0});
    TweenPosition::Begin(object, TIME_DAMAGE_MOVE, {aside, height, 0});
    TweenScale::Begin(object, 0.125f, scale);
    constexpr float Read = TIME_DAMAGE_ALPHA / 2;
    TweenAlpha::Begin(object, TIME_DAMAGE_ALPHA - Read, 0)->With(Ease::InOut, Read);
}

void PanelGameNotification::SetUpdateDamage(UILabel& label, int amount, bool critical, bool tally) {
    bool strong = critical && amount < 0;
    // A critical hit is named on a line of its own. On one line, the text would cover the robot's head.
    label.SetText((critical      ? Localize("k_INGAME_NOTIF_CRITICAL") + "\n"
                   : amount >= 1 ? "+"
                                 : "") +
                  FormatText("{0}", amount));
    label.SetColor(strong ? colorDamageCritical : amount < 0 ? colorDamageNegative : colorDamagePositive);
    label.SetGradient(strong, Color::White, {1, 0.75f, 0.6f, 1});
    label.SetEffect(true, strong ? Color{1, 0, 0, 1} : Color::Black);
    SceneObject* object = &label.Object();
    TweenPosition::Begin(object, 0, {0, 0, 0});
    TweenScale::Begin(object, 0, tally ? 1 : ScaleAtFirst);
    TweenAlpha::Begin(object, 0, 1);
}

void PanelGameNotification::OnSlideDown(const std::string& text, float seconds) {
    slidesDown.emplace_back(text, seconds);
    if (!IsRoutineRunning("SlideDown")) StartRoutine("SlideDown", PlaySlideDown());
}

Routine PanelGameNotification::PlaySlideDown() {
    while (!slidesDown.empty()) {
        auto [text, seconds] = slidesDown.front();
        slidesDown.erase(slidesDown.begin());
        labelSlideDown->SetText(text);
        for (bool shows : {true, false}) {
            TweenAlpha::Begin(&objSlideDown->Object(), Slide, shows ? 1 : 0);
            TweenPosition::Begin(&objSlideDown->Object(), Slide, {0, shows ? 0 : SlideHeight, 0});
            co_await Seconds(shows ? seconds : Slide);
        }
    }
}

void PanelGameNotification::SpecialPerform(CharacterState state, eRobotType robot, bool perform) {
    if (perform) PutAwayBlows();
    const bool attacked = robot != eRobotType::USER_ROBOT;
    spriteSpecilaBg->SetColor(attacked ? colorNotifAttacked : colorNotifDefault);
    if (state == CharacterState::SpecialMove1)
        labelSpecial->SetText(ControlText(attacked ? "K_TAP_QTE_DEFENCE_TEXT" : "K_TutorialControlState_PERFORMSP1"));
    else if (state == CharacterState::SpecialMove2)
        labelSpecial->SetText(ControlText(attacked ? "K_SWIPE_QTE_DEFENCE_TEXT" : "K_TutorialControlState_PERFORMSP2"));
    else if (state == CharacterState::SpecialMove3)
        labelSpecial->SetText(ControlText(attacked ? "K_SWIPE_UP_DEFENCE_TEXT" : "K_TutorialControlState_PERFORMSP3"));
    ShowSpecial(perform);
}
void PanelGameNotification::ShowSpecial(bool isShown) {
    SceneObject* box = &objSpeciaAction->Object();
    TweenAlpha::Begin(box, Slide, isShown ? 1 : 0);
    TweenPosition::Begin(box, Slide, {0, isShown ? 0 : SlideHeight, 0});
}

void PanelGameNotification::PutAwayBlows() {
    OnUpdateCombo(0, 0);
    for (const char* routine : {"Action1", "Action2", "Move1", "Move2"}) StopRoutine(routine);
    for (auto* box : {&objActionPlayer, &objMovePlayer}) SlideX(**box, -Rest, 0);
    for (auto* box : {&objActionOpponent, &objMoveOpponent}) SlideX(**box, Rest, 0);
    for (Side* side : {&player, &opponent}) {
        side->toldMove.clear();
        for (auto& label : side->damage) TweenAlpha::Begin(&label->Object(), 0, 0);
    }
}

void PanelGameNotification::RestBoxes() {
    for (auto* box : {&objComboPlayer, &objActionPlayer, &objMovePlayer}) PlaceX(**box, -Rest), (*box)->SetAlpha(0);
    for (auto* box : {&objComboOpponent, &objActionOpponent, &objMoveOpponent})
        PlaceX(**box, Rest), (*box)->SetAlpha(0);
    objSpeciaAction->SetPlace({0, SlideHeight});
    objSpeciaAction->SetAlpha(0);
    objSlideDown->SetPlace({0, SlideHeight});
    objSlideDown->SetAlpha(0);
}

void PanelGameNotification::StandAlone(bool isAlone) {
    for (SceneObject* part : Object().Children()) part->SetActive((part == &labelKnockOut->Object()) == isAlone);
}

void PanelGameNotification::OnLastWord(const std::string& word) {
    StandAlone(true);
    labelKnockOut->SetText(word);
    labelKnockOut->SetAlpha(0);
    StartRoutine("LastWord", ShowLastWord());
}

// Shows the word that ends the round, such as "K.O.", where it covers neither robot.
Routine PanelGameNotification::ShowLastWord() {
    co_await RealSeconds(0.1f);
    auto* eye = FightEye::Current();
    if (eye && !eye->ShowsLastBlow()) co_await RealSeconds(0.5f);
    constexpr float Widest = 600;  // in units of the screen; a wider word gets smaller letters
    const glm::vec2 size = labelKnockOut->PrintedSize();
    const float fits = std::min(1.0f, Widest / std::max(size.x, 1.0f));
    glm::vec3 room = eye ? eye->RoomFor(size * fits) : glm::vec3(labelKnockOut->Place(), 1);
    room.z *= fits;
    labelKnockOut->SetPlace(glm::vec2(room));
    labelKnockOut->SetAlpha(1);
    labelKnockOut->transform().SetLocalScale(glm::vec3(1.25f * room.z));
    TweenScale::Begin(&labelKnockOut->Object(), 0.16f, room.z);
    co_await RealSeconds(1.4f);
    TweenAlpha::Begin(&labelKnockOut->Object(), Slide, 0);
}

void PanelGameNotification::OnUpdateReset() {
    StandAlone(false);
    for (auto* label : {&labelComboPlayer, &labelComboOpponent, &labelMovePlayer, &labelMoveOpponent,
                        &labelActionPlayer, &labelActionOpponent, &labelTickPlayer, &labelTickOpponent})
        (*label)->SetText("");
    for (Side* side : {&player, &opponent}) {
        for (auto& label : side->damage) label->SetText(""), TweenAlpha::Begin(&label->Object(), 0, 0);
        side->queue.clear();
        RefreshAbility(*side);
    }
    for (UITween* tween : Object().GetAllInChildren<UITween>(true)) tween->Stop();
    StopAllRoutines();
    slidesDown.clear();
    RestBoxes();
}

void PanelGameNotification::OnToggleCinematic(bool on, float time) { TweenAlpha::Begin(&Object(), time, on ? 0 : 1); }
