#pragma once

#include "engine/assets/content.h"
#include "engine/scene/component.h"

/// Trees of nodes described in XML, by content path without the ending: "ui/dialogs/question".
namespace Quor::Templates {

/// Whether it came with the game.
bool IsShipped(std::string_view path);

/// The template's root, read once and there to be cloned. Throws `ContentError` with file, line and cause.
Ref<Node> Load(std::string_view path);

[[noreturn]] void ThrowMissingComponent(std::string_view path, const std::type_info& type);

/// The component of the template's root.
template <class T>
Ref<T> Load(std::string_view path) {
    const Ref<T> component = Load(path)->GetComponent<T>();
    if (!component) {
        ThrowMissingComponent(path, typeid(T));
    }
    return component;
}

/// Clones the template. Without a parent the copy goes to the top of the active scene.
Ref<Node> Spawn(std::string_view path, Ref<Node> parent = nullptr);

template <class T>
Ref<T> Spawn(std::string_view path, Ref<Node> parent = nullptr) {
    return Clone(Load<T>(path), parent);
}

/// What "@name" stands for.
std::string ThemeText(std::string_view name);

template <class T>
T ThemeValue(std::string_view name) {
    T value{};
    if (!ParseField(ThemeText(name), value)) {
        throw ContentError("the theme's \"" + std::string(name) + "\" is of another type");
    }
    return value;
}

/// Templates from bundles are read anew the next time.
void ForgetDownloaded();
void Reset();

} // namespace Quor::Templates
