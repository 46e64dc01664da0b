#include "DeviceModel/parameters/TextValueWrapper.h"

Text CTextValueWrapper::GetString() const { return Decode(ReadFrom(LockValues().workingCopy)); }

void CTextValueWrapper::SetString(std::u16string_view text)
{
    const std::vector<std::uint8_t> bytes = Encode(text);
    {
        const LockedValues values = LockValues();
        // Ignore differences after the first NUL, because they do not come from the user.
        if (IsStoredIn(values.workingCopy) &&
            TruncateAtNul(Decode(ReadFrom(values.workingCopy))) == TruncateAtNul(text))
            return;
        values.workingCopy.Write(bytes, GetBufferOffset());
    }
    NotifyValueChanged();
}
