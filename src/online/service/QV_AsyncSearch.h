#pragma once
#include <optional>

#include "online/service/QV_AsyncTopic.h"

class QV_User;

// Finds other players. A new search cancels the one before, whose callback is never called.
class QV_AsyncSearch : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncSearch> Instance;
    using Found = Callback<const std::optional<List<QV_User>>&>;  // nullopt if the search failed

    void SearchUsers(Text name, Found found);  // by display name, user name or first name

private:
    Routine Search(std::vector<TextMap> ways, Found found);
};
