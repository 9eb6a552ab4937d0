#pragma once

#include "base/files.h"
#include "protocol/models/account.h"
#include "protocol/schema/game_constants.h"
#include "server/endpoint.h"
#include "server/json_file.h"
#include "tests/support/master_tables.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace Quor::LocalServer {

struct EmptyRequest {
    RECORD()
};

/// Calls endpoints directly, on the packed tables with any of them replaced, at a time that the test sets.
class ServerTest : public testing::Test {
protected:
    /// Rows without an id are numbered from 1.
    template <class Table>
    void Use(std::vector<TestTables::RowCells> rows) {
        std::int64_t id = 0;
        for (auto& row : rows) {
            row.try_emplace("Id", ++id);
        }
        _tables[std::string(TestTables::LayoutOf<Table>().FileName)] = TestTables::File<Table>(rows);
        _data.reset();
    }

    /// All other constants read as 0.
    void UseConstants(const std::map<std::string, int>& constants) {
        std::vector<TestTables::RowCells> rows;
        for (const auto& [key, value] : constants) {
            rows.push_back({{"TextKey", key}, {"Value", std::to_string(value)}});
        }
        Use<MasterData::GameConstants>(rows);
    }

    /// Throws `Refusal`.
    std::string PostJson(std::string_view path, const std::string& body) {
        if (!_data || !_data->IsOfMonth(Now)) {
            _data.emplace(_tables, Now);
        }
        const Endpoint* endpoint = Endpoint::Find(path);
        if (!endpoint) {
            throw std::invalid_argument("no endpoint is listed as " + std::string(path));
        }
        Call call{_deployment, *_data, Scenario, _accounts, _sessions, _dice, &_session, Now};
        auto transaction = _accounts.Begin();
        std::string reply = endpoint->Answer(call, body);
        transaction.Commit();
        return reply;
    }

    template <class Reply = Models::CheckTakeOverDataResponse, class Request = EmptyRequest>
    Reply Post(std::string_view path, const Request& request = {}) {
        return Json::Deserialize<Reply>(PostJson(path, Json::Serialize(request)));
    }

    template <class Request = EmptyRequest>
    int CodeOf(std::string_view path, const Request& request = {}) {
        try {
            Post(path, request);
            return Code::Success;
        } catch (const Refusal& refusal) {
            return refusal.ResultCode;
        }
    }

    void SignUp() {
        const auto reply = Post<Models::SignUpResponse>("/account/sign_up");
        _login = {.Uuid = reply.Uuid, .UserId = static_cast<int>(reply.User->Id)};
        Login();
    }

    /// With the tutorial and all other greetings ahead.
    void SignUpAsNewPlayer() {
        _deployment.SettlesAccounts = false;
        SignUp();
    }

    Models::LoginResponse Login() { return Post<Models::LoginResponse>("/account/login", _login); }
    Models::GetStartupDataResponse Owned() { return Post<Models::GetStartupDataResponse>("/user/get_startup_data"); }
    Account Stored() {
        const auto transaction = _accounts.Begin();
        return _accounts.Load(_login.UserId).value();
    }
    void Store(const Account& account) {
        auto transaction = _accounts.Begin();
        _accounts.Save(account);
        _accounts.Commit(transaction);
    }
    Models::User Me() { return *Owned().User; }

    /// The id of an owned piece of this equipment.
    int Piece(int equipmentId, int index = 0) {
        const auto like =
            Owned().UserEquipments.Where([&](const auto& piece) { return piece->EquipmentId == equipmentId; });
        return static_cast<int>(like[index]->Id);
    }

    TestScenario Scenario;
    UnixTime Now = ToUnix(DateTime(2031, 1, 15, 12, 0, 0, DateTimeKind::Local));

private:
    TemporaryFolder _folder;
    MasterData::TableFiles _tables = MasterData::ReadTableFiles(ExecutableFolder() + "/../content/tables");
    std::optional<GameData> _data;
    Deployment _deployment{.Post = ReadJsonFile<PostOffice>(ExecutableFolder() + "/../content/server/mail.json"),
                           .SettlesAccounts = true};
    Accounts _accounts{_folder.Path()};
    Sessions _sessions;
    Session _session;
    Dice _dice{1};
    Models::LoginRequest _login;
};

} // namespace Quor::LocalServer
