find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(fmt REQUIRED)

# The packer needs the modules that Debian installs for its own interpreter, whatever comes first on the path.
set(Python3_EXECUTABLE /usr/bin/python3 CACHE FILEPATH "The Python that runs the tools")
find_package(Python3 REQUIRED COMPONENTS Interpreter)

pkg_check_modules(Bullet REQUIRED IMPORTED_TARGET bullet)
pkg_check_modules(Curl REQUIRED IMPORTED_TARGET libcurl)
pkg_check_modules(Gles REQUIRED IMPORTED_TARGET glesv2 egl)
pkg_check_modules(HttpServer REQUIRED IMPORTED_TARGET cpp-httplib)
pkg_check_modules(Pictures REQUIRED IMPORTED_TARGET libpng libturbojpeg)
pkg_check_modules(Sdl REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(Sqlite REQUIRED IMPORTED_TARGET sqlite3)
pkg_check_modules(TextShaping REQUIRED IMPORTED_TARGET freetype2 harfbuzz libunibreak)
pkg_check_modules(Xml REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(Zip REQUIRED IMPORTED_TARGET libzip)

add_library(Navigation INTERFACE)
target_link_libraries(Navigation INTERFACE Recast Detour)

add_library(WebPages INTERFACE)
target_link_libraries(WebPages INTERFACE litehtml)

# RapidJSON 1.1's document.h holds an unused member template that clang 19 rejects if it looks inside, and its
# stack adds an offset to a null pointer before it first grows.
set_source_files_properties(src/protocol/wire/json.cpp src/protocol/wire/json_tree.cpp bench/reply_decoding.cpp
    PROPERTIES COMPILE_OPTIONS
    "-fdelayed-template-parsing;-Wno-delayed-template-parsing-in-cxx20;-fno-sanitize=pointer-overflow")
