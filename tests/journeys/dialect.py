"""A server that speaks the same protocol in another way, as one that was written elsewhere would."""

import json
import random
import re
from datetime import datetime, timedelta, timezone

from stranger import Stranger
from wire import decipher, encipher

SESSION = "X-APPS-SESSIONID"
TIME = re.compile(r"\d{4}-\d\d-\d\dT[\d:.]+[+-]\d\d:\d\d")
ZONES = [timezone.utc, timezone(timedelta(hours=5, minutes=45)), timezone(timedelta(hours=-8))]
# The game has these from its tables, or can do without them.
NEEDLESS = ["discharge_quantity", "backyard_id", "play_limit", "user_gachas", "login_days", "nickname"]
NEEDLESS += ["name", "description"]
LATENESS = timedelta(minutes=3)


class Dialect(Stranger):
    """Stands before an honest server, and says the same in other words, which it draws from a seed."""

    def __init__(self, server, seed, *where, answers_in_plain=False):
        self._seed = seed
        self._left_out = random.Random(seed).sample(NEEDLESS, len(NEEDLESS) // 2)
        self._answers_in_plain = answers_in_plain
        self._keys = {None: server.profile["CryptoCommonKey"]}
        super().__init__(server, *where)

    def _retell(self, request, honest):
        status, headers, body = super()._retell(request, honest)
        if request.command == "GET" or "json" not in headers.get("Content-Type", honest.getheader("Content-Type")):
            return status, headers, body
        reply = json.loads(body)
        is_sealed = bool(reply.get("crypt"))
        key = self._keys[request.headers.get(SESSION)] if is_sealed else None
        payload = json.loads(decipher(reply.pop("crypt"), key)) if is_sealed else {}
        if "temporary_common_key" in payload:
            self._keys[payload["session_id"]] = payload["temporary_common_key"]

        # What is recorded during a call may be later than the time that its reply names.
        reply["time"] = (datetime.fromisoformat(reply["time"]) - LATENESS).isoformat()
        self._chance = random.Random(f"{self._seed} {request.path}")
        payload, reply = self._reword(payload), self._reword(reply)
        if is_sealed and not self._answers_in_plain:
            payload = {"crypt": encipher(json.dumps(payload).encode(), key)}
        return status, headers, json.dumps({**payload, **reply}).encode()

    def _reword(self, value):
        """Null for what is empty, members in any order, some left out and others added, and times of any zone."""
        if isinstance(value, dict):
            members = [
                (name, self._reword(member))
                for name, member in value.items()
                if name not in self._left_out and (member or self._chance.random() < 0.5)
            ]
            self._chance.shuffle(members)
            return {"of_another_version": [{"id": 1}], **dict(members)}
        if isinstance(value, list):
            return [self._reword(item) for item in value] or None
        if isinstance(value, str) and TIME.fullmatch(value):
            time = datetime.fromisoformat(value).astimezone(self._chance.choice(ZONES)).isoformat()
            return time.replace("+00:00", "Z")
        return value
