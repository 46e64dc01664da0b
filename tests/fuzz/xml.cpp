// Loads the fuzzer's input as an XML document. This must return an error, or a document that can be written and
// reloaded unchanged.
#include "platform/Xml.h"

#include <cstdint>
#include <cstdlib>
#include <string>

#include <sys/mman.h>
#include <unistd.h>

namespace {
void Require(bool condition)
{
    if (!condition) std::abort();
}

void CheckDocument(const XmlDocument& document)
{
    const Text written = document.ToXml();
    const XmlLoadResult reloaded = LoadXml(written);
    Require(reloaded && reloaded.document.ToXml() == written);
    for (const XmlNode& node : document.Select(u"//*|//@*"))
        Require(node.Document() == document);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size)
{
    static const int file = memfd_create("xml", 0);
    static const std::string path = "/proc/self/fd/" + std::to_string(file);
    Require(ftruncate(file, 0) == 0 && pwrite(file, bytes, size, 0) == static_cast<ssize_t>(size));

    const XmlLoadResult load = LoadXmlFile(path);
    Require(static_cast<bool>(load) == (load.error.code == 0));
    if (load) CheckDocument(load.document);
    return 0;
}
