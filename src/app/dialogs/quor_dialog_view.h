#pragma once

#include "app/dialogs/custom_dialog_view.h"
#include "framework/dialogs/dialog_view.h"

namespace Quor {

class CanvasGroup;
class PointerTrigger;
class ScrollView;
class TimelinePlayer;
struct Timeline;

using Kestrel::DialogButton;
using Kestrel::DialogButtonType;

/// The game's kind of dialog view: it pops up over a backdrop, and the back key presses its close button.
class QuorDialogView : public CustomDialogView {
public:
    Ref<Canvas> RootCanvas() const override;

    /// The clicks of every `DialogButton` that the view holds now.
    Stream<Ref<DialogButton>> OnClickButton() const;
    /// The clicks of those of the type `Close`, such as the frame's own.
    Stream<> OnClickClose() const;
    /// A click on any of them: true for the type `Decision`, false for every other.
    Stream<bool> OnDecision() const;
    /// A tap on the backdrop, or the back key. Subscribe after the dialog has opened.
    Stream<> OnClickModal() const;
    /// True for `yes` and false for `no`, which is the close buttons unless given.
    Stream<bool> YesOrNo(Stream<> yes) const;
    static Stream<bool> YesOrNo(Stream<> yes, Stream<> no);

    /// Hands the button to `OnClickCallback` or, without one, closes the view.
    void OnClickDialogButton(Ref<DialogButton> button);

    /// Stops the list and puts it at its top.
    static void ResetScroll(Ref<ScrollView> scrollRect);

    Kestrel::DialogCallback OnClickCallback;
    /// Set by a view while its own animation runs. `OnClickDialogButton` then does nothing.
    bool IsAnimating = false;

protected:
    QuorDialogView();
    ~QuorDialogView() override;

    Task<> OnOpen() override;
    Task<> OnClose() override;
    virtual bool ValidateAndroidBack() const;

    Ref<Canvas> _rootCanvas;
    Ref<CanvasGroup> _rootCanvasGroup;
    /// Made when the template has none.
    OptionalRef<TimelinePlayer> _playableDirector;

private:
    Task<> Play(Shared<Timeline> timeline, std::string_view standardPath);
    Task<> DelayOpening();
    void SetBackdropAnswers(bool answers);
    void ListenToBackKey();
    void PressCloseButton();

    /// Without these it plays the standard timelines.
    Shared<Timeline> _openPlayableAsset;
    Shared<Timeline> _closePlayableAsset;
    OptionalRef<PointerTrigger> _modalTrigger;
    /// Holds the opening back for as long as tips wait.
    bool _delayOpen = false;
    FIELDS(_rootCanvas, _rootCanvasGroup, _playableDirector, _openPlayableAsset, _closePlayableAsset, _modalTrigger,
           _delayOpen)

    Subject<> _onClickAndroidBack;
};

/// The base of nearly every dialog view.
template <class TParam = DialogParameterBase>
class QuorDialogViewBase : public WithDialogParameter<QuorDialogView, TParam> {};

} // namespace Quor
