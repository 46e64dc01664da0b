// Scrambles the list of allowed multiplexers with the key from the settings file. Usage:
//
//     scramble SETTINGS SOURCE TARGET
#include "common/Conversions.h"
#include "common/Encryptography.h"
#include "platform/Xml.h"

#include <fstream>
#include <iostream>
#include <iterator>
#include <stdexcept>

static void Scramble(const char* settings, const char* source, const char* target)
{
    const XmlLoadResult load = LoadXmlFile(settings);
    // If the settings file cannot be loaded, the key stays empty, and the check below reports both
    // cases with the same message.
    const XmlNode key = load ? load.document.SelectOne(u"//add[@key='AllowedMuxFile']/@ScrambleKey") : XmlNode();
    if (!key) throw std::runtime_error("The settings file contains no key for the list of allowed multiplexers");
    std::ifstream input(source, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(input), {}};
    Encryptography scrambler;
    scrambler.SetKey(CConversions::to_byte_array(key.InnerText(), true));
    // Changes the bytes of `text` in place, so the target gets exactly as many bytes as the source
    // has.
    scrambler.Crypt({reinterpret_cast<std::uint8_t*>(text.data()), text.size()});

    std::ofstream output(target, std::ios::binary);
    output << text;
    // Closing writes the buffered rest, so the check below also notices errors that occur this
    // late.
    output.close();
    if (!input || !output) throw std::runtime_error("Cannot copy the list");
}

int main(int count, char** arguments)
{
    try {
        // The program's own name counts as the first of the four arguments.
        if (count != 4) throw std::runtime_error("scramble SETTINGS SOURCE TARGET");
        Scramble(arguments[1], arguments[2], arguments[3]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
