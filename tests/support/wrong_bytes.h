#pragma once

#include "base/bytes.h"

#include <cstdlib>
#include <string_view>
#include <vector>

namespace Quor::WrongBytes {

/// Some places that are spread over the file: as many as QUOR_BYTES says, up to `all`.
inline std::vector<std::size_t> PlacesIn(const Bytes& file) {
    constexpr std::size_t UsualAmount = 50;
    const char* choice = std::getenv("QUOR_BYTES");
    const std::string_view amount = choice ? choice : "";
    const std::size_t wanted = amount == "all" ? file.size() : choice ? std::strtoul(choice, nullptr, 10) : UsualAmount;
    std::vector<std::size_t> places;
    for (std::size_t place = 0; place < file.size(); place += file.size() / (wanted + 1) + 1) {
        places.push_back(place);
    }
    return places;
}

/// Neighbouring bytes change in different bits.
inline Bytes Spoil(Bytes file, std::size_t place) {
    constexpr std::size_t Changes = 255;
    constexpr std::size_t Stride = 38;
    file[place] ^= static_cast<std::uint8_t>(1 + place * Stride % Changes);
    return file;
}

} // namespace Quor::WrongBytes
