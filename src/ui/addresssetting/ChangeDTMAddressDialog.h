// Lets the user enter a new polling address for a DTM.
#pragma once

#include <QDialog>

class CTextProvider;
class QLabel;
class QLineEdit;

class CChangeDTMAddressDialog final : public QDialog
{
public:
    // Accepts the addresses 0 to 63 if `hasWideAddressRange` is true, or 1 to 31 if it is false.
    CChangeDTMAddressDialog(const CTextProvider& texts, int address, bool hasWideAddressRange);

    int GetAddress() const; // Valid after the user clicks OK.

private:
    void accept() override;

    const CTextProvider& m_texts;
    const bool m_hasWideAddressRange;
    QLineEdit* const m_address;
    QLabel* const m_error;
};
