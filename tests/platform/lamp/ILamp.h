// Lamp.so is a small test library with two COM classes: a lamp, and a broken lamp that cannot be created.
#pragma once

#include "platform/Unknown.h"

struct ILamp : IUnknown
{
    static constexpr GUID iid = u"6D5B1D0E-7C0A-4E0B-9E5C-0D1C7A5E2B01"_guid;

    virtual HRESULT TurnOn() = 0;

protected:
    ~ILamp() = default;
};

inline constexpr GUID c_lampClass = u"6D5B1D0E-7C0A-4E0B-9E5C-0D1C7A5E2B02"_guid;
