// Reads plain and scrambled text files. All functions throw CBaseException on failure.
#pragma once

#include "common/BinaryData.h"

#include <filesystem>
#include <vector>

class Configurator
{
public:
    // Adds a key for unscrambling files. Every key is applied to every file, in the order in which the keys were added.
    // Without a key, files are read as plain text.
    void AddKey(CBinaryData key);

    // Reads UTF-8, or UTF-16 with a byte order mark (FF FE). Stops at the first NUL character.
    Text LoadTextFile(const std::filesystem::path& file) const;

    static void LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content);
    void LoadEncryptedXML(CBinaryData& content) const; // Despite its name, only unscrambles `content`.

private:
    std::vector<CBinaryData> m_scrambleKeys;
};
