"""Story scripts. A line shows only in its own language, so English stands in for the languages that a script lacks."""

ENGLISH = 'lang="en"'
OTHER_LANGUAGES = ("ja", "cs", "ct", "kr", "es")


def is_script(place):
    return place.suffix == ".txt" and "scenarios" in place.parent.parts


def fill_languages(script):
    missing = [tag for tag in (f'lang="{language}"' for language in OTHER_LANGUAGES) if tag not in script]
    lines = []
    for line in script.splitlines():
        lines.append(line)
        if line.startswith((f"[mes {ENGLISH}", f"[bg_name_show {ENGLISH}")):
            lines += [line.replace(ENGLISH, tag, 1) for tag in missing]
    return "\n".join(lines) + "\n"
