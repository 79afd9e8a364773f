# The kinds of target in this project. Each takes all the files below its folder, except those of a sub-folder that
# has a CMakeLists.txt of its own.

# Adds every folder below the given roots that has a CMakeLists.txt, a root's own last.
function(dravelin_add_folders)
  foreach(root IN LISTS ARGN)
    file(GLOB_RECURSE lists CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${root}/CMakeLists.txt)
    list(SORT lists ORDER DESCENDING)
    foreach(list IN LISTS lists)
      cmake_path(GET list PARENT_PATH folder)
      add_subdirectory(${folder})
    endforeach()
  endforeach()
endfunction()

function(_dravelin_own_files result)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${ARGN})
  file(GLOB_RECURSE nested RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CMakeLists.txt)
  list(REMOVE_ITEM nested CMakeLists.txt)
  foreach(list IN LISTS nested)
    cmake_path(GET list PARENT_PATH folder)
    list(FILTER files EXCLUDE REGEX "^${folder}/")
  endforeach()
  set(${result} ${files} PARENT_SCOPE)
endfunction()

function(_dravelin_link_basics target without_screen)
  target_link_libraries(${target} PUBLIC Qt6::Network QCoro6::Coro nlohmann_json::nlohmann_json)
  if(NOT without_screen)
    target_link_libraries(${target} PUBLIC Qt6::Quick)
  endif()
endfunction()

function(dravelin_precompiled_header target header without_screen)
  file(CONFIGURE OUTPUT ${target}.cpp CONTENT "")
  add_library(${target} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${target}.cpp)
  _dravelin_link_basics(${target} ${without_screen})
  target_precompile_headers(${target} PRIVATE ${header})
endfunction()

# Packs the folder's scenes as the QML module Dravelin.<module>.
function(_dravelin_qml_module target module)
  target_compile_definitions(${target} PRIVATE DRAVELIN_QML_MODULE="Dravelin.${module}")
  _dravelin_own_files(files *.qml *.js *.svg *.json *.txt)
  list(REMOVE_ITEM files CMakeLists.txt)

  set(qmldir "module Dravelin.${module}\n")
  set(entries "<file alias=\"qmldir\">${CMAKE_CURRENT_BINARY_DIR}/qmldir</file>\n")
  foreach(file IN LISTS files)
    string(APPEND entries "<file alias=\"${file}\">${CMAKE_CURRENT_SOURCE_DIR}/${file}</file>\n")
    if(file MATCHES "\\.(qml|js)$")
      # Another Qt would not take them.
      string(MAKE_C_IDENTIFIER ${target}_${file}_${Qt6_VERSION} name)
      add_custom_command(
        OUTPUT ${name}.cpp
        COMMAND Qt6::qmlcachegen --only-bytecode --resource-path /qml/Dravelin/${module}/${file} -o ${name}.cpp
                                 ${CMAKE_CURRENT_SOURCE_DIR}/${file}
        DEPENDS ${file})
      list(APPEND scenes /qml/Dravelin/${module}/${file})
      list(APPEND compiled ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
    endif()
    if(file MATCHES "([^/]+)\\.qml$")
      set(type ${CMAKE_MATCH_1})
      file(STRINGS ${file} singleton REGEX "^pragma Singleton")
      if(singleton)
        string(APPEND qmldir "singleton ")
      endif()
      string(APPEND qmldir "${type} 1.0 ${file}\n")
    endif()
  endforeach()
  file(CONFIGURE OUTPUT qmldir CONTENT "${qmldir}")
  file(CONFIGURE OUTPUT ${target}.qrc
       CONTENT "<RCC><qresource prefix=\"/qml/Dravelin/${module}\">\n${entries}</qresource></RCC>\n")
  add_custom_command(
    OUTPUT ${target}_scenes.cpp
    COMMAND Qt6::rcc --name ${target} --output ${target}_scenes.cpp ${CMAKE_CURRENT_BINARY_DIR}/${target}.qrc
    DEPENDS ${files} ${CMAKE_CURRENT_BINARY_DIR}/qmldir ${CMAKE_CURRENT_BINARY_DIR}/${target}.qrc)
  set(made ${CMAKE_CURRENT_BINARY_DIR}/${target}_scenes.cpp)
  if(scenes)
    # Qt compiles the scenes here, and not at a player's first start. The loader finds them by their names.
    add_custom_command(
      OUTPUT ${target}_qmlcache_loader.cpp
      COMMAND Qt6::qmlcachegen --resource-name qmlcache_${target} -o ${target}_qmlcache_loader.cpp ${scenes}
      DEPENDS ${CMAKE_CURRENT_BINARY_DIR}/${target}.qrc)
    list(APPEND compiled ${CMAKE_CURRENT_BINARY_DIR}/${target}_qmlcache_loader.cpp)
    list(JOIN compiled "\"\n#include \"" includes)
    file(CONFIGURE OUTPUT ${target}_compiled.cpp CONTENT "#include \"${includes}\"\n")
    list(APPEND made ${CMAKE_CURRENT_BINARY_DIR}/${target}_compiled.cpp)
    set_source_files_properties(${CMAKE_CURRENT_BINARY_DIR}/${target}_compiled.cpp
                                PROPERTIES OBJECT_DEPENDS "${compiled}")
  endif()
  set_source_files_properties(${made} PROPERTIES SKIP_AUTOGEN ON SKIP_PRECOMPILE_HEADERS ON)
  target_sources(${target} PRIVATE ${made})
endfunction()

# WITHOUT_SCREEN: it knows neither Qt Gui nor Qt Quick. MODULE: the name of its QML module. USES: the project's libraries
# it may call. QT: further Qt modules. LINKS: other libraries, which its headers do not show.
function(_dravelin_fill target precompiled)
  cmake_parse_arguments(arg "WITHOUT_SCREEN;SANITIZED" "NAME;MODULE" "USES;QT;LINKS" ${ARGN})
  if(arg_WITHOUT_SCREEN)
    string(APPEND precompiled _without_screen)
  endif()
  _dravelin_own_files(sources *.h *.cpp)
  target_sources(${target} PRIVATE ${sources})
  # By itself moc does not run again for a header that has only been added.
  if(NOT sources STREQUAL "$CACHE{${target}_KNOWN_SOURCES}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${target}_autogen/timestamp)
    set(${target}_KNOWN_SOURCES "${sources}" CACHE INTERNAL "")
  endif()
  set_target_properties(${target} PROPERTIES AUTOMOC ON AUTOMOC_EXECUTABLE ${PROJECT_BINARY_DIR}/moc
                                             AUTOGEN_ORIGIN_DEPENDS OFF DEFINE_SYMBOL "")
  target_include_directories(${target} PUBLIC ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
  target_precompile_headers(${target} REUSE_FROM ${precompiled})
  _dravelin_link_basics(${target} ${arg_WITHOUT_SCREEN})
  list(TRANSFORM arg_QT PREPEND Qt6::)
  target_link_libraries(${target} PUBLIC ${arg_USES} ${arg_QT} PRIVATE ${arg_LINKS})
  if(arg_MODULE)
    _dravelin_qml_module(${target} ${arg_MODULE})
  endif()
endfunction()

function(dravelin_library)
  cmake_parse_arguments(arg "" "NAME" "" ${ARGN})
  add_library(${arg_NAME} SHARED)
  set_target_properties(${arg_NAME} PROPERTIES OUTPUT_NAME dravelin_${arg_NAME})
  _dravelin_fill(${arg_NAME} precompiled ${ARGN})
endfunction()

function(dravelin_program name)
  add_executable(${name})
  _dravelin_fill(${name} precompiled ${ARGN})
endfunction()

# Takes the objects of the given library, and of all it uses, into the program itself, lowest first. At its start the
# program then has no names to look up between them, which takes a third of the time to its first frame.
function(dravelin_take_in program library)
  get_target_property(links ${library} LINK_LIBRARIES)
  foreach(link IN LISTS links)
    get_target_property(taken ${program} SOURCES)
    get_target_property(imported ${link} IMPORTED)
    if(imported)
      target_link_libraries(${program} PRIVATE ${link})
    elseif(NOT "$<TARGET_OBJECTS:${link}>" IN_LIST taken)
      dravelin_take_in(${program} ${link})
    endif()
  endforeach()
  target_sources(${program} PRIVATE $<TARGET_OBJECTS:${library}>)
endfunction()

# Fixtures that the tests of several folders share.
function(dravelin_test_library name)
  add_library(${name} SHARED)
  _dravelin_fill(${name} precompiled_tests ${ARGN})
  target_link_libraries(${name} PUBLIC GTest::gmock)
endfunction()

add_custom_target(sanitized_tests)

# SANITIZED: the build server also runs them under the sanitizers. That is for code without scenes that reads what comes
# from outside or has threads. The target sanitized_tests builds all of these, and ctest runs them as -L sanitized.
# ALONE: no other test runs beside them. That is for real sound, which breaks off when the machine has no time for it.
function(dravelin_tests name)
  cmake_parse_arguments(arg "WITHOUT_SCREEN;SANITIZED;ALONE" "" "" ${ARGN})
  add_executable(${name}_tests)
  _dravelin_fill(${name}_tests precompiled_tests ${ARGN})
  if(arg_WITHOUT_SCREEN)
    target_link_libraries(${name}_tests PRIVATE test_main_without_screen)
  else()
    target_link_libraries(${name}_tests PRIVATE test_main)
  endif()
  set(properties TIMEOUT 600)
  if(arg_ALONE)
    list(APPEND properties RUN_SERIAL TRUE)
  endif()
  if(arg_SANITIZED)
    list(APPEND properties LABELS sanitized)
    add_dependencies(sanitized_tests ${name}_tests)
  endif()
  gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 NO_PRETTY_VALUES
                       PROPERTIES ${properties})
endfunction()

# A benchmark may use the tests' TestStage. It runs headless by bench/main, unless it brings a main() of its own.
function(dravelin_benchmark name)
  add_executable(${name}_bench)
  _dravelin_fill(${name}_bench precompiled_tests ${ARGN})
  target_link_libraries(${name}_bench PRIVATE bench_main)
endfunction()
