#include "save/SaveSections.h"

const std::vector<SaveSection>& SaveSections() {
    static const std::vector<SaveSection> sections;
    return sections;
}
