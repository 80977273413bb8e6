# What every target of the project has in common.

if(NOT CMAKE_CXX_COMPILER_ID MATCHES Clang)
  message(FATAL_ERROR "Nimbra needs clang: -DCMAKE_C_COMPILER=clang-19 -DCMAKE_CXX_COMPILER=clang++-19, "
                      "with a build folder that is new")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

# Programs find what they ship with beside their own folder: bin/../resources.
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

# -fPIC everywhere: the system is also linked as a shared library, and one precompiled header
# serves only targets that are compiled alike.
add_compile_options(-fPIC -pthread -fvisibility=hidden -Wall -Wextra -Werror
                    -Wno-missing-field-initializers "SHELL:-Xclang -fno-pch-timestamp")
# libstdc++ 12's own std::stable_sort calls a function that it has deprecated.
add_compile_options(-Wno-deprecated-declarations)
add_link_options(-pthread LINKER:--as-needed)
if(NOT ANDROID)  # whose kit brings a linker of its own
  add_link_options(-fuse-ld=lld-19)
endif()
add_compile_definitions(GTEST_HAS_PTHREAD=1)
include_directories(${PROJECT_SOURCE_DIR})

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_DEPEND=1 CCACHE_INODECACHE=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  # A container's or a service's user may have no home to write to.
  execute_process(COMMAND sh -c "cache=$('${CCACHE}' -k cache_dir) && mkdir -p \"$cache\" && test -w \"$cache\""
                  RESULT_VARIABLE has_no_cache OUTPUT_QUIET ERROR_QUIET)
  if(has_no_cache)
    list(INSERT CMAKE_CXX_COMPILER_LAUNCHER 1 CCACHE_DIR=${CMAKE_BINARY_DIR}/ccache)
  endif()
endif()

find_package(PkgConfig REQUIRED)

# nimbra_use(TARGET MODULE...): compiles and links TARGET with libraries that pkg-config knows.
function(nimbra_use target)
  foreach(module IN LISTS ARGN)
    if(NOT TARGET PkgConfig::${module})
      pkg_check_modules(${module} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${module})
    endif()
    target_link_libraries(${target} PRIVATE PkgConfig::${module})
  endforeach()
endfunction()

file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/precompiled.cpp CONTENT "")
foreach(header Libraries Core)
  add_library(precompiled-${header} OBJECT ${PROJECT_BINARY_DIR}/precompiled.cpp)
  target_precompile_headers(precompiled-${header} PRIVATE ${PROJECT_SOURCE_DIR}/cmake/${header}.h)
endforeach()
set(NIMBRA_PRECOMPILED Core)

# nimbra_sources(TARGET FOLDER...): every .cpp below the folders, with the precompiled header.
function(nimbra_sources target)
  list(TRANSFORM ARGN APPEND /*.cpp OUTPUT_VARIABLE patterns)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
  target_sources(${target} PRIVATE ${sources})
  target_precompile_headers(${target} REUSE_FROM precompiled-${NIMBRA_PRECOMPILED})
endfunction()
