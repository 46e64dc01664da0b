#include "DeviceModel/parameters/ReferenceParameter.h"

#include "DeviceModel/LanguageError.h"

void CReferenceParameter::Refuse() { ThrowLanguageText(u"DATATYPE_UNSUPPORTED_OPERATION"); }
