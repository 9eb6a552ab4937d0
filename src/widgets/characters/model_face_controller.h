#pragma once

#include "engine/scene/component.h"

#include <map>

namespace Quor {

/// Shows one of a model's faces. A face may borrow the mouth of another: its children with "mouth" in their names.
class ModelFaceController final : public Component {
public:
    /// Shows the normal face. A model without one stays as it is.
    void Initialize();
    /// An unknown key gives the normal face. With an empty `mouthKey` the face keeps its own mouth.
    void SetModelFacial(const std::string& facialKey, const std::string& mouthKey = {});
    void SetModelMouch(const std::string& mouthKey);

    /// Where the root bone was at `Initialize`.
    Vector3 FacialPos;

private:
    void CreateFacialList();
    void EnsureInitialized();
    void ReturnBorrowedMouth();
    Ref<Node> FindFace(const std::string& key) const;

    OptionalRef<Node> _angryFace;
    OptionalRef<Node> _badFace;
    OptionalRef<Node> _damageFace;
    OptionalRef<Node> _grinFace;
    OptionalRef<Node> _happyFace;
    OptionalRef<Node> _normalFace;
    OptionalRef<Node> _sadFace;
    OptionalRef<Node> _smileFace;
    OptionalRef<Node> _surprisedFace;
    OptionalRef<Node> _voidFace;
    OptionalRef<Node> _weirdFace;
    OptionalRef<Node> _rootBone;
    FIELDS(_angryFace, _badFace, _damageFace, _grinFace, _happyFace, _normalFace, _sadFace, _smileFace, _surprisedFace,
           _voidFace, _weirdFace, _rootBone)

    std::map<std::string, Ref<Node>> _facialList;
    Ref<Node> _currentFacial;
    /// The parts that a borrowed mouth has hidden, and the face that lends it.
    std::vector<Ref<Node>> _currentMouths;
    Ref<Node> _mouthParent;
    bool _isInitialize = false;
};

} // namespace Quor
