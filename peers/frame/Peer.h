// The base class of the peers. A peer simulates an object that the DTM communicates with, such as the frame, a parent
// or a child. It logs each call that it receives. Then it returns the answer that has been set for the method, or
// otherwise runs its own implementation.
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
    // Returns the result of a method: a bool, a number, a string or an object. Empty if the method has no result.
    using Work = std::function<Variant()>;

    // From now on, calls of this method return this answer. The peer's own implementation does not run.
    void SetAnswer(std::u16string_view method, Variant answer);
    void SetAnswer(std::u16string_view method, Work work);
    void Fail(std::u16string_view method, HRESULT result = E_FAIL);

    // Sets a function that is called for each call, after it has been logged and before it is answered.
    void SetListener(std::function<void(const PeerCall&)> listener) { m_listener = std::move(listener); }

    // Removes an interface: from now on, the peer does not offer it.
    template <typename Interface>
    void RemoveInterface()
    {
        m_removedInterfaces.insert(Interface::iid);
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

    // Implement a method of an interface. `own` is the peer's own implementation.
    HRESULT Serve(std::u16string_view method, Arguments arguments);
    HRESULT Serve(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result, const Work& own);
    HRESULT Serve(std::u16string_view method, Arguments arguments, BSTR* result, const Work& own);
    HRESULT Serve(std::u16string_view method, Arguments arguments, IUnknown** result, const Work& own);

    bool Has(const GUID& interfaceId) const { return !m_removedInterfaces.contains(interfaceId); }

private:
    Variant Run(std::u16string_view method, Arguments arguments, const Work& own);

    const std::shared_ptr<CallLog> m_log;
    const Text m_name;
    std::function<void(const PeerCall&)> m_listener;
    std::map<Text, Work, std::less<>> m_answers;
    std::set<GUID> m_removedInterfaces;
};
