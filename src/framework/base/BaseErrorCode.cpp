/*
 * Finds the built-in English text of an error code by its position in a table. The table has no
 * codes of its own, so its order must follow the enumeration exactly.
 */
#include "framework/base/BaseErrorCode.h"

#include <iterator>

// In the order of BaseErrorCode. Keep the spelling mistakes, because people search the logs for these texts.
static constexpr std::u16string_view c_errorTexts[] = {
    u"Not specified", // Code 512
    u"Invalid index",
    u"Invalid conversion",
    u"Out of memory",
    u"Unknwon error",
    u"Internal implementation error",
    u"Invalid state transition",
    u"Missing Resource",
    u"Language is not supported",
    u"Missing Registry Entry",
    u"Stream error", // Code 522
    u"Invalid Key",
    u"Item was not found in the collection",
    u"Operation rejected by the state machine",
    u"Invalid XML format",
    u"FDT schema path is not available",
    u"Class is not initialized",
    u"DataSet is locked",
    u"Function not found",
    u"Not supported",
    u"Function does not support an ActiveX control", // Code 532
    u"Function does not support documentation",
    u"Failed to create a COM object",
    u"The ActiveX ProgId is not valid",
    u"No protocols available",
    u"DTM has open view(s)",
    u"DTM is busy",
    u"DTM is not found in the topology",
    u"Requested interface is not supported",
    u"The parameter document was not accepted",
    u"Invalid Communication Pointer", // Code 542
    u"Cannot create object",
    u"Failed to create thread",
    u"Missing attribute in XML",
    u"Invalid communication reference",
    u"InvokeId was modified",
    u"Interface cannot be registered to the global interface table",
    u"Catched COM wrapper exception",
    u"Catched standard C++ exception",
    u"Invalid function argument",
    u"Expected Xml element not found", // Code 552
    u"Type mismatch",
    u"Unknown type",
    u"Invalid communication data",
    u"Requested information is not available",
    u"Protocol is not supported",
    u"Invalid XPath",
    u"Tag contains an invalid character",
    u"Unknown Parameter",
    u"DataSet cannot be locked",
    u"DataSet cannot be unlocked", // Code 562
    u"FDT communication error",
    u"DPV1 error code",
    u"Timeout",
    u"Connection aborted",
    u"Request denied",
    u"No response available",
    u"Channel parameters not accepted",
    u"No job found for request",
    u"Unsupported FDT version",
    u"Missing File", // Code 572
    u"Schema version error",
    u"Protocol specific schema not found",
    u"Device type not supported",
    u"Channel scan operation failed",
    u"Channel is protected and cannot be modified",
    u"No connection is established",
    u"Unexpected response received",
    u"Insufficient COM marshaling",
    u"The file content is unexpected",
    u"The requested channel object was not found", // Code 582
    u"Call to Frame Application returned an error or was not accepted",
};

// The codes run from 512 to 583, so 583 - 512 + 1 = 72 texts are required. This catches a missing
// or surplus text, but not two texts in the wrong order. If a code is added after FrameCallFailed,
// name the new last code here, and add its text at the end of the table.
static_assert(std::size(c_errorTexts) ==
              std::size_t(BaseErrorCode::FrameCallFailed) - std::size_t(BaseErrorCode::NoSpecificCode) + 1);

// The returned view points to a string literal and stays valid for the life of the program. A code
// converted from a plain number may lie outside the enumeration, which is why the range is
// checked.
std::u16string_view GetDefaultErrorText(BaseErrorCode code)
{
    // For example, StreamError is 522, which gives index 10 and "Stream error". FrameCallFailed
    // gives 71, the last entry, and 584 would give 72 and fail the check. The conversion to
    // unsigned matters: 16-bit operands would be promoted to int, and 511 would then give -1
    // instead of a huge index.
    const auto first = static_cast<unsigned>(BaseErrorCode::NoSpecificCode);
    // If `code` is less than `first`, `index` becomes huge and fails the check below.
    const auto index = static_cast<unsigned>(code) - first;
    return index < std::size(c_errorTexts) ? c_errorTexts[index] : u"_not_found_";
}
