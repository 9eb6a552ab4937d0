"""The workshop: fusing, dismantling, changing an element and crafting."""

import pytest

from flows import (
    at_gear,
    escape,
    held,
    log_in,
    open_gear,
    owned,
    part,
    possessions,
    reach_scene,
    scroll_to_event,
    tap_part,
)

BADGE, SCROLL = 110001, 110002
JELLY, CLOVER, AMBER, FEATHER, IRON = range(110003, 110008)
FIRE_STONE, RANDOM_STONE, PRISM_STONE = 199996, 199997, 199998
PISTOL, UNCOMMON_PISTOL, EPIC_PISTOL, LEGENDARY_PISTOL, STAR, VEST, RING, RARE_RING = (
    208001,
    208002,
    208004,
    208005,
    209001,
    310011,
    320011,
    320013,
)
WOOD, FIRE, WATER = 1, 2, 5
FUSE, DISMANTLE = "/equipment/compose_equipment", "/equipment/decompose_equipment"
CHANGE, CRAFT, SET = "/item/compose_attribute", "/item/compose_item", "/character/set_equipment"
REFUSED = 601
FAIR = "quest2"
WORKSHOP, RESULT, RECEIVED = "equip_synthesis_dialog", "backgroundButton", "mail_detail_get_dialog"


def at_workshop(launch, items=None, **scenario):
    game = at_gear(launch, items, **scenario)
    game.tap("synthesizeButton")
    return game


def at_crafting(launch, items):
    game = at_gear(launch, items)
    game.tap("footer/eventButton")
    game.frames(45)
    assert scroll_to_event(game, FAIR)
    game.tap(part(game, FAIR, "eventTypeButton")["path"])
    return game


def cell(game, equipment, index=-1):
    return f"pieces/piece{owned(game, equipment)[index]['id']}"


def pick(game, equipment, *indices):
    for index in indices or [-1]:
        game.tap(cell(game, equipment, index))


def pick_items(game, *items):
    for item in items:
        game.tap(f"item{item}")


def count(game, name):
    return sum(item["path"].endswith(f"/{name}") for item in game.tree())


def texts_in(game, owner):
    return [item["text"] for item in game.tree() if f"/{owner}/" in item["path"] and item["text"]]


def skip_production(game):
    """Gives the lines under the result."""
    game.tap(RESULT)
    game.frames(3)
    return texts_in(game, "statusArea")


def leave_result(game):
    game.tap("okButton")
    game.gone(RESULT)


def refuse(game, path):
    game.stage(failures=[{"path": path, "result_code": REFUSED, "times": 1}])


def dismiss_refusal(game):
    game.until(lambda: "Cannot Craft" in game.texts())
    game.frames(30)
    game.tap("positiveButton")
    game.frames(45)
    assert all(str(REFUSED) in error for error in game.errors())


def test_three_like_pieces_one_of_them_worn_become_the_next_rarity(launch):
    game = at_gear(launch)
    assert game.find("synthesizeNoticeObject") and part(game, "equipButton", "badgeObject")
    for name in ("weaponSlot/icon", "levelUpButton", "closeButton", "synthesizeButton"):
        game.tap(name)
    game.wait(WORKSHOP)
    assert count(game, "canSynthesisIcon") == 3

    pick(game, PISTOL, 0)
    game.until(lambda: any(text.startswith("Kaelis is using") for text in game.texts()))
    game.tap("positiveButton")
    pick(game, PISTOL, 1, 2)
    game.wait("wearNote")
    game.tap("decisionButton")
    lines = skip_production(game)
    limit, melee, ranged = lines[:3], lines[3:6], lines[6:]
    assert limit == ["Max level", "10", "15"] and int(melee[2]) > int(melee[1]) and int(ranged[2]) > int(ranged[1])
    leave_result(game)
    assert [piece["level"] for piece in owned(game, UNCOMMON_PISTOL)] == [2] and not owned(game, PISTOL)
    assert game.find(cell(game, UNCOMMON_PISTOL)) and not game.find("canSynthesisIcon") and not game.find("pieceIcon")

    escape(game, WORKSHOP)
    assert not game.find("synthesizeNoticeObject") and not part(game, "equipButton", "badgeObject")
    assert not game.find("weaponSlot/icon")


def test_the_first_piece_locks_the_unlike_and_takes_the_second_with_it(launch):
    game = at_workshop(launch, {PISTOL: 1, LEGENDARY_PISTOL: 3})
    pick(game, PISTOL, 1, 2)
    assert game.find(f"{cell(game, VEST)}/lockIcon") and not game.find(cell(game, LEGENDARY_PISTOL))
    game.tap("slot2/pieceIcon")
    assert count(game, "pieceIcon") == 1
    pick(game, PISTOL, 2, 1)
    assert count(game, "pieceIcon") == 0 and not game.find("lockIcon")

    pick(game, PISTOL, 1, 2, 3)
    game.wait("decisionButton")
    assert not game.find("wearNote")
    escape(game, "equip_synthesis_confirm_dialog")
    assert game.find(WORKSHOP) and not game.find("checkIcon") and len(owned(game, PISTOL)) == 4


def test_a_second_ring_that_is_fused_is_missed_too(launch):
    game = at_gear(launch, {RING: 6})
    for _ in ("leader", "partner"):
        game.tap("autoEquipButton")
        game.tap("positiveButton")
        game.tap("neutralButton")
        game.tap("leaderSubSwapButton")
    game.tap("synthesizeButton")
    rings = owned(game, RING)
    pick(game, RING, next(index for index, ring in enumerate(rings) if ring["slot_number"] == 2))
    game.tap("positiveButton")
    pick(game, RING, *[index for index, ring in enumerate(rings) if ring["slot_number"] == 0][:2])
    game.wait("wearNote")


def test_a_levelled_piece_is_dismantled_for_what_the_list_showed(launch):
    game = at_gear(launch, {EPIC_PISTOL: 1})
    for name in (
        f"piece{owned(game, VEST)[0]['id']}",
        "levelUpButton",
        "closeButton",
        "synthesizeButton",
        "disassembleToggle",
    ):
        game.tap(name)
    gold, scrolls = possessions(game)[0], held(game, SCROLL)
    assert not game.find("equipDisassembleButton")["tappable"]
    pick(game, PISTOL, 0)  # An agent wears it.
    game.tap("positiveButton")
    game.until(lambda: game.find("equipDisassembleButton")["tappable"])
    pick(game, PISTOL, 0)
    pick(game, VEST)
    tap_part(game, "itemIconContentArea", "itemIconButton")
    assert game.text("tipText")
    pick(game, EPIC_PISTOL)
    game.tap("equipDisassembleButton")
    game.wait("rarityOverTextObject")
    game.tap("cancelButton")
    pick(game, EPIC_PISTOL)

    game.tap("equipDisassembleButton")
    game.wait("disassembleButton")
    assert texts_in(game, "equip_disassemble_list_dialog/popup/dialogRect/body")[2:4] == ["x340", "x2"]
    assert not game.find("rarityOverTextObject")
    vest = cell(game, VEST)
    game.tap("disassembleButton")
    escape(game, RECEIVED)
    game.gone(vest)
    assert (possessions(game)[0], held(game, SCROLL)) == (gold + 340, scrolls + 2) and not owned(game, VEST)

    escape(game, WORKSHOP)
    assert not game.find("weaponSlot/icon") and not owned(game, PISTOL)[0]["equip_user_veyra_id"]


def test_a_long_grid_grows_and_the_limit_opens_the_list_by_itself(launch):
    game = at_workshop(launch, {RING: 120, LEGENDARY_PISTOL: 1})
    game.tap("disassembleToggle")
    pick(game, RING, *range(10))
    assert game.text("disassembleCountText").endswith("10")
    game.tap("cancelButton")
    assert game.find(f"{cell(game, VEST)}/lockIcon")
    pick(game, RING, 0)
    assert not game.find("lockIcon")
    last = cell(game, LEGENDARY_PISTOL)
    game.until(lambda: game.wheel("equipContentScrollRect", -10) or game.find(last))


def test_stones_change_the_element_of_a_worn_weapon(launch):
    game = at_workshop(launch, {FIRE_STONE: 2, RANDOM_STONE: 1, PRISM_STONE: 1})
    game.tap("changeAttributeToggle")
    assert not game.find(cell(game, VEST))
    tap_part(game, WORKSHOP, "tipsButton")
    escape(game, "tips_dialog")

    def load(stone):
        pick(game, STAR)
        game.tap("itemResource" if game.find("itemResource") else "stoneSlot")
        pick_items(game, stone)

    def change():
        game.tap("changeAttributeButton")
        game.tap("positiveButton")
        shown = skip_production(game)
        leave_result(game)
        return shown, owned(game, STAR)[0]["attribute"]

    load(FIRE_STONE)
    game.tap("equipResource")
    assert not game.find("equipResource") and not game.find("changeAttributeButton")["tappable"]
    pick(game, STAR)
    assert change() == (["Neutral", "Fire"], FIRE)
    load(FIRE_STONE)
    game.frames(30)
    assert not game.find("changeAttributeButton")["tappable"]
    load(PRISM_STONE)
    escape(game, "equip_change_attribute_dialog")
    assert not game.find("itemResource")

    load(RANDOM_STONE)
    assert change()[1] in (WOOD, WATER)
    load(PRISM_STONE)
    game.tap("soilButton")
    assert change()[0][1] == "Earth"
    assert [held(game, stone) for stone in (FIRE_STONE, RANDOM_STONE, PRISM_STONE)] == [1, 0, 0]
    assert owned(game, STAR)[0]["equip_user_veyra_id"] > 0


def test_the_fair_crafts_an_item_and_a_piece_from_recipes(launch):
    game = at_crafting(launch, {JELLY: 2, CLOVER: 1, AMBER: 5, FEATHER: 4, IRON: 2})
    badges = held(game, BADGE)
    pick_items(game, JELLY, JELLY)
    assert not game.find("materialIcon")
    pick_items(game, JELLY, AMBER)
    assert part(game, f"item{IRON}", "lockIcon") and count(game, "lockIcon") == 1
    pick_items(game, FEATHER)
    game.until(lambda: "Not Enough Materials" in game.texts())
    game.tap("neutralButton")
    game.tap("slot3/materialIcon")
    pick_items(game, CLOVER)
    game.tap("decisionButton")
    assert skip_production(game) == []
    leave_result(game)
    escape(game, RECEIVED)
    assert held(game, BADGE) == badges + 1 and not game.find(f"item{JELLY}")

    pick_items(game, IRON, FEATHER, AMBER)
    game.wait("decisionButton")
    assert [text for text in texts_in(game, "item") if text.startswith("x")] == ["x4", "x4", "x2"]
    game.tap("decisionButton")
    assert skip_production(game)[:3] == ["Max level", "20", "Attack"]
    tap_part(game, "statusArea", "frameImage")
    assert game.text("tipText")
    leave_result(game)
    escape(game, RECEIVED)
    assert game.find("noItemText") and len(owned(game, RARE_RING)) == 1
    escape(game, WORKSHOP)
    assert not part(game, FAIR, "noticeObject")


def test_a_refused_recipe_costs_nothing_and_one_whose_reply_is_lost_is_made_once(launch):
    game = at_crafting(launch, {JELLY: 4, CLOVER: 2, AMBER: 2})
    before, badges = possessions(game), held(game, BADGE)
    refuse(game, CRAFT)
    pick_items(game, JELLY, CLOVER, AMBER)
    game.tap("decisionButton")
    dismiss_refusal(game)
    assert possessions(game) == before and not game.find("materialIcon")

    game.stage(failures=[{"path": CRAFT, "cut_short": True}])
    pick_items(game, JELLY, CLOVER, AMBER)
    game.tap("decisionButton")
    game.tap("neutralButton")
    game.errors()
    log_in(game)
    open_gear(game)
    assert (held(game, BADGE), held(game, JELLY)) == (badges + 1, 2) and f"x{badges + 1}" in texts_in(
        game, "itemContentArea"
    )


def test_a_product_beyond_its_stack_limit_is_reported(launch):
    game = at_crafting(launch, {JELLY: 2, CLOVER: 1, AMBER: 1, BADGE: 999_999_999})
    pick_items(game, JELLY, CLOVER, AMBER)
    game.tap("decisionButton")
    skip_production(game)
    leave_result(game)
    escape(game, RECEIVED)
    game.until(lambda: "Bag Full" in game.texts())
    game.tap("neutralButton")
    game.gone("neutralButton")


def test_refusals_change_nothing_and_leave_the_workshop_working(launch):
    game = at_workshop(launch, {PISTOL: 1, FIRE_STONE: 1})
    before = possessions(game)
    refuse(game, SET)
    pick(game, PISTOL, 0)
    game.tap("positiveButton")
    dismiss_refusal(game)
    assert not game.find("pieceIcon")

    refuse(game, FUSE)
    pick(game, PISTOL, 1, 2, 3)
    game.tap("decisionButton")
    dismiss_refusal(game)
    assert game.find(WORKSHOP) and not game.find("pieceIcon")

    refuse(game, CHANGE)
    for name in (
        "changeAttributeToggle",
        cell(game, STAR),
        "stoneSlot",
        f"item{FIRE_STONE}",
        "changeAttributeButton",
        "positiveButton",
    ):
        game.tap(name)
    dismiss_refusal(game)
    assert game.find("changeAttributeButton")["tappable"]

    refuse(game, DISMANTLE)
    for name in ("disassembleToggle", cell(game, VEST), "equipDisassembleButton", "disassembleButton"):
        game.tap(name)
    dismiss_refusal(game)
    assert game.find("equipDisassembleButton")["tappable"] and possessions(game) == before

    escape(game, WORKSHOP)
    game.tap("synthesizeButton")
    pick(game, PISTOL, 1, 2, 3)
    game.tap("decisionButton")
    game.wait(RESULT)


@pytest.mark.parametrize("path, pistols, gold", [(FUSE, 2, "1000"), (DISMANTLE, 3, "1100")])
def test_after_a_reply_cut_short_the_next_login_shows_the_work_done_once(launch, path, pistols, gold):
    game = at_workshop(launch, {PISTOL: 1}, failures=[{"path": path, "cut_short": True}])
    if path == FUSE:
        pick(game, PISTOL, 1, 2, 3)
        game.tap("decisionButton")
    else:
        for name in ("disassembleToggle", cell(game, PISTOL), "equipDisassembleButton", "disassembleButton"):
            game.tap(name)
    game.tap("neutralButton")
    reach_scene(game, "Title")
    game.errors()
    log_in(game)
    open_gear(game)
    assert game.text("userGoldText") == gold
    game.tap("synthesizeButton")
    left = owned(game, PISTOL) + owned(game, UNCOMMON_PISTOL)
    assert len(left) == pistols and all(game.wait(f"pieces/piece{piece['id']}") for piece in left)
    escape(game, WORKSHOP)
