#pragma once

#include <memory>

// Something that its holder must end. Ending it twice does nothing more.
class IDisposable {
public:
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;
};
using Handle = std::shared_ptr<IDisposable>;

inline void DisposeAndForget(Handle& handle) {
    if (handle) handle->Dispose();
    handle = nullptr;
}
