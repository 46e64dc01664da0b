#include "peers/frame/Peer.h"

#include "platform/ComError.h"
#include "platform/Numbers.h"
#include "platform/Thread.h"

namespace {

// Calls the function and stores its return value. Converts an exception into an error code.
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

void Peer::SetAnswer(std::u16string_view method, Variant result)
{
    SetAnswer(method, [result] { return result; });
}

void Peer::SetAnswer(std::u16string_view method, Work work)
{
    m_answers.insert_or_assign(Text(method), std::move(work));
}

void Peer::Fail(std::u16string_view method, HRESULT result)
{
    SetAnswer(method, [result]() -> Variant { throw ComError(result); });
}

HRESULT Peer::Serve(std::u16string_view method, Arguments arguments)
{
    Variant nothing;
    return Fill(&nothing, [&] { return Run(method, arguments, [] { return Variant(); }); });
}

HRESULT Peer::Serve(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result, const Work& implementation)
{
    return Fill(result,
                [&] { return static_cast<VARIANT_BOOL>(VariantToInt(Run(method, arguments, implementation))); });
}

HRESULT Peer::Serve(std::u16string_view method, Arguments arguments, BSTR* result, const Work& implementation)
{
    return Fill(result, [&] { return AllocateBstr(VariantToText(Run(method, arguments, implementation))); });
}

HRESULT Peer::Serve(std::u16string_view method, Arguments arguments, IUnknown** result, const Work& implementation)
{
    return Fill(result, [&] {
        Variant object = Run(method, arguments, implementation);
        return object.Type() == VT_UNKNOWN ? object.Detach().unknown : nullptr;
    });
}

Variant Peer::Run(std::u16string_view method, Arguments arguments, const Work& implementation)
{
    PeerCall call{m_name, Text(method), {}, Thread::CurrentId()};
    for (const Argument& argument : arguments)
        call.arguments.push_back(argument.text);
    m_log->Add(call);
    if (m_listener) m_listener(call);

    const auto found = m_answers.find(method);
    // Copy the function, because it may call SetAnswer, which would destroy it while it runs.
    const Work work = found != m_answers.end() ? found->second : implementation;
    return work();
}
