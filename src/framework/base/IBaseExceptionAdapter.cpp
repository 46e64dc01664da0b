#include "framework/base/IBaseExceptionAdapter.h"

IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;
