# The packer decides by itself what is stale, so it runs on every build.
add_custom_target(content ALL
    COMMAND Python3::Interpreter tools/pack_content.py --source content --output ${CMAKE_BINARY_DIR}/content
            $<$<BOOL:${QUOR_STRICT}>:--strict>
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    COMMAND_EXPAND_LISTS
    VERBATIM
    COMMENT "Packing content")
