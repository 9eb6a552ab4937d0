#pragma once

#include <string_view>
#include <type_traits>

/// Lists a plain record's members once, for every reader and writer: JSON, saves and templates. The record stays an
/// aggregate. One that extends another record lists the inherited members too.
#define RECORD(...)                                                                                                    \
    static constexpr std::string_view RecordFieldNames = #__VA_ARGS__;                                                 \
    template <class Visitor>                                                                                           \
    decltype(auto) WithFields(Visitor&& visitor) {                                                                     \
        return visitor(__VA_ARGS__);                                                                                   \
    }                                                                                                                  \
    template <class Visitor>                                                                                           \
    decltype(auto) WithFields(Visitor&& visitor) const {                                                               \
        return visitor(__VA_ARGS__);                                                                                   \
    }

namespace Quor {

template <class T>
concept Record = requires { std::remove_cvref_t<T>::RecordFieldNames; };

/// Takes the first name off a list such as "A, B, C".
constexpr std::string_view TakeFieldName(std::string_view& names) {
    const auto comma = names.find(',');
    const auto name = names.substr(0, comma);
    const auto next = comma == std::string_view::npos ? comma : names.find_first_not_of(' ', comma + 1);
    names = next == std::string_view::npos ? std::string_view() : names.substr(next);
    return name;
}

/// Calls `visit(name, member)` for each listed member, in order.
template <Record R, class Visitor>
void ForEachField(R&& record, Visitor&& visit) {
    record.WithFields([&](auto&... members) {
        [[maybe_unused]] std::string_view names = std::remove_cvref_t<R>::RecordFieldNames;
        (visit(TakeFieldName(names), members), ...);
    });
}

} // namespace Quor
