#include "DeviceModel/parameters/StandardHartParameterInitializer.h"

#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/ParameterFactory.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "common/HartProtocol.h"

namespace {
constexpr struct
{
    std::uint8_t bit;
    const char16_t* label;
    BitStatus status;
} c_deviceStatus[] = {
    {HartDeviceStatus::PrimaryVariableOutOfLimits, u"PV_out_of_limits", BitStatus::Warning},
    {HartDeviceStatus::OtherVariableOutOfLimits, u"Non_PV_out_of_limits", BitStatus::Warning},
    {HartDeviceStatus::LoopCurrentSaturated, u"PV_analog_output_saturated", BitStatus::Warning},
    {HartDeviceStatus::LoopCurrentFixed, u"PV_analog_output_fixed", BitStatus::Warning},
    {HartDeviceStatus::MoreStatusAvailable, u"more_status_available", BitStatus::Ok},
    {HartDeviceStatus::ColdStart, u"cold_start", BitStatus::Ok},
    {HartDeviceStatus::ConfigurationChanged, u"configuration_changed", BitStatus::Ok},
    {HartDeviceStatus::Malfunction, u"device_malfunction", BitStatus::Error},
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
    status.SetHandling(ParameterAccess::Read);
    status.SetRefreshing(true);
    status.SetControlType(BitControlType::CheckBoxes);
    for (const auto& [bit, label, bitStatus] : c_deviceStatus) {
        status.AddPossibleValue(bit, label, {});
        status.SetStatusForValue(bit, bitStatus);
    }
}
