/*
 * Turns a binary description of an automaton, sparse or dense, into a table in which each byte
 * costs one lookup. The reader takes the header, then the body in the chosen form, and finally
 * links every transition to the row of its target state. States for which nothing is listed share
 * row 0, where each byte leads to the error state with an empty output. States, classes and
 * positions are checked before they are used as indexes, and bad or truncated input ends in a
 * vxmiscException.
 */
#include <misc/automata/vxOutputFSMSpecification.h>

#include <misc/core/vxmiscException.h>

#include <algorithm>
#include <bit>
#include <limits>
#include <map>
#include <utility>

namespace misc
{
namespace
{

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

constexpr std::size_t SymbolCount = std::tuple_size_v<vxOutputFSMSpecification::Row>;
// The highest 16-bit number, 65535; as numbering begins at 0, one more state or output than that
// can exist.
constexpr std::size_t HighestNumber = std::numeric_limits<std::uint16_t>::max();

void Require(bool isThere)
{
    if (!isThere)
        throw vxmiscException(codes::IndexOutOfBounds);
}

/// Believes a count only as far as bytes are there for it.
class SpecificationReader
{
public:
    explicit SpecificationReader(std::istream& stream) : m_stream(stream) {}

    // Works once for each reader, since it moves the result out.
    vxOutputFSMSpecification Read(bool isSparse)
    {
        ReadHeader();
        if (isSparse)
            ReadSparse();
        else
            ReadDense();

        // Only now it is known which states have a row of their own.
        SetRow(m_result.start);
        for (vxOutputFSMSpecification::Row& row : m_result.rows)
            for (vxOutputFSMSpecification::Transition& transition : row)
                SetRow(transition);
        return std::move(m_result);
    }

private:
    void ReadHeader()
    {
        const auto stateCount = ReadNumber<std::uint32_t>();
        // With a count of 0 the next ReadState throws, as no state lies below it.
        Require(stateCount <= HighestNumber + 1);
        m_rowOfState.resize(stateCount);
        m_result.start.state = ReadState();
        ReadNumber<std::uint16_t>(); // a state to which nothing gives a meaning
        m_result.errorState = ReadState();
        // This has to be the first row, because 0 in m_rowOfState means that a state has none of
        // its own. It also has to follow the reading of the error state, with which AddRow fills
        // it.
        AddRow();
        // Gives the empty output the number 0, which AddRow uses for transitions without output.
        FindOutput({});
    }

    void ReadSparse()
    {
        ReadClasses();
        // Each entry sends all bytes of a class from one state to the next. A later entry for the
        // same state and byte replaces an earlier one, and an empty class changes nothing.
        for (auto missing = ReadNumber<std::uint32_t>(); missing > 0; --missing)
        {
            const std::uint16_t state = ReadState();
            const std::string& symbols = ReadClass();
            const std::uint16_t next = ReadState();
            for (const unsigned char symbol : symbols)
                GetTransition(state, symbol).state = next;
        }
        // An output for a byte without a listed target still gives the state its own row; the byte
        // goes on leading to the error state.
        for (auto missing = ReadNumber<std::uint32_t>(); missing > 0; --missing)
        {
            const std::uint16_t state = ReadState();
            const std::string& symbols = ReadClass();
            const std::uint16_t output = ReadOutput();
            for (const unsigned char symbol : symbols)
                GetTransition(state, symbol).output = output;
        }
        const auto nameCount = ReadNumber<std::uint32_t>();
        m_result.outputNames = ReadFSMNames(m_stream, nameCount);
        // ReadFSMNames doesn't throw when the stream ends early, so a short list has to be caught
        // here.
        if (m_result.outputNames.size() < nameCount)
            throw vxmiscException(codes::UnexpectedEndOfInput);
    }

    void ReadDense()
    {
        for (auto missing = ReadNumber<std::uint32_t>(); missing > 0; --missing)
        {
            // State and byte share one number: 600 is state 2 and byte 88, as 600 = 2 * 256 + 88.
            // GetTransition rejects a state that is too high.
            const auto index = ReadNumber<std::uint32_t>();
            const std::uint16_t next = ReadState();
            GetTransition(index / SymbolCount, index % SymbolCount).state = next;
        }
        m_result.stateNames = ReadTexts(m_rowOfState.size());
        m_result.symbolNames = ReadTexts(SymbolCount);
        for (auto missing = ReadNumber<std::uint32_t>(); missing > 0; --missing)
        {
            const auto index = ReadNumber<std::uint32_t>();
            const std::uint16_t output = ReadOutput();
            GetTransition(index / SymbolCount, index % SymbolCount).output = output;
        }
        m_result.outputNames = ReadTexts(ReadNumber<std::uint32_t>());
    }

    void ReadBytes(char* buffer, std::size_t count)
    {
        m_stream.read(buffer, static_cast<std::streamsize>(count));
        if (static_cast<std::size_t>(m_stream.gcount()) != count)
            throw vxmiscException(codes::UnexpectedEndOfInput);
    }

    template <class Number>
    Number ReadNumber()
    {
        // The bytes are taken least significant first, so 0x34 0x12 becomes 0x1234.
        Number number;
        ReadBytes(reinterpret_cast<char*>(&number), sizeof number);
        return number;
    }

    std::string ReadText(std::size_t length)
    {
        constexpr std::size_t BlockSize = 4096;
        std::string text;
        // Grows block by block, so a false length costs at most one block beyond the bytes that
        // are there. A length of 10000 is read as 4096, 4096 and 1808.
        while (text.size() < length)
        {
            const std::size_t start = text.size();
            text.resize(std::min(length, start + BlockSize));
            ReadBytes(text.data() + start, text.size() - start);
        }
        return text;
    }

    std::vector<std::string> ReadTexts(std::size_t count)
    {
        std::vector<std::string> texts;
        // Nothing is reserved for the count, which comes from the stream. Each text takes at least
        // the four bytes of its length, so a count that is too high runs into the end of the
        // input.
        while (texts.size() < count)
            texts.push_back(ReadText(ReadNumber<std::uint32_t>()));
        return texts;
    }

    std::uint16_t ReadState()
    {
        const auto state = ReadNumber<std::uint16_t>();
        Require(state < m_rowOfState.size());
        return state;
    }

    void ReadClasses()
    {
        // The single bytes are classes without being stored, so the first class in the stream has
        // the number 256.
        for (std::size_t symbol = 0; symbol < SymbolCount; ++symbol)
            m_classes.emplace_back(1, static_cast<char>(symbol));
        for (auto missing = ReadNumber<std::uint32_t>(); missing > 0; --missing)
        {
            std::string symbols = ReadText(ReadNumber<std::uint32_t>());
            // One that repeats its bytes would cost its whole length again with each transition.
            std::ranges::sort(symbols);
            // Only equal neighbours are dropped, hence the sorting: "abab" becomes "aabb" and then
            // "ab".
            symbols.erase(std::ranges::unique(symbols).begin(), symbols.end());
            m_classes.push_back(std::move(symbols));
        }
    }

    const std::string& ReadClass()
    {
        const auto number = ReadNumber<std::uint16_t>();
        Require(number < m_classes.size());
        return m_classes[number];
    }

    // The length is a single byte, so a transition has at most 255 output symbols.
    std::uint16_t ReadOutput() { return FindOutput(ReadText(ReadNumber<std::uint8_t>())); }

    /// Equal outputs are kept once.
    std::uint16_t FindOutput(const std::string& symbols)
    {
        const std::size_t next = m_result.outputs.size();
        const auto [entry, isNew] = m_outputNumbers.try_emplace(symbols, static_cast<std::uint16_t>(next));
        if (isNew)
        {
            // The number cast above wraps to 0 at 65536 outputs, but this throws before anyone
            // gets to use it.
            Require(next <= HighestNumber);
            m_result.outputs.push_back(symbols);
        }
        return entry->second;
    }

    vxOutputFSMSpecification::Transition& GetTransition(std::size_t state, std::size_t symbol)
    {
        Require(state < m_rowOfState.size());
        // A state gets its own row with its first listed byte; writing to the shared row 0 instead
        // would change all states without one.
        std::uint32_t& row = m_rowOfState[state];
        if (row == 0)
            row = AddRow();
        return m_result.rows[row][symbol];
    }

    std::uint32_t AddRow()
    {
        // The row numbers are provisional until Read sets them at the end.
        m_result.rows.emplace_back().fill({.row = 0, .state = m_result.errorState, .output = 0});
        return static_cast<std::uint32_t>(m_result.rows.size() - 1);
    }

    void SetRow(vxOutputFSMSpecification::Transition& transition) { transition.row = m_rowOfState[transition.state]; }

    std::istream& m_stream;
    vxOutputFSMSpecification m_result;
    std::vector<std::uint32_t> m_rowOfState; ///< 0 as long as no byte leads anywhere from the state
    std::vector<std::string> m_classes;      ///< of the sparse form; the first 256 hold one byte each
    // The position of each output in m_result.outputs.
    std::map<std::string, std::uint16_t> m_outputNumbers;
};

} // namespace

vxOutputFSMSpecification ReadFSMSpecification(std::istream& stream, bool isSparse)
{
    return SpecificationReader(stream).Read(isSparse);
}

std::vector<std::string> ReadFSMNames(std::istream& stream, std::size_t count)
{
    std::vector<std::string> names;
    std::string name;
    // A name counts only with its closing zero byte: getline reaches the end of the stream when
    // that is missing, and the rest is dropped. The count is tested first so that no byte behind
    // the last name is consumed.
    while (names.size() < count && std::getline(stream, name, '\0') && !stream.eof())
        names.push_back(name);
    return names;
}

std::string GetFSMName(const std::vector<std::string>& names, std::size_t number)
{
    // Without a name the number itself serves as text, so messages work for unnamed states and
    // symbols too.
    return number < names.size() ? names[number] : std::to_string(number);
}

} // namespace misc
