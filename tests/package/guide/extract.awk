# Takes the C++ out of docs/hosts.md: the first example is a whole program, each other one becomes a function. What needs
# another library is left out.
# usage: awk -v folder=... -f extract.awk docs/hosts.md

function write_block(    i) {
    if (block ~ /g_unix_fd_add_full|QSocketNotifier/)
        return
    if (count++ == 0) {
        printf "%s", block > (folder "/program.cpp")
        return
    }
    examples = examples includes
    if (block ~ /extern "C"/)
        examples = examples block
    else
        functions = functions "void Example" count "(vxRovanFacade& simulation, vxRovanStartUpParams& settings)\n{\n" \
            "static_cast<void>(simulation);\nstatic_cast<void>(settings);\n" block "}\n"
}

/^```/ {
    if (inside)
        write_block()
    inside = !inside && $0 == "```cpp"
    block = includes = ""
    next
}
inside && count > 0 && /^#include/ { includes = includes $0 "\n"; next }
inside { block = block $0 "\n" }
END { printf "%s%s", examples, functions > (folder "/examples.cpp") }
