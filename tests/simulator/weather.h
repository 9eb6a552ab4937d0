#pragma once

#include "engine/engine.h"

#include <string>
#include <string_view>
#include <vector>

/// What goes wrong between the game and its server, its disk and its clock. Each mishap is a command of `quor-drive`.
namespace Quor::Weather {

/// From now on nothing goes wrong.
void Clear();

/// An environment variable that is set when a stored file has been changed before this start.
constexpr const char* DamageNote = "QUOR_STORED_FILE_CHANGED";

/// A request, and what became of it.
struct Exchange {
    std::string Path;
    /// The scene that was open when it was sent.
    Ref<Node> Scene;
    /// In the loop's seconds.
    double SentAt = 0;
    double AnsweredAt = 0;
    /// That of the reply; `NoAnswer` when none arrived.
    int ResultCode = 0;
    /// The weather made it fail, and not the server.
    bool IsStaged = false;
    /// An earlier one to the same path was still out.
    bool IsRepeated = false;
};

/// Those that have been answered by now and were not taken before, oldest answer first.
std::vector<Exchange> TakeAnswered();

bool IsDiskFull();

/// When the last reply comes, or came, in the loop's seconds.
double LastAnswerAt();

/// Whether a request to such a path failed, or the disk was ever full, since the game started.
bool MayHaveSpoilt(std::string_view path);

/// Whether a logged error follows from the weather since the game started.
bool Explains(std::string_view error);

} // namespace Quor::Weather
