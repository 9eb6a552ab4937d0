/*
 * Expands template XML into one element tree. An Expansion walks a parsed file, puts in parameters
 * and then theme values, lays styles under the written attributes, and runs a nested Expansion
 * wherever an element stands for another file. Parsed files, shipped flags and the theme stay in
 * globals until Reset, so repeated use costs no second parse. The nesting count and the running
 * size are global too and are driven by Reading objects, which must stay in scope while their
 * element is worked on. This shared state has no lock, so calls must not overlap between threads.
 */
#include "engine/assets/markup.h"

#include "base/text.h"

#include <algorithm>
#include <cctype>
#include <fmt/core.h>
#include <map>
#include <optional>
#include <pugixml.hpp>

namespace Quor::Markup {
namespace {

constexpr std::string_view ThemeFile = "ui/theme.xml";
constexpr std::string_view SharedKitFolder = "ui";

/// Of elements within one another, whichever files they come from.
constexpr int MostNested = 100;
constexpr const char* TooDeep = "expected shallower nesting";
/// In bytes, of all that one template is made of.
constexpr std::size_t LargestSize = 64U << 20U;
// A flat charge for each Reading, so that elements without text count too. 64 MiB allows 65536 of
// them before any text is added.
constexpr std::size_t SizeOfNode = 1024;

// The Reading objects alive now. The outermost one sets sizeRead back to zero, so the size limit
// covers one outermost read with all that happens inside it.
int nested = 0;
std::size_t sizeRead = 0;

// Callers charge a text before they copy it, so the limit is met before the memory is taken. A
// total of exactly LargestSize still passes.
void Grow(std::size_t size, const Place& where) {
    sizeRead += size;
    if (sizeRead > LargestSize) {
        where.Fail("the template comes to too much");
    }
}

using Values = std::map<std::string, std::string, std::less<>>;

struct Theme {
    // Stored with '@' already replaced, so a value taken from here needs no second pass.
    Values NamedValues;
    // By the style's name. The attributes stay as written until ApplyStyle puts the theme's values
    // in.
    std::map<std::string, Element, std::less<>> Styles;
};

// A map leaves its entries in place when others are added, so a reference from Parse survives the
// parsing of further files and ends only when its entry is erased.
std::map<std::string, Element> parsedFiles;
std::map<std::string, bool> shippedFiles;
std::optional<Theme> loadedTheme;

/// Turns pugixml's tree into ours. Places are asked for in document order, so lines are counted only once.
class Reader {
public:
    explicit Reader(const std::string& file) : _file(file), _text(Content::Read(file)) {}

    Element Read() {
        pugi::xml_document document;
        if (const auto result = document.load_buffer(_text.data(), _text.size()); !result) {
            PlaceAt(result.offset).Fail(result.description());
        }
        return Convert(document.document_element());
    }

private:
    Place PlaceAt(std::ptrdiff_t offset) {
        for (; _counted < offset && _counted < std::ssize(_text); ++_counted) {
            _line += _text[_counted] == '\n';
        }
        return {_file, _line};
    }

    Element Convert(pugi::xml_node node) {
        Element element{.Tag = node.name(), .Where = PlaceAt(node.offset_debug())};
        // Held until the children are converted, so each level of the recursion counts towards the
        // nesting limit.
        const Reading reading(element.Where);
        for (const pugi::xml_attribute attribute : node.attributes()) {
            element.Attributes.push_back({attribute.name(), attribute.value(), element.Where});
        }
        // Text inside an element becomes its attribute "text", so <Label>Hi</Label> can be styled
        // and overridden like any other attribute.
        if (!IsBlank(node.child_value())) {
            element.Attributes.push_back({"text", Trim(node.child_value()), element.Where});
        }
        for (const pugi::xml_node child : node.children()) {
            if (child.type() == pugi::node_element) {
                element.Children.push_back(Convert(child));
            }
        }
        return element;
    }

    std::string _file;
    // Kept after parsing, because the line numbers are counted from it.
    std::string _text;
    std::ptrdiff_t _counted = 0;
    int _line = 1;
};

// The cast is needed because isalnum is undefined for negative values, which bytes of UTF-8 text
// can have as plain char.
bool IsNameLetter(char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
}

/// Replaces each "$name" or "${name}", for the given sign. The sign twice stands for itself.
std::string Substitute(const Attribute& attribute, char sign, const Values& values) {
    Grow(sizeof attribute + attribute.Value.size(), attribute.Where);
    std::string result;
    // For the sign '$' and w = 5, "$w px" gives "5 px", "${w}px" gives "5px" and "$$w" gives "$w".
    // "$5" stays as it is, because a name must begin with a letter unless it is in braces.
    for (std::string_view rest = attribute.Value; !rest.empty();) {
        const char next = rest.size() > 1 ? rest[1] : '\0';
        if (rest[0] != sign || !(std::isalpha(static_cast<unsigned char>(next)) || next == '{')) {
            result += rest[0];
            rest.remove_prefix(rest[0] == sign && next == sign ? 2 : 1);
            continue;
        }
        const bool isBraced = next == '{';
        rest.remove_prefix(isBraced ? 2 : 1);
        const std::string_view name(rest.begin(), std::ranges::find_if_not(rest, IsNameLetter));
        const auto found = values.find(name);
        if (found == values.end()) {
            attribute.Where.Fail(fmt::format("unknown value {}{}", sign, name));
        }
        // The value is charged at each use, so a short text that names a long value many times
        // reaches the limit too.
        Grow(found->second.size(), attribute.Where);
        result += found->second;
        // A braced name takes one more character with it, the closing brace. The minimum keeps the
        // count within the text.
        rest.remove_prefix(std::min(rest.size(), name.size() + isBraced));
    }
    return result;
}

// Goes in document order, so a value can use those before it: after a="1", b="@{a}2" is stored as
// "12". A later value or style replaces an earlier one of the same name, also one from an Include.
void AddToTheme(Theme& theme, const std::string& file) {
    for (const Element& element : Parse(file).Children) {
        if (element.Tag == "Include") {
            AddToTheme(theme, FileOf(element.ValueOf("template")));
        } else if (element.Tag == "values") {
            for (const Attribute& value : element.Attributes) {
                theme.NamedValues[value.Name] = Substitute(value, '@', theme.NamedValues);
            }
        } else if (element.Tag == "style") {
            Element style = element;
            // Taken out, since ApplyStyle would otherwise set the style's name as the name of each
            // element using it.
            const std::string name = style.Take("name");
            theme.Styles[name] = std::move(style);
        } else {
            element.Where.Fail("a theme holds only values, style and Include");
        }
    }
}

// The theme is built in a local and stored only when complete, so one that fails to load is tried
// again at the next call. Without a theme file an empty theme is stored.
const Theme& TheTheme() {
    if (!loadedTheme) {
        Theme theme;
        if (Content::Exists(ThemeFile)) {
            AddToTheme(theme, std::string(ThemeFile));
        }
        loadedTheme = std::move(theme);
    }
    return *loadedTheme;
}

const Element* FindStyle(std::string_view name) {
    const auto found = TheTheme().Styles.find(name);
    return found == TheTheme().Styles.end() ? nullptr : &found->second;
}

// Declared ahead because a style can build on other styles, so this and ApplyStyle call each
// other.
void ApplyStyles(Element& target, std::string_view names);

// The styles that this one builds on go first, so that its own attributes win over theirs. Only
// '@' is replaced here; a style does not see the parameters of the file using it.
void ApplyStyle(Element& target, const Element& style) {
    ApplyStyles(target, style.ValueOf("style"));
    for (const Attribute& attribute : style.Attributes) {
        if (attribute.Name != "style") {
            target.Set({attribute.Name, Substitute(attribute, '@', TheTheme().NamedValues), attribute.Where});
        }
    }
}

/// A style "primary" is "Button.primary" on a button if the theme has that.
void ApplyStyles(Element& target, std::string_view names) {
    // From left to right, so in "primary small" an attribute that both set comes from small.
    for (const std::string& name : Split(names, ' ', EmptyPieces::Remove)) {
        const Element* style = FindStyle(target.Tag + "." + name);
        style = style ? style : FindStyle(name);
        if (!style) {
            target.Where.Fail(fmt::format("unknown style \"{}\"", name));
        }
        ApplyStyle(target, *style);
    }
}

bool IsShipped(const std::string& file) {
    const auto known = shippedFiles.find(file);
    return known != shippedFiles.end() ? known->second : shippedFiles[file] = Content::IsShipped(file);
}

/// A bundle's kit serves only templates from bundles. In others it could put anything in the place of a control.
bool CanUseKit(const std::string& user, const std::string& file) {
    return IsShipped(file) || (!IsShipped(user) && Content::Exists(file));
}

// The comparison is exact, so "False" and "0.0" count as true.
bool IsTruthy(std::string_view value) {
    return !value.empty() && value != "false" && value != "0";
}

bool DeclaresParameter(const Element& root, std::string_view name) {
    return std::ranges::any_of(
        root.Children, [&](const Element& child) { return child.Tag == "param" && child.ValueOf("name") == name; });
}

// Searches level by level, so the node nearest the root wins, and document order decides within a
// level. The root itself is not matched. The queue holds pointers into the Children vectors, which
// must not change during the search.
Element* FindNamed(Element& root, std::string_view name) {
    std::vector<Element*> queue{&root};
    for (std::size_t i = 0; i < queue.size(); ++i) {
        for (Element& child : queue[i]->Children) {
            if (child.IsNode() && child.ValueOf("name") == name) {
                return &child;
            }
            queue.push_back(&child);
        }
    }
    return nullptr;
}

/// What fills a slot comes to lie deeper than it was written.
void CheckDepth(const Element& element, int depth = 0) {
    // The root has depth 0, so a tree of 100 levels passes and a 101st level fails.
    if (depth == MostNested) {
        element.Where.Fail(TooDeep);
    }
    for (const Element& child : element.Children) {
        CheckDepth(child, depth + 1);
    }
}

/// One use of one file: its parameters, and the children that the user gave for its slots.
class Expansion {
public:
    Expansion(std::string file, const Expansion* outer) : _file(std::move(file)), _outer(outer) {}

    /// The file's root, with what `use` says merged in.
    Element Run(Element use) {
        // The order matters. Parameters leave `use` first, or they would end up as attributes of
        // the root. The fillers must be in place before the root is expanded, because FillSlot
        // takes them from there. The user's attributes come last, so they win over the file's own.
        const Element& root = Parse(_file);
        TakeParameters(root, use);
        _slotFillers = std::move(use.Children);
        Element result = ExpandElement(root);
        result.Override(std::move(use.Attributes));
        // What no slot took. A filler that asks for a slot by name is a mistake, a `with` changes
        // a node inside the result, and anything else becomes a further child of the root.
        for (Element& leftover : _slotFillers) {
            if (leftover.Find("slot")) {
                leftover.Where.Fail(fmt::format("{} has no slot \"{}\"", _file, leftover.ValueOf("slot")));
            } else if (leftover.Tag == "with") {
                Override(result, std::move(leftover));
            } else {
                result.Children.push_back(std::move(leftover));
            }
        }
        CheckDepth(result);
        return result;
    }

private:
    // Goes in the order of declaration, so a default can use the parameters above it: with a = 2,
    // a later default="${a}0" gives "20".
    void TakeParameters(const Element& root, Element& use) {
        for (const Element& parameter : root.Children) {
            if (parameter.Tag != "param") {
                continue;
            }
            const std::string name = parameter.ValueOf("name");
            if (const Attribute* given = use.Find(name)) {
                // Must come before Take, which erases the attribute that `given` points to.
                _givers["$" + name] = given->Where;
                _parameters[name] = use.Take(name);
            } else if (const Attribute* fallback = parameter.Find("default")) {
                _parameters[name] = Resolve(*fallback);
            } else {
                use.Where.Fail(fmt::format("{} needs the parameter \"{}\"", _file, name));
            }
        }
    }

    // Works on the expanded tree, so it also reaches nodes that came from included files and slot
    // fillers.
    static void Override(Element& result, Element with) {
        const std::string name = with.Take("node");
        Element* target = FindNamed(result, name);
        if (!target) {
            with.Where.Fail(fmt::format("no node \"{}\" to change", name));
        }
        target->Override(std::move(with.Attributes));
        std::ranges::move(with.Children, std::back_inserter(target->Children));
    }

    // Parameters go first, so a parameter can choose a theme value: with c = "accent", "@$c"
    // becomes "@accent" and then the theme's value of that name.
    std::string Resolve(Attribute attribute) const {
        attribute.Value = Substitute(attribute, '$', _parameters);
        return Substitute(attribute, '@', TheTheme().NamedValues);
    }

    // Follows the chain of expansions still open. A file can therefore be included twice side by
    // side, but not within itself.
    bool IsExpanding(const std::string& file) const { return _file == file || (_outer && _outer->IsExpanding(file)); }

    /// The file that an element stands for, or none. Kits lie in a folder "kit" beside or above the file using them.
    std::string IncludedFile(Element& element) const {
        if (element.Tag == "Include") {
            // Take removes `template`, which would otherwise be set on the included root.
            const std::string file = FileOf(element.Take("template"));
            if (IsExpanding(file) || !Content::Exists(file)) {
                element.Where.Fail(fmt::format("cannot include {}: it is missing or includes itself", file));
            }
            return file;
        }
        std::vector<std::string_view> folders;
        // From the nearest folder upwards: "game/shop/item.xml" gives "game/shop" and "game", and
        // the shared folder follows. The first usable kit file wins.
        for (std::string_view folder = _file; folder.find('/') != std::string_view::npos;) {
            folders.push_back(folder = folder.substr(0, folder.rfind('/')));
        }
        folders.push_back(SharedKitFolder);
        for (const std::string_view folder : folders) {
            const std::string file = fmt::format("{}/kit/{}.xml", folder, element.Tag);
            // A file being expanded is passed over, so a kit's Button.xml can have a Button as its
            // root. That one is looked for in the remaining folders and, if none has it, stands
            // for itself.
            if (element.IsNode() && CanUseKit(_file, file) && !IsExpanding(file)) {
                return file;
            }
        }
        return {};
    }

    /// The element without its children, and without the attributes that `AddChild` reads or whose parameter is unset.
    Element WithValues(const Element& written) const {
        Element own{.Tag = written.Tag, .Where = written.Where};
        for (const Attribute& attribute : written.Attributes) {
            std::string value = Resolve(attribute);
            // An attribute such as color="$c" with an empty c is left out, so the style's color
            // stays. One that was written empty is kept and does override.
            const bool isUnsetParameter = value.empty() && !attribute.Value.empty();
            const bool isDirective = attribute.Name == "if" || attribute.Name == "unless" || attribute.Name == "repeat";
            if (!isUnsetParameter && !isDirective) {
                // Whoever gave a parameter answers for what is made of it alone.
                const auto giver = _givers.find(attribute.Value);
                // The key is "$name" exactly, so a value with more text around the parameter keeps
                // the place where it was written.
                const Place& where = giver == _givers.end() ? attribute.Where : giver->second;
                own.Attributes.push_back({attribute.Name, std::move(value), where});
            }
        }
        return own;
    }

    Element ExpandElement(const Element& written) {
        // Stays alive during the children and the nested Run, so included files count towards the
        // same limits.
        const Reading reading(written.Where);
        Element own = WithValues(written);
        const std::string included = IncludedFile(own);

        // Attributes are laid on from weakest to strongest: the style named like the tag, the
        // styles listed in `style`, then what is written on the element. The tag is set from the
        // start because ApplyStyles looks for "Tag.name".
        Element styled{.Tag = own.Tag, .Where = own.Where};
        if (const Element* standard = own.IsNode() ? FindStyle(own.Tag) : nullptr) {
            ApplyStyle(styled, *standard);
        }
        // A file that declares a parameter "style" gets the names as text and places them itself.
        // Applying them here as well would also style its root.
        const bool passesStyleOn = !included.empty() && DeclaresParameter(Parse(included), "style");
        if ((own.IsNode() || own.Tag == "with") && !passesStyleOn) {
            ApplyStyles(styled, own.Take("style"));
        }
        styled.Override(std::move(own.Attributes));
        // Children are expanded before an included file sees them, so "$x" in a slot filler is the
        // x of the file it is written in.
        for (const Element& child : written.Children) {
            AddChild(styled, child);
        }
        if (included.empty()) {
            return styled;
        }
        // What goes wrong on the node is its user's mistake rather than the kit's.
        Element result = Expansion(included, this).Run(std::move(styled));
        result.Where = written.Where;
        return result;
    }

    void AddChild(Element& parent, const Element& child) {
        // Conditions are decided once, before `repeat`, so an "$i" in them is not the counter of
        // this same repeat.
        const Attribute* condition = child.Find("if");
        const Attribute* veto = child.Find("unless");
        if (child.Tag == "param" || (condition && !IsTruthy(Resolve(*condition))) ||
            (veto && IsTruthy(Resolve(*veto)))) {
            return;
        }
        if (child.Tag == "slot") {
            FillSlot(parent, child);
        } else if (const Attribute* repeat = child.Find("repeat")) {
            Repeat(parent, child, *repeat);
        } else {
            parent.Children.push_back(ExpandElement(child));
        }
    }

    void Repeat(Element& parent, const Element& child, const Attribute& repeat) {
        const auto count = TryParseInt(Resolve(repeat));
        if (!count) {
            repeat.Where.Fail("repeat takes a whole number");
        }
        // A repeat inside this one sets i and n as well. Putting the copy back gives the outer
        // repeat its own counters again.
        const Values outside = _parameters;
        // A count of 2 gives i = 0, 1 and n = 1, 2. Zero or less adds nothing.
        for (int i = 0; i < *count; ++i) {
            _parameters["i"] = std::to_string(i);
            _parameters["n"] = std::to_string(i + 1);
            // Not AddChild, which would find `repeat` on the child again and never end.
            parent.Children.push_back(ExpandElement(child));
        }
        _parameters = outside;
    }

    /// A slot that nobody fills shows its own children.
    void FillSlot(Element& parent, const Element& slot) {
        // A missing attribute compares as empty on both sides, so nodes without `slot` go to the
        // slot without a name. Elements that are not nodes, such as `with`, are left for Run.
        const auto isForOthers = [name = slot.ValueOf("name")](const Element& filler) {
            return !filler.IsNode() || filler.ValueOf("slot") != name;
        };
        // Moves this slot's fillers to the end and keeps the written order in both groups.
        const auto fillers = std::stable_partition(_slotFillers.begin(), _slotFillers.end(), isForOthers);
        if (fillers == _slotFillers.end()) {
            for (const Element& fallback : slot.Children) {
                AddChild(parent, fallback);
            }
            return;
        }
        for (auto filler = fillers; filler != _slotFillers.end(); ++filler) {
            filler->Take("slot");
            // Moved as they are, because the user's expansion has already worked out their values
            // and includes.
            parent.Children.push_back(std::move(*filler));
        }
        // Once erased, they are not added to the root again by Run, and a second slot of the same
        // name shows its own children.
        _slotFillers.erase(fillers, _slotFillers.end());
    }

    std::string _file;
    // Null for the outermost. The outer expansion waits on the stack while this one runs, so the
    // pointer stays valid.
    const Expansion* _outer;
    Values _parameters;
    // Where each given parameter was written, by its name with the '$' in front.
    std::map<std::string, Place> _givers;
    std::vector<Element> _slotFillers;
};

} // namespace

void Place::Fail(std::string_view cause) const {
    throw LocatedError(fmt::format("{}:{}: {}", File, Line, cause));
}

Reading::Reading(const Place& where) {
    if (nested == 0) {
        sizeRead = 0;
    }
    Grow(SizeOfNode, where);
    if (nested == MostNested) {
        where.Fail(TooDeep);
    }
    // Counted last, because a constructor that throws gets no destructor call, and the count would
    // then stay too high.
    ++nested;
}

Reading::~Reading() {
    --nested;
}

// The tag must not be empty, since front() needs a character.
bool Element::IsNode() const {
    return std::isupper(static_cast<unsigned char>(Tag.front()));
}

const Attribute* Element::Find(std::string_view name) const {
    const auto found = std::ranges::find(Attributes, name, &Attribute::Name);
    return found == Attributes.end() ? nullptr : &*found;
}

// Gives the same for a missing attribute as for an empty one; Find tells them apart.
std::string Element::ValueOf(std::string_view name) const {
    const Attribute* attribute = Find(name);
    return attribute ? attribute->Value : std::string();
}

// `name` must not point into this element's own attributes, which are moved about during the
// erasing.
std::string Element::Take(std::string_view name) {
    std::string value = ValueOf(name);
    std::erase_if(Attributes, [&](const Attribute& attribute) { return attribute.Name == name; });
    return value;
}

// The attribute moves to the end of the list. Setting component "B" over "A" gives "A B".
void Element::Set(Attribute attribute) {
    const std::string previous = Take(attribute.Name);
    if (attribute.Name == "component" && !previous.empty()) {
        attribute.Value = previous + " " + attribute.Value;
    }
    Attributes.push_back(std::move(attribute));
}

void Element::Override(std::vector<Attribute> attributes) {
    // Done before the loop, so a width that comes together with `size` is kept.
    if (std::ranges::find(attributes, "size", &Attribute::Name) != attributes.end()) {
        Take("width");
        Take("height");
    }
    for (Attribute& attribute : attributes) {
        Set(std::move(attribute));
    }
}

// Gives one key for each file: "/ui/shop" and "ui/shop.xml" both become "ui/shop.xml".
std::string FileOf(std::string_view path) {
    path.remove_prefix(path.starts_with('/'));
    return std::string(path) + (path.ends_with(".xml") ? "" : ".xml");
}

// A file that fails to parse is not stored, so the next call reads it again.
const Element& Parse(const std::string& file) {
    const auto found = parsedFiles.find(file);
    return found != parsedFiles.end() ? found->second : parsedFiles.emplace(file, Reader(file).Read()).first->second;
}

Element Expand(const std::string& file) {
    return Expansion(file, nullptr).Run({.Where = {file, 1}});
}

const std::string* FindThemeValue(std::string_view name) {
    const auto found = TheTheme().NamedValues.find(name);
    return found == TheTheme().NamedValues.end() ? nullptr : &found->second;
}

// No reference from Parse to such a file may be in use at this point.
void ForgetDownloaded() {
    std::erase_if(parsedFiles, [](const auto& parsed) { return !IsShipped(parsed.first); });
}

void Reset() {
    parsedFiles.clear();
    shippedFiles.clear();
    loadedTheme.reset();
}

} // namespace Quor::Markup
