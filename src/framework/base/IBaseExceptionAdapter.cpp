#include "framework/base/IBaseExceptionAdapter.h"

// Do not move this definition to the header, because the vtable of the class must exist just once, in this library.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
