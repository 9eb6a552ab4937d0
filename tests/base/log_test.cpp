/*
 * Checks that control bytes in logged text come out as visible escapes, while accents, tabs and
 * line breaks pass unchanged.
 */
#include "base/log.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

TEST(Log, KeepsWhatItQuotesFromSteeringTheTerminal) {
    testing::internal::CaptureStderr();
    // The literal is split so that the 0 is not read as part of the hex escape.
    Log::Info("é\t\x1b[2J\r\xc2\x9b"
              "0m\nnext");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "é\t\\x1b[2J\\x0d\\x9b"
                                                      "0m\nnext\n");
}

} // namespace
} // namespace Quor
