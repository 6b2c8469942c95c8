#include "fight/fighter/ModifierManager.h"

#include "fight/body/ModifierController.h"
#include "fight/body/PartTemplate.h"
#include "fight/fighter/Ending.h"

void ModifierManager::Created() {
    instance_ = this;
    Ending::OnLoserDown.Add(this, &ModifierManager::DisableAllModifiers);
}

SceneObject* ModifierManager::GetModifier(eModifierTypes type) const {
    for (auto& modifier : m_modifiers)
        if (modifier && modifier->name == NameOf(type)) return modifier.Get();
    return nullptr;
}

// Builds a prop or a torn part from its file. If there is none, tries a file for both the player's and the opponent's
// robot, and then one for all torn parts of the same kind.
static SceneObject* BuildTemplate(std::string name) {
    const std::string folder = "06_RobotAssets/Animations/Modifiers/";
    if (SceneObject* own = PartTemplate::Build(folder + name)) return own;
    if (name.ends_with("_player")) name.resize(name.size() - 7);
    if (SceneObject* shared = PartTemplate::Build(folder + name)) return shared;
    for (const char* part : {"Head", "LHand", "RHand"})
        if (name.ends_with(std::string("_") + part + "_mod")) return PartTemplate::Build(folder + "Torn_" + part);
    return nullptr;
}

SceneObject* ModifierManager::LoadModifier(eModifierTypes type, AnimationController* controller,
                                           bool _instantiatematerial) {
    std::string name(NameOf(type));
    SceneObject* object = name.empty() ? nullptr : BuildTemplate(name);
    if (!object) return nullptr;
    object->name = name;
    object->SetParent(&Object());
    auto* modifier = object->Add<ModifierController>();
    modifier->m_type = type;
    if (!_instantiatematerial) modifier->SetMesh(controller);
    object->SetActive(false);
    return object;
}

ModifierController* ModifierManager::Ready(eModifierTypes type, AnimationController* controller,
                                           bool _instantiatematerial) {
    SceneObject* object = GetModifier(type);
    if (!object) {
        object = LoadModifier(type, controller, _instantiatematerial);
        if (!object) return nullptr;
        m_modifiers.push_back(object);
    }
    return object->Get<ModifierController>();
}

void ModifierManager::SetModifier(const ModifierObject& object, const ModifierState& state,
                                  AnimationController* controller, bool _instantiatematerial) {
    bool isKnown = GetModifier(object.m_type);
    ModifierController* modifier = Ready(object.m_type, controller, _instantiatematerial);
    if (!modifier) return;
    if (isKnown && !_instantiatematerial) modifier->DisableMesh(controller);
    modifier->SetState(object, state, controller, _instantiatematerial);
}

void ModifierManager::SetModifier(eModifierTypes type, const ModifierState& state, AnimationController* controller,
                                  bool _instantiatematerial) {
    if (ModifierController* modifier = Ready(type, controller, _instantiatematerial))
        modifier->SetState(type, state, controller, _instantiatematerial);
}

void ModifierManager::DisableAllModifiers() {
    for (auto& modifier : m_modifiers)
        if (modifier) modifier->SetActive(false);
}
