// Remembers whether the connected multiplexer is one that the DTM may serve. This must be confirmed before functions of
// the multiplexer are executed.
//
// Check() and EnsureConfirmed() must be called on the command worker. All other functions are thread-safe.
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

    // `deviceModel` and `userInterfaces` must outlive this object.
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

    // Allows EnsureConfirmed() to check again after the wrong multiplexer was connected. A confirmed multiplexer stays
    // confirmed.
    void AllowNewCheck();

    // Identifies the multiplexer. If it is the wrong one, shows an error message, closes the connection and returns
    // false. Shows a success message only if `reportSuccess` is true.
    bool Check(bool reportSuccess);

    // Checks the identity of the multiplexer and reads its parameters, unless this has already been done. Returns false
    // on failure.
    bool EnsureConfirmed();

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
