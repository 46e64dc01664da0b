/*
 * Shows a plant as a device tree, with a tab for each open user interface or report and a log
 * below. A menu on a device lists the functions of its DTM. Choosing one goes through OpenFunction
 * to the frame, and CreateControl puts the resulting control into a tab. The frame reports DTM
 * calls to HandleCall, which logs them, shows progress or opens a report. Tabs with an invoke id
 * belong to the frame and close through it, while report tabs have none and are simply deleted.
 */
#include "peers/window/FrameWindow.h"

#include "fdt/IDtmDocumentation.h"
#include "fdt/IFdtEvents.h"
#include "peers/window/DeviceFunctions.h"
#include "peers/window/DocumentPage.h"
#include "peers/window/HelpWindow.h"
#include "platform/ClassRegistry.h"
#include "platform/Help.h"
#include "ui/framework/IControlWindow.h"
#include "ui/framework/QtText.h"

#include <QApplication>
#include <QCloseEvent>
#include <QHeaderView>
#include <QLabel>
#include <QMenu>
#include <QMessageBox>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QShortcut>
#include <QSplitter>
#include <QStackedWidget>
#include <QStatusBar>
#include <QTabWidget>
#include <QTime>
#include <QTimer>
#include <QTreeWidget>
#include <QVBoxLayout>

#include <iostream>

namespace {

// The role under which each tree item carries its system tag, which the menu and NotifyParent read
// back.
constexpr int c_systemTag = Qt::UserRole;
constexpr int c_maxLogLines = 3000;

// Qt properties of the pages in the tabs.
constexpr const char* c_invokeId = "invokeId";
constexpr const char* c_control = "control"; // Identifies the user interface on the page. See ControlName().
QString ControlName(std::u16string_view systemTag, std::u16string_view progId)
{
    return ToQt(systemTag) + " " + ToQt(progId);
}

// The buttons of a message box, with their names in FDTUserMessage documents.
struct DialogButton
{
    std::u16string_view name;
    QMessageBox::StandardButton button;
};
// AskUser reads this table both ways: from name to button for the default, and from button to name
// for the answer.
constexpr DialogButton c_buttons[] = {
    {u"buttonAbort", QMessageBox::Abort},   {u"buttonRetry", QMessageBox::Retry},
    {u"buttonIgnore", QMessageBox::Ignore}, {u"buttonOk", QMessageBox::Ok},
    {u"buttonCancel", QMessageBox::Cancel}, {u"buttonYes", QMessageBox::Yes},
    {u"buttonNo", QMessageBox::No},
};

QMessageBox::StandardButtons ButtonsOf(std::u16string_view set)
{
    if (set == u"buttonsAbortRetryIgnore") return QMessageBox::Abort | QMessageBox::Retry | QMessageBox::Ignore;
    if (set == u"buttonsOkCancel") return QMessageBox::Ok | QMessageBox::Cancel;
    if (set == u"buttonsRetryCancel") return QMessageBox::Retry | QMessageBox::Cancel;
    if (set == u"buttonsYesNo") return QMessageBox::Yes | QMessageBox::No;
    if (set == u"buttonsYesNoCancel") return QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel;
    // An unknown or missing set still needs a button to close the box, so it gets OK.
    return QMessageBox::Ok;
}

QMessageBox::Icon IconOf(std::u16string_view type)
{
    if (type == u"messageExclamation") return QMessageBox::Warning;
    if (type == u"messageQuestion") return QMessageBox::Question;
    if (type == u"messageStop") return QMessageBox::Critical;
    return QMessageBox::Information;
}

} // namespace

void FrameWindow::SetApplicationStyle()
{
    QApplication::setStyle("fusion");
    const QColor text(0x22, 0x2b, 0x36), accent(0x1f, 0x6f, 0xd6);
    QPalette colors(QColor(0xf3, 0xf5, 0xf8));
    colors.setColor(QPalette::Base, Qt::white);
    colors.setColor(QPalette::Highlight, accent);
    // The disabled group is left out, so unavailable menu entries and the hint keep the palette's
    // own color for disabled text.
    for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
        colors.setColor(QPalette::Active, role, text), colors.setColor(QPalette::Inactive, role, text);
    QApplication::setPalette(colors);
    QFont font = QApplication::font();
    font.setPixelSize(12);
    QApplication::setFont(font);
}

FrameWindow::FrameWindow(Frame& frame)
    : m_frame(frame),
      m_deviceTree(new QTreeWidget),
      m_tabs(new QTabWidget),
      m_log(new QPlainTextEdit),
      m_help(new HelpWindow(this))
{
    setWindowTitle("Plant");
    resize(1180, 760);
    auto* middle = new QStackedWidget;
    auto* hint = new QLabel("Double-click a device to open its menu.");
    hint->setAlignment(Qt::AlignCenter);
    hint->setEnabled(false);
    // The order sets the indexes used below: the hint is page 0 and the tabs are page 1.
    middle->addWidget(hint);
    middle->addWidget(m_tabs);
    m_showTabsOrHint = [this, middle] {
        middle->setCurrentIndex(m_tabs->count() > 0 ? 1 : 0);
        // After the last tab is closed, no widget has the focus.
        if (m_tabs->count() == 0) m_deviceTree->setFocus();
    };
    m_tabs->setDocumentMode(true);
    m_tabs->setTabsClosable(true);
    connect(m_tabs, &QTabWidget::tabCloseRequested, this, [this](int tab) { CloseTab(tab); });

    m_deviceTree->setAccessibleName("Plant");
    m_log->setAccessibleName("Log");
    m_deviceTree->setHeaderLabels({"Device", "Value"});
    m_deviceTree->header()->setStretchLastSection(false);
    m_deviceTree->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    m_deviceTree->setColumnWidth(1, 106);
    m_deviceTree->setIndentation(14);
    m_deviceTree->setRootIsDecorated(false);
    // Do not open the menu on a single click, because the second click of a double-click would close the menu again.
    m_deviceTree->setStyleSheet("QTreeView { activate-on-singleclick: 0; } QTreeView::item { height: 24px; }");
    m_deviceTree->setExpandsOnDoubleClick(false); // A double-click opens the menu instead.
    m_deviceTree->setContextMenuPolicy(Qt::CustomContextMenu);
    m_log->setReadOnly(true);
    // When the log is full, the oldest lines are dropped.
    m_log->setMaximumBlockCount(c_maxLogLines);
    // The call creates the status bar now. Otherwise the first progress message would create it
    // and shift the panes.
    statusBar();

    // Give extra space to the user interfaces in the middle, and never shrink a pane below its minimum size.
    m_deviceTree->setMinimumWidth(205);
    m_log->setMinimumHeight(50);
    middle->setMinimumSize(440, 350); // Large enough for the buttons of every user interface.
    auto* upper = new QSplitter(Qt::Horizontal);
    upper->addWidget(m_deviceTree);
    upper->addWidget(middle);
    upper->setStretchFactor(1, 1);
    upper->setSizes({320, 860});
    auto* panes = new QSplitter(Qt::Vertical);
    panes->addWidget(upper);
    panes->addWidget(m_log);
    panes->setStretchFactor(0, 1);
    panes->setSizes({620, 120});
    for (QSplitter* each : {upper, panes})
        each->setChildrenCollapsible(false);
    setCentralWidget(panes);

    connect(m_deviceTree, &QTreeWidget::itemActivated, this, [this](QTreeWidgetItem* item) { ShowDeviceMenu(item); });
    connect(m_deviceTree, &QTreeWidget::customContextMenuRequested, this, [this](const QPoint& position) {
        if (QTreeWidgetItem* item = m_deviceTree->itemAt(position)) ShowDeviceMenu(item);
    });
    connect(new QShortcut(Qt::Key_F6, this), &QShortcut::activated, this, [this] { ToggleFocusedPane(); });
    // The frame and the help viewer are connected last, because their callbacks use the widgets
    // built above. The destructor must undo all three connections.
    m_frame.SetScreen(this);
    m_frame.SetCallListener([this](const PeerCall& call) { HandleCall(call); });
    SetHelpViewer([this](const std::filesystem::path& file, std::uint32_t contextId) {
        // The page opens from the event loop, after the caller has returned. With m_help as the
        // context object, the request is dropped if the help window is destroyed first.
        QTimer::singleShot(0, m_help, [this, file, contextId] { m_help->ShowPage(file, contextId); });
    });
}

FrameWindow::~FrameWindow()
{
    // These callbacks hold `this`, so they must be removed before the window is gone, or a later
    // call would reach a destroyed object.
    SetHelpViewer(nullptr);
    m_frame.SetCallListener(nullptr);
    m_frame.SetScreen(nullptr);
}

void FrameWindow::AddDevice(std::u16string_view systemTag, const QString& name, std::u16string_view parentSystemTag)
{
    const auto above = m_deviceItems.find(parentSystemTag);
    // A parent must be added before its children: a device with an unknown or empty parent tag
    // becomes a top-level item.
    auto* item = above == m_deviceItems.end() ? new QTreeWidgetItem(m_deviceTree) : new QTreeWidgetItem(above->second);
    item->setText(0, name);
    item->setData(0, c_systemTag, ToQt(systemTag));
    m_deviceItems.insert_or_assign(Text(systemTag), item);
    m_deviceTree->expandAll();
    // The first device becomes the current one, so that the keyboard has a starting point in the
    // tree. Later devices do not move the selection.
    if (!m_deviceTree->currentItem()) m_deviceTree->setCurrentItem(item);
}

void FrameWindow::SetDeviceValue(std::u16string_view systemTag, const QString& value, bool isGood)
{
    const auto found = m_deviceItems.find(systemTag);
    // Values for devices that are not in the tree are ignored.
    if (found == m_deviceItems.end()) return;
    found->second->setText(1, value);
    // An empty brush brings back the normal text color once the value is good again.
    found->second->setForeground(1, isGood ? QBrush() : QBrush(QColor(0xb3, 0x26, 0x1e)));
}

void FrameWindow::SetMenuCommands(std::u16string_view systemTag, std::vector<MenuCommand> commands)
{
    // Replaces the device's earlier commands as a whole; it does not add to them.
    m_menuCommands.insert_or_assign(Text(systemTag), std::move(commands));
}

QString FrameWindow::GetDeviceName(std::u16string_view systemTag) const
{
    const auto found = m_deviceItems.find(systemTag);
    // Falls back to the system tag, so log lines for unknown devices can still be told apart.
    return found == m_deviceItems.end() ? ToQt(systemTag) : found->second->text(0);
}

// Builds the menu anew each time, so that it reflects what the DTM enables at this moment.
// Functions of the DTM come first, then the commands from SetMenuCommands.
void FrameWindow::ShowDeviceMenu(QTreeWidgetItem* device)
{
    const Text systemTag = FromQt(device->data(0, c_systemTag).toString());
    QMenu menu;
    try {
        for (const DeviceFunction& function : ReadFunctions(m_frame.GetEntry(systemTag).dtm)) {
            // A single ampersand would mark a keyboard shortcut, so "P&ID" must be passed as
            // "P&&ID".
            QAction* action = menu.addAction(ToQt(function.label).replace('&', "&&"));
            action->setEnabled(function.isAvailable);
            // Captures copies, because the function list is gone by the time the user picks an
            // entry.
            connect(action, &QAction::triggered, this, [=, this] { OpenFunction(systemTag, function); });
        }
    } catch (...) { // The device has no DTM, or the DTM cannot list its functions.
    }
    const std::vector<MenuCommand>& commands = m_menuCommands[systemTag];
    if (!commands.empty()) menu.addSeparator();
    // A command with an empty label stands for a separator.
    for (const MenuCommand& command : commands)
        command.label.isEmpty() ? menu.addSeparator() : menu.addAction(command.label, this, command.run);
    if (menu.isEmpty()) menu.addAction("No functions available")->setEnabled(false);
    menu.exec(m_deviceTree->viewport()->mapToGlobal(m_deviceTree->visualItemRect(device).bottomLeft() + QPoint(20, 0)));
}

// Moves the focus to the device tree, or from the tree to the open user interface.
void FrameWindow::ToggleFocusedPane()
{
    QWidget* page = m_tabs->currentWidget();
    // Only a tree that has the focus passes it on to a page. In every other case, including when
    // no tab is open, the tree gets it. A page hands the focus to the child that had it last, if
    // there is one.
    if (!page || focusWidget() != m_deviceTree) return m_deviceTree->setFocus();
    (page->focusWidget() ? page->focusWidget() : page)->setFocus();
}

bool FrameWindow::OpenFunction(const Text& systemTag, const DeviceFunction& function)
{
    // CreateControl receives no label, so it is left here for the tab title before the frame is
    // asked to open the function.
    m_nextTabLabel = ToQt(function.label);
    try {
        // Exceptions end here as a log line and `false`, because menu actions call this method
        // from the event loop, where nothing would catch them.
        return m_frame.OpenFunction(systemTag, function.functionCallDocument);
    } catch (...) {
        Log(GetDeviceName(systemTag), QString("\"%1\" could not be opened").arg(ToQt(function.label)));
        return false;
    }
}

// Brings the device's user interface with this ProgID to the front, and opens it only if no tab
// holds it yet. Returns false if the DTM has no available function with that ProgID. Errors while
// the functions are read go to the caller.
bool FrameWindow::ShowControl(const Text& systemTag, std::u16string_view progId)
{
    for (int tab = 0; tab < m_tabs->count(); ++tab)
        if (m_tabs->widget(tab)->property(c_control) == ControlName(systemTag, progId)) {
            m_tabs->setCurrentIndex(tab);
            // Move the focus to the user interface, because its next page may need keyboard input.
            if (focusWidget() == m_deviceTree) ToggleFocusedPane();
            return true;
        }
    for (const DeviceFunction& function : ReadFunctions(m_frame.GetEntry(systemTag).dtm))
        if (function.isAvailable && function.progId == progId) return OpenFunction(systemTag, function);
    return false;
}

ComPtr<IDtmActiveXControl> FrameWindow::CreateControl(const Text& systemTag, const Text& progId, const Text& invokeId)
{
    const ComPtr<IUnknown> control = ClassRegistry::Create(progId);
    const auto window = control.As<IControlWindow>();
    // Checked before the page exists, so that an unsuitable control does not leave an empty tab.
    if (!window) throw ComError(E_NOINTERFACE);

    auto* page = new QWidget;
    // RemoveControl and CloseTab find the page by its invoke id, and ShowControl by the device and
    // ProgID.
    page->setProperty(c_invokeId, ToQt(invokeId));
    page->setProperty(c_control, ControlName(systemTag, progId));
    AddTab(page, GetDeviceName(systemTag) + ": " + m_nextTabLabel);
    QWidget* widget = nullptr;
    // The control creates its widget as a child of the page, so deleting the page deletes the
    // widget too.
    ThrowIfFailed(window->CreateWidget(page, &widget));
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(widget);
    // Show the widget immediately, because a hidden widget cannot receive the focus.
    widget->show();
    return control.As<IDtmActiveXControl>();
}

void FrameWindow::RemoveControl(const Text& invokeId)
{
    for (int tab = 0; tab < m_tabs->count(); ++tab)
        if (m_tabs->widget(tab)->property(c_invokeId).toString() == ToQt(invokeId)) {
            // Deleting a page also takes its tab out of the tab widget. That shifts the later
            // indexes, so the loop must end here.
            delete m_tabs->widget(tab);
            return;
        }
}

void FrameWindow::CloseTab(int tab)
{
    const Text invokeId = FromQt(m_tabs->widget(tab)->property(c_invokeId).toString());
    if (invokeId.empty()) { // The tab contains a report.
        delete m_tabs->widget(tab);
    } else if (!m_frame.CloseControl(invokeId)) {
        Log(m_tabs->tabText(tab), "is waiting for your input and stays open");
    }
}

bool FrameWindow::CloseControls()
{
    // Runs backwards because closing a tab renumbers those after it. With three tabs the order is
    // 2, 1, 0, and each index is still valid when its turn comes.
    for (int tab = m_tabs->count() - 1; tab >= 0; --tab)
        CloseTab(tab);
    // False means that at least one control refused to close and its tab is still there.
    return m_tabs->count() == 0;
}

// If onClose returns false, the event is rejected and the window stays open.
void FrameWindow::closeEvent(QCloseEvent* event) { event->setAccepted(onClose()); }

Text FrameWindow::AskUser(const Text& systemTag, const XmlNode& question)
{
    const auto attribute = [&](std::u16string_view name) { return question.AttributeValue(name).value_or(Text()); };
    QString text;
    // Each TextLine becomes a line of its own, with no line break before the first.
    for (const XmlNode& line : question.Select(u"./TextLine/@fdt:string"))
        text += (text.isEmpty() ? "" : "\n") + ToQt(line.InnerText());

    QMessageBox box(IconOf(attribute(u"messageType")), ToQt(attribute(u"title")), text,
                    ButtonsOf(attribute(u"messageButtons")), this);
    // Without this, Qt would guess the format, and text from a DTM that looks like HTML would be
    // rendered.
    box.setTextFormat(Qt::PlainText);
    // If the default name is missing or unknown, Qt picks the default button itself.
    for (const DialogButton& each : c_buttons)
        if (each.name == attribute(u"messageDefault")) box.setDefaultButton(each.button);
    Log(GetDeviceName(systemTag), text);
    // Blocks the caller until the user answers, but events are still processed, so timers and
    // other calls can run meanwhile.
    const int pressed = box.exec();
    for (const DialogButton& each : c_buttons)
        if (each.button == pressed) return Text(each.name);
    // Reached if the result matches no button in the table, and treated as a refusal.
    return u"buttonCancel";
}

void FrameWindow::AddTab(QWidget* page, const QString& title)
{
    m_tabs->setCurrentIndex(m_tabs->addTab(page, QString(title).replace('&', "&&")));
    // The signal comes while the page is still being destroyed, so the tabs are counted on the
    // next pass of the event loop. If the window is gone by then, the timer does nothing.
    connect(page, &QObject::destroyed, this, [this] { QTimer::singleShot(0, this, m_showTabsOrHint); });
    m_showTabsOrHint();
}

void FrameWindow::Log(const QString& deviceName, const QString& message)
{
    const QString line = QTime::currentTime().toString("hh:mm:ss") + "  " + deviceName + ": " + message;
    m_log->appendPlainText(line);
    // The line also goes to standard output, and std::endl flushes it so that a reader sees it at
    // once.
    std::cout << line.toStdString() << std::endl;
}

// Notifies the parent device's DTM that the parameters of this device have changed.
void FrameWindow::NotifyParent(const Text& systemTag)
{
    const auto found = m_deviceItems.find(systemTag);
    const QTreeWidgetItem* parent = found == m_deviceItems.end() ? nullptr : found->second->parent();
    // Unknown and top-level devices have no parent to tell. A parent whose DTM lacks IFdtEvents is
    // skipped below.
    if (!parent) return;
    const auto dtm = m_frame.GetEntry(FromQt(parent->data(0, c_systemTag).toString())).dtm.As<IFdtEvents>();
    if (dtm) dtm->OnChildParameterChanged(Bstr(systemTag).Get());
}

// Reacts to calls that DTMs make to the frame, chosen by method name. Argument 0 is taken as the
// system tag of the device, and methods not named here are ignored.
void FrameWindow::HandleCall(const PeerCall& call)
{
    const auto argument = [&](std::size_t index) {
        // Missing arguments read as empty text, so a short call cannot index past the end.
        return index < call.arguments.size() ? call.arguments[index] : Text();
    };
    const Text systemTag = argument(0);
    if (call.method == u"OnErrorMessage") {
        Log(GetDeviceName(systemTag), ToQt(argument(1)));
    } else if (call.method == u"OnOnlineStateChanged") {
        Log(GetDeviceName(systemTag), argument(1) == u"0" ? "disconnected" : "connected");
    } else if (call.method == u"OnParameterChanged") {
        // Notify the parent later, after this call has returned to the DTM.
        QTimer::singleShot(0, this, [=, this] { NotifyParent(systemTag); });
    } else if (call.method == u"SaveRequest") {
        Log(GetDeviceName(systemTag), "data saved");
    } else if (call.method == u"OnProgress") {
        // Arguments 1 to 3 are title, percentage and visibility. "Upload", "40", "1" shows "Upload
        // 40 %", while a percentage of "100" or a visibility of "0" clears the bar.
        const bool isShown = argument(3) != u"0" && argument(2) != u"100";
        statusBar()->showMessage(isShown ? ToQt(argument(1)) + " " + ToQt(argument(2)) + " %" : QString());
    } else if (call.method == u"OnPrint") {
        Bstr document;
        const auto dtm = m_frame.GetEntry(systemTag).dtm.As<IDtmDocumentation>();
        // A DTM without documentation support, or one whose call fails, opens no tab.
        if (!dtm || Failed(dtm->GetDocumentation(Bstr(argument(1)).Get(), document.Out()))) return;
        if (document.View().empty()) return; // The DTM rejected the request. The reason is in the log.
        AddTab(MakeDocumentPage(document.View()), GetDeviceName(systemTag) + ": Print");
    }
}
