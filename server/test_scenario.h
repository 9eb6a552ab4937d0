#pragma once

#include "protocol/models/home.h"
#include "protocol/models/inventory.h"

#include <map>

namespace Quor::LocalServer {

/// Makes requests to one endpoint or file go wrong.
struct StagedFailure {
    /// Matches any address that ends with it.
    std::string Path;
    /// One of these three says how: a refusal, an HTTP error, or a body that breaks off half-way.
    int ResultCode = 0;
    int HttpStatus = 0;
    bool CutShort = false;
    /// How many requests fail; all of them when absent.
    std::optional<int> Times;
    /// How many requests succeed first.
    int After = 0;
    /// Counts each matching address by itself.
    bool EachAddress = false;
    RECORD(Path, ResultCode, HttpStatus, CutShort, Times, After, EachAddress)
};

/// Counts for the missions as if the player had done it (see rules/rewards/deeds.h).
struct StagedDeed {
    int Deed = 0;
    int Times = 1;
    int Subject = 0;
    RECORD(Deed, Times, Subject)
};

/// What an account gets at sign-up on top of the usual.
struct HeadStart {
    int Level = 0;
    SharedList<Server::Models::ItemObject> Items;
    /// All that there is of these, in place of the usual.
    std::optional<int> Gold;
    std::optional<int> Crystals;
    SharedList<int> ClearedChapters;
    std::optional<int> ActionPoint;
    std::optional<int> TutorialState;
    /// The days of the login bonus taken so far, the last of them today. Without it a settled account gets none.
    std::optional<int> LoginBonusDays;
    /// Moves the sign-up back by so many days. With 0, a settled account is a beginner again.
    std::optional<int> AgeInDays;
    SharedList<StagedDeed> Deeds;
    RECORD(Level, Items, Gold, Crystals, ClearedChapters, ActionPoint, TutorialState, LoginBonusDays, AgeInDays, Deeds)
};

/// A situation staged by a test, as a JSON file with these members in snake_case. The server reads the file again
/// whenever it changes. Nothing of it can be set over HTTP.
struct TestScenario {
    /// Stops the server's clock at this time.
    std::optional<DateTime> Now;
    /// Moves the clock, stopped or running.
    std::int64_t ClockOffsetSeconds = 0;
    bool Maintenance = false;
    bool ForcedUpdate = false;
    /// Where the update is to be had.
    std::string StoreLocation;
    bool Banned = false;
    bool PurchasesStopped = false;
    std::string TermsUpdatedAt = "2025-01-01T00:00:00+00:00";
    HeadStart Account;
    SharedList<Shared<Server::Models::Campaign>> Campaigns;
    SharedList<StagedFailure> Failures;
    RECORD(Now, ClockOffsetSeconds, Maintenance, ForcedUpdate, StoreLocation, Banned, PurchasesStopped, TermsUpdatedAt,
           Account, Campaigns, Failures)
};

/// Follows a scenario file. Without one, the scenario is the ordinary state of things.
class ScenarioWatcher {
public:
    explicit ScenarioWatcher(std::string path) : _path(std::move(path)) {}

    const TestScenario& Current();

    /// The failure staged for this address, if any is left.
    std::optional<StagedFailure> TakeFailure(std::string_view address);

private:
    std::string _path;
    std::string _text;
    TestScenario _scenario;
    /// The requests that each failure has matched, by its place in the list and, where it counts so, their address.
    std::map<std::pair<int, std::string>, int> _matches;
};

} // namespace Quor::LocalServer
