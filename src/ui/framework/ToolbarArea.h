// The toolbar of a user interface. Its buttons have icons and tooltips, but no text.
#pragma once

#include "platform/Text.h"

#include <QIcon>
#include <QWidget>

#include <vector>

class CTextProvider;
class CUIController;
class QToolButton;

class CToolbarArea final : public QWidget
{
public:
    // The possible values of `style` in AddButtonWithIcon() and AddButtonFromFile().
    enum ButtonStyle : int
    {
        ToggleChecked = 0,
        ToggleUnchecked = 1,
        Push = 2,
        PushDisabled = 3
    };

    void SetUIController(CUIController* controller) { m_controller = controller; }
    void SetTextResource(const CTextProvider* texts) { m_texts = texts; }
    int GetHeight() const { return 28; }

    // Clicking the button sends a CActionEvent with `commandId`. Without a valid icon, no button is added.
    void AddButtonWithIcon(int commandId, const QIcon& icon, int style, std::u16string_view toolTip);
    void AddButtonFromFile(int commandId, std::u16string_view path, int style, std::u16string_view toolTip);
    void RemoveButton(int commandId);
    void EnableButton(int commandId, bool enable);
    void AddSeparator();

private:
    void LayOut();

    CUIController* m_controller = nullptr;
    const CTextProvider* m_texts = nullptr;

    struct Item
    {
        int id = 0;
        QToolButton* button = nullptr; // Null for a separator.
        Text toolTip{};
    };
    std::vector<Item> m_items; // From left to right.
};
