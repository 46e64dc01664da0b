# A target is a folder: every .cpp in it belongs to it, and headers are included by their path below src/ ("platform/Text.h").

# dtm_library(NAME STATIC|SHARED LIBRARIES...)   from the current folder. A shared one lies beside the deliverables.
function(dtm_library name kind)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  list(FILTER sources EXCLUDE REGEX "/ComServer.cpp$")
  add_library(${name} ${kind} ${sources})
  set_target_properties(${name} PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ARGN})
  dtm_stays_loaded(${name} ${kind})
endfunction()

add_custom_target(libraries) # All deliverables.

# dtm_com_library(NAME LIBRARIES...)   a deliverable: a shared library with the four COM exports and nothing else visible.
# A file exports.map in its folder replaces the common list.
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

# A thread may outlast the last object, so no library of ours ever leaves memory.
function(dtm_stays_loaded name kind)
  if(kind STREQUAL SHARED)
    target_link_options(${name} PRIVATE -Wl,-z,nodelete)
    if(NOT DTM_SANITIZE) # Clang has its sanitizers in the program alone.
      target_link_options(${name} PRIVATE -Wl,-z,defs)
    endif()
  endif()
endfunction()

# dtm_tests(FOLDER LIBRARIES...)   one test binary for tests/FOLDER; each case runs in a process of its own
function(dtm_tests folder)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "_" name ${folder}_tests)
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE test_main ${ARGN})
  add_dependencies(${name} libraries) # Which tests load by name.
  gtest_discover_tests(${name} TEST_PREFIX "${folder}: " DISCOVERY_TIMEOUT 60
    PROPERTIES TIMEOUT 120 LABELS ${folder})
endfunction()
