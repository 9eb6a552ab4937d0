"""The inbox, and the news and mails that open by themselves."""

from flows import dismiss, enter_home, escape, explained, log_in, server_account, take_rewards

LIST, DETAIL, NEWS, CARD = "mail_list_dialog", "mail_detail_dialog", "news_web_view_dialog", "achievement_list_dialog"
CONFIRM = "/mail/confirm_mail"
REFUSED = 1000
HOUR = 60 * 60
SCROLL, STACK_LIMIT = 110002, 999_999_999
WELCOME, NO_ITEMS, SUPPLIES, GEAR, IRVENA = range(1, 6)


def listed(game):
    game.frames(20)
    names = [item["path"].rpartition("/mail")[2] for item in game.tree()]
    return {int(name) for name in names if name.isdigit()}


def received(game):
    return [receipt["mail_id"] for receipt in server_account(game)["mail_receipts"] or []]


def test_receiving_all_leaves_the_mail_that_does_not_fit(launch):
    game = launch(scenario={"account": {"items": [{"item_id": SCROLL, "item_count": STACK_LIMIT}]}})
    enter_home(game)
    game.wait("mailNoticeObject")
    game.tap("mailButton")
    game.tap("mailAllReceiveButton")
    dismiss(game, "Some mail holds more")
    game.wait("mail_detail_get_dialog")
    assert not game.wait("itemListContentArea/itemIconOrigin/itemIconButton")["tappable"]
    assert "x1000" in take_rewards(game)
    game.wait("chara_unlock_result_dialog", 40)
    game.frames(120)
    escape(game, "chara_unlock_result_dialog")
    assert listed(game) == {NO_ITEMS, SUPPLIES}

    game.tap(f"mail{SUPPLIES}")
    game.tap("getItemButton")
    dismiss(game, "This mail holds more")
    game.tap(f"mail{NO_ITEMS}")
    escape(game, DETAIL)
    assert listed(game) == {SUPPLIES}
    game.tap("mailHistoryToggle")
    assert listed(game) == {WELCOME, NO_ITEMS, GEAR, IRVENA}
    game.tap(f"mail{GEAR}")
    assert explained(game, "itemContentArea/equipIconOrigin/equipIconButton") == [
        "A ring: critical hits hurt more. Warm to the touch."
    ]
    assert not game.find("getItemButton")
    game.back()
    game.tap(f"mail{IRVENA}")
    assert explained(game, "itemContentArea/itemIconOrigin/itemIconButton")


def test_offers_show_once_and_a_mail_that_was_put_aside_waits_in_the_inbox(launch):
    game = launch(scenario={"account": {"age_in_days": 2}})
    enter_home(game)
    for greeting in (NEWS, DETAIL, CARD):
        escape(game, greeting)
    assert received(game) == []

    game.stage(clock_offset_seconds=HOUR)
    game.restart()
    log_in(game)
    game.frames(60)
    game.tap("mailButton")
    game.tap(f"mail{SUPPLIES}")
    game.tap("getItemButton")
    assert "x10" in take_rewards(game)
    game.tap("mailAllReceiveButton")
    assert "x100" in take_rewards(game)
    game.tap(f"mail{NO_ITEMS}")
    game.tap("getItemButton")
    game.wait("noMailText")
    escape(game, LIST)
    assert not game.find("mailNoticeObject") and game.text("allCrystalText") == "400"


def test_an_offered_mail_is_received_at_once_and_the_card_opens_again_from_its_button(launch):
    game = launch(scenario={"account": {"age_in_days": 2}})
    enter_home(game)
    escape(game, NEWS)
    game.tap("getItemButton")
    assert "x10" in take_rewards(game)
    assert received(game) == [SUPPLIES]
    escape(game, CARD)
    game.tap("beginnerAchievementButton")
    game.wait(CARD)


def test_a_refusal_changes_nothing_and_a_lost_reply_is_paid_once(launch):
    game = launch(scenario={"failures": [{"path": CONFIRM, "result_code": REFUSED}]})
    enter_home(game)
    game.tap("mailButton")
    inbox = listed(game)
    game.tap("mailAllReceiveButton")
    dismiss(game, "reward")
    game.tap(f"mail{WELCOME}")
    game.tap("getItemButton")
    dismiss(game, "reward")
    escape(game, DETAIL)
    game.tap(f"mail{NO_ITEMS}")
    game.tap(f"{DETAIL}/popup/dialogRect/closeButton")
    dismiss(game, "reward")
    game.gone(DETAIL)
    assert listed(game) == inbox and received(game) == []
    escape(game, LIST)

    game.stage(failures=[{"path": CONFIRM, "cut_short": True, "times": 1}])
    game.tap("mailButton")
    game.tap(f"mail{WELCOME}")
    game.tap("getItemButton")
    game.wait("scrollMessage")
    assert CONFIRM in game.errors()[0]
    game.restart()
    log_in(game)
    game.tap("mailButton")
    assert WELCOME not in listed(game) and game.text("allCrystalText") == "400"
