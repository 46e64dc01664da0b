# A target consists of the .cpp files of one folder. Headers are included by their path below src/, such as
# "platform/Text.h".

# dtm_library(NAME STATIC|SHARED LIBRARIES...) adds a library with the files of the current folder. Shared libraries are
# built into the same folder as the deliverables.
function(dtm_library name kind)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  list(FILTER sources EXCLUDE REGEX "/ComServer.cpp$")
  add_library(${name} ${kind} ${sources})
  set_target_properties(${name} PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ARGN})
  dtm_stays_loaded(${name} ${kind})
endfunction()

add_custom_target(libraries) # Builds all deliverables.

# dtm_com_library(NAME LIBRARIES...) adds a deliverable: a shared library that exports only the four COM entry points.
# If the current folder contains a file exports.map, this file determines the exports.
function(dtm_com_library name)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_library(${name} SHARED ${sources} ${PROJECT_SOURCE_DIR}/src/platform/ComServer.cpp)
  set_target_properties(${name} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PRIVATE ${ARGN} fdt_loaded platform)
  set(exports ${CMAKE_CURRENT_SOURCE_DIR}/exports.map)
  if(NOT EXISTS ${exports})
    set(exports ${PROJECT_SOURCE_DIR}/cmake/exports.map)
  endif()
  target_link_options(${name} PRIVATE -Wl,--version-script=${exports})
  set_target_properties(${name} PROPERTIES LINK_DEPENDS ${exports})
  add_dependencies(libraries ${name})
  dtm_stays_loaded(${name} SHARED)
endfunction()

# Prevents a shared library from being unloaded, because one of its threads may still run after its last object has been
# deleted.
function(dtm_stays_loaded name kind)
  if(kind STREQUAL SHARED)
    target_link_options(${name} PRIVATE -Wl,-z,nodelete)
    if(NOT DTM_SANITIZE) # Clang links the sanitizers only into the program.
      target_link_options(${name} PRIVATE -Wl,-z,defs)
    endif()
  endif()
endfunction()

# dtm_tests(FOLDER LIBRARIES...) adds a test program with the files of tests/FOLDER. Each test case runs in a separate
# process.
function(dtm_tests folder)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "_" name ${folder}_tests)
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE test_main ${ARGN})
  add_dependencies(${name} libraries) # The tests load them at run time.
  gtest_discover_tests(${name} TEST_PREFIX "${folder}: " DISCOVERY_TIMEOUT 60
    PROPERTIES TIMEOUT 120 LABELS ${folder})
endfunction()
