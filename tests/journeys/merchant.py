"""The way to the battle's merchant, whose wares lead to the shops for gold and crystals."""

from bot import Bot
from flows import enter_home

# The second chapter is the first that he visits.
PENNILESS = {"cleared_chapters": [101], "gold": 0}


def meet_merchant(launch, crystals):
    """In a battle, with no gold. His wares are drawn, so it may take another seed until one costs crystals."""
    for seed in range(2, 10):
        game = launch(seed=seed, scenario={"account": PENNILESS | {"crystals": crystals}})
        enter_home(game)
        game.tap("startButton")
        Bot(game).play_to_dialog("merchant_dialog")
        game.frames(60)
        if game.find("stoneImage"):
            return game
    raise AssertionError("the merchant never asks for crystals")


def try_ware(game, currency_image):
    """Tries to buy one of the merchant's packs that is paid in that currency."""
    game.frames(30)
    price = game.find(f"buyConfrimButton/{currency_image}")
    game.send("press", *price["rect"][:2])
    game.release()
    game.tap("footer/buyButton")
