# Libav::headers: those of the libraries that write films. They are loaded by name when a film is wanted, never linked.
find_path(Libav_INCLUDE_DIR libavformat/avformat.h)
find_path(Libav_scale_INCLUDE_DIR libswscale/swscale.h)
mark_as_advanced(Libav_INCLUDE_DIR Libav_scale_INCLUDE_DIR)

include(FindPackageHandleStandardArgs)
find_package_handle_standard_args(Libav REQUIRED_VARS Libav_INCLUDE_DIR Libav_scale_INCLUDE_DIR)

if(Libav_FOUND AND NOT TARGET Libav::headers)
    add_library(Libav::headers INTERFACE IMPORTED)
    set_target_properties(Libav::headers PROPERTIES
        INTERFACE_INCLUDE_DIRECTORIES "${Libav_INCLUDE_DIR};${Libav_scale_INCLUDE_DIR}")
endif()
