// The installed DTM's online user interface, with a simulated multiplexer.
//
//     OpenWithSettings({{WriteRetryCounts, {1, 2}}});
//     SelectPage(u"conn_settings_menu");
//     auto& retries = Field<QLineEdit>(u"busyretrycount");
//     WaitUntilUnlocked(retries);
//     plant.TakeExchanges();
//     Enter(retries, "3");
//     ExpectSent({{WriteRetryCounts, "0302"}, {ReadMuxConfiguration}});
#pragma once

#include "fdt/UserInterfaces.h"
#include "tests/ui/InstalledControl.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/QtText.h"

#include <QLabel>

#include <algorithm>
#include <source_location>

struct OnlinePages : InstalledControl
{
    using HartCommand = std::pair<std::uint8_t, Bytes>; // Command number and data.

    // Sends the commands in `settings` to the multiplexer, connects the DTM and opens the window.
    ComPtr<IUnknown> OpenWithSettings(std::initializer_list<HartCommand> settings)
    {
        for (const auto& [command, data] : settings)
            plant.Exchange({.isLong = false, .bytes = {0}}, command, data);
        GoOnline();
        ComPtr<IUnknown> control = OpenWindow(c_onlineControlProgId, c_onlineFunctionId);
        WaitForTree();
        return control;
    }
    // Waits until the user interface is ready. The navigation tree is hidden during device checks and device methods.
    void WaitForTree()
    {
        ASSERT_TRUE(QTest::qWaitFor([&] { return Find<CNavigationArea>()->isVisible(); }));
        plant.TakeExchanges();
    }
    ~OnlinePages() override
    {
        EXPECT_TRUE(!widget || frame->CloseControl(u"window 1"));
        delete widget;
    }

    static QString Translate(std::u16string_view key)
    {
        static const XmlDocument texts = LoadXmlFile(Settings::HomeFolder() / "installed/NLS/Language.xml").document;
        const XmlNode text = texts.SelectOne(u"//text[@key={}]/locale[@code='en']", {key});
        return ToQt(text ? text.InnerText() : Text(key));
    }
    void SelectPage(std::u16string_view key) const
    {
        auto* tree = Find<CNavigationArea>();
        QTreeWidgetItem* page = tree->findItems(Translate(key), Qt::MatchRecursive | Qt::MatchExactly).value(0);
        ASSERT_TRUE(page) << ToUtf8(key);
        tree->setCurrentItem(page);
    }

    // Waits for the next commands to the multiplexer, and compares them with `expected`.
    void ExpectSent(const SentCommandList& expected,
                    const std::source_location& caller = std::source_location::current())
    {
        const testing::ScopedTrace trace(caller.file_name(), static_cast<int>(caller.line()), "ExpectSent");
        SentCommandList sent;
        EXPECT_TRUE(QTest::qWaitFor([&] {
            for (const SentCommand& each : TakeMultiplexerCommands()) {
                // Ignore a repeated read. The DTM may request a value again before it has stored the first response.
                const bool isExpected = sent.size() < expected.size() && each == expected[sent.size()];
                if (isExpected || !each.data.empty() || each != m_previousCommand) sent.push_back(each);
                m_previousCommand = each;
            }
            return sent.size() >= expected.size();
        }));
        EXPECT_EQ(sent, expected);
    }

    // Waits until the multiplexer receives this HART command, and returns the data in the request.
    Bytes WaitForRequest(std::uint8_t command)
    {
        std::optional<Bytes> request;
        EXPECT_TRUE(QTest::qWaitFor([&] {
            for (const Multiplexer::ExchangeRecord& each : plant.TakeExchanges())
                if (each.command == command && !request) request = each.request;
            return request.has_value();
        })) << int{command};
        return request.value_or(Bytes());
    }

    bool HasIconWithTooltip(const QString& text) const
    {
        return std::ranges::any_of(FindAll<QLabel>(),
                                   [&](const QLabel* icon) { return icon->toolTip().contains(text.toHtmlEscaped()); });
    }
    // Returns the text on a button, or the label of a field.
    static std::string NameOf(const QWidget& input)
    {
        const auto* button = qobject_cast<const QPushButton*>(&input);
        return (button ? button->text() : input.parentWidget()->findChild<QLabel*>()->text()).toStdString();
    }
    static bool IsUnlocked(const QWidget& input)
    {
        const auto* field = qobject_cast<const QLineEdit*>(&input);
        return field ? !field->isReadOnly() : input.isEnabled();
    }
    // Waits until the DTM has read the value, which unlocks the input.
    static void WaitUntilUnlocked(const QWidget& input)
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return IsUnlocked(input); })) << NameOf(input);
    }

private:
    SentCommand m_previousCommand{};
};
