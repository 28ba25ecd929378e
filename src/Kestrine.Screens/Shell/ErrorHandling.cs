using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Popups;
using Quillon.UI.Console;

namespace Kestrine.Screens.Shell;

/// <summary>
/// Handles errors by showing a popup and restarting the session. If a song is being played, the restart waits until it has ended.
/// </summary>
public sealed class ErrorHandling : IErrorHandling, IPlayStatus, IDiDestroyedHandler
{
    /// <summary>
    /// After an error, the session restarts as soon as there has been neither a running song nor a usable button for this many seconds.
    /// Loading takes less time, unless the error has stopped it.
    /// </summary>
    const double Patience = 15;
    /// <summary>
    /// The largest number of characters in a message. Longer messages are cut, since they would push the buttons off the screen. The log
    /// contains the complete message.
    /// </summary>
    const int LongestDebugMessage = 500;

    [Inject] readonly Signal<RestartEvent> restartSignal = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly ICoroutineRunner appCoroutineRunner = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfig = null!;
    [Inject] readonly AppPauseResumeRestartDetection appPauseResumeRestartDetection = null!;
    [Inject] readonly PlayerReports playerReports = null!;
    [Inject(Optional = true)] readonly ITestRuns? testRuns = null;

    /// <summary>The last time when <see cref="CanPlayerGoOn"/> returned true.</summary>
    double lastUsableTime;

    /// <summary>The error that will be shown at the next start of a session.</summary>
    public LumoraErrorIncident? QueuedIncident { get; private set; }

    [Inject]
    void Listen(IDiDestroyer destroyer)
    {
        destroyer.AddDestroyable(this);
        EngineLog.WrittenOnMain += HandleVantorLog;
    }

    public void OnDiDestroyed() => EngineLog.WrittenOnMain -= HandleVantorLog;

    void HandleVantorLog(EngineLogEntry entry)
    {
        if (entry.Kind is not (LogKind.Error or LogKind.Exception) || GameLogging.IsIgnoredError(entry.Message)) return;
        var text = entry.Message + "\n" + entry.StackTrace;
        Throw(new(Logger.CreateErrorHash(text), DebugMessage: text));
    }

    public void Throw(LumoraErrorIncident incident)
    {
        if (QueuedIncident != null)
        {
            Logger.Warn("Error thrown while queued incident exists. " + incident);
            return;
        }
        QueuedIncident = incident;
        var text = "Error incident: " + incident;
        // In a scripted test, an error makes the test fail, even if the game could continue. Lost connections and maintenance are only
        // logged as warnings, since they may be part of the test.
        if (testRuns is { IsActive: true } && incident.ErrorCode is not (ErrorCodes.CommsDisconnected or ErrorCodes.Maintenance))
            Logger.ErrorCh(null, incident.ErrorCode, text);
        else Logger.WarnWithCode(null, incident.ErrorCode, text);
        // For developers, the console opens and shows what has led to the error. During a scripted test, it would be in the way.
        if (DeveloperRun.IsOn && GameLogging.ShowsConsoleOnError && testRuns is not { IsActive: true }) MainThread.Post(ShowConsole);
        appCoroutineRunner.StartCoroutine(RestartInTime(incident));
    }

    static void ShowConsole()
    {
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = true;
    }

    /// <summary>Deletes the queued error. For callers that know about it and restart the session anyway.</summary>
    public void Forget() => QueuedIncident = null;

    void IErrorHandling.Throw(IErrorIncident errorIncident) => Throw(errorIncident as LumoraErrorIncident
        ?? new(errorIncident.ErrorCode, errorIncident.FriendlyMessage, errorIncident.DebugMessage ?? ""));

    /// <summary>Reports an error that has a text for the player, but no debug message.</summary>
    public void ThrowNonCritical(string localisedText, int errorCode) => Throw(new(errorCode, localisedText));

    /// <summary>Shows an error without ending the session. The session restarts when the player closes the popup.</summary>
    /// <param name="onlyShowIfSpecificExists">
    /// Whether the error is shown only if the configuration has a popup for exactly this error code.
    /// </param>
    public void JustShowErrorPopup(LumoraErrorIncident incident, bool onlyShowIfSpecificExists)
    {
        if (QueuedIncident != null) Logger.Warn("Error thrown while queued incident exists. " + incident);
        else if (!onlyShowIfSpecificExists || FindPopupForError(incident.ErrorCode) != null) ShowIncident(incident);
        else Logger.Info("Not showing error dialog because there wasn't a specific one");
    }

    IEnumerator RestartInTime(LumoraErrorIncident incident)
    {
        for (var left = Patience; left > 0 && CanWait;)
        {
            yield return null;
            left = CanPlayerGoOn() ? Patience : left - Time.UnscaledDelta;
        }
        // If the incident is no longer queued, the session has already been restarted.
        if (QueuedIncident != incident) yield break;
        GameStart.StopOpening();
        restartSignal.Dispatch(default);
    }

    static GameController? Play => DiSceneContext.Current is { } play && play ? play.Container.Resolve<GameController>() : null;

    /// <summary>
    /// Whether the restart after an error can be postponed. This is possible during a play, and while the game is opening, since the
    /// opening ends with a new session anyway.
    /// </summary>
    bool CanWait => GameStart.IsUnderWay || IsInPlay;

    bool IsInPlay =>
        appStateMonitor.appState == AppStateType.RhythmGame && !loadingScreenController.Showing && Play is not { IsStuck: true };

    /// <summary>
    /// Whether a song is being played, and the player could do something within the last <see cref="Patience"/> seconds. Each read also
    /// checks whether they can do something now.
    /// </summary>
    bool IPlayStatus.IsUnderWay
    {
        get
        {
            if (!IsInPlay) return false;
            if (CanPlayerGoOn()) lastUsableTime = Time.Unscaled;
            return Time.Unscaled - lastUsableTime < Patience;
        }
    }

    /// <summary>Whether a song is running, or a screen has a button that the player can press.</summary>
    bool CanPlayerGoOn() =>
        Play is { CurrentState: > GameControllerState.Initialising and < GameControllerState.SongCompleteWaitingForResults }
        || gameCanvas.Screens.Any(static screen => screen && screen.CanClose() && HasWayOn(screen));

    static bool HasWayOn(UIScreen screen) => screen.GetAllInChildren<UIButton>().Any(static button => button.FullyInteractable);

    /// <summary>Shows the queued error. The session restarts when the player has read it. Returns false if there was no error.</summary>
    public bool ShowQueuedError()
    {
        if (QueuedIncident is not { } incident) return false;
        QueuedIncident = null;
        ShowIncident(incident);
        return true;
    }

    void ShowIncident(LumoraErrorIncident incident)
    {
        var code = incident.ErrorCode;
        var mapping = FindPopupForError(code);
        void Restart() => restartSignal.Dispatch(default);

        var message = incident.LocalizedMessage != "" ? incident.LocalizedMessage : GetDescription(code, incident.DebugMessage).ToString();
        Logger.Info($"Show error incident dialog: {message}\n{code}\n{incident.DebugMessage}");
        if (DeveloperRun.IsOn && incident.DebugMessage != "")
            message += "\n\n[DEBUG ONLY]\n" + incident.DebugMessage[..Math.Min(incident.DebugMessage.Length, LongestDebugMessage)];

        popupSignal.Dispatch(new()
        {
            PrefabAsset = (mapping?.Popup ?? gameConfig.Data.UIConfig.MiscUI.ErrorPopup)?.PrefabAsset,
            TitleLoc = GetTitle(code),
            Description = message,
            ButtonALoc = incident.LocalizedButtonText != "" ? null : TamberLang.GetTranslator("button-ok"),
            ButtonA = incident.LocalizedButtonText, ActionA = Restart,
            ButtonBLoc = TamberLang.GetTranslator("error-screen-send-bug-report"),
            ActionB = () => appCoroutineRunner.StartCoroutine(playerReports.Keep($"Error {code}", incident.ToString(), Restart)),
            DisableBlurBackground = true, DisableBackButton = true, ErrorCode = code,
        });

        if (mapping is { autoRestartOnResume: true }) appPauseResumeRestartDetection.SetToForceRestartOnResume();
        loadingScreenController.Hide();
    }

    public static TamberLangTranslator GetTitle(int code) =>
        TamberLang.GetTranslator(Lang.HasTran($"error-title-{code}") ? $"error-title-{code}" : "error-title");

    /// <param name="debugMessage">If there is no text for the error code, this helps to choose a general one.</param>
    public static TamberLangTranslator GetDescription(int code, string debugMessage = "")
    {
        // Texts for Android are preferred, since the desktop version uses them, too.
        var here = $"error-android-{code}";
        var everywhere = $"error-{code}";
        var text = Lang.HasTran(here) ? here
            : Lang.HasTran(everywhere) ? everywhere
            : GameLogging.IsAppIntegrityError(debugMessage) ? "error-dialog-integritymessage"
            : GameLogging.IsWriteError(debugMessage) ? "error-dialog-storagemessage"
            : "error-dialog-message";
        return TamberLang.GetTranslator(text).Bind("code", code);
    }

    public ErrorToPopupMappingTemplate? FindPopupForError(int code) => gameConfig.Data.ErrorHandling?.ErrorCodeMappings?
        .FirstOrDefault(mapping => mapping.ErrorCode == code && mapping.Popup?.PrefabAsset != null);
}
