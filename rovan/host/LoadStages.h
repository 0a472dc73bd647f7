#pragma once

#include <misc/core/vxstring.h>

#include <exception>

/// How far a call of the host has come. When it fails, the log says so, if it is to tell more (see
/// vxRovanUtilsForAutomation).
class [[nodiscard]] LoadStages
{
public:
    /// @param function of the facade
    /// @param shortName the standard output tells of each stage by this name, too; null for silence
    explicit LoadStages(const char16_t* function, const char* shortName = nullptr) noexcept
        : m_function(function), m_shortName(shortName)
    {
    }
    LoadStages(const LoadStages&) = delete;
    LoadStages& operator=(const LoadStages&) = delete;
    ~LoadStages();

    void Reach(int stage);

private:
    const char16_t* m_function;
    const char* m_shortName;
    int m_stage = 1;
    int m_exceptions = std::uncaught_exceptions();
};
