include(CheckLinkerFlag)
check_linker_flag(CXX -fuse-ld=lld HAS_LLD)
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL Clang OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS oldest_clang OR NOT HAS_LLD)
  unset(HAS_LLD CACHE)
  message(FATAL_ERROR "${CMAKE_CXX_COMPILER} will not do. ${needed_compiler}")
endif()

if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release)
endif()
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON)
set(CMAKE_LINK_DEPENDS_NO_SHARED ON)

# Qt is written for as of its oldest version that is supported: newer ones do not warn of what they deprecated since.
add_compile_definitions(QT_WARN_DEPRECATED_UP_TO=0x060400)
add_compile_options(-fPIC -Wall -Wextra -Wno-missing-field-initializers)
add_link_options(-fuse-ld=lld LINKER:--no-as-needed LINKER:--build-id)
# Calls within one library need no look-up, at start or later.
string(APPEND CMAKE_SHARED_LINKER_FLAGS " -Wl,-Bsymbolic-functions")

set(DRAVELIN_SANITIZERS "" CACHE STRING "The value of -fsanitize, or nothing")
if(DRAVELIN_SANITIZERS)
  # Qt passes null pointers to memcmp where it compares empty lists.
  add_compile_options(-fsanitize=${DRAVELIN_SANITIZERS} -fno-sanitize=nonnull-attribute -fno-sanitize-recover=all
                      -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${DRAVELIN_SANITIZERS})
else()
  # A folder that calls into one it does not list fails to link.
  string(APPEND CMAKE_SHARED_LINKER_FLAGS " -Wl,--no-undefined")
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime CCACHE_DEPEND=1 ${CCACHE})
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()
