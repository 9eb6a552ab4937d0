// Decodes one input as a picture, as a web page, a banner or a bundle brings it.
// Seed it with tests/content/render/pictures.

#include "engine/render/pictures/bitmap.h"

#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, std::size_t size) {
    using Quor::Bitmap;
    constexpr int MostPixels = 1 << 20; // Larger ones only take longer.

    const std::string_view input(bytes, size);
    const auto claimed = Bitmap::DecodeSize(input);
    if (!claimed || claimed->x * claimed->y > MostPixels) {
        return 0;
    }
    if (const auto picture = Bitmap::Decode(input); picture && picture->Size() != *claimed) {
        std::abort();
    }
    return 0;
}
