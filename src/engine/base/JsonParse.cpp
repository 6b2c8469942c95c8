/*
 * Turns JSON text, or an existing `Json` value, into a tree of `JsonNode`s whose arrays lie in an
 * arena owned by the `JsonDocument`. For text, `Parse` lets Boost's parser drive the `Handler`,
 * which collects finished values bottom-up and leaves the root as the last one on its stack. For a
 * `Json`, `View` walks the value recursively and builds the same kind of nodes, but points at the
 * existing texts instead of copying them. Either way, the nodes are valid only while the document
 * lives.
 */
#include <algorithm>
#include <boost/json/basic_parser_impl.hpp>
#include <charconv>
#include <cstring>
#include <memory_resource>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {

// Everything in the arena is released at once with the document, and no destructors run, so keep
// only trivially destructible types here. Because it sits behind a `unique_ptr`, moving the
// document leaves the node pointers valid.
struct JsonDocument::Memory {
    std::pmr::monotonic_buffer_resource arena;
    explicit Memory(std::size_t guess) : arena(guess) {}

    template <class T>
    T* Keep(const T* from, std::size_t count) {
        // An empty list, object or text therefore has a null pointer and size 0, so readers must
        // go by the size.
        if (count == 0) return nullptr;
        T* to = static_cast<T*>(arena.allocate(count * sizeof(T), alignof(T)));
        std::uninitialized_copy_n(from, count, to);
        return to;
    }
    std::string_view Keep(std::string_view text) { return {Keep(text.data(), text.size()), text.size()}; }
};

// Boost's parser calls these functions for each value. Finished values wait on a stack until the list or object around
// them ends. The standard library reads numbers again, because Boost's own result is slightly off now and then.
struct JsonDocument::Handler {
    // `JsonNode::size` has 32 bits. With these limits the parser reports an error before a count
    // could be cut off in the casts below.
    static constexpr std::size_t max_object_size = UINT32_MAX, max_array_size = UINT32_MAX, max_key_size = UINT32_MAX,
                                 max_string_size = UINT32_MAX;
    using error_code = boost::json::error_code;
    using string_view = boost::json::string_view;

    Memory* memory = nullptr;
    std::vector<JsonNode> values;
    // Names of members whose object hasn't ended yet. They need a stack of their own, because a
    // nested object adds its names before the outer one is finished.
    std::vector<std::string_view> names;
    std::string part;  // a text or name that arrives in several pieces

    void Push(JsonNode::Kind kind, std::int64_t whole = 0) {
        JsonNode node;
        node.kind = kind;
        node.whole = whole;
        values.push_back(node);
    }
    // Returns a copy in the arena, because the input and `part` don't outlive parsing. `part` must
    // be empty again afterwards, or the next text would begin with this one.
    std::string_view Whole(string_view last) {
        if (part.empty()) return memory->Keep(std::string_view(last.data(), last.size()));
        part.append(last.data(), last.size());
        std::string_view text = memory->Keep(std::string_view(part));
        part.clear();
        return text;
    }
    bool Piece(string_view text) { return part.append(text.data(), text.size()), true; }
    bool Number(string_view last) {
        if (!part.empty()) part.append(last.data(), last.size());
        // Without earlier pieces this views the input directly, otherwise `part`, which is why
        // `part` is cleared only at the end.
        std::string_view text = part.empty() ? std::string_view(last.data(), last.size()) : part;
        const char* end = text.data() + text.size();
        std::int64_t whole = 0;
        auto read = std::from_chars(text.data(), end, whole);
        // Whole only if all characters were used and the number fits: 12 stays whole, while 1.5
        // stops at the point and 9223372036854775808 overflows, so both become decimals. -0 does
        // too, because an integer would lose its sign.
        if (read.ptr == end && read.ec == std::errc() && text != "-0") {
            Push(JsonNode::Kind::Whole, whole);
        } else {
            double decimal = 0;
            std::from_chars(text.data(), end, decimal);
            Push(JsonNode::Kind::Decimal);
            values.back().decimal = decimal;
        }
        part.clear();
        return true;
    }

    bool on_document_begin(error_code&) { return true; }
    bool on_document_end(error_code&) { return true; }
    bool on_object_begin(error_code&) { return true; }
    bool on_array_begin(error_code&) { return true; }
    // Inner lists have already shrunk to one node, so the last `count` values are exactly the
    // items. For [1,[2,3]] the stack holds 1, 2, 3; the inner end leaves 1 and a list, and the
    // outer end takes both.
    bool on_array_end(std::size_t count, error_code&) {
        JsonNode node;
        node.kind = JsonNode::Kind::List;
        node.size = std::uint32_t(count);
        node.items = memory->Keep(values.data() + values.size() - count, count);
        values.resize(values.size() - count);
        values.push_back(node);
        return true;
    }
    bool on_object_end(std::size_t count, error_code&) {
        JsonNode node;
        node.kind = JsonNode::Kind::Object;
        node.size = std::uint32_t(count);
        auto* members =
            count ? static_cast<JsonNode::Member*>(memory->arena.allocate(count * sizeof(JsonNode::Member))) : nullptr;
        // Both stacks end with this object's entries in the same order, so equal offsets from
        // their ends belong together. Duplicate names are all kept.
        for (std::size_t i = 0; i < count; ++i)
            new (members + i) JsonNode::Member{names[names.size() - count + i], values[values.size() - count + i]};
        node.members = members;
        names.resize(names.size() - count);
        values.resize(values.size() - count);
        values.push_back(node);
        return true;
    }
    bool on_string_part(string_view text, std::size_t, error_code&) { return Piece(text); }
    bool on_string(string_view last, std::size_t, error_code&) {
        std::string_view text = Whole(last);
        Push(JsonNode::Kind::Text);
        values.back().text = text.data();
        values.back().size = std::uint32_t(text.size());
        return true;
    }
    bool on_key_part(string_view text, std::size_t, error_code&) { return Piece(text); }
    bool on_key(string_view last, std::size_t, error_code&) { return names.push_back(Whole(last)), true; }
    bool on_number_part(string_view text, error_code&) { return Piece(text); }
    bool on_int64(std::int64_t, string_view last, error_code&) { return Number(last); }
    bool on_uint64(std::uint64_t, string_view last, error_code&) { return Number(last); }
    bool on_double(double, string_view last, error_code&) { return Number(last); }
    bool on_bool(bool value, error_code&) { return Push(JsonNode::Kind::Bool, value), true; }
    bool on_null(error_code&) { return Push(JsonNode::Kind::Null), true; }
    bool on_comment_part(string_view, error_code&) { return true; }
    bool on_comment(string_view, error_code&) { return true; }
};

// Defined here, because `unique_ptr` needs the complete `Memory` to destroy it, and the header
// only declares it.
JsonDocument::JsonDocument() = default;
JsonDocument::JsonDocument(JsonDocument&&) noexcept = default;
JsonDocument::~JsonDocument() = default;

Result<JsonDocument> JsonDocument::Parse(std::string_view text) {
    text = Utf8::WithoutMark(text);
    boost::json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = true;
    options.max_depth = 200;
    JsonDocument document;
    // Only the size of the first block; the arena adds more when it is full. A text of 100 bytes
    // starts with 1224.
    document.memory_ = std::make_unique<Memory>(text.size() * 2 + 1024);
    boost::json::basic_parser<Handler> parser(options);
    // Must be set before parsing starts, because the callbacks store through this pointer without
    // checking it.
    parser.handler().memory = document.memory_.get();
    boost::json::error_code error;
    // `false` says that no more text follows, so a value that breaks off is an error rather than a
    // pause.
    std::size_t end = parser.write_some(false, text.data(), text.size(), error);
    // The parser stops after one complete value. Anything left over, as in `{} x`, would otherwise
    // go unnoticed.
    if (!error && end < text.size()) error = boost::json::error::extra_data;
    if (error) {
        auto line = 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(std::min(end, text.size())), '\n');
        // Logged here, because callers that can do without the file don't report the error.
        if (!text.empty()) Log::Debug("Json", "line {}: {}", line, error.message());
        return Fail("line {}: {}", line, error.message());
    }
    // After success, the root is the one value left. The stacks die with the parser, but what the
    // root points to is in the arena.
    document.root_ = parser.handler().values.back();
    return document;
}

JsonDocument::JsonDocument(const Json& json) : memory_(std::make_unique<Memory>(1024)) { root_ = View(json); }

// Children are gathered in a temporary vector first, because viewing them puts their own arrays
// into the arena; then they are copied there as one contiguous block.
JsonNode JsonDocument::View(const Json& json) {
    JsonNode node;
    node.kind = json.Type();
    switch (json.Type()) {
        case Json::Kind::Null:
            break;
        case Json::Kind::Bool:
            node.whole = json.Bool();
            break;
        case Json::Kind::Whole:
            node.whole = json.Long();
            break;
        case Json::Kind::Decimal:
            node.decimal = json.Double();
            break;
        case Json::Kind::Text: {
            const std::string& text = std::get<std::string>(json.value_);
            node.text = text.data();
            node.size = std::uint32_t(text.size());
            break;
        }
        case Json::Kind::List: {
            std::vector<JsonNode> items;
            for (const Json& item : json.Items()) items.push_back(View(item));
            node.items = memory_->Keep(items.data(), items.size());
            node.size = std::uint32_t(items.size());
            break;
        }
        case Json::Kind::Object: {
            std::vector<JsonNode::Member> members;
            for (const auto& [name, value] : json.Members()) members.push_back({name, View(value)});
            node.members = memory_->Keep(members.data(), members.size());
            node.size = std::uint32_t(members.size());
            break;
        }
    }
    return node;
}

}  // namespace engine
