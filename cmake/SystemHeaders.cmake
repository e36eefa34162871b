# The system's headers are compiled once for the whole machine, which saves a third of every source's time. They lie
# outside the build folder, because ccache shares nothing between work trees that each have their own.
set(STANDARD_HEADERS algorithm array atomic chrono cmath coroutine cstdint cstring deque exception functional map memory
  mutex optional set span string string_view unordered_map unordered_set utility variant vector)

# Sets `result` to the options that make a source start from these headers. `flags` are those that it is compiled with.
function(precompiled_headers result flags)
  set(${result} "" PARENT_SCOPE)
  if(NOT CMAKE_CXX_COMPILER_ID STREQUAL Clang OR NOT IS_DIRECTORY "$ENV{HOME}")
    return()
  endif()
  list(TRANSFORM ARGN REPLACE ".+" "#include <\\0>\n" OUTPUT_VARIABLE lines)
  string(JOIN "" text ${lines})
  separate_arguments(compile UNIX_COMMAND "-std=c++20 -pthread -ffp-contract=off -w ${flags} -x c++-header")
  list(PREPEND compile ${CMAKE_CXX_COMPILER})

  # Named by all that goes into them, so that a newer compiler or library gets its own.
  file(WRITE ${CMAKE_BINARY_DIR}/headers.h "${text}")
  execute_process(COMMAND ${compile} -E -P ${CMAKE_BINARY_DIR}/headers.h OUTPUT_VARIABLE contents COMMAND_ERROR_IS_FATAL ANY)
  string(MD5 digest "${CMAKE_CXX_COMPILER_VERSION} ${compile} ${contents}")
  set(header $ENV{HOME}/.cache/corvane/headers/${digest}.h)
  file(LOCK ${header}.lock GUARD FUNCTION)
  if(NOT EXISTS ${header}.pch)
    file(WRITE ${header} "${text}")
    execute_process(COMMAND ${compile} -fpch-instantiate-templates -Xclang -fno-pch-timestamp ${header} -o ${header}.pch
      COMMAND_ERROR_IS_FATAL ANY)
  endif()
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header}.pch ${CMAKE_CXX_COMPILER})
  set(${result} "SHELL:-Xclang -include-pch -Xclang ${header}.pch" PARENT_SCOPE)
endfunction()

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
