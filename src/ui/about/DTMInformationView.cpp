// The COM control that shows the About page of a DTM.
#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInformationView.h"
#include "fdt/IDtmActiveXControl.h"
#include "fdt/IUpdateUI.h"
#include "fdt/UserInterfaces.h"
#include "platform/ComObject.h"
#include "platform/ComServer.h"
#include "platform/Files.h"
#include "platform/MessageReceiver.h"
#include "ui/about/AboutPage.h"
#include "ui/framework/IControlWindow.h"
#include "ui/framework/QtText.h"

#include <QApplication>
#include <QPointer>

namespace {

class DTMInformationView final : public ComObject<IDTMInformationView, IUpdateUI, IDtmActiveXControl, IControlWindow>
{
public:
    DTMInformationView()
    {
        // Qt aborts the whole host program if a widget is created without a QApplication, so check this first.
        if (!qobject_cast<QApplication*>(QCoreApplication::instance())) throw ComError(E_FAIL);
    }

private:
    ~DTMInformationView() override { delete m_page; }

    IDispatch* DispatchInterface() override { return static_cast<IUpdateUI*>(this); }

    HRESULT CreateWidget(QWidget* parent, QWidget** widget) override;
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT UpdateUI(std::int32_t, VARIANT) override { return S_OK; } // Notifications do not change the page.
    void RequestClose();
    void ReleaseDtm();

    QPointer<AboutPage> m_page; // The frame application can delete the page at any time. The pointer is then null.
    ComPtr<IDTMBaseServices> m_dtm;
    Bstr m_invokeId;
    MessageReceiver m_messageReceiver;
};

HRESULT DTMInformationView::CreateWidget(QWidget* parent, QWidget** widget)
{
    if (!widget) return E_POINTER;
    if (m_page) return E_FAIL;
    *widget = m_page = new AboutPage(parent, [this] { RequestClose(); });
    // The frame application may delete the window without calling PrepareToRelease(), so make sure that the DTM is
    // released. Post the call to ReleaseDtm(), because the frame is still deleting the window at this point.
    QObject::connect(m_page, &QObject::destroyed, [this] {
        if (m_dtm) m_messageReceiver.Post([this] { ReleaseDtm(); });
    });
    return S_OK;
}

HRESULT DTMInformationView::Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result)
try {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const bool isCall = View(functionCall).find(u"x-schema:DTMFunctionCallSchema.xml") != std::u16string_view::npos;
    const auto services = ComPtr<IDtm>(dtm).As<IDTMBaseServices>();
    if (!m_page || !services || !isCall) return S_OK;

    m_dtm = services;
    m_invokeId = Bstr(View(invokeId));
    VARIANT_BOOL ignored = VARIANT_FALSE;
    m_dtm->RegisterActiveXControl(Bstr(c_aboutControlProgId).Get(), m_invokeId.Get(),
                                  static_cast<IDtmActiveXControl*>(this), VARIANT_FALSE, &ignored);
    Bstr close;
    m_dtm->GetTranslatedText(Bstr(u"button_close").Get(), close.Out());
    Variant file;
    m_dtm->GetItem(Bstr(u"DTMABOUT_HTML").Get(), file.Out());
    if (m_page) { // The frame application may have deleted the page during the COM calls above.
        m_page->SetCloseText(ToQt(close.View()));
        m_page->ShowFile(ToQtPath(VariantToText(file.Get())));
        m_page->setFocus();
    }
    *result = VARIANT_TRUE;
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT DTMInformationView::PrepareToRelease(VARIANT_BOOL* result)
{
    if (!result) return E_POINTER;
    *result = VARIANT_TRUE;
    ReleaseDtm();
    return S_OK;
}

void DTMInformationView::ReleaseDtm()
{
    // UnregisterActiveXControl() may release the last reference to this object, so keep the object alive.
    const ComPtr<IUnknown> self(Identity());
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (const auto dtm = std::exchange(m_dtm, nullptr))
        dtm->UnregisterActiveXControl(m_invokeId.Get(), VARIANT_FALSE, &ignored);
}

void DTMInformationView::RequestClose()
{
    // Keep this object alive, because the frame application may release it during CloseRequest().
    const ComPtr<IUnknown> self(Identity());
    if (m_dtm && !m_invokeId.View().empty()) m_dtm->CloseRequest(m_invokeId.Get());
}

constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}};
constexpr ComClass c_classes[] = {{u"30FDA439-23FF-4B43-8415-C7820CCC2380"_guid, u"DTMInformationView Class",
                                   c_aboutControlProgId, u"Beltaro.DTMInformationView.1",
                                   CreateObject<DTMInformationView>, c_values}};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }
