#include "platform/web/trial.h"

#include "engine/async/background.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Quor {
namespace {

constexpr rlim_t MostSecondsOfWork = 2;
constexpr unsigned MostSeconds = 10;
constexpr rlim_t MostMemory = rlim_t{512} << 20U;

/// The address space that this process takes already, in bytes.
rlim_t UsedMemory() {
    rlim_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    return pages * static_cast<rlim_t>(sysconf(_SC_PAGESIZE));
}

void Limit(__rlimit_resource resource, rlim_t most) {
    const rlimit limit{most, most};
    setrlimit(resource, &limit);
}

/// What the copy holds open stays in use when the game is killed: its locks, its ports, and the pipe to its launcher.
void LetGoOfFiles() {
    const int nothing = open("/dev/null", O_RDWR);
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
        dup2(nothing, stream);
    }
    close_range(STDERR_FILENO + 1, ~0U, 0);
}

[[noreturn]] void Perform(const std::function<void()>& work) {
    Limit(RLIMIT_CPU, MostSecondsOfWork);
    Limit(RLIMIT_AS, UsedMemory() + MostMemory);
    Limit(RLIMIT_CORE, 0);
    alarm(MostSeconds);
    // Its death is none of the game's.
    for (const int death : {SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV}) {
        std::signal(death, SIG_DFL);
    }
    LetGoOfFiles();
    try {
        work();
    } catch (...) {
        _exit(EXIT_FAILURE);
    }
    _exit(EXIT_SUCCESS);
}

} // namespace

Task<bool> TryInCopy(const std::function<void()>& work) {
    const pid_t copy = fork();
    if (copy == 0) {
        Perform(work);
    }
    return RunInBackground([copy] {
        int outcome = EXIT_FAILURE;
        return copy > 0 && waitpid(copy, &outcome, 0) == copy && outcome == EXIT_SUCCESS;
    });
}

} // namespace Quor
