# How each kind of readable source becomes the files that the system loads.
include_guard()

# All that speaks depends on this file. It changes with the recordings of resources/Voices.
set(NIMBRA_RECORDINGS ${PROJECT_BINARY_DIR}/recordings.txt)

# nimbra_spoken(VARIABLE TARGET): the file in which the command that makes TARGET lists what is said
# there. The lists of a build folder lie together, for those who record.
function(nimbra_spoken variable target)
  string(MD5 name ${target})
  set(${variable} ${PROJECT_BINARY_DIR}/spoken/${name}.tsv PARENT_SCOPE)
endfunction()
file(MAKE_DIRECTORY ${PROJECT_BINARY_DIR}/spoken)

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
    nimbra_spoken(spoken ${to}/${id})
    add_custom_command(
      OUTPUT ${to}/${id}.ogg ${to}/${id}.bytes ${spoken}
      COMMAND nimbra-say "${text}" ${to}/${id} ${manners} ${spoken}
      DEPENDS nimbra-say ${NIMBRA_RECORDINGS}
      COMMENT "Saying ${id}"
      VERBATIM)
    list(APPEND made ${to}/${id}.ogg ${to}/${id}.bytes)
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
  cmake_path(RELATIVE_PATH bundle BASE_DIRECTORY ${PROJECT_BINARY_DIR} OUTPUT_VARIABLE name)
  set(loose ${PROJECT_BINARY_DIR}/unpacked/${name})
  set(content)
  nimbra_make(content ${from} ${loose})
  nimbra_pack(${bundle} ${loose} ${content})
endfunction()

# nimbra_teacher(LIST SOURCE TO): from SOURCE.teacher her skin's bundle and icon in TO, and from
# SOURCE.moves, if there is one, a bundle for each of her body clips.
function(nimbra_teacher list source to)
  cmake_path(GET source FILENAME names)
  set(icon ${to}/${names}.png)
  set(made ${${list}} ${icon})
  set(moves)
  if(EXISTS ${source}.moves)
    set(moves ${source}.moves)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${moves})
    file(READ ${moves} text)
    string(JSON count LENGTH "${text}" clips)
    foreach(number RANGE 1 ${count})
      math(EXPR index "${number} - 1")
      string(JSON clip MEMBER "${text}" clips ${index})
      list(APPEND names ${clip})
    endforeach()
  endif()
  # One look may be like any other.
  file(GLOB looks ${CMAKE_CURRENT_SOURCE_DIR}/*/*.teacher)

  cmake_path(RELATIVE_PATH to BASE_DIRECTORY ${PROJECT_BINARY_DIR} OUTPUT_VARIABLE folder)
  set(loose ${PROJECT_BINARY_DIR}/unpacked/${folder})
  set(outputs)
  foreach(name IN LISTS names)
    set(content ${loose}/${name}/${name}.glb ${loose}/${name}/${name}.xml)
    nimbra_pack(${to}/${name}.bundle ${loose}/${name} ${content})
    list(APPEND outputs ${content})
    list(APPEND made ${to}/${name}.bundle)
  endforeach()
  add_custom_command(
    OUTPUT ${outputs} ${icon}
    COMMAND nimbra-teacher ${source}.teacher ${icon} ${loose} ${moves}
    DEPENDS nimbra-teacher ${source}.teacher ${looks} ${moves}
    COMMENT "Sculpting a teacher of ${folder}"
    VERBATIM)
  set(${list} ${made} PARENT_SCOPE)
endfunction()

# nimbra_model(SOURCE MODEL [--icon PNG | --clip NAME]): the glTF file MODEL.
function(nimbra_model source model)
  set(outputs ${model} ${ARGN})
  list(FILTER outputs INCLUDE REGEX "\\.(glb|png)$")
  string(MD5 depfile ${model})
  set(depfile ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${depfile}.d)
  cmake_path(GET model STEM name)
  add_custom_command(
    OUTPUT ${outputs}
    COMMAND nimbra-model ${source} ${model} ${depfile} ${ARGN}
    DEPENDS nimbra-model ${source}
    DEPFILE ${depfile}
    COMMENT "Sculpting ${name}"
    VERBATIM)
endfunction()

# nimbra_model_bundle(SOURCE BUNDLE SCREEN OPTION...): a bundle of that model. SCREEN is the text of
# its main object, in which @name@ names the model.
function(nimbra_model_bundle source bundle screen)
  cmake_path(GET bundle STEM name)
  cmake_path(RELATIVE_PATH bundle BASE_DIRECTORY ${PROJECT_BINARY_DIR} OUTPUT_VARIABLE path)
  set(loose ${PROJECT_BINARY_DIR}/unpacked/${path})
  file(CONFIGURE OUTPUT ${loose}/${name}.xml CONTENT "${screen}\n" @ONLY)
  nimbra_model(${source} ${loose}/${name}.glb ${ARGN})
  nimbra_pack(${bundle} ${loose} ${loose}/${name}.glb ${loose}/${name}.xml)
endfunction()

# nimbra_toy(LIST SOURCE BUNDLE): the bundle with a word's 3D model. Its first light is the one that
# stays where it is while the child turns the model.
function(nimbra_toy list source bundle)
  nimbra_model_bundle(${source} ${bundle} [[<Object>
  <ModelInstance model="@name@"/>
  <Light name="Sun" rotation="32,28,0" intensity="0.36" layers="Model"/>
  <Light name="Room" kind="ambient" intensity="0.72" layers="Model"/>
</Object>]])
  set(${list} ${${list}} ${bundle} PARENT_SCOPE)
endfunction()

# nimbra_clips(LIST SOURCE TO): a bundle in TO for each clip that SOURCE itself defines.
function(nimbra_clips list source to)
  set(made ${${list}})
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${source})
  file(STRINGS ${source} rows REGEX "^clip ")
  foreach(row IN LISTS rows)
    string(REGEX REPLACE "^clip +([^ ]+).*" "\\1" name "${row}")
    nimbra_model_bundle(${source} ${to}/${name}.bundle [[<ModelAnimation clip="@name@"/>]] --clip ${name})
    list(APPEND made ${to}/${name}.bundle)
  endforeach()
  set(${list} ${made} PARENT_SCOPE)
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
    elseif(kind STREQUAL ".model")
      nimbra_model(${source} ${to}/${stem}.glb)
      list(APPEND made ${to}/${stem}.glb)
      continue()
    elseif(kind STREQUAL ".skin")
      nimbra_model_bundle(${source} ${to}/${stem}.bundle [[<ModelInstance model="@name@"/>]] --icon ${to}/${stem}.png)
      list(APPEND made ${to}/${stem}.bundle ${to}/${stem}.png)
      continue()
    elseif(kind STREQUAL ".clips")
      nimbra_clips(made ${source} ${to}/${folder})
      continue()
    elseif(kind STREQUAL ".face")
      set(outputs ${to}/${stem}.bytes)
      set(recipe COMMAND nimbra-say --face ${source} ${to}/${stem} DEPENDS nimbra-say)
    elseif(kind STREQUAL ".sound")
      set(outputs ${to}/${stem}.wav)
      nimbra_spoken(spoken ${to}/${stem})
      set(recipe COMMAND nimbra-sound ${source} ${outputs} ${spoken} BYPRODUCTS ${spoken}
                 DEPENDS nimbra-sound ${NIMBRA_RECORDINGS})
    elseif(kind STREQUAL ".poses")
      set(outputs ${to}/${stem}.json)
      file(STRINGS ${source} like REGEX "^like ")  # another's bones and picture
      if(NOT like)
        list(APPEND outputs ${to}/${stem}.atlas ${to}/${stem}.png)
      endif()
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
