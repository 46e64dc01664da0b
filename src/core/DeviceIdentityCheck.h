// Checks whether this DTM may be used with the connected multiplexer, and remembers the answer. Thread-safe, except
// where noted.
#pragma once

#include "framework/base/FdtEnumerations.h"

#include <atomic>
#include <functional>

class IDeviceModel;
class IUIManager;

class CDeviceIdentityCheck
{
public:
    // Shows a message from the language file, without waiting for the user to close it.
    using ShowMessage =
        std::function<void(FdtMessageType type, std::u16string_view titleKey, std::u16string_view textKey)>;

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

    void ClearFailedResult(); // After a failed check, lets EnsureIdentityConfirmed() try again.

    // Checks whether the expected multiplexer is connected. If not, shows an error message and closes the connection.
    // Call this only on the command worker thread.
    bool CheckIdentity(bool reportSuccess);

    // Checks the multiplexer's identity and reads its parameters, unless this has already been done. Returns false on
    // failure. Call this only on the command worker thread.
    bool EnsureIdentityConfirmed();

private:
    enum class State
    {
        Unknown,
        Confirmed,
        NotAllowed
    };

    IDeviceModel& m_deviceModel;
    IUIManager& m_userInterfaces;
    const ShowMessage m_showMessage;
    const std::function<void()> m_closeConnection;
    std::atomic<State> m_state = State::Unknown;
};
