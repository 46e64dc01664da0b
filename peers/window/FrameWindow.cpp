#include "peers/window/FrameWindow.h"

#include "platform/ClassRegistry.h"
#include "platform/Numbers.h"
#include "ui/framework/IControlWindow.h"

#include <QApplication>
#include <QDockWidget>
#include <QPlainTextEdit>
#include <QStyleFactory>
#include <QTabWidget>
#include <QTreeWidget>

void FrameWindow::SetLook()
{
    QApplication::setStyle("fusion");
    const QColor text(0x22, 0x2b, 0x36), accent(0x1f, 0x6f, 0xd6);
    QPalette colors(QColor(0xf3, 0xf5, 0xf8));
    colors.setColor(QPalette::Base, Qt::white);
    colors.setColor(QPalette::Highlight, accent);
    for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
        colors.setColor(QPalette::Active, role, text), colors.setColor(QPalette::Inactive, role, text);
    QApplication::setPalette(colors);
    QFont font("Open Sans");
    font.setPixelSize(12);
    QApplication::setFont(font);
}

FrameWindow::FrameWindow() : m_plant(new QTreeWidget), m_controls(new QTabWidget), m_log(new QPlainTextEdit)
{
    setWindowTitle("Plant");
    resize(1180, 760);
    setCentralWidget(m_controls);
    m_controls->setDocumentMode(true);
    m_controls->setTabsClosable(true);
    connect(m_controls, &QTabWidget::tabCloseRequested, this, [this](int tab) { CloseControl(tab); });
    const auto dock = [this](const char* title, QWidget* content, Qt::DockWidgetArea area, int size) {
        auto* holder = new QDockWidget(title);
        holder->setWidget(content);
        holder->setFeatures(QDockWidget::NoDockWidgetFeatures);
        addDockWidget(area, holder);
        resizeDocks({holder}, {size}, area == Qt::LeftDockWidgetArea ? Qt::Horizontal : Qt::Vertical);
    };
    m_plant->setHeaderHidden(true);
    m_log->setReadOnly(true);
    dock("Plant", m_plant, Qt::LeftDockWidgetArea, 220);
    dock("Log", m_log, Qt::BottomDockWidgetArea, 110);
}

FrameWindow::~FrameWindow()
{
    while (m_controls->count() > 0 && CloseControl(0)) {
    }
}

QTreeWidgetItem* FrameWindow::AddDevice(const QString& name, QTreeWidgetItem* parent)
{
    auto* item = parent ? new QTreeWidgetItem(parent, {name}) : new QTreeWidgetItem(m_plant, {name});
    m_plant->expandAll();
    return item;
}

void FrameWindow::Log(const QString& line) { m_log->appendPlainText(line); }

void FrameWindow::OpenControl(const QString& title, std::u16string_view progId, std::u16string_view functionCall,
                              IDtm& dtm)
{
    const ComPtr<IUnknown> object = ClassRegistry::Create(progId);
    QWidget* widget = nullptr;
    Check(object.As<IControlWindow>()->CreateWidget(m_controls, &widget));
    m_controls->setCurrentIndex(m_controls->addTab(widget, title));
    const auto control = object.As<IDtmActiveXControl>();
    VARIANT_BOOL isOpen = VARIANT_FALSE;
    const Bstr invokeId(u"control " + NumberToText(static_cast<int>(m_opened.size())));
    Check(control->Init(invokeId.Get(), Bstr(functionCall).Get(), &dtm, &isOpen));
    m_opened.push_back(control);
}

bool FrameWindow::CloseControl(int tab)
{
    const auto control = m_opened.begin() + tab;
    VARIANT_BOOL isReady = VARIANT_FALSE;
    (*control)->PrepareToRelease(&isReady);
    if (isReady != VARIANT_TRUE) return false;
    delete m_controls->widget(tab);
    m_opened.erase(control);
    return true;
}
