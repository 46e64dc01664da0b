// Reads the fuzzer's input as a stream of strings, until an error or the end. Writing the strings back must produce the
// same bytes.
#include "common/StringUtilities.h"
#include "platform/Stream.h"

#include <cstdlib>
#include <stdexcept>

namespace {
std::vector<Text> ReadAllStrings(IStream& stream)
{
    std::vector<Text> strings;
    try {
        while (RemainingBytes(stream) != 0)
            strings.push_back(CStringUtilities::ReadFromStream(&stream));
    } catch (const std::runtime_error&) {
    }
    return strings;
}

void Require(bool condition)
{
    if (!condition) std::abort();
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size)
{
    const std::span<const std::uint8_t> content(bytes, size);
    const ComPtr<IStream> stream = MakeMemoryStream(content);
    const std::vector<Text> strings = ReadAllStrings(*stream);

    const ComPtr<IStream> copy = MakeMemoryStream();
    for (const Text& text : strings)
        CStringUtilities::WriteToStream(text, copy.Get());
    const std::vector<std::uint8_t> written = ReadAllBytes(*copy);
    Require(written.size() <= size && std::equal(written.begin(), written.end(), bytes));

    copy->Seek(0, IStream::Start, nullptr);
    Require(ReadAllStrings(*copy) == strings);
    return 0;
}
