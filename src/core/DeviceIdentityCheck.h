// Checks whether the connected multiplexer is one that this program is allowed to work with, and remembers the result.
// Functions of the multiplexer are executed only after a successful check.
//
// CheckIdentity() and EnsureIdentityConfirmed() must be called on the command worker. All other functions are
// thread-safe.
#pragma once

#include "framework/base/FdtEnumerations.h"

#include <atomic>
#include <functional>

class IDeviceModel;
class IUIManager;

class CDeviceIdentityCheck
{
public:
    // Shows a message and returns before the user has closed it. `title` and `text` are keys in the language file.
    using ShowMessage = std::function<void(FdtMessageType type, std::u16string_view title, std::u16string_view text)>;

    // `deviceModel` and `userInterfaces` must outlive this object.
    CDeviceIdentityCheck(IDeviceModel& deviceModel, IUIManager& userInterfaces, ShowMessage showMessage,
                         std::function<void()> closeConnection)
        : m_deviceModel(deviceModel),
          m_userInterfaces(userInterfaces),
          m_showMessage(std::move(showMessage)),
          m_closeConnection(std::move(closeConnection))
    {
    }

    bool IsConfirmed() const { return m_state == State::Confirmed; }
    bool IsUnknown() const { return m_state == State::Unknown; }
    void ResetResult() { m_state = State::Unknown; }

    // Clears the result if the last check failed, so that EnsureIdentityConfirmed() checks again. Has no effect after a
    // successful check.
    void AllowCheckAfterFailure();

    // Checks the connected multiplexer now. If it is not allowed, shows an error message, closes the connection and
    // returns false. On success, shows a message only if `reportSuccess` is true.
    bool CheckIdentity(bool reportSuccess);

    // Checks the multiplexer and reads its parameters, unless this has already been done. Returns false if the
    // multiplexer is not allowed or if the parameters cannot be read.
    bool EnsureIdentityConfirmed();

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
