# How each kind of readable source becomes the files that the system loads.
include_guard()

# nimbra_lines(LIST SOURCE TO): a voice and a face clip in TO for each row "id (manners): text".
# The text is a part of its command, so only rows that have changed are spoken again.
function(nimbra_lines list source to)
  set(made ${${list}})
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${source})
  file(MAKE_DIRECTORY ${to})
  file(STRINGS ${source} rows REGEX "^ *[^# ]" ENCODING UTF-8)
  foreach(row IN LISTS rows)
    string(REPLACE ";" "," row "${row}")
    if(NOT row MATCHES "^ *([A-Za-z0-9_-]+) *\\(?([a-z, ]*)\\)? *: *(.+)$")
      message(FATAL_ERROR "${source}: this is no line: ${row}")
    endif()
    set(id ${CMAKE_MATCH_1})
    set(text "${CMAKE_MATCH_3}")
    string(REGEX MATCHALL "[a-z]+" manners "${CMAKE_MATCH_2}")
    add_custom_command(
      OUTPUT ${to}/${id}.wav ${to}/${id}.bytes
      COMMAND nimbra-say "${text}" ${to}/${id} ${manners}
      DEPENDS nimbra-say
      COMMENT "Saying ${id}"
      VERBATIM)
    list(APPEND made ${to}/${id}.wav ${to}/${id}.bytes)
  endforeach()
  set(${list} ${made} PARENT_SCOPE)
endfunction()

# nimbra_pack(ARCHIVE FOLDER FILE...): a zip archive of made files, named by their paths from
# FOLDER. The same files give the same bytes, so a bundle's digest changes only with its content.
function(nimbra_pack archive folder)
  set(names)
  foreach(file IN LISTS ARGN)
    cmake_path(RELATIVE_PATH file BASE_DIRECTORY ${folder} OUTPUT_VARIABLE name)
    list(APPEND names ${name})
  endforeach()
  cmake_path(GET archive FILENAME title)
  add_custom_command(
    OUTPUT ${archive}
    COMMAND nimbra-pack ${archive} ${folder} ${names}
    DEPENDS nimbra-pack ${ARGN}
    COMMENT "Packing ${title}"
    VERBATIM)
endfunction()

# nimbra_bundle(FROM BUNDLE): makes the sources below FROM and packs them into the file BUNDLE.
function(nimbra_bundle from bundle)
  cmake_path(RELATIVE_PATH bundle BASE_DIRECTORY ${CMAKE_BINARY_DIR} OUTPUT_VARIABLE name)
  set(loose ${CMAKE_BINARY_DIR}/unpacked/${name})
  set(content)
  nimbra_make(content ${from} ${loose})
  nimbra_pack(${bundle} ${loose} ${content})
endfunction()

# nimbra_teacher(LIST SOURCE TO): from SOURCE.teacher and SOURCE.moves, bundles in TO: her skin and
# each of her body clips.
function(nimbra_teacher list source to)
  set(made ${${list}})
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${source}.moves)
  file(READ ${source}.moves moves)
  string(JSON count LENGTH "${moves}" clips)
  cmake_path(GET source FILENAME names)
  foreach(number RANGE 1 ${count})
    math(EXPR index "${number} - 1")
    string(JSON clip MEMBER "${moves}" clips ${index})
    list(APPEND names ${clip})
  endforeach()

  cmake_path(RELATIVE_PATH to BASE_DIRECTORY ${CMAKE_BINARY_DIR} OUTPUT_VARIABLE folder)
  set(loose ${CMAKE_BINARY_DIR}/unpacked/${folder})
  set(outputs)
  foreach(name IN LISTS names)
    set(content ${loose}/${name}/${name}.glb ${loose}/${name}/${name}.xml)
    nimbra_pack(${to}/${name}.bundle ${loose}/${name} ${content})
    list(APPEND outputs ${content})
    list(APPEND made ${to}/${name}.bundle)
  endforeach()
  add_custom_command(
    OUTPUT ${outputs}
    COMMAND nimbra-teacher ${source}.teacher ${source}.moves ${loose}
    DEPENDS nimbra-teacher ${source}.teacher ${source}.moves
    COMMENT "Sculpting ${folder}"
    VERBATIM)
  set(${list} ${made} PARENT_SCOPE)
endfunction()

# nimbra_toy(LIST SOURCE BUNDLE): the bundle with a word's 3D model.
function(nimbra_toy list source bundle)
  cmake_path(GET source STEM name)
  cmake_path(RELATIVE_PATH bundle BASE_DIRECTORY ${CMAKE_BINARY_DIR} OUTPUT_VARIABLE path)
  set(loose ${CMAKE_BINARY_DIR}/unpacked/${path})
  set(content ${loose}/${name}.glb ${loose}/${name}.xml)
  add_custom_command(
    OUTPUT ${content}
    COMMAND nimbra-toy ${source} ${loose}
    DEPENDS nimbra-toy ${source}
    COMMENT "Sculpting ${name}"
    VERBATIM)
  nimbra_pack(${bundle} ${loose} ${content})
  set(${list} ${${list}} ${bundle} PARENT_SCOPE)
endfunction()

# nimbra_make(LIST FROM TO [EXCEPT]): rules for every source below FROM whose path doesn't match the
# pattern EXCEPT; appends what they make to LIST.
function(nimbra_make list from to)
  set(made ${${list}})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${from} ${from}/*)
  if(ARGN)
    list(FILTER sources EXCLUDE REGEX ${ARGN})
  endif()
  foreach(path IN LISTS sources)
    if(path MATCHES "^(.+\\.bundle)/")
      set(bundle ${CMAKE_MATCH_1})
      if(NOT ${to}/${bundle} IN_LIST made)
        nimbra_bundle(${from}/${bundle} ${to}/${bundle})
        list(APPEND made ${to}/${bundle})
      endif()
      continue()
    endif()

    set(source ${from}/${path})
    cmake_path(GET path EXTENSION LAST_ONLY kind)
    cmake_path(REMOVE_EXTENSION path LAST_ONLY OUTPUT_VARIABLE stem)
    cmake_path(GET path PARENT_PATH folder)
    file(MAKE_DIRECTORY ${to}/${folder})

    if(kind MATCHES "^\\.(xml|json)$")
      set(outputs ${to}/${path})
      set(recipe COMMAND ${CMAKE_COMMAND} -E copy ${source} ${outputs})
    elseif(kind STREQUAL ".lines")
      nimbra_lines(made ${source} ${to}/${stem})
      continue()
    elseif(kind STREQUAL ".teacher")
      nimbra_teacher(made ${from}/${stem} ${to}/${folder})
      continue()
    elseif(kind STREQUAL ".toy")
      nimbra_toy(made ${source} ${to}/${stem}.bundle)
      continue()
    elseif(kind STREQUAL ".face")
      set(outputs ${to}/${stem}.bytes)
      set(recipe COMMAND nimbra-say --face ${source} ${to}/${stem} DEPENDS nimbra-say)
    elseif(kind STREQUAL ".sound")
      set(outputs ${to}/${stem}.wav)
      set(recipe COMMAND nimbra-sound ${source} ${outputs} DEPENDS nimbra-sound)
    elseif(kind STREQUAL ".poses")
      set(outputs ${to}/${stem}.json ${to}/${stem}.atlas ${to}/${stem}.png)
      string(MD5 depfile ${to}/${stem})
      set(depfile ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${depfile}.d)
      set(recipe COMMAND nimbra-skeleton ${source} ${to}/${stem} ${depfile} DEPFILE ${depfile}
                 DEPENDS nimbra-skeleton)
    elseif(kind STREQUAL ".svg" AND NOT "${stem}.poses" IN_LIST sources)
      set(outputs ${to}/${stem}.png)
      set(recipe COMMAND nimbra-svg ${source} ${outputs} DEPENDS nimbra-svg)
    else()
      continue()
    endif()

    add_custom_command(OUTPUT ${outputs} ${recipe} DEPENDS ${source} COMMENT "Making ${stem}" VERBATIM)
    list(APPEND made ${outputs})
  endforeach()
  set(${list} ${made} PARENT_SCOPE)
endfunction()
