#pragma once

#include <misc/core/vxColor.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <utility>
#include <vector>

namespace tpgraphic
{

/// Which colours stand for which values when a toolpath is coloured by something: its tools, its feed, an axis.
///
/// Each value is a text, in the form of its draw mode: a whole number, a number with six decimals, or a name. Values
/// that come in are put into that form.
class ROVAN_API vxToolpathColorScheme
{
public:
    /// By what a toolpath can be coloured. Names as hosts know them.
    enum ToolpathDrawModes : std::int32_t
    {
        None,
        Toolnumber,
        Operationnumber,
        OperationHighlight,
        Toolpathsequence,
        FirstRotaryAxis,
        SecondRotaryAxis,
        FirstRotaryAxisValueChange,
        SecondRotaryAxisValueChange,
        FirstRotaryAxisReversal,
        SecondRotaryAxisReversal,
        FirstRotaryAxisChange,
        SecondRotaryAxisChange,
        ToolAxisChange,
        LiniarAxisReversal,
        LiniarAxisOrientationChange,
        SegmentLength,
        ObjectInterference,
        Feed,
        Height,
        AxisPole,
        RemovedMaterial
    };

    using Entry = std::pair<misc::vxstring, misc::vxColor>;
    using Entries = std::vector<Entry>;

    explicit vxToolpathColorScheme(bool restoreProgramSpecificParams = false) noexcept
        : m_restoreProgramSpecificParams(restoreProgramSpecificParams)
    {
    }

    /// Same mode, same values in the same order, colours that look the same. The flag doesn't count.
    friend bool operator==(const vxToolpathColorScheme& left, const vxToolpathColorScheme& right) noexcept
    {
        return left.m_drawMode == right.m_drawMode && left.m_entries == right.m_entries;
    }

    [[nodiscard]] ToolpathDrawModes GetDrawMode() const noexcept { return m_drawMode; }
    /// Values that are there stay as they are. False, and nothing changes, for a number that is no mode.
    bool SetDrawMode(ToolpathDrawModes mode) noexcept;

    [[nodiscard]] std::uint64_t Size() const noexcept { return m_entries.size(); }
    [[nodiscard]] bool Empty() const noexcept { return m_entries.empty(); }
    void Clear() noexcept { m_entries.clear(); }

    [[nodiscard]] Entries::iterator GetListBegin() noexcept { return m_entries.begin(); }
    [[nodiscard]] Entries::iterator GetListEnd() noexcept { return m_entries.end(); }
    [[nodiscard]] Entries::const_iterator GetListBegin() const noexcept { return m_entries.begin(); }
    [[nodiscard]] Entries::const_iterator GetListEnd() const noexcept { return m_entries.end(); }
    [[nodiscard]] const Entries& GetColorList() const noexcept { return m_entries; }

    /// Takes the colour as it is. Where the mode counts tools, operations or steps, a number that is taken becomes the
    /// next free one. The caller's text becomes what was added, or what is there already: then the answer is false.
    bool AddRGB(misc::vxstring& value, float red, float green, float blue);

    /// False when the value isn't there.
    /// @throws misc::vxRangeException<float> for a component outside 0 to 1; those before it are set
    bool EditRGB(const misc::vxstring& value, float red, float green, float blue);

    /// Puts the caller's text into the form of the mode. False when the value isn't there.
    bool RemoveRGB(misc::vxstring& value);

    /// False, and the colour stays as it was, when the value or the place isn't there.
    bool GetRGB(const misc::vxstring& value, float& red, float& green, float& blue) const;
    bool GetRGB(std::uint64_t index, misc::vxstring& value, float& red, float& green, float& blue) const;

    /// Gives an entry another value, which the caller gets back in the form of the mode; two entries may then have the
    /// same. False when the old value isn't there.
    bool SetRGBProperty(const misc::vxstring& oldValue, misc::vxstring& newValue);

    /// The form of the mode: "0012" becomes "12", "5" becomes "5.000000". What is no number becomes 1 or 0.
    void FormatProperty(misc::vxstring& value) const;

    /// Where the mode counts tools, operations or steps, a number that is taken becomes the next free one.
    void CheckProperty(misc::vxstring& value);

    /// The value of an entry that a user has yet to fill in.
    [[nodiscard]] misc::vxstring NewProperty() const;

    /// @throws vxmiscException NoNumberInText for a value that is a name; those before it are scaled
    void MultiplyValues(double factor);

    /// Sorts by the numbers or names of the values; equal ones keep their order. With `keepColorOrder` the values move
    /// and the colours stay where they are. Reversals and heights have an order of their own, which stays. What throws
    /// changes nothing.
    /// @throws vxRovanToolpathExceptionHandler for two or more entries of removed material
    /// @throws misc::vxRangeException<float> with `keepColorOrder`, for a component outside 0 to 1
    void Sort(bool ascending, bool keepColorOrder);

    /// Whether the values come from the file's section for one program, too, and not only the colours.
    [[nodiscard]] bool IsRestoreProgramSpecificParamsFlagEnabled() const noexcept
    {
        return m_restoreProgramSpecificParams;
    }
    void SetRestoreProgramSpecificParamsFlag(bool restore) noexcept { m_restoreProgramSpecificParams = restore; }

protected:
    /// What is no whole number, or is taken, becomes one more than the largest.
    void CheckForInteger(misc::vxstring& value) const;
    /// A name that is taken becomes a new one, numbered throughout the process.
    void CheckForGeometry(misc::vxstring& value) const;
    /// Has the limits of the machine's rotary axis come first, and then lets at most one value lie beyond each of them.
    /// One that is taken goes on by whole degrees.
    /// @throws vxRovanToolpathExceptionHandler AxisNotRetrieved unless the mode shows the values of an axis, which the
    /// machine has
    /// @throws misc::vxException "Accessing VX_NULL pointer" without a machine
    void CheckForAngle(misc::vxstring& value) const;
    /// Takes every value.
    void CheckForFloating(misc::vxstring& /*value*/) const noexcept {}

private:
    [[nodiscard]] Entries::const_iterator Find(const misc::vxstring& value) const noexcept;
    [[nodiscard]] Entries::iterator Find(const misc::vxstring& value) noexcept;

    ToolpathDrawModes m_drawMode = None;
    Entries m_entries;
    bool m_restoreProgramSpecificParams;
};

} // namespace tpgraphic
