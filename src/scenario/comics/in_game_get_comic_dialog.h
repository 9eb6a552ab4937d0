#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/comics.h"

namespace Quor {

class Button;
class ItemIconView;
class Text;

struct InGameGetComicDialogParameter : DialogParameterBase {
    std::vector<MasterData::Comic> GetComicList;
};

/// Presents the comics that a battle has won, one for each tap. It plays at time scale 0 too.
class InGameGetComicDialogView final : public QuorDialogViewBase<InGameGetComicDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/comic_reader/get_comic_dialog";

    /// Finishes when the presentation has ended, in whatever way.
    Task<> OnEndEffect() const { return _effect; }

private:
    void SetParameters(Shared<InGameGetComicDialogParameter> param) override;

    Task<> PlayEffect();
    Task<> PresentComic(MasterData::Comic comic);
    Task<> DoCanvasGroupFade(Ref<CanvasGroup> group, float endValue);

    Ref<CanvasGroup> _overlayDialogGroup;
    Ref<CanvasGroup> _getComicTitleGroup;
    Ref<CanvasGroup> _comicTitleGroup;
    Ref<CanvasGroup> _iconGroup;
    Ref<CanvasGroup> _tapText;
    Ref<Text> _comicTitleText;
    Ref<ItemIconView> _iconView;
    Ref<Button> _tapButton;
    float _effectTime = 0.25F;
    FIELDS(_overlayDialogGroup, _getComicTitleGroup, _comicTitleGroup, _iconGroup, _tapText, _comicTitleText, _iconView,
           _tapButton, _effectTime)

    Task<> _effect;
};

} // namespace Quor
