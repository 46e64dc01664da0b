#include "framework/base/IBaseExceptionAdapter.h"

// Defined here and not in the header, so that only this library contains the vtable of the class.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
