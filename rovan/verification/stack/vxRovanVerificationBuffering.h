#pragma once

#include <engines/verifier/vxKervaDecorator.h>

#include <cadcam/curves/vx3dPolyLine.h>

#include <optional>

/// Joins the short cuts into which the simulation divides a straight move, and keeps repeated settings from the
/// verifier.
///
/// At most one cut is held back, and it goes on before anything else does. So the verifier hears all in the order in
/// which it came, and everything that it can be asked is up to date. Contacts on a joined cut are recorded at its end,
/// which lies in the same move.
class vxRovanVerificationBuffering final : public vxKervaDecorator
{
public:
    using vxKervaDecorator::vxKervaDecorator;

    void SetCurrentTool(std::uint64_t index) override;
    void SetRapidMode(bool isRapid) override;
    void SetFeed(float feed) override;
    void SetSpindleSpeed(float speed) override;
    void SetMoveComment(const misc::vxstring& comment) override;
    void SetCutTag(double tag) override { m_tag = tag; }

    /// What the verifier refuses is refused here, as long as that depends on the settings. A place that it refuses may
    /// be so by one of the next calls, ExecuteCuts at the latest.
    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override;

    [[nodiscard]] bool CanCutsWait() override;
    [[nodiscard]] bool ExecuteCutsAside() override;
    Preparation PreparePicture() override;
    void BeginPieces() override;
    bool EndPieces(bool areKept) override;
    void StopCutting() override;
    void ResetCutState(std::int32_t value) override;

private:
    struct Run
    {
        vxRigidFrame from;
        vxRigidFrame to;
        double tag;
        cadcam::vx3dPolyLine<float> places; ///< that the joined cuts lead to
    };

    /// As the verifier has them, unless they aren't known.
    struct Settings
    {
        std::optional<std::uint64_t> tool;
        std::optional<bool> isRapid;
        std::optional<float> feed;
        std::optional<float> spindleSpeed;
        std::optional<misc::vxstring> comment;
        bool allowCuts = false; ///< the verifier has taken one since they changed
    };

    template <class T, class Argument>
    void Set(std::optional<T> Settings::* setting, const T& value, void (vxRovanVerifier::*set)(Argument));

    void BeforePassingOn() override;
    [[nodiscard]] bool Join(const vxRigidFrame& from, const vxRigidFrame& to);
    void PassOnRun();

    std::optional<Run> m_run;
    Settings m_settings;
    double m_tag = 0;
};
