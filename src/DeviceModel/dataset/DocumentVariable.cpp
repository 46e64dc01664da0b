/*
 * Turns one parameter of a store into an entry of the printed document. InsertDocumentVariable()
 * first filters out what cannot or should not be printed, then adds the label and value, the unit
 * and, for numeric parameters, the range. The type of the parameter decides how its value is
 * written.
 */
#include "DeviceModel/dataset/DocumentVariable.h"

#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/parameters/BitEnumParameter.h"
#include "DeviceModel/parameters/EnumParameter.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/Documentation.h"
#include "platform/Format.h"

// Returns the text to print: the label of an enumeration value, or the value itself.
static Text GetDisplayText(const CPrimitiveParameter& parameter)
{
    // An enumeration value that is not among the possible values has no label to print, so it
    // falls through to the engineering value at the end.
    const auto* const choice = dynamic_cast<const CEnumParameter*>(&parameter);
    if (choice && choice->IsPossibleValue(choice->GetValueWrapper().GetUInt32()))
        return GetLanguageText(choice->GetLabelForCurrentValue());
    if (dynamic_cast<const CBitEnumParameter*>(&parameter)) {
        // Two hexadecimal digits are printed per transmitted byte. With a transmit size of 2, the
        // first Format() call yields 0x%04X, and the value 255 is then printed as 0x00FF.
        const Text pattern = Format(u"0x%%0%uX", 2 * parameter.GetTransmitSize());
        return Format(pattern, parameter.GetValueWrapper().GetUInt32());
    }
    return parameter.GetEngineeringValue();
}

static void AddDocumentRanges(CDocumentation& document, const CNumericParameter& parameter)
{
    if (GetValueFamily(parameter.GetDataType()) == ValueFamily::Index || parameter.HasTypeRange()) return;
    for (const CNumericRange& range : parameter.GetRanges())
        if (range != CNumericRange()) document.AddRange(parameter.GetMinimumText(), parameter.GetMaximumText());
}

void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& store, std::uint32_t parameter,
                            IDeviceModelLogger& logger)
{
    if (!store.HasParameter(parameter)) return;
    const auto* const primitive = dynamic_cast<const CPrimitiveParameter*>(store.GetParameter(parameter));
    if (!primitive || !primitive->IsVisible()) return;
    // Only online memory is tested for complete reception; values from other stores are printed
    // without this check.
    if (store.IsOnlineMemory() && !primitive->IsFullyReceived()) return;
    // A failure is logged here and goes no further, so the caller can carry on with the next
    // parameter.
    try {
        document.AddDocumentVariable(GetLanguageText(primitive->GetLabel()), GetDisplayText(*primitive));
        document.AddUnit(primitive->GetUnit());
        if (const auto* const number = dynamic_cast<const CNumericParameter*>(primitive))
            AddDocumentRanges(document, *number);
    } catch (...) {
        logger.Log(ModelLogLevel::Error,
                   u"CDocumentationService::InsertDocumentVariable - failed to create <DocumentVariable> for Parameter",
                   {});
    }
}
