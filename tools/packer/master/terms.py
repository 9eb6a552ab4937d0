"""The days of monthly terms, packed as the negative times that server/rules/tables/terms.h reads."""

import re

SHORTEST_MONTH = 28
LAST_DAY = -100
_FORMS = re.compile(r"day (?P<number>\d+)|last day(?: - (?P<earlier>\d+))?")


def is_day(text):
    return "day" in text


def pack_day(text):
    match = _FORMS.fullmatch(text)
    if not match:
        raise ValueError('a day of the month is written "day 8", "last day" or "last day - 7"')
    number = int(match["number"] or SHORTEST_MONTH - int(match["earlier"] or 0))
    if not 1 <= number <= SHORTEST_MONTH:
        raise ValueError("February has no such day")
    return -number if match["number"] else LAST_DAY - (SHORTEST_MONTH - number)


def _day_in(packed, month_length):
    return month_length - (LAST_DAY - packed) if packed <= LAST_DAY else -packed


def overlap(event, other):
    """Whether two events that come round share a day of some month."""
    return any(
        _day_in(event.StartAt, days) <= _day_in(other.EndAt, days)
        and _day_in(other.StartAt, days) <= _day_in(event.EndAt, days)
        for days in (SHORTEST_MONTH, 31)
    )


def are_whole(tables):
    for table in tables.values():
        for end in (column for column in table.columns if column.endswith("EndAt")):
            start = end.replace("End", "Start")
            for row in table:
                first, last = getattr(row, start), getattr(row, end)
                if (first < 0) != (last < 0):
                    yield row, f"give both {start} and {end} as days of the month, or neither"
                elif 0 < last < first:
                    yield row, f"{end} comes before {start}"
                elif first < 0 and any(_day_in(first, days) > _day_in(last, days) for days in (SHORTEST_MONTH, 31)):
                    yield row, f"in some months {end} would come before {start}; a term lies within one month"
