# Everything below assets/ becomes bundles: one packed file each, beside the program in package/AssetBundles/Android/.
#
# A folder is one bundle of its name. Its bundle.txt can say otherwise, a line each:
#   each KVRItem_*       a bundle for everything right below the folder, file or folder, called like it (*)
#   first NAME           the main asset; without this line it is the first one in order
#   file PATH            adds a file of this machine, such as a font
#
# Changing one file packs one bundle. Drawings (*.svg) are baked first; what was baked before, in whatever work tree,
# comes from a cache.

set(ASSETS ${CMAKE_SOURCE_DIR}/assets)
set(PACKAGE ${CMAKE_BINARY_DIR}/package)
set(BUNDLES ${PACKAGE}/AssetBundles/Android)
set(LISTS ${CMAKE_BINARY_DIR}/lists)
set(BUNDLE_LIST "")

# Just what reads and writes files, so that bundles are not packed again at each change of the engine.
add_executable(pack tools/pack/main.cpp tools/pack/atlas.cpp src/engine/assets/archive.cpp src/engine/assets/sheet.cpp
    src/engine/audio/samples.cpp src/engine/base/log.cpp src/engine/data/json.cpp src/engine/render/picture.cpp
    src/engine/render/shelves.cpp)
target_include_directories(pack PRIVATE src tools/pack)
target_link_libraries(pack PRIVATE PkgConfig::LIBS PNG::PNG Boost::headers)
fast_to_build(pack)

file(GLOB BAKING CONFIGURE_DEPENDS tools/art/*.py assets/art/parts/*.svg)

# Puts NAME=FILE for the packer into `argument` and what it is made from into `source`.
function(asset file)
    cmake_path(RELATIVE_PATH file BASE_DIRECTORY ${ASSETS} OUTPUT_VARIABLE name)
    if(name MATCHES "^\\.\\.")
        cmake_path(GET file FILENAME name)
    endif()
    cmake_path(REMOVE_EXTENSION name LAST_ONLY)
    set(source ${file})
    if(file MATCHES "\\.svg$")
        set(baked ${CMAKE_BINARY_DIR}/baked/${name})
        set(source ${baked}/sprites.json)
        add_custom_command(OUTPUT ${source} COMMAND ${CMAKE_SOURCE_DIR}/tools/bake ${file} ${baked}
            DEPENDS ${file} ${BAKING} ${CMAKE_SOURCE_DIR}/tools/bake COMMENT "Baking ${name}" VERBATIM)
        set(file ${baked})
    endif()
    set(argument "${name}=${file}" PARENT_SCOPE)
    set(source ${source} PARENT_SCOPE)
endfunction()

function(bundle name)
    string(TOLOWER ${name} name)
    if(name IN_LIST BUNDLE_LIST)
        message(FATAL_ERROR "Two bundles are called ${name}")
    endif()
    set(arguments "")
    set(sources "")
    foreach(file IN LISTS ARGN)
        asset(${file})
        list(APPEND arguments ${argument})
        list(APPEND sources ${source})
    endforeach()
    add_custom_command(OUTPUT ${BUNDLES}/${name}.kvr ${LISTS}/${name}.txt
        COMMAND pack ${BUNDLES}/${name}.kvr ${LISTS}/${name}.txt ${arguments}
        DEPENDS ${sources} pack COMMENT "Packing ${name}" VERBATIM)
    set(BUNDLE_LIST ${BUNDLE_LIST} ${name} PARENT_SCOPE)
endfunction()

file(GLOB folders CONFIGURE_DEPENDS LIST_DIRECTORIES true ${ASSETS}/*)
foreach(folder IN LISTS folders)
    if(NOT IS_DIRECTORY ${folder})
        continue()
    endif()
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${folder}/*)
    list(FILTER files EXCLUDE REGEX "\\.md$|/bundle\\.txt$|/art/parts/|/\\.")
    cmake_path(GET folder FILENAME name)
    set(each "")
    if(EXISTS ${folder}/bundle.txt)
        set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${folder}/bundle.txt)
        file(STRINGS ${folder}/bundle.txt lines)
        set(number 0)
        foreach(line IN LISTS lines)
            math(EXPR number "${number} + 1")
            string(REGEX MATCH "^([a-z]+) (.+)$" words "${line}")
            set(word "${CMAKE_MATCH_1}")
            set(value "${CMAKE_MATCH_2}")
            if(word STREQUAL "each" AND value MATCHES "\\*")
                set(each ${value})
            elseif(word STREQUAL "file" AND EXISTS ${value})
                list(APPEND files ${value})
            elseif(word STREQUAL "first" AND EXISTS ${folder}/${value})
                list(REMOVE_ITEM files ${folder}/${value})
                list(PREPEND files ${folder}/${value})
            else()
                message(FATAL_ERROR "${folder}/bundle.txt:${number}: can't be followed: ${line}")
            endif()
        endforeach()
    endif()
    if(NOT each)
        if(files)
            bundle(${name} ${files})
        endif()
        continue()
    endif()
    set(parts "")
    foreach(file IN LISTS files)
        cmake_path(RELATIVE_PATH file BASE_DIRECTORY ${folder} OUTPUT_VARIABLE part)
        string(REGEX REPLACE "/.*|\\.[^.]*$" "" part ${part})
        list(APPEND parts ${part})
        list(APPEND files_of_${part} ${file})
    endforeach()
    list(REMOVE_DUPLICATES parts)
    foreach(part IN LISTS parts)
        string(REPLACE "*" ${part} name ${each})
        bundle(${name} ${files_of_${part}})
        unset(files_of_${part})
    endforeach()
endforeach()

# Scenes for those who make the game are templates too: ./play --scene gallery
file(GLOB gallery CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/gallery/*.xml)
if(gallery)
    bundle(gallery ${gallery})
endif()

# The game can't list its package, so it is told what is there.
list(TRANSFORM BUNDLE_LIST REPLACE "(.+)" "${LISTS}/\\1.txt" OUTPUT_VARIABLE lists)
list(TRANSFORM BUNDLE_LIST REPLACE "(.+)" "${BUNDLES}/\\1.kvr" OUTPUT_VARIABLE bundles)
add_custom_command(OUTPUT ${PACKAGE}/manifest.txt COMMAND ${CMAKE_COMMAND} -E cat ${lists} > ${PACKAGE}/manifest.txt
    DEPENDS ${lists} COMMENT "Listing the package" VERBATIM)
add_custom_target(assets ALL DEPENDS ${bundles} ${PACKAGE}/manifest.txt)
