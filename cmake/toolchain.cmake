if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 19)
    message(FATAL_ERROR "Quor needs clang 19 or newer: g++ 12 destroys temporaries inside co_await twice.")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

option(QUOR_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(QUOR_STRICT "Treat compiler warnings as errors" OFF)

# Stats are rounded up from exact IEEE results, so operations must not be fused.
add_compile_options(-ffp-contract=off)
# On ARM, clang offers integers of 256 bits only on demand.
if(CMAKE_SYSTEM_PROCESSOR STREQUAL "aarch64")
    add_compile_options("SHELL:-Xclang -fexperimental-max-bitint-width=256")
endif()
# Logs name a source by its path from here, and so the same way in every checkout that shares the compiler cache.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
add_compile_options(-Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -Werror=return-type)
# libstdc++ 12 calls a deprecated function inside std::stable_sort, and clang blames the caller.
add_compile_options(-Wno-deprecated-declarations)
add_link_options(-fuse-ld=mold)

if(QUOR_STRICT)
    add_compile_options(-Werror)
endif()
set(SANITIZE -fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
if(QUOR_SANITIZE)
    add_compile_options(${SANITIZE})
endif()
if(QUOR_SANITIZE OR QUOR_FUZZ)
    add_link_options(-fsanitize=address,undefined)
endif()

# With paths made relative, a second checkout builds from the cache alone.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 ${CCACHE})
    # Where the compiler lists the headers it escapes these characters, and ccache no longer finds the path.
    if(CMAKE_SOURCE_DIR MATCHES "[ #$]")
        file(RELATIVE_PATH source ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR})
        set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
            bash -c "exec \"\${@//\"$0\"/${source}}\"" ${CMAKE_SOURCE_DIR} ${CCACHE})
    endif()
endif()
