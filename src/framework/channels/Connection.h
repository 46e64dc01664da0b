#pragma once

#include "framework/base/RegisteredInterface.h"
#include "framework/channels/IConnection.h"

#include <map>
#include <mutex>

class CConnection final : public IConnection
{
public:
    // Throws CBaseException (InterfaceNotRegistered) if `callback` cannot be made available to other threads.
    explicit CConnection(IFdtCommunicationEvents* callback);

    ComPtr<IFdtCommunicationEvents> GetCommunicationEvents() const override { return m_childCallback.Get(); }
    Text GetCommunicationReference() const override { return m_reference; }
    void SetProperty(std::u16string_view name, std::u16string_view value) override;
    Text GetProperty(std::u16string_view name) const override;

    void BeginOptimization() override;
    void EndOptimization() override;

private:
    const CRegisteredInterface<IFdtCommunicationEvents> m_childCallback;
    const Text m_reference; // A new GUID for each connection.

    mutable std::mutex m_mutex; // Guards the members below.
    std::map<Text, Text, std::less<>> m_properties;
    ComPtr<IFdtCommunicationEvents> m_callbackDuringOptimization;
};
