/*
 * Sends EquipModel's requests to the server and writes successful replies into the local user
 * data. A request awaits CallApi, which yields the response and an ok flag, and its data is stored
 * only when ok is true, so a failed call leaves the local state as it was. Methods returning int
 * hand back the result code either way, and Succeeds turns such a code into a bool. Methods
 * returning a shared response give null on failure, so their callers must test for it.
 */
#include "outgame/equipment/equip_model.h"

#include "app/game_manager.h"
#include "base/scope_guard.h"
#include "engine/scene/lookup.h"
#include "network/endpoints/app.h"
#include "network/endpoints/character.h"
#include "network/endpoints/equipment.h"
#include "network/endpoints/item.h"
#include "outgame/home/home_presenter.h"
#include "rules/queries/terms.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

// Narrows the id to the int used in the request fields. The piece must not be null.
int IdOf(const EquipModel::Piece& piece) {
    return static_cast<int>(piece->Id);
}

// True as soon as one given event is missing from the running list. With events 3 and 5 given and
// 3 and 7 running, 5 is not found and the result is true; the extra 7 plays no part. An empty
// input gives false.
bool HasAnyEnded(const std::vector<MasterData::EventManagement>& events) {
    const auto running = MasterUtility::GetCheckLimitTimeAndCountryEventList();
    return std::ranges::any_of(events, [&](const auto& event) {
        return std::ranges::find(running, event.Id(), &MasterData::EventManagement::Id) == running.end();
    });
}

} // namespace

// Result code 0 counts as success, any other as failure. The task is taken by value, so this
// coroutine owns the request until it has finished.
Task<bool> EquipModel::Succeeds(Task<int> request) {
    co_return co_await request == 0;
}

Task<int> EquipModel::RequestReinforceVeyra(int userVeyraId) {
    const auto [response, ok] =
        co_await CallApi(Server::Character::CharacterReinforceVeyraPost, {.UserVeyraId = userVeyraId});
    if (ok) {
        UpdateUser(response.Data->User);
        UpdateUserVeyra(response.Data->UserVeyra);
        UpdateUserItem(response.Data->UserItem);
    }
    co_return response.ResultCode;
}

Task<int> EquipModel::RequestPurchaseVeyra(int veyraId) {
    const auto [response, ok] =
        co_await CallApi(Server::Character::CharacterPurchaseVeyraPost, {.VeyraId = veyraId, .CurrencyPrice = 0.0F});
    if (ok) {
        UpdateUserVeyra(response.Data->UserVeyra);
        // Takes the whole reply, not one field of it, and dereferences Data, so it has to stay
        // under the ok check.
        UpdatePossessions(*response.Data);
        UpdateUserItem(response.Data->UserItem);
        UpdateUserEquipment(response.Data->UserEquipment);
    }
    co_return response.ResultCode;
}

Task<int> EquipModel::RequestGetUserVeyraList() {
    const auto [response, ok] = co_await CallApi(Server::Character::CharacterGetUserVeyraListPost);
    if (ok) {
        UpdateUserEquipments(response.Data->UserEquipments);
        UpdateSomeUserVeyras(response.Data->UserVeyras);
    }
    co_return response.ResultCode;
}

Task<int> EquipModel::RequestSetEquipment(int userVeyraId, int userEquipmentId, int slotNumber) {
    const auto [response, ok] =
        co_await CallApi(Server::Character::CharacterSetEquipmentPost,
                         {.UserVeyraId = userVeyraId, .UserEquipmentId = userEquipmentId, .SlotNumber = slotNumber});
    if (ok) {
        // The reply holds a list, so more pieces than the one named in the request can be updated
        // here.
        UpdateSomeUserEquipments(response.Data->UserEquipments);
    }
    co_return response.ResultCode;
}

// The ids come by value because a coroutine keeps its parameters across the wait; a reference
// could outlive the caller's vector.
Task<int> EquipModel::RequestSetMultiEquipment(int userVeyraId, std::vector<int> userEquipmentIds) {
    const auto [response, ok] = co_await CallApi(Server::Character::CharacterSetMultiEquipmentPost,
                                                 {.UserVeyraId = userVeyraId, .UserEquipmentIds = userEquipmentIds});
    if (ok) {
        UpdateSomeUserEquipments(response.Data->UserEquipments);
    }
    co_return response.ResultCode;
}

Task<int> EquipModel::RequestReinforceEquipment(int userEquipmentId) {
    const auto [response, ok] =
        co_await CallApi(Server::Equipment::EquipmentReinforceEquipmentPost, {.UserEquipmentId = userEquipmentId});
    if (ok) {
        UpdateUser(response.Data->User);
        UpdateUserEquipment(response.Data->UserEquipment);
        UpdateUserItem(response.Data->UserItem);
    }
    co_return response.ResultCode;
}

Task<int> EquipModel::RequestEquipmentDisassemble(SharedList<Piece> disassembleList) {
    // Works on a copy taken before the wait, so the pieces removed below are the same ones whose
    // ids were sent, even if the caller's list changes meanwhile.
    const SharedList<Piece> pieces = disassembleList.Copy();
    std::vector<int> ids;
    std::ranges::transform(pieces.View(), std::back_inserter(ids), IdOf);
    const auto [response, ok] =
        co_await CallApi(Server::Equipment::EquipmentDecomposeEquipmentPost, {.UserEquipmentIds = ids});
    if (ok) {
        RemoveSomeUserEquipments(pieces);
        UpdatePossessions(*response.Data);
        // With nothing received, both dialogs are skipped. Otherwise the stack limit check follows
        // the item dialog, and the caller gets the result code only after both awaits complete.
        if (!response.Data->ReceiveItems.empty()) {
            co_await QuorDialogUtility::ShowDetailGetDialog(response.Data->ReceiveItems);
            co_await GameManager::CheckItemStackLimitOverDialog();
        }
    }
    co_return response.ResultCode;
}

Task<Shared<Models::ComposeEquipmentResponse>> EquipModel::ComposeEquipment(Piece first, Piece second, Piece third) {
    const auto [response, ok] = co_await CallApi(
        Server::Equipment::EquipmentComposeEquipmentPost,
        {.UserEquipmentId1 = IdOf(first), .UserEquipmentId2 = IdOf(second), .UserEquipmentId3 = IdOf(third)});
    if (!ok) {
        co_return nullptr;
    }
    // The three used pieces leave the store only once the server has accepted the request; on
    // failure they all stay. The by-value parameters keep them alive during the wait.
    RemoveSomeUserEquipments({first, second, third});
    UpdateUserEquipment(response.Data->UserEquipment);
    UpdatePossessions(*response.Data);
    co_return response.Data;
}

Task<Shared<Models::ComposeAttributeResponse>> EquipModel::RequestComposeAttribute(int userEquipmentId, int itemId,
                                                                                   int attribute) {
    const auto [response, ok] =
        co_await CallApi(Server::Item::ItemComposeAttributePost,
                         {.UserEquipmentId = userEquipmentId, .ItemId = itemId, .Attribute = attribute});
    if (!ok) {
        co_return nullptr;
    }
    UpdateSomeUserItems(response.Data->UserItems);
    UpdateSomeUserEquipments(response.Data->UserEquipments);
    UpdateUser(response.Data->User);
    co_return response.Data;
}

Task<Shared<Models::ReceiveTimeBonusResponse>> EquipModel::ComposeItem(int recipeId, int count) {
    const auto [response, ok] =
        co_await CallApi(Server::Item::ItemComposeItemPost, {.RecipeId = recipeId, .ComposeCount = count});
    if (!ok) {
        co_return nullptr;
    }
    UpdateSomeUserItems(response.Data->UserItems);
    UpdateSomeUserEquipments(response.Data->UserEquipments);
    UpdateUser(response.Data->User);
    // Besides the changed items and pieces, this reply carries a stack limit flag, which the
    // attribute request above does not store.
    UpdateIsOverStackLimit(response.Data->IsOverStackLimit);
    co_return response.Data;
}

Task<int> EquipModel::AppGetServerTimePost() {
    co_await WaitForTurn();
    // Every call sets the clock; this one is for nothing else.
    co_return (co_await CallApi(Server::App::AppGetServerTimePost)).Response.ResultCode;
}

// False can mean that no event has ended, that no home presenter was found, or that another call
// is still checking. Only true is a definite answer.
Task<bool> EquipModel::IsLeavingEvent() {
    // Reads the old flag and sets it in one step. The first caller sees false and goes on; one
    // arriving during its wait sees true and leaves at once.
    if (std::exchange(_eventChackApi, true)) {
        co_return false;
    }
    // Stands after the early return so that a turned away call does not clear the flag of the one
    // still running. It clears the flag on every later way out, exceptions included.
    const ScopeGuard release([this] { _eventChackApi = false; });
    co_await GetAppGetServerTime();
    // Looked up after the wait, so no reference to the presenter is held across it. Inactive ones
    // are searched too.
    const Ref<HomePresenter> home = FindComponent<HomePresenter>(Inactive::Include);
    co_return (home && HasAnyEnded(home->CurrentEventManagement));
}

} // namespace Quor
