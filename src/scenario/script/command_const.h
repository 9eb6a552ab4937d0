#pragma once

#include <array>
#include <string_view>

/// The marks of the script format, and the enumerations that tags name.
namespace Quor::CommandConst {

constexpr char CommentStart = ';';
constexpr char LabelStart = '*';
constexpr std::string_view SelectStartCommandString = "[select]";
constexpr std::string_view SelectEndCommandString = "[/select]";
constexpr std::string_view ChoiceCommandString = "choice";
constexpr std::string_view SplitCharacters = "[] =\"*";
/// Full-width twins of the marks, easily typed by mistake.
constexpr std::array<std::string_view, 3> ErrorCharacters = {"；", "＝", "＊"};

/// What a tag without a better default reads as when it is left out.
constexpr std::string_view Unset = "未設定";
constexpr std::string_view DefaultLanguage = "ja";

// Scripts spell these two as they stand here.
enum class CharacterPosition { center, left, right, left_half, right_half, Extra1 };
enum class MoveType { ToRight, ToLeft, ToBottom, ToTop };

enum class Direction { Center, Top, Bottom, Left, LeftTop, LeftBottom, Right, RightTop, RightBottom };
enum class FingerDir { Bottom, Left, Top, Right };
enum class Layer { All = -1, Layer0, Layer1, Layer2, Layer3, Layer4, ClearAll = 99 };
enum class Depth { None = -1, Depth0, Depth1, Depth2 };
enum class Face { All, Stand, Icon };

} // namespace Quor::CommandConst
