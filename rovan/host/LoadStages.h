#pragma once

#include <misc/core/vxstring.h>

#include <exception>

/// How far a call of the host has come. When it fails, the log says so, if it is to tell more (see
/// vxRovanUtilsForAutomation).
class [[nodiscard]] LoadStages
{
public:
    /// @param function of the facade
    explicit LoadStages(const char16_t* function) noexcept : m_function(function) {}
    LoadStages(const LoadStages&) = delete;
    LoadStages& operator=(const LoadStages&) = delete;
    ~LoadStages();

    void Reach(int stage) noexcept { m_stage = stage; }

private:
    const char16_t* m_function;
    int m_stage = 1;
    int m_exceptions = std::uncaught_exceptions();
};
