#pragma once

#include "framework/core/component_base.h"

#include <string>

namespace Quor {

/// Gives the text on its node the interface text that the node is named after.
class TextSetter final : public Kestrel::ComponentBase {
public:
    std::string GetText() const;
    void SetText();

private:
    void Start() override;
    Task<> SetTextWhenLoaded();
};

} // namespace Quor
