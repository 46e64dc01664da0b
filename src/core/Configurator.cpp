#include "core/Configurator.h"

#include "common/Encryptography.h"
#include "core/BinaryFileReader.h"
#include "core/FileInfo.h"
#include "framework/base/BaseException.h"

#include <array>
#include <cstring>

static Text DecodeText(const CBinaryData& content)
{
    std::string_view bytes(reinterpret_cast<const char*>(content.GetData()), content.GetSize());
    if (bytes.starts_with("\xFF\xFE")) {
        bytes.remove_prefix(2);
        Text text((bytes.size() + 1) / 2, u'\0');
        std::memcpy(text.data(), bytes.data(), bytes.size());
        return text;
    }
    if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
    return FromUtf8(bytes);
}

void Configurator::AddKey(CBinaryData key) { m_scrambleKeys.push_back(std::move(key)); }

Text Configurator::LoadTextFile(const std::filesystem::path& file) const
try {
    CBinaryData content;
    LoadFileIntoMemory(file, content);
    LoadEncryptedXML(content);
    return Text(TruncateAtNul(DecodeText(content)));
} catch (...) {
    RethrowException(u"Configurator::LoadTextFile");
}

void Configurator::LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content)
try {
    content.Allocate(FileHandling::FileInfo::GetFileInfo(file).size);

    FileHandling::BinaryFileReader reader(128);
    reader.Open(file);
    std::array<std::uint8_t, 512> chunk;
    while (!reader.IsEndOfFile())
        content.Write(chunk.data(), reader.ReadChunk(chunk), content.GetSize());
} catch (...) {
    RethrowException(u"Configurator::LoadFileIntoMemory");
}

void Configurator::LoadEncryptedXML(CBinaryData& content) const
try {
    for (const CBinaryData& key : m_scrambleKeys) {
        Encryptography encryptography;
        encryptography.SetKey({key.GetData(), key.GetSize()});
        encryptography.Crypt({content.GetData(), content.GetSize()});
    }
} catch (...) {
    RethrowException(u"Configurator::LoadEncryptedXML");
}
