#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "framework/core/view_base.h"
#include "protocol/schema/comics.h"

#include <map>

namespace Quor {

class Button;
class Image;
class ScenarioAreaView;
class Text;

/// One cover in the list of comics.
class ComicSelectDialogListItemView final : public Kestrel::ViewBase<> {
public:
    void Initialize(const MasterData::Comic& comic, bool isOwned, bool isAlready);
    Stream<MasterData::Comic> OnSelect();

private:
    Ref<Text> _storyNumber;
    Ref<Text> _storyTitle;
    Ref<Image> _coverImage;
    Ref<Button> _selectButton;
    Ref<Node> _lockMask;
    Ref<Node> _newBadgeObject;
    FIELDS(_storyNumber, _storyTitle, _coverImage, _selectButton, _lockMask, _newBadgeObject)

    MasterData::Comic _comic;
};

struct ComicSelectDialogParameter : DialogParameterBase {
    /// Told the id of a comic that is read, perhaps more than once.
    std::function<void(int)> ViewComicRequest;
};

/// Lists all comics, and opens the reader on those in the store. It changes nothing there.
class ComicSelectDialogView final : public QuorDialogViewBase<ComicSelectDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/comic_reader/list_dialog";

    /// Whether the store holds a comic that is unread.
    static bool IsHaveNewComic();

private:
    void Initialize() override;
    void SetParameters(Shared<ComicSelectDialogParameter> param) override;
    Task<> OnOpen() override;

    void UpdateListItem();
    void AlradyViewComic(int comicId);
    Task<> OpenComicContentsDialog(MasterData::Comic comic);

    Ref<ScenarioAreaView> _pager;
    Ref<Node> _listRoot;
    Ref<ComicSelectDialogListItemView> _listItem;
    FIELDS(_pager, _listRoot, _listItem)

    std::vector<MasterData::Comic> _comicList;
    std::vector<Ref<ComicSelectDialogListItemView>> _listItems;
    /// For each owned comic, whether it has been read, this visit included.
    std::map<int, bool> _viewComicIdList;
};

} // namespace Quor
