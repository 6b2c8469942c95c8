#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"
#include "robots/ItemBase.h"

ENUM(eItemSponsoredCategory, None, Brisko, MAX)  // whose prize it is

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
    std::vector<Ptr<BriskoRwdItem>> m_BriskoRwdItemCollection;
    FIELDS(m_BriskoRwdItemCollection)
    void Init();
    Ptr<BriskoRwdItem> GetBriskoRwdItem(int kind, int id) const;  // its sub-types; null: there is none
};
