/*
 * Keeps assets by type and then by path, so assets of different types can share a path.
 */
#include "engine/assets/resources.h"

#include <map>
#include <typeindex>
#include <utility>

namespace Quor::Resources {
namespace {

std::map<std::type_index, std::map<std::string, std::shared_ptr<void>, std::less<>>> cache;

} // namespace

std::shared_ptr<void>& Entry(const std::type_info& type, std::string_view path) {
    auto& assets = cache[type];
    const auto found = assets.find(path);
    return found != assets.end() ? found->second : assets[std::string(path)];
}

void ReleaseUnused() {
    for (auto& [type, assets] : cache) {
        // One holder is the cache itself; zero is an entry never filled.
        std::erase_if(assets, [](const auto& entry) { return entry.second.use_count() <= 1; });
    }
}

void Reset() {
    // The cache is already empty when the assets are destroyed at the end.
    const auto dropped = std::exchange(cache, {});
}

} // namespace Quor::Resources
