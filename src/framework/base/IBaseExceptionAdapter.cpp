#include "framework/base/IBaseExceptionAdapter.h"

// Defined here rather than in the header, so that only this library contains the vtable.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
