#include "DeviceModel/parameters/ReferenceParameterBase.h"

#include "DeviceModel/LanguageError.h"

void CReferenceParameterBase::ThrowUnsupported() { ThrowLocalizedError(u"DATATYPE_UNSUPPORTED_OPERATION"); }
