#include "ui/widgets/RollTableCredit.h"

#include "engine/scene/Time.h"

static constexpr float Speed = 90, Pause = 1;  // units a second; seconds

void RollTableCredit::Roll(UIScrollView& list) {
    _list = &list;
    RestartRoutine("Rolls", Rolls());
}

Routine RollTableCredit::Rolls() {
    for (bool isFirst = true;; isFirst = false) {
        _list->ResetPosition();
        // The first time the list starts at the top, later from below.
        if (isFirst) _list->MoveRelative({0, _list->margin});
        do {
            if (_list->IsPressed()) co_await LetGo();
            _list->MoveRelative({0, Speed * Time::UnscaledDelta()});
            co_await NextFrame();
        } while (!_list->RestrictWithinBounds(true));
        co_await RealSeconds(Pause);
        if (_list->IsPressed()) co_await LetGo();
    }
}

Routine RollTableCredit::LetGo() {
    while (_list->IsPressed()) {
        co_await engine::Until([this] { return !_list->IsPressed(); });
        co_await RealSeconds(Pause);
    }
}
