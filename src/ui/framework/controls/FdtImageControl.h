// A picture in a view. If an action id is set, clicking the picture sends an action event with this id.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <QPixmap>

class CFdtImageControl final : public CFdtControlBase
{
public:
    CFdtImageControl(int controlId, IApplicationView& view, CUIController* controller);

    // These functions must be called before CreateControl().
    void SetImagePath(std::u16string_view path) { m_imagePath = path; }
    void SetResourceId(int id) { m_resourceId = id; }
    void SetImageSize(QSize size) { m_imageSize = size; } // If empty, the picture keeps its original size.
    void SetActionId(int id) { m_actionId = id; }

    void CreateControl() override;
    bool HasImage() const { return !m_picture.isNull(); }
    Text GetTypeName() const override { return u"FdtImageControl"; }

private:
    class PictureButton;

    void SetInputEnabled(bool enabled) override { setEnabled(enabled); }

    Text m_imagePath;
    int m_resourceId = 0;
    QSize m_imageSize;
    int m_actionId = -1;
    QPixmap m_picture;
};
