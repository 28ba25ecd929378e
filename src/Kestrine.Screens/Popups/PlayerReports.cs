using System.Collections;
using Kestrine.Game.Alone;

namespace Kestrine.Screens.Popups;

/// <summary>Saves a report next to the game's logs, and tells the player where to find it, so that they can send it to somebody.</summary>
public sealed class PlayerReports
{
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    [Inject] readonly LocalServices services = null!;
    [Inject] readonly DeviceProfile deviceProfile = null!;

    /// <param name="whenRead">
    /// Called after the player has answered the popup that says where the report is, or that it couldn't be saved.
    /// </param>
    public IEnumerator Keep(string subject, string message, Action? whenRead = null)
    {
        var summary = GetGameSummary();
        Report report = new()
        {
            body = "Enter a bug description & your name if not obvious from email address: \n\n" + summary,
            subject = subject, includeAppInfo = true, includeDeviceInfo = true, takeScreenshot = true,
            fileData = [new("Message", message), new("Summary", summary + "\n" + deviceProfile.DeviceInfo),
                new("Logs", LogFile.Read(LogFile.Path)), new("LogsBefore", LogFile.Read(LogFile.PathOfRunBefore)), .. GetComms()],
        };

        yield return BugReport.Prepare(report);
        if (report.Folder is { } folder) TellWhere(report, folder, whenRead);
        else
        {
            Clipboard.Text = message;
            popupSignal.Dispatch(ShowPopupWithButtonsEvent.Apology("support-report-failed") with { OnClose = whenRead });
        }
    }

    void TellWhere(Report report, string folder, Action? whenRead) => popupSignal.Dispatch(new()
    {
        TitleLoc = TamberLang.GetTranslator("support-report-title"),
        DescriptionLoc = TamberLang.GetTranslator("support-report-text").Bind("folder", folder).Bind("new-line", "\n"),
        ButtonALoc = TamberLang.GetTranslator("support-report-open"), ActionAAfterClose = true, ActionA = () =>
        {
            if (report.Share()) whenRead?.Invoke();
            else popupSignal.Dispatch(ShowPopupWithButtonsEvent.WithCopiedPath("support-report-title", folder) with { OnClose = whenRead });
        },
        ButtonBLoc = TamberLang.GetTranslator("ok"), ActionB = whenRead, DisableBackButton = whenRead is not null,
    });

    FileData[] GetComms() => services.CommsLog is { } comms ? [new("Comms", comms)] : [];

    /// <summary>
    /// Describes the game's version and configuration. The version of the configuration also contains the player's A/B test and variant.
    /// </summary>
    static string GetGameSummary()
    {
        List<string> lines = ["Connected env: " + AppConfig.EndPointName, "App Version: " + AppConfig.AppVersion];
        var session = SessionContext.Current;
        if (session && session.Container.Resolve<UserLocalisedCampaigns>()?.Data.activeLocalisedCampaignData is { } campaign)
            lines.Add($"Campaign: {campaign.localisedCampaign?.id}");
        string[] labels = ["CMS Version: ", "AB Test: ", "Variant: "];
        var pieces = Config.GameConfig.version.Split(['+', '='], StringSplitOptions.RemoveEmptyEntries);
        lines.AddRange(pieces.Select((piece, i) => (i < labels.Length ? labels[i] : "Misc: ") + piece));
        return string.Join('\n', ["*****", .. lines, "*****"]);
    }
}
