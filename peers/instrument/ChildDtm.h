// A simulated instrument DTM, which is connected to a channel of the multiplexer's DTM. It belongs to the thread that
// creates it. It logs the calls that it receives with its name, such as "child.OnConnectResponse(i1, ...)".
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
    ChildDtm(std::shared_ptr<CallLog> log, std::u16string_view name);

    // The content of the document that GetParameters returns.
    Text tag = u"LT-1";
    Text address = u"0";
    Text busCategories = u"<fdt:BusCategory busCategory='036D1498-387B-11D4-86E1-00E0987270B9'/>";

    // How the DTM reacts when the multiplexer's DTM assigns a new address to it.
    enum class AddressChange
    {
        Accepted,
        Rejected,
        Ignored // Reports success, but keeps the old address.
    };
    AddressChange addressChange = AddressChange::Accepted;

    // SetChannel must be called first. The other functions send a request to the channel, and return false if the
    // channel rejects it. The response arrives later as a call to this DTM.
    void SetChannel(ComPtr<IFdtCommunication> channel) { m_channel = std::move(channel); }
    bool Connect(std::u16string_view invokeId);
    bool SendCommand(std::u16string_view invokeId, std::uint8_t command, std::u16string_view bytes = {});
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

    void StoreReference(BSTR response);

    ComPtr<IFdtCommunication> m_channel;
    Text m_connectionReference;
};
