/*
 * Keeps the registry of component classes, answers casts and inheritance questions about them, and
 * runs the component's side of enabling, routines and update hooks. Classes enter the registry by
 * name during static initialisation and are looked up there later. Whatever concerns the scene as
 * a whole, such as activity, destruction and hook lists, is passed on to `SceneGraph`.
 */
#include "engine/scene/component.h"

#include "engine/scene/scene_graph.h"

#include <algorithm>
#include <array>
#include <cxxabi.h>
#include <map>

namespace Quor {
namespace {

std::map<std::string, const ComponentType*, std::less<>>& RegisteredTypes() {
    // Created on first use, because registrations run during static initialisation, in no fixed
    // order between source files.
    static std::map<std::string, const ComponentType*, std::less<>> types;
    return types;
}

/// Asks the type information, so that no instance is needed.
bool IsOrDerivesFrom(const std::type_info& type, const std::type_info& base) {
    if (type == base) {
        return true;
    }
    // The ABI describes a class with a single plain base by one type and other derived classes by
    // another. A class without bases is neither, which ends the search with false.
    if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
        return IsOrDerivesFrom(*single->__base_type, base);
    }
    const auto* multiple = dynamic_cast<const abi::__vmi_class_type_info*>(&type);
    return multiple && std::any_of(multiple->__base_info, multiple->__base_info + multiple->__base_count,
                                   [&](const auto& parent) { return IsOrDerivesFrom(*parent.__base_type, base); });
}

} // namespace

// Objects of the same dynamic class have the same layout, so the distance from the object to the
// cast's result can be reused for all of them. The table has a fixed size: when two questions
// share a slot, the later one replaces the earlier, which costs another cast but does not change
// an answer.
void* RememberedCast(Object* object, Caster cast) {
    struct Answer {
        const std::type_info* Class = nullptr;
        Caster Cast = nullptr;
        /// From the object to what was asked for.
        std::optional<std::ptrdiff_t> Offset;
    };
    static std::array<Answer, 4096> answers;
    if (!object) {
        return nullptr;
    }
    const std::type_info* const type = &typeid(*object);
    const std::size_t hash =
        (reinterpret_cast<std::uintptr_t>(type) >> 3) ^ (reinterpret_cast<std::uintptr_t>(cast) >> 4);
    Answer& answer = answers[hash % answers.size()];
    auto* const start = reinterpret_cast<std::byte*>(object);
    if (answer.Class != type || answer.Cast != cast) {
        void* const found = cast(object);
        // A failed cast is remembered as well, as an answer without an offset.
        answer = {type, cast, found ? std::optional(static_cast<std::byte*>(found) - start) : std::nullopt};
    }
    return answer.Offset ? start + *answer.Offset : nullptr;
}

bool ComponentType::DerivesFrom(const ComponentType& base) const {
    return IsOrDerivesFrom(*Class, *base.Class);
}

const ComponentType* ComponentType::Find(std::string_view name) {
    const auto found = RegisteredTypes().find(name);
    return found == RegisteredTypes().end() ? nullptr : found->second;
}

bool ComponentType::Register(std::string_view name, const ComponentType& type) {
    // `emplace` leaves the first entry in place. An exception during static initialisation ends
    // the program, so a duplicate name shows at startup.
    if (!RegisteredTypes().emplace(name, &type).second) {
        throw std::logic_error("two components are registered as " + std::string(name));
    }
    return true;
}

Component::Component() {
    Lifetimes::Manage(*this);
}

void Component::SetEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    if (!IsDestroyed()) {
        SceneGraph::RefreshActivity(*this);
    }
}

void Component::DestroyComponent() {
    SceneGraph::QueueDestroy(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    const RoutineHandle handle = routine.Handle();
    // On a doomed component the routine is not started, but the caller still gets a handle.
    if (!_isDoomed) {
        if (_routines.size() == _routines.capacity()) {
            // Finished routines are swept out only when the vector is full. If 3 of 8 are done, 5
            // stay and room is made for 10, so sweeps remain rare compared with starts.
            std::erase_if(_routines, [](const RoutineHandle& hosted) { return hosted.IsDone(); });
            _routines.reserve(2 * _routines.size());
        }
        // Listed before it starts, so that a call to `StopAllRoutines` during its first step finds
        // it too.
        _routines.push_back(handle);
        routine.Start();
    }
    return handle;
}

void Component::StopAllRoutines() {
    // The list is emptied first, so that the loop runs over its own vector even if stopping a
    // routine changes `_routines`.
    for (const RoutineHandle& routine : std::exchange(_routines, {})) {
        routine.Stop();
    }
}

FieldList Component::Fields() {
    FieldList list;
    if (_lastFieldLink) {
        _lastFieldLink->AppendTo(list, *this);
    }
    return list;
}

void Component::WatchPose() {
    SceneGraph::WatchPose(*_node);
}

void Component::FixedUpdate() {
    SceneGraph::DropFromHook(*this, SceneGraph::Hook::FixedUpdate);
}

void Component::Update() {
    SceneGraph::DropFromHook(*this, SceneGraph::Hook::Update);
}

void Component::LateUpdate() {
    SceneGraph::DropFromHook(*this, SceneGraph::Hook::LateUpdate);
}

// Finds the counterpart by position, so the copy must hold its components in the same order as the
// original. `at` throws if the copy has none at that position.
Ref<Component> Detail::CounterpartIn(const Node& copy, const Component& original) {
    const auto& siblings = original.GetNode()->Components();
    return copy.Components().at(std::ranges::find(siblings, &original) - siblings.begin());
}

} // namespace Quor
