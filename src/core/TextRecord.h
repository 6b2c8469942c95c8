#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/Fields.h"
#include "engine/base/Text.h"

// Saves records as one line of text, such as "3|1|-1|". If a text from an older version lacks a field, the field keeps
// its value, so new fields are added at the end. A record with FIELDS needs only `Pack(record, "|")` and `Load(text,
// record, "|")`. Other records list their fields in a function:
//     void OpponentData::Saved(TextRecord::Fields& text) { text(m_eName, m_rank, m_level); }
namespace TextRecord {

// Replaces characters that are used as separators (such as ^ # ~ ; |) by a percent sign and two hexadecimal digits.
std::string Escape(std::string_view text);
std::string Unescape(std::string_view text);

// Calls take(piece) for each piece between the separators, including empty ones.
template <class F>
void ForEachPiece(std::string_view text, std::string_view separator, F take) {
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        take(text.substr(0, end));
    take(text);
}

// The text of another record, with separators of its own. Unlike a `std::string`, it isn't escaped.
struct Part : std::string {
    using std::string::string;
    Part(std::string text = {}) : std::string(std::move(text)) {}
};

template <class T>
concept Plain = std::is_arithmetic_v<T> || std::is_enum_v<T>;
template <class T>
concept PacksItself = requires(const T& record, T& loaded, std::string_view text) {
    record.Pack();
    loaded.Load(text);
};

template <class T, class... Parts>
std::string Pack(const T& record, std::string_view separator, Parts&... parts);
template <class T, class... Parts>
void Load(std::string_view text, T& record, std::string_view separator, Parts&... parts);

// The text of one value. It contains no character that `Escape` replaces, except for "%".
template <class T>
std::string ToText(const T& value) {
    if constexpr (std::is_enum_v<T> || std::is_same_v<T, bool>) return std::to_string(int(value));
    else if constexpr (Plain<T>) return engine::NumberText(value);
    else if constexpr (std::is_convertible_v<const T&, std::string_view>) return Escape(value);
    else if constexpr (engine::Record<T>) return Escape(Pack(value, "|"));
    else {
        std::string items;
        for (const auto& item : value) items += ToText(item) + ",";
        return Escape(items);
    }
}
template <class T>
void FromText(std::string_view text, T& value) {
    if constexpr (std::is_same_v<T, bool>) value = engine::ParseInt(text, value) == 1;
    else if constexpr (std::is_same_v<T, float>) value = engine::ParseFloat(text, value);
    else if constexpr (std::is_same_v<T, double>) value = engine::ParseDouble(text, value);
    else if constexpr (Plain<T> && sizeof(T) <= sizeof(int)) value = T(engine::ParseInt(text, int(value)));
    else if constexpr (Plain<T>) value = T(engine::ParseLong(text, std::int64_t(value)));
    else if constexpr (std::is_same_v<T, std::string>) value = Unescape(text);
    else if constexpr (engine::Record<T>) Load(Unescape(text), value, "|");
    else {
        value.clear();
        const std::string items = Unescape(text);
        for (std::size_t from = 0, end; (end = items.find(',', from)) != items.npos; from = end + 1)
            FromText(std::string_view(items).substr(from, end - from), value.emplace_back());
    }
}

// Writes the fields of a record into a text, or reads them from it.
class Fields {
public:
    explicit Fields(std::string_view separator) : separator_(separator) {}
    Fields(std::string_view text, std::string_view separator) : reads(true), text_(text), separator_(separator) {}
    const bool reads = false;

    template <class... T>
    void operator()(T&... fields) {
        (Field(fields), ...);
    }
    void Members(engine::Record auto& record) {
        engine::ForEachField(record, [this](std::string_view, auto& member) {
            if (!reads || HasMore()) reads ? FromText(Next(), member) : Write(ToText(member));
        });
    }
    // Adds a record whose text is made by `pack` and read by `load`.
    template <class T, class PackIt, class LoadIt>
    void With(T& record, PackIt pack, LoadIt load) {
        if (!reads) Write(std::invoke(pack, record));
        else if (HasMore()) std::invoke(load, record, Next());
    }
    bool HasMore() const { return !text_.empty(); }
    std::string_view Next();
    const std::string& Written() const { return written_; }

private:
    template <class T>
    void Field(T& field) {
        if constexpr (engine::fields::IsPtr<T>::value) {
            if (!field) field = engine::Make<typename T::element_type>();
            Field(*field);
        } else if constexpr (PacksItself<T>) {
            if (!reads) Write(field.Pack());
            else if (HasMore()) field.Load(Next());
        } else if constexpr (requires { field.Saved(*this); }) {
            field.Saved(*this);
        } else if constexpr (engine::Record<T>) {
            Members(field);
        } else if constexpr (Plain<T> || std::is_convertible_v<T, std::string>) {
            if (reads && !HasMore()) return;
            if constexpr (std::is_same_v<T, Part>) reads ? void(field = std::string(Next())) : Write(field);
            else reads ? FromText(Next(), field) : Write(ToText(field));
        } else {  // a list begins with its length
            if (reads && !HasMore()) return;
            int count = int(field.size());
            Field(count);
            if (reads) field.clear();
            // Stops at the end of the text. Otherwise a damaged number would fill the list with empty items.
            for (int i = 0; i < count && (!reads || HasMore()); ++i) {
                if (reads && text_.starts_with(separator_)) Next();
                else Field(reads ? field.emplace_back() : field[std::size_t(i)]);
            }
        }
    }
    void Write(std::string_view field) { (written_ += field) += separator_; }

    std::string_view text_, separator_;
    std::string written_;
};

// Packs or loads a record. `parts` are texts that the record's function `Saved` handles by itself.
template <class T, class... Parts>
void Exchange(Fields& text, T& record, Parts&... parts) {
    if constexpr (requires { record.Saved(text, parts...); }) record.Saved(text, parts...);
    else if constexpr (engine::Record<T>) text.Members(record);
    else text(record);
}
template <class T, class... Parts>
std::string Pack(const T& record, std::string_view separator, Parts&... parts) {
    Fields text(separator);
    Exchange(text, const_cast<T&>(record), parts...);  // writing only changes null pointers, which get an empty record
    return text.Written();
}
template <class T, class... Parts>
void Load(std::string_view data, T& record, std::string_view separator, Parts&... parts) {
    Fields text(data, separator);
    Exchange(text, record, parts...);
}

// For records that are saved in two texts. `list` is the record's function for the fields of the second one.
template <class T>
std::string Pack(const T& record, std::string_view separator, void (T::*list)(Fields&)) {
    Fields text(separator);
    (const_cast<T&>(record).*list)(text);
    return text.Written();
}
template <class T>
void Load(std::string_view data, T& record, std::string_view separator, void (T::*list)(Fields&)) {
    Fields text(data, separator);
    if (text.HasMore()) (record.*list)(text);
}

// A list of records. The text of each is followed by `end`.
template <class List>
std::string PackList(const List& records, std::string_view end, std::string_view separator) {
    std::string text;
    for (const auto& record : records) (text += Pack(record, separator)) += end;
    return text;
}
template <class List>
void LoadList(std::string_view text, List& records, std::string_view end, std::string_view separator) {
    records.clear();
    ForEachPiece(text, end, [&](std::string_view piece) {
        if (!piece.empty()) Load(piece, records.emplace_back(), separator);
    });
}

}  // namespace TextRecord
