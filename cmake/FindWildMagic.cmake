# WildMagic::Mathematics, as Debian builds it. Its headers are included as <libwildmagic/...>.
find_path(WildMagic_INCLUDE_DIR libwildmagic/Wm5ConvexHull3.h)
find_library(WildMagic_LIBRARY Wm5Mathematics)
find_library(WildMagic_CORE_LIBRARY Wm5Core)
mark_as_advanced(WildMagic_INCLUDE_DIR WildMagic_LIBRARY WildMagic_CORE_LIBRARY)

include(FindPackageHandleStandardArgs)
find_package_handle_standard_args(WildMagic
    REQUIRED_VARS WildMagic_LIBRARY WildMagic_CORE_LIBRARY WildMagic_INCLUDE_DIR)

if(WildMagic_FOUND AND NOT TARGET WildMagic::Mathematics)
    add_library(WildMagic::Mathematics UNKNOWN IMPORTED)
    set_target_properties(WildMagic::Mathematics PROPERTIES
        IMPORTED_LOCATION "${WildMagic_LIBRARY}"
        INTERFACE_INCLUDE_DIRECTORIES "${WildMagic_INCLUDE_DIR}"
        INTERFACE_LINK_LIBRARIES "${WildMagic_CORE_LIBRARY}")
endif()
