#include "framework/base/IBaseExceptionAdapter.h"

// Defined here, not in the header, so that the compiler creates the vtable only once.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
