#include "DeviceModel/methods/MessageVariables.h"

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/methods/MethodExceptions.h"
#include "DeviceModel/methods/MethodVariableVM.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/ParameterBase.h"
#include "platform/Numbers.h"

#include <algorithm>
#include <optional>

static std::optional<std::uint32_t> ParseArgumentIndex(std::u16string_view reference)
{
    const auto isDigit = [](char16_t character) { return character >= u'0' && character <= u'9'; };
    if (reference.empty() || !std::ranges::all_of(reference, isDigit)) return std::nullopt;
    return ParseUnsignedOrZero(reference);
}

static Text ValueOf(std::u16string_view reference, const MessageVariables& variables)
{
    const CParameterBase* parameter = nullptr;
    if (const auto index = ParseArgumentIndex(reference)) {
        if (*index < variables.argumentIds.size())
            parameter =
                variables.parameters.GetVirtualMemory(c_onlineStoreId).GetParameter(variables.argumentIds[*index]);
    } else {
        parameter = variables.locals.GetLocalVariable(reference);
    }
    if (!parameter) throw invalid_message_exception();
    return parameter->GetEngineeringValue();
}

Text ExpandMessage(std::u16string_view message, const MessageVariables& variables)
{
    Text expanded;
    for (;;) {
        const std::size_t percent = message.find(u'%');
        const std::size_t open = message.find(u'{', percent);
        const std::size_t close = message.find(u'}', open);
        if (percent == Text::npos || open == Text::npos || close == Text::npos) return expanded += message;

        // Find the last "%" before the "{", because the message can contain other percent signs: "100 % of %{0}".
        const std::size_t start = message.rfind(u'%', open);
        expanded += message.substr(0, start); // Any text between "%" and "{" is dropped.
        expanded += ValueOf(message.substr(open + 1, close - open - 1), variables);
        message.remove_prefix(close + 1);
    }
}
