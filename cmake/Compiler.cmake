# Chooses the compiler before CMake does: the newest clang that is installed, unless one is named.

file(STRINGS ${CMAKE_CURRENT_LIST_DIR}/oldest-clang oldest_clang)
string(CONCAT needed_compiler "Only clang ${oldest_clang} or newer builds this, with its lld. "
                              "In a new build folder, CMAKE_CXX_COMPILER may name one.")

if(NOT CMAKE_CXX_COMPILER AND "$ENV{CXX}" STREQUAL "")
  foreach(version RANGE 99 ${oldest_clang} -1)
    list(APPEND names clang++-${version})
  endforeach()
  find_program(CMAKE_CXX_COMPILER NAMES ${names})
  if(NOT CMAKE_CXX_COMPILER)
    message(FATAL_ERROR ${needed_compiler})
  endif()
endif()
