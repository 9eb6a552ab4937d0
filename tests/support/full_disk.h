#pragma once

#include <csignal>

#include <sys/resource.h>

namespace Quor {

/// While it lives, no file of this process can be written beyond its first `room` bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t room) {
        getrlimit(RLIMIT_FSIZE, &_before);
        std::signal(SIGXFSZ, SIG_IGN);
        const rlimit full{room, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &_before); }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit _before{};
};

} // namespace Quor
