// An observer is notified of each new value of a parameter, on the thread that sets the value.
#pragma once

class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;

    // Exceptions from ValueChanged and ValueRefreshed are logged and otherwise ignored.
    virtual void ValueChanged() = 0;   // The user or a device method set the value.
    virtual void ValueRefreshed() = 0; // The device sent the value.
};
