/*
 * Declares the header as a view that owns the widgets and a presenter that ties them to a
 * HeaderModel. Other code works through the presenter, which forwards tap blocking to the view and
 * hands out the model.
 */
#pragma once

#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class HeaderModel;
class Image;
class Text;

/// The bar over every tab: level, action points and currencies.
class HeaderView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    // Switches the three buttons together. Their click streams stay subscribed, so lifting the
    // block needs no new binding.
    void SetTapBlock(bool isBlock);

    // Also switches the mark for the level limit on or off, so it stays right if the level
    // changes.
    void SetPLv(int level);
    void SetPLvExp(int exp, int nextLevelExp, int nowLevelExp, int level);
    /// The count-down shows only while points are missing.
    void SetActionPoint(int actionPoint, int maxActionPoint);
    // Writes the text only; whether it is visible is decided by SetActionPoint.
    void SetActionPointRecoveryTime(int minute, int second);
    void SetAllCrystal(int allCrystal);
    void SetUserGold(int gold);

    Stream<> OnClickActionPointButton() const;
    Stream<> OnClickGoldButton() const;
    Stream<> OnClickCrystalButton() const;

private:
    Ref<Text> _pLvText;
    Ref<Node> _pLvMaxObject;
    Ref<Image> _pLvGauge;
    Ref<Button> _actionPointButton;
    Ref<Button> _goldButton;
    Ref<Button> _crystalButton;
    Ref<Text> _actionPointText;
    Ref<Text> _actionPointRecoveryTimeText;
    Ref<Text> _allCrystalText;
    Ref<Text> _userGoldText;
    FIELDS(_pLvText, _pLvMaxObject, _pLvGauge, _actionPointButton, _goldButton, _crystalButton, _actionPointText,
           _actionPointRecoveryTimeText, _allCrystalText, _userGoldText)

    InitializationGuard _initializing;
};

/// Keeps the header's view in step with its model.
class HeaderPresenter final : public Kestrel::PresenterBase {
public:
    // Defined in the source file, where HeaderModel is a complete type.
    HeaderPresenter();
    void Initialize() override;
    void SetTapBlock(bool isBlock) { _view->SetTapBlock(isBlock); }
    Ref<HeaderModel> Model() const { return _model; }

private:
    // Carries on after Initialize has returned, until the model is ready.
    Task<> BindWhenReady();

    Ref<HeaderView> _view;
    Ref<HeaderModel> _model;
    FIELDS(_view, _model)

    InitializationGuard _initializing;
};

} // namespace Quor
