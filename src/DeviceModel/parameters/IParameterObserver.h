// An object that is notified of each new value of a parameter, on the thread that sets the value. Exceptions that an
// observer throws are logged and otherwise ignored.
#pragma once

class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;

    virtual void ValueChanged() = 0;   // The user or a device method set the value.
    virtual void ValueRefreshed() = 0; // The device sent the value.
};
