// The base class of the COM objects that implement user interfaces.
#pragma once

#include "ui/framework/FdtActiveXImpl.h"
#include "ui/framework/IControlWindow.h"

#include "fdt/IUpdateUI.h"
#include "platform/ComObject.h"

#include <QApplication>

// `Model` is the edit model's class. `Interfaces` are the additional COM interfaces of the derived class.
template <typename Model, typename... Interfaces>
class FdtActiveXControl : public ComObject<Interfaces..., IUpdateUI, IDtmActiveXControl, IControlWindow>
{
protected:
    FdtActiveXControl(std::u16string_view progId, const LayoutOptions& layoutOptions, QSize preferredSize)
        : m_impl(*this->Identity(), layoutOptions, preferredSize)
    {
        // Without a QApplication, Qt would abort the program when the first widget is created. Throw an exception
        // instead.
        if (!qobject_cast<QApplication*>(QCoreApplication::instance())) throw ComError(E_FAIL);
        m_impl.SetProgId(progId);
        m_impl.SetEditModel(&m_model);
    }

    void EnableUpdateQueue(bool on) { m_impl.EnableUpdateQueue(on); }
    Model& GetModel() { return m_model; }

    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override
    {
        return m_impl.Init(invokeId, functionCall, dtm, result);
    }

private:
    IDispatch* DispatchInterface() override { return static_cast<IUpdateUI*>(this); }

    HRESULT CreateWidget(QWidget* parent, QWidget** widget) override { return m_impl.CreateWidget(parent, widget); }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override { return m_impl.PrepareToRelease(result); }
    HRESULT UpdateUI(std::int32_t code, VARIANT data) override { return m_impl.OnUpdateUI(code, data); }

    Model m_model;
    CFdtActiveXImpl m_impl;
};
