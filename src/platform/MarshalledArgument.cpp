#include "platform/MarshalledArgument.h"

MarshalledVariant::MarshalledVariant(const VARIANT& value)
{
    if (value.vt != VT_UNKNOWN && value.vt != VT_DISPATCH) {
        m_value = Variant(value);
        return;
    }
    m_value = Variant::ZeroOrNull(value.vt);
    if (!value.unknown) return;
    if (value.vt == VT_UNKNOWN)
        m_remote = RemoteObject::FromObject(value.unknown, IUnknown::iid);
    else
        m_remote = RemoteObject::FromObject(value.dispatch, IDispatch::iid);
}

Variant MarshalledVariant::Unmarshal() const
{
    const ComPtr<IUnknown> object = RemoteObject::GetForCurrentThread(m_remote);
    if (!object) return m_value;
    if (m_value.Type() == VT_UNKNOWN) return object.Get();
    return static_cast<IDispatch*>(object.Get());
}
