#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"
#include "robots/ItemBase.h"

// A prize from the sponsor of an event.
class BriskoRwdItem : public ItemBase {
public:
    int m_eItemID = 0;
    std::string m_Icon;     // name of a sprite, or a web address
    std::string m_RwdText;  // the prize's name, not a text key
    FIELDS_SOME(m_eItemID, m_Icon, m_RwdText)

    void InitItem() override;
};

class BriskoRwdCollection {
public:
    std::vector<Ptr<BriskoRwdItem>> m_BriskoRwdItemCollection;
    FIELDS(m_BriskoRwdItemCollection)
    void Init();
    Ptr<BriskoRwdItem> GetBriskoRwdItem(int kind, int id) const;
};
