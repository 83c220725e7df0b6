# Most of a file's compile time goes into its headers, so the common ones are compiled once: cmake/precompiled/NAME.h.
# A change to a header in there compiles all its users again: add only what most of them include anyway.
# Files still name every header that they use.
add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
file(CONFIGURE OUTPUT Nothing.cpp CONTENT "")

# use_precompiled(NAME TARGET...)
function(use_precompiled name)
  set(header precompiled_${name})
  if(NOT TARGET ${header})
    add_library(${header} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/Nothing.cpp)
    # Named without this clone's path, which would keep other clones from finding the results in the cache.
    target_precompile_headers(${header} PRIVATE <cmake/precompiled/${name}.h>)
    target_link_libraries(${header} PRIVATE PkgConfig::libraries)
    if(name MATCHES "Rules|Screens|GameTests")
      target_link_libraries(${header} PRIVATE messages)
    endif()
    if(name MATCHES Tests)
      target_compile_options(${header} PRIVATE -O0)
      target_link_libraries(${header} PRIVATE GTest::gmock)
    endif()
  endif()
  foreach(target ${ARGN})
    target_precompile_headers(${target} REUSE_FROM ${header})
  endforeach()
endfunction()

# For what never runs in a frame's inner loops: it compiles sooner, and nobody can tell.
function(optimise_lightly)
  if(CHECKED)
    return()
  endif()
  foreach(target ${ARGN})
    target_compile_options(${target} PRIVATE -O1)
  endforeach()
endfunction()
