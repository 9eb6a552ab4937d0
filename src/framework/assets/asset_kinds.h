#pragma once

#include "engine/scene/fields.h"

#include <string>

namespace Quor {

class AudioClip;
class Node;
class Sprite;

/// A file read as it stands, such as a script or a grid.
struct TextAsset {
    std::string Text;
};

namespace Kestrel {

/// How assets of one type are held and read. In general an asset is a `RECORD` in an XML file.
template <class T>
struct AssetKind {
    using Pointer = Shared<T>;
    static constexpr std::string_view Extension = ".xml";
    static Pointer Read(const std::string& path) { return LoadRecord<T>(path); }
};

/// A template: its root is there to be cloned.
template <>
struct AssetKind<Node> {
    using Pointer = Ref<Node>;
    static constexpr std::string_view Extension = ".xml";
    static Pointer Read(const std::string& path);
};

template <>
struct AssetKind<Sprite> {
    using Pointer = Shared<Sprite>;
    static constexpr std::string_view Extension = ".png";
    static Pointer Read(const std::string& path);
};

template <>
struct AssetKind<AudioClip> {
    using Pointer = Shared<AudioClip>;
    static constexpr std::string_view Extension = ".wav";
    static Pointer Read(const std::string& path);
};

template <>
struct AssetKind<TextAsset> {
    using Pointer = Shared<TextAsset>;
    static constexpr std::string_view Extension = ""; ///< Any.
    static Pointer Read(const std::string& path);
};

} // namespace Kestrel

/// `Ref<Node>` for a template and `Shared<T>` for everything else.
template <class T>
using AssetPointer = typename Kestrel::AssetKind<T>::Pointer;

} // namespace Quor
