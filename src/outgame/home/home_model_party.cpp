/*
 * Runs the deck dialog and saves the chosen leader and sub when it is about to close. The dialog
 * and OnCloseDeckDialog share one DeckDialogParameter, whose Party is compared with the stored
 * deck, and only a changed deck is sent to the server. The dialog stays open until that check
 * accepts the deck.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "network/endpoints/character.h"
#include "outgame/characters/deck_dialog.h"
#include "outgame/equipment/equip_model.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/models/character.h"
#include "rules/agents/character_utility.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

// Starts from the stored party and replaces just the two ids, so its other fields go to the server
// as they were.
Shared<Models::UserParty> CreateSetUserPartyRequest(const EquipModel::Deck& deck) {
    const auto party = Share(*GetDataStore<UserPartyDataStore>()->Data);
    party->UserVeyraId1 = CharacterUtility::GetUserVeyraId(deck.Leader);
    party->UserVeyraId2 = CharacterUtility::GetUserVeyraId(deck.Sub);
    return party;
}

} // namespace

Task<> HomeModel::ShowDeckDialog() {
    const auto deck = Share(DeckDialogParameter{.Party = EquipModel::Deck::Stored()});
    auto dialog = co_await CustomDialog<DeckDialogView>::Open(deck);
    int veyraIdToShow = 0;
    do {
        // Close gives 0 and the other button gives a veyra id. A refused close loops and
        // overwrites the value, so the last press alone decides what is shown afterwards.
        veyraIdToShow = co_await dialog->OnClickButton().MapTo(0).Merge(dialog->OnClickNotPossessionButton());
    } while (!co_await OnCloseDeckDialog(deck));
    co_await dialog->Close();
    dialog.Dispose();

    if (veyraIdToShow > 0) {
        FindComponent<EquipModel>()->OnClickChangeChara(veyraIdToShow);
    }
}

Task<bool> HomeModel::OnCloseDeckDialog(Shared<DeckDialogParameter> deck) {
    if (deck->Party.Leader < 1) {
        CommonDialog::ShowErrorDialog(TextManager::Get("confirm"), TextManager::Get("not_set_first_message"));
        co_return false;
    }
    const auto stored = EquipModel::Deck::Stored();
    if (deck->Party.Leader == stored.Leader && deck->Party.Sub == stored.Sub) {
        co_return true;
    }
    if (!co_await RequestSetUserParty(deck)) {
        co_return false;
    }
    // UpdateUserPaty has already run inside RequestSetUserParty, so the equipment and the
    // listeners of OnChangeDeck are told after the saved party was applied.
    const auto equipment = FindComponent<EquipModel>();
    equipment->UpdateDeckParam();
    equipment->SetEquipVeyra(deck->Party.Leader);
    OnChangeDeck.Send();
    co_return true;
}

Task<bool> HomeModel::RequestSetUserParty(Shared<DeckDialogParameter> deck) {
    const auto party = CreateSetUserPartyRequest(deck->Party);
    const auto [response, ok] = co_await CallApi(Server::Character::CharacterSetUserPartyPost, {.UserParty = party});
    if (ok) {
        UpdateUserPaty(party);
    }
    co_return ok;
}

} // namespace Quor
