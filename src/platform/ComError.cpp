#include "platform/ComError.h"
