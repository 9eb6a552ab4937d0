#pragma once

#include "engine/scene/component.h"

namespace Quor {
namespace Detail {

/// Remembers, for one type that is looked up, which component classes are of it.
struct TypeQuery {
    TypeTest Test;
    std::vector<std::optional<bool>> Verdicts;

    template <class T>
    static TypeQuery& Of() {
        static TypeQuery query{IsA<T>};
        return query;
    }

    std::vector<Component*> Run(Inactive inactive);
};

} // namespace Detail

/// The components of all scenes that are a `T`, oldest first. Goes by an index, not by walking the scenes.
template <class T>
std::vector<Ref<T>> FindComponents(Inactive inactive = Inactive::Skip) {
    return CastAll<T>(Detail::TypeQuery::Of<T>().Run(inactive));
}

template <class T>
Ref<T> FindComponent(Inactive inactive = Inactive::Skip) {
    const auto found = Detail::TypeQuery::Of<T>().Run(inactive);
    return found.empty() ? nullptr : Cast<T>(found.front());
}

/// Active nodes only, in the order they were tagged.
std::vector<Ref<Node>> FindNodesWithTag(std::string_view tag);
Ref<Node> FindNodeWithTag(std::string_view tag);

/// An active node of that name. This one does walk the scenes.
Ref<Node> FindNode(std::string_view name);

} // namespace Quor
