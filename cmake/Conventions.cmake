# Compiler and linker settings of the whole project.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

# Both players of a match compute the same bits: no contraction into fused operations, no fast-math.
# Clang calls std::stable_sort of libstdc++ 12 deprecated, for a function that it uses inside.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-deprecated-declarations)
# Failures name files from the project's root, also in objects that another work tree compiled.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
# The compiler that the project is checked with; a newer one may know warnings that nobody has seen yet.
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 20)
  add_compile_options(-Werror)
endif()

set(CMAKE_CXX_FLAGS_RELEASE "-O2")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")
set(CMAKE_CXX_FLAGS_SANITIZE "-O1 -g1 -fno-omit-frame-pointer -fsanitize=address,undefined -fno-sanitize-recover=all")
set(CMAKE_EXE_LINKER_FLAGS_SANITIZE "-fsanitize=address,undefined")
# Threads are watched in the folders whose code several of them run. The rest is as in the release build, so that ccache
# has it already.
set(CMAKE_CXX_FLAGS_THREADS "-O2")
set(WATCHED_FLAGS_THREADS "-O1 -g1 -fsanitize=thread")
set(WATCHED_FOLDERS "^(server|engine-(async|audio|base|data|net|types)|game-online-(models|net|radio)|game-features-.*-api)")
set(CMAKE_EXE_LINKER_FLAGS_THREADS "-fsanitize=thread")

if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  add_link_options(-fuse-ld=lld)
endif()
add_link_options(-Wl,--as-needed)

# Work trees beside each other share their builds: paths count from the folder above the project. `DEPEND` spares a run of
# the preprocessor for each source that has to be compiled.
find_program(CCACHE ccache)
if(CCACHE)
  get_filename_component(above ${CMAKE_SOURCE_DIR} DIRECTORY)
  set(CMAKE_CXX_COMPILER_LAUNCHER /usr/bin/env CCACHE_BASEDIR=${above} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
    CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_INODECACHE=1 ${CCACHE})
endif()
# Ninja and ccache misread lists of headers whose paths have a blank or an apostrophe, so there the compiler hears of the
# project's files by their way from the build folder.
if(CMAKE_SOURCE_DIR MATCHES "[^A-Za-z0-9/._+-]")
  cmake_path(RELATIVE_PATH CMAKE_SOURCE_DIR BASE_DIRECTORY ${CMAKE_BINARY_DIR} OUTPUT_VARIABLE up)
  list(PREPEND CMAKE_CXX_COMPILER_LAUNCHER
    ${CMAKE_SOURCE_DIR}/tools/from-build-folder ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR} ${up})
endif()

# Tools that work before and without the engine layer.
set(TOOLS_WITHOUT_ENGINE shot table-template)
