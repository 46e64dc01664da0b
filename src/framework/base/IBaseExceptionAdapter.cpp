#include "framework/base/IBaseExceptionAdapter.h"

// Defined here and not in the header, so that the vtable of the class exists just once, in this library.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
