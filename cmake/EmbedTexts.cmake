# Writes the C++ source that holds the files of TEXTS (UTF-8) as UTF-16 literals, and the header CODES with the numbers
# of the messages that have a name there: 175 NoFile "File does not exist: " becomes codes::NoFile.
# Their content is only ever replaced in, never taken for a list: it may hold semicolons and brackets.

list(LENGTH TEXTS count)
set(entries "")
set(codes "")
set(named "\n([0-9]+) ([A-Z][A-Za-z0-9]*) ")
foreach(file IN LISTS TEXTS)
    get_filename_component(name "${file}" NAME_WLE)
    file(READ "${file}" text)
    string(REPLACE "\r" "" text "${text}")
    string(REGEX MATCHALL "${named}" numbers "${text}")
    if(numbers)
        string(REGEX REPLACE "${named}" "inline constexpr std::uint32_t \\2 = \\1;\n" numbers "${numbers}")
        string(REPLACE ";\n;" ";\n" numbers "${numbers}")
        if(name STREQUAL "ErrorMessages")
            string(APPEND codes "namespace codes\n{\n${numbers}}\n\n")
        else()
            string(APPEND codes "namespace codes::${name}\n{\n${numbers}}\n\n")
        endif()
    endif()
    string(REGEX REPLACE "${named}" "\n\\1 " text "${text}")
    string(REPLACE "\\" "\\\\" text "${text}")
    string(REPLACE "\"" "\\\"" text "${text}")
    string(REPLACE "?" "\\?" text "${text}") # no trigraphs
    string(REPLACE "\n" "\\n\"\n     u\"" text "${text}")
    string(APPEND entries "    {u\"${name}\"sv,\n     u\"${text}\"sv},\n")
endforeach()

file(WRITE "${OUTPUT}" "#include <misc/messages/BuiltInTexts.h>

#include <array>

using namespace std::string_view_literals;

namespace
{
constexpr std::array<misc::BuiltInTextFile, ${count}> files{{
${entries}}};
}

std::span<const misc::BuiltInTextFile> misc::GetBuiltInTextFiles()
{
    return files;
}
")

set(codes "#pragma once

#include <cstdint>

/// The numbers of errors, by the names that stand beside their texts in misc/messages/texts/ErrorMessages.txt. Those of
/// other texts lie in namespaces named after their files.
${codes}")
set(old "")
if(EXISTS "${CODES}")
    file(READ "${CODES}" old)
endif()
if(NOT old STREQUAL codes) # a changed text alone compiles nothing anew
    file(WRITE "${CODES}" "${codes}")
endif()
