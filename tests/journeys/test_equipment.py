"""The gear tab: wearing, levelling and arranging what the player owns."""

import pytest

from bot import Bot
from flows import (
    at_gear,
    escape,
    log_in,
    open_gear,
    owned,
    part,
    possessions,
    reach_scene,
    retreat,
    server_account,
    shown_pieces,
    tap_part,
)

GOLD, SCROLL = 100003, 110002
PISTOL, STAR, VEST, RING, OWL, BANGLE = 208001, 209001, 310011, 320011, 330011, 340011
RARE_RING, LEGENDARY_PISTOL = 320013, 208005
SET, SET_ALL, LEVEL_UP = "/character/set_equipment", "/character/set_multi_equipment", "/equipment/reinforce_equipment"
REFUSED = 600
DETAIL = "equip_detail_dialog"
EQUIP = "controlGroup/equipButton"
PRESENTATION_FRAMES = 150


def icon(game, equipment, index=-1):
    return f"piece{owned(game, equipment)[index]['id']}"


def wear(game, equipment, index=-1):
    game.tap(icon(game, equipment, index))
    decide(game)


def decide(game):
    game.tap(EQUIP)
    game.gone(DETAIL)
    game.frames(20)


def dismiss_refusal(game):
    game.until(lambda: "Cannot Upgrade" in game.texts())
    game.tap("positiveButton")
    game.gone("common_dialog")
    assert all(str(REFUSED) in error for error in game.errors())


def totals(game):
    return int(game.text("attackCountText")), int(game.text("hpCountText"))


def next_battle(game):
    """How the first fight of a battle stands. Ends on the gear tab again."""
    game.tap("footer/homeButton")
    game.tap("startButton")
    reach_scene(game, "Battle")
    bot = Bot(game)
    bot.play(until=lambda battle: battle["enemies"], step=0.2)
    retreat(game)
    open_gear(game)
    return bot.battle


def test_what_is_worn_counts_on_the_tab_and_in_battle_until_it_is_taken_off(launch):
    game = at_gear(launch, {LEGENDARY_PISTOL: 1, OWL: 1}, level=2)
    bare, bare_battle = totals(game), next_battle(game)
    for equipment in (LEGENDARY_PISTOL, VEST, OWL):
        wear(game, equipment)
    assert all(after > before for after, before in zip(totals(game), bare))
    assert not game.find(icon(game, VEST)) and game.find(icon(game, PISTOL, 0))

    battle = next_battle(game)
    assert battle["attack"] > bare_battle["attack"] and battle["max_health"] > bare_battle["max_health"]
    assert (bare_battle["familiars"], battle["familiars"]) == (0, 1)

    game.tap("protectorSlot/icon")
    assert game.text("equipButtonText") == "Take Off"
    decide(game)
    assert totals(game)[1] == bare[1] and game.find(icon(game, VEST))


@pytest.mark.parametrize("is_worn", [False, True])
def test_a_worn_familiar_deals_damage_while_its_agent_only_runs(launch, is_worn):
    game = at_gear(launch, {OWL: 1}, level=2)
    if is_worn:
        wear(game, OWL)
    game.tap("footer/homeButton")
    game.tap("startButton")
    reach_scene(game, "Battle")
    Bot(game).play(until=lambda battle: battle["enemies"], step=0.2)
    game.send("press", 375, 900)
    game.send("move", 375, 1050)
    health = []
    for frames in (60, 300):  # The first second lets any shot of the agent's land.
        game.frames(frames)
        health.append(game.send("fight", 0, 1)["enemy_health"])
    assert (health[1] < health[0]) == is_worn


def test_a_piece_of_the_other_agent_changes_hands_or_is_taken_off(launch):
    game = at_gear(launch)
    leader = server_account(game)["party"]["user_veyra_id_1"]
    wear(game, STAR)
    assert owned(game, STAR)[0]["equip_user_veyra_id"] == leader

    game.tap("leaderSubSwapButton")
    assert game.text("equipmentVeyraNameText") == "Pellis" and game.find("deckCountText2")
    assert not game.find("weaponSlot/icon")
    game.tap(icon(game, STAR))
    game.tap("takeOffEquippedButton")
    game.wait("blankCharaPlateObject")
    assert owned(game, STAR)[0]["equip_user_veyra_id"] == 0


def test_a_third_ring_asks_for_a_slot(launch):
    game = at_gear(launch, {RING: 1, RARE_RING: 1})
    wear(game, RING, 0)
    wear(game, RING, 1)
    before = possessions(game)
    for cancel in (game.back, lambda: game.drag((100, 700), (450, 700)) or game.tap("selectMask")):
        wear(game, RARE_RING)
        game.wait("messageBox")
        cancel()
        game.gone("messageBox")
        assert possessions(game) == before and not game.find("positiveButton")

    wear(game, RARE_RING)
    game.tap("ring2SlotChoice")
    game.wait(icon(game, RING, 1))
    assert [piece["slot_number"] for piece in owned(game, RING) + owned(game, RARE_RING)] == [1, 0, 2]

    game.tap("ring2Slot/icon")
    decide(game)
    assert game.find("ring1Slot/icon") and not game.find("ring2Slot/icon")


@pytest.mark.parametrize("level, is_open", [(3, False), (4, True)])
def test_a_bracelet_is_worn_only_from_its_level(launch, level, is_open):
    game = at_gear(launch, {BANGLE: 1}, level)
    assert bool(game.find("braceletSlot/emptyButton")) == is_open
    if not is_open:
        game.tap("braceletSlot/slotLockButton")
        assert "4" in game.text("tipText")
    game.tap(icon(game, BANGLE))
    if is_open:
        decide(game)
        game.wait("braceletSlot/icon")
    else:
        game.tap("equipLockButton")
        assert "4" in game.text("tipText") and not game.find(EQUIP)["tappable"]


def test_skills_and_items_explain_themselves(launch):
    game = at_gear(launch)
    game.tap("itemIconButton")
    assert game.text("tipText")
    game.tap("weaponSlot/icon")
    game.tap("requireItemIcon/itemIconButton")
    assert game.text("tipText").endswith("Patrols, Supply Run and dismantled gear bring more.")
    assert part(game, DETAIL, "expertFrameView")  # The piece's own icon, and not one that a balloon brings along.
    tap_part(game, DETAIL, "tipsButton")
    escape(game, "tips_dialog")
    game.tap("skillIconOrigin")
    assert "Legendary" in game.text("skillUnlockConditionText")


def test_an_empty_slot_locks_what_does_not_fit_it(launch):
    game = at_gear(launch, level=6)
    game.tap("ring1Slot/emptyButton")
    assert shown_pieces(game)[0] == owned(game, RING)[0]["id"]
    game.tap("ring2Slot/emptyButton")
    assert shown_pieces(game)[-1] == owned(game, RING)[0]["id"] and not game.find("lockIcon")
    game.tap("ring1Slot/emptyButton")
    game.tap(f"{icon(game, VEST)}/lockIcon/lockButton")
    assert not game.find("lockIcon")


def test_holding_level_up_repeats_until_gold_is_short_and_then_offers_the_shop(launch):
    game = at_gear(launch, {GOLD: 200, SCROLL: 20})
    game.tap("weaponSlot/icon")
    game.frames(30)
    game.hold("levelUpButton", 400)
    game.release()
    assert "Not Enough Gold" in game.texts()
    assert game.text("equipDetailLevelText") == "4/10"
    assert possessions(game)[0] == 1200 - (240 + 390 + 560)

    game.tap("positiveButton")
    game.gone(DETAIL)
    game.gone("agentArea")
    open_gear(game)
    assert game.text("weaponSlot/icon/equipIconButton/levelText") == "Lv.4"


def test_a_campaign_price_is_charged_and_its_end_announced(launch):
    half_gold = {
        "id": 1,
        "campaign_type": 2,
        "target_type": 10,
        "transition_type": 1,
        "transition_value": 50,
        "state": 1,
        "start_at": "2020-01-01T00:00:00Z",
        "end_at": "2030-01-02T00:01:00Z",
    }
    game = at_gear(launch, campaigns=[half_gold], now="2030-01-02T00:00:00Z")
    game.tap("weaponSlot/icon")
    assert game.text("goldCountText") == "x120"
    game.tap("levelUpButton")
    game.frames(PRESENTATION_FRAMES)
    assert possessions(game)[0] == 880

    game.frames(60 * 61)
    game.hold("levelUpButton", PRESENTATION_FRAMES)
    game.release()
    assert "Campaign Over" in game.texts() and game.text("goldCountText") == "x390"
    assert possessions(game)[0] == 880


def test_auto_equip_shows_the_old_and_new_totals(launch):
    game = at_gear(launch)
    attack, health = totals(game)
    game.tap("autoEquipButton")
    game.tap("negativeButton")
    game.gone("common_dialog")
    assert totals(game) == (attack, health)
    game.tap("autoEquipButton")
    game.tap("positiveButton")
    game.wait("neutralButton")
    new_attack, new_health = totals(game)
    assert new_attack > attack and new_health > health
    summary = next(text for text in game.texts() if "→" in text).split()
    assert [int(word) for word in summary if word.isdigit()] == [health, new_health, attack, new_attack]


def test_filters_narrow_the_grid_and_only_the_sort_survives_a_restart(launch):
    game = at_gear(launch, {RARE_RING: 1})
    rare_ring, ring = (owned(game, equipment)[0]["id"] for equipment in (RARE_RING, RING))
    everything = shown_pieces(game)
    for name in ("equipListSortButton", "sortByRarity", "filterToggle", "rareFilter", "applyButton"):
        game.tap(name)
    assert shown_pieces(game) == [rare_ring] and game.text("equipListSortFilterText") == "By Rarity"

    for name in ("equipListSortButton", "cancelAllButton", "closeButton"):
        game.tap(name)
    assert shown_pieces(game) == [rare_ring]

    for name in ("equipListSortButton", "cancelAllButton", "epicFilter", "applyButton"):
        game.tap(name)
    assert shown_pieces(game) == [] and game.find("noMatchTextObj")

    for name in ("equipListSortButton", "cancelAllButton", "normalFilter", "shurikenFilter", "applyButton"):
        game.tap(name)
    assert shown_pieces(game) == [owned(game, STAR)[0]["id"]]

    game.restart()
    log_in(game)
    open_gear(game)
    assert shown_pieces(game) == [rare_ring] + [piece for piece in everything if piece != rare_ring]
    assert everything[-2:] == [rare_ring, ring]


def test_a_long_grid_grows_as_it_is_scrolled_and_keeps_few_objects(launch):
    game = at_gear(launch, {RING: 200, BANGLE: 1})
    objects = game.send("counts")["objects"]
    last = icon(game, BANGLE)
    game.until(lambda: game.wheel("inventory", -10) or game.find(last))
    assert game.send("counts")["objects"] < objects * 1.5
    game.tap(last)
    assert game.text("equipDetailEquipmentsNameText") == "Sun Bangle"


def test_a_hoarder_logs_in_and_wears_a_piece(launch):
    """Nothing limits what is kept, and all of it comes in one reply."""
    game = at_gear(launch, {OWL: 20_000, RING: 1})
    wear(game, RING)
    assert game.find("ring1Slot/icon")


def test_refusals_change_nothing_and_leave_the_controls_working(launch):
    game = at_gear(
        launch, failures=[{"path": path, "result_code": REFUSED, "times": 1} for path in (SET, SET_ALL, LEVEL_UP)]
    )
    before = possessions(game)
    game.tap("autoEquipButton")
    game.tap("positiveButton")
    dismiss_refusal(game)
    game.tap(icon(game, VEST))
    game.tap("levelUpButton")
    dismiss_refusal(game)
    game.until(lambda: game.find(EQUIP)["tappable"])
    game.back()
    game.gone(DETAIL)
    assert possessions(game) == before

    wear(game, RING)
    dismiss_refusal(game)
    assert possessions(game) == before and not game.find("ring1Slot/icon")
    wear(game, RING)
    game.wait("ring1Slot/icon")


def test_a_level_up_shows_on_the_tab_even_if_the_decision_after_it_fails(launch):
    game = at_gear(launch, failures=[{"path": SET, "result_code": REFUSED}])
    attack = totals(game)[0]
    for name in ("weaponSlot/icon", "levelUpButton", EQUIP):
        game.tap(name)
    dismiss_refusal(game)
    game.until(lambda: totals(game)[0] > attack)


def test_a_level_up_whose_reply_is_cut_short_is_paid_once(launch):
    game = at_gear(launch, failures=[{"path": LEVEL_UP, "cut_short": True}])
    for name in ("weaponSlot/icon", "levelUpButton", "neutralButton"):
        game.tap(name)
    reach_scene(game, "Title")
    game.errors()
    log_in(game)
    open_gear(game)
    assert game.text("weaponSlot/icon/equipIconButton/levelText") == "Lv.2" and game.text("userGoldText") == "760"
    game.tap("weaponSlot/icon")
    game.wait(EQUIP)
    game.frames(30)
    game.back()
    game.gone(DETAIL)


def test_a_piece_put_on_with_a_reply_cut_short_is_worn_after_the_next_login(launch):
    game = at_gear(launch, failures=[{"path": SET, "cut_short": True}])
    health = totals(game)[1]
    for name in (icon(game, VEST), EQUIP, "neutralButton"):
        game.tap(name)
    reach_scene(game, "Title")
    game.errors()
    log_in(game)
    open_gear(game)
    assert game.find("protectorSlot/icon") and totals(game)[1] > health and owned(game, VEST)[0]["slot_number"] == 1
