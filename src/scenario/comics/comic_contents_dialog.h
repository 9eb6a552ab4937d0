#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "scenario/comics/comic_content_item_view.h"

namespace Quor {

class Button;
class OperationEventTrigger;
class SnapScrollRect;
struct PointerEvent;
template <class>
class QuorInfiniteScrollView;

struct ComicContentsDialogParameter : DialogParameterBase {
    /// The one to open on.
    MasterData::Comic Comic;
    /// Told the id of each comic that is turned to.
    std::function<void(int)> SetViewedComic;
};

/// Reads the owned comics, one to a page. A pinch enlarges the page, a drag then moves it, and a tap puts it back.
class ComicContentsDialogView final : public QuorDialogViewBase<ComicContentsDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/comic_reader/reader_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<ComicContentsDialogParameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override;

    void BindGestures();
    void BindPaging();
    static std::vector<ComicDataParameter> OwnedComics();
    Task<> CreateComicScroll();
    Task<> StartComicItemRefresh();
    Ref<ComicContentItemView> GetCurrentComicContentItemView() const;

    void Zoom(float magnification);
    void Move(const PointerEvent& drag);
    void EndTouch();
    void ResetPages();
    void SetZoomed(bool isZoom);
    void SetActiveTurningPageButton();

    Ref<Button> _leftButton;
    Ref<Button> _rightButton;
    Ref<OperationEventTrigger> _comicInput;
    Ref<QuorInfiniteScrollView<ComicDataParameter>> _infiniteScroll;
    Ref<SnapScrollRect> _scrollSnap;
    Ref<Node> _operationIcon;
    FIELDS(_leftButton, _rightButton, _comicInput, _infiniteScroll, _scrollSnap, _operationIcon)

    std::vector<ComicDataParameter> _comicDataList;
    /// Page `n` is shown by the item `n` modulo their number.
    std::vector<Ref<ComicContentItemView>> _contentItemList;
    bool _isZoom = false;
    /// The page was enlarged or moved during the present touch, which is then no tap.
    bool _isGesture = false;
    double _tapStartTime = 0;
};

} // namespace Quor
