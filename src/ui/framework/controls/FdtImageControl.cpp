/*
 * Loads a picture from a file and shows it on a child button that paints just the pixmap and a
 * focus frame. CreateControl() reads the path, size and action id once, so later changes to them
 * do not reach the button. With an action id and a controller, a click fires an action event.
 */
#include "ui/framework/controls/FdtImageControl.h"

#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"

#include <QStyleOptionFocusRect>
#include <QStylePainter>

// A button whose picture keeps its colors when the button is disabled. By default, Qt would gray out the picture.
class CFdtImageControl::PictureButton final : public PushButton
{
public:
    explicit PictureButton(CFdtImageControl& owner) : PushButton(&owner), m_owner(owner) {}

private:
    void paintEvent(QPaintEvent*) override
    {
        QStylePainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        // Stretches the picture to fill the button, so an image size with other proportions than
        // the file distorts it.
        painter.drawPixmap(rect(), m_owner.m_picture);
        if (!hasFocus()) return;
        QStyleOptionFocusRect frame;
        frame.initFrom(this);
        painter.drawPrimitive(QStyle::PE_FrameFocusRect, frame);
    }

    CFdtImageControl& m_owner;
};

CFdtImageControl::CFdtImageControl(int controlId, IApplicationView& view, CUIController* controller)
    : CFdtControlBase(controlId, view, controller, false)
{
}

void CFdtImageControl::CreateControl()
{
    // m_resourceId is ignored: pictures are always loaded from files.
    if (!m_imagePath.empty()) m_picture.load(ToQtPath(m_imagePath));
    // Without a path or a loadable file, the pixmap stays null, and the control shrinks to nothing
    // and gets no button.
    if (m_picture.isNull()) return resize(0, 0);
    if (m_imageSize.isEmpty()) m_imageSize = m_picture.size();
    resize(m_imageSize);
    auto* picture = new PictureButton(*this);
    picture->resize(m_imageSize);
    // Returning here also skips the click handler, which uses the controller without a null check.
    if (m_actionId == -1 || !GetUIController()) return picture->setFocusPolicy(Qt::NoFocus);
    picture->setCursor(Qt::PointingHandCursor);
    connect(picture, &QPushButton::clicked, this, [this] {
        CActionEvent event(m_actionId);
        GetUIController()->FireEvent(event);
    });
    UpdateEditState();
}
