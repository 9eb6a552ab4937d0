#pragma once

#include "protocol/local_app_const.h"
#include "protocol/schema/fwd.h"
#include "server/call.h"

namespace Quor::LocalServer {

/// One weighted draw from a group of `ItemPacks`. It is item 0 when the group has no row in its term.
Models::ItemObject DrawFromPack(const Call& call, int groupId);

/// An account during one request: the rules for what it owns, and a note of what changed for the reply.
class Player : public Call {
public:
    Player(const Call& call, LocalServer::Account account);

    /// The account of the call's session. Refuses a session without a login.
    static Player LoggedIn(const Call& call);

    /// Adds an item of any kind: currency, experience, equipment, an agent, a comic or a stack.
    void Give(int itemId, int count, int attribute = 0);
    /// Like `Give`, and lists it among what the reply shows as received.
    void Award(int itemId, int count, int attribute = 0);
    /// Only lists it.
    void ListAward(int itemId, int count, int attribute = 0);
    /// Awards it as an entry of its own, where `Award` adds like ones up.
    void AwardApart(int itemId, int count, int attribute = 0);
    /// Awards one draw from a group of `ItemPacks`.
    void AwardPack(int groupId);
    /// Awards a group of `ShopItems`, with the worth of an agent that is already owned.
    void AwardShopItems(int groupKey);
    /// What such a line gives at the player's level.
    int QuantityOf(const MasterData::ShopItem& line) const;
    /// What was awarded since the last call.
    Records<Models::ItemObject> TakeAwards();

    /// Whether so many more stay within the item's stack limit.
    bool HasRoomFor(int itemId, std::int64_t count) const;
    /// Whether the item stands for a comic that the player has already. It is never awarded again.
    bool OwnsComicOf(int itemId) const;
    /// Whether the item stands for an agent that the player has already.
    bool OwnsAgentOf(int itemId) const;
    /// What stands in for an agent that the player has already, as in the boxes.
    Models::ItemObject WorthOfAgent() const;

    /// Refuses the request when the player is short. Free crystals and gold go first, where the item allows them.
    void Spend(int itemId, std::int64_t count);

    /// Adds the agent with its own weapon in hand. An agent that is already owned is only returned.
    Shared<Models::UserVeyra> GiveVeyra(int veyraId);
    Shared<Models::UserEquipment> GiveEquipment(int equipmentId, int attribute = 0);
    /// Refuses an id that is none of the player's pieces.
    Shared<Models::UserEquipment> OwnedPiece(int userEquipmentId) const;

    /// The count may pass the maximum. Spending keeps the progress towards the next point.
    void SetActionPoints(std::int64_t count);
    void SpendActionPoints(int count);

    bool HasAdSkipPass() const;
    /// Refuses a request that claims to have skipped an advertisement without the pass.
    void CheckAdSkip(std::optional<int> isSkipAd) const;

    /// Whether the event is held where the player lives. True for no event.
    bool IsInCountriesOf(int eventManagementId) const;
    /// Whether a dated row applies now: by its event if it names one, else by its own term.
    bool IsOpen(UnixTime start, UnixTime end, int eventManagementId) const;
    template <class Row>
    bool IsOpen(const Row& row) const {
        return IsOpen(row.StartAt(), row.EndAt(), row.EventManagementId());
    }

    /// Appends a new record with its ids filled in.
    template <class T>
    Shared<T> Add(Records<T>& records) {
        auto record = MakeShared<T>();
        record->Id = ++Account.LastRecordId;
        record->UserId = User.Id;
        records.push_back(record);
        return record;
    }

    template <class T>
    Shared<T> FindOrAdd(Records<T>& records, std::int64_t T::* key, std::int64_t value) {
        auto record = FindBy(records, key, value);
        if (!record) {
            record = Add(records);
            (*record).*key = value;
        }
        return record;
    }

    /// A reply that carries the user and what changed, in whichever of the usual members it has.
    template <class Reply>
    Reply Report();
    /// Has `Report` list every item, piece of equipment and agent, changed or not.
    void ReportAllPossessions();

    LocalServer::Account Account;
    Models::User& User;

private:
    void GiveExp(int amount);
    void AddToStack(int itemId, int count, int stackLimit);
    void AddCapped(std::int64_t& balance, std::int64_t count, std::int64_t limit);
    void NoteChange(const Shared<Models::UserItem>& item);
    Stock ActionPointStock() const;
    /// The client would count stocks below zero that the content has made smaller, or quicker to refill.
    void BoundStocks();

    Records<Models::UserItem> _changedItems;
    Records<Models::UserEquipment> _newEquipments;
    Records<Models::UserVeyra> _newVeyras;
    Records<Models::ItemObject> _awards;
    bool _isOverStackLimit = false;
};

template <class Reply>
Reply Player::Report() {
    Reply reply;
    reply.User = Account.User;
    if constexpr (requires { reply.UserItems; }) {
        reply.UserItems = _changedItems;
    }
    if constexpr (requires { reply.UserEquipments; }) {
        reply.UserEquipments = _newEquipments;
    }
    if constexpr (requires { reply.UserVeyras; }) {
        reply.UserVeyras = _newVeyras;
    }
    if constexpr (requires { reply.ReceiveItems; }) {
        reply.ReceiveItems = TakeAwards();
    }
    if constexpr (requires { reply.IsOverStackLimit; }) {
        reply.IsOverStackLimit = _isOverStackLimit;
    }
    return reply;
}

} // namespace Quor::LocalServer
