#include "framework/base/IBaseExceptionAdapter.h"

// Defined here instead of in the header, so that only this library contains the vtable of the class.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
