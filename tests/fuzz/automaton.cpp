/*
 * Builds an automaton from the fuzzer's bytes and feeds it what is left of them, once sparse and
 * once not. A vxException ends a run quietly; other failures reach the fuzzer.
 */
#include <misc/automata/vxFunctionalAsciiFSM.h>
#include <misc/core/vxException.h>

#include <sstream>

namespace
{

/// What follows the description is the text that the automaton reads.
void Run(const std::string& bytes, bool isSparse)
{
    std::istringstream stream(bytes);
    try
    {
        misc::vxFunctionalAsciiFSM automaton(stream, isSparse, [](misc::vxFunctionalAsciiFSM&) {});
        // The cast keeps bytes from 128 up positive where char is signed.
        for (char symbol = 0; stream.get(symbol);)
            automaton.ProcessSymbol(static_cast<unsigned char>(symbol));
    }
    catch (const misc::vxException&)
    {
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    Run(bytes, true);
    Run(bytes, false);
    return 0;
}
