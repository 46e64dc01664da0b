// The button bar below the view of a user interface. It can also show a logo on the left, which is a picture or a line
// of text.
#pragma once

#include "platform/Text.h"
#include "ui/framework/Metrics.h"

#include <QColor>
#include <QFont>
#include <QPixmap>
#include <QWidget>

#include <vector>

class CUIController;
class QPushButton;

class CActionArea final : public QWidget
{
public:
    enum Placement : int
    {
        Right = 0,
        Left = 1 // Next to the logo.
    };

    void SetUIController(CUIController* controller) { m_controller = controller; }
    int GetHeight() const { return UnitsToHeight(28); }

    // When the user clicks a button, the edit model receives a CActionEvent with the id of the button. A button becomes
    // wider if its text does not fit. AddButtonWithRect uses only the size of `place`. AddButton and AddButtonWithRect
    // return false if the id is already in use. SetButtonText and RemoveButton return false if there is no button with
    // this id.
    bool AddButton(int id, std::u16string_view text, int placement = Right);
    bool AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& place);
    bool SetButtonText(std::u16string_view text, int id);
    void EnableButton(int id, bool enable);
    void EnableAllButtons(bool enable);
    bool RemoveButton(int id);
    void RemoveAllButtons();

    // These functions set the logo and replace the previous picture or text. SetBitmapFromFile returns false if the
    // file cannot be read.
    bool SetBitmapFromFile(std::u16string_view path);
    void SetInfoText(std::u16string_view text, const QFont& font, const QColor& colour);

private:
    struct ActionButton
    {
        QPushButton* button;
        int id;
        int placement;
    };

    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void paintEvent(QPaintEvent* event) override;
    void LayOut();
    QSize GetLogoSize() const; // Returns an empty size if there is no logo.
    ActionButton* FindButton(int id);

    CUIController* m_controller = nullptr;
    std::vector<ActionButton> m_buttons; // In the order in which they were added.
    QPixmap m_logo;                      // If null, m_infoText is shown instead.
    Text m_infoText;
    QFont m_infoFont;
    QColor m_infoColour;
};
