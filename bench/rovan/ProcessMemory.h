#pragma once

#include <fstream>
#include <string>

/// Of the whole process, in bytes: "VmRSS" now, "VmHWM" at the highest since ForgetPeak.
inline double GetMemory(const std::string& which)
{
    std::ifstream status("/proc/self/status");
    for (std::string name; status >> name; status.ignore(1000, '\n'))
        if (double kilobytes = 0; name == which + ":" && status >> kilobytes)
            return kilobytes * 1024;
    return 0;
}

inline void ForgetPeak()
{
    std::ofstream("/proc/self/clear_refs") << "5";
}
