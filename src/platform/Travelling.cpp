/*
 * Splits a VARIANT so that it can cross threads: a plain value is copied, while an interface is
 * held as a RemoteObject and resolved again in Unpack().
 */
#include "platform/Travelling.h"

TravellingVariant::TravellingVariant(const VARIANT& value)
{
    if (value.vt != VT_UNKNOWN && value.vt != VT_DISPATCH) {
        m_value = Variant(value);
        return;
    }
    m_value = Variant::Blank(value.vt);
    if (!value.unknown) return;
    if (value.vt == VT_UNKNOWN)
        m_remote = RemoteObject::Of(value.unknown, IUnknown::iid);
    else
        m_remote = RemoteObject::Of(value.dispatch, IDispatch::iid);
}

Variant TravellingVariant::Unpack() const
{
    const ComPtr<IUnknown> object = RemoteObject::Here(m_remote);
    // Plain values and null interfaces have no remote object, so m_value alone describes them.
    if (!object) return m_value;
    if (m_value.Type() == VT_UNKNOWN) return object.Get();
    return static_cast<IDispatch*>(object.Get());
}
