# The message catalogue: src/net/messages/*.proto, compiled into a library that net and the folders above it use.
# Include a generated header as "net/messages/NAME.pb.h", and only from .cpp files: one costs 1 to 2.5 seconds.
set(generated ${CMAKE_BINARY_DIR}/generated)
file(MAKE_DIRECTORY ${generated})
file(GLOB_RECURSE protos CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src src/net/messages/*.proto)

set(outputs)
foreach(proto ${protos})
  string(REPLACE .proto .pb name ${proto})
  add_custom_command(
    OUTPUT ${generated}/${name}.cc ${generated}/${name}.h
    COMMAND protobuf::protoc --proto_path=src --cpp_out=${generated} ${proto}
    DEPENDS src/${proto}
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
  list(APPEND outputs ${generated}/${name}.cc ${generated}/${name}.h)
endforeach()

add_library(messages STATIC ${outputs})
target_compile_options(messages PRIVATE -w)
target_include_directories(messages SYSTEM PUBLIC ${generated})
target_link_libraries(messages PUBLIC protobuf::libprotobuf)

list(FIND FOLDERS net first)
list(SUBLIST FOLDERS ${first} -1 users)
foreach(folder ${users})
  target_link_libraries(${folder} PUBLIC messages)
endforeach()
