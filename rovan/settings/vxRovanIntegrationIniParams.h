#pragma once

#include <misc/core/vxstring.h>

#include <post/vxQDLParam.h>

class IniFileUpdate;

/// What a host's own user interface keeps in an ini file. The component only stores it.
class ROVAN_API vxRovanIntegrationIniParams
{
public:
    /// Modes have the numbers 0 to 2. What they mean is up to the host.
    enum GenerateStockMode : std::int32_t
    {
    };

    /// @throws as Read
    explicit vxRovanIntegrationIniParams(const misc::vxstring& iniFileName);

    /// What the file lacks stays as it is; only the tolerance and the mode then become 0.
    /// @throws misc::vxmiscException NoNumberInText for a tolerance that is no number; some settings then keep
    /// their values
    void Read();

    /// Leaves all else in the file alone. The log tells when something could not be written.
    void Write() const;

    /// The section of the machine limits.
    [[nodiscard]] static misc::vxstring GetPostSettingsKey() { return u"postSettings"; }

    [[nodiscard]] const post::vxQDLParam::MachineLimits& GetMachineLimits() const noexcept { return m_machineLimits; }
    void SetMachineLimits(post::vxQDLParam::MachineLimits limits) noexcept { m_machineLimits = limits; }
    [[nodiscard]] bool GetWndstyle() const noexcept { return m_windowStyle; }
    void SetWndstyle(bool style) noexcept { m_windowStyle = style; }

    [[nodiscard]] const misc::vxstring& GetReportfile() const noexcept { return m_reportFile; }
    void SetReportfile(const misc::vxstring& name) { m_reportFile = name; }
    [[nodiscard]] bool IsReportFileNotOnTop() const noexcept { return m_reportNotOnTop; }
    void SetReportFileNotOnTop(bool isNotOnTop) noexcept { m_reportNotOnTop = isNotOnTop; }
    [[nodiscard]] const misc::vxstring& GetJobSetupFile() const noexcept { return m_jobSetupFile; }
    void SetJobSetupFile(const misc::vxstring& name) { m_jobSetupFile = name; }

    [[nodiscard]] const misc::vxstring& GetSaveStockFile() const noexcept { return m_stockFile; }
    void SetSaveStockFile(const misc::vxstring& name) { m_stockFile = name; }
    [[nodiscard]] float GetSaveStockTolerance() const noexcept { return m_stockTolerance; }
    void SetSaveStockTolerance(float tolerance) noexcept { m_stockTolerance = tolerance; }
    [[nodiscard]] GenerateStockMode GetGenerateStockMode() const noexcept { return m_stockMode; }
    void SetGenerateStockMode(GenerateStockMode mode) noexcept { m_stockMode = mode; }

private:
    void Write(IniFileUpdate& file) const;

    misc::vxstring m_iniFileName;
    post::vxQDLParam::MachineLimits m_machineLimits = post::vxQDLParam::AllLimits;
    bool m_windowStyle = false;
    misc::vxstring m_reportFile;
    misc::vxstring m_jobSetupFile;
    misc::vxstring m_stockFile;
    float m_stockTolerance = 0;
    GenerateStockMode m_stockMode{};
    bool m_reportNotOnTop = false;
};
