/*
 * Turns numeric unit codes into printable symbols by searching a constant table from start to end.
 * The codes have gaps, for example from 65 to 70, so a code cannot serve as an index into the
 * table. An unlisted code gives "?" instead of an error, so callers always get text that they can
 * print.
 */
#include "peers/workbench/Units.h"

#include <algorithm>

// clang-format off
static constexpr struct
{
    // The search key. The search stops at the first match, so a second entry with the same code
    // would never be found.
    std::uint8_t code;
    // Refers to a string literal, so the view that UnitName() returns stays valid for the whole
    // run of the program.
    std::string_view name;
} c_units[] = {
    {1, "inH2O@68°F"}, {2, "inHg@0°C"}, {3, "ftH2O@68°F"}, {4, "mmH2O@68°F"}, {5, "mmHg@0°C"}, {6, "psi"}, {7, "bar"},
    {8, "mbar"}, {9, "g/cm²"}, {10, "kg/cm²"}, {11, "Pa"}, {12, "kPa"}, {13, "torr"}, {14, "atm"}, {15, "ft³/min"},
    {16, "gal/min"}, {17, "l/min"}, {18, "impgal/min"}, {19, "m³/h"}, {20, "ft/s"}, {21, "m/s"}, {22, "gal/s"},
    {23, "Mgal/d"}, {24, "l/s"}, {25, "Ml/d"}, {26, "ft³/s"}, {27, "ft³/d"}, {28, "m³/s"}, {29, "m³/d"},
    {30, "impgal/h"}, {31, "impgal/d"}, {32, "°C"}, {33, "°F"}, {34, "°R"}, {35, "K"}, {36, "mV"}, {37, "Ω"},
    {38, "Hz"}, {39, "mA"}, {40, "gal"}, {41, "l"}, {42, "impgal"}, {43, "m³"}, {44, "ft"}, {45, "m"}, {46, "bbl"},
    {47, "in"}, {48, "cm"}, {49, "mm"}, {50, "min"}, {51, "s"}, {52, "h"}, {53, "d"}, {54, "cSt"}, {55, "cP"},
    {56, "µS"}, {57, "%"}, {58, "V"}, {59, "pH"}, {60, "g"}, {61, "kg"}, {62, "t"}, {63, "lb"}, {64, "shton"},
    {65, "lton"}, {70, "g/s"}, {71, "g/min"}, {72, "g/h"}, {73, "kg/s"}, {74, "kg/min"}, {75, "kg/h"}, {76, "kg/d"},
    {77, "t/min"}, {78, "t/h"}, {79, "t/d"}, {80, "lb/s"}, {81, "lb/min"}, {82, "lb/h"}, {83, "lb/d"},
    {84, "shton/min"}, {85, "shton/h"}, {86, "shton/d"}, {87, "lton/h"}, {88, "lton/d"}, {90, "SG"}, {91, "g/cm³"},
    {92, "kg/m³"}, {93, "lb/gal"}, {94, "lb/ft³"}, {95, "g/ml"}, {96, "kg/l"}, {97, "g/l"}, {98, "lb/in³"},
    {99, "shton/yd³"}, {100, "°Tw"}, {101, "°Bx"}, {102, "°Bé(heavy)"}, {103, "°Bé(light)"}, {104, "°API"},
    {105, "%sol/wt"}, {106, "%sol/vol"}, {107, "°Ball"}, {108, "proof/vol"}, {109, "proof/mass"}, {110, "bu"},
    {111, "yd³"}, {112, "ft³"}, {113, "in³"}, {120, "m/h"}, {130, "ft³/h"}, {131, "m³/min"}, {132, "bbl/s"},
    {133, "bbl/min"}, {134, "bbl/h"}, {135, "bbl/d"}, {136, "gal/h"}, {137, "impgal/s"}, {138, "l/h"},
    {150, "%stmqual"}, {151, "ft-in16"}, {152, "ft³/lb"}, {153, "pF"}, {160, "%plato"}, {235, "gal/d"}, {236, "hl"},
    {237, "MPa"}, {238, "inH2O@4°C"}, {239, "mmH2O@4°C"},
};
// clang-format on

std::string_view UnitName(std::uint8_t code)
{
    // The table's struct has no name, so its type is taken from an element. `decltype(c_units[0])`
    // is a reference to const, which must be stripped before `::code` can be named.
    const auto found = std::ranges::find(c_units, code, &std::remove_cvref_t<decltype(c_units[0])>::code);
    // Code 7 gives "bar". Code 66 is not in the table, so the search reaches the end and the
    // result is "?".
    return found == std::end(c_units) ? "?" : found->name;
}
