// The COM control for viewing and editing the parameters of the connected multiplexer.
#include "fdt/IUICtrl.h"
#include "fdt/UserInterfaces.h"
#include "platform/ComServer.h"
#include "ui/framework/FdtActiveXControl.h"
#include "ui/online/OnlineEditModel.h"

namespace {

struct UICtrl final : FdtActiveXControl<COnlineEditModel, IUICtrl>
{
    UICtrl() : FdtActiveXControl(c_onlineControlProgId, c_onlineLayoutOptions, {765, 668}) { EnableUpdateQueue(true); }
};

// COM reads this model at registration. It calls an apartment-threaded control on the thread that
// created it.
constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}};
constexpr ComClass c_classes[] = {{u"A71BE02D-607E-4F5B-BB18-9159785A08BD"_guid, u"Onskor.UICtrl Class",
                                   c_onlineControlProgId, u"Onskor.UICtrl.1", CreateObject<UICtrl>, c_values}};

} // namespace

// The span stays valid after the return, because the array it refers to has static storage.
std::span<const ComClass> ComClasses() { return c_classes; }
