#pragma once

#include "base/errors.h"
#include "scenario/script/adv_manager.h"

namespace Quor {

/// A script runner with all commands registered, and the state of its play.
class AdvDialogModel final : public Object {
public:
    AdvDialogModel();

    template <class T>
    Stream<typename T::Argument> GetCommandOvserver() const {
        const auto found = _advManager->Commands().find(typeid(T));
        if (found == _advManager->Commands().end()) {
            throw std::out_of_range("指定したコマンドは存在しません:" + ReadableTypeName(typeid(T).name()));
        }
        return static_cast<const T&>(*found->second).Observer();
    }

    /// Finishes once the first line has run. A script that fails is logged, and ends like any other.
    Task<> Run(std::string fileName);
    Stream<> EndAsObservable() const { return _endSubject; }

    void NextCommand() { _advManager->NextCommand(); }
    void Exit() { _advManager->Exit(); }
    void TutorialLabelJump(const std::string& label);
    void ChoiceLabelJump(const std::string& label);
    void EnableChoice() { IsChoice = true; }

    bool IsAuto = false;
    bool IsChoice = false;
    /// While the script runs.
    bool IsOpened = false;

private:
    Task<> Play(std::string fileName);

    Owned<AdvManager> _advManager = New<AdvManager>();
    Subject<> _endSubject;
};

} // namespace Quor
