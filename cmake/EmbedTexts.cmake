# Writes the C++ source that holds the files of TEXTS (UTF-8) as UTF-16 literals.
# Their content is only ever replaced in, never taken for a list: it may hold semicolons and brackets.

list(LENGTH TEXTS count)
set(entries "")
foreach(file IN LISTS TEXTS)
    get_filename_component(name "${file}" NAME_WLE)
    file(READ "${file}" text)
    string(REPLACE "\r" "" text "${text}")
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
