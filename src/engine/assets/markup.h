#pragma once

#include "engine/assets/content.h"

#include <string>
#include <string_view>
#include <vector>

/// The XML of templates, with includes, parameters, styles and theme values worked out.
namespace Quor::Markup {

/// Its text begins with the file and the line of the mistake.
class LocatedError : public ContentError {
public:
    using ContentError::ContentError;
};

struct Place {
    std::string File;
    int Line = 0;

    [[noreturn]] void Fail(std::string_view cause) const;
};

struct Attribute {
    std::string Name;
    std::string Value;
    Place Where;
};

/// Held while a part of a template is read. Templates also come from servers, so it fails one that nests too deeply, or
/// in which a few repeats, includes or values come to too much.
class Reading {
public:
    explicit Reading(const Place& where);
    ~Reading();
    Reading(const Reading&) = delete;
    Reading& operator=(const Reading&) = delete;
};

struct Element {
    std::string Tag;
    std::vector<Attribute> Attributes;
    std::vector<Element> Children;
    Place Where;

    /// A capital letter marks a node. Other elements are field values or directions to the loader.
    bool IsNode() const;

    const Attribute* Find(std::string_view name) const;
    std::string ValueOf(std::string_view name) const;

    /// Removes the attribute and returns its value.
    std::string Take(std::string_view name);

    /// Replaces an attribute of the same name, except that lists of components add up.
    void Set(Attribute attribute);

    /// Sets what a user of this element writes. His `size` also replaces a single `width` or `height`.
    void Override(std::vector<Attribute> attributes);
};

/// A template's file, by its path with or without the ending.
std::string FileOf(std::string_view path);

/// The file as it is written, parsed once.
const Element& Parse(const std::string& file);

Element Expand(const std::string& file);

/// Null when the theme has none of that name.
const std::string* FindThemeValue(std::string_view name);

void ForgetDownloaded();
void Reset();

} // namespace Quor::Markup
