// The base class for simulated objects (peers) that a DTM communicates with, such as the frame or a parent DTM.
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
    // Returns the result of the method (a bool, number, string or object), or an empty Variant if there is none.
    using MethodImplementation = std::function<Variant()>;

    // These functions replace the peer's implementation of a method, as in frame->SetResult(u"LockDataSet", false).
    void SetResult(std::u16string_view method, Variant result);
    void SetResult(std::u16string_view method, MethodImplementation implementation);
    void SetError(std::u16string_view method, HRESULT result = E_FAIL);

    // Calls `listener` for every incoming call, after the call is logged and before the method runs.
    void SetCallListener(std::function<void(const PeerCall&)> listener) { m_callListener = std::move(listener); }

    // Makes the peer behave as if it did not implement `Interface`.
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

    // Logs a call, then runs `implementation`, or the replacement that the test has set with SetResult() or SetError().
    // Derived classes use HandleCall() to implement the interface methods that tests can replace.
    HRESULT HandleCall(std::u16string_view method, Arguments arguments);
    HRESULT HandleCall(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result,
                       const MethodImplementation& implementation);
    HRESULT HandleCall(std::u16string_view method, Arguments arguments, BSTR* result,
                       const MethodImplementation& implementation);
    HRESULT HandleCall(std::u16string_view method, Arguments arguments, IUnknown** result,
                       const MethodImplementation& implementation);

    bool HasInterface(const GUID& interfaceId) const { return !m_removedInterfaces.contains(interfaceId); }

private:
    Variant LogAndRun(std::u16string_view method, Arguments arguments, const MethodImplementation& implementation);

    const std::shared_ptr<CallLog> m_log;
    const Text m_name;
    std::function<void(const PeerCall&)> m_callListener;
    std::map<Text, MethodImplementation, std::less<>> m_replacements;
    std::set<GUID> m_removedInterfaces;
};
