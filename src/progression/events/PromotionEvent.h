#pragma once

// The promotions shown at the start of a session. They come with the live events.
class PromotionEvent {
public:
    void LoadAndInit() {}
    void ValidatePromo() {}
    void ValidateEventPromotion() {}
};
