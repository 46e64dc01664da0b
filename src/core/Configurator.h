// Reads files that come with the program, scrambled or in the clear. Whatever fails throws CBaseException.
#pragma once

#include "common/BinaryData.h"

#include <filesystem>
#include <vector>

class Configurator
{
public:
    void AddKey(CBinaryData key); // Files are scrambled with all keys, in this order.

    // UTF-16 if it begins with the mark of that, else UTF-8. It ends at its first NUL.
    Text LoadTextFile(const std::filesystem::path& file) const;

    static void LoadFileIntoMemory(const std::filesystem::path& file, CBinaryData& content);
    void LoadEncryptedXML(CBinaryData& content) const; // Unscrambles it.

private:
    std::vector<CBinaryData> m_keys;
};
