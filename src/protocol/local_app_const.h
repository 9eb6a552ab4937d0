/*
 * Gives names to the fixed numbers and texts that tables and messages carry, with no state and no
 * logic. Scoped enumerations need a cast to become a number, while the unscoped ones and the plain
 * constants convert by themselves. The enumerators have their values written out, because a stored
 * row or a message holds the number: renumbering one changes the meaning of existing data. A few
 * constants depend on each other, such as `ResumeTime`, which is (99 * 60 + 99) * 1000, from
 * `LimitClearTime` and `ConversionTime`.
 */
#pragma once

/// Numbers and enumerations that the client, the master tables and the server agree on.
namespace Quor::LocalAppConst {

constexpr int Empty = 0;
constexpr int On = 1;
constexpr int Off = 0;

constexpr int IosPlatformId = 1;
constexpr int AndroidPlatformId = 2;
constexpr int OtherPlatformId = 100;

// One whole in per mille. All three divisors are integers, so the type of the other operand
// matters: 250 / 1000 is 0, but 250.0f / 1000 is 0.25, and 255 / `ThousandthRatePercentage` gives
// 25, not 25.5.
constexpr int ThousandthRate = 1000;
constexpr int HundredRate = 100;
/// Divides a per-mille value into a percentage.
constexpr int ThousandthRatePercentage = 10;
constexpr int TimeOutParameter = -1;

constexpr int NpcGroup = 5;
constexpr int MaxGroup = 6;
constexpr int MaxSponerPoint = 8;
// The same number as `Rarity::Legend`. `Rarity::Veyra`, 99, lies outside this limit, so a table
// sized by it has no place for that rarity.
constexpr int MaxRarity = 5;

/// Seconds in a minute.
constexpr int ConversionTime = 60;
/// The result screen caps both the minutes and the seconds of a clear time at this.
constexpr int LimitClearTime = 99;
constexpr int LimitClearHitCount = 999;
// The digit goes with the length of the cap: 3 for `LimitClearHitCount`, 999, and 2 for
// `LimitClearTime`, 99. Change a cap and its format together.
constexpr const char* HitCountLen = "d3";
constexpr const char* ClearTimeLen = "d2";
/// A resumed battle has lost its stopwatch and reports this many milliseconds: 99 minutes and 99 seconds.
constexpr int ResumeTime = 6039000;

// The password has a range, 8 to 12, but the two codes have only an upper limit, so these
// constants alone do not rule out an empty code.
constexpr int TakeOverCodeCharacterMax = 20;
constexpr int TakeOverPassCharacterMax = 12;
constexpr int TakeOverPassCharacterMin = 8;
constexpr int AccountDeleteCodeCharacterMax = 12;

/// A placeholder: each deployment registers its own login channel.
constexpr const char* ReleaseLineChannelID = "0000000000";
constexpr const char* FaceBookText = "Facebook";
constexpr const char* SignInWithAppleText = "Sign in with Apple";
constexpr const char* GameCenterText = "GameCenter";
constexpr const char* LineText = "LINE";
constexpr const char* GooglePlayText = "GooglePlay";
constexpr const char* NotificationchannelId = "QUOR";

namespace GachaCategory {
// A ten-shot draw is a category of its own, one above its single draw: 1 and 2, 3 and 4, 5 and 6.
// A test for special, paid or event draws therefore has to accept both numbers of the pair.
constexpr int GoldGacha = 0;
constexpr int SpecialGacha = 1;
constexpr int SpecialTenShotGacha = 2;
constexpr int PaidStoneGacha = 3;
constexpr int PaidStoneTenShotGacha = 4;
constexpr int EventGacha = 5;
constexpr int EventTenShotGacha = 6;
constexpr int RouletteEventGacha = 7;
constexpr int BoxEventGacha = 8;
constexpr int VeyraGacha = 9;
} // namespace GachaCategory

enum class GrowthType { Coefficient = 0, Add = 1 };

enum class EquipmentType {
    // Zero is already `Weapon`, so "no type" needs a negative value. A field that merely starts at
    // zero reads as a weapon, not as unset.
    Default = -1,
    Weapon = 0,
    Protector = 1,
    Ring = 2,
    Familiar = 3,
    Bracelet = 4,
    Necklace = 5,
    Special = 6,
};

enum class AttributeType {
    Normal = 0,
    Tree = 1,
    Fire = 2,
    Soil = 3,
    Gold = 4,
    Water = 5,
};

// The numbers are no scale of strength: the hyper forms are 1 and 3, the ordinary ones 2 and 4.
// Compare for equality, not with less or greater.
enum class WeakSystemType {
    None = 0,
    HyperWeakAttribute = 1,
    WeakAttribute = 2,
    HyperResistAttribute = 3,
    ResistAttribute = 4,
};

namespace Rarity {
constexpr int None = 0;
constexpr int Common = 1;
constexpr int NoCommon = 2;
constexpr int Rare = 3;
constexpr int Epic = 4;
constexpr int Legend = 5;
constexpr int Veyra = 99;
} // namespace Rarity

/// Converts to a number, as the text of a buff passes it on.
enum BuffTextType : int { Direct = 0, Percentage = 1 };

// Numbered the other way round from `BuffTextType`, where `Direct` is 0 and the rate is 1. Passing
// one on as the other turns a per-mille value into a direct one, so map them case by case.
enum class BuffIncreaseType { PerMille = 0, Direct = 1 };

enum class BuffDamageIncreaseCondition {
    Always = 0,
    NotMove = 1,
    Fly = 2,
    NotFly = 3,
    BossStage = 4,
    NotBossStage = 5,
    BuffEffect = 6,
    AttackerHpOrMore = 7,
    AttackerHpOrLess = 8,
    DefenderHpOrMore = 9,
    DefenderHpOrLess = 10,
    DistanceOrMore = 11,
    DistanceOrLess = 12,
    Move = 13,
};

// Shares names with `BuffDamageIncreaseCondition` but not numbers: `Move` is 1 here and 13 there,
// `BossStage` 6 here and 4 there. A raw number has to be cast to the enumeration that fits its
// kind of buff.
enum class BuffDamageReduceCondition {
    Always = 0,
    Move = 1,
    DefenderHpOrMore = 2,
    DefenderHpOrLess = 3,
    LongAttack = 4,
    ShortAttack = 5,
    BossStage = 6,
    NotBossStage = 7,
    Front = 8,
    Back = 9,
};

namespace SkillGrantType {
constexpr int All = 0;
constexpr int PlayerOnly = 1;
constexpr int EnemyOnly = 2;
constexpr int FimiliarOnly = 3;
} // namespace SkillGrantType

namespace SkillBelongType {
constexpr int CurrentUnit = 0;
constexpr int AllUnit = 1;
} // namespace SkillBelongType

enum class GiftType { Item = 0, Skill = 1, RecoveryHp = 2 };

namespace ItemCategory {
// No category is 0, and 3, 7 and 8 are free, so an unset category matches none of these and the
// values do not suit a dense array.
constexpr int SystemType = 1;
constexpr int EquipmentId = 2;
constexpr int CostumeId = 4;
constexpr int ComicId = 5;
constexpr int VeyraId = 6;
constexpr int SystemVoiceId = 9;
} // namespace ItemCategory

/// Rows are found by these and by `WeaponCategory`, so both convert to numbers.
enum ItemId : int {
    Crystal = 100001,
    FreeCrystal = 100002,
    FreeGold = 100003,
    Exp = 100004,
    Gold = 199999,
    KaelisR1Weapon = 208001,
    PellisR1Weapon = 209001,
    RouletteItemId = 98005,
    SpecifiedChangeAttribute = 199998,
    RandomChangeAttribute = 199997,
    // These five do not follow the order of `AttributeType`: fire, water, tree, soil and gold run
    // downwards here, while there the order is tree, fire, soil, gold, water. Look the item up by
    // case; an offset from the attribute gives the wrong one.
    FireChangeAttribute = 199996,
    WaterChangeAttribute = 199995,
    TreeChangeAttribute = 199994,
    SoilChangeAttribute = 199993,
    GoldChangeAttribute = 199992,
    EventPackTicket = 98020,
    /// Never held: receiving it extends the pass by its `Value1` in days.
    AdSkipPass = 130010,
};

enum class GrowthGroupId { Exp = 10, Gold = 11, VeyraGradeUp = 12, EquipmentGradeUp = 13 };

namespace ChapterId {
// Both this and `HardChapterTerms` lie below `HardChapterId`, so 1075 is still a normal chapter
// and 2000 is the first number in the hard range.
constexpr int First = 101;
/// Winning it opens the hard mode.
constexpr int HardChapterTerms = 1075;
/// The ids of hard chapters begin here.
constexpr int HardChapterId = 2000;
} // namespace ChapterId

enum class ChapterMode { Normal = 0, Hard = 1, Event = 2, Expedition = 3 };

// 8 and 12 are not used, so the highest value, 20, is more than the number of types. Size a table
// by the highest value, not by the count.
enum class ShopType {
    ResoucePack = 0,
    SeasonPass = 1,
    TreasureBox = 2,
    CostumeShop = 3,
    CostumeTicketShop = 4,
    CrystalShop = 5,
    GoldShop = 6,
    MerchantShop = 7,
    SpecialPack = 9,
    DailyPack = 10,
    WeeklyPack = 11,
    PaidStoneShop = 13,
    EventShop = 14,
    VeyraShop = 15,
    ADSkip = 16,
    ExchangeShop = 17,
    VoteShop = 18,
    VeyraGacha = 19,
    SystemVoiceShop = 20,
};

// Unscoped, so `All`, `Sword` and the rest are visible directly in `LocalAppConst`, next to those
// of `ItemId` and `BuffTextType`. Another unscoped enumerator or a constant there with one of
// these names, or with `Gold` or `Direct`, does not compile.
enum WeaponCategory : int {
    All = 0,
    Sword = 1,
    Lance = 2,
    Knife = 3,
    HandGun = 4,
    Shuriken = 5,
    Knuckle = 6,
    RailGun = 7,
    Sickle = 8,
    BattleAxe = 9,
    Grenade = 10,
};

enum class ResoucePackKind { NormalChapter = 0, HardChapter = 1, Generally = 2 };

// There is no 2. A cast from that number compiles and matches no enumerator, so a switch over a
// received value needs a default.
enum class TakeoverAuthType {
    Normal = 0,
    Line = 1,
    GooglePlay = 3,
    SignInWithApple = 4,
    GameCenter = 5,
};

enum class ShopPackType {
    Bought = 0,
    Free = 1,
    Coin = 2,
    MoveShop = 3,
    AddRewardGet = 4,
    AD = 5,
};

enum class ShopsType { Special = 9, Daily = 10, Weekly = 11 };

// Positions of tabs, not types of shops: the daily shop is 10 in `ShopsType` and `ShopType`, but 1
// here. The three keep the same order, so the type less 9 gives the tab.
enum class ShopsTabIndex { Special = 0, Daily = 1, Weekly = 2 };

// Neither value is zero, so both count as true when tested as a number. Compare with `Enable`
// itself.
enum class PriorityNum { Disable = 1, Enable = 11000 };

enum class AchievementTabIndex {
    None = -1,
    DailyQuest = 0,
    Achievement = 1,
    Event = 2,
    Stamp = 3,
};

// Not interchangeable with `AchievementTabIndex`: 2 is the event tab there and a chapter reward
// here, and `Stamp` is 3 there and 4 here.
enum class AchievementMissionType {
    DailyQuest = 0,
    Achievement = 1,
    ChapterProgressReward = 2,
    CumulativeDailyPoints = 3,
    Stamp = 4,
    StampBox = 5,
};

/// What a mission asks for. The first ones are read off the account, and the others are counted as they happen.
enum class AchievementTargetType {
    // The numbers come in blocks by the tens, which leaves room to add a target to its group
    // without moving the others.
    QuestClear = 1,
    Level = 2,
    AgentsOwned = 3,
    DailyPoints = 4,
    Stamps = 5,
    Expedition = 6,

    LogIn = 10,
    TakeLoginBonus = 11,
    TakeTimeBonus = 12,
    RefillEnergy = 13,
    EarnSeasonPoints = 14,

    // The subject of these is the quest's event, if it has one.
    FinishBattle = 20,
    WinBattle = 21,
    DefeatMonster = 22,
    EnterEventQuest = 23,

    // The item.
    CollectItem = 30,
    SpendItem = 31,
    // The type of the shop.
    TakePack = 32,
    OpenTreasureBox = 33,

    WearGear = 40,
    LevelUpGear = 41,
    Synthesize = 42,
    GradeUpAgent = 43,
    RaiseAbility = 44,
};

// The numbers do not follow the course of a mission, which goes from 2 to 1 to 3. A test such as
// "at least `Achievement`" would also let through one in progress. The same numbers stand in
// `UserAchievement::State`.
enum class DailyQuestConditionStateType { Achievement = 1, InProgress = 2, RewardReceived = 3 };

enum class AchievementCountType { Default = 0, AchievementActive = 1, AssignmentAchievementActive = 2 };

enum class TriggerHelpScene {
    Special = 0,
    Home = 1,
    Shop = 2,
    Equip = 3,
    Ability = 4,
    Event = 5,
    BattleFailed = 6,
    TimeBonus = 7,
    Collaboration = 8,
    EquipDetail = 9,
    ItemSynthesis = 10,
    ExchangeEvent = 11,
    BoxGachaEvent = 12,
    EquipSynthesis = 13,
    VeyraCrystal = 14,
    SystemVoice = 15,
};

enum class TriggerHelpType {
    None = 0,
    FirstTime = 1,
    TriggerButton = 2,
    TriggerConditions = 3,
    TriggerChapter = 4,
    TriggerChapterButton = 5,
};

// 1 to 5 agree with `TriggerHelpScene`, but 0 is no jump here and `Special` there, and the scenes
// from 6 on have no counterpart.
enum class AchievementDialogJumpSceneType {
    None = 0,
    Home = 1,
    Shop = 2,
    Equipment = 3,
    Ability = 4,
    Event = 5,
};

enum class HomeSubJumpSceneType {
    None = 0,
    Daily = 1,
    SeasonPass = 2,
    LoginBonus = 3,
    RecoveryActionPoint = 4,
};

enum class ShopSubJumpSceneType { None = 0, Gold = 1 };

enum class EquipSubJumpSceneType { None = 0, GladeUp = 1, Select = 2, Synthesis = 3 };

enum class IngameVoice {
    Invalid = -1,
    Attack = 0,
    Damaged = 1,
    Dead = 2,
    // The number of voices, not a voice. A new one takes this value and moves `Max` up by one, so
    // that arrays and loops bounded by it still fit.
    Max = 3,
};

enum class AbilityId { HP = 101, Attack = 102 };

enum class ChapterBuffType { Rate = 1, Amount = 2 };

enum class EventType {
    Default = 0,
    SynthesisEvent = 1,
    ExchangeEvent = 2,
    VoteEvent = 3,
    BoxGachaEvent = 4,
};

enum class VeyraDialogue {
    None = -1,
    Normal = 0,
    Win = 1,
    Lose = 2,
    Thanx = 3,
};

enum class TriggerTutorials { Default = 0, TutorialTriggerTimeBonus = 1, Achivement = 2 };

enum class EventBannerViewType { Lock = 0, Hidden = 1 };

// A `RebirthBattleRequest` starts with 0, so a caller that forgets the cost sends `Default`, not
// `Free`.
enum class RebirthCostType { Default = 0, Free = 1, AD = 2, Crystal = 3 };

enum class IsSkipAdType { Default = 0, IsSkipAd = 1 };

enum class BoxGachaItemSetType { Default = 0, Featured = 1, PickUp = 2 };

enum class RecoveryHpBuffTargetType { StartMaxHp = 0, ConsideringBuffsMaxHp = 1 };

// The reverse order of `BuffDamageReduceCondition`, where the long attack, 4, comes before the
// short one, 5.
enum class SuccessfulAttackBuffType { ShortAttack = 0, LongAttack = 1 };

enum class OugiBuffTargetType { All = 0, OnlyOugiMover = 1 };

enum class VeyraSaleType { None = 0, ShopPack = 1, Gacha = 2 };

enum class IsQuantityGrowth { None = 0, Use = 1 };

} // namespace Quor::LocalAppConst
