#pragma once

#include "base/files.h"
#include "engine/async/background.h"
#include "persistence/stores/data_store.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {

/// An empty save folder, fresh stores and the game's own tables.
class PersistenceTest : public EngineTest {
protected:
    PersistenceTest() {
        SetDataFolder(Folder.Path());
        TestTables::UsePacked();
    }

    ~PersistenceTest() override {
        FinishWrites();
        DataStoreManager::Instance().DeleteAllDataStore();
    }

    static void FinishWrites() {
        Background::WaitUntilIdle();
        Loop::RunFrames(2);
    }

    /// What was read and written before is forgotten, but for the files.
    static void StartAnew() {
        FinishWrites();
        Loop::Reset();
        DataStoreManager::Instance().DeleteAllDataStore();
    }

    TemporaryFolder Folder;
};

} // namespace Quor
