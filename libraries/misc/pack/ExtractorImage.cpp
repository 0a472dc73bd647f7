#include <misc/pack/ExtractorImage.h>

// The build names the file. No tool but the assembler can take a file in as it is.
asm(R"(
    .pushsection .rodata, "a"
    .balign 16
rovan_extractor_image:
    .incbin ")" ROVAN_EXTRACTOR_FILE R"("
rovan_extractor_image_end:
    .popsection
)");

extern "C"
{
    [[gnu::visibility("hidden")]] extern const char rovan_extractor_image[];
    [[gnu::visibility("hidden")]] extern const char rovan_extractor_image_end[];
}

std::string_view pack::GetExtractorImage() noexcept
{
    return {rovan_extractor_image, rovan_extractor_image_end};
}
