/*
 * Ties the cues that code names to the clips that hold their sound, and tells whether a value is a
 * known cue. Effects are looked up in a map and music in a switch, while voices have no named cue
 * besides `None`. The `IsDefined` overloads rest on those same two sources, so a cue added there
 * is recognised at once, with no second list to keep in step. Nothing here loads or plays a clip.
 */
#include "sound/sound_define.h"

namespace Quor::SoundDefine {

// The map is handed out by const reference, so callers read the one shared table without copying
// it. `operator[]` does not work on a const map: use `find` when a key may be absent, or `at`,
// which throws for an unknown key.
const std::map<SEType, std::string_view>& SeTables() {
    using enum SEType;
    // Built on the first call and kept until the program ends, which makes it usable even while
    // other static objects are being set up. The views point at string literals, so they stay
    // valid when copied out. Look the clip name up rather than building it from the enumerator:
    // `effPlSickleThrowing01` gives "quor_se_bat_player_attack_kama". Clips may be shared, as
    // `SysOk` and `Ok` both give "quor_se_sys_ok-button", so a clip name does not lead back to a
    // single cue. Should a key be listed twice, the map keeps the first entry.
    static const std::map<SEType, std::string_view> table = {
        {None, ""},
        {SysOk, "quor_se_sys_ok-button"},
        {SysCancel, "quor_se_sys_cancel"},
        {SysSelect, "quor_se_sys_select"},
        {SysError, "quor_se_sys_error"},
        {TitleGameStart, "quor_se_title_game-start"},
        {QuorSeAbilityStop, "quor_se_ability_stop"},
        {QuorSeBatPlayerMove, "quor_se_bat_player_move"},
        {QuorSeBatSkillRouletteSpin, "quor_se_bat_skill-roulette_spin"},
        {QuorSeBatRouletteAbilityGet, "quor_se_bat_roulette_ability_get"},
        {QuorSeBatLavelUp, "quor_se_bat_lavel-up"},
        {QuorSeBatLuckeyRouletteSpin, "quor_se_bat_luckey-roulette_spin"},
        {QuorSeBatLuckeyRouletteStop, "quor_se_bat_luckey-roulette_stop"},
        {QuorSeBatRouletteLucky, "quor_se_bat_roulette-lucky"},
        {QuorSeBatPlayerDamage, "quor_se_bat_player_damage"},
        {QuorSeBatCoinDrop, "quor_se_bat_coin_drop"},
        {QuorSeBatCoinGet, "quor_se_bat_coin_get"},
        {QuorSeBatEnemyDamage, "quor_se_bat_enemy_damage"},
        {QuorSeBatPlayerAttackSword, "quor_se_bat_player_attack_sword"},
        {QuorSeBatPlayerAttackDagger, "quor_se_bat_player_attack_dagger"},
        {QuorSeBatPlayerAttackSpear, "quor_se_bat_player_attack_spear"},
        {QuorSeBatPlayerAttackPistol, "quor_se_bat_player_attack_pistol"},
        {QuorSeBatPlayerAttackStun, "quor_se_bat_player_attack_stun"},
        {QuorSeBatPlayerAttackBlowHeavy, "quor_se_bat_player_attack_blow_heavy"},
        {QuorSeBatPlayerAttackSwing, "quor_se_bat_player_attack_swing"},
        {QuorSeBatPlayerAttackThrow, "quor_se_bat_player_attack_throw"},
        {QuorSeBatPlayerAttackBomb, "quor_se_bat_player_attack_bomb"},
        {QuorSeBatEnemyAttackGun, "quor_se_bat_enemy_attack_gun"},
        {QuorSeBatEnemyAttackMachinegun, "quor_se_bat_enemy_attack_machinegun"},
        {QuorSeBatEnemyAttackBazooka, "quor_se_bat_enemy_attack_bazooka"},
        {QuorSeBatEnemyAttackLaser, "quor_se_bat_enemy_attack_laser"},
        {QuorSeBatEnemyAttackMagicFire, "quor_se_bat_enemy_attack_magic_fire"},
        {QuorSeBatEnemyAttackMagicFireLand, "quor_se_bat_enemy_attack_magic_fire_land"},
        {QuorSeBatEnemyAttackMagicLight, "quor_se_bat_enemy_attack_magic_light"},
        {QuorSeBatEnemyAttackMagicDark, "quor_se_bat_enemy_attack_magic_dark"},
        {QuorSeBatPlayerDamageBlowLight, "quor_se_bat_player_damage_blow_light"},
        {QuorSeBatPlayerDamageBlowHeavy, "quor_se_bat_player_damage_blow_heavy"},
        {QuorSeBatPlayerDamageSword, "quor_se_bat_player_damage_sword"},
        {QuorSeBatPlayerDamageSpear, "quor_se_bat_player_damage_spear"},
        {QuorSeBatPlayerDamagePistol, "quor_se_bat_player_damage_pistol"},
        {QuorSeBatPlayerDamageLaser, "quor_se_bat_player_damage_laser"},
        {QuorSeBatPlayerDamageMagicFire, "quor_se_bat_player_damage_magic_fire"},
        {QuorSeBatPlayerDamageMagicLight, "quor_se_bat_player_damage_magic_light"},
        {QuorSeBatPlayerDamageMagicDark, "quor_se_bat_player_damage_magic_dark"},
        {QuorSeBatPlayerRecover, "quor_se_bat_player_recover"},
        {QuorSeBatIrvenaOugi001, "quor_se_bat_irvena_ougi001"},
        {QuorSeBatIrvenaOugiStart, "quor_se_bat_irvena_ougi_start"},
        {QuorSeBatIrvenaOugiTimeline, "quor_se_bat_irvena_ougi_timeline"},
        {QuorSeBatLenmiOugi001, "quor_se_bat_lenmi_ougi001"},
        {QuorSeBatLenmiOugi002, "quor_se_bat_lenmi_ougi002"},
        {QuorSeBatLenmiOugiStart, "quor_se_bat_lenmi_ougi_start"},
        {QuorSeBatLenmiOugiTimeline, "quor_se_bat_lenmi_ougi_timeline"},
        {QuorSeBatDovraneOugi001, "quor_se_bat_dovrane_ougi001"},
        {QuorSeBatDovraneOugiStart, "quor_se_bat_dovrane_ougi_start"},
        {QuorSeBatDovraneOugiTimeline, "quor_se_bat_dovrane_ougi_timeline"},
        {QuorSeBatOugiButtonCommon, "quor_se_bat_ougi_button_common"},
        {AdvCrash, "quor_se_adv_crash"},
        {AdvRobot, "quor_se_adv_robot"},
        {AdvExplosion, "quor_se_adv_explosion"},
        {AdvRunOutGround, "quor_se_adv_run_out_ground"},
        {AdvRunOutIndoor, "quor_se_adv_run_out_indoor"},
        {AdvRunInGround, "quor_se_adv_run_in_ground"},
        {AdvRunIndoor, "quor_se_adv_run_in_indoor"},
        {AdvWalkOutGround, "quor_se_adv_walk_out_ground"},
        {AdvWalkOutIndoor, "quor_se_adv_walk_out_indoor"},
        {AdvWalkInGround, "quor_se_adv_walk_in_ground"},
        {AdvWalkInIndoor, "quor_se_adv_walk_in_indoor"},
        {AdvDoorSwingOpen, "quor_se_adv_door_swing_open"},
        {AdvDoorSlideDown, "quor_se_adv_door_slide_open"},
        {AdvDoorSwingClose, "quor_se_adv_door_swing_close"},
        {AdvDoorSlideClose, "quor_se_adv_door_slide_close"},
        {AdvChimeSchool, "quor_se_adv_chime_school"},
        {AdvMimicShock, "quor_se_adv_mimic_shock"},
        {AdvBodyFallDown, "quor_se_adv_body_falldown"},
        {AdvEnvCrassroom, "quor_se_adv_env_crassroom"},
        {AdvEnvStreetCars, "quor_se_adv_env_street_cars"},
        {QuorSeEquipment01, "quor_se_equipment_01"},
        {QuorSeEquipment02, "quor_se_equipment_02"},
        {QuorSeEquipment03, "quor_se_equipment_03"},
        {QuorSeEquipment04, "quor_se_equipment_04"},
        {QuorSeEquipmentStart, "quor_se_equipment_start"},
        {effPlShurikenThrowing01, "quor_se_bat_player_attack_shuriken"},
        {effPlSickleThrowing01, "quor_se_bat_player_attack_kama"},
        {effEnThunderMeteorLanding01, "quor_se_bat_enemy_attack_magic_thunder"},
        {quorSeBatPlayerDamageBlowLight, "quor_se_bat_player_damage_blow_light"},
        {quorSeBatPlayerDamageBlowHeavy, "quor_se_bat_player_damage_blow_heavy"},
        {quorSeBatPlayerDamageSword, "quor_se_bat_player_damage_sword"},
        {quorSeBatPlayerDamageSpear, "quor_se_bat_player_damage_spear"},
        {quorSeBatPlayerDamagePistol, "quor_se_bat_player_damage_pistol"},
        {quorSeBatPlayerDamageLaser, "quor_se_bat_player_damage_laser"},
        {quorSeBatPlayerDamageMagicFire, "quor_se_bat_player_damage_magic_fire"},
        {quorSeBatPlayerDamageMagicLight, "quor_se_bat_player_damage_magic_light"},
        {quorSeBatPlayerDamageMagicDark, "quor_se_bat_player_damage_magic_dark"},
        {QuorSeCharaRelease, "quor_se_chara_release"},
        {QuorSeEnhancement, "quor_se_equipment_enhancement"},
        {QuorSeBatKaelisOugi001, "quor_se_bat_kaelis_ougi_001"},
        {QuorSeBatKaelisOugi002, "quor_se_bat_kaelis_ougi_002"},
        {Ok, "quor_se_sys_ok-button"},
        {Ng, "quor_se_sys_cancel"},
        {DialogOpen, "quor_se_sys_select"},
        {QuorSeBatKaelisOugi003, "quor_se_bat_kaelis_ougi_003"},
        {QuorSeBatPellisOugi001, "quor_se_bat_pellis_ougi_001"},
        {QuorSeBatPlayerAttackShuriken, "quor_se_bat_player_attack_shuriken"},
        {QuorSeBatPlayerAttackKama, "quor_se_bat_player_attack_kama"},
        {QuorSeBatPlayerHanabi, "quor_se_bat_hanabi"},
        {CharacterHit, "character_hit"},
        {Warphole, "quor_se_bat_warphole"},
        {QuorSeAbilityStartSingle, "quor_se_ability_start_single"},
    };
    // The reference outlives the call because the table is static; concurrent first calls are also
    // fine, since the language has one thread build it while the others wait.
    return table;
}

// Each name is a literal, so the returned view needs no owner. `Home`, for example, gives
// "12_quintar_4416". A new music cue needs its own case here: without one it falls to the default,
// and `IsDefined` then rejects it. The default result has a null data pointer, so test it with
// `empty` before handing it to anything that expects a C string.
std::string_view GetLabel(BGMType type) {
    switch (type) {
    case BGMType::InternalTitle:
        return "03_brisel_4416";
    case BGMType::Home:
        return "12_quintar_4416";
    case BGMType::Battle001:
        return "08_ovadu_4416";
    case BGMType::Battle002:
        return "06_ovadu_4416";
    default:
        return {};
    }
}

// `None` is tested by itself because it has no label, yet counts as defined. `Battle001` passes
// through its label. A number cast to the enum, such as 500, matches no case, gets an empty label
// and is rejected.
bool IsDefined(BGMType type) {
    return type == BGMType::None || !GetLabel(type).empty();
}

// Asks whether the key is in the table and does not look at the clip name. `None` has an entry of
// its own, so it counts as defined here too, in line with the other overloads. A cue left out of
// the table is undefined even if the enum declares it.
bool IsDefined(SEType type) {
    return SeTables().contains(type);
}

// A cast value such as 1 is therefore rejected. A voice cue added to the enum must be admitted
// here as well.
bool IsDefined(VoiceType type) {
    return type == VoiceType::None;
}

} // namespace Quor::SoundDefine
