#include "core/DTMCoreImpl.h"

#include "common/Conversions.h"
#include "fdt/DtmNotification.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/UIManager.h"
#include "platform/Files.h"
#include "platform/Settings.h"

// Reads DTMSettings.xml. After an invalid setting, the remaining settings keep their default values.
void CDTMCoreImpl::ReadSettings()
{
    struct Setting
    {
        std::u16string_view key;
        std::u16string_view attribute;
        std::function<void(const Text& value)> keep;
    };
    const auto keep = [](Text& setting) { return [&setting](const Text& value) { setting = value; }; };
    const Setting settings[] = {
        {u"Logger", u"LogLevel", keep(m_settings.logLevel)},
        {u"Logger", u"LogFilename", keep(m_settings.logFile)},
        {u"Logger", u"Truncate", keep(m_settings.truncateLogOnOpen)},
        {u"EventLogger", u"LogFilename", keep(m_settings.eventLogFile)},
        {u"EventLogger", u"Truncate", keep(m_settings.truncateEventLog)},
        {u"CyclicParameterReading", u"TimeInterval",
         [this](const Text& value) { m_settings.cyclicReadIntervalMs = CConversions::to_uint(value); }},
        {u"AllowedMuxFile", u"ScrambleKey",
         [this](const Text& value) {
             if (!value.empty()) m_settings.allowedMuxFileKey = CConversions::to_byte_array(value, true);
         }},
    };
    try {
        const XmlDocument document =
            GetXMLLoader().LoadFromFile(Files::Resolve(u".\\XML\\DTMSettings.xml", m_installationFolder), false);
        for (const Setting& setting : settings)
            if (const XmlNode entry = document.SelectOne(u"//add[@key={}]", {setting.key}))
                setting.keep(CXMLUtilities::GetAttributeValue(entry, {}, setting.attribute, true));
    } catch (...) { // The error cannot be logged, because the log is configured later.
    }
}

// Returns the <Configuration> element for a log file below `userFolder`.
static Text BuildLogConfiguration(const std::filesystem::path& userFolder, const Text& name, const Text& truncate,
                                  const Text& furtherAttributes = {})
{
    const std::filesystem::path folder = userFolder / "Zorvik" / "DTMlogging";
    Files::CreateFolder(folder);
    // Replace the first folder in `name` with `folder`: "Logs/Events.log" becomes "<folder>/Events.log".
    const std::size_t separator = name.find_first_of(u"/\\");
    const Text file = separator == Text::npos ? name : name.substr(separator + 1);
    return u"<Configuration outFile='" + EscapeXml(Files::ToText(folder / "") + file) + u"' truncate='" +
           EscapeXml(truncate) + u"'" + furtherAttributes + u"/>";
}

void CDTMCoreImpl::Callback_ConfigureLogging()
{
    const std::filesystem::path folder = Settings::ApplicationDataFolder();
    if (folder.empty()) return;
    if (!m_settings.logFile.empty())
        GetLogger().Configure(BuildLogConfiguration(folder, m_settings.logFile, m_settings.truncateLogOnOpen,
                                                    u" logLevel='" + EscapeXml(m_settings.logLevel) + u"'"));
    if (!m_settings.eventLogFile.empty())
        m_eventLogger.Configure(BuildLogConfiguration(folder, m_settings.eventLogFile, m_settings.truncateEventLog));
}

void CDTMCoreImpl::Callback_SetLanguage(std::u16string_view id)
{
    constexpr auto here = u"CDTMCoreImpl::Callback_SetLanguage";
    CLanguageSupport& texts = GetLanguageSupport();
    if (id != texts.GetLanguage()) {
        const std::filesystem::path file = Files::Resolve(u".\\NLS\\Language.xml", m_installationFolder);
        // Load English first, as a fallback for texts that are missing in the user's language.
        texts.SetLanguage(file, u"1033", true);
        try {
            texts.SetLanguage(file, id, true);
        } catch (...) {
            const CBaseException error = GetCaughtException(here);
            if (error.GetErrorCode() != BaseErrorCode::LanguageNotSupported) throw error;
            GetLogger().Log(LogLevel::Error, Callback_GetTag(), here, error.GetErrorText(), error.GetDetailText());
            // The texts are now English, but open windows keep their old language.
            return;
        }
    }
    // All DTMs in this process share the translated texts. Even if another DTM has already switched the language, this
    // DTM's windows must still be notified.
    GetUIManager().NotifyAllControls(DtmNotification::DtmInfoChanged, u"<DTMInfo languageChanged='1'/>");
}

std::filesystem::path CDTMCoreImpl::GetFilePathFromDtmInfo(std::u16string_view element) const
{
    const std::optional<Text> path = m_branding.GetUserData(element, u"path");
    return path ? Files::Resolve(*path, m_installationFolder) : std::filesystem::path();
}
