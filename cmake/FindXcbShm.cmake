# XcbShm::XcbShm, the memory that a program shares with the X11 server.
find_path(XcbShm_INCLUDE_DIR xcb/shm.h)
find_library(XcbShm_LIBRARY xcb-shm)
mark_as_advanced(XcbShm_INCLUDE_DIR XcbShm_LIBRARY)

include(FindPackageHandleStandardArgs)
find_package_handle_standard_args(XcbShm REQUIRED_VARS XcbShm_LIBRARY XcbShm_INCLUDE_DIR)

if(XcbShm_FOUND AND NOT TARGET XcbShm::XcbShm)
    add_library(XcbShm::XcbShm UNKNOWN IMPORTED)
    set_target_properties(XcbShm::XcbShm PROPERTIES
        IMPORTED_LOCATION "${XcbShm_LIBRARY}"
        INTERFACE_INCLUDE_DIRECTORIES "${XcbShm_INCLUDE_DIR}")
endif()
