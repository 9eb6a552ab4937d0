#pragma once

namespace Quor::MasterConst {

/// The side of a floor that a wall closes.
enum class MapWallAttribute { LeftWall = 1, RightWall = 2, TopWall = 3, BottomWall = 4 };

enum class ClientUpdateType { None = 0, Optional = 1, Require = 2 };

enum class SceneNumber { None = 0, WebView = 1, Title = 1000, Home = 1100, Battle = 1300 };

} // namespace Quor::MasterConst
