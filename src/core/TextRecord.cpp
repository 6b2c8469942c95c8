/*
 * Turns separators inside values into codes and back, and cuts a packed text into fields, so that
 * Next can split at a separator without looking inside values.
 */
#include "core/TextRecord.h"

#include <charconv>

namespace TextRecord {

std::string Escape(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        // Without the cast, bytes above 127 could be negative and count as control characters.
        bool special = (unsigned char)(c) < ' ' || std::string_view("%^#~;|,`").find(c) != std::string_view::npos;
        if (special) escaped += fmt::format("%{:02X}", (unsigned char)(c));
        else escaped += c;
    }
    return escaped;
}

std::string Unescape(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char* digits = text.data() + i + 1;
        int code = 0;
        // A percent sign without two characters after it stays as it is.
        bool escaped =
            text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
        plain += escaped ? char(code) : text[i];
        if (escaped) i += 2;
    }
    return plain;
}

std::string_view Fields::Next() {
    const std::size_t end = text_.find(separator_);
    const std::string_view field = text_.substr(0, end);
    text_.remove_prefix(end == text_.npos ? text_.size() : end + separator_.size());
    return field;
}

}  // namespace TextRecord
