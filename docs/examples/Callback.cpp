// Example of calls between threads: an oven reports temperatures to a listener on the main thread.
#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/InterfaceTable.h"
#include "platform/Proxy.h"
#include "platform/Thread.h"

#include <iostream>

struct IListener : IDispatch
{
    static constexpr GUID iid = u"C2B54AF0-6E57-4D5E-8C0B-3B1B6F0E9A51"_guid;

    virtual HRESULT OnTemperature(std::int32_t degrees) = 0;

protected:
    ~IListener() = default;
};

// Other threads call this proxy instead of the listener. It forwards each call to the listener's thread.
class ListenerProxy final : public Proxy<IListener>
{
    using Proxy::Proxy;
    HRESULT OnTemperature(std::int32_t degrees) override { return Call(&IListener::OnTemperature, degrees); }
};
const ProxyRegistration<ListenerProxy> proxies;

class Listener final : public ComObject<IListener>
{
    HRESULT OnTemperature(std::int32_t degrees) override
    {
        std::cout << degrees << " degrees\n";
        return S_OK;
    }
};

int main()
{
    const ApartmentScope apartment;
    const ComPtr<Listener> listener = MakeObject<Listener>();
    const std::uint32_t cookie = InterfaceTable::Register(listener.Get());

    Thread oven([cookie] {
        const ApartmentScope ovenApartment;
        const ComPtr<IListener> remoteListener = InterfaceTable::Get<IListener>(cookie);
        for (const std::int32_t degrees : {20, 120, 220})
            ThrowIfFailed(remoteListener->OnTemperature(degrees));
    });
    WaitForObjectPumpingMessages(oven.GetEndedEvent()); // The oven's calls to the listener run during this wait.

    InterfaceTable::Revoke(cookie);
}
