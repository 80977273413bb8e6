# Puts the BUNDLES below FOLDER where their addresses point, and writes the mapping.json that leads
# there. A bundle's mapping path is its path from FOLDER; PREFIX is the address of FOLDER.
set(platforms ${FOLDER}/ab_android_file ${FOLDER}/ab_windows_file)
file(REMOVE_RECURSE ${platforms})

set(files "{}")
foreach(bundle IN LISTS BUNDLES)
  cmake_path(RELATIVE_PATH bundle BASE_DIRECTORY ${FOLDER} OUTPUT_VARIABLE path)
  cmake_path(GET path PARENT_PATH inner)
  file(MD5 ${bundle} digest)
  foreach(platform IN LISTS platforms)
    file(COPY ${bundle} DESTINATION ${platform}/${digest}/${inner})
  endforeach()
  string(JSON files SET "${files}" ${path}
         "{\"md5\": {\"android\": \"${digest}\", \"standalonewindows\": \"${digest}\"}}")
endforeach()

string(JSON mapping SET "{\"Version\": \"1\", \"Prefix\": \"${PREFIX}\"}" Files "${files}")
file(WRITE ${FOLDER}/mapping.json "${mapping}\n")
