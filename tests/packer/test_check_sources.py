"""What tools/lint.sh refuses in C++ sources."""

import json

import check_fields
import check_keys
import check_private_names
import pytest

DIALOG = """class ADialog {
public:
    Ref<Node> Given;

private:
    void Initialize() override { Given = {}; }
    std::function<void(int)> Work(std::vector<Ref<Node>> nodes) const;

    std::vector<Ref<Text>> _lines;
    %s
    FIELDS(_lines, %s)

    Ref<Node> _found;
};
"""
RECORD = """struct APrice {
    enum class Kind { Gold, Crystal };
    bool IsFree() const { return Gold == 0; }
    int Gold = 0, Crystals{1};
    %s
    RECORD(Gold, Crystals, Kind)
    int Shown = 0;
};
"""


@pytest.mark.parametrize(
    "source, line, name",
    [
        (DIALOG % ("Ref<Text> _title;", "_title"), None, None),
        (DIALOG % ("Ref<Text> _title;", "_other"), 10, "_title"),
        (DIALOG % ("int _count = 0;", "_title"), None, None),
        (RECORD % "", None, None),
        (RECORD % "std::map<int, int> Bonus{{1, 2}};", 5, "Bonus"),
    ],
)
def test_a_member_before_the_list_is_on_it(source, line, name):
    found = [(line, fault.split()[0]) for line, fault in check_fields.faults_of(source)]
    assert found == ([(line, name)] if name else [])


@pytest.mark.parametrize(
    "first, second, clashes",
    [
        ("constexpr int Limit = 1;", "constexpr int Limit = 2;", True),
        ("struct Limit {", "int Limit(int most) {", True),
        ("int Limit(int most) {", "int Limit(int highest) {", True),
        ("int Limit(int most) {", "int Limit(const Node& most) {", False),
        ("using Limit = Node::Limit;", "using Limit = Node::Limit;", False),
        ("using Limit = Node::Limit;", "using Limit = Text::Limit;", True),
    ],
)
def test_sources_of_a_folder_share_no_private_name(tmp_path, first, second, clashes):
    for name, line in {"battle/hud/a.cpp": first, "battle/hud/deep/b.cpp": second, "battle/map/c.cpp": first}.items():
        path = tmp_path / "src" / name
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(f"namespace Quor {{\nnamespace {{\n\n{line}\n\n}} // namespace\n}} // namespace Quor\n")
    assert [fault.split(":")[:2] for fault in check_private_names.faults(tmp_path)] == (
        [["src/battle/hud/deep/b.cpp", "4"]] if clashes else []
    )


def test_names_in_the_code_are_in_the_content(tmp_path):
    texts = tmp_path / "content" / "master" / "texts.json"
    texts.parent.mkdir(parents=True)
    texts.write_text(json.dumps({"good": "{0} of {1}", "poor": "{0} of {2}"}))
    source = tmp_path / "src" / "a.cpp"
    source.parent.mkdir()
    source.write_text(
        "".join(f'TextManager::Format("{key}", 1, Max(2, 3));\n' for key in ("good", "poor", "none"))
        + 'Load("ui/box"); Load("ui/bx"); Load("application/json"); // "ui/example"'
    )
    (tmp_path / "content/addresses.json").write_text('{"prefixes": {}, "labels": {}, "bundles": {}}')
    (tmp_path / "content/ui").mkdir()
    (tmp_path / "content/ui/box.xml").touch()
    file, poor, none = check_keys.faults(tmp_path)
    assert file == 'src/a.cpp: the content has no "ui/bx"'
    assert "poor has a placeholder that src/a.cpp:2 does not fill" in poor
    assert none.startswith('src/a.cpp:3: "none" is not in')
