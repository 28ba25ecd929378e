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
public sealed class ErrorHandling : IErrorHandling, IUnbrokenPlay, IDiDestroyedHandler
{
    /// <summary>
    /// Seconds for the way from a song's end to its results, which come in for a while, and from there to the menu; also for the game's
    /// opening. Longer means that the error broke it.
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

    /// <summary>When somebody asked for it last and there was any.</summary>
    double lastLife;

    /// <summary>The one that the next session start shows.</summary>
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
        // A script whose command was refused has failed, though the game goes on. A server may well go away in one.
        if (testRuns is { IsActive: true } && incident.ErrorCode is not (ErrorCodes.CommsDisconnected or ErrorCodes.Maintenance))
            Logger.ErrorCh(null, incident.ErrorCode, text);
        else Logger.WarnWithCode(null, incident.ErrorCode, text);
        // Developers see at once what led to it; it would only be in a script's way.
        if (DeveloperRun.IsOn && GameLogging.ShowsConsoleOnError && testRuns is not { IsActive: true }) MainThread.Post(ShowConsole);
        appCoroutineRunner.StartCoroutine(RestartInTime(incident));
    }

    static void ShowConsole()
    {
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = true;
    }

    /// <summary>For whoever begins anew anyway, and has heard of it.</summary>
    public void Forget() => QueuedIncident = null;

    void IErrorHandling.Throw(IErrorIncident errorIncident) => Throw(errorIncident as LumoraErrorIncident
        ?? new(errorIncident.ErrorCode, errorIncident.FriendlyMessage, errorIncident.DebugMessage ?? ""));

    /// <summary>For a text that says it all.</summary>
    public void ThrowNonCritical(string localisedText, int errorCode) => Throw(new(errorCode, localisedText));

    /// <summary>While the session goes on, until the player has read it.</summary>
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
            left = HasLife() ? Patience : left - Time.UnscaledDelta;
        }
        // A session start has shown it already.
        if (QueuedIncident != incident) yield break;
        GameStart.GiveUp();
        restartSignal.Dispatch(default);
    }

    static GameController? Play => DiSceneContext.Current is { } play && play ? play.Container.Resolve<GameController>() : null;

    /// <summary>The game still opens, which ends with a session start, or a song is being played.</summary>
    bool CanWait => GameStart.IsUnderWay || IsInPlay;

    bool IsInPlay =>
        appStateMonitor.appState == AppStateType.RhythmGame && !loadingScreenController.Showing && Play is not { IsStuck: true };

    bool IUnbrokenPlay.IsUnderWay
    {
        get
        {
            if (!IsInPlay) return false;
            if (HasLife()) lastLife = Time.Unscaled;
            return Time.Unscaled - lastLife < Patience;
        }
    }

    /// <summary>A song goes on, or what is on show still has a way on for the player.</summary>
    bool HasLife() =>
        Play is { CurrentState: > GameControllerState.Initialising and < GameControllerState.SongCompleteWaitingForResults }
        || gameCanvas.Screens.Any(static screen => screen && screen.CanClose() && HasWayOn(screen));

    static bool HasWayOn(UIScreen screen) => screen.GetAllInChildren<UIButton>().Any(static button => button.FullyInteractable);

    /// <summary>False when there was none. Otherwise the session begins when the player has read it.</summary>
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

    /// <param name="debugMessage">May say what went wrong, where the code has no text of its own.</param>
    public static TamberLangTranslator GetDescription(int code, string debugMessage = "")
    {
        // The desktop plays in a phone's world.
        var (here, everywhere) = ($"error-android-{code}", $"error-{code}");
        return TamberLang.GetTranslator(
            Lang.HasTran(here) ? here : Lang.HasTran(everywhere) ? everywhere
            : GameLogging.IsAppIntegrityError(debugMessage) ? "error-dialog-integritymessage"
            : GameLogging.IsWriteError(debugMessage) ? "error-dialog-storagemessage"
            : "error-dialog-message").Bind("code", code);
    }

    public ErrorToPopupMappingTemplate? FindPopupForError(int code) => gameConfig.Data.ErrorHandling?.ErrorCodeMappings?
        .FirstOrDefault(mapping => mapping.ErrorCode == code && mapping.Popup?.PrefabAsset != null);
}
