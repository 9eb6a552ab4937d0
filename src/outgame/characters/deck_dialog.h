#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "outgame/equipment/equip_model.h"

namespace Quor {

class BalloonTipView;
class Button;
class ChapterBuffIconView;
class CharacterTextureView;
class CharaReleaseEffect;
class CharaRosterView;
class Text;

struct DeckDialogParameter : DialogParameterBase {
    EquipModel::Deck Party;
};

/// One of the party's two places: its agent, live, with total attack and health.
class DeckPlaceView final : public Component {
public:
    void Refresh(int veyraId);
    /// Shows the model of the agent that the last refresh named.
    Task<> LoadModel();

    Ref<Button> TakeOffButton;
    Ref<ChapterBuffIconView> ChapterBuffIcon;

private:
    Ref<CharacterTextureView> _characterTexture;
    Ref<Text> _nameText;
    Ref<Text> _attackCountText;
    Ref<Text> _hpCountText;
    Ref<Node> _notSetObject;
    FIELDS(TakeOffButton, ChapterBuffIcon, _characterTexture, _nameText, _attackCountText, _hpCountText, _notSetObject)

    int _veyraId = 0;
};

/// Lets the player choose leader and sub, and writes them into its parameter. The opener tells the server.
class DeckDialogView final : public QuorDialogViewBase<DeckDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/characters/deck_dialog";

    /// An agent that is not owned, whose detail the player asked to see.
    Stream<int> OnClickNotPossessionButton() const { return _onClickNotPossessionButtonSubject; }

    /// Redraws the roster with those two in focus, no party tags, and no taps on agents that are not owned.
    void RefreshVeyraList(int veyraId1, int veyraId2);

private:
    void Initialize() override;
    void SetParameters(Shared<DeckDialogParameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override;

    void BindPlace(Ref<DeckPlaceView> place, int EquipModel::Deck::* member);
    void OnClickOwnedIcon(int veyraId);
    Task<> OnClickLockedIcon(int veyraId);
    void Seat(int deckCurrentNo, int veyraId);
    void RefreshFocus();

    Ref<DeckPlaceView> _charaInfo1;
    Ref<DeckPlaceView> _charaInfo2;
    Ref<CharaRosterView> _roster;
    Ref<CharaReleaseEffect> _charaReleaseEffect;
    Ref<BalloonTipView> _chapterBuffBalloonTip;
    Vector2 _chapterBuffRelativePosition;
    FIELDS(_charaInfo1, _charaInfo2, _roster, _charaReleaseEffect, _chapterBuffBalloonTip, _chapterBuffRelativePosition)

    Subject<int> _onClickNotPossessionButtonSubject;
};

} // namespace Quor
