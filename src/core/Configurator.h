// Reads text files that are installed with the program, and unscrambles them if necessary. All functions throw
// CBaseException on failure.
#pragma once

#include "common/BinaryData.h"

#include <filesystem>
#include <vector>

class Configurator
{
public:
    // Adds a key. LoadTextFile() unscrambles the file with each key, in the order in which the keys were added. Without
    // a key, the file is read unchanged.
    void AddKey(CBinaryData key);

    // The file is read as UTF-16 if it begins with the byte order mark FF FE, otherwise as UTF-8. The text ends at the
    // first NUL character.
    Text LoadTextFile(const std::filesystem::path& file) const;

    static void LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content);
    void LoadEncryptedXML(CBinaryData& content) const; // Unscrambles the content in place.

private:
    std::vector<CBinaryData> m_keys;
};
