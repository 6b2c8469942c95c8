#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "engine/base/Result.h"

// Include this header only in sources, because it is slow to compile.
namespace engine {

// A JSON value of any kind. Objects keep the order of their members. Reading never fails: a value that is missing or
// can't be converted gives the fallback, and a missing member a null `Json`.
class Json {
public:
    enum class Kind : std::uint8_t { Null, Bool, Whole, Decimal, Text, List, Object };
    using Member = std::pair<std::string, Json>;

    // Defined in Json.cpp, because the variant's copying and comparing is slow to compile.
    Json();
    Json(const Json& other);
    Json(Json&& other) noexcept;
    Json& operator=(const Json& other);
    Json& operator=(Json&& other) noexcept;
    ~Json();

    Json(std::nullptr_t) : Json() {}
    Json(bool value);
    Json(double value);
    Json(float value);
    Json(std::int64_t value);
    template <std::integral T>
    Json(T value) : Json(std::int64_t(value)) {}
    Json(std::string value);
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    static Json List(std::vector<Json> items = {});
    static Json Object(std::vector<Member> members = {});

    static Result<Json> Parse(std::string_view text);  // an error names the line
    std::string Print(bool indented = false) const;

    Kind Type() const { return Kind(value_.index()); }
    bool IsNull() const { return Type() == Kind::Null; }
    bool IsText() const { return Type() == Kind::Text; }
    bool IsNumber() const { return Type() == Kind::Whole || Type() == Kind::Decimal; }
    bool IsList() const { return Type() == Kind::List; }
    bool IsObject() const { return Type() == Kind::Object; }
    explicit operator bool() const { return !IsNull(); }

    // Numbers and booleans are returned as text. An empty text is returned as it is, not as the fallback.
    std::string Text(std::string_view fallback = {}) const;
    int Int(int fallback = 0) const;
    std::int64_t Long(std::int64_t fallback = 0) const;
    double Double(double fallback = 0) const;
    float Float(float fallback = 0) const;
    bool Bool(bool fallback = false) const;

    std::size_t Size() const { return IsObject() ? Members().size() : Items().size(); }
    const std::vector<Json>& Items() const;  // empty if this is not a list
    const std::vector<Member>& Members() const;
    const Json& operator[](std::size_t index) const;
    const Json& operator[](int index) const { return (*this)[std::size_t(index)]; }
    const Json& operator[](std::string_view name) const;
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    bool Has(std::string_view name) const;

    // `Set`, `Add`, `ChangeItems` and `ChangeMembers` make the value an object or a list if it isn't one yet.
    Json& Set(std::string_view name, Json value);
    Json& Add(Json item);
    bool Remove(std::string_view name);
    std::vector<Json>& ChangeItems();
    std::vector<Member>& ChangeMembers();
    // For data from strangers: cuts all lists in this value, at any depth, to `most` items, and removes nulls from
    // them.
    void CutLists(std::size_t most = 1000);

    bool operator==(const Json& other) const;

private:
    friend class JsonDocument;
    // The types stand in the order of `Kind`, because `Type` returns the index of the present one.
    std::variant<std::nullptr_t, bool, std::int64_t, double, std::string, std::vector<Json>, std::vector<Member>>
        value_;
};

// One value of a parsed text. It points into the `JsonDocument` that owns it.
struct JsonNode {
    using Kind = Json::Kind;
    struct Member;

    Kind kind = Kind::Null;
    std::uint32_t size = 0;
    union {
        std::int64_t whole = 0;  // also holds a boolean
        double decimal;
        const char* text;
        const JsonNode* items;
        const Member* members;
    };

    std::string_view Text() const { return {text, size}; }
    Json Copy() const;
};
struct JsonNode::Member {
    std::string_view name;
    JsonNode value;
};

class JsonDocument {
public:
    static Result<JsonDocument> Parse(std::string_view text);
    explicit JsonDocument(const Json& json);  // points to the texts inside `json`, which must live as long
    JsonDocument(JsonDocument&&) noexcept;
    ~JsonDocument();
    const JsonNode& Root() const { return root_; }

private:
    struct Memory;
    struct Handler;
    JsonDocument();
    JsonNode View(const Json& json);
    std::unique_ptr<Memory> memory_;
    JsonNode root_;
};

// If a value has the wrong type, the reader remembers the first such error and reads on.
class JsonReader {
public:
    Result<void> Outcome() const { return error_.empty() ? Result<void>() : Failure{error_}; }

    template <class T>
    void Read(const JsonNode& node, T& value);

    // Because the type is hidden behind `void*`, the code around such calls is compiled once for all types.
    using ReadValueAs = void (*)(JsonReader& reader, const JsonNode& node, void* value);
    template <class T>
    static void ReadAs(JsonReader& reader, const JsonNode& node, void* value) {
        reader.Read(node, *static_cast<T*>(value));
    }
    static Result<void> ReadWhole(const Json& json, void* value, ReadValueAs read);
    static Result<void> ReadWhole(std::string_view text, void* value, ReadValueAs read);

    // Types that have their own `void ReadFrom(const JsonNode&, JsonReader&)` call these functions.
    void Misfit(const JsonNode& node, std::string_view wanted);
    void ReadValue(const JsonNode& node, bool& value);
    void ReadValue(const JsonNode& node, std::int64_t& value);
    void ReadValue(const JsonNode& node, double& value);
    void ReadValue(const JsonNode& node, std::string& value);

private:
    struct Step {  // where the reader is, for error messages
        JsonReader& reader;
        Step(JsonReader& reader, std::string_view name, std::size_t index = 0)
            : reader(reader), name(name), index(index), outer(reader.at_) {
            reader.at_ = this;
        }
        ~Step() { reader.at_ = outer; }
        std::string_view name;
        std::size_t index;
        Step* outer;
    };
    void ReadField(const JsonNode& record, std::uint32_t& next, std::string_view name, void* field, ReadValueAs read);
    void ReadItems(const JsonNode& list, std::size_t most, void* items, std::size_t size, ReadValueAs read);
    // Reports an error if the node is of another kind. A null returns false without an error.
    bool IsA(const JsonNode& node, JsonNode::Kind kind, std::string_view wanted);

    template <class T>
    void ReadRecord(const JsonNode& node, T& record);
    template <class T>
    void ReadList(const JsonNode& node, T& list);
    template <class T>
    void ReadMap(const JsonNode& node, T& map);
    template <class T>
    void ReadNumbers(const JsonNode& node, T& vector);
    void ReadEnum(const JsonNode& node, const EnumTable& table, int& value);

    Step* at_ = nullptr;
    std::string error_;
};

enum class JsonForm {
    Compact,   // for programs: enumerations as numbers
    Readable,  // for people: indented, enumerations by name
};

class JsonWriter {
public:
    explicit JsonWriter(JsonForm form) : form_(form) {}
    std::string Take() { return std::move(text_); }

    template <class T>
    void Write(const T& value);

    // Types that have their own `void WriteTo(JsonWriter&) const` call these functions.
    void Begin(char bracket);
    void End(char bracket);
    void Name(std::string_view name);
    void Item(bool onOneLine = false);  // call this before each value of a list
    void Null() { text_ += "null"; }
    void Bool(bool value) { text_ += value ? "true" : "false"; }
    void Whole(std::int64_t value);
    void Unsigned(std::uint64_t value);
    void Decimal(double value);
    void Decimal(float value);
    void Text(std::string_view value);
    void Value(const Json& value);
    JsonForm Form() const { return form_; }

private:
    void Next(bool onOneLine);
    JsonForm form_;
    std::string text_;
    int depth_ = 0;
    bool first_ = true, onOneLine_ = false;
};

// Overwrites the fields that occur in the JSON text, and ignores unknown members. A value of the wrong type leaves its
// field unchanged. The rest is still read, and the returned error names the first such value.
template <class Source, class T>
Result<void> ReadJson(const Source& source, T& record) {
    if constexpr (std::is_same_v<Source, Json>) return JsonReader::ReadWhole(source, &record, JsonReader::ReadAs<T>);
    else return JsonReader::ReadWhole(std::string_view(source), &record, JsonReader::ReadAs<T>);
}
template <class T, class Source>
Result<T> FromJson(const Source& source) {
    T value{};
    Result<void> result = ReadJson(source, value);
    if (!result) return Failure{result.Error()};
    return value;
}
template <class T>
std::string PrintJson(const T& value, JsonForm form = JsonForm::Compact) {
    JsonWriter writer(form);
    writer.Write(value);
    return writer.Take();
}
template <class T>
Json ToJson(const T& value) {
    return Json::Parse(PrintJson(value)).Or({});
}

namespace json {
template <class T>
concept ReadsItself = requires(T& t, const JsonNode& node, JsonReader& reader) {
    t.ReadFrom(node, reader);
};
template <class T>
concept WritesItself = requires(const T& t, JsonWriter& writer) {
    t.WriteTo(writer);
};
template <class T>
concept Map = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template <class T>
concept Set = requires {
    typename T::key_type;
}
&&!Map<T>;
// True for the vectors of the maths library.
template <class T>
concept Numbers = requires(T t) {
    typename T::value_type;
    t.x;
    t.y;
    t[0];
    T::length();
};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};
template <class T>
struct IsArray : std::false_type {};
template <class T, std::size_t N>
struct IsArray<std::array<T, N>> : std::true_type {};

// With only a forward declaration, an enumeration would silently be read and written as numbers.
template <class T>
constexpr void NeedsNames() {
    static_assert(!std::is_enum_v<T> || NamedEnum<T>, "include the header of this enumeration");
}

template <class K>
std::string KeyText(const K& key) {
    NeedsNames<K>();
    if constexpr (NamedEnum<K>) return NameOf(key).empty() ? std::to_string(int(key)) : std::string(NameOf(key));
    else if constexpr (std::is_integral_v<K>) return std::to_string(key);
    else return std::string(key);
}
bool KeyNumber(std::string_view text, std::int64_t& number);
template <class K>
bool ReadKey(std::string_view text, K& key) {
    NeedsNames<K>();
    std::int64_t number = 0;
    if constexpr (NamedEnum<K>) {
        if (auto* member = EnumTableOf(K{}).Find(text)) return key = K(member->value), true;
    }
    if constexpr (std::is_enum_v<K> || std::is_integral_v<K>) return KeyNumber(text, number) && (key = K(number), true);
    else return key = K(text), true;
}
inline constexpr std::string_view axes[2][4] = {{"x", "y", "z", "w"}, {"r", "g", "b", "a"}};
}  // namespace json

template <class T>
void JsonReader::Read(const JsonNode& node, T& value) {
    json::NeedsNames<T>();
    if constexpr (json::ReadsItself<T>) value.ReadFrom(node, *this);
    else if constexpr (std::is_same_v<T, Json>) value = node.Copy();
    else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) ReadValue(node, value);
    else if constexpr (NamedEnum<T>) {
        int number = int(value);
        ReadEnum(node, EnumTableOf(value), number);
        value = T(number);
    } else if constexpr (std::is_integral_v<T>) {
        std::int64_t number = std::int64_t(value);
        ReadValue(node, number);
        if (std::int64_t(T(number)) == number) value = T(number);
        else Misfit(node, "a smaller number");
    } else if constexpr (std::is_floating_point_v<T>) {
        double number = value;
        ReadValue(node, number);
        value = T(number);
    } else if constexpr (fields::IsPtr<T>::value) {
        using Pointee = typename T::element_type;
        if (node.kind == JsonNode::Kind::Null) return value.Reset();
        if constexpr (std::is_copy_constructible_v<Pointee>)
            value = value ? Clone(value) : Make<Pointee>();  // other records may share the old one
        else value = Make<Pointee>();
        Read(node, *value);
    } else if constexpr (json::IsOptional<T>::value) {
        if (node.kind == JsonNode::Kind::Null) return value.reset();
        if (!value) value.emplace();
        Read(node, *value);
    } else if constexpr (Record<T>) ReadRecord(node, value);
    else if constexpr (json::Map<T>) ReadMap(node, value);
    else if constexpr (json::Numbers<T>) ReadNumbers(node, value);
    else ReadList(node, value);
}

template <class T>
void JsonReader::ReadRecord(const JsonNode& node, T& record) {
    if (!IsA(node, JsonNode::Kind::Object, "an object")) return;
    std::uint32_t next = 0;
    ForEachField(record,
                 [&]<class M>(std::string_view name, M& value) { ReadField(node, next, name, &value, ReadAs<M>); });
}

template <class T>
void JsonReader::ReadList(const JsonNode& node, T& list) {
    if (!IsA(node, JsonNode::Kind::List, "a list")) return;
    using Value = typename T::value_type;
    if constexpr (json::IsArray<T>::value) {
        ReadItems(node, list.size(), list.data(), sizeof(Value), ReadAs<Value>);
    } else if constexpr (requires {
                             { list.data() } -> std::same_as<Value*>;
                         }) {
        T fresh(node.size);
        ReadItems(node, node.size, fresh.data(), sizeof(Value), ReadAs<Value>);
        list = std::move(fresh);
    } else {
        T fresh;
        for (std::size_t i = 0; i < node.size; ++i) {
            Step step(*this, {}, i);
            Value item{};
            Read(node.items[i], item);
            fresh.insert(fresh.end(), std::move(item));
        }
        list = std::move(fresh);
    }
}

template <class T>
void JsonReader::ReadMap(const JsonNode& node, T& map) {
    if (!IsA(node, JsonNode::Kind::Object, "an object")) return;
    T fresh;
    for (std::size_t i = 0; i < node.size; ++i) {
        // A null number is left out rather than read as 0, so that the code that reads the map can use its own default.
        if (std::is_arithmetic_v<typename T::mapped_type> && node.members[i].value.kind == JsonNode::Kind::Null)
            continue;
        Step step(*this, node.members[i].name);
        typename T::key_type key{};
        if (!json::ReadKey(node.members[i].name, key)) Misfit(node, "another key");
        else if (fresh.contains(key)) Misfit(node, "each key once");
        else Read(node.members[i].value, fresh[key]);
    }
    map = std::move(fresh);
}

template <class T>
void JsonReader::ReadNumbers(const JsonNode& node, T& vector) {
    bool list = node.kind == JsonNode::Kind::List;
    if (!list && node.kind != JsonNode::Kind::Object) return Misfit(node, "a vector");
    for (std::uint32_t i = 0; i < node.size; ++i)
        for (int axis = 0; axis < int(T::length()); ++axis)
            if (list ? int(i) == axis
                     : node.members[i].name == json::axes[0][axis] || node.members[i].name == json::axes[1][axis])
                Read(list ? node.items[i] : node.members[i].value, vector[axis]);
}

template <class T>
void JsonWriter::Write(const T& value) {
    json::NeedsNames<T>();
    if constexpr (json::WritesItself<T>) value.WriteTo(*this);
    else if constexpr (std::is_same_v<T, Json>) Value(value);
    else if constexpr (std::is_same_v<T, bool>) Bool(value);
    else if constexpr (NamedEnum<T>) {
        if (form_ == JsonForm::Readable && IsDefined(value)) Text(NameOf(value));
        else Whole(int(value));
    } else if constexpr (std::is_integral_v<T> && std::is_unsigned_v<T>) Unsigned(value);
    else if constexpr (std::is_integral_v<T>) Whole(value);
    else if constexpr (std::is_floating_point_v<T>) Decimal(value);
    else if constexpr (std::is_convertible_v<const T&, std::string_view>) Text(value);
    else if constexpr (fields::IsPtr<T>::value || json::IsOptional<T>::value) {
        if (value) Write(*value);
        else Null();
    } else if constexpr (Record<T>) {
        Begin('{');
        ForEachField(value, [this](std::string_view name, const auto& field) { Name(name), Write(field); });
        End('}');
    } else if constexpr (json::Map<T>) {
        Begin('{');
        for (const auto& [key, item] : value) Name(json::KeyText(key)), Write(item);
        End('}');
    } else if constexpr (json::Numbers<T>) {
        Begin('{');
        for (int axis = 0; axis < int(T::length()); ++axis) Name(json::axes[0][axis]), Write(value[axis]);
        End('}');
    } else {
        using Value = typename T::value_type;
        constexpr bool plain = std::is_arithmetic_v<Value> || std::is_enum_v<Value>;
        Begin('[');
        for (const auto& item : value) Item(plain), Write(static_cast<const Value&>(item));
        End(']');
    }
}

}  // namespace engine

using engine::FromJson;
using engine::Json;
using engine::JsonForm;
using engine::PrintJson;
using engine::ReadJson;
using engine::ToJson;
