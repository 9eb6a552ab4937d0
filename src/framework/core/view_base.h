#pragma once

#include "framework/core/component_base.h"

#include <any>

namespace Quor::Kestrel {

template <class Data = void>
class ViewBase;

/// Shows a screen or a part of one. Once started, it hears the event bus for as long as it lives.
template <>
class ViewBase<void> : public ComponentBase {
public:
    bool IsRefreshed() const { return _isRefreshed; }

    /// For callers that do not know the view's data type.
    virtual void RefreshAny(const std::any& data) { MarkRefreshed(); }

protected:
    void Start() override;
    void OnDestroy() override;

    void MarkRefreshed() { _isRefreshed = true; }

private:
    bool _isRefreshed = false;
};

/// A view that fills itself from one value.
template <class Data>
class ViewBase : public ViewBase<> {
public:
    virtual void Refresh(const Data& data) { MarkRefreshed(); }

    /// Throws `std::bad_any_cast` for data of another type.
    void RefreshAny(const std::any& data) final { Refresh(std::any_cast<const Data&>(data)); }
};

} // namespace Quor::Kestrel
