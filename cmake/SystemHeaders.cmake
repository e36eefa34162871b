# The system's headers are compiled once for each build folder, which saves a third of every source's time. They are the
# same bytes in every folder, so that ccache still serves all work trees, with these headers too.
set(STANDARD_HEADERS algorithm array atomic chrono cmath coroutine cstdint cstring deque exception functional map memory
  mutex optional set span string string_view unordered_map unordered_set utility variant vector)

# Sets `result` to the options that make a source start from these headers. `flags` are those that it is compiled with.
function(precompiled_headers result flags)
  set(${result} "" PARENT_SCOPE)
  set(start /usr/include/stdc-predef.h)
  if(NOT CMAKE_CXX_COMPILER_ID STREQUAL Clang OR NOT EXISTS ${start})
    return()
  endif()
  separate_arguments(flags UNIX_COMMAND "-std=c++20 -pthread -ffp-contract=off -w ${flags}")
  list(TRANSFORM ARGN PREPEND -include OUTPUT_VARIABLE includes)
  # What is compiled is a header that every source starts with anyway: a file of this project would leave its path inside.
  set(compiled ${CMAKE_BINARY_DIR}/headers.pch)
  execute_process(COMMAND ${CMAKE_CXX_COMPILER_LAUNCHER} ${CMAKE_CXX_COMPILER} ${flags} ${includes}
    -fpch-instantiate-templates -Xclang -fno-pch-timestamp -x c++-header ${start} -o ${compiled}
    WORKING_DIRECTORY ${CMAKE_BINARY_DIR} COMMAND_ERROR_IS_FATAL ANY)
  # Named by its contents, so that what started from others is compiled again.
  file(MD5 ${compiled} digest)
  file(RENAME ${compiled} ${CMAKE_BINARY_DIR}/${digest}.pch)
  set(${result} -include-pch ${CMAKE_BINARY_DIR}/${digest}.pch PARENT_SCOPE)
endfunction()

set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_CXX_COMPILER})
string(TOUPPER "${CMAKE_BUILD_TYPE}" build_type)
precompiled_headers(SOURCE_OPTIONS "${CMAKE_CXX_FLAGS_${build_type}}" ${STANDARD_HEADERS})
set(WATCHED_OPTIONS ${SOURCE_OPTIONS})
if(DEFINED WATCHED_FLAGS_${build_type})
  set(flags ${WATCHED_FLAGS_${build_type}})
  precompiled_headers(WATCHED_OPTIONS "${flags}" ${STANDARD_HEADERS})
  string(REPLACE " " ";" flags "${flags}")
  list(APPEND WATCHED_OPTIONS ${flags})
endif()
# What is tested is optimised; the tests themselves compile a third faster without.
precompiled_headers(TEST_OPTIONS "${CMAKE_CXX_FLAGS_${build_type}} ${WATCHED_FLAGS_${build_type}} -O0 -DGTEST_HAS_PTHREAD=1"
  ${STANDARD_HEADERS} gmock/gmock.h gtest/gtest.h)
list(APPEND TEST_OPTIONS ${flags} -O0)
add_compile_options(-pthread)
