/*
 * Looks up components by type and nodes by tag or name. Components are filed in one list per
 * concrete class, so a type query tests one member of a list and then takes or skips that list
 * whole. Tags have their own map, while a name is found by walking active nodes. The lists hold
 * plain pointers, so whatever leaves must be removed from them.
 */
#include "engine/scene/lookup.h"

#include "engine/scene/scene_graph.h"
#include "engine/scene/scenes.h"

#include <algorithm>
#include <map>
#include <unordered_map>
#include <unordered_set>

namespace Quor {
namespace {

/// The live components, one list for each class.
std::vector<std::vector<Component*>> classLists;
// An index into classLists. It stays fixed, and emptied lists are kept, because each TypeQuery
// files its verdicts under the same index.
std::unordered_map<const ComponentType*, std::size_t> listOfClass;
std::map<std::string, std::vector<Node*>, std::less<>> taggedNodes;

// Goes depth first, a node before its children. An inactive node ends the search of its whole
// branch.
Node* FindActiveNode(Node& node, std::string_view name) {
    if (!node.IsActiveInHierarchy()) {
        return nullptr;
    }
    if (node.Name == name) {
        return &node;
    }
    for (Node* child : node.Children()) {
        if (Node* found = FindActiveNode(*child, name)) {
            return found;
        }
    }
    return nullptr;
}

} // namespace

void SceneIndex::Add(Component& component) {
    const auto [entry, isNewClass] = listOfClass.try_emplace(&component.GetType(), classLists.size());
    if (isNewClass) {
        classLists.emplace_back();
    }
    classLists[entry->second].push_back(&component);
}

void SceneIndex::Remove(const std::vector<Component*>& components) {
    const std::unordered_set<Component*> leaving(components.begin(), components.end());
    std::unordered_set<const ComponentType*> swept;
    for (Component* component : components) {
        const auto entry = listOfClass.find(&component->GetType());
        // Sweeps a class once, however many of its components leave. Erasing keeps the order that
        // Run's merge relies on.
        if (entry != listOfClass.end() && swept.insert(entry->first).second) {
            std::erase_if(classLists[entry->second], [&](Component* listed) { return leaving.contains(listed); });
        }
    }
}

void SceneIndex::AddTag(Node& node) {
    if (!node.Tag().empty() && !node.IsTemplate()) {
        taggedNodes[node.Tag()].push_back(&node);
    }
}

void SceneIndex::RemoveTag(Node& node) {
    if (!node.Tag().empty()) {
        std::erase(taggedNodes[node.Tag()], &node);
    }
}

std::vector<Component*> Detail::TypeQuery::Run(Inactive inactive) {
    // Classes filed since the last run get an empty verdict here, while earlier verdicts stay
    // valid.
    Verdicts.resize(classLists.size());
    std::vector<Component*> found;
    for (std::size_t i = 0; i < classLists.size(); ++i) {
        if (classLists[i].empty()) {
            continue;
        }
        if (!Verdicts[i]) {
            Verdicts[i] = Test(classLists[i].front());
        }
        if (*Verdicts[i]) {
            // Marks where the sorted earlier finds end: 2 7 followed by 3 9 merges into 2 3 7 9.
            const auto knownCount = std::ssize(found);
            std::ranges::copy_if(classLists[i], std::back_inserter(found), [&](const Component* component) {
                return inactive == Inactive::Include || component->GetNode()->IsActiveInHierarchy();
            });
            // Each list is in order of creation.
            std::ranges::inplace_merge(found, found.begin() + knownCount, {}, &Component::InstanceId);
        }
    }
    return found;
}

std::vector<Ref<Node>> FindNodesWithTag(std::string_view tag) {
    std::vector<Ref<Node>> found;
    if (const auto entry = taggedNodes.find(tag); entry != taggedNodes.end()) {
        found.reserve(entry->second.size());
        std::ranges::copy_if(entry->second, std::back_inserter(found), &Node::IsActiveInHierarchy);
    }
    return found;
}

Ref<Node> FindNodeWithTag(std::string_view tag) {
    const auto found = FindNodesWithTag(tag);
    return found.empty() ? nullptr : found.front();
}

Ref<Node> FindNode(std::string_view name) {
    // The persistent scene is searched last, so a match in a loaded scene wins.
    auto scenes = Scenes::Loaded();
    scenes.push_back(Scenes::Persistent());
    for (const Ref<Node>& scene : scenes) {
        for (Node* top : scene->Children()) {
            if (Node* found = FindActiveNode(*top, name)) {
                return found;
            }
        }
    }
    return nullptr;
}

} // namespace Quor
