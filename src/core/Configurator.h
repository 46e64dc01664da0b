// Reads the text files that are installed with the program, including scrambled files. All functions throw
// CBaseException on failure.
#pragma once

#include "common/BinaryData.h"

#include <filesystem>
#include <vector>

class Configurator
{
public:
    // Adds a key for unscrambling files. LoadTextFile() applies all keys to each file, in the order in which they were
    // added. Without a key, files are read as plain text.
    void AddKey(CBinaryData key);

    // Reads UTF-8, or UTF-16 if the file begins with the bytes FF FE. The text ends at the first NUL character.
    Text LoadTextFile(const std::filesystem::path& file) const;

    static void LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content);
    void LoadEncryptedXML(CBinaryData& content) const; // Despite its name, only unscrambles `content`.

private:
    std::vector<CBinaryData> m_scrambleKeys;
};
