/*
 * Wraps RapidJSON so that its types stay out of the header. `Document` parses the text in place
 * through `TreeBuilder` and owns both text and tree; a `Value` is a bare pointer to a node and is
 * usable only while its document lives. Accessors check a node's kind before they read it and
 * throw `ParseError` on a mismatch. `Writer` sends its calls to a RapidJSON writer, which places
 * the commas and colons itself.
 */
#include "protocol/wire/json.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <array>
#include <charconv>
#include <cmath>

namespace Quor::Json {
namespace {

using rapidjson::SizeType;

const rapidjson::Value& NodeOf(const void* node) {
    return *static_cast<const rapidjson::Value*>(node);
}

void Expect(bool isThatKind, const char* kind) {
    if (!isThatKind) [[unlikely]] {
        throw ParseError(std::string("expected ") + kind);
    }
}

std::string_view TextOf(const rapidjson::Value& node) {
    return {node.GetString(), node.GetStringLength()};
}

/// A type of our own, because the parser works on a private copy of its own streams and so hides its position.
struct Input : rapidjson::InsituStringStream {
    using GenericInsituStringStream::GenericInsituStringStream;
};

/// Passes the parser's events on to the tree, bounding the depth and blanking keys that were spelled with escapes.
class TreeBuilder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, TreeBuilder> {
public:
    TreeBuilder(rapidjson::Document& tree, const Input& input) : _tree(tree), _input(input) {}

    bool Null() { return _tree.Null(); }
    bool Bool(bool value) { return _tree.Bool(value); }
    bool Int(int value) { return _tree.Int(value); }
    bool Uint(unsigned value) { return _tree.Uint(value); }
    bool Int64(std::int64_t value) { return _tree.Int64(value); }
    bool Uint64(std::uint64_t value) { return _tree.Uint64(value); }
    bool Double(double value) { return _tree.Double(value); }
    bool String(const char* text, SizeType length, bool copy) { return _tree.String(text, length, copy); }

    bool Key(const char* text, SizeType length, bool copy) {
        // Text is unescaped in place, so a key with an escape ends short of its closing quotation mark.
        const bool isLiteral = text + length + 1 == _input.src_;
        return _tree.Key(text, isLiteral ? length : 0, copy);
    }

    bool StartObject() { return Descend() && _tree.StartObject(); }
    bool StartArray() { return Descend() && _tree.StartArray(); }

    // Leaving a container gives its level back, so siblings do not add up: [[],[]] never goes
    // deeper than 2.
    bool EndObject(SizeType count) {
        --_depth;
        return _tree.EndObject(count);
    }

    bool EndArray(SizeType count) {
        --_depth;
        return _tree.EndArray(count);
    }

private:
    // Returning false makes the parser stop with a termination error, which the `Document`
    // constructor reports as nesting that is too deep.
    bool Descend() { return ++_depth <= Document::MaxDepth; }

    rapidjson::Document& _tree;
    const Input& _input;
    int _depth = 0;
};

/// Keys nearly always arrive in order, so the search starts at `likeliest`.
std::optional<std::size_t> FindKey(std::span<const std::string> keys, std::string_view key, std::size_t likeliest) {
    if (likeliest < keys.size() && keys[likeliest] == key) {
        return likeliest;
    }
    for (std::size_t index = 0; index < keys.size(); ++index) {
        if (keys[index] == key) {
            return index;
        }
    }
    return std::nullopt;
}

} // namespace

bool Value::IsNull() const {
    return NodeOf(_node).IsNull();
}

bool Value::AsBool() const {
    Expect(NodeOf(_node).IsBool(), "true or false");
    return NodeOf(_node).GetBool();
}

// Nothing is rounded or cut off: 1.0 and 3000000000 are both refused.
int Value::AsInt32() const {
    Expect(NodeOf(_node).IsInt(), "a 32-bit integer");
    return NodeOf(_node).GetInt();
}

std::int64_t Value::AsInt64() const {
    Expect(NodeOf(_node).IsInt64(), "a 64-bit integer");
    return NodeOf(_node).GetInt64();
}

float Value::AsFloat() const {
    Expect(NodeOf(_node).IsNumber(), "a number");
    // A number such as 1e39 fits a double but becomes infinite as a float, so the check follows
    // the conversion.
    const float number = NodeOf(_node).GetFloat();
    Expect(std::isfinite(number), "a number within single precision");
    return number;
}

// The view points into the document's text and must not outlive it.
std::string_view Value::AsText() const {
    Expect(NodeOf(_node).IsString(), "a string");
    return TextOf(NodeOf(_node));
}

std::size_t Value::ItemCount() const {
    Expect(NodeOf(_node).IsArray(), "an array");
    return NodeOf(_node).Size();
}

Value Value::Item(std::size_t index) const {
    Expect(index < ItemCount(), "a longer array");
    return Value(&NodeOf(_node)[static_cast<SizeType>(index)]);
}

// `found` needs a slot for every key, and slots of absent keys stay as they were. With keys a, b,
// c and members a, x, c, the unknown x leaves `next` at 1, and c is then found by the full search.
// If a key is repeated, its last value wins.
void Value::FindMembers(std::span<const std::string> keys, std::span<std::optional<Value>> found) const {
    Expect(NodeOf(_node).IsObject(), "an object");
    std::size_t next = 0;
    for (const auto& member : NodeOf(_node).GetObject()) {
        if (const auto index = FindKey(keys, TextOf(member.name), next)) {
            found[*index] = Value(&member.value);
            next = *index + 1;
        }
    }
}

struct Document::Tree {
    std::string text; ///< The strings of `root` point into it.
    rapidjson::Document root;
};

Document::Document(std::string text) : _tree(std::make_unique<Tree>(std::move(text))) {
    // The tree will point into `text`, so the string has already been moved to its final place on
    // the heap.
    Input input(_tree->text.data());
    rapidjson::ParseResult result;
    auto parse = [&](rapidjson::Document& root) {
        TreeBuilder builder(root, input);
        result = rapidjson::Reader().Parse<rapidjson::kParseInsituFlag>(input, builder);
        return !result.IsError();
    };
    // `Populate` does not hand back the parse result, so the lambda stores it in `result`. When
    // the lambda returns false, the root stays null.
    _tree->root.Populate(parse);

    Expect(result.Code() != rapidjson::kParseErrorTermination, "shallower nesting");
    if (result.IsError()) {
        throw ParseError("at byte " + std::to_string(result.Offset()) + ": " + GetParseError_En(result.Code()));
    }
    // The parser takes a zero byte for the end.
    Expect(input.Tell() == _tree->text.size(), "the end of the text");
}

Document::~Document() = default;

// The cast to the base class comes first, because `NodeOf` turns the untyped pointer back into
// exactly that type.
Value Document::Root() const {
    return Value(static_cast<const rapidjson::Value*>(&_tree->root));
}

struct Writer::Output {
    rapidjson::StringBuffer buffer;
    // Declared after `buffer`, since it is constructed from it.
    rapidjson::Writer<rapidjson::StringBuffer> writer{buffer};
};

Writer::Writer() : _output(std::make_unique<Output>()) {}

Writer::~Writer() = default;

void Writer::Null() {
    _output->writer.Null();
}

void Writer::Bool(bool value) {
    _output->writer.Bool(value);
}

void Writer::Integer(std::int64_t value) {
    _output->writer.Int64(value);
}

void Writer::Float(float value) {
    if (!std::isfinite(value)) {
        throw std::invalid_argument("JSON has no form for a number that is not finite");
    }
    constexpr std::size_t LongestFloat = 24;
    std::array<char, LongestFloat> digits{};
    const char* end = std::to_chars(digits.begin(), digits.end(), value).ptr;
    _output->writer.RawValue(digits.data(), static_cast<std::size_t>(end - digits.data()), rapidjson::kNumberType);
}

// An empty view may hold a null pointer, which RapidJSON does not accept for a string.
void Writer::Text(std::string_view text) {
    _output->writer.String(text.empty() ? "" : text.data(), static_cast<SizeType>(text.size()));
}

void Writer::BeginArray() {
    _output->writer.StartArray();
}

void Writer::EndArray() {
    _output->writer.EndArray();
}

void Writer::BeginObject() {
    _output->writer.StartObject();
}

// Inside an object the writer tells keys from values by their turn, so each key must be followed
// by exactly one value.
void Writer::Key(std::string_view key) {
    Text(key);
}

void Writer::EndObject() {
    _output->writer.EndObject();
}

std::string Writer::Result() const {
    return {_output->buffer.GetString(), _output->buffer.GetSize()};
}

} // namespace Quor::Json
