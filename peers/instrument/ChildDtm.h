// The DTM of a simulated instrument on the multiplexer. Use it on the thread that created it.
#pragma once

#include "peers/frame/Peer.h"

#include "fdt/IDtmParameter.h"
#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtCommunicationEvents.h"
#include "fdt/IFdtCommunicationEvents2.h"

#include "platform/ComObject.h"

// Call RemoveInterface<IFdtCommunicationEvents2>() to simulate an older DTM.
class ChildDtm final : public ComObject<IDtmParameter, IFdtCommunicationEvents, IFdtCommunicationEvents2>, public Peer
{
public:
    // The log shows calls to this DTM with the prefix `name`, as in "child.OnConnectResponse(i1, ...)".
    ChildDtm(std::shared_ptr<CallLog> log, std::u16string_view name);

    // GetParameters() returns a document with these values.
    Text tag = u"LT-1";
    Text address = u"0";
    Text busCategories = u"<fdt:BusCategory busCategory='036D1498-387B-11D4-86E1-00E0987270B9'/>";

    // How this child reacts when its parent assigns a new polling address.
    enum class AddressChange
    {
        Accepted,
        Rejected,
        Ignored // Reports success, but keeps the old address.
    };
    AddressChange addressChange = AddressChange::Accepted;

    // Must be called before Connect().
    void SetChannel(ComPtr<IFdtCommunication> channel) { m_channel = std::move(channel); }

    // These functions return false if the channel rejects the request. The response arrives in a call such as
    // OnConnectResponse().
    bool Connect(std::u16string_view invokeId);
    bool SendCommand(std::u16string_view invokeId, std::uint8_t command, std::u16string_view hexBytes = {});
    bool Disconnect(std::u16string_view invokeId);

    const Text& ConnectionReference() const { return m_connectionReference; } // Empty if the DTM is not connected.

private:
    bool OffersInterface(const GUID& interfaceId) const override { return HasInterface(interfaceId); }

    HRESULT GetParameters(BSTR parameterPath, BSTR* parameters) override;
    HRESULT SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result) override;

    HRESULT OnAbort(BSTR communicationReference) override;
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override;
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override;

    void StoreConnectionReference(BSTR response);

    ComPtr<IFdtCommunication> m_channel;
    Text m_connectionReference;
};
