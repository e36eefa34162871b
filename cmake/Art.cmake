# The target `art` renders every drawing of the content into content/.rendered/. A link is only another name of one.
file(GLOB_RECURSE drawings CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/content content/*.svg)
foreach(drawing ${drawings})
  set(source ${CMAKE_SOURCE_DIR}/content/${drawing})
  if(NOT IS_SYMLINK ${source})
    string(REGEX REPLACE "\\.svg$" "" target ${CMAKE_SOURCE_DIR}/content/.rendered/${drawing})
    add_custom_command(OUTPUT ${target}.256.png DEPENDS ${source} ${CMAKE_SOURCE_DIR}/tools/render-art.sh
      COMMAND ${CMAKE_SOURCE_DIR}/tools/render-art.sh ${source} ${target} COMMENT "Rendering ${drawing}" VERBATIM)
    list(APPEND rendered ${target}.256.png)
  endif()
endforeach()
add_custom_target(art DEPENDS ${rendered})
