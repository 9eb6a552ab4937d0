#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Quor::Json {

/// The text is not JSON, or a value is not of the kind asked for.
class ParseError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// One value inside a `Document`, which has to outlive it. Reading it as the wrong kind throws `ParseError`.
class Value {
public:
    bool IsNull() const;
    bool AsBool() const;
    int AsInt32() const;
    std::int64_t AsInt64() const;
    float AsFloat() const;
    std::string_view AsText() const;

    std::size_t ItemCount() const;
    Value Item(std::size_t index) const;

    /// Puts the value of `keys[i]` in `found[i]`. Of a repeated key the last counts; other members are ignored.
    void FindMembers(std::span<const std::string> keys, std::span<std::optional<Value>> found) const;

private:
    friend class Document;
    explicit Value(const void* node) : _node(node) {}

    const void* _node;
};

/// A parsed text. Keys are taken as they are spelled: one that holds an escape sequence matches nothing.
class Document {
public:
    static constexpr int MaxDepth = 64;

    /// Throws `ParseError`.
    explicit Document(std::string text);
    ~Document();

    Value Root() const;

private:
    struct Tree;
    std::unique_ptr<Tree> _tree;
};

/// Builds compact JSON.
class Writer {
public:
    Writer();
    ~Writer();

    void Null();
    void Bool(bool value);
    void Integer(std::int64_t value);
    /// In the shortest form that reads back the same. Throws for a value that is not finite.
    void Float(float value);
    void Text(std::string_view text);

    void BeginArray();
    void EndArray();
    void BeginObject();
    void Key(std::string_view key);
    void EndObject();

    std::string Result() const;

private:
    struct Output;
    std::unique_ptr<Output> _output;
};

} // namespace Quor::Json
