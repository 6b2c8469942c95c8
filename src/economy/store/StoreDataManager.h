#pragma once

// The store's catalogue. The store comes later; until then it is empty.
class StoreDataManager {
public:
    void Initialize() {}
    void Validate_Init() {}
};
