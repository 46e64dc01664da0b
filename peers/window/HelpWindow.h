// A separate window that shows the pages of help files.
#pragma once

#include <QTextBrowser>

#include <cstdint>
#include <filesystem>

class HelpWindow final : public QTextBrowser
{
public:
    explicit HelpWindow(QWidget* parent);

    void ShowPage(const std::filesystem::path& file, std::uint32_t contextId);
};
