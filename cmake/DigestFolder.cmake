# Lists what lies below FOLDER, each file with its digest, in the file LIST. That stays untouched
# while nothing has changed.
file(GLOB_RECURSE names RELATIVE ${FOLDER} ${FOLDER}/*)
set(rows)
foreach(name IN LISTS names)
  file(MD5 ${FOLDER}/${name} digest)
  string(APPEND rows "${digest} ${name}\n")
endforeach()
file(CONFIGURE OUTPUT ${LIST} CONTENT "${rows}" @ONLY)
