/*
 * Gives each living object a slot and a generation, by which a `Ref` can tell that its object is
 * gone without touching its memory.
 */
#include "engine/base/Ref.h"

#include <vector>

namespace engine {
namespace {

struct Slots {
    std::vector<std::uint32_t> generations{0};
    std::vector<std::uint32_t> free;
};
Slots& TheSlots() {
    static Slots* slots = new Slots;  // never destroyed, because other statics may still hold references
    return *slots;
}

}  // namespace

std::uint32_t* Handled::generations_ = TheSlots().generations.data();

Handled::Handled() {
    Slots& slots = TheSlots();
    if (slots.free.empty()) {
        slot_ = std::uint32_t(slots.generations.size());
        slots.generations.push_back(1);
        // `push_back` may move the array, so the pointer that `IsAlive` reads must be renewed.
        generations_ = slots.generations.data();
    } else {
        slot_ = slots.free.back();
        slots.free.pop_back();
    }
    generation_ = slots.generations[slot_];
}

Handled::~Handled() {
    EndLife();
    TheSlots().free.push_back(slot_);
}

void Handled::EndLife() {
    // Raised once per life, even if the destructor follows an earlier `EndLife`. A slot's next
    // object starts with generation 2 after 1, so old references stay empty.
    if (IsAlive()) ++TheSlots().generations[slot_];
    ExpireMark();
}

}  // namespace engine
