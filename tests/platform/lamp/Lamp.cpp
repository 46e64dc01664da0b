/*
 * Supplies the table of COM classes that the library offers: a Lamp that turns on, and a
 * BrokenLamp whose construction always fails.
 */
#include "platform/ComServer.h"
#include "tests/platform/lamp/ILamp.h"

namespace {

class Lamp final : public ComObject<ILamp>
{
public:
    HRESULT TurnOn() override { return S_OK; }
};

class BrokenLamp final : public ComObject<ILamp>
{
public:
    HRESULT TurnOn() override { return E_FAIL; }

protected:
    void FinishConstruction() override
    {
        // The source and the description travel with the error code, so a caller can check more
        // than the HRESULT.
        throw ComError(E_INVALIDARG, {.source = u"House.BrokenLamp.1", .description = u"No bulb"});
    }
};

constexpr NamedValue c_lampValues[] = {{u"ThreadingModel", u"Apartment"}};
constexpr ComClass c_classes[] = {
    {c_lampClass, u"Lamp Class", u"House.Lamp", u"House.Lamp.1", CreateObject<Lamp>, c_lampValues},
    {u"6D5B1D0E-7C0A-4E0B-9E5C-0D1C7A5E2B03"_guid, u"Broken Lamp Class", u"House.BrokenLamp", u"House.BrokenLamp.1",
     CreateObject<BrokenLamp>},
};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }
