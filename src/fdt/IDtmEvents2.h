// A DTM uses this interface to tell FDT 1.2.1 frame applications that it is going online or offline.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtmEvents2 : IDispatch
{
    static constexpr GUID iid = u"494FFD2B-6E58-4E42-80DB-85EBDF6E2CF5"_guid;

    virtual HRESULT OnStateTransition(BSTR systemTag, BSTR transition) = 0;

protected:
    ~IDtmEvents2() = default;
};
