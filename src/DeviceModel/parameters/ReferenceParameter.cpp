#include "DeviceModel/parameters/ReferenceParameter.h"

#include "DeviceModel/LanguageError.h"

void CReferenceParameter::ThrowUnsupported() { ThrowLocalizedError(u"DATATYPE_UNSUPPORTED_OPERATION"); }
