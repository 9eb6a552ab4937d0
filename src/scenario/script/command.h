#pragma once

#include "base/enum_names.h"
#include "base/text.h"
#include "engine/reactive/stream.h"
#include "scenario/script/command_const.h"
#include "scenario/script/script_parser.h"

#include <algorithm>
#include <optional>

namespace Quor {

/// The base of the argument records, whose members read themselves from a line's tags. Each reader takes the text that
/// stands for a missing tag, and throws `FormatError` for one that does not convert.
struct IArgument {
    IArgument(const ScriptTags& tags) : Tags(tags) {}

    ScriptTags Tags;

protected:
    std::string ReadText(std::string_view tag, std::string_view fallback = {}) const {
        const auto found = Tags.find(tag);
        return found == Tags.end() ? std::string(fallback) : found->second;
    }
    int ReadInt(std::string_view tag, std::string_view fallback) const { return ParseInt(ReadText(tag, fallback)); }
    float ReadFloat(std::string_view tag, std::string_view fallback) const {
        return ParseFloat(ReadText(tag, fallback));
    }
    /// Scripts count in milliseconds.
    float ReadSeconds(std::string_view tag, std::string_view fallback) const { return ReadFloat(tag, fallback) / 1000; }
    bool ReadFlag(std::string_view tag) const { return ReadText(tag, "0") != "0"; }

    /// An enumerator's exact name, or any number.
    template <class E>
    E ReadName(std::string_view tag, std::string_view fallback) const {
        const std::string text = ReadText(tag, fallback);
        const std::optional<E> named = ParseEnum<E>(text);
        return named && EnumName(*named) == text ? *named : static_cast<E>(ParseInt(text));
    }

    /// An enumerator's number. Any other number gives the first enumerator.
    template <class E>
    E ReadNumber(std::string_view tag) const {
        const auto value = static_cast<E>(ReadInt(tag, "0"));
        return EnumName(value).empty() ? E() : value;
    }
};

/// Serves every script line of one name. It shows nothing itself, but publishes the line's arguments.
class ICommand {
public:
    virtual ~ICommand() = default;

    virtual std::string_view Command() const = 0;
    /// Whether the script then waits to be told to go on.
    virtual bool IsWaitView() const = 0;
    virtual void SetArguments(const ScriptTags& tags) = 0;
    virtual void Run() = 0;
};

/// A string literal as a template argument.
template <std::size_t Size>
struct CommandName {
    constexpr CommandName(const char (&name)[Size]) { std::copy_n(name, Size, Letters); }
    char Letters[Size];
};

enum class Flow { GoesOn, Waits };

template <CommandName Name, class TArgument, Flow Then>
class ScriptCommand final : public ICommand {
public:
    using Argument = TArgument;

    Stream<Argument> Observer() const { return _subject; }

    std::string_view Command() const override { return Name.Letters; }
    bool IsWaitView() const override { return Then == Flow::Waits; }
    void SetArguments(const ScriptTags& tags) override { _args = Argument{tags}; }
    void Run() override { _subject.Send(_args.value()); }

private:
    std::optional<Argument> _args;
    Subject<Argument> _subject;
};

} // namespace Quor
