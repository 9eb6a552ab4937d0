"""The party, the agents' dialogs and the ability tab."""

import pytest

from bot import Bot
from flows import (
    dismiss,
    enter_home,
    escape,
    held,
    log_in,
    open_gear,
    part,
    pay_on_sheet,
    retreat,
    server_account,
    tap_part,
    take_rewards,
)

IRVENA, LENMI, DOVRANE, GRISEL, KAELIS, PELLIS = 1, 2, 3, 4, 8, 9
GOLD, CRYSTAL, BADGE = 100003, 100002, 110001
STARTING_GOLD = 1000
IRVENA_PRICE, FIRST_GRADE_PRICE, FIRST_ABILITY_PRICE = 5000, 500, 200
GOLD_CAMPAIGN, MATERIAL_CAMPAIGN = 2, 3
GRADE_UPS, ABILITIES = 11, 12
TIME_BONUS_ABILITY = 111
REFUSED = 321
NOW = "2026-01-05T12:00:00Z"


def start(launch, level=1, gold=0, badges=0, **scenario):
    items = [{"item_id": GOLD, "item_count": gold}, {"item_id": BADGE, "item_count": badges}]
    game = launch(scenario={"account": {"level": level, "items": items}, **scenario})
    enter_home(game)
    return game


def half_price(kind, target, end="2099-01-01T00:00:00Z"):
    return {
        "id": kind,
        "campaign_type": kind,
        "target_type": target,
        "transition_type": 1,
        "transition_value": 50,
        "state": 1,
        "start_at": "2020-01-01T00:00:00Z",
        "end_at": end,
    }


def gold_of(game):
    return server_account(game)["user"]["gold"]


def grades(game):
    return {agent["veyra_id"]: agent["grade"] for agent in server_account(game)["veyras"]}


def ability_levels(game):
    return {ability["ability_id"]: ability["level"] for ability in server_account(game)["abilities"] or []}


def party(game):
    account = server_account(game)
    agents = {agent["id"]: agent["veyra_id"] for agent in account["veyras"]}
    return [agents.get(account["party"][f"user_veyra_id_{place}"]) for place in (1, 2)]


def texts_in(game, parent, name):
    return [item["text"] for item in game.tree() if parent in item["path"] and item["path"].endswith(name)]


def pick(game, *agents):
    for agent in agents:
        game.tap(f"agent{agent}/charaIconButton")


def open_detail(game, agent):
    """By way of a locked agent in the party dialog."""
    game.tap("deckButton")
    pick(game, IRVENA)
    game.tap("positiveButton")
    game.wait("profileButton")
    game.frames(30)
    pick(game, agent)
    game.frames(10)


def open_unlock(game, agent):
    open_detail(game, agent)
    game.tap("unlockButton")
    game.wait("backButton")


def open_grade_up(game):
    open_detail(game, KAELIS)
    game.tap("gradeUpButton")
    game.wait("materialItemCountText")
    game.frames(20)


def open_abilities(game):
    game.tap("abilityButton")
    game.frames(30)


def try_battle(game):
    game.tap("startButton")
    bot = Bot(game)
    bot.play(until=lambda battle: battle["playing"])
    retreat(game)
    return bot.battle


def shows_shop(game):
    return game.until(lambda: game.find("shopButton/onButtonObject") and not game.find("chara_detail_dialog"))


def test_leader_and_sub_change_places(launch):
    game = start(launch, failures=[{"path": "/set_user_party", "result_code": REFUSED, "times": 1}])
    kaelis_attack = try_battle(game)["attack"]
    game.tap("deckButton")
    game.tap("decideButton")  # Unchanged: a request would have been refused.
    game.gone("deck_dialog")

    game.tap("deckButton")
    pick(game, KAELIS)
    game.tap("decideButton")
    dismiss(game, "needs a leader")
    game.tap("takeOffButton")
    pick(game, PELLIS, KAELIS, PELLIS, PELLIS)
    game.tap("decideButton")
    dismiss(game, "cannot afford")
    assert game.find("deck_dialog") and party(game) == [KAELIS, PELLIS]

    escape(game, "deck_dialog")
    assert party(game) == [PELLIS, KAELIS]
    game.tap("equipButton")
    assert game.text("equipmentVeyraNameText") == "Pellis"
    game.tap("homeButton")
    assert try_battle(game)["attack"] < kaelis_attack


def test_a_party_whose_reply_is_cut_short_stands_after_the_next_login(launch):
    game = start(launch, failures=[{"path": "/set_user_party", "cut_short": True}])
    game.tap("deckButton")
    pick(game, KAELIS, PELLIS, PELLIS)
    game.tap("decideButton")
    game.tap("neutralButton")
    game.errors()
    log_in(game)
    open_gear(game)
    assert party(game) == [PELLIS, None] and game.text("equipmentVeyraNameText") == "Pellis"
    assert not game.find("leaderSubSwapButton")["tappable"]


def test_an_events_buff_is_explained_in_a_dialog_that_outlasts_a_resize(launch):
    game = start(launch)
    game.tap("deckButton")
    tap_part(game, "charaInfo2", "chapterBuffButton")
    assert "1.2" in game.text("tipText")
    game.back()
    game.gone("tipText")
    escape(game, "deck_dialog")

    open_detail(game, PELLIS)
    game.send("resize", 768, 1024)
    game.frames(30)
    assert part(game, f"agent{PELLIS}", "chapterBuffEffect") and not part(game, f"agent{KAELIS}", "chapterBuffEffect")
    game.tap("chapterBuffButton")
    assert "1.2" in game.text("tipText")


def test_the_gear_tab_selects_an_agent_and_follows_its_grade(launch):
    game = start(launch, level=2)
    game.tap("equipButton")
    game.tap("changeCharaButton")
    assert game.text("selectButtonText") == "Selected"
    game.frames(30)
    pick(game, PELLIS)
    game.tap("selectButton")
    game.gone("chara_detail_dialog")
    assert game.text("equipmentVeyraNameText") == "Pellis"

    health = int(game.text("hpCountText"))
    game.tap("charaGradeupButton")
    tap_part(game, "chara_grade_up_dialog", "itemIconButton")
    game.wait("tipText")
    game.tap("gradeUpButton")
    game.tap("closeButton")
    game.gone("chara_grade_up_dialog")
    assert grades(game) == {KAELIS: 1, PELLIS: 2} and int(game.text("hpCountText")) > health


def test_a_locked_agent_is_studied_bought_and_leads_a_battle(launch):
    game = start(launch, gold=IRVENA_PRICE)
    open_detail(game, IRVENA)
    game.tap("profileButton")
    assert "knight" in game.text("profileText")
    game.tap("okButton")
    game.tap("skillDetailButton")
    game.wait("unlockStatusText")
    assert {"Unlocked", "Grade 3", "Grade 6"} <= set(game.texts()) and not game.find("coinCountText")
    game.tap("iconView")
    assert "6" in game.text("skillUnlockConditionText")
    escape(game, "equip_skill_detail_dialog")
    escape(game, "chara_grade_up_dialog")

    game.tap("unlockButton")
    game.wait("backButton")
    game.tap("unlockButton")
    assert game.text("agentName") == "Irvena"  # On the special move's stage.
    game.wait("chara_unlock_result_dialog", 30)
    game.tap("closeButton")
    game.gone("chara_unlock_result_dialog")
    assert gold_of(game) == STARTING_GOLD and not game.find(f"agent{IRVENA}/charaIconButton/lockObject")
    bare_attack = int(game.text("attackCountText"))
    game.tap("selectButton")

    game.tap("deckButton")
    pick(game, KAELIS, IRVENA, PELLIS)
    assert int(texts_in(game, "charaInfo1", "attackCountText")[0]) > bare_attack
    game.tap("decideButton")
    game.gone("deck_dialog")
    assert party(game) == [IRVENA, None] and try_battle(game)["attack"] > bare_attack


def test_an_agent_is_bought_in_the_store(launch):
    game = start(launch, purchases_stopped=True)
    open_unlock(game, GRISEL)
    game.tap("unlockButton")
    dismiss(game, "not available")
    game.gone("chara_unlock_dialog")
    game.stage()
    game.tap("unlockButton")
    game.wait("backButton")
    game.tap("unlockButton")
    pay_on_sheet(game)
    game.wait("chara_unlock_result_dialog", 30)
    assert GRISEL in grades(game) and game.find("selectButton")

    game.tap("closeButton")
    escape(game, "common_bonus_dialog")  # For the account's first purchase.
    game.tap("gradeUpButton")
    assert game.text("materialItemCountText").startswith(f"{held(game, BADGE)}/")


def test_a_shortage_leads_to_the_shop_and_buys_nothing(launch):
    game = start(launch)
    open_unlock(game, IRVENA)
    game.tap("unlockButton")
    game.tap("negativeButton")
    game.tap("unlockButton")
    game.tap("positiveButton")
    assert shows_shop(game)

    game.tap("homeButton")
    open_detail(game, LENMI)
    game.tap("unlockButton")
    game.tap("negativeButton")  # Not the pack.
    game.until(lambda: "Not Enough Crystals" in game.texts())
    game.tap("positiveButton")
    assert shows_shop(game) and set(grades(game)) == {KAELIS, PELLIS}


def test_an_agent_that_is_a_prize_leads_to_its_gacha(launch):
    game = start(launch)
    open_detail(game, DOVRANE)
    game.tap("unlockButton")
    game.gone("chara_detail_dialog")
    game.tap("leftPlayButtonView")
    assert "Dovrane's Box" in game.text("buyDetailText")


@pytest.mark.parametrize("reach, button", [(open_grade_up, "gradeUpButton"), (open_abilities, "reinforceButton")])
def test_steps_that_use_up_the_gold_end_at_the_shop(launch, reach, button):
    game = start(launch, level=5, badges=50)
    reach(game)
    while "Not Enough Gold" not in game.texts():
        gold = gold_of(game)
        game.tap(button)
        game.frames(400)
        if game.find("afterDescriptionText"):
            game.tap("okButton")
    game.tap("positiveButton")
    assert shows_shop(game) and gold_of(game) == gold < STARTING_GOLD
    game.gone("chara_grade_up_dialog")
    game.tap("footer/equipButton")
    game.frames(90)
    assert not game.find("gradeUpIconObject"), "it would say that there is gold enough"
    game.tap("homeButton")


def test_an_agents_pack_is_offered_first(launch):
    game = start(launch)
    open_detail(game, LENMI)
    assert game.find("veyraPackButton")
    game.tap("unlockButton")
    game.tap("positiveButton")
    assert shows_shop(game)
    game.until(lambda: any("Lenmi" in text for text in game.texts()))


def test_an_agent_with_a_pack_is_also_sold_for_crystals(launch):
    game = launch(scenario={"account": {"items": [{"item_id": CRYSTAL, "item_count": 2000}]}})
    enter_home(game)
    open_detail(game, LENMI)
    game.tap("specialSkillIcon")
    game.wait("tipText")
    game.tap("unlockButton")
    game.tap("negativeButton")  # Not the pack.
    before, after = (int(game.text(f"useFreeCrystalContent/{name}NumText")) for name in ("before", "after"))
    assert before - after == 2000
    game.tap("backButton")
    game.gone("chara_unlock_dialog")

    game.tap("veyraPackButton")
    assert shows_shop(game) and LENMI not in grades(game)


def test_a_sale_that_ends_under_the_unlock_dialog_is_refused(launch):
    game = start(launch)
    open_unlock(game, GRISEL)
    game.stage(now="2026-01-26T12:00:00Z")
    game.tap("unlockButton")
    dismiss(game, "no longer on sale")
    game.gone("chara_unlock_dialog")
    assert GRISEL not in grades(game)


def test_holding_grade_up_goes_as_far_as_the_players_level(launch):
    game = start(launch, level=4, gold=50000, badges=50)
    health_before = try_battle(game)["max_health"]
    open_grade_up(game)
    game.hold("gradeUpButton", 100)
    game.back()
    game.wait("noGradeUpText")
    game.release()
    game.until(lambda: game.find("closeButton")["tappable"])
    assert grades(game)[KAELIS] == 4 and game.texts().count("Unlocked") == 2
    escape(game, "chara_grade_up_dialog")
    assert game.text("gradeCountText") == "4/4"
    escape(game, "chara_detail_dialog")
    assert try_battle(game)["max_health"] > health_before


def test_a_refusal_that_ends_a_run_still_shows_what_was_gained(launch):
    game = start(launch, level=4, gold=50000, badges=50)
    open_grade_up(game)
    game.stage(failures=[{"path": "/reinforce_veyra", "result_code": REFUSED, "after": 2}])
    game.hold("gradeUpButton", 130)
    game.release()
    dismiss(game, "cannot afford")
    game.until(lambda: game.find("closeButton")["tappable"])
    health = game.text("hpCountText").split("(")[0]
    escape(game, "chara_grade_up_dialog")
    assert grades(game)[KAELIS] == 3 and game.text("hpCountText").split("(")[0] == health


@pytest.mark.parametrize(
    "kind, cost, reduced, full",
    [(GOLD_CAMPAIGN, "coinCountText", "x375", "x750"), (MATERIAL_CAMPAIGN, "materialItemCountText", "5/5", "5/10")],
)
def test_a_campaign_prices_grades_until_it_ends(launch, kind, cost, reduced, full):
    badges = 4 if kind == MATERIAL_CAMPAIGN else 10
    game = start(
        launch,
        level=3,
        gold=5000,
        badges=badges,
        now=NOW,
        campaigns=[half_price(kind, GRADE_UPS, end="2026-01-05T12:00:20Z")],
    )
    open_grade_up(game)
    game.tap("gradeUpButton")
    game.until(lambda: game.text(cost) == reduced and game.find("gradeUpButton")["tappable"])

    game.stage(now="2026-01-05T12:01:00Z")
    game.frames(60 * 21)
    game.tap("gradeUpButton")
    dismiss(game, "has ended")
    game.until(lambda: full in game.text(cost))
    assert grades(game)[KAELIS] == 2


def test_the_light_stops_on_the_servers_pick_until_nothing_can_rise(launch):
    game = start(launch, gold=400000, campaigns=[half_price(GOLD_CAMPAIGN, ABILITIES)])
    open_abilities(game)
    assert game.text("goldCountText") == f"x{FIRST_ABILITY_PRICE // 2}"
    game.tap("reinforceButton")
    game.wait("skipButton")
    game.drag((450, 920), (100, 920))  # The footer turns no page while the lights run.
    game.wait("afterDescriptionText")
    (picked,) = ability_levels(game)
    assert game.find(f"ability{picked}/lightImage") and not game.find("beforeDescriptionText")
    game.tap("okButton")

    while game.frames(30) or game.find("goldCountText"):
        levels, gold, price = ability_levels(game), gold_of(game), int(game.text("goldCountText")[1:])
        game.tap("reinforceButton")
        if not game.ask("tap", "skipButton", 1)["ok"]:
            assert game.find("afterDescriptionText")
        game.wait("afterDescriptionText", 0.5)
        (level,) = [level for ability, level in ability_levels(game).items() if level != levels.get(ability)]
        assert gold_of(game) == gold - price and bool(game.find("beforeDescriptionText")) == (level > 1)
        game.tap("okButton")
    assert game.text("levelUpAbilityCountText") == "31" and not game.find("reinforceButton")["tappable"]

    game.tap("homeButton")
    game.tap("startButton")
    game.tap("okButton")  # The first battle asks about graphics.
    game.wait("skill_select_dialog")  # Head Start.
    assert game.find("skill3")
    game.tap("skill1")
    game.gone("skill_select_dialog")


def test_an_ability_campaign_that_has_ended_is_announced_and_not_charged(launch):
    game = start(launch, now=NOW, campaigns=[half_price(GOLD_CAMPAIGN, ABILITIES, end="2026-01-05T12:00:20Z")])
    open_abilities(game)
    game.frames(60 * 21)
    game.tap("reinforceButton")
    dismiss(game, "has ended")
    assert game.text("goldCountText") == f"x{FIRST_ABILITY_PRICE}" and gold_of(game) == STARTING_GOLD


def test_the_time_bonus_unlocks_its_ability(launch):
    game = start(launch)
    open_abilities(game)
    game.tap(f"ability{TIME_BONUS_ABILITY}")
    assert part(game, f"ability{TIME_BONUS_ABILITY}", "lockIcon") and "Patrol" in game.text("tipText")

    game = launch(scenario={"account": {"cleared_chapters": [101], "items": [{"item_id": GOLD, "item_count": 300000}]}})
    enter_home(game)
    open_abilities(game)
    assert not part(game, f"ability{TIME_BONUS_ABILITY}", "lockIcon")
    while TIME_BONUS_ABILITY not in ability_levels(game):
        for name in ("reinforceButton", "skipButton", "okButton"):
            game.tap(name)
        game.frames(60)
    assert part(game, f"ability{TIME_BONUS_ABILITY}", "levelText")["text"] == "Lv.1"

    game.stage(clock_offset_seconds=24 * 3600)
    game.restart()
    log_in(game)
    assert game.text("abilityIcon/iconButton/iconNameText") == "Lv.1"
    preview = {item["text"] for item in game.tree() if "/getItemContentArea/" in item["path"] and item["text"]}
    game.tap("getButton")
    assert preview < set(take_rewards(game)), "the server counts the ability too"


PAYMENTS = {
    "purchase_veyra": (lambda game: open_unlock(game, IRVENA), "unlockButton", IRVENA_PRICE, ["chara_detail_dialog"]),
    "reinforce_veyra": (
        open_grade_up,
        "gradeUpButton",
        FIRST_GRADE_PRICE,
        ["chara_grade_up_dialog", "chara_detail_dialog"],
    ),
    "reinforce_ability": (open_abilities, "reinforceButton", FIRST_ABILITY_PRICE, []),
}


def progress(game):
    return sum(grades(game).values()) + sum(ability_levels(game).values())


@pytest.mark.parametrize("path", PAYMENTS)
def test_a_refusal_costs_nothing_and_a_lost_reply_is_paid_once(launch, path):
    reach, button, price, left_open = PAYMENTS[path]
    game = start(launch, level=2, gold=IRVENA_PRICE, failures=[{"path": path, "result_code": REFUSED}])
    gold, before = gold_of(game), progress(game)
    reach(game)
    game.tap(button)
    dismiss(game, "cannot afford")
    game.frames(30)
    assert (gold_of(game), progress(game)) == (gold, before) and not game.find("skipButton")
    for dialog in left_open:
        game.wait(dialog, 0)
        escape(game, dialog)
    game.tap("homeButton")

    reach(game)
    game.stage(failures=[{"path": path, "cut_short": True, "times": 1}])
    game.tap(button)
    game.wait("scrollMessage")
    assert path in game.errors()[0]
    game.restart()
    log_in(game)
    assert (gold_of(game), progress(game)) == (gold - price, before + 1) and str(gold - price) in game.texts()
