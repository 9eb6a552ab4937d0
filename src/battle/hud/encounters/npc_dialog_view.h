#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <optional>

namespace Quor {

class CharacterTextureView;
class Text;
enum class AdsPlace;

/// The dialog of a field character who shows itself: it stops time, and ends with one answer.
class NpcDialogView : public QuorDialogView {
public:
    /// True when the offer is taken. An answer that was given while the model was still loading counts.
    Task<bool> Answer();

protected:
    NpcDialogView();

    /// Begins an opening.
    void Introduce(int npcId);
    /// Only the first of an opening counts.
    void GiveAnswer(bool isTaken);

    Task<> OnOpen() override;
    Task<> OnClose() override;

private:
    Ref<Text> _npcNameText;
    Ref<CharacterTextureView> _characterTexture;
    FIELDS(_npcNameText, _characterTexture)

    int _npcId = 0;
    std::optional<bool> _answer;
};

template <class TParam>
using NpcDialogViewBase = WithDialogParameter<NpcDialogView, TParam>;

/// Whether the reward may be given: for the player's pass if the server accepts it, else for an advertisement.
Task<bool> WatchOrSkipAd(AdsPlace place);

} // namespace Quor
