/*
 * Runs each request as a coroutine that creates an id, fills the placeholders in the configured
 * texts, writes a log entry and then hands the message over. With an address, the message goes to
 * the mail program, or to the clipboard if that can't be opened. Without one, it is kept as a
 * report. The id is shared state that DoReplacements reads, so it has to be set before any text is
 * filled.
 */
using System.Collections;
using System.Globalization;
using System.Text;
using Kestrine.Screens.Popups;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Screens.Support;

/// <summary>Opens an e-mail to customer support, which already contains the facts that support needs.</summary>
public sealed class ContactCustomerSupport
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBasicInfo userBasicInfo = null!;
    [Inject] readonly UserGrades userGrades = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly PlayerReports playerReports = null!;

    /// <summary>The id that connects an e-mail with its entry in the log.</summary>
    string feedbackId = "";

    /// <summary>
    /// Null without a feedback configuration. The getters below then return empty texts, so
    /// HasAddress is false and a report is kept.
    /// </summary>
    FeedbackTemplate? Texts => gameConfig.Config.Feedback;

    public void SendMessageToCustomerSupport(Action? onComplete) => coroutineRunner.StartCoroutine(Send(onComplete));

    /// <summary>Whether customer support has an e-mail address. If not, a report is saved, which the player can send to somebody.</summary>
    public bool HasAddress => GetCsEmail() != "";

    IEnumerator Send(Action? onComplete)
    {
        // Subject and body are filled before the first wait, so a second request that changes the
        // id doesn't alter them.
        feedbackId = DateTime.UtcNow.Ticks.ToString(CultureInfo.InvariantCulture);
        var subject = DoReplacements(GetSubject());
        var body = DoReplacements(GetBody());
        TellLog();
        yield return new WaitSeconds(0.1);
        if (!HasAddress) yield return playerReports.Keep(subject, body);
        // Called before the mail program opens, since the player may stay there for a long time.
        onComplete?.Invoke();
        if (HasAddress) SendMail(subject, body);
    }

    void TellLog()
    {
        var message = DoReplacements(GetLogStashMessage());
        Logger.Info(message);
        // Each name serves as the key in the log and, in brackets, as the placeholder for its
        // value. A name that DoReplacements doesn't know would be logged as its own bracketed
        // text.
        string[] facts = ["feedback-id", "clide", "player-unique-name", "level", "device", "app-version", "os-version", "new-line"];
        LogstashLogger.Instance?.SendWithStandardFields(
            message, facts.ToDictionary(static fact => fact, object? (fact) => DoReplacements($"[{fact}]")),
            ErrorCodes.ContactCustomerSupport);
    }

    void SendMail(string subject, string body)
    {
        // If the mail program opens, nothing else is needed. Otherwise the player gets the
        // address, subject and body on the clipboard, unescaped, and a popup.
        if (Engine.Platform.OpenAddress("mailto:" + GetCsEmail() + "?" + URLPart("subject=", subject) + URLPart("&body=", body))) return;
        Clipboard.Text = string.Join(Environment.NewLine, GetCsEmail(), subject, body);
        popupSignal.Dispatch(new()
        {
            TitleLoc = TamberLang.GetTranslator("support-no-mail-title"), DescriptionLoc = TamberLang.GetTranslator("support-no-mail-text"),
            ButtonALoc = TamberLang.GetTranslator("ok"),
        });
    }

    public string GetCsEmail() => Lang.Tran(Texts?.csEmailAddress) ?? "";
    public string GetSubject() => Lang.Tran(Texts?.csEmailSubject) ?? "";
    public string GetBody() => Lang.Tran(Texts?.csEmailBody) ?? "";

    public static string GetLogStashMessage() => "User submitted feedback [feedback-id]";

    /// <summary>
    /// Escaping keeps characters such as &amp; from ending the parameter early: "subject=" with "A
    /// &amp; B" gives "subject=A%20%26%20B". An empty text drops its parameter altogether.
    /// </summary>
    public static string URLPart(string prefix, string text) => text == "" ? "" : prefix + Uri.EscapeDataString(text);

    /// <summary>
    /// Placeholders are matched exactly, including case, and unknown ones stay in the text. The one
    /// for the level is filled with the total of stars earned.
    /// </summary>
    public string DoReplacements(string input) => new StringBuilder(input)
        .Replace("[feedback-id]", feedbackId)
        .Replace("[player-unique-name]", userBasicInfo.UniqueName)
        .Replace("[clide]", userBasicInfo.Clide)
        .Replace("[level]", userGrades.TotalStarsEarned.ToString(CultureInfo.InvariantCulture))
        .Replace("[device]", DeviceProfile.Model)
        .Replace("[app-version]", AppConfig.AppVersion)
        .Replace("[os-version]", Engine.Platform.Facts.OperatingSystem)
        .Replace("[country]", LocaleKeysMap.GetSystemIso6391Key("en"))
        .Replace("[log-file]", LogFile.Path)
        .Replace("[new-line]", Environment.NewLine)
        .ToString();
}
