// Tests of windows as a user sees them. Qt draws into memory, so no screen is needed; with PICTURES=folder the tests
// save what they show there.
#pragma once

#include "DtmSpecific/ParameterTable.h"
#include "peers/window/QtLoop.h"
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

// Qt comes before the apartment and goes after it: the last objects still have windows.
class QtProgram
{
public:
    QtProgram() { QApplication::setStyle("fusion"); }

private:
    int m_count = 1;
    char m_program[5] = "test";
    char* m_arguments[2] = {m_program, nullptr};
    const bool m_isOffscreen = qEnvironmentVariableIsSet("QT_QPA_PLATFORM") || qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication m_application{m_count, m_arguments};
};

class WindowTest : public testing::Test, private QtProgram
{
protected:
    WindowTest() { Settings::Set(u"Folders", u"System", Files::ToText(LIBRARY_FOLDER)); } // Where the icons are.

    const ApartmentScope apartment;
    const QtLoop loop;
};

// A parameter of the multiplexer by its name. One that does not exist does not compile.
struct ParameterName
{
    consteval ParameterName(const char16_t* name) : text(name), id(MuxTables::ParameterId(name)) {}

    const char16_t* text;
    std::uint32_t id;
};

// The window of a frame with one user interface in it, and what a user does there.
class TestFrame
{
public:
    TestFrame() { Resize(800, 600); }

    // Gives the user interface its place.
    void Embed(const ComPtr<IControlWindow>& control)
    {
        QWidget* made = nullptr;
        ASSERT_EQ(control->CreateWidget(window.get(), &made), S_OK);
        widget = made;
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

    // Widgets of a kind, in the order in which they were made. Classes of ours count, too, which Qt does not know.
    template <typename T>
    std::vector<T*> FindAll() const
    {
        std::vector<T*> found;
        for (QWidget* each : window->findChildren<QWidget*>())
            if (auto* one = dynamic_cast<T*>(each)) found.push_back(one);
        return found;
    }
    template <typename T>
    T* Find(int index = 0) const
    {
        const std::vector<T*> found = FindAll<T>();
        return index < std::ssize(found) ? found[static_cast<std::size_t>(index)] : nullptr;
    }
    // A button or a label by its text.
    template <typename T>
    T* Find(const char* text) const
    {
        for (T* each : FindAll<T>())
            if (each->text() == text) return each;
        return nullptr;
    }

    // What is on the screen, with that text or with any.
    template <typename T>
    T* Shown(const QString& text = {}) const
    {
        for (T* each : FindAll<T>())
            if (each->isVisible() && (text.isEmpty() || each->text() == text)) return each;
        return nullptr;
    }

    // Where the value of a parameter is entered, and a button, as soon as they are on the screen. A test that waits for
    // them in vain ends there, and tells what it has missed.
    template <typename T>
    T& Field(ParameterName parameter) const
    {
        return Await<T>("field " + ToUtf8(parameter.text), [&]() -> T* {
            for (const CFdtControlBase* row : FindAll<CFdtControlBase>())
                if (row->isVisible() && row->GetTag() == NumberToText(parameter.id)) return row->findChild<T*>();
            return nullptr;
        });
    }
    QPushButton& Button(const QString& text) const
    {
        return Await<QPushButton>("button " + text.toStdString(), [&] { return Shown<QPushButton>(text); });
    }

    // Where it lies in the window, and on the page that it is part of.
    QRect Place(const QWidget& part) const { return {part.mapTo(window.get(), QPoint()), part.size()}; }
    static QRect PlaceOnPage(const QWidget& part)
    {
        const QWidget* page = part.parentWidget();
        while (!qobject_cast<const QScrollArea*>(page->parentWidget()->parentWidget()))
            page = page->parentWidget();
        return {part.mapTo(page, QPoint()), part.size()};
    }

    // Types over what stands there.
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

    // The click opens a dialog, which `meanwhile` closes, or which closes soon after it.
    void ClickAndThen(QWidget& button, const std::function<void(QDialog&)>& meanwhile) const
    {
        QTimer timer;
        timer.setSingleShot(true);
        bool isOpen = false;
        QObject::connect(&timer, &QTimer::timeout, &timer, [&] {
            QDialog* dialog = Find<QDialog>();
            isOpen = dialog;
            if (dialog) meanwhile(*dialog);
        });
        timer.start(0);
        Click(button);
        EXPECT_TRUE(isOpen);
    }

    void Save(const char* name, QWidget* dialog = nullptr) const
    {
        QTest::qWait(20); // Until all has its place.
        if (const char* folder = std::getenv("PICTURES"))
            (dialog ? dialog : window.get())->grab().save(QString(folder) + "/" + name + ".png");
    }

    std::unique_ptr<QWidget> window = std::make_unique<QWidget>();
    QPointer<QWidget> widget; // Of the user interface.

private:
    template <typename T>
    static T& Await(const std::string& name, const std::function<T*()>& find)
    {
        T* found = nullptr;
        if (!QTest::qWaitFor([&] { return found = find(); })) throw std::runtime_error("The screen has no " + name);
        return *found;
    }
};
