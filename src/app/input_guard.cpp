/*
 * Counts the holders of each kind of guard; input is blocked while a count is above zero.
 */
#include "app/input_guard.h"

namespace Quor::InputGuard {
namespace {

int backKeyGuards = 0;
int tapGuards = 0;

Disposable Hold(int& guards) {
    ++guards;
    return Disposable([&guards] { --guards; });
}

} // namespace

Disposable BlockBackKey() {
    return Hold(backKeyGuards);
}

Disposable BlockTaps() {
    return Hold(tapGuards);
}

bool IsBackKeyBlocked() {
    // Blocked taps block the back key too, but not the other way round.
    return backKeyGuards > 0 || AreTapsBlocked();
}

bool AreTapsBlocked() {
    return tapGuards > 0;
}

} // namespace Quor::InputGuard
