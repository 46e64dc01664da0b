// The toolbar of a user interface. Its buttons show pictures; tool tips say what they do.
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
    enum Style : int
    {
        Checked = 0, // Stays pressed until the next click.
        Unchecked = 1,
        Push = 2,
        Disabled = 3
    };

    void SetUIController(CUIController* controller) { m_controller = controller; }
    void SetTextResource(const CTextProvider* texts) { m_texts = texts; }
    int GetHeight() const { return 28; }

    // Buttons are known by the command that their click sends. Without a picture none is added.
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
        QToolButton* button = nullptr; // Null: a gap.
        Text toolTip{};
    };
    std::vector<Item> m_items; // From left to right.
};
