/*
 * Wires the popup's buttons to two ways out of a pending deletion. Restoring goes through a
 * confirmation, then tells LoginDeletionHandler and dispatches a restart. Contacting support runs
 * a coroutine that fills the configured texts, logs the step and opens a mail, or keeps a report
 * instead. The account's id comes from the stored preferences, under the key that
 * LoginDeletionHandler defines.
 */
using System.Collections;
using System.Text;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Support;
using Quillon.Base.Logging.Remote;
using ErrorCodes = Kestrine.Rules.Execution.ErrorCodes;

namespace Kestrine.Screens.Accounts;

/// <summary>The popup about an account that will be deleted: the player can restore it, or contact support.</summary>
public sealed class AccountPendingDeletionErrorComponent : Component
{
    [Inject] readonly ConfigHandle<GameConfig> gameConfigHandle = null!;
    [Inject] readonly LoginDeletionHandler loginDeletionHandler = null!;
    [Inject] readonly Signal<RestartEvent> restart = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly PlayerReports playerReports = null!;

    [Authored] UIButton contactCSButton = null!, revokeDeletionBtn = null!;
    [Authored] SceneObject confirmationPopup = null!;
    [Authored] UIButton confirmationPopupConfirmButton = null!, confirmationPopupCancelButton = null!;

    [Inject]
    void Listen()
    {
        contactCSButton.AddListener(() => coroutineRunner.StartCoroutine(ContactSupport()));
        // Only opens the question; nothing is revoked until the player confirms.
        revokeDeletionBtn.AddListener(() => confirmationPopup.Active = true);
        confirmationPopupCancelButton.AddListener(() => confirmationPopup.Active = false);
        confirmationPopupConfirmButton.AddListener(() =>
        {
            confirmationPopup.Active = false;
            // The handler is told before the restart is dispatched, so that the restart can't get
            // ahead of the revocation.
            loginDeletionHandler.RevokeDeletion();
            restart.Dispatch(default);
        });
    }

    IEnumerator ContactSupport()
    {
        var texts = gameConfigHandle.Data.Config.Feedback;
        var subject = Fill(texts?.csAccountPendingDeletionEmailSubject);
        var body = Fill(texts?.csAccountPendingDeletionEmailBody);
        // Logs the same three values that Fill puts into the texts, under the names of their
        // placeholders.
        LogstashLogger.Instance?.SendWithStandardFields("User opened account deletion email", new()
        {
            ["clide"] = Clide, ["app-version"] = AppConfig.AppVersion, ["new-line"] = Environment.NewLine,
        }, ErrorCodes.ContactCustomerSupport);
        yield return new WaitSeconds(0.1);
        // A missing address becomes an empty string, which the check below turns into a saved
        // report without trying to open a mail.
        var address = Lang.Tran(texts?.csEmailAddress) ?? "";
        // The "?" already opens the parameters, so the subject needs no separator and the body
        // brings its own "&".
        var mail = $"mailto:{address}?"
            + ContactCustomerSupport.URLPart("subject=", subject) + ContactCustomerSupport.URLPart("&body=", body);
        // Without an address or a mail program, the message is saved as a report that the player can pass on.
        if (address == "" || !Engine.Platform.OpenAddress(mail)) yield return playerReports.Keep(subject, body);
    }

    static string Clide => Prefs.GetString(LoginDeletionHandler.PENDING_DELETION_CLIDE_KEY);

    /// <summary>
    /// A missing text gives an empty string, because StringBuilder accepts null. With the version
    /// 1.2, "v[app-version]" becomes "v1.2"; placeholders must match in case.
    /// </summary>
    static string Fill(Translation? text) => new StringBuilder(Lang.Tran(text))
        .Replace("[clide]", Clide)
        .Replace("[app-version]", AppConfig.AppVersion).Replace("[new-line]", Environment.NewLine).ToString();
}
