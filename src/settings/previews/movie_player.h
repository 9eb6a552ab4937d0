#pragma once

#include "engine/engine.h"

namespace Quor {

class Image;

/// Shows a clip in an image. A clip is a template that holds a camera and loops; it plays on a stage of its own.
class MoviePlayer final : public Component {
public:
    /// From its start, in place of any other. One that cannot be loaded leaves the screen black.
    Task<> Play(std::string address);
    void Stop();

private:
    void OnDisable() override { Stop(); }
    void OnApplicationPause(bool isPaused) override;
    void PutOnStage(Ref<Node> clip);

    Ref<Image> _screen;
    Vector2Int _textureSize;
    FIELDS(_screen, _textureSize)

    Ref<Node> _stage;
    /// Lets a clip that arrives late see that it is no longer wanted.
    int _stopCount = 0;
};

} // namespace Quor
