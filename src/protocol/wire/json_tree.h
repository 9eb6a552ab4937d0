#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Quor::Json {

/// JSON of any shape, as a value that can be looked through and built up. It starts out null.
struct Tree {
    struct Member;
    using List = std::vector<Tree>;
    using Object = std::vector<Member>;

    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Object> Value;

    /// Null for a text that is not JSON, or is nested deeper than a `Document` may be.
    static Tree Decode(std::string_view text);

    bool IsNull() const { return Value.index() == 0; }
    /// These two give null for a value of another kind, and for a missing member.
    template <class Kind>
    const Kind* As() const {
        return std::get_if<Kind>(&Value);
    }
    const Tree* Find(std::string_view key) const;

    bool operator==(const Tree&) const;
};

struct Tree::Member {
    std::string Key;
    Tree Value;

    bool operator==(const Member&) const = default;
};

} // namespace Quor::Json
