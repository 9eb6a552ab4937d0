/*
 * Shows one face node of a model at a time and can lend it the mouth of another. For a borrowed
 * mouth the lending face is switched on with its mouth parts alone, while the current face hides
 * its own. _mouthParent and _currentMouths remember these changes, and ReturnBorrowedMouth undoes
 * them before the next one.
 */
#include "widgets/characters/model_face_controller.h"

#include "base/text.h"
#include "framework/extensions/transform_extensions.h"

namespace Quor {
namespace {

using TransformExtension::GetChildren;

bool IsMouth(Ref<Node> part) {
    return Contains(part->Name, "mouth");
}

} // namespace

REGISTER_COMPONENT(ModelFaceController);

void ModelFaceController::Initialize() {
    // Without a normal face the controller stays uninitialized, and requests for a face change
    // nothing.
    if (!_normalFace) {
        return;
    }
    CreateFacialList();
    for (const auto& [key, face] : _facialList) {
        face->SetActive(face == _normalFace);
    }
    _currentFacial = _normalFace;
    if (_rootBone) {
        FacialPos = _rootBone->Position();
    }
    _isInitialize = true;
}

void ModelFaceController::CreateFacialList() {
    _facialList = {
        {"angry", _angryFace},         {"bad", _badFace},       {"damage", _damageFace}, {"grin", _grinFace},
        {"happy", _happyFace},         {"normal", _normalFace}, {"sad", _sadFace},       {"smile", _smileFace},
        {"surprised", _surprisedFace}, {"void", _voidFace},     {"weird", _weirdFace},
    };
    // Drops faces that the model lacks, so FindFace treats them like unknown keys.
    std::erase_if(_facialList, [](const auto& entry) { return !entry.second; });
}

void ModelFaceController::SetModelFacial(const std::string& facialKey, const std::string& mouthKey) {
    EnsureInitialized();
    // Must come before the face changes, since the hidden mouth parts belong to the old one.
    ReturnBorrowedMouth();
    if (!_isInitialize) {
        return;
    }
    _currentFacial->SetActive(false);
    const Ref<Node> face = FindFace(facialKey);
    _currentFacial = face ? face : _normalFace;
    SetModelMouch(mouthKey);
    _currentFacial->SetActive(true);
}

void ModelFaceController::SetModelMouch(const std::string& mouthKey) {
    EnsureInitialized();
    const Ref<Node> lender = FindFace(mouthKey);
    // An unknown key, or an empty list, leaves the mouth as it is.
    if (!lender) {
        return;
    }
    ReturnBorrowedMouth();
    // The face has just got its own mouth back, so nothing needs lending.
    if (lender == _currentFacial) {
        return;
    }
    _mouthParent = lender;
    // For a "sad" face with a "happy" mouth, the happy node shows its mouth and the sad node
    // everything else.
    for (const Ref<Node>& part : GetChildren(lender)) {
        part->SetActive(IsMouth(part));
    }
    for (const Ref<Node>& part : GetChildren(_currentFacial)) {
        if (IsMouth(part)) {
            part->SetActive(false);
            _currentMouths.push_back(part);
        }
    }
    lender->SetActive(true);
}

void ModelFaceController::ReturnBorrowedMouth() {
    for (const Ref<Node>& part : std::exchange(_currentMouths, {})) {
        part->SetActive(true);
    }
    if (const Ref<Node> lender = std::exchange(_mouthParent, nullptr)) {
        // Restores the lender's hidden parts, so it is complete when it is next shown as a face.
        for (const Ref<Node>& part : GetChildren(lender)) {
            part->SetActive(true);
        }
        lender->SetActive(false);
    }
}

void ModelFaceController::EnsureInitialized() {
    if (!_isInitialize) {
        Initialize();
    }
}

Ref<Node> ModelFaceController::FindFace(const std::string& key) const {
    const auto found = _facialList.find(key);
    return found == _facialList.end() ? nullptr : found->second;
}

} // namespace Quor
