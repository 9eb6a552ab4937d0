/*
 * Fills a fixed set of slots with one page of the master data's comics, and shows each as locked,
 * new or read according to a map built from the store. Initialize has to create the slots before
 * SetParameters, which passes their number to the pager. A page change redraws the slots. Reading
 * a comic, whether by choosing its cover or by turning to it in the reader, marks it in the map,
 * reports it through the parameter's callback and redraws them.
 */
#include "scenario/comics/comic_select_dialog.h"

#include "app/assets/icon_loader.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/resources.h"
#include "masterdata/system_voice.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"
#include "scenario/comics/comic_contents_dialog.h"
#include "scenario/comics/comic_extension.h"
#include "scenario/library/scenario_area.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(ComicSelectDialogListItemView);
REGISTER_COMPONENT(ComicSelectDialogView);

void ComicSelectDialogListItemView::Initialize(const MasterData::Comic& comic, bool isOwned, bool isAlready) {
    _comic = comic;
    _storyNumber->SetText(TextManager::Format("comic_number_format", comic.Number()));
    // A comic that is not owned shows a general text, so its title is not given away.
    _storyTitle->SetText(isOwned ? ComicExtension::GetComicTitle(comic) : TextManager::Get("story_title_N0_pre"));
    _selectButton->Interactable = isOwned;
    _lockMask->SetActive(!isOwned);
    _newBadgeObject->SetActive(isOwned && !isAlready);

    const MasterData::Item item = MasterUtility::GetItemComic(comic.Id());
    const bool showsCover = isOwned && item.IsValid();
    _coverImage->GetNode()->SetActive(showsCover);
    if (showsCover) {
        GameManager::IconLoader().LoadItemIcon(_coverImage, item.Id());
    }
}

Stream<MasterData::Comic> ComicSelectDialogListItemView::OnSelect() {
    // The comic is looked up at the click and not at the subscription, because a slot is
    // subscribed to once and then shows a different comic on each page.
    return _selectButton->OnClick().Map([self = Ref<ComicSelectDialogListItemView>(this)] { return self->_comic; });
}

bool ComicSelectDialogView::IsHaveNewComic() {
    return GetDataStore<ComicDataStore>()->ComicList.Any([](const auto& comic) { return comic->IsViewed == 0; });
}

void ComicSelectDialogView::Initialize() {
    for (int slots = MasterUtility::GetConstInt("comic_list_view"); slots > 0; --slots) {
        _listItems.push_back(Clone(_listItem, _listRoot));
        _listItems.back()->OnSelect().Subscribe(
            this, [this](const MasterData::Comic& comic) { OpenComicContentsDialog(comic); });
    }
    _pager->OnChangePage().Subscribe(this, [this] { UpdateListItem(); });
}

void ComicSelectDialogView::SetParameters(Shared<ComicSelectDialogParameter> param) {
    _comicList = MasterUtility::GetComics();
    _viewComicIdList.clear();
    for (const Shared<Models::UserComic>& owned : GetDataStore<ComicDataStore>()->ComicList) {
        // Being in the map at all means owned, and the value tells whether it has been read.
        _viewComicIdList[static_cast<int>(owned->ComicId)] = owned->IsViewed == LocalAppConst::On;
    }
    _pager->SetScenarioAreaData(static_cast<int>(_comicList.size()), static_cast<int>(_listItems.size()));
}

Task<> ComicSelectDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::ComicVoice);
}

void ComicSelectDialogView::UpdateListItem() {
    std::size_t index = _pager->FirstIndex();
    for (const Ref<ComicSelectDialogListItemView>& slot : _listItems) {
        // With 10 comics, 4 slots and a first index of 8, two slots show comics 8 and 9 and the
        // other two are hidden.
        slot->GetNode()->SetActive(index < _comicList.size());
        if (index < _comicList.size()) {
            const auto owned = _viewComicIdList.find(_comicList[index].Id());
            const bool isOwned = owned != _viewComicIdList.end();
            slot->Initialize(_comicList[index], isOwned, isOwned && owned->second);
        }
        ++index;
    }
}

void ComicSelectDialogView::AlradyViewComic(int comicId) {
    // Marked before the redraw, so the badge goes at once without waiting for the store. The id
    // must be an owned one, since the brackets would add a missing id and so unlock its slot.
    _viewComicIdList[comicId] = true;
    _param->ViewComicRequest(comicId);
    UpdateListItem();
}

Task<> ComicSelectDialogView::OpenComicContentsDialog(MasterData::Comic comic) {
    // Choosing a comic already read sends no request. The lookup throws for one that is not owned,
    // but the button of such a slot is not interactable.
    if (!_viewComicIdList.at(comic.Id())) {
        AlradyViewComic(comic.Id());
    }
    co_await CustomDialog<ComicContentsDialogView>::Show(Share(ComicContentsDialogParameter{
        .Comic = comic,
        .SetViewedComic = [self = Ref<ComicSelectDialogView>(this)](int id) { self->AlradyViewComic(id); }}));
}

} // namespace Quor
