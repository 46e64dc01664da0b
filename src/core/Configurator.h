// Reads the text files that are installed with the program. Some of them are scrambled. All functions throw
// CBaseException on failure.
#pragma once

#include "common/BinaryData.h"

#include <filesystem>
#include <vector>

class Configurator
{
public:
    // LoadTextFile() unscrambles each file with all keys, in the order in which they were added. Without a key, it
    // reads files as they are.
    void AddKey(CBinaryData key);

    // The file is read as UTF-16 if it begins with the byte order mark FF FE, otherwise as UTF-8. The text ends at the
    // first NUL character.
    Text LoadTextFile(const std::filesystem::path& file) const;

    static void LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content);
    void LoadEncryptedXML(CBinaryData& content) const; // Despite its name, only unscrambles `content`.

private:
    std::vector<CBinaryData> m_scrambleKeys;
};
