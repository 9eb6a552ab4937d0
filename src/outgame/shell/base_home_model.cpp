/*
 * Fetches the start data into the stores, settles a finished battle with the server and gates the
 * way into the battle scene. The request methods share one shape: call the endpoint, hand back the
 * result code on failure, otherwise store the reply and give 0. Battles hang on the local resume
 * record: RequestBattleOutcome sends what it holds, AcceptRefusal decides whether it is kept, and
 * StartBattle reads it to tell a new battle from a resumed one.
 */
#include "outgame/shell/base_home_model.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/pointer_trigger.h"
#include "masterdata/system_voice.h"
#include "network/endpoints/battle.h"
#include "network/endpoints/event.h"
#include "network/endpoints/home.h"
#include "network/endpoints/season.h"
#include "network/endpoints/shop.h"
#include "outgame/events/event_content.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shell/footer/footer_presenter.h"
#include "outgame/shell/header/header_model.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/battle_outcome.h"
#include "protocol/schema/chapters.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

namespace Quor {

using CampaignUtility::CampaignType;

REGISTER_COMPONENT(BaseHomeModel);

BaseHomeModel::BaseHomeModel() = default;

void BaseHomeModel::Initialize() {
    _initializing.Begin();
    _headerModel = FindComponent<HeaderModel>();
    // CanFlick is asked at the press, not at the release. A press made while a dialog is open
    // records nothing, and OnEndDrag then finds no press to judge.
    _swipeArea->Began.Filter(CanFlick).Subscribe(this, [this] { OnBeginPress(); });
    _swipeArea->Ended.Subscribe(this, [this] { OnEndDrag(); });
    // The presenter's set-up waits for this flag, so the tabs are not started before the game
    // reports that it is loaded.
    GameManager::IsLoaded().Subscribe(this, [this] { IsInitialized = true; });
}

Task<int> BaseHomeModel::RequestGetHomeInfo() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeGetHomeInfoPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    const auto& info = response.Data;
    UpdateUserChapter(info->UserChapter);
    // The hard chapter may be absent from the reply. Its store is then left alone, and the same
    // absence locks the mode button below.
    if (info->HardUserChapter) {
        UpdateUserHardChapter(info->HardUserChapter);
    }
    UpdateHome(info);
    UpdateUserChapters(info->UserChapters);
    _view->HomeUIPresenter->SetModeSelectButtonLock(!info->HardUserChapter);
    co_return 0;
}

Task<int> BaseHomeModel::RequestGetShopList() {
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopGetShopListPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdateShopList(response.Data);
    UpdateUserGachaData(response.Data->UserGachas, response.Data->Gachas, response.Data->UserBoxGachaItems);
    UpdateShopContent();
    co_return 0;
}

Task<int> BaseHomeModel::RequestGetEventList() {
    const auto [response, ok] = co_await CallApi(Server::Event::EventGetEventListPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    EventContent::StoreList(*response.Data);
    UpdateShopContent();
    co_return 0;
}

Task<int> BaseHomeModel::RequestGetSeasonData() {
    const auto [response, ok] = co_await CallApi(Server::Season::SeasonGetUserSeasonInfoPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdateUserSeason(response.Data->UserSeason);
    UpdateUserSeasonReward(response.Data->UserSeasonRewards);
    co_return 0;
}

Task<int> BaseHomeModel::RequestGetCampaignList() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeGetCampaignListPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdateCampaignList(response.Data);
    co_return 0;
}

// Reports the battle's end through the given endpoint and turns the reply into an outcome. Finish
// and cancel share this code although their replies differ, so a member found in just one of them
// has to be tested for at compile time. A refusal goes to AcceptRefusal and gives nullopt.
template <class Reply, class Request>
Task<std::optional<BaseHomeModel::BattleOutcome>> BaseHomeModel::EndBattle(Server::Endpoint<Reply, Request> endpoint,
                                                                           Shared<LocalBattleSaveData> battle) {
    const auto [response, ok] = co_await CallApi(
        endpoint,
        {.TransactionId = battle->TransactionId, .StageNumber = battle->CurrentStage, .BattleLog = battle->EndLog},
        false);
    if (!ok) {
        co_await AcceptRefusal(response);
        co_return std::nullopt;
    }
    const Reply& reply = *response.Data;
    UpdatePossessions(reply);
    if (battle->UserLevel > 0) { // The last login may have brought the new level already.
        GetDataStore<UserDataStore>()->BeforeLevel.Set(battle->UserLevel);
        GameManager::SetCacheLevel(battle->UserLevel);
    }
    // Any state other than Win, a retreat included, counts as not won. Entries with a count of 0
    // are left out, so an empty list means that there is nothing to show.
    BattleOutcome outcome{static_cast<APIBattleState>(reply.BattleState) == APIBattleState::Win,
                          reply.ReceiveItems.Where([](const auto& item) { return item->ItemCount > 0; })};
    if constexpr (requires { reply.ReceiveClearRankRewardItems; }) {
        for (const auto& item : reply.ReceiveClearRankRewardItems) {
            // Clear rank rewards are merged by item id, so that one item takes one entry: 3
            // received and 2 more for the rank show as 5. An id not yet in the list gets its own
            // entry.
            const auto same = outcome.Items.Find([&](const auto& other) { return other->ItemId == item->ItemId; });
            same ? void(same->ItemCount += item->ItemCount) : outcome.Items.push_back(item);
        }
    }
    co_return outcome;
}

// A code that MayEndLater accepts keeps the record, so the same end can be sent again. Its dialog
// is shown just when its positive action is None, and other such codes pass silently here.
Task<> BaseHomeModel::AcceptRefusal(ApiResult response) {
    if (MayEndLater(response.ResultCode)) {
        const auto notice = CreateApiErrorDialogParameter(response.ResultCode);
        if (notice && notice->PositiveAction == ReactionType::None) {
            // The player can do something about it, such as making room.
            co_await ShowApiErrorDialog(response.ResultCode);
        }
        co_return;
    }
    // Deleted before the wait below, so the record is already gone if the game is closed
    // meanwhile.
    LocalBattleSaveData::DeleteResumeData();
    co_await CheckResponse(response);
    GameManager::ChangeScene(SceneName::Title); // Which fetches whatever the battle has changed.
}

Task<std::optional<BaseHomeModel::BattleOutcome>> BaseHomeModel::RequestBattleOutcome() {
    const auto battle = LocalBattleSaveData::LoadResumeData();
    // The record is handed over by value, so the coroutine's own copy of the pointer keeps it
    // alive after this function has returned.
    return battle->IsRetreat ? EndBattle(Server::Battle::BattleCancelBattlePost, battle)
                             : EndBattle(Server::Battle::BattleFinishBattlePost, battle);
}

Task<> BaseHomeModel::StartBattle(MasterData::Chapter chapter) {
    if (!co_await FindComponent<BaseHomePresenter>()->CanBeginBattle()) {
        co_return;
    }
    // A resumed battle skips this block: it is not checked for action points again, and its saved
    // user data is kept.
    if (!LocalBattleSaveData::LoadResumeData()->IsRunning()) {
        if (CampaignUtility::IsFinishAnyCampaign(CampaignType::AP)) {
            // Not awaited, and the start is dropped. The player has to start again, by which time
            // the campaign list may have been fetched anew.
            FinishCanpaignProcess(CampaignType::AP);
            co_return;
        }
        const int cost = CampaignUtility::GetCalcStaminaValue(chapter, chapter.RequireAp());
        // Having exactly the cost is enough: with a cost of 10, 10 points pass and 9 open the
        // recovery dialog.
        if (GetDataStore<UserDataStore>()->ActionPoint.Value() < cost) {
            _headerModel->ShowRecoveryActionPointDialog(false);
            co_return;
        }
        LocalBattleUserSaveData::Delete();
    }
    // Saved before the scene changes, because InterruptedChapter needs this id along with the
    // battle record to offer a resume.
    QuorSaveUtility::Save(SaveKeys::BattleChapterId, chapter.Id());
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::QuestStartVoice);
    GameManager::ChangeScene(SceneName::Battle);
}

Task<> BaseHomeModel::FinishCanpaignProcess(CampaignType campaignType) {
    constexpr std::array MessageKeys{"campaing_reduce_stopped_1", "campaing_reduce_stopped_2",
                                     "campaing_reduce_stopped_3"};
    // The message is picked by distance from AP, so AP itself gives the first key. A type outside
    // the three from AP on makes at() throw, so a new campaign type needs a key here.
    const char* messageKey = MessageKeys.at(static_cast<int>(campaignType) - static_cast<int>(CampaignType::AP));
    co_await CommonDialog::ShowCommonDialog(TextManager::Get("campaing_finished"), TextManager::Get(messageKey),
                                            Size::Small);
    // The button is refreshed after the new list is stored, and left as it was if the request
    // failed.
    if (co_await RequestGetCampaignList() == 0 && campaignType == CampaignType::AP) {
        _headerModel->CharengeButtonUpdate();
    }
}

} // namespace Quor
