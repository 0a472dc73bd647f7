/*
 * Holds the current look, the initial look and the visibility of each part of a tool, in one array
 * indexed by the part. The named methods and GetPart reach the same entries, so a change through
 * one is seen through the other. A job's look replaces both the current and the initial one of a
 * part, while the part's own is stored beside them until ShowOwn puts it back. Visibility is
 * separate and is changed by none of this.
 */
#pragma once

#include <rovan/machine/model/RestorableAppearance.h>

#include <array>
#include <cstdint>
#include <optional>

namespace rovan
{

/// How the parts of a held tool are shown. GetPart serves those who treat all parts alike.
class ROVAN_API ToolPartDisplays
{
public:
    using Appearance = mmedia::vxAppearance;

    /// The numbers are those of part meshes, too.
    enum Part : std::uint32_t
    {
        // The values are indexes into the array of parts, from 0 for Cutting to 3 for Holder, so
        // they must stay without gaps.
        Cutting,
        NonCutting,
        Arbor,
        Holder
    };
    // Its size is also that of the array of parts. A new part has to be listed here, or its index
    // lies outside that array.
    static constexpr std::array AllParts = {Cutting, NonCutting, Arbor, Holder};

    struct Appearances
    {
        Appearance cutting{};
        Appearance nonCutting{};
        Appearance arbor{};
        Appearance holder{};
    };

    struct ROVAN_API Display : RestorableAppearance
    {
        bool isVisible = true;

        /// How the part looks as long as the job needs that. What the machine says of it stays.
        void ShowForJob(const Appearance& appearance);
        // Makes the stored look both the current and the initial one, then empties the store.
        // Without a stored look it does nothing, so a second call is harmless.
        void ShowOwn();

        /// What the machine says, whatever the part shows.
        [[nodiscard]] const Appearance& GetOwn() const noexcept { return own ? *own : GetInitial(); }

        // Filled by the first ShowForJob only; a second job look before ShowOwn doesn't overwrite
        // it. With grey as the initial look and red for the job, RestoreColors leads to red during
        // the job, and ShowOwn leads back to grey.
        std::optional<Appearance> own; ///< empty unless it is another one than the initial one
    };

    // These are the first appearances set, so they become the initial ones too. Later calls of the
    // setters change just the current look.
    explicit ToolPartDisplays(const Appearances& appearances)
    {
        SetCuttingPartAppearance(appearances.cutting);
        SetNonCuttingPartAppearance(appearances.nonCutting);
        SetArborPartAppearance(appearances.arbor);
        SetHolderPartAppearance(appearances.holder);
    }

    // A number outside the parts, such as 4, throws std::out_of_range here. The named methods use
    // fixed indexes and need no such check.
    [[nodiscard]] const Display& GetPart(Part part) const { return m_parts.at(part); }
    [[nodiscard]] Display& GetPart(Part part) { return m_parts.at(part); }

    [[nodiscard]] const Appearance& GetCuttingPartAppearance() const { return m_parts[Cutting].Get(); }
    void SetCuttingPartAppearance(const Appearance& appearance) { m_parts[Cutting].Set(appearance); }
    [[nodiscard]] const Appearance& GetCuttingPartInitialAppearance() const { return m_parts[Cutting].GetInitial(); }
    void SetCuttingPartInitialAppearance(const Appearance& appearance) { m_parts[Cutting].SetInitial(appearance); }
    void RestoreCuttingPartColor() { m_parts[Cutting].RestoreColors(); }
    [[nodiscard]] bool IsCuttingPartVisible() const { return m_parts[Cutting].isVisible; }
    void SetCuttingPartVisible(bool isVisible) { m_parts[Cutting].isVisible = isVisible; }

    [[nodiscard]] const Appearance& GetNonCuttingPartAppearance() const { return m_parts[NonCutting].Get(); }
    void SetNonCuttingPartAppearance(const Appearance& appearance) { m_parts[NonCutting].Set(appearance); }
    [[nodiscard]] const Appearance& GetNonCuttingPartInitialAppearance() const
    {
        return m_parts[NonCutting].GetInitial();
    }
    void SetNonCuttingPartInitialAppearance(const Appearance& appearance)
    {
        m_parts[NonCutting].SetInitial(appearance);
    }
    void RestoreNonCuttingPartColor() { m_parts[NonCutting].RestoreColors(); }
    [[nodiscard]] bool IsNonCuttingPartVisible() const { return m_parts[NonCutting].isVisible; }
    void SetNonCuttingPartVisible(bool isVisible) { m_parts[NonCutting].isVisible = isVisible; }

    [[nodiscard]] const Appearance& GetArborPartAppearance() const { return m_parts[Arbor].Get(); }
    void SetArborPartAppearance(const Appearance& appearance) { m_parts[Arbor].Set(appearance); }
    [[nodiscard]] const Appearance& GetArborPartInitialAppearance() const { return m_parts[Arbor].GetInitial(); }
    void SetArborPartInitialAppearance(const Appearance& appearance) { m_parts[Arbor].SetInitial(appearance); }
    void RestoreArborPartColor() { m_parts[Arbor].RestoreColors(); }
    [[nodiscard]] bool IsArborPartVisible() const { return m_parts[Arbor].isVisible; }
    void SetArborPartVisible(bool isVisible) { m_parts[Arbor].isVisible = isVisible; }

    [[nodiscard]] const Appearance& GetHolderPartAppearance() const { return m_parts[Holder].Get(); }
    void SetHolderPartAppearance(const Appearance& appearance) { m_parts[Holder].Set(appearance); }
    [[nodiscard]] const Appearance& GetHolderPartInitialAppearance() const { return m_parts[Holder].GetInitial(); }
    void SetHolderPartInitialAppearance(const Appearance& appearance) { m_parts[Holder].SetInitial(appearance); }
    void RestoreHolderPartColor() { m_parts[Holder].RestoreColors(); }
    [[nodiscard]] bool IsHolderPartVisible() const { return m_parts[Holder].isVisible; }
    void SetHolderPartVisible(bool isVisible) { m_parts[Holder].isVisible = isVisible; }

private:
    std::array<Display, AllParts.size()> m_parts;
};

} // namespace rovan
