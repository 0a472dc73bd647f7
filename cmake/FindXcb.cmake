# Xcb::shm and the like: the extensions of X11 that COMPONENTS names, as programs ask the server for them.
include(FindPackageHandleStandardArgs)

foreach(extension IN LISTS Xcb_FIND_COMPONENTS)
    find_path(Xcb_${extension}_INCLUDE_DIR xcb/${extension}.h)
    find_library(Xcb_${extension}_LIBRARY xcb-${extension})
    mark_as_advanced(Xcb_${extension}_INCLUDE_DIR Xcb_${extension}_LIBRARY)
    if(Xcb_${extension}_INCLUDE_DIR AND Xcb_${extension}_LIBRARY)
        set(Xcb_${extension}_FOUND TRUE)
    endif()
endforeach()
find_package_handle_standard_args(Xcb HANDLE_COMPONENTS)

foreach(extension IN LISTS Xcb_FIND_COMPONENTS)
    if(Xcb_${extension}_FOUND AND NOT TARGET Xcb::${extension})
        add_library(Xcb::${extension} UNKNOWN IMPORTED)
        set_target_properties(Xcb::${extension} PROPERTIES
            IMPORTED_LOCATION "${Xcb_${extension}_LIBRARY}"
            INTERFACE_INCLUDE_DIRECTORIES "${Xcb_${extension}_INCLUDE_DIR}")
    endif()
endforeach()
