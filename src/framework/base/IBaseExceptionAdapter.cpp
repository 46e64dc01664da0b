#include "framework/base/IBaseExceptionAdapter.h"

// Do not move this destructor to the header, because only this library must contain the vtable of the class.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
