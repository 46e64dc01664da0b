// Loads the fuzzer's input as a saved data set. This must throw an exception, or return a data set that can be saved
// and reloaded unchanged.
#include "framework/base/BaseException.h"
#include "platform/Apartment.h"
#include "tests/framework/DtmStandIn.h"

#include <cstdlib>

namespace {
using Bytes = std::vector<std::uint8_t>;

void Require(bool condition)
{
    if (!condition) std::abort();
}

bool Load(DtmStandIn& dtm, std::span<const std::uint8_t> data)
try {
    dtm.manager.Load(MakeMemoryStream(data).Get());
    return true;
} catch (const CBaseException&) {
    return false;
}

Bytes Save(DtmStandIn& dtm)
{
    const ComPtr<IStream> stream = MakeMemoryStream();
    dtm.manager.Save(stream.Get(), false);
    return ReadAllBytes(*stream);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size)
{
    const ApartmentScope apartment;
    DtmStandIn dtm;
    if (!Load(dtm, {bytes, size})) return 0;

    const Bytes saved = Save(dtm);
    DtmStandIn reloaded;
    Require(Load(reloaded, saved));
    Require(Save(reloaded) == saved);
    return 0;
}
