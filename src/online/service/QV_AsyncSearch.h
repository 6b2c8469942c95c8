#pragma once
#include <optional>

#include "online/service/QV_AsyncTopic.h"

class QV_User;

// Finding other players. One search at a time: who asks anew hears nothing more of the one before.
class QV_AsyncSearch : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncSearch> Instance;
    using Found = Callback<const std::optional<List<QV_User>>&>;  // none: no answer

    void SearchUsers(Text name, Found found);  // that they show, else their user name or first name

private:
    Routine Search(std::vector<TextMap> ways, Found found);
};
