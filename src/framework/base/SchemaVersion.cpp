/*
 * Reads the major version before the first dot and the other parts from the digits after the last
 * dot.
 */
#include "framework/base/SchemaVersion.h"

#include "common/Conversions.h"
#include "common/StringUtilities.h"
#include "framework/base/BaseException.h"

void SchemaVersion::Parse(std::u16string_view text)
{
    if (!CStringUtilities::Contains(text, u"."))
        throw CBaseException(u"SchemaVersion::Parse", BaseErrorCode::InvalidSchemaVersion);

    major = static_cast<std::uint32_t>(CConversions::to_long(CStringUtilities::BeforeFirstOf(text, u".")));
    const Text digits = CStringUtilities::AfterLastOf(text, u".");
    std::size_t position = 0;
    // For "1.21", `digits` is "21": minor becomes 2, release becomes 1, and build keeps its
    // earlier value. A character that is not a digit gives 0.
    for (std::uint32_t* part : {&minor, &release, &build}) {
        if (position == digits.size()) return;
        const char16_t digit = digits[position++];
        *part = digit >= u'0' && digit <= u'9' ? digit - u'0' : 0;
    }
}
