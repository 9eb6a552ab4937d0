# The row headers are written while configuring, so that they exist before any single file is compiled or indexed.
file(GLOB master_header_inputs CONFIGURE_DEPENDS
    src/protocol/schema/*.fbs src/protocol/schema/tables/*.fbs src/protocol/*.h
    tools/cpp_declarations.py tools/generate_master_headers.py tools/master_schema.py)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${master_header_inputs})
execute_process(
    COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/generate_master_headers.py ${CMAKE_BINARY_DIR}/generated
    COMMAND_ERROR_IS_FATAL ANY)
