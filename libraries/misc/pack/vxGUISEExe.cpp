#include <misc/pack/vxGUISEExe.h>

#include <misc/core/vxException.h>
#include <misc/files/filestreams.h>
#include <misc/pack/ExtractorImage.h>
#include <misc/pack/ExtractorParameters.h>
#include <misc/pack/vxPackWriter.h>

#include <platform/file.h>

#include <algorithm>

namespace pack
{
namespace
{

/// @param step is for RequireOfStream
template <class Step>
void Require(const Step& step, const misc::vxstring& otherwise)
{
    misc::RequireOfStream(step, misc::vxException(0, u"pack::vxGUISEExe::CreateStub: " + otherwise));
}

void WriteImage(std::ostream& file)
{
    std::string image(GetExtractorImage());
    image.resize(std::max(image.size(), vxGUISEExe::ImageSize)); // a program doesn't mind zeros behind it
    const auto size = static_cast<std::streamsize>(image.size());
    Require([&] { return file.write(image.data(), size).flush().good(); }, u"Failed to write to file");
}

} // namespace

void vxGUISEExe::CreateStub(const misc::vxstring& path, bool writesImage, bool appendsPackage) const
{
    using std::ios_base;
    const ios_base::openmode mode = writesImage ? ios_base::out : ios_base::in | ios_base::out | ios_base::ate;
    misc::vxAutoPointer<std::ofstream> file;
    const auto open = [&]
    {
        file = misc::MakeOutputFileStream(path, mode | ios_base::binary);
        return file->is_open();
    };
    Require(open, u"Failed to create file");
    if (writesImage)
    {
        WriteImage(*file);
        platform::MakeExecutable(path); // not every disk can keep that; the program is whole all the same
    }
    if (appendsPackage)
    {
        vxPackWriter package(file);
        for (const auto& [source, name] : m_files)
        {
            if (name != ExtractorParameters::EntryName)
                package.AddFile(name, source);
        }
        const std::string parameters = SerializeParameters();
        package.AddData(ExtractorParameters::EntryName, parameters.data(), parameters.size());
        package.Close();
    }
    const auto close = [&]
    {
        file->close();
        return file->good();
    };
    Require(close, u"Failed to write to file");
}

std::string vxGUISEExe::SerializeParameters() const
{
    return FormatExtractorParameters({.number = m_number,
                                      .startsProgram = m_flag,
                                      .folder = m_texts[0].ToStdWString(),
                                      .caption = m_texts[1].ToStdWString(),
                                      .folderLabel = m_texts[2].ToStdWString(),
                                      .progressLabel = m_texts[3].ToStdWString(),
                                      .failureCaption = m_texts[4].ToStdWString(),
                                      .acceptLabel = m_texts[5].ToStdWString(),
                                      .refuseLabel = m_texts[6].ToStdWString(),
                                      .writtenPath = m_exePath.ToStdWString(),
                                      .program = m_texts[7].ToStdWString(),
                                      .commandLine = m_texts[8].ToStdWString()});
}

} // namespace pack
