#include "peers/frame/Peer.h"

#include "platform/ComError.h"
#include "platform/Numbers.h"
#include "platform/Thread.h"

namespace {

// Stores the return value of `function` in `*result`. Converts exceptions into error codes.
template <typename Result, typename Function>
HRESULT Fill(Result* result, Function function)
{
    if (!result) return E_POINTER;
    *result = {};
    try {
        *result = function();
        return S_OK;
    } catch (...) {
        return ResultOfCurrentException();
    }
}

} // namespace

Peer::Peer(std::shared_ptr<CallLog> log, std::u16string_view name) : m_log(std::move(log)), m_name(name) {}

Peer::Argument::Argument(BSTR value) : text(ToText(value)) {}
Peer::Argument::Argument(std::int32_t value) : text(NumberToText(value)) {}

void Peer::SetResult(std::u16string_view method, Variant result)
{
    SetResult(method, [result] { return result; });
}

void Peer::SetResult(std::u16string_view method, MethodImplementation implementation)
{
    m_replacements.insert_or_assign(Text(method), std::move(implementation));
}

void Peer::SetError(std::u16string_view method, HRESULT result)
{
    SetResult(method, [result]() -> Variant { throw ComError(result); });
}

HRESULT Peer::HandleCall(std::u16string_view method, Arguments arguments)
{
    Variant nothing;
    return Fill(&nothing, [&] { return LogAndRun(method, arguments, [] { return Variant(); }); });
}

HRESULT Peer::HandleCall(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result,
                         const MethodImplementation& implementation)
{
    return Fill(result,
                [&] { return static_cast<VARIANT_BOOL>(VariantToInt(LogAndRun(method, arguments, implementation))); });
}

HRESULT Peer::HandleCall(std::u16string_view method, Arguments arguments, BSTR* result,
                         const MethodImplementation& implementation)
{
    return Fill(result, [&] { return AllocateBstr(VariantToText(LogAndRun(method, arguments, implementation))); });
}

HRESULT Peer::HandleCall(std::u16string_view method, Arguments arguments, IUnknown** result,
                         const MethodImplementation& implementation)
{
    return Fill(result, [&] {
        Variant object = LogAndRun(method, arguments, implementation);
        return object.Type() == VT_UNKNOWN ? object.Detach().unknown : nullptr;
    });
}

Variant Peer::LogAndRun(std::u16string_view method, Arguments arguments, const MethodImplementation& implementation)
{
    PeerCall call{m_name, Text(method), {}, Thread::CurrentId()};
    for (const Argument& argument : arguments)
        call.arguments.push_back(argument.text);
    m_log->Add(call);
    if (m_callListener) m_callListener(call);

    const auto found = m_replacements.find(method);
    // Copy the implementation, because it may call SetResult() and replace itself while it is running.
    const MethodImplementation work = found != m_replacements.end() ? found->second : implementation;
    return work();
}
