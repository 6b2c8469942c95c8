#include "core/Utility.h"
#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"

SceneObject* Utility::FindTransform(SceneObject* parent, std::string_view name) {
    if (!parent || parent->name == name) return parent;
    for (SceneObject* child : parent->Children())
        if (SceneObject* found = FindTransform(child, name)) return found;
    return nullptr;
}

SceneObject* Utility::FindDeepChild(SceneObject* parent, std::string_view name) {
    if (!parent) return nullptr;
    for (SceneObject* child : parent->Children()) {
        if (engine::EqualsIgnoreCase(child->name, name)) return child;
        if (SceneObject* found = FindDeepChild(child, name)) return found;
    }
    return nullptr;
}

std::string Utility::GetCompleteBoneNameInHierarchy(const SceneObject& top, const SceneObject& bone) {
    std::string path = bone.name;
    for (const SceneObject* at = &bone; at != &top && at->Parent(); at = at->Parent())
        path = at->Parent()->name + "/" + path;
    return path;
}
