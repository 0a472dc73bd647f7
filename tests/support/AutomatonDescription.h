/*
 * Turns one automaton into bytes in two layouts, so that both can be tested with the same content.
 * Each layout starts with the state count, the initial state, the error state twice and a count,
 * and ends with the output names. ToSparse writes one record per transition or output and refers
 * to sets of symbols by number. ToDense writes one entry for each symbol of each record, and adds
 * names for states and bytes.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace tests
{

/// An automaton, and its bytes in the two forms in which descriptions are stored.
struct AutomatonDescription
{
    struct Transition
    {
        std::uint16_t from;
        std::string symbols; ///< each of them leads there
        std::uint16_t to;
    };

    struct Output
    {
        std::uint16_t from;
        std::string symbols; ///< each of them emits it
        std::string output;
    };

    std::uint32_t stateCount = 0;
    std::uint16_t initialState = 0;
    std::uint16_t errorState = 0;
    std::vector<Transition> transitions = {};
    std::vector<Output> outputs = {};
    std::vector<std::string> outputNames = {};

    [[nodiscard]] std::string ToSparse() const;

    /// Names the states "state 0" and so on, and the bytes "byte 0".
    [[nodiscard]] std::string ToDense() const;
};

/// The number's bytes, the lowest first.
template <class Number>
std::string Pack(Number number)
{
    // Copies the number as it lies in memory, so the order holds on little-endian machines. The
    // argument's type sets the width of the field, which is why callers cast first.
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

inline std::string PackText(const std::string& text)
{
    // Four bytes of length and no terminator: "ab" becomes 2, 0, 0, 0, 'a', 'b'.
    return Pack(static_cast<std::uint32_t>(text.size())) + text;
}

inline std::string AutomatonDescription::ToSparse() const
{
    std::string classes;
    std::uint32_t classCount = 0;
    // A single symbol stands for itself. Any other set is appended to the classes and numbered
    // from 256, above all byte values: the first is 256, the next 257. Equal sets aren't merged.
    const auto addClass = [&](const std::string& symbols)
    {
        // Without the step through unsigned char, a byte such as 0xFF could be sign-extended to
        // 0xFFFF.
        if (symbols.size() == 1)
            return Pack(static_cast<std::uint16_t>(static_cast<unsigned char>(symbols[0])));
        classes += PackText(symbols);
        return Pack(static_cast<std::uint16_t>(256 + classCount++));
    };

    std::string records = Pack(static_cast<std::uint32_t>(transitions.size()));
    for (const Transition& each : transitions)
        records += Pack(each.from) + addClass(each.symbols) + Pack(each.to);
    records += Pack(static_cast<std::uint32_t>(outputs.size()));
    // The output's length takes a single byte, so an output may have at most 255 characters.
    for (const Output& each : outputs)
        records += Pack(each.from) + addClass(each.symbols) + static_cast<char>(each.output.size()) + each.output;
    records += Pack(static_cast<std::uint32_t>(outputNames.size()));
    // A zero byte ends each name here, so a name can't contain one.
    for (const std::string& name : outputNames)
        records += name + '\0';

    // The classes precede the records in the bytes, yet are complete only once all records have
    // been built.
    return Pack(stateCount) + Pack(initialState) + Pack(errorState) + Pack(errorState) + Pack(classCount) + classes +
           records;
}

inline std::string AutomatonDescription::ToDense() const
{
    // State and symbol share one number: state 2 with 'A', which is 65, gives 2 * 256 + 65 = 577.
    const auto packPlace = [](std::uint16_t state, char symbol)
    { return Pack(std::uint32_t{state} * 256 + static_cast<unsigned char>(symbol)); };

    std::string entries;
    std::uint32_t entryCount = 0;
    for (const Transition& each : transitions)
        for (const char symbol : each.symbols)
        {
            entries += packPlace(each.from, symbol) + Pack(each.to);
            ++entryCount;
        }
    std::string bytes =
        Pack(stateCount) + Pack(initialState) + Pack(errorState) + Pack(errorState) + Pack(entryCount) + entries;
    for (std::uint32_t state = 0; state < stateCount; ++state)
        bytes += PackText("state " + std::to_string(state));
    for (int symbol = 0; symbol < 256; ++symbol)
        bytes += PackText("byte " + std::to_string(symbol));

    // The transitions are already copied into the bytes, so both variables can serve again for the
    // outputs.
    entries.clear();
    entryCount = 0;
    for (const Output& each : outputs)
        for (const char symbol : each.symbols)
        {
            entries += packPlace(each.from, symbol) + static_cast<char>(each.output.size()) + each.output;
            ++entryCount;
        }
    bytes += Pack(entryCount) + entries + Pack(static_cast<std::uint32_t>(outputNames.size()));
    for (const std::string& name : outputNames)
        bytes += PackText(name);
    return bytes;
}

} // namespace tests
