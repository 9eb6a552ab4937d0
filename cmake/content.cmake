# The packer decides by itself what is stale, so it runs on every build.
set(PACKED ${CMAKE_BINARY_DIR}/content/.stamp)
add_custom_target(packed-content
    COMMAND Python3::Interpreter tools/pack_content.py --source content --output ${CMAKE_BINARY_DIR}/content
    BYPRODUCTS ${PACKED}
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    VERBATIM
    COMMENT "Packing content")

# What the game itself cannot open stops the build of the game too.
set(CHECKED ${CMAKE_BINARY_DIR}/content.checked)
quor_program(quor-check SOURCES src/programs/check_main.cpp MODULES ${GAME_MODULES})
add_custom_command(OUTPUT ${CHECKED}
    COMMAND quor-check
    COMMAND ${CMAKE_COMMAND} -E touch ${CHECKED}
    DEPENDS ${PACKED} quor-check
    VERBATIM
    COMMENT "Opening content")
add_custom_target(content ALL DEPENDS ${CHECKED})
