// Prints how many milliseconds a multiplexer DTM takes to start.
#include "bench/Gateway.h"

#include <chrono>
#include <iostream>

int main()
{
    const FrameScope frame(FrameVersion::Fdt121);
    const auto start = std::chrono::steady_clock::now();
    StartDtm(frame, u"Zorvik KX20 Multiplexer", nullptr);
    std::cout << std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() << "\n";
}
