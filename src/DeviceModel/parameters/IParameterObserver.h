// Is notified of each new value of a parameter, on the thread that sets the value. If an observer throws an exception,
// the exception is logged and the parameter keeps the new value.
//
// The parameters of the KX20 multiplexer have no observers.
#pragma once

class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;

    virtual void ValueChanged() = 0;   // The user or a device method set the value.
    virtual void ValueRefreshed() = 0; // The device sent the value.
};
