/*
 * Reads a file with the loader that suits its type, be it a template, a picture, a sound or plain
 * text.
 */
#include "framework/assets/asset_kinds.h"

#include "engine/assets/templates.h"
#include "engine/audio/audio_clip.h"
#include "engine/render/pictures/sprite.h"

namespace Quor::Kestrel {

Ref<Node> AssetKind<Node>::Read(const std::string& path) {
    // Cuts four characters, so "ui/menu.xml" is loaded as "ui/menu". The path must end in the
    // extension.
    return Templates::Load(path.substr(0, path.size() - Extension.size()));
}

Shared<Sprite> AssetKind<Sprite>::Read(const std::string& path) {
    return Sprite::Load(path);
}

Shared<AudioClip> AssetKind<AudioClip>::Read(const std::string& path) {
    return Resources::Load<AudioClip>(path);
}

Shared<TextAsset> AssetKind<TextAsset>::Read(const std::string& path) {
    return Share(TextAsset{Content::Read(path)});
}

} // namespace Quor::Kestrel
