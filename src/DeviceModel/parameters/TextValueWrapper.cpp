#include "DeviceModel/parameters/TextValueWrapper.h"

Text CTextValueWrapper::GetString() const { return Decode(ReadFrom(LockValues().workingCopy)); }

void CTextValueWrapper::SetString(std::u16string_view text)
{
    const std::vector<std::uint8_t> bytes = Encode(text);
    {
        const LockedValues values = LockValues();
        // If the stored text and the new text differ only after the first NUL, the user has not changed anything.
        if (IsStoredIn(values.workingCopy) &&
            TruncateAtNul(Decode(ReadFrom(values.workingCopy))) == TruncateAtNul(text))
            return;
        values.workingCopy.Write(bytes, GetBufferOffset());
    }
    NotifyValueChanged();
}
