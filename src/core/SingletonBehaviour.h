#pragma once
#include "engine/scene/Component.h"

// A component of which the game keeps one. The first who asks for it makes it, when its class says how:
//     static SceneObject* ClassTag();   // builds its object, which then survives scene changes
// Without that, it is the one that stands in a loaded scene.
template <class T>
class SingletonBehaviour : public engine::Component {
public:
    static T* sharedInstance() {  // or null
        if (instance) return instance.Get();
        if constexpr (requires { T::ClassTag(); }) {
            if (SceneObject* made = T::ClassTag()) {
                made->KeepAcrossScenes();
                instance = made->template Get<T>();
            }
        }
        if (!instance) instance = FindFirst<T>();
        return instance.Get();
    }

private:
    static inline Ref<T> instance;
};
