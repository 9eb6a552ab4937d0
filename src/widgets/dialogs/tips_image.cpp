/*
 * Fills one page of a tip from a table row. SetData derives text keys from the row's base image
 * name and page, picks colours and font by look index, and puts both texts in place before it
 * hands back the task that downloads the picture. The picture stays hidden until its download has
 * been decoded.
 */
#include "widgets/dialogs/tips_image.h"

#include "base/format.h"
#include "base/text.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "network/api.h"
#include "platform/http/http.h"
#include "rules/text/language_utility.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(TipsImage);

namespace {

/// Empty where the list is too short.
std::string EntryOf(std::string_view list, int index) {
    const std::vector<std::string> entries = Split(list, ';');
    return index < std::ssize(entries) ? entries[index] : "";
}

std::string PictureAddress(const std::string& baseImageName, int page) {
    // Files count pages from 1 while the text keys count from 0: for base name "abc", page 0 uses
    // key "abctop_0" but picture "abc1.png".
    return Format("{0}/webview/tips/{1}/{2}{3}.png", Kestrel::Network::Api::ResourcesHostName,
                  LanguageUtility::GetLanguageCode(), baseImageName, page + 1);
}

} // namespace

TipsImage::TipsImage() = default;

void TipsImage::Initialize() {
    _topText->SetText("");
    _bottomText->SetText("");
}

Task<> TipsImage::SetData(MasterData::TriggerHelp help, int page, int lookIndex) {
    const auto keyOf = [&](const char* side) { return Format("{0}{1}_{2}", help.BaseImageName(), side, page); };
    const auto entry = [&](std::string_view list) { return EntryOf(list, lookIndex); };
    GetNode()->SetActive(true);
    SetText(*_topText, keyOf("top"),
            {entry(help.TopGradientTop()), entry(help.TopGradientBottom()), entry(help.TopFontMaterial())});
    SetText(*_bottomText, keyOf("bottom"),
            {entry(help.BottomGradientTop()), entry(help.BottomGradientBottom()), entry(help.BottomFontMaterial())});
    return SetPageImage(help.BaseImageName(), page);
}

void TipsImage::SetText(Text& text, const std::string& key, const Look& look) const {
    // A missing top colour hides the whole text, which is also how a list too short for the look
    // index ends up.
    const bool isShown = !look.GradientTop.empty();
    text.GetNode()->SetActive(isShown);
    text.SetText(isShown ? TextManager::Get(key) : "");

    const std::optional<Color> top = ParseColor(look.GradientTop);
    const std::optional<Color> bottom = ParseColor(look.GradientBottom);
    // Unless both colours parse, the text keeps the colours it had.
    if (top && bottom) {
        text.SetColor(*top);
        text.ColorBottom = bottom;
    }
    // A font entry that is no number becomes -1 and fails the range test, so size, weight and
    // outline stay unchanged.
    if (const int index = TryParseInt(look.Font).value_or(-1); index >= 0 && index < std::ssize(_fontMaterials)) {
        const FontMaterial& font = _fontMaterials[index];
        text.SetFontSize(font.FontSize);
        text.SetBold(font.Bold);
        text.Outline = font.Outline;
    }
}

Task<> TipsImage::SetPageImage(std::string baseImageName, int page) {
    _tipsImage->GetNode()->SetActive(false);
    const Http::Response response = co_await Http::Get(PictureAddress(baseImageName, page));
    // The component may have been destroyed during the download, so no member may be touched
    // before this test.
    if (IsDestroyed()) {
        co_return;
    }
    if (const Shared<Sprite> picture = response.Failed() ? nullptr : Sprite::Decode(response.Body, response.Url)) {
        _tipsImage->SetSprite(picture);
        _tipsImage->GetNode()->SetActive(true);
    } else if (page == 0) {
        QuorDialogUtility::ShowErrorDialog();
    }
}

} // namespace Quor
