// The base class of the simulated objects (peers) that the DTM communicates with, such as the frame, a parent or a
// child. A peer logs each call that it receives. Then it runs its own implementation of the method, unless the test has
// replaced this implementation with SetResult() or SetError().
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
    // Implements a method, and returns its result: a bool, a number, a string or an object. Returns an empty Variant if
    // the method has no result.
    using MethodImplementation = std::function<Variant()>;

    // Replace the peer's own implementation of a method: by a fixed result, by a function, or by an error.
    void SetResult(std::u16string_view method, Variant result);
    void SetResult(std::u16string_view method, MethodImplementation work);
    void SetError(std::u16string_view method, HRESULT result = E_FAIL);

    // Sets a function that is called for each call, after the call has been logged and before the method runs.
    void SetListener(std::function<void(const PeerCall&)> listener) { m_listener = std::move(listener); }

    // From now on, the peer behaves as if it did not implement this interface.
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

    // Derived classes implement each interface method by calling ServeCall(). This function logs the call, runs
    // `implementation` or the replacement that a test has set, and stores the returned value in `result`.
    HRESULT ServeCall(std::u16string_view method, Arguments arguments);
    HRESULT ServeCall(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result,
                      const MethodImplementation& implementation);
    HRESULT ServeCall(std::u16string_view method, Arguments arguments, BSTR* result,
                      const MethodImplementation& implementation);
    HRESULT ServeCall(std::u16string_view method, Arguments arguments, IUnknown** result,
                      const MethodImplementation& implementation);

    bool HasInterface(const GUID& interfaceId) const { return !m_removedInterfaces.contains(interfaceId); }

private:
    Variant LogAndRun(std::u16string_view method, Arguments arguments, const MethodImplementation& implementation);

    const std::shared_ptr<CallLog> m_log;
    const Text m_name;
    std::function<void(const PeerCall&)> m_listener;
    std::map<Text, MethodImplementation, std::less<>> m_results;
    std::set<GUID> m_removedInterfaces;
};
