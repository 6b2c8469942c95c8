#include "fight/moves/NewDeck.h"

#include "config/iCDNZuvioJSON.h"
#include "core/StringIdentifier.h"

void NewDeck::Load(const std::string& name, bool a_isMale) {
    iCDNZuvioJSON::ReadInto(
        StringIdentifier::CDN_PATH_DECK_FILES + StringIdentifier::GetMaleFemaleString(a_isMale) + "/" + name + ".txt",
        *this);
}
