"""The constants and rows that the game's code names. Without them it would silently read 0."""

VALUE_FORMS = {
    "a whole number": r"-?\d+",
    "a number": r"-?\d+(\.\d+)?(e-?\d+)?",
    "true or false": r"true|false",
    "a text": r".+",
}

# Keys by what their value is: one of the forms above, or the id of a row of the named table.
CONSTANTS = {
    "a whole number": """
        ability_roulette_brink_count ability_roulette_interval ability_roulette_off_interval
        ability_roulette_on_interval ability_roulette_time ability_roulette_wait_finish_time absolute_distance
        achievements_init_tab active_interval_max active_interval_min ad_resurrection ad_resurrection_interval
        add_reel_animation_time adjust_environment adv_fade_time ai_leave_random_size ap_interval ap_limit
        attack_height_limit attack_type_7_ammo_size battle_damage_emission_interval battle_damage_text_size
        beginner_achievement_period birth_min_year buff_barrage buff_blast_stop_time buff_damage_inc_limit_permil
        buff_damage_inc_limit_value buff_effect_relative_position_y buff_limit_ammo_speed_max
        buff_limit_ammo_speed_min buff_limit_atk_max buff_limit_atk_max_pet buff_limit_atk_min buff_limit_atk_min_pet
        buff_limit_atkinterval_max buff_limit_atkinterval_max_pet buff_limit_atkinterval_min
        buff_limit_atkinterval_min_pet buff_limit_damage_reduce buff_limit_dodge_prob buff_limit_exp buff_limit_heal
        buff_limit_hp bullet_laser_move_detect_length bullet_laser_move_detect_speed_up character_level_limit
        child_limit close_attack_punch_effect_scale close_attack_slash_effect_scale collision_attack_interval
        collision_damage_interval comic_list_view critical_inc critical_inc_max critical_inc_max_pet critical_inc_min
        critical_inc_min_pet critical_prob critical_prob_max critical_prob_max_pet critical_prob_min
        critical_prob_min_pet dead_countdown default_comic_text_font_size_ja double_shot_width
        down_graphics_activation_threshold down_graphics_detect_sectonds down_graphics_fps_rate_threshold
        down_graphics_restore_sectonds enable_equipment_bracelet_level enable_equipment_familiar1_level
        enable_equipment_familiar2_level enable_equipment_neck_level enable_equipment_special_level
        enemy_attack_finish_delay event_recovery_limit_value expert_weapon_bonus explosion_stop_time
        failed_showtips_breaktime familiar_distance familiar_normal_speed familiar_turn_around_speed
        floor_damage_interval floor_warp_interval floor_warp_wait free_resurrection free_resurrection_interval
        game_graphics_pref_max_width_1 game_graphics_pref_max_width_2 game_graphics_pref_max_width_3
        game_graphics_pref_max_width_4 game_graphics_pref_res_1 game_graphics_pref_res_2 game_graphics_pref_res_3
        game_graphics_pref_res_4 gimmick_delay_spawn hit_cast_count_bullet_max icon_time ingame_coin_view_limit
        ingame_coin_view_magnification jump_trial_times knockback_interval knockback_time language_eng
        level_up_gauge_speed level_up_heal limit_enemy_count limit_gauge_exp limit_gauge_exp_max limit_gauge_speed
        long_press_icon_time manpu_fade_time meteor_buff_interval meteor_multi_interval multi_gacha_continue_limit
        no_gradeup_view_time npc_roulette_adsense_interval npc_roulette_adsense_times offerwall_interval
        offerwall_limit_count offerwall_open_delay phantom_line_size_min player_level_limit
        rage_gauge_dec_time rage_gauge_exp_max random_move_direction reel_time remove_pool_stage_threshold
        resurrection_gem resurrection_times revive_count_hour_to_minute saw_damage_interval saw_speed sp_times
        staminashop_ad_interval staminashop_ad_limittime staminashop_ad_stamina staminashop_gem_purchase
        staminashop_gem_stamina strike_buff_interval summon_corner_distance summon_limit summon_range_from_player
        target_marker_size time_bonus_require_interval time_bonus_term_limit time_bonus_term_limit_up_hard
        time_bonus_term_limit_up_normal time_bounus_badgeType trigger_tips_view_delay tutorial_delay_close_text
        veyra_change_cooltime veyra_dialogue_rate veyra_grade_limit veyra_knockback_normal_power veyra_knockback_power
        veyra_knockback_time view_scenario_list visualknockback_Power visualknockback_Resilience voice_prob_attack
        voice_prob_damaged voice_prob_dead wait_spawn_npc wait_spawn_warpzone weapon_bonus weapon_bonus_negative
        weapons_disassembly_limit
    """,
    "a number": """
        ad_load_max_wait_time ad_next_load_wait_time camera_strength camera_vibration comic_adjust_zoom_rate
        comic_max_zoom_size comic_min_zoom_size comic_reset_tap_time effect_meteor_impact_scale
        effect_thunder_impact_scale enemy_spawn_time enemy_spawn_turnaround_time EnemyHpGauge
        equip_scene_motion_interval footer_button_raycastPadding PlayerHpGauge roulette_stop_time
        season_time_bonus_exp specialskill_knockback standard_screen_height time_bonus_hard_quest_clear_bonus_ratio
        time_bonus_normal_quest_clear_bonus_ratio time_bonus_player_level_bonus_ratio veyra_dialogue_threshold
        wave_spawntime_interval
    """,
    "a text": """
        android_unit_id_1 battle_damage_emission_color head_shot_effect offerwall_news_url Sabrette_info_url
        time_bounus_ability_icon time_bounus_player_icon time_bounus_quest_icon time_bounus_season_icon
        url_privacy_policy url_right_expression url_specified_payment_service url_support url_terms
        url_transaction_law
    """,
    "effects": """
        effect_summon_child melee_attack_eff_punch melee_attack_eff_slash_120 melee_attack_eff_slash_180
        melee_attack_eff_slash_360 melee_attack_eff_slash_90
    """,
    "buffs": "rage_buff_id resurrection_buff_id",
    "true or false": "resurrection_sp_charge",
    "resource_bgms": "bgm_battleresult bgm_battleresult_defeat bgm_gacha bgm_home",
    "items": "crystal_item_id gold_item_id",
    "chapters": "tutorial_chapter_id",
    "scenarios": "tutorial_adv_scenario_id",
    "abilities": "time_bonus_ability_id",
}

LOCAL_CONSTANTS = {
    "a text": """
        bgm_title refund_period_from refund_period_to title_Sabrette_info_url
        title_url_comic_site title_url_support
    """,
    "languages.language_code": """
        language_chinese_simplified language_chinese_traditional language_english language_japanese language_korean
        language_spanish
    """,
    "a whole number": "default_bgm_volume default_se_volume default_voice_volume hide_last_oneletter_interval",
}

ROWS = [
    ("items", "Id", [*range(100001, 100005), *range(199992, 200000), 98005, 98020, 130010]),
    ("equipments", "Id", [208001, 209001]),
    ("chapters", "Id", [101, 1075, 2011]),
    ("resource_voices", "Id", [1010]),
    ("buffs", "Id", [10410]),
    ("abilities", "Id", [101, 102, 111]),
    ("rarities", "Id", [1, 2, 3, 4, 5, 99]),
    ("weapon_categories", "Id", [*range(1, 11)]),
    ("growths", "GroupId", [10, 11, 12, 13]),
]
