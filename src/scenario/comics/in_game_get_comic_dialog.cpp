#include "scenario/comics/in_game_get_comic_dialog.h"

#include "base/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/ui_tweens.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "protocol/schema/items.h"
#include "rules/text/language_utility.h"
#include "sound/sound_manager.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(InGameGetComicDialogView);

namespace {

/// The notice knows two languages only.
std::string GetComicTitle(const MasterData::Comic& comic) {
    const bool isEnglish = LanguageUtility::GetLanguageCode() == MasterUtility::GetLocalConstString("language_english");
    return isEnglish ? comic.TitleEn() : comic.TitleJa();
}

} // namespace

void InGameGetComicDialogView::SetParameters(Shared<InGameGetComicDialogParameter> param) {
    _tapButton->Interactable = false;
    _overlayDialogGroup->Alpha = 1;
    for (const Ref<CanvasGroup>& group : {_getComicTitleGroup, _comicTitleGroup, _iconGroup, _tapText}) {
        group->Alpha = 0;
    }
    _effect = PlayEffect();
}

Task<> InGameGetComicDialogView::PlayEffect() {
    std::vector<MasterData::Comic> comics = _param->GetComicList;
    std::erase_if(comics, [](const MasterData::Comic& comic) { return !comic.IsValid(); });
    try {
        co_await DoCanvasGroupFade(_getComicTitleGroup, 1);
        for (std::size_t i = 0; i < comics.size(); ++i) {
            if (i > 0) {
                co_await WhenAll({DoCanvasGroupFade(_comicTitleGroup, 0), DoCanvasGroupFade(_iconGroup, 0),
                                  DoCanvasGroupFade(_tapText, 0)});
            }
            co_await PresentComic(comics[i]);
        }
        co_await DoCanvasGroupFade(_overlayDialogGroup, 0);
    } catch (const std::exception& error) {
        Log::Error(std::string("A new comic could not be presented: ") + error.what());
    }
}

Task<> InGameGetComicDialogView::PresentComic(MasterData::Comic comic) {
    _iconView->RefreshIcon(MasterUtility::GetItemComic(comic.Id()).Id(), 1, 0, {}, /*numDisp=*/false);
    _comicTitleText->SetText(GetComicTitle(comic));
    co_await DoCanvasGroupFade(_comicTitleGroup, 1);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatRouletteAbilityGet);
    co_await DoCanvasGroupFade(_iconGroup, 1);
    co_await DoCanvasGroupFade(_tapText, 1);
    _tapButton->Interactable = true;
    co_await _tapButton->OnClick();
    _tapButton->Interactable = false;
}

Task<> InGameGetComicDialogView::DoCanvasGroupFade(Ref<CanvasGroup> group, float endValue) {
    return Tweens::Fade(this, group, endValue, _effectTime).SetUnscaled();
}

} // namespace Quor
