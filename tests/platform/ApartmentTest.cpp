#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/InterfaceTable.h"
#include "platform/MessageLoop.h"
#include "platform/Proxy.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct ITalker : IDispatch
{
    static constexpr GUID iid = u"7C2B6C1E-2C0B-4B8C-8B3B-0B8E5F0A1C01"_guid;
    virtual HRESULT Talk(BSTR text, ITalker* back, BSTR* answer) = 0;

protected:
    ~ITalker() = default;
};

class TalkerProxy final : public Proxy<ITalker>
{
    using Proxy::Proxy;
    HRESULT Talk(BSTR text, ITalker* back, BSTR* answer) override { return Call(&ITalker::Talk, text, back, answer); }
};
const ProxyRegistration<TalkerProxy> c_talker;

class Talker final : public ComObject<ITalker>
{
public:
    HRESULT Talk(BSTR text, ITalker* back, BSTR* answer) override
    {
        if (back) return back->Talk(text, nullptr, answer);
        *answer = Bstr(ToText(text) + u"!").Detach();
        return S_OK;
    }
};

// A thread with an object of its own, which others fetch by the cookie.
class Home
{
public:
    Home()
    {
        Event ready(Event::Reset::Automatic);
        m_thread = Thread([&] {
            const ApartmentScope scope;
            m_apartment = Apartment::Current();
            cookie = InterfaceTable::Register(static_cast<ITalker*>(MakeObject<Talker>().Get()));
            ready.Set();
            MessageLoop::Run();
            InterfaceTable::Revoke(cookie);
        });
        ready.Wait();
    }
    ~Home() { m_apartment->Quit(); }

    std::uint32_t cookie = 0;

private:
    std::shared_ptr<Apartment> m_apartment;
    Thread m_thread;
};

TEST(Apartment, CallsCrossThreadsAndComeBack)
{
    const Home home;
    const ApartmentScope scope;
    const ComPtr<ITalker> far = InterfaceTable::Get<ITalker>(home.cookie);
    const ComPtr<Talker> near = MakeObject<Talker>();
    Bstr answer;
    EXPECT_EQ(far->Talk(Bstr(u"hello").Get(), near.Get(), answer.Out()), S_OK);
    EXPECT_EQ(answer.View(), u"hello!");
}

} // namespace
