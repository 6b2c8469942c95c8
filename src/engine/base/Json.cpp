#include "engine/base/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {
namespace {

// Writes the shortest text that reads back as the same number, with a decimal point or an exponent.
template <class T>
void AppendDecimal(std::string& text, T value) {
    if (!std::isfinite(value)) {
        text += "null";
        return;
    }
    char buffer[32];
    char* end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    std::string_view digits(buffer, std::size_t(end - buffer));
    text += digits;
    if (digits.find_first_of(".e") == digits.npos) text += ".0";
}

// Replaces broken UTF-8, because JSON readers may refuse it.
void AppendText(std::string& text, std::string_view value) {
    if (!Utf8::IsValid(value)) return AppendText(text, Utf8::Encode(Utf8::Decode(value)));
    text += '"';
    std::size_t from = 0;
    for (std::size_t i = 0; i < value.size(); ++i) {
        unsigned char c = static_cast<unsigned char>(value[i]);
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        text += value.substr(from, i - from);
        from = i + 1;
        if (c == '"' || c == '\\') (text += '\\') += char(c);
        else if (c == '\n') text += "\\n";
        else if (c == '\t') text += "\\t";
        else if (c == '\r') text += "\\r";
        else if (c == '\b') text += "\\b";
        else if (c == '\f') text += "\\f";
        else text += fmt::format("\\u{:04x}", c);
    }
    text += value.substr(from);
    text += '"';
}

const Json none;

}  // namespace

Json::Json() = default;
Json::Json(const Json& other) = default;
Json::Json(Json&& other) noexcept = default;
Json& Json::operator=(const Json& other) = default;
Json& Json::operator=(Json&& other) noexcept = default;
Json::~Json() = default;
bool Json::operator==(const Json& other) const { return value_ == other.value_; }

Json::Json(bool value) : value_(value) {}
Json::Json(double value) : value_(value) {}
Json::Json(std::int64_t value) : value_(value) {}
Json::Json(std::string value) : value_(std::move(value)) {}
// Takes the shortest decimal for the number: 0.1, not 0.10000000149.
Json::Json(float value) {
    std::string text;
    AppendDecimal(text, value);
    value_ = ParseDouble(text);
}
Json Json::List(std::vector<Json> items) {
    Json json;
    json.value_ = std::move(items);
    return json;
}
Json Json::Object(std::vector<Member> members) {
    Json json;
    json.value_ = std::move(members);
    return json;
}

Result<Json> Json::Parse(std::string_view text) {
    Result<JsonDocument> document = JsonDocument::Parse(text);
    if (!document) return Failure{document.Error()};
    return document->Root().Copy();
}

std::string Json::Print(bool indented) const {
    return PrintJson(*this, indented ? JsonForm::Readable : JsonForm::Compact);
}

std::string Json::Text(std::string_view fallback) const {
    switch (Type()) {
        case Kind::Text:
            return std::get<std::string>(value_);
        case Kind::Bool:
            return std::get<bool>(value_) ? "true" : "false";
        case Kind::Whole:
            return std::to_string(std::get<std::int64_t>(value_));
        case Kind::Decimal:
            return NumberText(std::get<double>(value_));
        default:
            return std::string(fallback);
    }
}

std::int64_t Json::Long(std::int64_t fallback) const {
    if (auto* whole = std::get_if<std::int64_t>(&value_)) return *whole;
    if (auto* text = std::get_if<std::string>(&value_)) return ParseLong(*text, fallback);
    if (auto* truth = std::get_if<bool>(&value_)) return *truth;
    if (auto* decimal = std::get_if<double>(&value_))
        return std::abs(*decimal) < 9e18 ? std::int64_t(std::nearbyint(*decimal)) : fallback;
    return fallback;
}
int Json::Int(int fallback) const {
    std::int64_t value = Long(fallback);
    return value == int(value) ? int(value) : fallback;
}
double Json::Double(double fallback) const {
    if (auto* decimal = std::get_if<double>(&value_)) return *decimal;
    if (auto* whole = std::get_if<std::int64_t>(&value_)) return double(*whole);
    if (auto* text = std::get_if<std::string>(&value_)) return ParseDouble(*text, fallback);
    return fallback;
}
float Json::Float(float fallback) const { return float(Double(fallback)); }
bool Json::Bool(bool fallback) const {
    if (auto* truth = std::get_if<bool>(&value_)) return *truth;
    if (auto* whole = std::get_if<std::int64_t>(&value_)) return *whole != 0;
    if (auto* text = std::get_if<std::string>(&value_)) return ParseBool(*text, fallback);
    return fallback;
}

const std::vector<Json>& Json::Items() const {
    static const std::vector<Json> empty;
    auto* items = std::get_if<std::vector<Json>>(&value_);
    return items ? *items : empty;
}
const std::vector<Json::Member>& Json::Members() const {
    static const std::vector<Member> empty;
    auto* members = std::get_if<std::vector<Member>>(&value_);
    return members ? *members : empty;
}
const Json& Json::operator[](std::size_t index) const { return index < Items().size() ? Items()[index] : none; }
const Json& Json::operator[](std::string_view name) const {
    for (const Member& member : Members())
        if (member.first == name) return member.second;
    return none;
}
bool Json::Has(std::string_view name) const { return &(*this)[name] != &none; }

std::vector<Json>& Json::ChangeItems() {
    if (!IsList()) value_ = std::vector<Json>();
    return std::get<std::vector<Json>>(value_);
}
std::vector<Json::Member>& Json::ChangeMembers() {
    if (!IsObject()) value_ = std::vector<Member>();
    return std::get<std::vector<Member>>(value_);
}
void Json::CutLists(std::size_t most) {
    if (auto* items = std::get_if<std::vector<Json>>(&value_)) {
        std::erase_if(*items, [](const Json& item) { return !item; });
        if (items->size() > most) items->resize(most);
        for (Json& item : *items) item.CutLists(most);
    }
    if (auto* members = std::get_if<std::vector<Member>>(&value_))
        for (auto& [name, value] : *members) value.CutLists(most);
}
Json& Json::Set(std::string_view name, Json value) {
    for (Member& member : ChangeMembers())
        if (member.first == name) return member.second = std::move(value);
    return ChangeMembers().emplace_back(std::string(name), std::move(value)).second;
}
Json& Json::Add(Json item) { return ChangeItems().emplace_back(std::move(item)); }
bool Json::Remove(std::string_view name) {
    return IsObject() && std::erase_if(ChangeMembers(), [&](const Member& member) { return member.first == name; }) > 0;
}

Json JsonNode::Copy() const {
    switch (kind) {
        case Kind::Null:
            return {};
        case Kind::Bool:
            return whole != 0;
        case Kind::Whole:
            return whole;
        case Kind::Decimal:
            return decimal;
        case Kind::Text:
            return Text();
        case Kind::List: {
            std::vector<Json> copies;
            copies.reserve(size);
            for (std::uint32_t i = 0; i < size; ++i) copies.push_back(items[i].Copy());
            return Json::List(std::move(copies));
        }
        case Kind::Object: {
            std::vector<Json::Member> copies;
            copies.reserve(size);
            for (std::uint32_t i = 0; i < size; ++i) copies.emplace_back(members[i].name, members[i].value.Copy());
            return Json::Object(std::move(copies));
        }
    }
    return {};
}

Result<void> JsonReader::ReadWhole(const Json& json, void* value, ReadValueAs read) {
    JsonDocument document(json);
    JsonReader reader;
    read(reader, document.Root(), value);
    return reader.Outcome();
}
Result<void> JsonReader::ReadWhole(std::string_view text, void* value, ReadValueAs read) {
    Result<JsonDocument> document = JsonDocument::Parse(text);
    if (!document) return Failure{document.Error()};
    JsonReader reader;
    read(reader, document->Root(), value);
    return reader.Outcome();
}

void JsonReader::Misfit(const JsonNode& node, std::string_view wanted) {
    if (!error_.empty()) return;
    constexpr std::string_view kinds[] = {"nothing", "a truth", "a whole number", "a decimal",
                                          "a text",  "a list",  "an object"};
    std::string place;
    for (Step* step = at_; step; step = step->outer) {
        std::string name = step->name.empty() ? "[" + std::to_string(step->index) + "]" : std::string(step->name);
        place = place.empty() || place[0] == '[' ? name + place : name + "." + place;
    }
    error_ =
        fmt::format("{}: {} was expected, not {}", place.empty() ? "the text" : place, wanted, kinds[int(node.kind)]);
    if (node.kind == JsonNode::Kind::Text) error_ += fmt::format(" \"{}\"", Utf8::Cut(node.Text(), 0, 40));
}

void JsonReader::ReadValue(const JsonNode& node, bool& value) {
    if (node.kind == JsonNode::Kind::Bool || node.kind == JsonNode::Kind::Whole) value = node.whole != 0;
    else if (node.kind == JsonNode::Kind::Text && ParseBool(node.Text(), true) == ParseBool(node.Text(), false))
        value = ParseBool(node.Text());
    else if (auto number = node.kind == JsonNode::Kind::Text ? ReadLong(node.Text()) : std::nullopt)
        value = *number != 0;
    else if (node.kind != JsonNode::Kind::Null) Misfit(node, "true or false");
}
void JsonReader::ReadValue(const JsonNode& node, std::int64_t& value) {
    if (node.kind == JsonNode::Kind::Whole || node.kind == JsonNode::Kind::Bool) value = node.whole;
    else if (node.kind == JsonNode::Kind::Decimal && std::abs(node.decimal) < 9e18) value = std::int64_t(node.decimal);
    else if (auto number = node.kind == JsonNode::Kind::Text ? ReadLong(node.Text()) : std::nullopt) value = *number;
    else if (node.kind != JsonNode::Kind::Null) Misfit(node, "a whole number");
}
void JsonReader::ReadValue(const JsonNode& node, double& value) {
    if (node.kind == JsonNode::Kind::Decimal) value = node.decimal;
    else if (node.kind == JsonNode::Kind::Whole) value = double(node.whole);
    else if (auto number = node.kind == JsonNode::Kind::Text ? ReadDouble(node.Text()) : std::nullopt) value = *number;
    else if (node.kind != JsonNode::Kind::Null) Misfit(node, "a number");
}
void JsonReader::ReadValue(const JsonNode& node, std::string& value) {
    if (node.kind == JsonNode::Kind::Text) value = node.Text();
    else if (node.kind == JsonNode::Kind::Null) value.clear();
    else if (node.kind == JsonNode::Kind::List || node.kind == JsonNode::Kind::Object) Misfit(node, "a text");
    else value = node.Copy().Text();
}
void JsonReader::ReadEnum(const JsonNode& node, const EnumTable& table, int& value) {
    if (node.kind == JsonNode::Kind::Whole) {
        if (node.whole != int(node.whole)) return Misfit(node, "a smaller number");
        value = int(node.whole);
        return;
    }
    if (node.kind == JsonNode::Kind::Null) return;
    int number = 0, all = 0;
    if (node.kind != JsonNode::Kind::Text) return Misfit(node, "a name");
    for (const std::string& name : Split(node.Text(), ',')) {  // several flags may be listed
        if (auto* member = table.Find(std::string_view(Trim(name)))) all |= member->value;
        else if (ParseEnumNumber(name, number)) all |= number;
        else return Misfit(node, "a known name");
    }
    value = all;
}

bool JsonReader::IsA(const JsonNode& node, JsonNode::Kind kind, std::string_view wanted) {
    if (node.kind != kind && node.kind != JsonNode::Kind::Null) Misfit(node, wanted);
    return node.kind == kind;
}
void JsonReader::ReadField(const JsonNode& record, std::uint32_t& next, std::string_view name, void* field,
                           ReadValueAs read) {
    for (std::uint32_t seen = 0; seen < record.size; ++seen) {
        const JsonNode::Member& member = record.members[next];
        if (++next == record.size) next = 0;
        if (member.name != name) continue;
        Step step(*this, name);
        return read(*this, member.value, field);
    }
}
void JsonReader::ReadItems(const JsonNode& list, std::size_t most, void* items, std::size_t size, ReadValueAs read) {
    for (std::size_t i = 0; i < list.size && i < most; ++i) {
        Step step(*this, {}, i);
        read(*this, list.items[i], static_cast<std::byte*>(items) + i * size);
    }
}

bool json::KeyNumber(std::string_view text, std::int64_t& number) {
    auto value = ReadLong(text);
    if (value) number = *value;
    return value.has_value();
}

void JsonWriter::Next(bool onOneLine) {
    if (!first_) text_ += onOneLine && form_ == JsonForm::Readable ? ", " : ",";
    first_ = false;
    onOneLine_ = onOneLine;
    if (form_ == JsonForm::Readable && !onOneLine) text_.append(1, '\n').append(std::size_t(depth_) * 2, ' ');
}
void JsonWriter::Begin(char bracket) {
    text_ += bracket;
    ++depth_;
    first_ = true;
    onOneLine_ = false;
}
void JsonWriter::End(char bracket) {
    --depth_;
    if (!first_ && !onOneLine_ && form_ == JsonForm::Readable)
        text_.append(1, '\n').append(std::size_t(depth_) * 2, ' ');
    text_ += bracket;
    first_ = onOneLine_ = false;
}
void JsonWriter::Name(std::string_view name) {
    Next(false);
    AppendText(text_, name);
    text_ += form_ == JsonForm::Readable ? ": " : ":";
}
void JsonWriter::Item(bool onOneLine) { Next(onOneLine); }
void JsonWriter::Whole(std::int64_t value) { text_ += std::to_string(value); }
void JsonWriter::Unsigned(std::uint64_t value) { text_ += std::to_string(value); }
void JsonWriter::Decimal(double value) { AppendDecimal(text_, value); }
void JsonWriter::Decimal(float value) { AppendDecimal(text_, value); }
void JsonWriter::Text(std::string_view value) { AppendText(text_, value); }

void JsonWriter::Value(const Json& value) {
    switch (value.Type()) {
        case Json::Kind::Null:
            return Null();
        case Json::Kind::Bool:
            return Bool(value.Bool());
        case Json::Kind::Whole:
            return Whole(value.Long());
        case Json::Kind::Decimal:
            return Decimal(value.Double());
        case Json::Kind::Text:
            return Text(value.Text());
        case Json::Kind::List:
            Begin('[');
            for (const Json& item : value.Items()) Item(), Value(item);
            return End(']');
        case Json::Kind::Object:
            Begin('{');
            for (const auto& [name, member] : value.Members()) Name(name), Value(member);
            return End('}');
    }
}

}  // namespace engine
