#pragma once

#include "base/bytes.h"
#include "base/date_time.h"
#include "engine/math/color.h"

#include <functional>

/// The purchase code's helpers for texts, times, paths and numbers.
namespace Quor::QuorIAP::Utility {

// Text

std::string BytesToHexString(ByteView bytes);
/// With a comma between the thousands.
std::string Separate(int number);
/// For a URL. A line feed becomes a carriage return and a line feed.
std::string MyEscapeURL(std::string_view text);
/// Whether any character lies outside ASCII.
bool IsZenkaku(std::string_view text);
std::string EraseUtfBom(std::string_view text);
/// White for a text that is no colour.
Color GetHtmlStringColor(std::string_view text);

// Time

/// Truncated towards zero.
std::int64_t DateTimeToUnixTime(DateTime dateTime);
DateTime UnixTimeToDateTime(std::int64_t seconds);
/// Throws `FormatError` for a text that is no integer.
DateTime UnixTimeToDateTime(std::string_view seconds);
std::optional<DateTime> TryUnixTimeToDateTime(std::string_view seconds);

// Paths

constexpr char PathSeparator = '/';

std::string ChangePathSeparator(std::string_view path);
std::string ErasePathEndSeparator(std::string_view path);
std::string PathCombine(std::string_view path1, std::string_view path2);
/// With `isSubTarget` also the subfolders, except hidden ones. Throws `FileError`.
void FolderCopy(std::string_view sourcePath, std::string_view destPath, bool isSubTarget, bool isOverwrite);

// The rest

template <class... Parameters, class... Arguments>
void CallAction(const std::function<void(Parameters...)>& action, Arguments&&... arguments) {
    if (action) {
        action(std::forward<Arguments>(arguments)...);
    }
}

bool RandomByPercent(int percent);
int Get2DFigureEdgeNumByVertexNum(int vertices);
/// Moves a height that was laid out for a wide screen towards the top (`align` 1) or the bottom (-1) of this one.
float getYWithRatio(float y, float align);
void ApplicationForceQuitWithError();

} // namespace Quor::QuorIAP::Utility
