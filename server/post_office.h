#pragma once

#include "protocol/models/inventory.h"

namespace Quor::LocalServer {

/// A mail that every account gets once. Days count from that of the sign-up, which is day 1.
struct Mail {
    int Id = 0;
    int Day = 1;
    std::string Title;
    std::string Body;
    SharedList<Server::Models::ItemObject> Items;
    /// Takes the place of an agent that the player already owns.
    Server::Models::ItemObject Exchange;
    /// Through this day, and while it is unread, it opens by itself on the home screen.
    int OfferedUntilDay = 0;
    RECORD(Id, Day, Title, Body, Items, Exchange, OfferedUntilDay)
};

/// A piece of news that opens by itself on the home screen, between two of the player's days.
struct OfferedNews {
    int Id = 0;
    int Day = 1;
    int OfferedUntilDay = 0;
    RECORD(Id, Day, OfferedUntilDay)
};

/// The file `content/server/mail.json`.
struct PostOffice {
    SharedList<Mail> Mails;
    SharedList<OfferedNews> News;
    RECORD(Mails, News)
};

} // namespace Quor::LocalServer
