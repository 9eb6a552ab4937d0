#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "scenario/adv_dialog_paramater.h"
#include "scenario/stage/character_root_view.h"

#include <set>

namespace Quor {

class AutoModeView;
class BackgroundView;
class Button;
class DisplayRootView;
class EventRootView;
class MessageView;
class MessageWindowView;
class ModeButtonView;
class ProgressSymbolView;
class ScreenFadeView;
class Text;

/// The story screen. It carries out the commands, and knows whether one of them still holds the script up.
class AdvDialogView final : public QuorDialogViewBase<AdvDialogParamater> {
public:
    using CharacterPosition = CommandConst::CharacterPosition;

    /// Once. Whoever judges taps subscribes first, since the view's own answer to a tap completes the message.
    void BindEvents();
    /// Empties the stage under an opaque cover, and forgets whatever was running.
    void ResetView();
    void OpenAdvScreen() { SetScreenShown(true); }
    void CloseAdvScreen() { SetScreenShown(false); }
    void SetAutoShown(bool isAuto);
    Ref<CharacterRootView> CharaRootView() const { return _charaRootView; }
    void ClearCharaViewKey() { _charaRootView->ClearCharaKey(); }

    bool CanNextCommand() const;
    bool IsFade() const { return _holds.contains(Hold::Fade); }
    bool IsWindowCovered() const;

    void SetMessage(const std::string& message);
    void SetMessageWindow(const std::string& keyName, bool isLight);
    void ClearMessageWindow();
    void SetMessageWaitTime(float waitTime);
    /// Stops the shake instead if one is running.
    void ShakeMessageWindow(bool sync, float during, int size);
    /// These fade the background and the first two characters.
    void ShowOtherMessageWindow();
    void HideOtherMessageWindow();
    bool IsFadeOtherMessage() const;

    void SetBg(const std::string& bgKeyName, float crossFadeTime);
    void HideBg();
    /// Puts black in the place of the picture.
    void AlphaBg();
    /// Only in the player's language. An empty text hides the place name.
    void SetBgNameText(const std::string& lang, const std::string& text);
    void BlindShow(int view, float duration, const std::string& color);
    void BlindHide(float duration);
    /// `range` is 0 for the background, 1 for the characters and 2 for both. Ignored while one is running.
    void EffectShake(bool sync, float during, float intensity, int range);

    void ShowCharacter(const CharacterLook& look, CharacterPosition pos);
    void HideCharacter(const std::string& keyName);
    void FaceAction(const std::string& chara, const std::string& face, const std::string& mouth);
    void LineMoveCharacter(const CharacterLook& look, CommandConst::MoveType moveType, float speed);
    void MoveCharacter(const std::string& keyName, CharacterPosition pos);
    /// These three finish with the movement or the icon's arrival, whether or not they hold the script.
    Task<> JumpCharacter(const std::string& keyName, bool isSync, int times);
    Task<> BowCharacter(const std::string& keyName, bool isSync, int times);
    Task<> SetEmote(const std::string& charaName, const std::string& iconName);

    void PlaySe(int id, bool isLoop, bool isSync);
    void PlayVoice(int id, bool isSync);
    void ShowWait(float second, std::function<void()> end);

    // For event pictures and masks, which no command shows.
    /// While it is set the script waits, and the next tap only clears it.
    void SetEventImgOver(bool isOver);
    void EndEventImgFade() { _fadeEventImgSubject.Send(); }
    void MaskComplete();

    Stream<> TapScreenAsObservable() const;
    Stream<> SkipAsObservable() const;
    Stream<> AutoAsObservable() const;
    Stream<> AutoOnClickAsObservable() const;
    Stream<> OnClickCloseButton() const;
    Stream<> EndFadeAsObservable() const { return _fadeSubject; }
    Stream<> EndMoveAsObservable() const { return _moveSubject; }
    Stream<> EndFaceActionAsObservable() const { return _faceSubject; }
    Stream<> EndEventImgFadeAsObservable() const { return _fadeEventImgSubject; }

private:
    /// Why the script cannot go on.
    enum class Hold { Wait, Message, Fade, Move, Shake, Sound, EventImage };

    Task<> OnClose() override;
    void OnHide() override;

    /// Holds the script until the work has ended or failed, and then calls `end`, unless the view was reset meanwhile.
    Task<> HoldFor(Hold reason, Task<> work, std::function<void()> end = {});
    Task<> HoldIfSync(bool isSync, Hold reason, Task<> work);
    void RegisterFade(Task<> fade);
    void RegisterMove(Task<> move);
    Task<> RunEffectShake(float during, float intensity, int range);
    void SetScreenShown(bool isShown);

    Ref<ModeButtonView> _touchView;
    Ref<ScreenFadeView> _fadeView;
    Ref<BackgroundView> _bgView;
    Ref<MessageWindowView> _windowView;
    Ref<MessageView> _messageView;
    Ref<ProgressSymbolView> _symbolView;
    Ref<CharacterRootView> _charaRootView;
    Ref<EventRootView> _eventRootView;
    Ref<DisplayRootView> _displayRootView;
    Ref<Node> _bgNameArea;
    Ref<Text> _bgNameText;
    Ref<Node> _fullScreenDialogBG;
    Ref<Node> _advArea;
    Ref<ModeButtonView> _skipView;
    Ref<AutoModeView> _autoView;
    Ref<Button> _closeButton;
    FIELDS(_touchView, _fadeView, _bgView, _windowView, _messageView, _symbolView, _charaRootView, _eventRootView,
           _displayRootView, _bgNameArea, _bgNameText, _fullScreenDialogBG, _advArea, _skipView, _autoView,
           _closeButton)

    std::multiset<Hold> _holds;
    CancellationSource _untilReset;
    Task<> _effectShake;
    Subject<> _fadeSubject;
    Subject<> _moveSubject;
    Subject<> _faceSubject;
    Subject<> _fadeEventImgSubject;
};

} // namespace Quor
