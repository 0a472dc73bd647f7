#pragma once

#include <rovan/verification/TargetGroup.h>
#include <rovan/verification/VerifiedSimulation.h>

#include <verifierutil/vxvPrecisionAutoAdjuster.h>

#include <memory>

namespace rovan
{

class vxRovanVerificationPrecisionSheetFeeder;

/// Has a stock kept in finer cells where the job allows it, and tells the user about that in the picture.
///
/// The job is looked at once, when the adjuster is made. It serves any number of starts:
///
///     verifier.SetPrecision(adjuster.AdjustPrecision(verifier.GetPrecision(), verifier.GetWorkpieceModel() == 3));
class vxRovanVerificationPrecisionAutoAdjuster
{
public:
    using Mesh = TargetGroup::Mesh;

    /// @param simulation lives longer
    /// @param group names the stock and the part that is made of it
    /// @param stock the uncut one; may be null
    /// @param iniFile of the verifier's user interface; empty for the one beside the program
    /// @param section 0, or the number of one of its own that this stock has in the file
    /// @throws vxmiscException NoNumberInText when a setting is no number
    vxRovanVerificationPrecisionAutoAdjuster(VerifiedSimulation& simulation, const TargetGroup& group,
                                             const Mesh& stock, const misc::vxstring& iniFile, std::uint32_t section);
    vxRovanVerificationPrecisionAutoAdjuster(const vxRovanVerificationPrecisionAutoAdjuster&) = delete;
    vxRovanVerificationPrecisionAutoAdjuster& operator=(const vxRovanVerificationPrecisionAutoAdjuster&) = delete;
    ~vxRovanVerificationPrecisionAutoAdjuster();

    /// @param chosen by the host; empty for the one beside the program
    [[nodiscard]] static misc::vxstring GetIniFile(const misc::vxstring& chosen);

    /// Whether the job is suitable.
    [[nodiscard]] bool CanAdjust() const noexcept;

    /// The size that the cells are to have. One that this has given before is not divided again.
    /// @param precision as the verifier has it now; 0 when nobody has set it
    /// @param isWanted else the size stays as the host has set it
    [[nodiscard]] float AdjustPrecision(float precision, bool isWanted);

    /// What the host has set, when this is the size that the cells have now; 0 when nobody has.
    [[nodiscard]] float GetChosenPrecision(float precision) const noexcept
    {
        return precision == m_adjustment.after ? m_adjustment.before : precision;
    }

    /// Whether the sheet may be seen, if the settings ask for one. The stock shows it as long as it is cut.
    void ShowInfoSheet(bool shows);

private:
    using Adjuster = VerifierUtil::vxvPrecisionAutoAdjuster;

    /// The size of the cells, as the host has set it and as this has.
    struct Adjustment
    {
        float before = 0;
        float after = 0;
    };

    bool ReadSettings(const misc::vxstring& iniFile, std::uint32_t section);
    [[nodiscard]] float ComputeFactor();

    VerifiedSimulation& m_simulation;
    const misc::vxstring m_stockName;
    const misc::vxstring m_workpieceName;
    const Mesh m_stock;
    Adjuster m_adjuster;
    Adjuster::vxAdjustmentInfo m_info;
    Adjustment m_adjustment;
    std::unique_ptr<vxRovanVerificationPrecisionSheetFeeder> m_sheet; ///< null unless the settings ask for it
};

} // namespace rovan
