// The COM control that sets the address of the multiplexer.
#include "fdt/IConfigurationUI.h"
#include "fdt/UserInterfaces.h"
#include "platform/ComServer.h"
#include "platform/Xml.h"
#include "ui/configuration/ConfigurationEditModel.h"
#include "ui/framework/FdtActiveXControl.h"

namespace {

struct ConfigurationUI final : FdtActiveXControl<CConfigurationEditModel, IConfigurationUI>
{
    ConfigurationUI() : FdtActiveXControl(c_configurationControlProgId, c_instrumentListLayoutOptions, {564, 273}) {}

private:
    // Refuses a function call that cannot be loaded as XML before the base class starts the user
    // interface.
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override
    {
        return LoadXml(View(functionCall)) ? FdtActiveXControl::Init(invokeId, functionCall, dtm, result) : E_FAIL;
    }
};

// COM creates such an object in a single-threaded apartment, so its calls arrive on one thread, as
// Qt widgets require.
constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}};
constexpr ComClass c_classes[] = {{u"EF0F4205-3765-4DCD-AEB2-75B2936AFFAF"_guid, u"ConfigurationUI Class",
                                   c_configurationControlProgId, u"ZorvikKX20Mux.ConfigUI.1",
                                   CreateObject<ConfigurationUI>, c_values}};

} // namespace

// The span refers to a static array, so it stays valid as long as the module is loaded.
std::span<const ComClass> ComClasses() { return c_classes; }
