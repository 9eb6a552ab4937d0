/*
 * Declares the dialog that closes a battle. SetParameters combines the caller's rank figures with
 * the battle manager's state, fills the texts and icon lists, and then starts the presentation.
 * The rank block has two faces, this battle and the best record, and both are drawn by ShowRecord
 * when the switch button is tapped. New comics travel back through the parameter, and
 * GameResultFinish reports the closing tap.
 */
#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/comics.h"
#include "rules/clear_record.h"

#include <vector>

namespace Quor {

class Button;
class Image;
class ItemIconView;
class RectTransform;
class Sprite;
class Text;

struct GameResultDialogParameter : DialogParameterBase {
    // Shown as it stands. Comparisons use the milliseconds from the battle manager instead, so
    // both must describe the same battle.
    std::string ClearRankTime;
    // Compared by number with the stored rank, where the higher one is better. RankS also brings
    // the bonus items.
    int ClearRank = 0;
    int ClearRankHitCount = 0;
    /// The view's answer: the comics that this result newly grants.
    std::vector<MasterData::Comic> GetComicList;
};

/// Presents a won or lost battle, piece by piece. It reads most of what it shows from the battle manager.
class GameResultDialogView final : public QuorDialogViewBase<GameResultDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/result_dialog";

    /// A tap after the presentation.
    Stream<> GameResultFinish() const;

private:
    void Initialize() override;
    void SetParameters(Shared<GameResultDialogParameter> param) override;
    Task<> OnOpen() override;

    void InitializeParameterText();
    void InitializeExpGauge();
    void InitializeDropBonusCountText();
    void CreateDropItemIconList();
    void CreateDropItemIcon(const Server::Models::ItemObject& entry);
    // `count` is passed separately because the gold shown differs from the entry's own number.
    Ref<ItemIconView> CreateItemIcon(Ref<ItemIconView> origin, const Server::Models::ItemObject& entry, int count);

    // Put together anew on each call from the parameter and the battle manager, so nothing has to
    // be kept in step.
    ClearRecord ThisBattle() const;
    void ShowThisBattle();
    void ShowBestRecord();
    void ShowRecord(const ClearRecord& record, std::string time, bool isBest);
    void OnClickSwitchRank();

    // The presentation
    void InitTweenObject();
    // Started at the end of SetParameters and not awaited there.
    Task<> StartAnimation();
    Task<> PopIn(Ref<Node> node);
    Task<> SetResultDialogAreaTween();
    Task<> SetClearRankTween();
    Task<> SetLevelUpGaugeTween();
    Task<> FillExpGauge(float fill);
    Task<> SetItemIconTween();
    Task<> SetClearRankBonusTween();
    Task<> PopInIcons(std::vector<Ref<ItemIconView>> icons);
    void SetTappable(bool isTappable);
    Ref<Node> Heading() const;

    // Exactly one of the two titles is active, depending on _isGameClear.
    Ref<Node> _resultGameOverTitleObject;
    Ref<Node> _resultStageClearTitleObject;
    Ref<Text> _resultTitleText;
    Ref<Node> _resultDetailAreaObject;
    Ref<Text> _resultDetailStageNameText;
    Ref<Node> _resultStageCountAreaObject;
    Ref<Text> _resultStageCountText;
    Ref<Node> _resultClearPlayerPercentAreaObject;
    Ref<Text> _resultClearPlayerPercentCountText;
    Ref<Node> _resultLvAreaObject;
    Ref<Text> _resultLvCountText;
    Ref<Image> _expGaugeBodyImage;
    Ref<Node> _gaugeLevelMaxObject;
    Ref<Node> _dropBonusLine;
    Ref<Text> _resultDropBonusText;
    Ref<Text> _resultDropBonusCountText;
    /// Each icon's copies stand beside it.
    Ref<ItemIconView> _itemIcon;
    // The template for rank bonus icons, kept apart because its copies go under its own parent.
    Ref<ItemIconView> _rankItemIcon;
    Ref<Node> _resultGetItemTitleObject;
    Ref<Node> _resultGetRankItemTitleObject;
    Ref<Node> _itemArea;
    Ref<Node> _rankBonusArea;
    Ref<RectTransform> _overlayDialogArea;
    Ref<Node> _clearRankBlock;
    Ref<Node> _clearRankTimeArea;
    Ref<Text> _clearRankTimeText;
    Ref<Node> _clearRankHitArea;
    Ref<Text> _clearRankHitCountText;
    Ref<Node> _clearRankArea;
    Ref<Image> _clearRankImage;
    /// From S to D.
    std::vector<Shared<Sprite>> _clearRankSpriteList;
    Ref<Node> _clearRankSEffect;
    // Also serves as the state of the switch: while it is active, the next tap returns to this
    // battle.
    Ref<Node> _clearRankBestTextObject;
    Ref<Node> _newTimeMark;
    Ref<Node> _newHitCountMark;
    Ref<Node> _newRankMark;
    Ref<Button> _clearRankSwitchButton;
    Ref<Button> _windowButton;
    // Active only while the icons fit, as the scroll area must otherwise be free for dragging.
    Ref<Button> _windowItemScrollButton;
    Ref<Node> _tapHint;
    /// The seconds of each step.
    float _effectTime = 0.25F;
    /// In milliseconds.
    int _delayRankEffect = 100;
    float _getItemScale = 1.5F;
    /// Where the interface waits before it slides up to make room for the items.
    float _centerY = -138;
    // The largest number of icons, drops and rank bonus together, at which the item area still
    // takes taps.
    int _visibleScrollItemCount = 10;
    FIELDS(_resultGameOverTitleObject, _resultStageClearTitleObject, _resultTitleText, _resultDetailAreaObject,
           _resultDetailStageNameText, _resultStageCountAreaObject, _resultStageCountText,
           _resultClearPlayerPercentAreaObject, _resultClearPlayerPercentCountText, _resultLvAreaObject,
           _resultLvCountText, _expGaugeBodyImage, _gaugeLevelMaxObject, _dropBonusLine, _resultDropBonusText,
           _resultDropBonusCountText, _itemIcon, _rankItemIcon, _resultGetItemTitleObject,
           _resultGetRankItemTitleObject, _itemArea, _rankBonusArea, _overlayDialogArea, _clearRankBlock,
           _clearRankTimeArea, _clearRankTimeText, _clearRankHitArea, _clearRankHitCountText, _clearRankArea,
           _clearRankImage, _clearRankSpriteList, _clearRankSEffect, _clearRankBestTextObject, _newTimeMark,
           _newHitCountMark, _newRankMark, _clearRankSwitchButton, _windowButton, _windowItemScrollButton, _tapHint,
           _effectTime, _delayRankEffect, _getItemScale, _centerY, _visibleScrollItemCount)

    bool _isGameClear = false;
    // Set in SetParameters before the icons are made, because it decides whether bonus items are
    // listed.
    bool _useClearRank = false;
    // Keeps its default values when the chapter has no stored entry. The rank block is hidden in
    // that case, so they are not shown.
    ClearRecord _bestRecord;
    // Holds the icons in the order of the received items. They start at scale zero and stay unseen
    // until they are scaled up.
    std::vector<Ref<ItemIconView>> _itemIconViewList;
    // Empty unless the rank block is in use and the rank is S.
    std::vector<Ref<ItemIconView>> _rankItemIconViewList;
};

} // namespace Quor
