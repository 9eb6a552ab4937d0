# Whoever only plays has neither of these libraries.
find_package(GTest QUIET)
find_package(benchmark QUIET)
if(NOT GTest_FOUND OR NOT benchmark_FOUND)
    return()
endif()
enable_testing()

quor_program(quor-bench SOURCES bench/*.cpp MODULES ${GAME_MODULES}
    LIBRARIES benchmark::benchmark_main GTest::gtest PkgConfig::Bullet)

# Each folder of tests/ is one program, test-<folder>, linked with no more of the tree than it needs.
set(ENGINE_TESTS engine tween animation physics navigation audio render)
set(NOT_PROGRAMS content fuzz journeys scenes simulator support)

file(GLOB test_folders CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests tests/*)
list(REMOVE_ITEM test_folders ${NOT_PROGRAMS})
foreach(folder IN LISTS test_folders)
    if(folder STREQUAL "base")
        set(modules base)
    elseif(folder STREQUAL "server")
        set(modules ${SERVER_MODULES})
    elseif(folder IN_LIST ENGINE_TESTS)
        set(modules ${ENGINE_MODULES})
    else()
        set(modules ${GAME_MODULES})
    endif()
    quor_program(test-${folder} SOURCES tests/${folder}/*.cpp MODULES ${modules}
        LIBRARIES GTest::gtest_main GTest::gmock)
    if(TARGET test-${folder})
        add_test(NAME ${folder} COMMAND test-${folder} --gtest_brief=1)
    endif()
endforeach()

# Each file of tests/fuzz/ is one libFuzzer program, fuzz-<file>. The fuzz preset builds them. Only the floors that read
# what comes from outside are watched; the rest is as in `dev`, and mostly comes from its cache.
option(QUOR_FUZZ "Build the fuzzers" OFF)
if(QUOR_FUZZ)
    foreach(module IN ITEMS ${SERVER_MODULES} engine platform framework masterdata persistence network)
        target_compile_options(${module} PRIVATE ${SANITIZE} -fsanitize=fuzzer-no-link)
    endforeach()
    file(GLOB fuzzers CONFIGURE_DEPENDS tests/fuzz/*.cpp)
    foreach(source IN LISTS fuzzers)
        get_filename_component(name ${source} NAME_WE)
        set(modules ${GAME_MODULES})
        if(name MATCHES "^(pictures|shown_text|sounds|templates)$")
            set(modules ${ENGINE_MODULES} protocol platform)
        elseif(name MATCHES "^(master_data|server_requests)$")
            set(modules ${SERVER_MODULES})
        endif()
        quor_program(fuzz-${name} SOURCES ${source} MODULES ${modules} LIBRARIES -fsanitize=fuzzer)
        target_compile_options(fuzz-${name} PRIVATE ${SANITIZE})
    endforeach()
endif()
