/*
 * Puts a presenter on the event bus at its creation, initialises it at its start and takes it off
 * at its destruction, with a warning if the initialisation was still unfinished.
 */
#include "framework/core/presenter_base.h"

#include "base/format.h"
#include "base/log.h"
#include "engine/loop/loop.h"
#include "framework/core/events.h"

namespace Quor::Kestrel {

void PresenterBase::OnCreate() {
    ComponentBase::OnCreate();
    Events::AddHandler(*this);
}

void PresenterBase::Start() {
    _started = true;
    ComponentBase::Start();
    Initialize();
}

void PresenterBase::OnDestroy() {
    const bool wasWaiting = Events::RemoveHandler(*this);
    // One destroyed before its start had not begun to initialise, so it gives no warning.
    if (wasWaiting && _started && !IsInitialized && !Loop::IsQuitRequested()) {
        Log::Warning(
            Format("初期化が完了せずに{0}が破棄されました。{0}.Initialize()の実装に問題がある可能性があります。\n"
                   "この警告は初期化処理の途中にエディタを停止させた場合にも表示されます。",
                   ReadableTypeName(typeid(*this).name())));
    }
    ComponentBase::OnDestroy();
}

} // namespace Quor::Kestrel
