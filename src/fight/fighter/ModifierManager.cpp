#include "fight/fighter/ModifierManager.h"

#include "fight/body/ModifierController.h"
#include "fight/body/PartTemplate.h"

SceneObject* ModifierManager::GetModifier(eModifierTypes type) const {
    for (auto& modifier : m_modifiers)
        if (modifier && modifier->name == NameOf(type)) return modifier.Get();
    return nullptr;
}

SceneObject* ModifierManager::LoadModifier(eModifierTypes type, AnimationController* controller,
                                           bool _instantiatematerial) {
    std::string name(NameOf(type));
    SceneObject* object = name.empty() ? nullptr : PartTemplate::Build("06_RobotAssets/Animations/Modifiers/" + name);
    if (!object) return nullptr;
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
