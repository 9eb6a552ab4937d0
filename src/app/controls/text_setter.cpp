/*
 * Blanks the label at the start, waits until the texts are ready, and then looks one up by the
 * node's name.
 */
#include "app/controls/text_setter.h"

#include "base/text.h"
#include "engine/async/wait.h"
#include "engine/ui/graphics/text.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(TextSetter);

std::string TextSetter::GetText() const {
    const std::string& name = GetNode()->Name;
    // "Title (1)" gives "Title". Without a bracket `find` returns `npos`, and the whole name is
    // used.
    return TextManager::GetUiText(Trim(name.substr(0, name.find('('))));
}

void TextSetter::SetText() {
    GetComponent<Text>()->SetText(GetText());
}

void TextSetter::Start() {
    ComponentBase::Start();
    SetTextWhenLoaded();
}

Task<> TextSetter::SetTextWhenLoaded() {
    GetComponent<Text>()->SetText({});
    co_await WaitUntil(TextManager::IsTextInitilized);
    SetText();
}

} // namespace Quor
