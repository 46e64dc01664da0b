// Base classes for tests that open windows and use them as a user would.
#pragma once

#include "DtmSpecific/ParameterTable.h"
#include "peers/window/QtLoopBridge.h"
#include "platform/Apartment.h"
#include "platform/ComPtr.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Settings.h"
#include "ui/framework/IControlWindow.h"
#include "ui/framework/controls/FdtControlBase.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QPointer>
#include <QPushButton>
#include <QScrollArea>
#include <QTimer>
#include <QtTest>

#include <functional>
#include <memory>
#include <stdexcept>
#include <vector>

// Owns the QApplication. WindowTest inherits from this class, so that all windows are deleted before the QApplication.
class QtProgram
{
public:
    QtProgram() { QApplication::setStyle("fusion"); }

private:
    int m_argumentCount = 1;
    char m_program[5] = "test";
    char* m_arguments[2] = {m_program, nullptr};
    // Draw into memory, so that the tests need no screen.
    const bool m_isOffscreen = qEnvironmentVariableIsSet("QT_QPA_PLATFORM") || qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication m_application{m_argumentCount, m_arguments};
};

class WindowTest : public testing::Test, private QtProgram
{
protected:
    // The user interfaces load their icons from this folder.
    WindowTest() { Settings::Set(u"Folders", u"System", Files::ToText(LIBRARY_FOLDER)); }

    const ApartmentScope apartment;
    const QtLoopBridge loop;
};

// The name and id of a multiplexer parameter. An unknown name is a compile-time error.
struct ParameterName
{
    consteval ParameterName(const char16_t* name) : text(name), id(MuxTables::ParameterId(name)) {}

    const char16_t* text;
    std::uint32_t id;
};

// A window that contains one DTM user interface, like the window of a frame application. Tests use this class to find
// widgets and to simulate user input.
class TestFrame
{
public:
    TestFrame() { Resize(800, 600); }

    void Embed(const ComPtr<IControlWindow>& control)
    {
        QWidget* created = nullptr;
        ASSERT_EQ(control->CreateWidget(window.get(), &created), S_OK);
        widget = created;
        widget->resize(window->size());
    }
    void Resize(int width, int height)
    {
        window->resize(width, height);
        if (widget) widget->resize(window->size());
    }
    void Show()
    {
        window->show();
        EXPECT_TRUE(QTest::qWaitForWindowActive(window.get()));
    }

    // Returns all widgets of type T in the window. Unlike findChildren(), this also works if T has no Q_OBJECT macro.
    template <typename T>
    std::vector<T*> FindAll() const
    {
        std::vector<T*> found;
        for (QWidget* each : window->findChildren<QWidget*>())
            if (auto* one = dynamic_cast<T*>(each)) found.push_back(one);
        return found;
    }
    // Returns the widget at `index` in FindAll(), or null.
    template <typename T>
    T* Find(int index = 0) const
    {
        const std::vector<T*> found = FindAll<T>();
        return index < std::ssize(found) ? found[static_cast<std::size_t>(index)] : nullptr;
    }
    // Returns the first button or label that shows `text`, or null.
    template <typename T>
    T* Find(const char* text) const
    {
        for (T* each : FindAll<T>())
            if (each->text() == text) return each;
        return nullptr;
    }

    // Returns the first visible widget that shows `text`, or null. An empty `text` matches any visible widget.
    template <typename T>
    T* FindVisible(const QString& text = {}) const
    {
        for (T* each : FindAll<T>())
            if (each->isVisible() && (text.isEmpty() || each->text() == text)) return each;
        return nullptr;
    }

    // Waits for the parameter's input widget and returns it. Throws an exception after a timeout.
    template <typename T>
    T& Field(ParameterName parameter) const
    {
        return WaitForWidget<T>("field " + ToUtf8(parameter.text), [&]() -> T* {
            for (const CFdtControlBase* row : FindAll<CFdtControlBase>())
                if (row->isVisible() && row->GetTag() == NumberToText(parameter.id)) return row->findChild<T*>();
            return nullptr;
        });
    }
    // Waits for a visible button with this text and returns it. Throws an exception after a timeout.
    QPushButton& Button(const QString& text) const
    {
        return WaitForWidget<QPushButton>("button " + text.toStdString(),
                                          [&] { return FindVisible<QPushButton>(text); });
    }

    QRect GeometryInWindow(const QWidget& part) const { return {part.mapTo(window.get(), QPoint()), part.size()}; }
    // `part` must be on a page, that is, inside a QScrollArea.
    static QRect GeometryOnPage(const QWidget& part)
    {
        const QWidget* page = part.parentWidget();
        while (!qobject_cast<const QScrollArea*>(page->parentWidget()->parentWidget()))
            page = page->parentWidget();
        return {part.mapTo(page, QPoint()), part.size()};
    }

    // Replaces the text, but does not press Enter.
    static void Type(QLineEdit& edit, const char* text)
    {
        edit.setFocus();
        edit.selectAll();
        QTest::keyClicks(&edit, text);
    }
    static void Enter(QLineEdit& edit, const char* text)
    {
        Type(edit, text);
        QTest::keyClick(&edit, Qt::Key_Return);
    }
    static void Click(QWidget& button) { QTest::mouseClick(&button, Qt::LeftButton); }

    // Clicks a button that opens a dialog, and passes the dialog to `useDialog`. Blocks until the dialog is closed.
    void ClickAndUseDialog(QWidget& button, const std::function<void(QDialog&)>& useDialog) const
    {
        QTimer timer;
        timer.setSingleShot(true);
        bool isOpen = false;
        QObject::connect(&timer, &QTimer::timeout, &timer, [&] {
            QDialog* dialog = Find<QDialog>();
            isOpen = dialog;
            if (dialog) useDialog(*dialog);
        });
        timer.start(0);
        Click(button);
        EXPECT_TRUE(isOpen);
    }

    // Saves a picture of the window or dialog if the environment variable PICTURES names a folder.
    void SavePicture(const char* name, QWidget* dialog = nullptr) const
    {
        QTest::qWait(20); // Let Qt finish the layout.
        if (const char* folder = std::getenv("PICTURES"))
            (dialog ? dialog : window.get())->grab().save(QString(folder) + "/" + name + ".png");
    }

    std::unique_ptr<QWidget> window = std::make_unique<QWidget>();
    QPointer<QWidget> widget; // The user interface. Null after the widget has been deleted.

private:
    template <typename T>
    static T& WaitForWidget(const std::string& name, const std::function<T*()>& find)
    {
        T* found = nullptr;
        if (!QTest::qWaitFor([&] { return found = find(); })) throw std::runtime_error("The screen has no " + name);
        return *found;
    }
};
