# librovan.so with all of the component in it, and the package by which a host finds it: find_package(rovan),
# rovan::rovan.

include(CMakePackageConfigHelpers)
include(GNUInstallDirs)

# All objects of these, because classes that nothing in the library uses are there for hosts. Linked as objects they come
# once, whatever the order; the libraries themselves only bring what they depend on.
set(parts rovan_component rovan_jobsetup rovan_simulation rovan_verifier rovan_collision rovan_post rovan_verifierutil rovan_video
    rovan_mmedia rovan_cadcam rovan_misc rovan_platform)

add_library(rovan SHARED)
add_library(rovan::rovan ALIAS rovan)
foreach(part IN LISTS parts)
    target_sources(rovan PRIVATE "$<TARGET_OBJECTS:${part}>")
endforeach()
target_link_libraries(rovan PRIVATE ${parts})
set_target_properties(rovan PROPERTIES
    LINKER_LANGUAGE CXX
    LINK_DEPENDS "${PROJECT_SOURCE_DIR}/cmake/exports.map"
    VERSION "${PROJECT_VERSION}"
    SOVERSION "${PROJECT_VERSION_MAJOR}.${PROJECT_VERSION_MINOR}") # before 1.0 each minor version may change classes
# Its threads and its process-wide objects outlive a host's dlclose.
target_link_options(rovan PRIVATE -Wl,-z,nodelete "-Wl,--version-script=${PROJECT_SOURCE_DIR}/cmake/exports.map")
target_compile_features(rovan INTERFACE cxx_std_20)

set(headers "${CMAKE_INSTALL_INCLUDEDIR}/rovan")
set(package "${CMAKE_INSTALL_LIBDIR}/cmake/rovan")
install(TARGETS rovan EXPORT rovan LIBRARY DESTINATION "${CMAKE_INSTALL_LIBDIR}" INCLUDES DESTINATION "${headers}")
install(EXPORT rovan NAMESPACE rovan:: FILE rovanConfig.cmake DESTINATION "${package}")
write_basic_package_version_file("${PROJECT_BINARY_DIR}/rovanConfigVersion.cmake" COMPATIBILITY SameMinorVersion)
install(FILES "${PROJECT_BINARY_DIR}/rovanConfigVersion.cmake" DESTINATION "${package}")

# Which headers those are is found out when they are installed: they change more often than this is configured.
install(CODE "
    set(SOURCES \"${PROJECT_SOURCE_DIR}\")
    set(DESTINATION \"\${CMAKE_INSTALL_PREFIX}/${headers}\")
    include(\"${PROJECT_SOURCE_DIR}/cmake/InstallHeaders.cmake\")")
