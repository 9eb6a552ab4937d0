/*
 * Turns JSON text into a Tree that owns its data, and looks members up in it. RapidJSON parses the
 * text first, then Convert copies the parsed nodes into Tree values, one call per nesting level.
 * Bad syntax and excessive depth both end as a null Tree, so a caller of Decode cannot tell either
 * from the text "null".
 */
#include "protocol/wire/json_tree.h"

#include "protocol/wire/json.h"

#include <rapidjson/document.h>

#include <algorithm>

namespace Quor::Json {
namespace {

std::string ReadText(const rapidjson::Value& node) {
    // The length is passed along so that a string holding a NUL character is copied whole.
    return {node.GetString(), node.GetStringLength()};
}

Tree Convert(const rapidjson::Value& node, int depth) {
    // The root has depth 0, so a value at depth 64 still passes and one at 65 throws. This bounds
    // the recursion.
    if (depth > Document::MaxDepth) {
        throw ParseError("expected shallower nesting");
    }
    switch (node.GetType()) {
    case rapidjson::kNullType:
        return {};
    case rapidjson::kFalseType:
    case rapidjson::kTrueType:
        return {node.GetBool()};
    case rapidjson::kNumberType:
        // Whole numbers that fit 64 signed bits stay exact; 1.5, 1.0 and larger integers become
        // doubles.
        return node.IsInt64() ? Tree{node.GetInt64()} : Tree{node.GetDouble()};
    case rapidjson::kStringType:
        return {ReadText(node)};
    case rapidjson::kArrayType: {
        Tree::List items;
        for (const auto& item : node.GetArray()) {
            items.push_back(Convert(item, depth + 1));
        }
        return {std::move(items)};
    }
    case rapidjson::kObjectType: {
        Tree::Object members;
        for (const auto& member : node.GetObject()) {
            // Repeated keys are all kept, in text order; Find relies on that order.
            members.push_back({ReadText(member.name), Convert(member.value, depth + 1)});
        }
        return {std::move(members)};
    }
    }
}

} // namespace

Tree Tree::Decode(std::string_view text) {
    rapidjson::Document document;
    // The copy supplies the terminator that a string_view may lack. The iterative parser keeps
    // deep nesting off the call stack until Convert can refuse it.
    document.Parse<rapidjson::kParseIterativeFlag>(std::string(text).c_str());
    try {
        return document.HasParseError() ? Tree() : Convert(document, 0);
    } catch (const ParseError&) {
        return {};
    }
}

const Tree* Tree::Find(std::string_view key) const {
    const Object* members = As<Object>();
    if (!members) {
        return nullptr;
    }
    // Searching from the back makes the last of repeated keys count.
    const auto last = std::ranges::find(members->rbegin(), members->rend(), key, &Member::Key);
    return last != members->rend() ? &last->Value : nullptr;
}

// Defaulted here because comparing the lists needs Member to be complete. Member order counts, and
// an integer 1 differs from a double 1.0.
bool Tree::operator==(const Tree&) const = default;

} // namespace Quor::Json
