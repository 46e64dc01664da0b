// Handles the events of a user interface. Each function returns true if it handled the event.
#pragma once

#include "ui/framework/UIEvents.h"

class IUIEventCallback
{
public:
    virtual bool OnActionEvent(CActionEvent& event) = 0;
    virtual bool OnCommandEvent(CCommandEvent& event) = 0;
    virtual bool OnViewActivatedEvent(CViewActivatedEvent& event) = 0;
    virtual bool OnViewRequestEvent(CViewRequestEvent& event) = 0;
    virtual bool OnBitEnumSetEvent(CBitEnumSetEvent& event) = 0;
    virtual bool OnComboBoxSetEvent(CComboBoxSetEvent& event) = 0;
    virtual bool OnTextDataSetEvent(CTextDataSetEvent& event) = 0;
    virtual bool OnGenericSetEvent(CGenericSetEvent& event) = 0;
    virtual bool OnOptionSetEvent(COptionSetEvent& event) = 0;

protected:
    ~IUIEventCallback() = default;
};
