/*
 * Writes a JSON tree to a log as framed, indented lines, and checks that a tree is an object or
 * null. Two functions take turns in the dump: `DumpJson` frames a value and walks its entries, and
 * `DumpEntry` writes one line and returns to `DumpJson` for a nested collection.
 */
#include "purchases/iap/json_utility.h"

#include "framework/utility/dump_log.h"
#include "purchases/iap/value_utility.h"

namespace Quor::QuorIAP {
namespace {

using Json::Tree;

/// In the order of the kinds in `Tree::Value`.
constexpr std::string_view KindNames[] = {"null", "Boolean", "Int64", "Double", "String", "List", "Dictionary"};

/// Empty for null and for a collection.
std::string TextOf(const Tree& tree) {
    return std::visit(
        []<class Kind>(const Kind& value) -> std::string {
            if constexpr (std::is_arithmetic_v<Kind> || TextKind<Kind>) {
                return Format("{0}", value);
            } else {
                return {};
            }
        },
        tree.Value);
}

void DumpEntry(const std::string& label, const Tree& value, const std::string& left, DumpLog& buffer) {
    // A member "a" holding the integer 5 gives "key[a] = [5] Int64", after the indent.
    buffer.Append(Format("{0}  {1} = [{2}] {3}", left, label, TextOf(value), KindNames[value.Value.index()]));
    // A scalar is complete on its own line, while a collection shows only its kind there and needs
    // a frame for its contents.
    if (value.As<Tree::List>() || value.As<Tree::Object>()) {
        JsonUtility::DumpJson(value, left + "    ", buffer);
    }
}

} // namespace

void JsonUtility::DumpJson(const Tree& data, const std::string& left, DumpLog& buffer) {
    // Only the outermost call may pass an empty indent, as it selects the top frame. Nested calls
    // add four spaces each.
    const bool isTop = left.empty();
    buffer.Append(left + (isTop ? "===== START =========================" : "----- start -------------------------"));
    if (const auto* members = data.As<Tree::Object>()) {
        for (const auto& [key, value] : *members) {
            DumpEntry("key[" + key + "]", value, left, buffer);
        }
    } else if (const auto* items = data.As<Tree::List>()) {
        for (int index = 0; const Tree& item : *items) {
            DumpEntry(std::to_string(index++), item, left, buffer);
        }
    } else if (const auto* text = data.As<std::string>()) {
        buffer.Append(Utility::ToDefaultString(*text));
    } else {
        buffer.Append(data.IsNull() ? Utility::NullText : TextOf(data));
    }
    buffer.Append(left + (isTop ? "====== END ========================" : "----- end -------------------------"));
}

Tree JsonUtility::RequireObject(Tree tree) {
    // Null passes, so an empty holder can still be converted.
    if (!tree.IsNull() && !tree.As<Tree::Object>()) {
        throw std::invalid_argument("ToJson: wrong type obj=[" + TextOf(tree) + "]");
    }
    return tree;
}

} // namespace Quor::QuorIAP
