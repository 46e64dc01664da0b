#include "DeviceModel/parameters/StandardHartParameterInitializer.h"

#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/ParameterFactory.h"
#include "DeviceModel/parameters/StringParameter.h"

namespace {
constexpr struct
{
    std::uint32_t bit;
    const char16_t* label;
    BitStatus status;
} c_deviceStatus[] = {
    {0x01, u"PV_out_of_limits", BitStatus::Warning},           {0x02, u"Non_PV_out_of_limits", BitStatus::Warning},
    {0x04, u"PV_analog_output_saturated", BitStatus::Warning}, {0x08, u"PV_analog_output_fixed", BitStatus::Warning},
    {0x10, u"more_status_available", BitStatus::Ok},           {0x20, u"cold_start", BitStatus::Ok},
    {0x40, u"configuration_changed", BitStatus::Ok},           {0x80, u"device_malfunction", BitStatus::Error},
};
} // namespace

void CStandardHartParameterInitializer::Initialize()
{
    CParameterFactory factory(m_store, m_services);

    CEnumParameter& address = *factory.CreateEnumParameter(1, u"polling_address", ValueType::EEnum8);
    address.SetLabel(u"STANDARD_HART_ADDRESS_LABEL");
    address.SetHelp(u"STANDARD_HART_ADDRESS_HELP");
    for (std::uint32_t value = 0; value < 16; ++value)
        address.AddPossibleValue(value, u"DIGIT_" + NumberToText(value), {});

    CStringParameter& tag = *factory.CreateStringParameter(2, u"tag", ValueType::EPackedAscii, 8);
    tag.SetLabel(u"STANDARD_HART_TAG_LABEL");
    tag.SetHelp(u"STANDARD_HART_TAG_HELP");

    CBitEnumParameter& status = *factory.CreateBitEnumParameter(0, u"device_status", ValueType::EBitEnum8);
    status.SetLabel(u"STANDARD_HART_DEVICE_STATUS_LABEL");
    status.SetHelp(u"FIELD_DEVICE_STATUS_HELP");
    status.SetHandling(ParameterHandling::Read);
    status.SetRefreshing(true);
    status.SetControlType(BitControlType::CheckBoxes);
    for (const auto& [bit, label, bitStatus] : c_deviceStatus) {
        status.AddPossibleValue(bit, label, {});
        status.SetStatusForValue(bit, bitStatus);
    }
}
