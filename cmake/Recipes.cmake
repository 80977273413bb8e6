# How each kind of readable source becomes the files that the system loads.
include_guard()

# nimbra_make(LIST FROM TO): rules for every source below FROM; appends what they make to LIST.
function(nimbra_make list from to)
  set(made ${${list}})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${from} ${from}/*)
  foreach(path IN LISTS sources)
    set(source ${from}/${path})
    cmake_path(GET path EXTENSION LAST_ONLY kind)
    cmake_path(REMOVE_EXTENSION path LAST_ONLY OUTPUT_VARIABLE stem)
    cmake_path(GET path PARENT_PATH folder)
    file(MAKE_DIRECTORY ${to}/${folder})

    if(kind MATCHES "^\\.(xml|json)$")
      set(outputs ${to}/${path})
      set(recipe COMMAND ${CMAKE_COMMAND} -E copy ${source} ${outputs})
    elseif(kind STREQUAL ".sound")
      set(outputs ${to}/${stem}.wav)
      set(recipe COMMAND nimbra-sound ${source} ${outputs} DEPENDS nimbra-sound)
    else()
      continue()
    endif()

    add_custom_command(OUTPUT ${outputs} ${recipe} DEPENDS ${source} COMMENT "Making ${stem}" VERBATIM)
    list(APPEND made ${outputs})
  endforeach()
  set(${list} ${made} PARENT_SCOPE)
endfunction()
