/*
 * Converts texts, times and paths, copies folders, and adds a few helpers for chance, layout and
 * quitting. The functions share no state. The path functions build on each other: PathCombine and
 * FolderCopy strip the slashes from the end of a folder's path before they use it, and FolderCopy
 * calls itself for each subfolder it takes along.
 */
#include "purchases/iap/utility.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/format.h"
#include "base/text.h"
#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/render/screen.h"

#include <cstdio>
#include <filesystem>

namespace Quor::QuorIAP {

std::string Utility::BytesToHexString(ByteView bytes) {
    return ToHex(bytes);
}

std::string Utility::Separate(int number) {
    return Format("{0:#,0}", number);
}

// Works on the encoded text, where a line feed has become %0A, so a line feed between a and b
// gives a%0d%0ab.
std::string Utility::MyEscapeURL(std::string_view text) {
    return Replace(PercentEncode(text), "%0A", "%0d%0a");
}

// UTF-8 spends more bytes on a character outside ASCII than UTF-16 spends units, such as 3 against
// 1 for a kana, so the two lengths agree only for pure ASCII.
bool Utility::IsZenkaku(std::string_view text) {
    return Utf16Length(text) != std::ssize(text);
}

std::string Utility::EraseUtfBom(std::string_view text) {
    constexpr std::string_view Mark = "\uFEFF";
    return std::string(text.substr(text.starts_with(Mark) ? Mark.size() : 0));
}

Color Utility::GetHtmlStringColor(std::string_view text) {
    return ParseColor(text).value_or(Color::White);
}

// Half a second before the epoch gives 0, not -1.
std::int64_t Utility::DateTimeToUnixTime(DateTime dateTime) {
    return (dateTime.ToUniversalTime() - DateTime::UnixEpoch()).Ticks() / TimeSpan::TicksPerSecond;
}

DateTime Utility::UnixTimeToDateTime(std::int64_t seconds) {
    return DateTime::FromUnixSeconds(seconds);
}

DateTime Utility::UnixTimeToDateTime(std::string_view seconds) {
    return UnixTimeToDateTime(ParseLong(seconds));
}

std::optional<DateTime> Utility::TryUnixTimeToDateTime(std::string_view seconds) {
    const auto number = TryParseLong(seconds);
    return number ? std::optional(UnixTimeToDateTime(*number)) : std::nullopt;
}

std::string Utility::ChangePathSeparator(std::string_view path) {
    return std::filesystem::path(path).generic_string();
}

// A path of slashes alone becomes empty, since npos + 1 is 0. PathCombine then puts one slash
// back, so / and a give /a.
std::string Utility::ErasePathEndSeparator(std::string_view path) {
    const std::string changed = ChangePathSeparator(path);
    return changed.substr(0, changed.find_last_not_of(PathSeparator) + 1);
}

std::string Utility::PathCombine(std::string_view path1, std::string_view path2) {
    std::string rest = ChangePathSeparator(path2);
    rest.erase(0, rest.find_first_not_of(PathSeparator));
    return ErasePathEndSeparator(path1) + PathSeparator + rest;
}

void Utility::FolderCopy(std::string_view sourcePath, std::string_view destPath, bool isSubTarget, bool isOverwrite) {
    const std::string source = ErasePathEndSeparator(sourcePath);
    const std::string dest = ErasePathEndSeparator(destPath);
    std::error_code ignored;
    // Two different texts can name one folder, for instance through a link, so the file system is
    // asked too. The error code keeps a destination that does not exist yet from throwing here.
    if (source == dest || std::filesystem::equivalent(source, dest, ignored)) {
        return;
    }
    if (!Files::FolderExists(source)) {
        throw FileNotFoundError("FolderCopy: not found sourcePath=[" + source + "]");
    }
    // Listed first, in case the destination lies inside the source.
    const std::vector entries(std::filesystem::directory_iterator(source), {});
    Files::CreateFolder(dest);
    for (const auto& entry : entries) {
        const std::string name = entry.path().filename();
        const std::string target = PathCombine(dest, name);
        // The test for a leading dot applies to folders only, so hidden files are copied.
        if (!entry.is_directory()) {
            if (isOverwrite || !Files::Exists(target)) {
                Files::Copy(entry.path(), target);
            }
        } else if (isSubTarget && !name.starts_with('.')) {
            FolderCopy(entry.path().native(), target, isSubTarget, isOverwrite);
        }
    }
}

bool Utility::RandomByPercent(int percent) {
    constexpr int Always = 100;
    // The draw starts at 0, so 0 percent never hits.
    return Random::Range(0, Always) < percent;
}

// From three points on the figure closes and has an edge per vertex; two points share a single
// edge.
int Utility::Get2DFigureEdgeNumByVertexNum(int vertices) {
    constexpr int FewestOfAPolygon = 3;
    return vertices >= FewestOfAPolygon ? vertices : vertices - 1;
}

// Keeps the distance from the top or bottom edge. At 16:9 half the height is 1330 / (16 / 9) / 2 =
// 374.0625, so y comes back unchanged. At 4:3 it is 498.75: y 300 with align 1 lies 74.0625 below
// the top and becomes 424.6875.
float Utility::getYWithRatio(float y, float align) {
    constexpr float LayoutWidth = 1330;
    constexpr float HalfLayoutHeight = 374.0625F;
    const float aspect = static_cast<float>(Screen::Size().x) / static_cast<float>(Screen::Size().y);
    return (LayoutWidth / aspect / 2 - (HalfLayoutHeight - y * align)) * align;
}

void Utility::ApplicationForceQuitWithError() {
    // Flushed before the quit is requested, so that buffered output is not lost.
    std::fflush(stdout);
    std::fflush(stderr);
    Loop::RequestQuit();
}

} // namespace Quor::QuorIAP
