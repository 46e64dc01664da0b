/*
 * Routes an event to its handler by double dispatch: the virtual Accept() selects the event class,
 * which then calls the matching callback function with its concrete type. The handler's result is
 * returned unchanged and is independent of the error state, so false alone does not mean that an
 * error text was stored.
 */
#include "ui/framework/UIEvents.h"

#include "ui/framework/IUIEventCallback.h"

void CUIEventBase::SetErrorText(std::u16string_view text)
{
    // A later call replaces the text, but the flag stays set.
    m_errorText = text;
    m_hasError = true;
}

bool CTextDataSetEvent::Accept(IUIEventCallback& callback) { return callback.OnTextDataSetEvent(*this); }
bool CCommandEvent::Accept(IUIEventCallback& callback) { return callback.OnCommandEvent(*this); }
bool CActionEvent::Accept(IUIEventCallback& callback) { return callback.OnActionEvent(*this); }
bool CViewRequestEvent::Accept(IUIEventCallback& callback) { return callback.OnViewRequestEvent(*this); }
bool CViewActivatedEvent::Accept(IUIEventCallback& callback) { return callback.OnViewActivatedEvent(*this); }
bool CComboBoxSetEvent::Accept(IUIEventCallback& callback) { return callback.OnComboBoxSetEvent(*this); }
bool CBitEnumSetEvent::Accept(IUIEventCallback& callback) { return callback.OnBitEnumSetEvent(*this); }
bool CGenericSetEvent::Accept(IUIEventCallback& callback) { return callback.OnGenericSetEvent(*this); }
bool COptionSetEvent::Accept(IUIEventCallback& callback) { return callback.OnOptionSetEvent(*this); }
