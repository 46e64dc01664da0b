#include "framework/base/IBaseExceptionAdapter.h"

// Here, so that this library alone holds the class's table.
IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
