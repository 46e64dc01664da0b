// What all peers have in common: each call that one gets is logged, and then answered as it was told, or else as the
// peer does by itself.
#pragma once

#include "peers/frame/CallLog.h"

#include "platform/Guid.h"
#include "platform/Variant.h"

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <set>

class Peer
{
public:
    // Gives the result of a method: true, false, any number or a text; nothing for a method without one.
    using Work = std::function<Variant()>;

    // From now on calls of this method get this answer in place of what the peer does by itself.
    void SetAnswer(std::u16string_view method, Variant answer);
    void SetAnswer(std::u16string_view method, Work work);
    void Fail(std::u16string_view method, HRESULT result = E_FAIL);

    // Hears each call once it is logged, before the peer answers.
    void Listen(std::function<void(const PeerCall&)> listener) { m_listener = std::move(listener); }

    // The peer no longer has this interface.
    template <typename Interface>
    void TurnOff()
    {
        m_turnedOff.insert(Interface::iid);
    }

    const std::shared_ptr<CallLog>& Log() const { return m_log; }

protected:
    explicit Peer(std::shared_ptr<CallLog> log, std::u16string_view name = {});
    ~Peer() = default;

    struct Argument
    {
        Argument(BSTR value);
        Argument(std::int32_t value);

        Text text;
    };
    using Arguments = std::initializer_list<Argument>;

    // The whole of a method: its name, its arguments, where its result goes, and what the peer does by itself.
    HRESULT Serve(std::u16string_view method, Arguments arguments);
    HRESULT Serve(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result, const Work& own);
    HRESULT Serve(std::u16string_view method, Arguments arguments, BSTR* result, const Work& own);
    HRESULT Serve(std::u16string_view method, Arguments arguments, IUnknown** result, const Work& own);

    bool Has(const GUID& interfaceId) const { return !m_turnedOff.contains(interfaceId); }

private:
    Variant Run(std::u16string_view method, Arguments arguments, const Work& own);

    const std::shared_ptr<CallLog> m_log;
    const Text m_name;
    std::function<void(const PeerCall&)> m_listener;
    std::map<Text, Work, std::less<>> m_answers;
    std::set<GUID> m_turnedOff;
};
