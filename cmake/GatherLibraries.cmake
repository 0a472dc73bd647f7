# Puts into FOLDER what a program needs there to start elsewhere: the libraries of this system that a desktop may lack, a
# font, and a link to the component, NAME, which lies in the folder above.
cmake_minimum_required(VERSION 3.25)

# These belong to the C library, to X11 or to the driver of the graphics card, and must be those of the system.
set(of_desktop "^(ld-linux|lib(c|m|dl|rt|pthread|EGL|GL|GLX|GLdispatch|X11|xcb|Xau|Xdmcp|bsd|md)\\.so)")
set(CMAKE_GET_RUNTIME_DEPENDENCIES_PLATFORM "linux+elf")
file(GET_RUNTIME_DEPENDENCIES
    LIBRARIES "${COMPONENT}"
    RESOLVED_DEPENDENCIES_VAR needed
    PRE_EXCLUDE_REGEXES "${of_desktop}")
foreach(library IN LISTS needed)
    get_filename_component(name "${library}" NAME)
    file(REAL_PATH "${library}" library)
    file(COPY_FILE "${library}" "${FOLDER}/${name}" ONLY_IF_DIFFERENT)
endforeach()
file(CREATE_LINK "../${NAME}" "${FOLDER}/${NAME}" SYMBOLIC)
find_file(font DejaVuSans.ttf PATHS /usr/share/fonts /usr/local/share/fonts PATH_SUFFIXES truetype/dejavu dejavu
    dejavu-sans-fonts TTF NO_CACHE)
if(font)
    file(COPY "${font}" DESTINATION "${FOLDER}/fonts")
endif()
