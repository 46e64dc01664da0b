// Checks whether the connected multiplexer is one that the DTM accepts, and remembers the result. Until a check
// succeeds, the DTM rejects requests for the multiplexer's parameters and event log.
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
    // Shows a message, but does not wait until the user closes it. Both texts are keys in the language file.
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

    // Clears the result of a failed check, so that EnsureIdentityConfirmed() checks again. Keeps the result of a
    // successful check.
    void ClearFailedResult();

    // Checks the multiplexer, even if there is already a result. On failure, shows an error message, closes the
    // connection and returns false. On success, shows a message only if `reportSuccess` is true.
    bool CheckIdentity(bool reportSuccess);

    // Checks the multiplexer and reads its parameters, unless both are already done. Returns false on failure.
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
