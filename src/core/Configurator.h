// Reads files that are installed with the program. The files may be scrambled. All functions throw CBaseException on
// failure.
#pragma once

#include "common/BinaryData.h"

#include <filesystem>
#include <vector>

class Configurator
{
public:
    // Files are unscrambled with all added keys, in the order in which they were added.
    void AddKey(CBinaryData key);

    // Reads the file as UTF-16 if it begins with the byte order mark FF FE, otherwise as UTF-8. The text ends at the
    // first NUL character.
    Text LoadTextFile(const std::filesystem::path& file) const;

    static void LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content);
    void LoadEncryptedXML(CBinaryData& content) const; // Unscrambles the content in place.

private:
    std::vector<CBinaryData> m_keys;
};
