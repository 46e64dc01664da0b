#include "DeviceModel/parameters/TextValueWrapper.h"

Text CTextValueWrapper::GetString() const { return Decode(ReadFrom(LockValues().working)); }

void CTextValueWrapper::SetString(std::u16string_view text)
{
    const std::vector<std::uint8_t> bytes = Encode(text);
    {
        const LockedValues values = LockValues();
        if (IsIn(values.working) && UpToNul(Decode(ReadFrom(values.working))) == UpToNul(text)) return;
        values.working.Write(bytes, Offset());
    }
    NotifyValueChanged();
}
