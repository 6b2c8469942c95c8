#pragma once
#include <string>
#include <vector>

#include "economy/ItemBase.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

// A prize that an event's partner gives: nothing to hold in the game, only a picture and a text.
class BriskoRwdItem : public ItemBase {
public:
    int m_eItemID = 0;      // from 1
    std::string m_Icon;     // a sprite of the theme, or a web address
    std::string m_RwdText;  // its name, as it is written
    FIELDS_SOME(m_eItemID, m_Icon, m_RwdText)

    void InitItem() override;
};

class BriskoRwdCollection {
public:
    static constexpr int Partner = 1;  // their first sub-type; the second is the id
    std::vector<Ptr<BriskoRwdItem>> m_BriskoRwdItemCollection;
    FIELDS(m_BriskoRwdItemCollection)
    void Init();
    Ptr<BriskoRwdItem> GetBriskoRwdItem(int kind, int id) const;  // null: there is none
};
