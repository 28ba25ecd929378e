using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Popups;
using Quillon.UI.Console;

namespace Kestrine.Screens.Shell;

/// <summary>
/// Turns a failure into a popup and a clean new session. The session ends at once, unless a song is being played:
/// that one is finished first.
/// </summary>
public sealed class ErrorHandling : IErrorHandling, IPlayStatus, IDiDestroyedHandler
{
    /// <summary>
    /// Seconds without a running song or a usable button until the session restarts. The way from a song's end to its results, and on to
    /// the menu, takes less, and so does the game's opening, unless the error has broken them.
    /// </summary>
    const double Patience = 15;
    /// <summary>In characters. The log has the rest, which would push the buttons off the screen.</summary>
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

    /// <summary>The last time at which <see cref="CanPlayerGoOn"/> was found to be true.</summary>
    double lastLife;

    /// <summary>The error that the next session start shows.</summary>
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
        // An error fails a test script, even if the game goes on. Lost connections and maintenance don't, since a script may contain them.
        if (testRuns is { IsActive: true } && incident.ErrorCode is not (ErrorCodes.CommsDisconnected or ErrorCodes.Maintenance))
            Logger.ErrorCh(null, incident.ErrorCode, text);
        else Logger.WarnWithCode(null, incident.ErrorCode, text);
        // The console shows developers at once what led to the error. It would be in a test script's way.
        if (DeveloperRun.IsOn && GameLogging.ShowsConsoleOnError && testRuns is not { IsActive: true }) MainThread.Post(ShowConsole);
        appCoroutineRunner.StartCoroutine(RestartInTime(incident));
    }

    static void ShowConsole()
    {
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = true;
    }

    /// <summary>Drops the queued error. For callers that know of it, and restart the session anyway.</summary>
    public void Forget() => QueuedIncident = null;

    void IErrorHandling.Throw(IErrorIncident errorIncident) => Throw(errorIncident as LumoraErrorIncident
        ?? new(errorIncident.ErrorCode, errorIncident.FriendlyMessage, errorIncident.DebugMessage ?? ""));

    /// <summary>Reports an error with a text for the player, and without a debug message.</summary>
    public void ThrowNonCritical(string localisedText, int errorCode) => Throw(new(errorCode, localisedText));

    /// <summary>Shows the error while the session goes on. The session restarts when the player has closed the popup.</summary>
    /// <param name="onlyShowIfSpecificExists">Nothing is shown unless the configuration has a popup for this very code.</param>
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
        // A session start has shown the incident already.
        if (QueuedIncident != incident) yield break;
        GameStart.StopOpening();
        restartSignal.Dispatch(default);
    }

    static GameController? Play => DiSceneContext.Current is { } play && play ? play.Container.Resolve<GameController>() : null;

    /// <summary>
    /// Whether the restart can wait: while the game opens, which ends with a session start anyway, or while a song is being played.
    /// </summary>
    bool CanWait => GameStart.IsUnderWay || IsInPlay;

    bool IsInPlay =>
        appStateMonitor.appState == AppStateType.RhythmGame && !loadingScreenController.Showing && Play is not { IsStuck: true };

    /// <summary>Each read notes whether the player can go on. A play in which they couldn't for too long no longer counts.</summary>
    bool IPlayStatus.IsUnderWay
    {
        get
        {
            if (!IsInPlay) return false;
            if (CanPlayerGoOn()) lastLife = Time.Unscaled;
            return Time.Unscaled - lastLife < Patience;
        }
    }

    /// <summary>Whether a song is running, or a screen has a button that the player can press.</summary>
    bool CanPlayerGoOn() =>
        Play is { CurrentState: > GameControllerState.Initialising and < GameControllerState.SongCompleteWaitingForResults }
        || gameCanvas.Screens.Any(static screen => screen && screen.CanClose() && HasWayOn(screen));

    static bool HasWayOn(UIScreen screen) => screen.GetAllInChildren<UIButton>().Any(static button => button.FullyInteractable);

    /// <summary>Shows the queued error. The session restarts when the player has read it. Returns false if there was none.</summary>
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

    /// <param name="debugMessage">Used to choose a general text if the code has none of its own.</param>
    public static TamberLangTranslator GetDescription(int code, string debugMessage = "")
    {
        // The desktop shows the Android version's texts where there are any.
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
