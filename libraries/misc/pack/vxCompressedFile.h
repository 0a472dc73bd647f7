#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <istream>
#include <memory>
#include <ostream>

namespace pack
{

/// Bytes that lie in a file or stream as 8 bytes with their number, the lowest first, and one bzip2 stream.
///
/// What fails raises misc::vxException with code 0. Damage anywhere in what is read does so at the latest with the last
/// of the bytes.
class vxCompressedFile
{
public:
    enum class Mode : std::uint32_t
    {
        Read = 0,
        Write = 1,
        Closed = 2
    };

    /// Opens the file, or creates or empties it for writing.
    vxCompressedFile(const misc::vxstring& path, Mode mode);

    /// Writes into a stream that can seek, from its present position on. misc::Borrow keeps it the caller's.
    explicit vxCompressedFile(misc::vxAutoPointer<std::ostream> target);

    vxCompressedFile(const vxCompressedFile&) = delete;
    vxCompressedFile& operator=(const vxCompressedFile&) = delete;

    /// Closes, but can't tell when that fails.
    ~vxCompressedFile();

    /// Takes another file in place of the present one, which is closed. Open has to follow.
    void OpenFile(const misc::vxstring& path, Mode mode);
    void Open(Mode mode);

    void Write(const void* bytes, std::uint64_t count);

    /// Reads up to that many bytes.
    /// @param count becomes the number of bytes that there were
    /// @returns false with the last of them
    bool Read(void* buffer, std::uint64_t& count);

    /// Only now everything has been written. A stream of the caller's stands right behind the 8 bytes of the length.
    void Close();

    /// Of the whole content when reading, of what has been written so far when writing.
    [[nodiscard]] std::uint64_t GetLength() const noexcept { return m_length; }

private:
    class Packer;
    class Unpacker;

    void StartWriting();
    void StartReading();
    void FinishWriting();
    void WriteLength();
    void Reset() noexcept;

    misc::vxAutoPointer<std::ostream> m_target;
    misc::vxAutoPointer<std::istream> m_source;
    std::ostream::pos_type m_lengthPosition;
    std::unique_ptr<Packer> m_packer;     ///< while writing
    std::unique_ptr<Unpacker> m_unpacker; ///< while reading
    std::uint64_t m_length = 0;
    std::uint64_t m_missing = 0; ///< so many bytes are still to be read
};

} // namespace pack
