#pragma once

namespace Quor::MasterConst {

/// The side of a floor that a wall closes.
enum class MapWallAttribute { LeftWall = 1, RightWall = 2, TopWall = 3, BottomWall = 4 };

/// A secret of a floor.
enum class GimmickType { HiddenBoss = 1 };

/// What a wave brings.
enum class WaveMode { Enemy = 0, NPC = 1 };

/// A visitor met in battle.
enum class NPCType { Angel = 0, Devil = 1, Roulette = 2, Merchant = 3, Hermit = 4, EventRoulette = 5 };

/// How a boss stage announces its boss.
enum class BossAppearEffectType { None = 0, UseEffectOnly = 1 };

/// The light of a stage.
enum class MasterTimeZone { Noon = 0, Evening = 1, Night = 2 };

/// What a button of an error dialog does.
enum class ReactionType { None = 0, MoveTitle = 1, Retry = 2, JumpScene = 3 };

enum class ErrorDialogueType { None = 0, Small = 1, Medium = 2 };

/// What a shop is about.
enum class ShopTargetType { Unknow = 0, Veyra = 1 };

/// When a purchase limit starts to count again.
enum class LimitCycle { Never = 0, Daily = 1, Weekly = 2 };

/// What piles up as a time bonus.
enum class TimeBonusTargetType { Item = 0, ItemPack = 1 };

enum class ClientUpdateType { None = 0, Optional = 1, Require = 2 };

enum class SceneNumber { None = 0, WebView = 1, Title = 1000, Home = 1100, Battle = 1300 };

} // namespace Quor::MasterConst
