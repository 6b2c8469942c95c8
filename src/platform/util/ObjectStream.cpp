#include "platform/util/ObjectStream.h"

#include <bit>
#include <cstring>
#include <map>
#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/base/Text.h"

static_assert(std::endian::native == std::endian::little, "the stream's numbers are little-endian, as read here");

namespace ObjectStream {
namespace {

enum class Record : std::uint8_t {
    Header,
    ClassWithId,
    SystemClass,
    Class,
    SystemClassTyped,
    ClassTyped,
    Text,
    Array,
    TypedPrimitive,
    Reference,
    Null,
    End,
    Library,
    Nulls256,
    Nulls,
    PrimitiveArray,
    ObjectArray,
    TextArray,
};
enum class Shape : std::uint8_t { Primitive, Text, Object, SystemClass, Class, ObjectArray, TextArray, PrimitiveArray };
enum class Primitive : std::uint8_t {
    Bool = 1,
    Byte,
    Char,
    Decimal = 5,
    Double,
    Int16,
    Int32,
    Int64,
    SByte,
    Single,
    TimeSpan,
    DateTime,
    UInt16,
    UInt32,
    UInt64,
    Null,
    Text,
};

// The full names of the types, which other readers of this format look up.
const std::string library = ", mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";
const std::string textName = "[System.String" + library + "]", objectName = "[System.Object" + library + "]";
const std::string dictionaryName = "System.Collections.Generic.Dictionary`2[" + textName + "," + objectName + "]";
const std::string comparerName = "System.Collections.Generic.GenericEqualityComparer`1[" + textName + "]";
const std::string pairName = "System.Collections.Generic.KeyValuePair`2[" + textName + "," + objectName + "]";

class Writer {
public:
    template <class T>
    void Raw(T value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Text(std::string_view text) {
        std::size_t size = text.size();
        for (; size >= 128; size >>= 7) bytes += char(size | 128);
        bytes += char(size);
        bytes += text;
    }
    void ClassHead(std::int32_t id, const std::string& name, std::initializer_list<std::string_view> members) {
        Raw(Record::SystemClassTyped);
        Raw(id);
        Text(name);
        Raw(std::int32_t(members.size()));
        for (std::string_view member : members) Text(member);
    }
    void TextObject(std::string_view text) {
        Raw(Record::Text);
        Raw(nextId++);
        Text(text);
    }
    void Object(const Value& value) {
        auto primitive = [this](Primitive type, auto number) {
            Raw(Record::TypedPrimitive);
            Raw(type);
            Raw(number);
        };
        switch (value.index()) {
            case 0:
                return Raw(Record::Null);
            case 1:
                return primitive(Primitive::Bool, std::uint8_t(std::get<bool>(value)));
            case 2:
                return primitive(Primitive::Int32, std::get<std::int32_t>(value));
            case 3:
                return primitive(Primitive::Int64, std::get<std::int64_t>(value));
            case 4:
                return primitive(Primitive::Single, std::get<float>(value));
            case 5:
                return primitive(Primitive::Double, std::get<double>(value));
            default:
                return TextObject(std::get<std::string>(value));
        }
    }

    std::string bytes;
    std::int32_t nextId = 4;
};

void WritePairs(Writer& out, const Dictionary& dictionary) {
    out.Raw(Record::Array);
    out.Raw(std::int32_t(3));
    out.Raw(std::uint8_t(0));  // an array with one dimension
    out.Raw(std::int32_t(1));
    out.Raw(std::int32_t(dictionary.size()));
    out.Raw(Shape::SystemClass);
    out.Text(pairName);
    // The id of the first pair. The others refer to its description.
    std::int32_t layout = 0;
    for (const auto& [key, value] : dictionary) {
        std::int32_t id = -out.nextId++;
        if (layout == 0) {
            out.ClassHead(layout = id, pairName, {"key", "value"});
            out.Raw(Shape::Text);
            out.Raw(Shape::Object);
        } else {
            out.Raw(Record::ClassWithId);
            out.Raw(id);
            out.Raw(layout);
        }
        out.TextObject(key);
        out.Object(value);
    }
}

struct Node;
using Link = std::shared_ptr<Node>;
struct Node {
    Value value;
    std::vector<std::pair<std::string, Link>> members;
    std::vector<Link> items;
    std::int32_t reference = 0;

    const Node* Member(std::string_view name) const {
        for (auto& [key, link] : members)
            if (key == name) return link.get();
        return nullptr;
    }
};

class Reader {
public:
    explicit Reader(std::string_view bytes) : bytes_(bytes) {}

    const Node* Run() {
        if (Raw<Record>() != Record::Header) Broken();
        std::int32_t root = Raw<std::int32_t>();
        Take(12);
        while (Peek() != Record::End) ReadObject();
        return Resolve(root);
    }
    const Node* Resolve(std::int32_t id) const {
        auto at = objects_.find(id);
        return at == objects_.end() ? nullptr : at->second.get();
    }
    const Node* Resolve(const Node* node) const { return node && node->reference ? Resolve(node->reference) : node; }

private:
    struct MemberType {
        Shape shape = Shape::Object;
        Primitive primitive = Primitive::Null;
    };
    struct Layout {
        std::vector<std::string> names;
        std::vector<MemberType> types;
    };

    [[noreturn]] static void Broken() { throw std::runtime_error("the object stream is broken"); }
    std::string_view Take(std::size_t count) {
        if (count > bytes_.size()) Broken();
        std::string_view taken = bytes_.substr(0, count);
        bytes_.remove_prefix(count);
        return taken;
    }
    template <class T>
    T Raw() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    Record Peek() const {
        if (bytes_.empty()) Broken();
        return Record(bytes_[0]);
    }
    std::int32_t Count() {
        std::int32_t count = Raw<std::int32_t>();
        if (count < 0 || std::size_t(count) > (1u << 24)) Broken();
        return count;
    }
    std::string Text() {
        std::size_t size = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            auto byte = Raw<std::uint8_t>();
            size |= std::size_t(byte & 127) << shift;
            if (byte < 128) return std::string(Take(size));
        }
        Broken();
    }
    Value ReadPrimitive(Primitive type) {
        switch (type) {
            case Primitive::Bool:
                return Raw<std::uint8_t>() != 0;
            case Primitive::Byte:
                return std::int32_t(Raw<std::uint8_t>());
            case Primitive::SByte:
                return std::int32_t(Raw<std::int8_t>());
            case Primitive::Char:
                return std::string(
                    Take(bytes_.empty() ? 1 : Utf8::Encode(Utf8::Decode(bytes_.substr(0, 4))[0]).size()));
            case Primitive::Double:
                return Raw<double>();
            case Primitive::Single:
                return Raw<float>();
            case Primitive::Int16:
                return std::int32_t(Raw<std::int16_t>());
            case Primitive::UInt16:
                return std::int32_t(Raw<std::uint16_t>());
            case Primitive::Int32:
                return Raw<std::int32_t>();
            case Primitive::UInt32:
                return std::int64_t(Raw<std::uint32_t>());
            case Primitive::Int64:
            case Primitive::UInt64:
            case Primitive::TimeSpan:
            case Primitive::DateTime:
                return Raw<std::int64_t>();
            case Primitive::Decimal:
            case Primitive::Text:
                return Text();
            case Primitive::Null:
                return {};
        }
        Broken();
    }
    MemberType ReadTypeDetail(Shape shape) {
        MemberType type{shape, Primitive::Null};
        if (shape == Shape::Primitive || shape == Shape::PrimitiveArray) type.primitive = Raw<Primitive>();
        if (shape == Shape::SystemClass || shape == Shape::Class) Text();
        if (shape == Shape::Class) Take(4);
        return type;
    }
    void ReadLayout(std::int32_t id, bool typed, bool ofLibrary) {
        Layout layout;
        Text();
        for (std::int32_t left = Count(); left > 0; --left) layout.names.push_back(Text());
        layout.types.resize(layout.names.size());
        if (typed) {
            for (MemberType& type : layout.types) type.shape = Raw<Shape>();
            for (MemberType& type : layout.types) type = ReadTypeDetail(type.shape);
        }
        if (ofLibrary) Take(4);
        layouts_[id] = std::move(layout);
    }
    Link Keep(std::int32_t id, Link node) { return objects_[id] = std::move(node); }
    Link ReadMembers(std::int32_t id, std::int32_t layoutId) {
        auto known = layouts_.find(layoutId);
        if (known == layouts_.end()) Broken();
        const Layout layout = known->second;  // a copy, because a broken stream may define the same id again
        Link node = Keep(id, std::make_shared<Node>());
        for (std::size_t i = 0; i < layout.names.size(); ++i)
            node->members.emplace_back(layout.names[i], ReadMember(layout.types[i]));
        return node;
    }
    Link ReadMember(const MemberType& type) {
        if (type.shape != Shape::Primitive) return ReadObject();
        auto node = std::make_shared<Node>();
        node->value = ReadPrimitive(type.primitive);
        return node;
    }
    Link ReadItems(std::int32_t id, std::int32_t count, const MemberType& type) {
        Link node = Keep(id, std::make_shared<Node>());
        while (std::int32_t(node->items.size()) < count) {
            nulls_ = 0;
            node->items.push_back(ReadMember(type));
            for (; nulls_ > 1 && std::int32_t(node->items.size()) < count; --nulls_) node->items.push_back(nullptr);
        }
        return node;
    }
    Link ReadArray() {
        auto id = Raw<std::int32_t>();
        auto kind = Raw<std::uint8_t>();
        std::int32_t rank = Count();
        std::int64_t count = 1;
        if (rank > 8) Broken();
        for (std::int32_t i = 0; i < rank; ++i) count = std::min<std::int64_t>(count * Count(), 1 << 24);
        if (kind >= 3) Take(std::size_t(rank) * 4);
        auto shape = Raw<Shape>();
        return ReadItems(id, std::int32_t(count), ReadTypeDetail(shape));
    }

    // Reads one record. Skips one that only names a library.
    Link ReadObject() {
        if (++depth_ > 200) Broken();
        struct Leave {
            int& depth;
            ~Leave() { --depth; }
        } leave{depth_};
        auto node = std::make_shared<Node>();
        Record record = Raw<Record>();
        switch (record) {
            case Record::Library:
                Take(4), Text();
                return ReadObject();
            case Record::ClassWithId: {
                auto id = Raw<std::int32_t>(), layout = Raw<std::int32_t>();
                if (layouts_.contains(layout)) layouts_[id] = layouts_[layout];
                return ReadMembers(id, layout);
            }
            case Record::SystemClass:
            case Record::Class:
            case Record::SystemClassTyped:
            case Record::ClassTyped: {
                auto id = Raw<std::int32_t>();
                ReadLayout(id, record >= Record::SystemClassTyped,
                           record == Record::Class || record == Record::ClassTyped);
                return ReadMembers(id, id);
            }
            case Record::Text: {
                auto id = Raw<std::int32_t>();
                node->value = Text();
                return Keep(id, node);
            }
            case Record::TypedPrimitive:
                node->value = ReadPrimitive(Raw<Primitive>());
                return node;
            case Record::Reference:
                node->reference = Raw<std::int32_t>();
                return node;
            case Record::Null:
                return nullptr;
            case Record::Nulls256:
                nulls_ = Raw<std::uint8_t>();
                return nullptr;
            case Record::Nulls:
                nulls_ = Count();
                return nullptr;
            case Record::Array:
                return ReadArray();
            case Record::PrimitiveArray:
            case Record::ObjectArray:
            case Record::TextArray: {
                auto id = Raw<std::int32_t>();
                std::int32_t count = Count();
                MemberType type{record == Record::PrimitiveArray ? Shape::Primitive : Shape::Object, Primitive::Null};
                if (record == Record::PrimitiveArray) type.primitive = Raw<Primitive>();
                return ReadItems(id, count, type);
            }
            default:
                Broken();
        }
    }

    std::string_view bytes_;
    std::map<std::int32_t, Link> objects_;
    std::map<std::int32_t, Layout> layouts_;
    std::int32_t nulls_ = 0;
    int depth_ = 0;
};

}  // namespace

std::string Write(const Dictionary& dictionary) {
    Writer out;
    out.Raw(Record::Header);
    for (std::int32_t number : {1, -1, 1, 0}) out.Raw(number);  // id of the root object, no headers, version 1.0
    if (dictionary.empty()) out.ClassHead(1, dictionaryName, {"Version", "Comparer", "HashSize"});
    else out.ClassHead(1, dictionaryName, {"Version", "Comparer", "HashSize", "KeyValuePairs"});
    for (Shape shape : {Shape::Primitive, Shape::SystemClass, Shape::Primitive}) out.Raw(shape);
    if (!dictionary.empty()) out.Raw(Shape::SystemClass);
    out.Raw(Primitive::Int32);
    out.Text(comparerName);
    out.Raw(Primitive::Int32);
    if (!dictionary.empty()) out.Text(pairName + "[]");

    out.Raw(std::int32_t(dictionary.size()));
    out.Raw(Record::Reference);
    out.Raw(std::int32_t(2));
    out.Raw(std::int32_t(dictionary.size()));
    if (!dictionary.empty()) {
        out.Raw(Record::Reference);
        out.Raw(std::int32_t(3));
    }
    out.ClassHead(2, comparerName, {});
    if (!dictionary.empty()) WritePairs(out, dictionary);
    out.Raw(Record::End);
    return std::move(out.bytes);
}

Result<Dictionary> Read(std::string_view bytes) try {
    Reader reader(bytes);
    const Node* root = reader.Run();
    if (!root || !root->Member("HashSize")) return Fail("the object stream holds no dictionary");
    Dictionary dictionary;
    const Node* pairs = reader.Resolve(root->Member("KeyValuePairs"));
    if (!pairs) return dictionary;
    for (const Link& pair : pairs->items) {
        const Node* key = pair ? reader.Resolve(pair->Member("key")) : nullptr;
        const Node* value = pair ? reader.Resolve(pair->Member("value")) : nullptr;
        auto* name = key ? std::get_if<std::string>(&key->value) : nullptr;
        if (name) dictionary[*name] = value ? value->value : Value();
    }
    return dictionary;
} catch (const std::exception& error) {
    return Fail("{}", error.what());
}

}  // namespace ObjectStream
