// Receives a notification when a parameter gets a new value. The functions are called on the thread that sets the
// value. If an observer throws, the exception is logged and the parameter keeps the new value. The multiplexer's
// parameters have no observers.
#pragma once

class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;

    virtual void ValueChanged() = 0;   // The user or a method has set the value.
    virtual void ValueRefreshed() = 0; // The device has sent the value.
};
