/*
 * Asks a DTM for its function list and turns each entry into a record that a menu can show and
 * open. For every element with a functionId, ReadFunctions builds the call document first, because
 * the DTM needs it to name the ProgID of the user interface. The label comes from the entry itself
 * or from its application id.
 */
#include "peers/window/DeviceFunctions.h"

#include "fdt/IDtmActiveXInformation.h"

#include "platform/ClassRegistry.h"
#include "platform/Xml.h"

#include <algorithm>

// DTMs provide no labels for standard functions, so derive these labels from the application id.
static Text LabelOf(const XmlNode& function)
{
    if (const std::optional<Text> label = function.AttributeValue(u"label")) return *label;
    constexpr std::pair<std::u16string_view, std::u16string_view> names[] = {
        {u"fdtOnlineParameterize", u"Online parameters"},
        {u"fdtOfflineParameterize", u"Offline parameters"},
        {u"fdtConfiguration", u"Configuration"},
    };
    // The id may sit on the function or on a descendant. An unknown id becomes the label as it is,
    // and a missing one gives an empty label.
    const XmlNode application = function.SelectOne(u".//@applicationId");
    const Text id = application ? application.InnerText() : Text();
    const auto found = std::ranges::find(names, id, &std::pair<std::u16string_view, std::u16string_view>::first);
    return found == std::end(names) ? id : Text(found->second);
}

static Text GetVersionedProgId(const ComPtr<IDtmActiveXInformation>& dtm, const Text& functionCall)
{
    Bstr progId;
    // The result is not checked: if the call fails and sets nothing, the ProgID stays empty. The
    // same happens if the DTM lacks the interface.
    if (dtm) dtm->GetActiveXProgId(Bstr(functionCall).Get(), progId.Out());
    return Text(progId);
}

std::vector<DeviceFunction> ReadFunctions(const ComPtr<IUnknown>& dtm)
{
    const Bstr runtime(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml' operationPhase='runtime'/>");
    Bstr document;
    ThrowIfFailed(dtm.As<IDtm>()->GetFunctions(runtime.Get(), document.Out()));

    std::vector<DeviceFunction> functions;
    const XmlLoadResult loaded = LoadXml(document.View());
    // A document that does not parse counts as an empty list, while a failed GetFunctions call
    // throws.
    if (!loaded) return functions;
    for (const XmlNode& function : loaded.document.Select(u"//*[@functionId]")) {
        // The id is escaped because it lands inside a quoted attribute. The dereference is valid,
        // as the query selects only elements that have a functionId.
        const Text call = u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' "
                          u"xmlns:func='x-schema:DTMFunctionsSchema.xml'><FDTFunctionCall func:functionId='" +
                          EscapeXml(*function.AttributeValue(u"functionId")) + u"'/></FDT>";
        const bool isEnabled = static_cast<bool>(function.SelectOne(u"./Status[@enabled='1']"));
        const Text progId = GetVersionedProgId(dtm.As<IDtmActiveXInformation>(), call);
        functions.push_back({.label = LabelOf(function),
                             .functionCallDocument = call,
                             .progId = progId,
                             .isAvailable = isEnabled && ClassRegistry::FindByProgId(progId).has_value()});
    }
    return functions;
}
