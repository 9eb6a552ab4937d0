#pragma once

#include "engine/async/task.h"
#include "framework/assets/asset_catalog.h"

#include <functional>

namespace Quor::Kestrel {

enum class LoadStatus { None, Succeeded, Failed };

/// One load of some located assets. It ends at once unless a bundle has to be mounted first.
class LoadOperation {
public:
    /// Reads the mounted assets into a result. An empty result, or an exception, fails the load.
    using Reader = std::function<std::shared_ptr<void>(const ResourceLocations&)>;

    static Shared<LoadOperation> Start(std::string address, ResourceLocations locations, Reader reader);

    LoadStatus Status() const { return _status; }
    bool IsReleased() const { return _isReleased; }
    const std::shared_ptr<void>& Result() const { return _result; }
    const Task<>& Completion() const { return _completion; }

    void FinishBlocking();
    void Release();

private:
    static Task<> Run(Shared<LoadOperation> load);
    void Finish();

    std::string _address;
    ResourceLocations _locations;
    Reader _reader;
    LoadStatus _status = LoadStatus::None;
    bool _isReleased = false;
    std::shared_ptr<void> _result;
    Task<> _completion;
};

/// A load whatever its type. A default-made handle is not valid and counts as failed.
class AssetHandleBase {
public:
    AssetHandleBase() = default;
    explicit AssetHandleBase(Shared<LoadOperation> load) : _load(std::move(load)) {}

    /// False once released.
    bool IsValid() const { return _load && !_load->IsReleased(); }
    LoadStatus Status() const { return _load ? _load->Status() : LoadStatus::Failed; }
    bool IsDone() const { return Status() != LoadStatus::None; }

    const Shared<LoadOperation>& Operation() const { return _load; }

protected:
    Shared<LoadOperation> _load;
};

/// A load that can be awaited or blocked on. A failure is logged and gives an empty result; it never throws.
template <class Value>
class LoadHandle : public AssetHandleBase {
public:
    using AssetHandleBase::AssetHandleBase;

    /// Empty until the load has succeeded, and after its release.
    Value Result() const { return _load && _load->Result() ? *static_cast<Value*>(_load->Result().get()) : Value(); }

    Value WaitForCompletion() const {
        if (_load) {
            _load->FinishBlocking();
        }
        return Result();
    }

    Task<Value> ToTask() const { return ResultOf(*this); }
    auto operator co_await() const { return ToTask().operator co_await(); }

private:
    static Task<Value> ResultOf(LoadHandle handle) {
        if (!handle.IsDone()) {
            co_await handle._load->Completion();
        }
        co_return handle.Result();
    }
};

} // namespace Quor::Kestrel
