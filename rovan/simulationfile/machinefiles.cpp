#include <rovan/simulationfile/machinefiles.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/vxFileName.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>
#include <misc/messages/codes.h>
#include <misc/pack/Deflater.h>

#include <platform/file.h>

#include <array>

namespace
{

using cadcam::RecordReader;
using cadcam::RecordWriter;

constexpr std::uint32_t MachineMark = 0x4843414D; // "MACH"

[[noreturn]] void ThrowDamaged()
{
    throw exceptions::vxRovanException(codes::DamagedSimulationFile, misc::vxstring());
}

/// Bytes on their way from one stream to the other, with their checksum.
class Carrier
{
public:
    void Carry(misc::vxBinInputStream& source, misc::vxBinOutputStream& target, std::uint64_t size)
    {
        while (size > 0)
        {
            const std::size_t wanted = std::min<std::uint64_t>(size, m_block.size());
            std::size_t count = wanted;
            source.Read(m_block.data(), count);
            if (count != wanted)
                throw vxmiscException(misc::codes::UnexpectedEndOfLog);
            target.Write(m_block.data(), count);
            m_checksum = pack::GetChecksum(m_block.data(), count, m_checksum);
            size -= count;
        }
    }

    void AddName(const misc::vxstring& name)
    {
        m_checksum = pack::GetChecksum(name.c_str(), name.size() * sizeof(char16_t), m_checksum);
    }

    [[nodiscard]] std::uint32_t GetChecksum() const noexcept { return m_checksum; }

private:
    std::vector<char> m_block = std::vector<char>(1 << 20);
    std::uint32_t m_checksum = 0;
};

/// The definition first.
std::vector<misc::vxstring> ListFiles(const misc::vxFileName& definition)
{
    std::vector<misc::vxstring> names{definition.GetFileName()};
    for (const platform::FolderEntry& entry : platform::ListFolder(definition.GetFolder()))
        if (!entry.isFolder && entry.name != names.front().View())
            names.emplace_back(entry.name);
    return names;
}

/// A name that leads out of the folder could overwrite any file of the user.
void CheckName(const misc::vxstring& name)
{
    if (name.empty() || name == u"." || name == u".." ||
        name.View().find_first_of(u"\\/:") != std::u16string_view::npos)
        ThrowDamaged();
}

bool IsAtEnd(RecordReader& reader)
{
    try
    {
        if (reader.Take<std::uint32_t>() != MachineMark)
            ThrowDamaged();
        return false;
    }
    catch (const vxmiscException& error)
    {
        if (error.GetErrorCode() != misc::codes::UnexpectedEndOfInput)
            throw;
        return true;
    }
}

} // namespace

void WriteMachineFiles(RecordWriter& writer, const misc::vxstring& definition)
{
    const misc::vxFileName path(definition, false);
    const std::vector<misc::vxstring> names = ListFiles(path);
    writer(MachineMark, std::uint64_t{names.size()});
    Carrier carrier;
    for (const misc::vxstring& name : names)
    {
        misc::vxStdInputStream file(path.GetFolder() + name);
        const std::uint64_t size = file.GetLength();
        writer(name, size);
        carrier.AddName(name);
        carrier.Carry(file, writer.GetStream(), size);
    }
    writer(carrier.GetChecksum());
}

std::optional<misc::vxstring> ReadMachineFiles(RecordReader& reader, const misc::vxstring& folder)
{
    if (IsAtEnd(reader))
        return {};
    std::optional<misc::vxstring> definition;
    Carrier carrier;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        const auto name = reader.Take<misc::vxstring>();
        CheckName(name);
        misc::vxStdOutputStream file(folder + name);
        carrier.AddName(name);
        carrier.Carry(reader.GetBasicReader().GetStream(), file, reader.Take<std::size_t>());
        file.Close();
        if (!definition)
            definition = folder + name;
    }
    if (!definition || reader.Take<std::uint32_t>() != carrier.GetChecksum())
        ThrowDamaged();
    return definition;
}
