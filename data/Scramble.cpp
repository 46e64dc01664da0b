// Writes the scrambled form of the list of allowed multiplexers: scramble SOURCE TARGET
#include "common/Encryptography.h"

#include <fstream>
#include <iostream>
#include <iterator>
#include <string>

int main(int count, char** arguments)
{
    if (count != 3) {
        std::cerr << "scramble SOURCE TARGET\n";
        return 1;
    }
    std::ifstream source(arguments[1], std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(source), {}};
    Encryptography scrambler;
    scrambler.SetKey(c_defaultScrambleKey);
    scrambler.Crypt({reinterpret_cast<std::uint8_t*>(text.data()), text.size()});

    std::ofstream target(arguments[2], std::ios::binary);
    target << text;
    target.close();
    if (source && target) return 0;
    std::cerr << "Cannot write " << arguments[2] << " from " << arguments[1] << "\n";
    return 1;
}
