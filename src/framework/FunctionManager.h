// The functions that a DTM offers to the frame.
#pragma once

#include "framework/BaseException.h"
#include "framework/FdtEnumerations.h"

class CUIManager;
class IDTMBaseCallback;
class IDTMNotification;
class IDTMStatus;

class CFunctionManager
{
public:
    void Initialize(IDTMStatus&, IDTMNotification&, CUIManager&, IDTMBaseCallback&) {}

    // All throw CBaseException. The arguments are documents of the frame.
    Text GetXML(std::u16string_view) { throw NotYet(); }
    void ExecuteFunction(std::u16string_view, std::u16string_view) { throw NotYet(); }
    Text FindActiveXClassId(std::u16string_view) { throw NotYet(); }
    Text FindActiveXProgId(std::u16string_view) { throw NotYet(); }
    Text CreatePrintFunctionCall(std::int32_t, bool, FdtOperationPhase, FdtApplicationId) { throw NotYet(); }

private:
    static CBaseException NotYet() { return {u"CFunctionManager", BaseErrorCode::NotSupported}; }
};
