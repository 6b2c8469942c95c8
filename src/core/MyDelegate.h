#pragma once
#include <functional>
#include <vector>

#include "engine/base/Event.h"

// The names under which managers declare their callbacks.
struct MyDelegate {
    using DelegateVoid = Event<>;
    template <class T>
    using DelegateVoidSingleParam = Event<T>;
    template <class T1, class T2>
    using DelegateVoidDualParam = Event<T1, T2>;
    template <class T1, class T2, class T3>
    using DelegateVoidTrippleParam = Event<T1, T2, T3>;
    template <class T1, class T2, class T3, class T4>
    using DelegateVoidQuadParam = Event<T1, T2, T3, T4>;
    template <class T1, class T2, class T3, class T4, class T5>
    using DelegateVoidPentaParam = Event<T1, T2, T3, T4, T5>;
    template <class T1, class T2, class T3, class T4, class T5, class T6>
    using DelegateVoidHexaParam = Event<T1, T2, T3, T4, T5, T6>;
    template <class T1, class T2, class T3, class T4, class T5, class T6, class T7>
    using DelegateVoidSeptaParam = Event<T1, T2, T3, T4, T5, T6, T7>;
    template <class T>
    using DelegateVoidParamList = Event<const std::vector<T>&>;

    template <class T>
    using DelegateReturn = std::function<T()>;
    template <class T, class U>
    using DelegateReturnSingleParam = std::function<T(U)>;
    template <class T, class T1, class T2>
    using DelegateReturnDualParam = std::function<T(T1, T2)>;
    template <class T, class T1, class T2, class T3>
    using DelegateReturnTrippleParam = std::function<T(T1, T2, T3)>;
};
