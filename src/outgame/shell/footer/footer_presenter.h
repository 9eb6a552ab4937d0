#pragma once

#include "framework/core/presenter_base.h"
#include "framework/core/singleton.h"
#include "framework/core/view_base.h"
#include "outgame/shell/base_home_model.h"

namespace Quor {

class Button;
class FooterModel;
class Image;
class Sprite;

/// Keeps the banners of the running event from one visit of the out-game to the next.
class CacheObjectManager final : public Singleton<CacheObjectManager> {
public:
    Shared<Sprite> EventBanner;
    Shared<Sprite> ShopBanner;
};

/// One button of the footer. Those of the shop and the events can carry a banner, which grows while they are chosen.
class FooterTab final : public Component {
public:
    FooterTab();

    /// An empty picture hides it.
    void SetBanner(Shared<Sprite> picture);
    void SetFrame(bool active);

    Ref<Button> TabButton;
    Ref<Node> OffButtonObject;
    Ref<Node> OnButtonObject;
    OptionalRef<Node> BadgeObject;

private:
    void Start() override;
    void SetExpansion(bool isExpanded);

    OptionalRef<Image> _banner;
    std::vector<Ref<Node>> _frames;
    Vector2 _bannerMovement{30, 10};
    float _magnification = 1.5F;
    FIELDS(TabButton, OffButtonObject, OnButtonObject, BadgeObject, _banner, _frames, _bannerMovement, _magnification)

    bool _isExpansion = false;
};

/// The bar of the five tabs' buttons.
class FooterView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    void SetTapBlock(bool isBlock);

    /// Shows the cached banners, and the frames that go with them while an event runs.
    void SetCacheBanner();
    void SetEventFrame(bool active);

    Ref<FooterTab> Tab(BaseHomeModel::ObjectType type) const { return _tabs.at(static_cast<int>(type)); }

private:
    std::vector<Ref<FooterTab>> _tabs;
    FIELDS(_tabs)
};

/// Joins the footer's buttons to its model.
class FooterPresenter final : public Kestrel::PresenterBase {
public:
    FooterPresenter();
    void Initialize() override;

    void SetBaseHomePresenter(Ref<BaseHomePresenter> presenter);
    void ChangeFooter(BaseHomeModel::ObjectType type);
    void SetTapBlock(bool isBlock) { _view->SetTapBlock(isBlock); }

    Ref<FooterModel> Model() const { return _model; }
    Ref<FooterView> View() const { return _view; }

private:
    void Bind();

    Ref<FooterView> _view;
    Ref<FooterModel> _model;
    FIELDS(_view, _model)

    InitializationGuard _initializing;
};

} // namespace Quor
