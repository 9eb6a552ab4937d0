/*
 * Keeps the handlers of the process in one vector and finds them by a test of their runtime type.
 * A visit skips and reports entries whose component is gone, and sweeps them out at its end.
 */
#include "framework/core/events.h"

#include "base/format.h"
#include "base/log.h"

#include <algorithm>

namespace Quor::Kestrel {
namespace {

/// The type is kept for reporting a handler that was destroyed without leaving.
struct Entry {
    Ref<Component> Handler;
    const std::type_info* Type;
};

std::vector<Entry> handlers;

} // namespace

void Events::AddHandler(Component& handler) {
    handlers.push_back({&handler, &typeid(handler)});
}

// Takes out one entry, so a handler that was added twice needs two calls. False means that it was
// not registered.
bool Events::RemoveHandler(const Component& handler) {
    const auto found = std::ranges::find_if(handlers, [&](const Entry& entry) { return entry.Handler == &handler; });
    if (found == handlers.end()) {
        return false;
    }
    handlers.erase(found);
    return true;
}

int Events::RemoveDisableHandlers() {
    const std::size_t countBefore = handlers.size();
    for (std::size_t index = 0; index < handlers.size();) {
        if (handlers[index].Handler) {
            ++index;
        } else {
            // The entry moved here may be dead too, so the index stays. With one live entry and
            // two dead ones behind it, the second place is emptied twice and the result is 2.
            handlers[index] = handlers.back();
            handlers.pop_back();
        }
    }
    return static_cast<int>(countBefore - handlers.size());
}

void Events::ForEachHandler(const std::function<void(Component&)>& visit) {
    bool hasDeadEntries = false;
    for (std::size_t index = 0; index < handlers.size(); ++index) {
        // A copy, because the visited handler may add others, and the vector may then move its
        // entries.
        const Entry entry = handlers[index];
        if (entry.Handler) {
            visit(*entry.Handler);
            continue;
        }
        hasDeadEntries = true;
        Log::Error(Format("無効なHandlerが登録されています、RemoveHandler忘れがないか確認してください。\nType={0}",
                          ReadableTypeName(entry.Type->name())));
    }
    if (hasDeadEntries) {
        RemoveDisableHandlers();
    }
}

Component* Events::FindHandler(TypeTest test) {
    const auto found = std::ranges::find_if(handlers, [&](const Entry& entry) { return test(entry.Handler.Get()); });
    return found != handlers.end() ? found->Handler.Get() : nullptr;
}

} // namespace Quor::Kestrel
