// Observes a parameter. The functions are called when the parameter gets a new value, on the thread that sets the
// value. If an observer throws, the exception is logged and the parameter keeps the new value. The multiplexer does not
// use observers.
#pragma once

class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;

    virtual void ValueChanged() = 0;   // The user or a device method has set the value.
    virtual void ValueRefreshed() = 0; // The device has sent the value.
};
