/*
 * Builds an FDT user message as XML, passes it to the frame application and, where the user has a
 * choice, converts the XML answer to a button. Both ShowDialog() overloads go through
 * RequestDialog(). The overload without buttons lets exceptions reach its caller, while the other
 * logs them and returns None.
 */
#include "framework/frame/UserDialog.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IContainerServices.h"

Text CUserDialog::RequestDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                                FdtMessageButtons buttons, FdtMessageButton defaultButton)
{
    // The template already contains every node that is filled in below. Inserting the texts as
    // node values keeps characters such as & out of the literal markup.
    const XmlDocument message = GetXMLLoader().LoadFromString(
        u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
        u"<FDTUserMessage messageType='' messageButtons='' messageDefault='' title=''><TextLine fdt:string=''/>"
        u"</FDTUserMessage></FDT>",
        false);
    CXMLUtilities::SetNodeValue(message, u"//TextLine/@fdt:string", text);
    CXMLUtilities::SetNodeValue(message, u"//@title", title);
    CXMLUtilities::SetNodeValue(message, u"//@messageType", MessageTypeToText(type));
    CXMLUtilities::SetNodeValue(message, u"//@messageButtons", MessageButtonsToText(buttons));
    CXMLUtilities::SetNodeValue(message, u"//@messageDefault", MessageButtonToText(defaultButton));

    const Text xml = message.ToXml();
    // Validates the same string that is sent, so an invalid message never reaches the frame
    // application.
    GetXMLLoader().Validate(u"CUserDialog::ShowDialog", xml, true);
    return m_frameServices.UserDialog(xml);
}

void CUserDialog::ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text)
{
    // The answer is ignored, because OK is the only button.
    RequestDialog(type, title, text, FdtMessageButtons::Ok, FdtMessageButton::Ok);
}

FdtPressedButton CUserDialog::ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                                         FdtMessageButtons buttons, FdtMessageButton defaultButton) noexcept
try {
    // RequestDialog() is called inside the try block, so a failure to build or send the message
    // also results in None.
    const XmlDocument response =
        GetXMLLoader().LoadFromString(RequestDialog(type, title, text, buttons, defaultButton), false);
    return TextToMessageButton(CXMLUtilities::GetNodeValue(response, u"//@resultMessage", true));
} catch (...) {
    LogException({});
    return FdtPressedButton::None;
}
