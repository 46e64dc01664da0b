// Lets the user enter a new polling address for a DTM. Only accepts an address that the device supports: 0 to 63 if
// `hasWideRange` is true, otherwise 1 to 31.
#pragma once

#include <QDialog>

class CTextProvider;
class QLabel;
class QLineEdit;

class CChangeDTMAddressDialog final : public QDialog
{
public:
    CChangeDTMAddressDialog(const CTextProvider& texts, int address, bool hasWideRange);

    int GetAddress() const; // Only valid after the user has clicked OK.

private:
    void accept() override;

    const CTextProvider& m_texts;
    const bool m_hasWideRange;
    QLineEdit* const m_address;
    QLabel* const m_error;
};
