/*
 * Works out a player's mail from the deployment's list, the time of sign-up and the account's
 * receipts. A mail waits from its day until there is a receipt for it; receiving it awards the
 * items and adds that receipt, from which the history is then built. `ReceiveMail` looks the mail
 * up in the same inbox that is listed, so both apply the same exchanges. The home report uses the
 * same test of waiting for its badge, and a span of days for what opens by itself.
 */
#include "server/rules/rewards/mail.h"

#include "protocol/models/mail.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using Models::ItemObject;
using Models::MailObject;

/// Day 1 begins with the sign-up.
UnixTime StartOfPlayersDay(const Player& player, int day) {
    // After a sign-up at 15:00 on the 10th, day 1 begins at that very moment, because the maximum
    // lifts it from the start of the 10th, and day 3 begins with the start of the 12th.
    const UnixTime signUp = ToUnix(player.User.RegisteredAt);
    // By way of noon, since a day is not always 24 hours long.
    return std::max(signUp, StartOfDay(StartOfDay(signUp) + (day - 1) * Day + Day / 2));
}

// The last day counts in full: an offer until day 3 ends when day 4 begins.
bool IsOffered(const Player& player, int fromDay, int untilDay) {
    return StartOfPlayersDay(player, fromDay) <= player.Now && player.Now < StartOfPlayersDay(player, untilDay + 1);
}

Shared<MailReceipt> ReceiptOf(const Player& player, int mailId) {
    return FindBy(player.Account.MailReceipts, &MailReceipt::MailId, mailId);
}

bool IsWaiting(const Player& player, const Mail& mail) {
    return StartOfPlayersDay(player, mail.Day) <= player.Now && !ReceiptOf(player, mail.Id);
}

// An item of an agent that the player already owns is replaced by the mail's exchange. This is
// decided anew at each call, so a waiting mail can change its contents when an agent is won.
Records<ItemObject> Attachments(const Player& player, const Mail& mail) {
    auto items = Records<ItemObject>::Empty();
    for (const ItemObject& item : mail.Items) {
        items.push_back(Share(ItemObject(player.OwnsAgentOf(item.ItemId) ? mail.Exchange : item)));
    }
    return items;
}

Shared<MailObject> Describe(const Mail& mail, Records<ItemObject> items, MailObject::States state, DateTime since) {
    return Share(MailObject{
        .UserDeliveryItemId = mail.Id,
        .MailId = mail.Id,
        .Title = mail.Title,
        .Body = mail.Body,
        .Items = items.Copy(),
        .State = state,
        .StateChangedAt = since,
    });
}

// Adds up the counts by item first, since two stacks of one item may fit singly but not together:
// 60 and 60 do not fit where there is room for 100.
bool Fits(const Player& player, const Records<ItemObject>& items) {
    std::map<int, std::int64_t> totals;
    for (const auto& item : items) {
        totals[item->ItemId] += item->ItemCount;
    }
    return std::ranges::all_of(totals, [&](const auto& total) { return player.HasRoomFor(total.first, total.second); });
}

} // namespace

Records<MailObject> Inbox(const Player& player) {
    Records<MailObject> inbox;
    for (const Mail& mail : player.Deployment.Post.Mails) {
        if (IsWaiting(player, mail)) {
            const DateTime sentAt = ToDate(StartOfPlayersDay(player, mail.Day));
            inbox.push_back(Describe(mail, Attachments(player, mail), MailObject::Unread, sentAt));
        }
    }
    // An unread mail carries the start of its day as its time. Mails of the same time keep the
    // order of the deployment's list.
    std::ranges::stable_sort(inbox.Items(), std::greater(), [](const auto& mail) { return mail->StateChangedAt; });
    return inbox;
}

Records<MailObject> MailHistory(const Player& player) {
    Records<MailObject> history;
    for (const Mail& mail : player.Deployment.Post.Mails) {
        if (const auto receipt = ReceiptOf(player, mail.Id)) {
            history.push_back(Describe(mail, receipt->Items, MailObject::Read, receipt->ReceivedAt));
        }
    }
    return history;
}

bool ReceiveMail(Player& player, int mailId) {
    // Asked before the inbox is searched, because a received mail is no longer there and would be
    // reported as not found.
    Require(!ReceiptOf(player, mailId), Code::MailAlreadyConfirmed);
    const auto mail = FindBy(Inbox(player), &MailObject::MailId, mailId);
    Require(mail, Code::MailNotFound);
    if (!Fits(player, mail->Items)) {
        return false;
    }
    for (const auto& item : mail->Items) {
        player.Award(item->ItemId, item->ItemCount, item->ItemAttribute);
    }
    // The receipt keeps the items as they were awarded, after any exchange, so the history does
    // not depend on what the player owns later.
    player.Account.MailReceipts.push_back(Share(MailReceipt{mailId, ToDate(player.Now), mail->Items}));
    return true;
}

void ReportMail(const Player& player, Models::GetHomeInfoResponse& reply) {
    const PostOffice& post = player.Deployment.Post;
    for (const Mail& mail : post.Mails.Where([&](const Mail& each) { return IsWaiting(player, each); })) {
        reply.BadgeMail = LocalAppConst::On;
        if (IsOffered(player, mail.Day, mail.OfferedUntilDay)) {
            reply.OfferwallMailIds.push_back(mail.Id);
        }
    }
    for (const OfferedNews& news : post.News) {
        if (IsOffered(player, news.Day, news.OfferedUntilDay)) {
            reply.OfferwallNewsIds.push_back(news.Id);
        }
    }
}

} // namespace Quor::LocalServer
