// The DTM of an instrument, below a channel of a multiplexer's DTM. It lives on the thread that makes it. What arrives
// stands in the log under its name: "child.OnConnectResponse(i1, ...)".
#pragma once

#include "peers/frame/Peer.h"

#include "fdt/IDtmParameter.h"
#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtCommunicationEvents.h"
#include "fdt/IFdtCommunicationEvents2.h"

#include "platform/ComObject.h"

// Without IFdtCommunicationEvents2 (TurnOff) it is an old one.
class ChildDtm final : public ComObject<IDtmParameter, IFdtCommunicationEvents, IFdtCommunicationEvents2>, public Peer
{
public:
    ChildDtm(std::shared_ptr<CallLog> log, std::u16string_view name);

    // What its parameter document says.
    Text tag = u"LT-1";
    Text address = u"0";
    Text busCategories = u"<fdt:BusCategory busCategory='036D1498-387B-11D4-86E1-00E0987270B9'/>";

    enum class NewAddress
    {
        Taken,
        Refused,
        Ignored // Although it says that it took it.
    };
    NewAddress newAddress = NewAddress::Taken;

    // Requests on its channel. False if the channel refuses. The answers come later.
    void Join(ComPtr<IFdtCommunication> channel) { m_channel = std::move(channel); }
    bool Connect(std::u16string_view invokeId);
    bool Exchange(std::u16string_view invokeId, std::uint8_t command, std::u16string_view bytes = {});
    bool Disconnect(std::u16string_view invokeId);

    const Text& Reference() const { return m_reference; } // Of its connection; empty if it has none.

private:
    bool Offers(const GUID& interfaceId) const override { return Has(interfaceId); }

    HRESULT GetParameters(BSTR parameterPath, BSTR* parameters) override;
    HRESULT SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result) override;

    HRESULT OnAbort(BSTR communicationReference) override;
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override;
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override;

    void TakeReference(BSTR response);

    ComPtr<IFdtCommunication> m_channel;
    Text m_reference;
};
