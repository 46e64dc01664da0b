// Hears of new values of a parameter, on the thread that sets them. A failure is logged; the value stays.
// Nobody observes the multiplexer's parameters.
#pragma once

class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;

    virtual void ValueChanged() = 0;   // By the user or a method.
    virtual void ValueRefreshed() = 0; // By the device.
};
