#include "DeviceModel/parameters/ReferenceParameter.h"

#include "DeviceModel/LanguageError.h"

void CReferenceParameter::ThrowUnsupported() { ThrowLanguageText(u"DATATYPE_UNSUPPORTED_OPERATION"); }
