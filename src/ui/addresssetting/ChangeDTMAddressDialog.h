// Asks for the new polling address of a DTM, and takes only one that its device can have.
#pragma once

#include <QDialog>

class CTextProvider;
class QLabel;
class QLineEdit;

class CChangeDTMAddressDialog final : public QDialog
{
public:
    CChangeDTMAddressDialog(const CTextProvider& texts, int address, bool hasWideRange);

    int GetAddress() const; // After OK.

private:
    void accept() override;

    const CTextProvider& m_texts;
    const bool m_hasWideRange;
    QLineEdit* const m_address;
    QLabel* const m_error;
};
