#pragma once

#include "base/log.h"
#include "engine/assets/content.h"
#include "engine/loop/loop.h"
#include "engine/loop/random.h"

#include <gtest/gtest.h>
#include <utility>

namespace Quor {

/// Gives each test an empty world, and fails it on a logged error that it does not take.
class EngineTest : public testing::Test {
protected:
    EngineTest() {
        Random::Seed(1);
        Log::SetErrorWatcher([this](std::string_view error) { _errors.emplace_back(error); });
    }

    ~EngineTest() override {
        Loop::Reset();
        Log::SetErrorWatcher(nullptr);
        for (const std::string& path : _provided) {
            Content::Withdraw(path);
        }
        for (const std::string& error : _errors) {
            ADD_FAILURE() << "logged: " << error;
        }
    }

    std::vector<std::string> TakeErrors() { return std::exchange(_errors, {}); }

    /// Adds a file to the content for this test.
    void Provide(const std::string& path, std::string text) {
        Content::Provide(path, std::move(text));
        _provided.push_back(path);
    }

private:
    std::vector<std::string> _errors;
    std::vector<std::string> _provided;
};

} // namespace Quor
