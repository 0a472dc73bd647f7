#pragma once

#include <rovan/settings/SharedSettings.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxLocaleIntf.h>

class vxRovanIniParams;

/// All that the component needs to know when it starts. The host fills it, one value at a time or from an ini file.
class ROVAN_API vxRovanStartUpParams : public rovan::SharedSettings
{
public:
    /// Texts are in English.
    vxRovanStartUpParams() : vxRovanStartUpParams(misc::vxstring()) {}

    /// With texts from that library, which need not exist.
    explicit vxRovanStartUpParams(const misc::vxstring& resourceFileName);

    /// @throws as the setters
    explicit vxRovanStartUpParams(const vxRovanIniParams& params);

    // Who is moved from stays as he was.
    vxRovanStartUpParams(const vxRovanStartUpParams&) = default;
    vxRovanStartUpParams& operator=(const vxRovanStartUpParams&) = default;
    ~vxRovanStartUpParams() = default;

    /// @throws exceptions::vxRovanParameterException for a negative one; the old one then stays
    void SetTargetTolerance(const double& tolerance); // 0.1, the default, is in millimetres on every machine
    void SetSTLTolerance(const double& tolerance);

    /// @throws exceptions::vxRovanParameterException for a number without a meaning; the old one then stays
    void SetSimulationMetrics(vxSimulationMetrics metrics);

    /// What its locale says, or else a new locale with the texts of the resource file.
    [[nodiscard]] misc::vxAutoPointer<interact::vxLocaleIntf> GetLocalizationHandler() const;

    /// An empty one leaves the texts to the resource file.
    void SetLocalizationHandler(const misc::vxAutoPointer<interact::vxLocaleIntf>& locale) { m_locale = locale; }
    [[nodiscard]] bool HasCustomLocalizer() const noexcept { return !m_locale.IsNull(); }

    [[nodiscard]] bool IsCollControlEnabled() const
    {
        return GetCollisionDetectionParameters().IsCollisionControlEngineEnabled();
    }
    [[nodiscard]] bool IsCollisionColorEnabled() const
    {
        return GetCollisionDetectionParameters().IsCollisionColoringEnabled();
    }

    // Files, with their full paths

    void SetResourceFileName(const misc::vxstring& name) { Set(List().resources, {name, name}); }
    void SetVerifierFileName(const misc::vxstring& name) { Set(List().verifier, {name, name}); }
    void SetVerifierGUIFileName(const misc::vxstring& name) { Set(List().verifierGui, {name, name}); }
    void SetVerifierGUIResourceFileName(const misc::vxstring& name) { Set(List().verifierGuiResources, {name, name}); }
    void SetVerifierGUIIniFileName(const misc::vxstring& name) { Set(List().verifierGuiIniFile, {name, name}); }
    [[nodiscard]] const misc::vxstring& GetToolpathGraphicIniFileName() const noexcept { return m_toolpathIniFile; }
    void SetToolpathGraphicIniFileName(const misc::vxstring& name) { m_toolpathIniFile = name; }
    void SetDefKeyFileName(const misc::vxstring& name) { Set(List().defaultKeyFile, {name, name}); }
    void SetCrtKeyFileName(const misc::vxstring& name) { Set(List().currentKeyFile, {name, name}); }

    // Switches without a choice any more: setting them does nothing.
    [[nodiscard]] static constexpr bool GetVerifierActivate() noexcept { return true; }
    static constexpr void SetVerifierActivate(bool /*isActive*/) noexcept {}
    [[nodiscard]] static constexpr bool IsDynamicToolpathEnable() noexcept { return true; }
    static constexpr void SetDynamicToolpathEnable(bool /*isEnabled*/) noexcept {}

private:
    misc::vxstring m_toolpathIniFile;
    misc::vxAutoPointer<interact::vxLocaleIntf> m_locale; ///< the host's own
};
