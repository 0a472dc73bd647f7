#pragma once

#include <rovan/machine/model/vxPreprocessorRecord.h>
#include <rovan/machine/scripts/ScriptedOperation.h>

#include <misc/core/units.h>

#include <set>
#include <span>

namespace rovan
{

/// A script of a machine, with what its two kinds have in common. All of it needs a python::Lock.
class MoveScript
{
public:
    using Units = measures::vxUnitsFactory::Units;
    /// Where the values of the script's axes stand in a move.
    using Places = std::vector<std::size_t>;

    MoveScript(const MoveScript&) = delete;
    MoveScript& operator=(const MoveScript&) = delete;

    /// The axes that it reads and writes.
    [[nodiscard]] const std::vector<misc::vxstring>& GetAxes() const noexcept { return m_axes; }
    /// @throws exceptions::vxRovanException for an axis that isn't there
    [[nodiscard]] Places FindAxes(const opCollection::AxisNames& names) const;

    void SetUnits(Units units);

protected:
    using Object = python::Object;
    using Reference = python::Reference;
    using Move = opCollection::vxRovanComplexMoveData;

    /// Carries the file out and checks what it defines.
    /// @throws exceptions::vxRovanException 147 without the script's object, and 0 for all else that is wrong with it
    explicit MoveScript(const vxPreprocessorRecord& record);
    ~MoveScript() = default;

    /// A move as the script finds it. The dictionaries are the same for all calls, and the script may add to them.
    struct MoveDictionary
    {
        MoveDictionary();

        Reference move;
        Reference axisValues;
        Reference axisValueKey;
    };

    /// @throws exceptions::vxRovanException when a value lies beyond the move
    void TellAxes(const MoveDictionary& dictionary, const Places& places, const Move& move) const;
    /// Takes the values that the script has changed.
    /// @param axisValues has a number for each axis
    /// @param told as the script has heard of it
    void TakeAxes(Object* axisValues, const Places& places, const Move& told, Move& move) const;

    /// A function of the script with its arguments, which are the same dictionaries for all calls.
    struct Function
    {
        Function() = default;
        /// @param method may be null: then this is empty
        Function(const Reference& method, std::initializer_list<Object*> arguments);

        Reference function;
        Reference arguments;
    };
    /// @throws exceptions::vxRovanException for what the script raises, and while it is still at work
    Reference Call(const Function& function);

    [[nodiscard]] Object* GetScript() const noexcept { return m_script.Get(); }
    [[nodiscard]] Object* GetProgramme() const noexcept { return m_programme.Get(); }

private:
    void CheckKind() const;
    void ReadAxes();

    // Another script of the same name takes these places in the interpreter.
    Reference m_module;
    Reference m_script;

    std::vector<misc::vxstring> m_axes;
    std::vector<Reference> m_axisKeys;
    Reference m_programme;
    bool m_isAtWork = false;
};

} // namespace rovan
