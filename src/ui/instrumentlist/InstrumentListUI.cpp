// The COM control that lists the instruments behind the multiplexer.
#include "fdt/IInstrumentListUI.h"
#include "fdt/UserInterfaces.h"
#include "platform/ComServer.h"
#include "platform/Xml.h"
#include "ui/framework/FdtActiveXControl.h"
#include "ui/instrumentlist/InstrumentListEditModel.h"

namespace {

// Hosts the edit model as an ActiveX control. It adds only a check of the function call to the
// base class.
struct InstrumentListUI final : FdtActiveXControl<CInstrumentListEditModel, IInstrumentListUI>
{
    InstrumentListUI() : FdtActiveXControl(c_instrumentListControlProgId, c_instrumentListLayoutOptions, {639, 423}) {}

private:
    // The parsed document is used only to see whether the XML can be loaded. If not, the base
    // class is never initialized and `result` is not written.
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override
    {
        return LoadXml(View(functionCall)) ? FdtActiveXControl::Init(invokeId, functionCall, dtm, result) : E_FAIL;
    }
};

// COM creates objects of this class in a single-threaded apartment.
constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}};
constexpr ComClass c_classes[] = {{u"3D26E0EC-D1B3-4A92-AF34-3A18972F962D"_guid, u"InstrumentListUI Class",
                                   c_instrumentListControlProgId, u"ZorvikKX20Mux.InstruListUI.1",
                                   CreateObject<InstrumentListUI>, c_values}};

} // namespace

// The array is static, so the returned span stays valid.
std::span<const ComClass> ComClasses() { return c_classes; }
