#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/items.h"

namespace Quor {

class Button;
class Image;
class Text;
class TreasureBoxData;
class TreasureBoxIconView;
class TreasureBoxPlayButtonView;
class TreasureBoxResultIconsView;
class TreasureBoxTimelineObject;

struct TreasureBoxParameter : DialogParameterBase {
    int GachaCategory = 0;
    /// Counts only for the special ten-shot.
    bool IsFirst = false;
    Shared<TreasureBoxData> BoxData;
};

/// Opens a chest for each prize of the latest draw, and ends on the results with their buttons.
class TreasureBoxView final : public QuorDialogViewBase<TreasureBoxParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/gacha/treasure_box_stage";

    enum class Choice { Close, Play, PlayMultiple };

    /// Presents the draw that is in the store now. Opening the dialog does so too.
    void StartTreasureBox();
    /// The two play buttons stand for `count` and for `maxCount` plays. With `isUseAd` the first shows a free play that
    /// is left.
    void AppearanceChangeGachaButton(Shared<TreasureBoxData> boxData, int maxCount, int count, bool isUseAd);
    /// The buttons of the results, and a tap beside them.
    Stream<Choice> OnChoice() const;

    /// True once the results are up.
    bool IsEndEffect = false;
    int GachaGroupId = 0;

private:
    void Initialize() override;
    void SetParameters(Shared<TreasureBoxParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void OnHide() override;
    void SetScreenCovered(bool isCovered) const;
    bool IsBoxGacha() const;

    void InitActive();
    void InitDirectorRoot();
    void PlayTreasureBoxEffectDirector();
    /// Empty when no opening fits.
    Ref<TreasureBoxTimelineObject> DirectorFor(int itemRarity) const;
    bool IsAgent() const;
    void RevealPrize();
    Task<> VeyraEffet();
    Task<> SkipEffect();
    void AllSkipEffect();
    /// Goes on to the next prize, or after the last to the results.
    void ShowTreasureBoxButton();

    // The results: treasure_box_view_results.cpp.
    void ShowResults();
    void ShowPlayButtons();
    void SetBoxGachaText();
    bool HasExchangedAgent() const;

    std::vector<Ref<TreasureBoxTimelineObject>> _directorList;
    /// What the chests land on.
    Ref<Node> _treasureBoxRoot;
    Ref<TreasureBoxIconView> _iconView;
    /// Names the prize as it rises.
    Ref<Node> _caption;
    Ref<Text> _rarityText;
    Ref<Text> _nameText;
    /// Shown for a single prize.
    Ref<Node> _descriptionPlate;
    Ref<Text> _discription;
    Ref<Button> _skipButton;
    Ref<Button> _allSkipButton;

    Ref<Node> _resultArea;
    Ref<TreasureBoxResultIconsView> _resultIconsView;
    Ref<Button> _negativeButton;
    Ref<TreasureBoxPlayButtonView> _playButtonView;
    Ref<TreasureBoxPlayButtonView> _multiplePlayButtonView;
    Ref<Node> _gachaConfirmText;
    Ref<Node> _veyraConfirmTextObject;
    Ref<Node> _topAreaObject;
    Ref<Text> _boxgachaStepText;
    Ref<Text> _boxgachaItemCountText;
    Ref<Image> _tokenImage;
    Ref<Text> _tokenCountText;
    float _backgroundTriggerDelayTime = 1;
    FIELDS(_directorList, _treasureBoxRoot, _iconView, _caption, _rarityText, _nameText, _descriptionPlate,
           _discription, _skipButton, _allSkipButton, _resultArea, _resultIconsView, _negativeButton, _playButtonView,
           _multiplePlayButtonView, _gachaConfirmText, _veyraConfirmTextObject, _topAreaObject, _boxgachaStepText,
           _boxgachaItemCountText, _tokenImage, _tokenCountText, _backgroundTriggerDelayTime)

    SharedList<Shared<Models::ItemObject>> _gachaItemList;
    /// The index of the next prize.
    int _currentItem = 0;
    MasterData::Item _item;
    Ref<TreasureBoxTimelineObject> _currentDirector;
    /// The cues and timers of the present prize, or of the results.
    SubscriptionGroup _cues;
    /// Whether the present prize has had its turn for a special move.
    bool _isSkip = false;
    bool _isFirstGacha = false;
    bool _takesBackgroundTaps = false;
    int _playCount = 1;
    int _maxCount = 0;
};

} // namespace Quor
