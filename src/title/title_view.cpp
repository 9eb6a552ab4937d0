/*
 * Carries out the display changes that TitlePresenter asks for and decides nothing by itself.
 */
#include "title/title_view.h"

#include "app/application.h"
#include "app/touch/tap_effect_manager.h"
#include "base/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/ui_tweens.h"

namespace Quor {

REGISTER_COMPONENT(TitleView);

void TitleView::Initialize() {
    _versionText->SetText(Format("Ver.{0}", Application::Version));
    TapEffectManager::Instance()->Initialize();
}

// Fades the title and the tagline to full opacity together, in 0.15 seconds.
void TitleView::Appear() {
    constexpr float FadeSeconds = 0.15F;
    Tweens::Fade(this, _title, 1, FadeSeconds);
    Tweens::Fade(this, _tagline, 1, FadeSeconds);
}

void TitleView::SetInteractable(bool isInteractable) {
    _canvasGroup->Interactable = isInteractable;
    // Set on the button as well as on the group, so its own state follows the lock.
    StartButton->Interactable = isInteractable;
}

void TitleView::SetViewUserId(const std::string& viewUserId) {
    // An empty id clears the whole line, so no bare "ID: " is left; "abc" shows as "ID: abc".
    _viewUserIdText->SetText(viewUserId.empty() ? "" : Format("ID: {0}", viewUserId));
}

void TitleView::SetDisplayButton(bool isDisplayComicSiteButton) {
    ComicSiteButton->GetNode()->SetActive(isDisplayComicSiteButton);
}

} // namespace Quor
