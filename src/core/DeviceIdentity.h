// Whether the connected multiplexer is one of those that the DTM may serve, and the online data a picture of it.
// Functions of the multiplexer ask first. The command worker checks; all else may be called by any thread.
#pragma once

#include "framework/base/FdtEnumerations.h"

#include <atomic>
#include <functional>

class IDeviceModel;
class IUIManager;

class CDeviceIdentity
{
public:
    // Shows a message without waiting for the user. Title and text are keys of the language file.
    using ShowMessage = std::function<void(FdtMessageType type, std::u16string_view title, std::u16string_view text)>;

    // All of it must outlive this object.
    CDeviceIdentity(IDeviceModel& deviceModel, IUIManager& userInterfaces, ShowMessage showMessage,
                    std::function<void()> closeConnection)
        : m_deviceModel(deviceModel),
          m_userInterfaces(userInterfaces),
          m_showMessage(std::move(showMessage)),
          m_closeConnection(std::move(closeConnection))
    {
    }

    bool IsConfirmed() const { return m_state == State::Confirmed; }
    bool IsUnknown() const { return m_state == State::Unknown; }
    void Forget() { m_state = State::Unknown; }

    // Lets Ensure ask again after a wrong multiplexer. What is confirmed stays so.
    void AllowNewCheck();

    // Asks the multiplexer. A wrong one is told to the user in any case, and its connection is closed.
    bool Check(bool tellsSuccess);

    // What is missing: the check, and reading the device as a whole. False if that has failed.
    bool Ensure();

private:
    enum class State
    {
        Unknown,
        Confirmed,
        Wrong
    };

    IDeviceModel& m_deviceModel;
    IUIManager& m_userInterfaces;
    const ShowMessage m_showMessage;
    const std::function<void()> m_closeConnection;
    std::atomic<State> m_state = State::Unknown;
};
