// Tests the ids of all interfaces and the order of their methods, because other programs rely on them.
#include "tests/fdt/FakeObject.h"

#include "fdt/IAddressSettingAccess.h"
#include "fdt/IAddressSettingUI.h"
#include "fdt/IAddressSettingUICallback.h"
#include "fdt/IChannelConfiguration.h"
#include "fdt/IChannelDictionary.h"
#include "fdt/IConfigurationUI.h"
#include "fdt/IControlRegistration.h"
#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMCore.h"
#include "fdt/IDTMInfoAccess.h"
#include "fdt/IDTMInformationView.h"
#include "fdt/IDtm.h"
#include "fdt/IDtm2.h"
#include "fdt/IDtmActiveXControl.h"
#include "fdt/IDtmActiveXInformation.h"
#include "fdt/IDtmAuditTrailEvents.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IDtmEvents.h"
#include "fdt/IDtmEvents2.h"
#include "fdt/IDtmInformation.h"
#include "fdt/IDtmInformation2.h"
#include "fdt/IDtmParameter.h"
#include "fdt/IEditableChannelDictionary.h"
#include "fdt/IEthernetComm.h"
#include "fdt/IEthernetComms.h"
#include "fdt/IEthernetCommsCallback.h"
#include "fdt/IEthernetConfig.h"
#include "fdt/IEthernetTerminate.h"
#include "fdt/IExplorerEvents.h"
#include "fdt/IFdtActiveX.h"
#include "fdt/IFdtChannel.h"
#include "fdt/IFdtChannelScan.h"
#include "fdt/IFdtChannelSubTopology.h"
#include "fdt/IFdtChannelSubTopology2.h"
#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtCommunicationEvents.h"
#include "fdt/IFdtCommunicationEvents2.h"
#include "fdt/IFdtContainer.h"
#include "fdt/IFdtDialog.h"
#include "fdt/IFdtEvents.h"
#include "fdt/IFdtFunctionBlockData.h"
#include "fdt/IFdtTopology.h"
#include "fdt/IInstrumentListUI.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "fdt/IScanIdentificationEvents.h"
#include "fdt/ISerialComms.h"
#include "fdt/ISerialCommsCallback.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/IUICtrl.h"
#include "fdt/IUpdateUI.h"
#include "fdt/IUserInteraction.h"

#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/InterfaceTable.h"
#include "platform/Proxy.h"
#include "platform/Stream.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <set>

namespace {

// Returns the names of all interfaces that the headers in src/fdt declare, and the number of methods in each interface.
std::map<std::string, std::size_t> DeclaredInterfaces()
{
    // The keys are file names without the extension, so IDtm.h yields "IDtm". TestInterface()
    // looks up its interface under this name, so each interface needs a header of its own with the
    // same name.
    std::map<std::string, std::size_t> declared;
    // The iterator doesn't enter subfolders. It throws if the folder is missing, and since
    // g_untested is initialized from this function, that would end the program before any test
    // runs.
    for (const auto& entry : std::filesystem::directory_iterator(FDT_FOLDER)) {
        if (entry.path().extension() != ".h") continue;
        const std::string name = entry.path().stem();
        std::ifstream header(entry.path());
        // The header is searched as plain text, line by line. A method counts only if "virtual"
        // and "HRESULT" are on the same line, separated by one space, and a line counts once even
        // if it declares two methods.
        for (std::string line; std::getline(header, line);) {
            // An interface without methods of its own, such as IDTMCore, gets its entry only
            // through this line. Otherwise nothing would show that its test is missing.
            if (line.find("GUID iid") != std::string::npos) declared[name]; // Adds the name with a method count of 0.
            if (line.find("virtual HRESULT") != std::string::npos) ++declared[name];
        }
    }
    return declared;
}

// The interfaces that still have to be tested, and their method counts. Must be empty at the end of the test.
std::map<std::string, std::size_t> g_untested = DeclaredInterfaces();

// The ids that TestInterface() has seen so far. It is shared by all instantiations, so an id that
// was copied from one interface to another is noticed.
std::set<GUID> g_testedIds;

// Calls one method through the proxy and checks the result and the outputs. Interface is deduced
// from both the proxy and the method pointer, so a method inherited from a base interface doesn't
// compile here. The parameter types select the TestArgument specializations, and
// FakeObject::MethodInSlot() uses the same ones on the other side of the call.
template <typename Interface, typename... Parameters>
void TestMethod(Interface* proxy, std::size_t slot, HRESULT (Interface::*method)(Parameters...))
{
    // The tuple owns the strings and variants for the call, both the inputs and the outputs that
    // come back. Their destructors free them when the function returns, after the checks below.
    std::tuple<TestArgument<Parameters>...> arguments;
    std::apply(
        [&](auto&... each) {
            // The comma fold runs from left to right, so the parameters get the numbers 1, 2, 3.
            // If the second one is an output, it only remembers its number, and its expected value
            // is 100 + 2 = 102.
            int number = 0;
            (each.SetNumber(++number), ...);
            // The numbers are assigned in a separate statement before the call, because C++
            // doesn't specify the order in which function arguments are evaluated.
            const HRESULT result = (proxy->*method)(each.GetForCall()...);
            // The fake object returns the slot in which it was really called. If the header swaps
            // the methods in slots 7 and 8, the first call returns 8 instead of 7. A damaged input
            // shows up here too, as E_INVALIDARG.
            EXPECT_EQ(result, static_cast<HRESULT>(slot)) << typeid(Interface).name();
            // Inputs always report true here, because the fake object has already checked them.
            // For a method without parameters the fold is empty, which also yields true.
            EXPECT_TRUE((each.HasExpectedOutput() && ...)) << typeid(Interface).name() << ", slot " << slot;
        },
        arguments);
}

// Checks the id and the method count of an interface, and calls each method from another thread.
template <typename Interface, typename... Methods>
void TestInterface(const GUID& id, Methods... methods)
{
    // The name must end up equal to a key of g_untested. It is a copy because the next line
    // shortens it.
    std::string name = typeid(Interface).name();
    name.erase(0, name.find('I')); // Changes a mangled name such as "4IDtm" to "IDtm".
    // The method list must be as long as the one in the header. IDtm, for example, needs 12
    // methods, which fill the slots 7 to 18. A name that no header declares is added with a count
    // of 0, so it fails as soon as methods are listed. ASSERT_EQ leaves only this function, and
    // the test goes on with the next interface.
    ASSERT_EQ(g_untested[name], sizeof...(methods)) << name;
    // The entry is removed before the other checks, so a wrong id isn't also reported as an
    // untested interface.
    g_untested.erase(name);
    EXPECT_EQ(Interface::iid, id) << name;
    // insert() returns false in `second` if an earlier interface already had this id.
    EXPECT_TRUE(g_testedIds.insert(id).second) << name;
    // Without a proxy class there is nothing to call through, so the function ends before it
    // starts a thread.
    ASSERT_TRUE(Proxies::HasProxyClass(id)) << name;

    // The object is static because it doesn't count references: its AddRef and Release do nothing
    // but return 1. It has to outlive everything that may still hold a pointer to it, whenever
    // that is released.
    static FakeObject<Interface> object(methods...);
    // An interface pointer must not be used directly in another apartment. The cookie is a plain
    // number that the other thread can exchange for a proxy of its own.
    const std::uint32_t cookie = InterfaceTable::Register(object.Get());
    // The lambda captures `cookie` and `methods` by reference. This works because the function
    // waits for the end of the thread before it returns.
    Thread caller([&] {
        // Each thread that uses COM needs its own apartment. It is declared before the proxy, so
        // the proxy is released first and the apartment is left last.
        const ApartmentScope apartment;
        const ComPtr<Interface> proxy = InterfaceTable::Get<Interface>(cookie);
        // The fold counts up in the order of the list. The four methods of IFdtContainer are
        // expected in the slots 7, 8, 9 and 10. If the list is empty, the thread only gets the
        // proxy.
        std::size_t slot = c_firstOwnMethodSlot;
        (TestMethod(proxy.Get(), slot++, methods), ...);
    });
    // The calls of the other thread are executed on this one while it pumps messages. With a wait
    // that merely blocks, the caller would wait for its result and this thread for the caller,
    // forever.
    WaitForObjectPumpingMessages(caller.GetEndedEvent());
    // The cookie must stay registered until the thread has ended, because the thread looks it up
    // at a time of its own choosing.
    InterfaceTable::Revoke(cookie);
}

} // namespace

// The ids and the order of the methods below are the reference against which the headers and
// proxies are checked, so they are written out instead of being derived from the headers. A new
// interface needs its header, an include and a TestInterface() call here.
TEST(Proxies, ForwardAllMethodsOfAllInterfaces)
{
    // This thread owns the fake objects. Its apartment has to exist before the first object is
    // registered, and until the last call has returned.
    const ApartmentScope apartment;

    // Implemented by frame applications, and called by DTMs.
    TestInterface<IFdtContainer>(u"036D1487-387B-11D4-86E1-00E0987270B9"_guid, &IFdtContainer::GetXMLSchemaPath,
                                 &IFdtContainer::LockDataSet, &IFdtContainer::SaveRequest,
                                 &IFdtContainer::UnlockDataSet);
    // The 15 methods fill the slots 7 to 21. A method inserted in the middle would move all later
    // ones, so programs that were built with the old order would call the wrong method.
    TestInterface<IDtmEvents>(
        u"F15BA42E-BBF1-42ED-8009-7F664A002CFB"_guid, &IDtmEvents::OnApplicationClosed, &IDtmEvents::OnDownloadFinished,
        &IDtmEvents::OnErrorMessage, &IDtmEvents::OnFunctionChanged, &IDtmEvents::OnChannelFunctionChanged,
        &IDtmEvents::OnInvokedFunctionFinished, &IDtmEvents::OnNavigation, &IDtmEvents::OnOnlineStateChanged,
        &IDtmEvents::OnParameterChanged, &IDtmEvents::OnPreparedToRelease,
        &IDtmEvents::OnPreparedToReleaseCommunication, &IDtmEvents::OnPrint, &IDtmEvents::OnProgress,
        &IDtmEvents::OnScanResponse, &IDtmEvents::OnUploadFinished);
    // This interface starts again at slot 7. It doesn't continue the vtable of IDtmEvents.
    TestInterface<IDtmEvents2>(u"494FFD2B-6E58-4E42-80DB-85EBDF6E2CF5"_guid, &IDtmEvents2::OnStateTransition);
    TestInterface<IDtmAuditTrailEvents>(
        u"036D1479-387B-11D4-86E1-00E0987270B9"_guid, &IDtmAuditTrailEvents::OnStartTransaction,
        &IDtmAuditTrailEvents::OnAuditTrailEvent, &IDtmAuditTrailEvents::OnEndTransaction);
    // IDtmEvents has a method of the same name, but there it is in slot 20 and here in slot 7.
    TestInterface<IScanIdentificationEvents>(u"515590B9-5177-474A-9310-708A3E785B2B"_guid,
                                             &IScanIdentificationEvents::OnScanResponse);
    // Reserved8 keeps slot 8 occupied. Without it, the two methods after it would move from the
    // slots 9 and 10 to 8 and 9. Placeholders are called like all other methods, so they need a
    // working proxy too.
    TestInterface<IExplorerEvents>(u"2357691C-E69A-4E0A-A8AA-EB7F1D080CEF"_guid, &IExplorerEvents::OnExplorerEvent1,
                                   &IExplorerEvents::Reserved8, &IExplorerEvents::OnExplorerEvent3,
                                   &IExplorerEvents::OnExplorerEvent4);
    TestInterface<IFdtActiveX>(u"5959F485-2C51-4A55-80A7-DD3C45D8BAF2"_guid, &IFdtActiveX::OpenActiveXControlRequest,
                               &IFdtActiveX::CloseActiveXControlRequest);
    TestInterface<IFdtDialog>(u"15C19931-6161-11D4-A0A9-005004011A04"_guid, &IFdtDialog::UserDialog);
    // The number in the name of a placeholder is its slot: Reserved10 is the fourth method, and 7
    // + 3 = 10. This makes it easy to see whether a list is complete.
    TestInterface<IFdtTopology>(u"036D147A-387B-11D4-86E1-00E0987270B9"_guid, &IFdtTopology::GetChildren,
                                &IFdtTopology::CreateChild, &IFdtTopology::DeleteChild, &IFdtTopology::Reserved10,
                                &IFdtTopology::GetDtm, &IFdtTopology::Reserved12, &IFdtTopology::Reserved13,
                                &IFdtTopology::ReleaseDtm);

    // Implemented by DTMs, and called by frame applications and other DTMs.
    TestInterface<IDTMCore>(u"A5EAD67B-1CC5-4B57-A04F-86E3D55B7179"_guid);
    TestInterface<IDtm>(u"036D1481-387B-11D4-86E1-00E0987270B9"_guid, &IDtm::Environment, &IDtm::InitNew, &IDtm::Config,
                        &IDtm::SetCommunication, &IDtm::PrepareToRelease, &IDtm::PrepareToReleaseCommunication,
                        &IDtm::ReleaseCommunication, &IDtm::PrepareToDelete, &IDtm::SetLanguage, &IDtm::GetFunctions,
                        &IDtm::InvokeFunctionRequest, &IDtm::PrivateDialogEnabled);
    TestInterface<IDtm2>(u"51E1F44B-D6A1-423D-B11F-AD38EDE78047"_guid, &IDtm2::Environment2, &IDtm2::SetSystemGuiLabel);
    TestInterface<IDtmActiveXInformation>(u"036D1480-387B-11D4-86E1-00E0987270B9"_guid,
                                          &IDtmActiveXInformation::GetActiveXGuid,
                                          &IDtmActiveXInformation::GetActiveXProgId);
    TestInterface<IDtmInformation>(u"036D147F-387B-11D4-86E1-00E0987270B9"_guid, &IDtmInformation::GetInformation);
    TestInterface<IDtmInformation2>(u"C2934CC6-B72D-4611-890F-1C6531D1F8EB"_guid,
                                    &IDtmInformation2::GetDeviceIdentificationInformation);
    TestInterface<IDtmParameter>(u"036D147D-387B-11D4-86E1-00E0987270B9"_guid, &IDtmParameter::GetParameters,
                                 &IDtmParameter::SetParameters);
    TestInterface<IFdtEvents>(u"036D1478-387B-11D4-86E1-00E0987270B9"_guid, &IFdtEvents::OnChildParameterChanged,
                              &IFdtEvents::OnParameterChanged, &IFdtEvents::OnLockDataSet,
                              &IFdtEvents::OnUnlockDataSet);
    TestInterface<IDtmChannel>(u"036D1489-387B-11D4-86E1-00E0987270B9"_guid, &IDtmChannel::GetChannels);
    TestInterface<IDtmDocumentation>(u"036D147C-387B-11D4-86E1-00E0987270B9"_guid,
                                     &IDtmDocumentation::GetDocumentation);

    // The interfaces of a DTM's channels, and the event interfaces through which the channels notify other DTMs.
    TestInterface<IChannelDictionary>(u"E4F31A10-45BF-11D4-BBB3-0060080993FF"_guid, &IChannelDictionary::GetItem,
                                      &IChannelDictionary::GetCount);
    // Add is expected in slot 7, so this interface doesn't inherit the methods of
    // IChannelDictionary.
    TestInterface<IEditableChannelDictionary>(u"230EF792-64B5-4769-8777-704D4C9E8265"_guid,
                                              &IEditableChannelDictionary::Add,
                                              &IEditableChannelDictionary::UnnamedMethod8);
    // The placeholders in the slots 17 and 18 move no other method, but they have to be listed
    // because the header declares 12 methods.
    TestInterface<IChannelConfiguration>(
        u"1FDCA682-BC31-4637-8A27-A7A143D008E4"_guid, &IChannelConfiguration::SetParameterXML,
        &IChannelConfiguration::GetParameterXML, &IChannelConfiguration::IsChannelProtected,
        &IChannelConfiguration::GetChannelFeatures, &IChannelConfiguration::GetChannelId,
        &IChannelConfiguration::SetChannelId, &IChannelConfiguration::GetChannelTag,
        &IChannelConfiguration::SetChannelTag, &IChannelConfiguration::GetSupportedProtocolsXML,
        &IChannelConfiguration::AddSupportedProtocol, &IChannelConfiguration::Reserved17,
        &IChannelConfiguration::Reserved18);
    TestInterface<IFdtChannel>(u"036D1488-387B-11D4-86E1-00E0987270B9"_guid, &IFdtChannel::GetChannelPath,
                               &IFdtChannel::GetChannelParameters, &IFdtChannel::SetChannelParameters);
    TestInterface<IFdtChannelSubTopology>(
        u"036D1484-387B-11D4-86E1-00E0987270B9"_guid, &IFdtChannelSubTopology::ScanRequest,
        &IFdtChannelSubTopology::ValidateAddChild, &IFdtChannelSubTopology::ValidateRemoveChild,
        &IFdtChannelSubTopology::OnAddChild, &IFdtChannelSubTopology::OnRemoveChild);
    TestInterface<IFdtChannelSubTopology2>(u"6359FBF1-D373-4202-90E8-E696C37739D4"_guid,
                                           &IFdtChannelSubTopology2::SetChildrenAddresses);
    // IFdtChannelSubTopology also has a ScanRequest in slot 7. Only the interface id tells the two
    // apart.
    TestInterface<IFdtChannelScan>(u"64A4310D-F9EE-411D-B4F9-51D3360DF359"_guid, &IFdtChannelScan::ScanRequest,
                                   &IFdtChannelScan::CancelAction);
    TestInterface<IFdtFunctionBlockData>(u"036D1475-387B-11D4-86E1-00E0987270B9"_guid,
                                         &IFdtFunctionBlockData::UnnamedMethod7,
                                         &IFdtFunctionBlockData::GetFunctionBlockData);
    TestInterface<IFdtCommunication>(u"039ECFC4-9CA8-44E6-944D-B37F288A34D8"_guid, &IFdtCommunication::Abort,
                                     &IFdtCommunication::ConnectRequest, &IFdtCommunication::DisconnectRequest,
                                     &IFdtCommunication::TransactionRequest, &IFdtCommunication::GetSupportedProtocols,
                                     &IFdtCommunication::SequenceBegin, &IFdtCommunication::SequenceStart,
                                     &IFdtCommunication::SequenceEnd);
    TestInterface<IFdtCommunicationEvents>(
        u"036D1485-387B-11D4-86E1-00E0987270B9"_guid, &IFdtCommunicationEvents::OnAbort,
        &IFdtCommunicationEvents::OnConnectResponse, &IFdtCommunicationEvents::OnDisconnectResponse,
        &IFdtCommunicationEvents::OnTransactionResponse);
    TestInterface<IFdtCommunicationEvents2>(u"7A0AEF6A-A9E7-4673-8F45-01B8AC28F55D"_guid,
                                            &IFdtCommunicationEvents2::OnConnectResponse2);

    // Implemented by the controls of a user interface.
    TestInterface<IDtmActiveXControl>(u"036D1486-387B-11D4-86E1-00E0987270B9"_guid, &IDtmActiveXControl::Init,
                                      &IDtmActiveXControl::PrepareToRelease);
    TestInterface<IUpdateUI>(u"B8464836-297A-4AD8-9862-E5A5B78FBB18"_guid, &IUpdateUI::UpdateUI);
    // Interfaces without methods of their own are tested with an empty list. This still checks the
    // id, that it is unique, and that a proxy class exists.
    TestInterface<IUICtrl>(u"985CF518-C719-43C1-A252-B7B50CE07F9B"_guid);
    TestInterface<IInstrumentListUI>(u"3FF589FA-AEB9-46CB-A0EB-F08D26BC23DE"_guid);
    TestInterface<IConfigurationUI>(u"3B7CBE45-983A-44D4-A544-DD1178823187"_guid);
    TestInterface<IAddressSettingUI>(u"647B2ECF-DCBC-49F1-A052-32373A438DFA"_guid);
    TestInterface<IAddressSettingUICallback>(u"80A283CD-BB06-4BBF-B372-CA48A4A19224"_guid,
                                             &IAddressSettingUICallback::ClearDtmList,
                                             &IAddressSettingUICallback::AddDtm);
    TestInterface<IDTMInformationView>(u"62DF33F2-D70F-47AD-8423-9CEAEEB4558E"_guid);

    // Implemented by DTMs, and called by their own user interfaces.
    TestInterface<IDTMBaseServices>(u"70EBB744-50D3-41DE-A132-2E4A967D6B4A"_guid, &IDTMBaseServices::CloseRequest,
                                    &IDTMBaseServices::GetTranslatedText, &IDTMBaseServices::LockDataSet,
                                    &IDTMBaseServices::UnlockDataSet, &IDTMBaseServices::GetVersionInfo,
                                    &IDTMBaseServices::GetDTMInfo, &IDTMBaseServices::GetItem,
                                    &IDTMBaseServices::SetItem, &IDTMBaseServices::RegisterActiveXControl,
                                    &IDTMBaseServices::UnregisterActiveXControl);
    // GetViewDataEx is in slot 8, before GetViewData in slot 9. The lists follow the vtable, so
    // they must not be sorted by name or by topic.
    TestInterface<IParameterAccess>(u"DA3367B7-D428-4EC1-B193-ADE5705DCC33"_guid,
                                    &IParameterAccess::GetLayoutDescription, &IParameterAccess::GetViewDataEx,
                                    &IParameterAccess::GetViewData, &IParameterAccess::GetParameterDescription,
                                    &IParameterAccess::SetEngineeringValue, &IParameterAccess::QueueParameterRequest,
                                    &IParameterAccess::Reserved13, &IParameterAccess::FlushEditRequests,
                                    &IParameterAccess::FlushWriteEditRequests, &IParameterAccess::ManageEditSession,
                                    &IParameterAccess::GetFunctionId, &IParameterAccess::GetViewLayoutDescription);
    TestInterface<IUserInteraction>(u"784AD341-6D8D-40BE-8D35-60954412B711"_guid, &IUserInteraction::ShowMessage,
                                    &IUserInteraction::ShowDialog);
    TestInterface<IMethodInteraction>(u"71CBCEDA-2813-4B89-A42A-5C6A45A381AF"_guid, &IMethodInteraction::StartMethod,
                                      &IMethodInteraction::AbortMethod, &IMethodInteraction::SetMethodResponse);
    TestInterface<ITavrelAccess>(u"6B0D3B76-830C-404A-A9D1-FF896C3C397D"_guid, &ITavrelAccess::SetDTMShortAddress,
                                 &ITavrelAccess::GetDTMShortAddress, &ITavrelAccess::OpenOnlineHelp,
                                 &ITavrelAccess::IsPrivateDialogEnabled, &ITavrelAccess::GetCachedInstrumentList,
                                 &ITavrelAccess::RefreshInstrumentList, &ITavrelAccess::CancelRefreshInstrumentList,
                                 &ITavrelAccess::ReadEventLog, &ITavrelAccess::ResetMuxDevice,
                                 &ITavrelAccess::IsReadEventLogSupported, &ITavrelAccess::IsMuxKX10);
    TestInterface<ITavrelAccess2>(u"27E33720-9765-445C-993B-5232994D3779"_guid, &ITavrelAccess2::GetDeviceType,
                                  &ITavrelAccess2::GetDTMShortAddressRange, &ITavrelAccess2::GetEventLogPageType);
    TestInterface<IControlRegistration>(u"EB452898-962E-4299-BFC4-98F4C258DF3D"_guid,
                                        &IControlRegistration::RegisterControl,
                                        &IControlRegistration::UnregisterControl);
    // Six of the eight slots are placeholders. They put GetTranslatedText in slot 10 and
    // GetDtmStatus in slot 14.
    TestInterface<IDTMInfoAccess>(
        u"6563A3BC-9DCE-4D6C-8435-B9C4932192A7"_guid, &IDTMInfoAccess::Reserved7, &IDTMInfoAccess::Reserved8,
        &IDTMInfoAccess::Reserved9, &IDTMInfoAccess::GetTranslatedText, &IDTMInfoAccess::Reserved11,
        &IDTMInfoAccess::Reserved12, &IDTMInfoAccess::Reserved13, &IDTMInfoAccess::GetDtmStatus);
    // This id differs from that of IAddressSettingUICallback in a single digit, 80A283CC instead
    // of 80A283CD.
    TestInterface<IAddressSettingAccess>(
        u"80A283CC-BB06-4BBF-B372-CA48A4A19224"_guid, &IAddressSettingAccess::Reserved7,
        &IAddressSettingAccess::Reserved8, &IAddressSettingAccess::RegisterUI, &IAddressSettingAccess::ChangeDtmAddress,
        &IAddressSettingAccess::OpenOnlineHelp, &IAddressSettingAccess::GetInfoText,
        &IAddressSettingAccess::IsPrivateDialogEnabled, &IAddressSettingAccess::ShowMessage);

    // Implemented by the communication servers. Their clients implement the callback interfaces.
    TestInterface<ISerialComms>(u"C6829E92-BF2F-4B81-B666-41DC27287CEE"_guid, &ISerialComms::OpenPort,
                                &ISerialComms::SendFrame, &ISerialComms::RegisterCallback);
    TestInterface<ISerialCommsCallback>(u"7F642AE0-1AAB-4046-AB56-587168ABD786"_guid, &ISerialCommsCallback::OnError,
                                        &ISerialCommsCallback::OnResponse);
    // IEthernetComm and IEthernetComms are two interfaces with different ids. The one without the
    // final "s" has no methods of its own.
    TestInterface<IEthernetComm>(u"A798CC20-3BF2-4701-BF2E-BDB05B9AA064"_guid);
    TestInterface<IEthernetComms>(u"28DF21D2-2C70-4D06-9D40-3E9828089D77"_guid, &IEthernetComms::SetDestination,
                                  &IEthernetComms::Send, &IEthernetComms::RegisterCallback);
    TestInterface<IEthernetCommsCallback>(u"EA75C5C1-38A1-407B-B5E6-800BC847BD0B"_guid,
                                          &IEthernetCommsCallback::Reserved7, &IEthernetCommsCallback::OnDataReceived);
    TestInterface<IEthernetConfig>(u"4D733FEA-656A-4D7A-92CC-7330E32561BC"_guid, &IEthernetConfig::BindLocalAddress);
    TestInterface<IEthernetTerminate>(u"095037EA-EA58-4B45-92FE-26CD0FDDF35C"_guid, &IEthernetTerminate::Terminate);

    // Comparing with an empty map, instead of calling empty(), prints the names that are left
    // over. The parentheses keep the macro from splitting its argument at the comma between the
    // template arguments.
    EXPECT_EQ(g_untested, (std::map<std::string, std::size_t>()));
}

// Frame applications can run their DTMs on one thread, and save and load them from another.
TEST(Proxies, SaveAndLoadAnObjectOnAnotherThread)
{
    // A minimal object that can be saved. The other thread reaches it only through the proxy,
    // while the test reads the public members directly on the thread that owns the object.
    class DataSet final : public ComObject<IPersistStreamInit>
    {
    public:
        std::vector<std::uint8_t> content = {1, 2, 3};
        bool isDirty = true;

    private:
        // The comma operator stores the output first and then yields S_OK, as in the other short
        // methods below. The interface id serves as a class id that the test can recognize.
        HRESULT GetClassID(GUID* id) override { return *id = IPersistStreamInit::iid, S_OK; }
        // S_FALSE is a success code as well, so callers have to compare the result with S_OK to
        // learn whether the object is dirty.
        HRESULT IsDirty() override { return isDirty ? S_OK : S_FALSE; }
        HRESULT Load(IStream* stream) override { return content = ReadAllBytes(*stream), S_OK; }
        HRESULT Save(IStream* stream, std::int32_t clearDirty) override
        {
            // With clearDirty = 1 the comparison is false, so the object is no longer dirty and
            // IsDirty() returns S_FALSE.
            isDirty = clearDirty == 0;
            std::uint32_t written = 0;
            const HRESULT result = stream->Write(content.data(), static_cast<std::uint32_t>(content.size()), &written);
            // A stream may report success although it took only some of the bytes. Such a short
            // write becomes E_FAIL, while a complete one returns the stream's own result.
            return written == content.size() ? result : E_FAIL;
        }
        HRESULT GetSizeMax(std::uint64_t* size) override { return *size = content.size(), S_OK; }
        HRESULT InitNew() override { return content.clear(), S_OK; }
    };

    const ApartmentScope apartment;
    const ComPtr<DataSet> dataSet = MakeObject<DataSet>();
    // The template argument is given explicitly so that the object is registered as
    // IPersistStreamInit, the interface that the other thread asks for, and not as DataSet.
    const std::uint32_t cookie = InterfaceTable::Register<IPersistStreamInit>(dataSet.Get());
    Thread frame([&] {
        const ApartmentScope frameApartment;
        const ComPtr<IPersistStreamInit> proxy = InterfaceTable::Get<IPersistStreamInit>(cookie);
        // The stream belongs to the new thread but is used by an object on the other one. Save()
        // and Load() therefore also test that an interface pointer can be passed as an argument.
        const ComPtr<IStream> stream = MakeMemoryStream();
        // The id starts as zeros, so the comparison fails if the proxy loses the output.
        GUID id{};
        std::uint64_t size = 0;
        EXPECT_EQ(proxy->GetClassID(&id), S_OK);
        EXPECT_EQ(id, IPersistStreamInit::iid);
        EXPECT_EQ(proxy->GetSizeMax(&size), S_OK);
        EXPECT_EQ(size, 3U);
        // The data set starts out dirty. This check has to precede Save(), which clears the flag.
        EXPECT_EQ(proxy->IsDirty(), S_OK);
        EXPECT_EQ(proxy->Save(stream.Get(), 1), S_OK);
        EXPECT_EQ(proxy->IsDirty(), S_FALSE);
        // Load() reads the same stream again below, and both reads must yield all three bytes.
        // ReadAllBytes() must therefore not depend on the position at which the last write or read
        // ended.
        EXPECT_EQ(ReadAllBytes(*stream), (std::vector<std::uint8_t>{1, 2, 3}));
        // Emptying the object ensures that the bytes found at the end of the test come from Load()
        // and aren't left over from the start.
        EXPECT_EQ(proxy->InitNew(), S_OK);
        EXPECT_EQ(proxy->GetSizeMax(&size), S_OK);
        // `size` still holds 3 from the first call, so a 0 here proves that the output was written
        // again.
        EXPECT_EQ(size, 0U);
        EXPECT_EQ(proxy->Load(stream.Get()), S_OK);
    });
    // As in TestInterface(), this thread has to pump messages, because the data set lives here and
    // executes the calls of the other thread.
    WaitForObjectPumpingMessages(frame.GetEndedEvent());
    InterfaceTable::Revoke(cookie);
    // The other thread has ended, so the content can be read without a proxy and without
    // synchronization.
    EXPECT_EQ(dataSet->content, (std::vector<std::uint8_t>{1, 2, 3}));
}
