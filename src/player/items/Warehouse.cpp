#include "player/items/Warehouse.h"

#include <memory>

Warehouse::Warehouse() {
    current_ = this;
    OnMade(*this);
}

Warehouse::~Warehouse() {
    if (current_ == this) current_ = nullptr;
}

Warehouse& Warehouse::Instance() {
    if (!current_) {
        static std::unique_ptr<Warehouse> shipped;
        shipped = std::make_unique<Warehouse>();
        shipped->Initialiaze();
    }
    return *current_;
}

void Warehouse::Initialiaze() {
    OnLoad(*this);
    OnInitialized();
}
