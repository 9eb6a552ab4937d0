#include "app/network/renewal_pause.h"

#include "app/network/network_model_base.h"
#include "engine/loop/time.h"

namespace Quor {

bool RenewalPause::TryBegin() {
    constexpr double Seconds = 50; // It is over at the next step of a countdown by minutes.
    // A call is under way until the player has answered its error, and for as long as he has it tried again.
    if (Time::Realtime() < _end || NetworkModelBase::CallingApi()) {
        return false;
    }
    _end = Time::Realtime() + Seconds;
    return true;
}

} // namespace Quor
