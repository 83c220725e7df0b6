# Compiles each header by itself, since the precompiled ones would hide what it forgets to include: target `headers`.
file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} src/*.h server/*.h)
set(sources)
foreach(header ${headers})
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/headers/${header}.cpp CONTENT "#include \"${header}\"\n")
  list(APPEND sources ${CMAKE_BINARY_DIR}/headers/${header}.cpp)
endforeach()
add_library(headers OBJECT EXCLUDE_FROM_ALL ${sources})
target_compile_options(headers PRIVATE -O0 -fno-sanitize=all)
target_link_libraries(headers PRIVATE PkgConfig::libraries messages)
add_dependencies(headers servers)
add_test(NAME headers COMMAND ${CMAKE_COMMAND} --build ${CMAKE_BINARY_DIR} --target headers)

# Whoever includes a generated header has to wait for it, also in an order of building that never came up.
add_test(NAME generated COMMAND ninja -n -C ${CMAKE_BINARY_DIR} -t missingdeps)
