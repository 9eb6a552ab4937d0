"""The settings menu, what its options do, and the help."""

import re

import pytest

from bot import Bot
from driver import BIN
from flows import enter_home, log_in, open_settings, page_text, reach_scene, retreat, server_accounts, wait_for_words

NEAR, FAR = 22, 27
SCREEN_MIDDLE = 375
LEGAL_PAGES = {
    "termsOfServiceButton": "1. Your account",
    "personalInformationProtectionLawButton": "What is kept",
    "specifiedCommercialTransactionActButton": "Terms of Sale",
    "specifiedPaymentServiceButton": "Payment Services",
}


def in_force(game, option):
    return game.send("options")[option]


def close(game, dialog):
    game.wait(dialog)
    game.frames(30)
    game.back()
    game.gone(dialog)


def camera_comes_to(game, height):
    game.until(lambda: in_force(game, "camera_height") == pytest.approx(height, abs=0.1), 5)


def start_battle(game):
    game.tap("startButton")
    reach_scene(game, "Battle")
    game.until(lambda: game.find("setting_graphic_dialog") or game.find("pauseButton"))
    if game.find("setting_graphic_dialog"):
        game.tap("okButton")
    Bot(game).play_to_stage(1)


def strike(game):
    """Up to the cut-in of the special move."""
    Bot(game).play(until=lambda battle: battle["enemies"] and battle["special_moves"], step=0.3)
    game.tap("specialAttackButton")
    game.wait("plate")


def seconds_of_cut_in(game):
    bot = Bot(game)
    strike(game)
    start = bot.now()
    game.gone("plate")
    return bot.now() - start


@pytest.mark.parametrize("changed", [False, True])
def test_options_survive_a_restart_and_hold_in_the_first_battle(game, changed):
    enter_home(game)
    if changed:
        open_settings(game)
        for name in (
            "settingNoticeToggle",
            "settingSpecialAttackExchangeToggle",
            "settingSpecialAttackSkipToggle",
            "settingGraphicButton",
            "low",
            "okButton",
            "settingGraphicButton",
            "fps60",
            "okButton",
            "settingGraphicEffectButton",
            "playerBulletAlphaSlider",
            "confirmButton",
        ):
            game.tap(name)
        game.gone("effect_setting_dialog")
        assert in_force(game, "frame_rate") == 60
        game.restart()
        log_in(game)
        open_settings(game)
        assert game.find("settingNoticeToggle/whenOff") and game.find("settingSpecialAttackSkipToggle/whenOn")
        close(game, "setting_dialog")

    start_battle(game)
    assert in_force(game, "frame_rate") == (60 if changed else 30)
    assert (in_force(game, "render_scale") < 1) == changed
    assert in_force(game, "notifications") == (0 if changed else 1)
    assert (game.centre("specialAttackButton")[0] < SCREEN_MIDDLE) == changed
    if changed:  # The middle of a slider that ends at a quarter, so that no one loses sight of his shots.
        Bot(game).play(
            until=lambda _: in_force(game, "faintest_shot") == pytest.approx(0.625, abs=0.02), step=0.1, seconds=30
        )
    assert (seconds_of_cut_in(game) < 1) == changed


def test_effects_and_volumes_that_were_only_tried_go_back(game):
    enter_home(game)
    open_settings(game)
    game.tap("settingGraphicEffectButton")
    game.tap("playerSkillAlphaSlider")
    assert in_force(game, "faintest_shot") == pytest.approx(0.5, abs=0.02)
    game.draw()
    close(game, "effect_setting_dialog")
    game.tap("settingGraphicEffectButton")
    game.wait("confirmButton")
    assert in_force(game, "faintest_shot") == 1
    close(game, "effect_setting_dialog")

    volume = in_force(game, "effects_volume")
    game.tap("soundSettingDialogButton")
    game.frames(30)
    x, y = game.centre("se")
    game.drag((x, y), (0, y))
    assert in_force(game, "effects_volume") < volume
    close(game, "sound_setting_dialog")
    assert in_force(game, "effects_volume") == volume


def test_the_call_in_a_special_move_is_a_voice_and_no_effect(game, tmp_path):
    enter_home(game)
    open_settings(game)
    game.tap("soundSettingDialogButton")
    game.frames(30)
    x, y = game.centre("se")
    game.drag((x, y), (0, y))
    game.tap("applyButton")
    game.gone("sound_setting_dialog")
    close(game, "setting_dialog")
    start_battle(game)
    game.send("record")
    strike(game)
    volumes = {clip["clip"]: clip["volume"] for clip in game.send("record", tmp_path / "strike.wav")["clips"]}
    assert volumes["voice_kaelis_special"] > 0 and volumes["quor_se_bat_ougi_button_common"] == 0


def test_a_switch_a_button_and_a_tab_click_once_a_tap(game, tmp_path):
    enter_home(game)
    open_settings(game)
    for name in ("settingNoticeToggle", "settingGraphicButton", "low"):
        game.send("record")
        game.tap(name)
        game.frames(10)
        clips = game.send("record", tmp_path / "tap.wav")["clips"]
        assert [clip["clip"] for clip in clips] == ["quor_se_sys_ok-button"]


def switch_camera(game, before, after):
    game.tap("cameraButton")
    camera_comes_to(game, before)
    game.tap("cameraPositionExchangeToggle")
    camera_comes_to(game, after)
    game.draw()
    game.tap("camera_preview/popup/dialogRect/footer/okButton")
    game.gone("camera_preview")
    game.tap("high")  # So that the graphics dialog saves too, after the camera's.
    game.tap("fps60" if after == FAR else "fps30")
    game.tap("okButton")
    game.gone("setting_graphic_dialog")


def test_the_camera_is_chosen_in_the_first_battle_and_again_in_the_settings(game):
    enter_home(game)
    game.tap("startButton")
    switch_camera(game, NEAR, FAR)
    Bot(game).play_to_stage(1)
    camera_comes_to(game, FAR)
    retreat(game)

    open_settings(game)
    game.tap("settingGraphicButton")
    switch_camera(game, FAR, NEAR)
    close(game, "setting_dialog")
    start_battle(game)
    camera_comes_to(game, NEAR)


def read_pages(game, pages):
    for button, words in pages.items():
        game.tap(button)
        wait_for_words(game, words)
        close(game, "webView")


def test_the_legal_pages_open_and_the_title_button_keeps_the_account(game):
    enter_home(game)
    open_settings(game)
    read_pages(game, LEGAL_PAGES)
    game.tap("settingTermsButton")
    game.wait("setting_terms_dialog")
    read_pages(game, {**LEGAL_PAGES, "rightExpressionButton": "Licences"})
    close(game, "setting_terms_dialog")

    game.tap("goToTitleButton")
    reach_scene(game, "Title")
    log_in(game)
    assert len(server_accounts(game)) == 1


def test_the_help_links_its_pages_and_the_crystals_are_shown_apart(launch):
    game = launch(scenario={"account": {"items": [{"item_id": 100001, "item_count": 1500}]}})
    enter_home(game)
    game.tap("menuButton")
    game.tap("veyrCrystalButton")
    assert [game.text(name) for name in ("crystalNum", "freeCrystalNum", "goldNum", "freeGoldNum")] == [
        "1500",
        "300",
        "0",
        "1000",
    ]
    close(game, "setting_veyr_crystal_detail_dialog")

    game.tap("menuButton")
    game.tap("helpButton")
    game.tap("supportHelpButton")
    for topic in ("Battle", "Agents", "Gear", "Shop", "Events", "Bonuses"):
        game.tap(f"topic_{topic.lower()}")
        game.until(lambda: page_text(game).split()[:1] == [topic] and not game.find("topic_battle"))
        game.tap("goBackButton")
    close(game, "webView")
    game.tap("supportFAQButton")
    wait_for_words(game, "Questions")
    game.tap("battle")
    wait_for_words(game, "Run, then stand still")
    close(game, "webView")

    game.stage(failures=[{"path": "faq.html", "http_status": 500}])
    game.tap("supportFAQButton")
    game.wait("errorNotice")
    close(game, "webView")
    close(game, "setting_support_dialog")


def test_every_link_and_picture_of_the_help_leads_somewhere():
    pages = BIN.parent / "content/server/web/webview"
    for page in [pages / "faq/ja/faq.html", *pages.glob("helps/ja/*.html")]:
        for target in re.findall(r'(?:href|src)="(.*?)"', page.read_text()):
            assert (page.parent / target).exists(), f"{page.name}: {target}"
