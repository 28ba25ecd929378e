using System.Collections;

namespace Kestrine.Screens.Popups;

/// <summary>Keeps a report with the game's logs, and tells the player where it lies. They can pass it on.</summary>
public sealed class PlayerReports
{
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    /// <param name="whenRead">Runs once the player has seen where it is.</param>
    public IEnumerator Keep(string subject, string message, Action? whenRead = null)
    {
        Report report = new()
        {
            body = subject, includeDeviceInfo = true, takeScreenshot = true,
            fileData = [new("Message", message), new("Log", LogFile.Read(LogFile.Path)),
                new("LogBefore", LogFile.Read(LogFile.PathOfRunBefore))],
        };
        yield return BugReport.Prepare(report);
        report.Share();
        if (report.Folder is null) Clipboard.Text = message;
        popupSignal.Dispatch(new()
        {
            TitleLoc = TamberLang.GetTranslator(report.Folder is null ? "sorry" : "support-report-title"),
            DescriptionLoc = report.Folder is { } folder
                ? TamberLang.GetTranslator("support-report-text").Bind("folder", folder).Bind("new-line", "\n")
                : TamberLang.GetTranslator("support-report-failed"),
            ButtonALoc = TamberLang.GetTranslator("ok"), ActionA = whenRead, DisableBackButton = whenRead is not null,
        });
    }
}
