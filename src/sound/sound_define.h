#pragma once

#include <map>
#include <string_view>

/// The cues that code plays by name. Everything else is played by master id.
namespace Quor::SoundDefine {

enum class BGMType {
    None = 0,
    InternalTitle = 100,
    Home = 101,
    Battle001 = 1000,
    Battle002 = 1001,
};

enum class VoiceType { None = 0 };

/// Master rows store these values.
enum class SEType {
    None = 0,
    SysOk = 1,
    SysCancel = 2,
    SysSelect = 3,
    SysError = 4,
    TitleGameStart = 5,
    QuorSeAbilityStop = 9,
    QuorSeBatPlayerMove = 10,
    QuorSeBatSkillRouletteSpin = 11,
    QuorSeBatRouletteAbilityGet = 12,
    QuorSeBatLavelUp = 13,
    QuorSeBatLuckeyRouletteSpin = 14,
    QuorSeBatLuckeyRouletteStop = 15,
    QuorSeBatRouletteLucky = 16,
    QuorSeBatPlayerDamage = 17,
    QuorSeBatCoinDrop = 18,
    QuorSeBatCoinGet = 19,
    QuorSeBatEnemyDamage = 20,
    QuorSeBatPlayerAttackSword = 21,
    QuorSeBatPlayerAttackDagger = 22,
    QuorSeBatPlayerAttackSpear = 23,
    QuorSeBatPlayerAttackPistol = 24,
    QuorSeBatPlayerAttackStun = 25,
    QuorSeBatPlayerAttackBlowHeavy = 26,
    QuorSeBatPlayerAttackSwing = 27,
    QuorSeBatPlayerAttackThrow = 28,
    QuorSeBatPlayerAttackBomb = 29,
    QuorSeBatEnemyAttackGun = 30,
    QuorSeBatEnemyAttackMachinegun = 31,
    QuorSeBatEnemyAttackBazooka = 32,
    QuorSeBatEnemyAttackLaser = 33,
    QuorSeBatEnemyAttackMagicFire = 34,
    QuorSeBatEnemyAttackMagicFireLand = 35,
    QuorSeBatEnemyAttackMagicLight = 36,
    QuorSeBatEnemyAttackMagicDark = 37,
    QuorSeBatPlayerDamageBlowLight = 38,
    QuorSeBatPlayerDamageBlowHeavy = 39,
    QuorSeBatPlayerDamageSword = 40,
    QuorSeBatPlayerDamageSpear = 41,
    QuorSeBatPlayerDamagePistol = 42,
    QuorSeBatPlayerDamageLaser = 43,
    QuorSeBatPlayerDamageMagicFire = 44,
    QuorSeBatPlayerDamageMagicLight = 45,
    QuorSeBatPlayerDamageMagicDark = 46,
    QuorSeBatPlayerRecover = 47,
    QuorSeBatIrvenaOugi001 = 48,
    QuorSeBatIrvenaOugiStart = 49,
    QuorSeBatIrvenaOugiTimeline = 50,
    QuorSeBatLenmiOugi001 = 51,
    QuorSeBatLenmiOugi002 = 52,
    QuorSeBatLenmiOugiStart = 53,
    QuorSeBatLenmiOugiTimeline = 54,
    QuorSeBatDovraneOugi001 = 55,
    QuorSeBatDovraneOugiStart = 56,
    QuorSeBatDovraneOugiTimeline = 57,
    QuorSeBatOugiButtonCommon = 58,
    AdvCrash = 59,
    AdvRobot = 60,
    AdvExplosion = 61,
    AdvRunOutGround = 62,
    AdvRunOutIndoor = 63,
    AdvRunInGround = 64,
    AdvRunIndoor = 65,
    AdvWalkOutGround = 66,
    AdvWalkOutIndoor = 67,
    AdvWalkInGround = 68,
    AdvWalkInIndoor = 69,
    AdvDoorSwingOpen = 70,
    AdvDoorSlideDown = 71,
    AdvDoorSwingClose = 72,
    AdvDoorSlideClose = 73,
    AdvChimeSchool = 74,
    AdvMimicShock = 75,
    AdvBodyFallDown = 76,
    AdvEnvCrassroom = 77,
    AdvEnvStreetCars = 78,
    QuorSeEquipment01 = 79,
    QuorSeEquipment02 = 80,
    QuorSeEquipment03 = 81,
    QuorSeEquipment04 = 82,
    QuorSeEquipmentStart = 83,
    effPlShurikenThrowing01 = 84,
    effPlSickleThrowing01 = 85,
    effEnThunderMeteorLanding01 = 86,
    quorSeBatPlayerDamageBlowLight = 87,
    quorSeBatPlayerDamageBlowHeavy = 88,
    quorSeBatPlayerDamageSword = 89,
    quorSeBatPlayerDamageSpear = 90,
    quorSeBatPlayerDamagePistol = 91,
    quorSeBatPlayerDamageLaser = 92,
    quorSeBatPlayerDamageMagicFire = 93,
    quorSeBatPlayerDamageMagicLight = 94,
    quorSeBatPlayerDamageMagicDark = 95,
    QuorSeCharaRelease = 96,
    QuorSeEnhancement = 97,
    QuorSeBatKaelisOugi001 = 98,
    QuorSeBatKaelisOugi002 = 99,
    Ok = 100,
    Ng = 101,
    DialogOpen = 102,
    QuorSeBatKaelisOugi003 = 110,
    QuorSeBatPellisOugi001 = 111,
    QuorSeBatPlayerAttackShuriken = 112,
    QuorSeBatPlayerAttackKama = 113,
    QuorSeBatPlayerHanabi = 114,
    CharacterHit = 1000,
    Warphole = 1005,
    QuorSeAbilityStartSingle = 1010,
};

/// The clip name of every effect cue.
const std::map<SEType, std::string_view>& SeTables();

/// The clip name of a music cue; empty for `None` and for a value that is no cue.
std::string_view GetLabel(BGMType type);

bool IsDefined(BGMType type);
bool IsDefined(SEType type);
bool IsDefined(VoiceType type);

} // namespace Quor::SoundDefine
