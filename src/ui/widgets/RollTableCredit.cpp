#include "ui/widgets/RollTableCredit.h"

#include "engine/scene/Time.h"

void RollTableCredit::Roll(UIScrollView& list) {
    _list = &list;
    list.OnDragStarted.Add(this, [this] { _isHeld = true; });
    list.OnDragFinished.Add(this, [this] { _isHeld = false; });
    RestartRoutine("Rolls", Rolls());
}

Routine RollTableCredit::Rolls() {
    constexpr float Speed = 90, Pause = 1;  // units a second; seconds
    for (;;) {
        _list->ResetPosition();
        while (!_list->RestrictWithinBounds(true)) {
            if (_isHeld) {
                co_await engine::Until([this] { return !_isHeld; });
                co_await RealSeconds(Pause);
            }
            _list->MoveRelative({0, Speed * Time::UnscaledDelta()});
            co_await NextFrame();
        }
        co_await RealSeconds(Pause);
    }
}
