#pragma once

#include "base/date_time.h"
#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "base/shared_list.h"
#include "protocol/models/fwd.h"

#include <cstdint>
#include <optional>

namespace Quor::Kestrel::Network {

/// The base of every wire model. As the data type of a call, it stands for a reply without data.
///
/// A reply model may define `bool IsUsable() const`. A success for which it is false counts as an unreadable reply, so
/// that no caller gets half-way through its store writes and then fails.
///
/// It may also define `void Complete()`, which runs before, for lists that have to be there: a server may write null
/// for one that is empty.
///
/// With encryption on, a success is taken in plain too, unless its model says `static constexpr bool IsSecret = true`:
/// anybody on the line could make one up.
struct ApiModel {};

} // namespace Quor::Kestrel::Network

namespace Quor::Server::Models {

using Kestrel::Network::ApiModel;

template <class... Members>
bool AllPresent(const Members&... members) {
    return (static_cast<bool>(members) && ...);
}

template <class... Lists>
void CreateLists(Lists&... lists) {
    (lists.Items(), ...);
}

/// No control characters.
bool IsSafeInHeader(std::string_view text);

/// No control characters, path separators or "..".
bool IsSafeInFileName(std::string_view text);

} // namespace Quor::Server::Models
