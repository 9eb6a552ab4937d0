"""A rich account, and the way from the home tab to every tab and dialog."""

from flows import enter_home, offset_to, owned, scroll_to_event, scroll_to_part, take_rewards, tap_part

PAID_CRYSTAL, CRYSTAL, GOLD, KEY, CREST, TICKET = 100001, 100002, 100003, 130001, 130002, 98020
TOKENS, MATERIALS, STONES, COMICS = (
    (98001, 98002, 98003, 98005),
    range(110001, 110008),
    (199996, 199998),
    (500001, 500002),
)
PISTOL, STAR, VEST = 208001, 209001, 310011
RICHES = {
    PAID_CRYSTAL: 20_000,
    CRYSTAL: 20_000,
    GOLD: 2_000_000,
    KEY: 20,
    CREST: 500,
    TICKET: 500,
    PISTOL: 2,
    **dict.fromkeys((*TOKENS, *MATERIALS), 900),
    **dict.fromkeys(STONES, 5),
    **dict.fromkeys(COMICS, 1),
}
RICH_ACCOUNT = {
    "level": 20,
    "action_point": 100,
    "cleared_chapters": [101, 102],
    "items": [{"item_id": item, "item_count": count} for item, count in RICHES.items()],
}
# The vote is open.
TODAY = {"clock_offset_seconds": offset_to("2026-01-10T12:00:00")}
HARVEST, FAIR, GRANDSTAND, PARADE = "quest1", "quest2", "quest5", "quest6"
FRAMES_TO_SETTLE = 45
MOST_ESCAPES = 8


def inside(owner, name):
    return lambda game: tap_part(game, owner, name)


def piece(equipment, index=-1, grid="pieces"):
    return lambda game: game.tap(f"{grid}/piece{owned(game, equipment)[index]['id']}")


def event(panel, button="eventTypeButton"):
    def step(game):
        game.tap("footer/eventButton")
        game.frames(FRAMES_TO_SETTLE)
        scroll_to_event(game, panel)
        tap_part(game, panel, button)

    return step


def offer(owner, name):
    """Something on the shop tab."""

    def step(game):
        game.tap("footer/shopButton")
        game.frames(FRAMES_TO_SETTLE)
        scroll_to_part(game, owner, name)
        tap_part(game, owner, name)

    return step


def close_greeting(game):
    game.wait("tipText")
    game.hold("tokenCount", 1)
    game.release()
    game.gone("tipText")


def close_rewards(game):
    """Stamps are paid as their card opens."""
    game.frames(4 * FRAMES_TO_SETTLE)
    while game.find("mail_detail_get_dialog"):
        take_rewards(game)
        game.frames(4 * FRAMES_TO_SETTLE)


GEAR = ("footer/equipButton",)
WORKSHOP = (*GEAR, "synthesizeButton")
AGENTS = ("deckButton", "agent1/charaIconButton", "positiveButton")
SETTINGS = ("menuButton", "settingButton")

# A step is the name of something to tap, or a function of the game. No route spends anything.
ROUTES = {
    "chapters": ("selectChapterButton", "rankConditionButton"),
    "energy": ("header/actionPointButton",),
    "party": ("deckButton",),
    "agent": AGENTS,
    "profile": (*AGENTS, "profileButton"),
    "unlock": (*AGENTS, "unlockButton"),
    "grade": (*AGENTS, "agent8/charaIconButton", "gradeUpButton"),
    "daily_packs": ("dailypackButton", "specialPackToggle"),
    "missions": (
        "achievementButton",
        close_rewards,
        "dailyQuestToggle",
        "achievementToggle",
        "eventToggle",
        "stampToggle",
    ),
    "boosts": ("seasonMerit",),
    "season": ("seasonButton", "stepButton"),
    "pass": ("seasonPassItemView",),
    "purchase_bonus": ("purchaseBonusCampaignButton",),
    "time_bonus": ("timeBonusButton", "bonusButton"),
    "news": ("newsButton",),
    "mail": ("mailButton", "mailHistoryToggle", "mailBoxToggle", "mail1"),
    "login_bonus": ("menuButton", "loginBonusButton", "eventToggle"),
    "comics": ("menuButton", "comicButton", "listItem"),
    "story": ("menuButton", "storyButton"),
    "crystals": ("menuButton", "veyrCrystalButton"),
    "help": ("menuButton", "helpButton", "supportFAQButton"),
    "account": ("menuButton", "accountButton", "normalRoute"),
    "sound": (*SETTINGS, "soundSettingDialogButton"),
    "graphics": (*SETTINGS, "settingGraphicButton"),
    "effects": (*SETTINGS, "settingGraphicEffectButton"),
    "terms": (*SETTINGS, "settingTermsButton", "rightExpressionButton"),
    "deletion": (*SETTINGS, "accountDeleteButton"),
    "gear": (*GEAR, "weaponSlot/icon"),
    "sorting": (*GEAR, "equipListSortButton"),
    "fusion": (*WORKSHOP, piece(PISTOL)),
    "elements": (*WORKSHOP, "changeAttributeToggle", piece(STAR), "stoneSlot"),
    "dismantling": (*WORKSHOP, "disassembleToggle", piece(VEST), "equipDisassembleButton"),
    "abilities": ("footer/abilityButton",),
    "shop": ("footer/shopButton",),
    "gold": ("header/goldButton", "gold_tile/buyButton"),
    "pack": (offer("packPanel", "buyButton"),),
    "odds": (offer("goldTreasureBox", "infoButton"),),
    "treasure_box": (offer("goldTreasureBox", "playButtonView"),),
    "events": ("footer/eventButton",),
    "exchange": (event(HARVEST), inside("offer17105", "itemIconButton")),
    "crafting": (event(FAIR),),
    "vote": (event(GRANDSTAND), close_greeting, inside("rightSide", "itemIconButton")),
    "event_box": (event(PARADE), "lineupButton"),
}


def arrive_rich(launch, seed=1, **account):
    game = launch(seed=seed, scenario={"account": RICH_ACCOUNT | account, **TODAY})
    enter_home(game)
    return game


def follow(game, steps, settle=FRAMES_TO_SETTLE):
    for step in steps:
        step(game) if callable(step) else game.tap(step)
    game.frames(settle)


def escape_home(game):
    """By the back key and the footer alone."""
    for _ in range(MOST_ESCAPES):
        if not any("_dialog/" in item["path"] for item in game.tree()):
            break
        game.back()
        game.frames(FRAMES_TO_SETTLE)
    if not game.find("Row/startButton"):
        game.tap("footer/homeButton")
        game.frames(FRAMES_TO_SETTLE)
