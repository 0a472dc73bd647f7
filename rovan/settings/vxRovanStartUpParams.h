#pragma once

#include <rovan/settings/SharedSettings.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxLocaleIntf.h>

class vxRovanIniParams;

/// All that the component needs to know when it starts. The host fills it, one value at a time or from an ini file.
class ROVAN_API vxRovanStartUpParams : public rovan::SharedSettings
{
public:
    /// With texts in English.
    vxRovanStartUpParams() : vxRovanStartUpParams(misc::vxstring()) {}

    /// With texts from that library, which need not exist.
    explicit vxRovanStartUpParams(const misc::vxstring& resourceFileName);

    /// @throws as the setters
    explicit vxRovanStartUpParams(const vxRovanIniParams& params);

    /// @throws exceptions::vxRovanParameterException for a negative one; the old one then stays
    void SetTargetTolerance(const double& tolerance);
    void SetSTLTolerance(const double& tolerance);

    /// @throws exceptions::vxRovanParameterException for a number without a meaning; the old one then stays
    void SetSimulationMetrics(vxSimulationMetrics metrics);

    /// What its locale says, or else a new locale with the texts of the resource file.
    [[nodiscard]] misc::vxAutoPointer<interact::vxLocaleIntf> GetLocalizationHandler() const;

    /// An empty one leaves the texts to the resource file.
    void SetLocalizationHandler(const misc::vxAutoPointer<interact::vxLocaleIntf>& locale) { m_locale = locale; }
    [[nodiscard]] bool HasCustomLocalizer() const noexcept { return !m_locale.IsNull(); }

    [[nodiscard]] bool IsCollControlEnabled() const noexcept
    {
        return GetCollisionDetectionParameters().IsCollisionControlEngineEnabled();
    }
    [[nodiscard]] bool IsCollisionColorEnabled() const noexcept
    {
        return GetCollisionDetectionParameters().IsCollisionColoringEnabled();
    }

    // Files

    [[nodiscard]] const misc::vxstring& GetResourceFileName() const noexcept { return m_resources; }
    void SetResourceFileName(const misc::vxstring& name) { m_resources = name; }
    [[nodiscard]] const misc::vxstring& GetVerifierFileName() const noexcept { return m_verifier; }
    void SetVerifierFileName(const misc::vxstring& name) { m_verifier = name; }
    [[nodiscard]] const misc::vxstring& GetVerifierGUIFileName() const noexcept { return m_verifierGui; }
    void SetVerifierGUIFileName(const misc::vxstring& name) { m_verifierGui = name; }
    [[nodiscard]] const misc::vxstring& GetVerifierGUIResourceFileName() const noexcept
    {
        return m_verifierGuiResources;
    }
    void SetVerifierGUIResourceFileName(const misc::vxstring& name) { m_verifierGuiResources = name; }
    [[nodiscard]] const misc::vxstring& GetVerifierGUIIniFileName() const noexcept { return m_verifierGuiIniFile; }
    void SetVerifierGUIIniFileName(const misc::vxstring& name) { m_verifierGuiIniFile = name; }
    [[nodiscard]] const misc::vxstring& GetToolpathGraphicIniFileName() const noexcept { return m_toolpathIniFile; }
    void SetToolpathGraphicIniFileName(const misc::vxstring& name) { m_toolpathIniFile = name; }
    [[nodiscard]] const misc::vxstring& GetDefKeyFileName() const noexcept { return m_defaultKeyFile; }
    void SetDefKeyFileName(const misc::vxstring& name) { m_defaultKeyFile = name; }
    [[nodiscard]] const misc::vxstring& GetCrtKeyFileName() const noexcept { return m_currentKeyFile; }
    void SetCrtKeyFileName(const misc::vxstring& name) { m_currentKeyFile = name; }

    // Switches without a choice any more: setting them does nothing.
    [[nodiscard]] static constexpr bool GetVerifierActivate() noexcept { return true; }
    static constexpr void SetVerifierActivate(bool /*isActive*/) noexcept {}
    [[nodiscard]] static constexpr bool IsDynamicToolpathEnable() noexcept { return true; }
    static constexpr void SetDynamicToolpathEnable(bool /*isEnabled*/) noexcept {}

private:
    misc::vxstring m_resources;
    misc::vxstring m_verifier;
    misc::vxstring m_verifierGui;
    misc::vxstring m_verifierGuiResources;
    misc::vxstring m_verifierGuiIniFile;
    misc::vxstring m_toolpathIniFile;
    misc::vxstring m_defaultKeyFile;
    misc::vxstring m_currentKeyFile;
    misc::vxAutoPointer<interact::vxLocaleIntf> m_locale; ///< the host's own
};
