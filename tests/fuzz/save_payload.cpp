// Reads one input as the payload of each kind of save. What is accepted must survive being saved again.

#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/local_user_data.h"
#include "persistence/records/trigger_tips_data.h"
#include "persistence/save/payload.h"

#include <cstdlib>

namespace {

using namespace Quor;

// Refused input ends the probe quietly. The second decoding stands outside the try, so a payload
// that the encoder wrote itself and cannot read back ends the fuzzer.
template <class T>
void Probe(std::span<const std::uint8_t> input) {
    std::optional<T> value;
    try {
        value = Payload::Decode<T>(input);
    } catch (const Payload::PayloadError&) {
        return;
    }
    if (value) {
        const auto saved = Payload::Encode(*value);
        // Compares the two encodings and not the input, which may be accepted without being
        // written the way the encoder writes it.
        if (Payload::Encode(Payload::Decode<T>(saved).value()) != saved) {
            std::abort();
        }
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::span input(data, size);
    Probe<LocalBattleSaveData>(input);
    Probe<LocalBattleNpcSaveData>(input);
    Probe<LocalUserData>(input);
    Probe<TriggerTipsDialogData>(input);
    Probe<DateTime>(input);
    Probe<std::string>(input);
    Probe<std::vector<int>>(input);
    return 0;
}
