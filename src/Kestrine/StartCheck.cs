using System.Collections;
using System.Numerics;
using System.Runtime.InteropServices;
using Kestrine.Game.Commands;
using Kestrine.Game.Events;
using Kestrine.Game.UI.Controls;
using Kestrine.Game.UI.Screens;
using Kestrine.Play.Hud;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Quillon.Base.Logging;
using Quillon.Base.Signals;
using Quillon.Hosting.Contexts;
using Vantor;
using Vantor.Graphics;
using Vantor.UI;
using AppContext = Quillon.Hosting.Contexts.AppContext;

namespace Kestrine;

/// <summary>
/// Checks that the game starts: leads a new player to the home screen, or into the song that the game was started with, and quits there.
/// The start has failed if anything logged a warning before that, or if the picture is incomplete.
/// </summary>
sealed class StartCheck : ILogHandler
{
    /// <summary>How long the checked run may take. A busy machine without a graphics card needs half a minute.</summary>
    static readonly TimeSpan patience = TimeSpan.FromMinutes(2);

    readonly bool awaitsSong;
    string? fault;
    /// <summary>Seconds from the engine's start until the first screen was complete. Null before that.</summary>
    double? arrival;

    /// <summary>Starts measuring the time, on a thread of its own: a game can hang before its first frame and after its last.</summary>
    public StartCheck(bool awaitsSong)
    {
        this.awaitsSong = awaitsSong;
        new Thread(() =>
        {
            Thread.Sleep(patience);
            var missing = arrival is not null ? "the game's end"
                : awaitsSong ? "the song"
                : "home";
            Tell($"{missing} didn't come within {patience.TotalMinutes} minutes.");
            Environment.Exit(1);
        }) { IsBackground = true }.Start();

        // The engine may report errors before the game has a log.
        EngineLog.Written += entry =>
        {
            if (entry.Kind != LogKind.Info) End(entry.Message);
        };
    }

    /// <summary>Starts watching. Called before the game opens, since its first step can already fail.</summary>
    public void Start()
    {
        Logger.Ring.AddHandler(this);
        Routine.Start(Watch());
    }

    void ILogHandler.Init() { }
    void ILogHandler.Destroy() { }

    /// <summary>Warnings are failures, too: a missing file causes no more than a warning.</summary>
    void ILogHandler.HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.level >= LogLevel.Warn) End(entry.message?.ToString());
    }

    void End(string? fault)
    {
        this.fault ??= fault;
        Engine.Quit();
    }

    static void Tell(string fault) => LogConsole.WriteLine(Console.Error, "The start has failed: " + fault);

    /// <summary>Prints how the start went. Returns false if it has failed. Called after the game has ended.</summary>
    public bool Report()
    {
        if (arrival is null) fault ??= "the game has ended before.";
        if (fault is not null) Tell(fault);
        else LogConsole.WriteLine($"The first screen came {arrival:0.0} s after the window.");
        return fault is null;
    }

    IEnumerator Watch()
    {
        while (!AppContext.Exists) yield return null;
        var app = AppContext.Instance.Container;
        app.Resolve<Signal<Performance_AppStateChangedEvent>>()!.Add(static change =>
        {
            // Chooses the first songs, since there is no player who could do that.
            if (change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadedIntoSession)
                PlayerSession.GiveFirstSongs(SessionContext.Current!.Container.Resolve<MorvicGameClient>()!);
        });

        var screens = app.Resolve<GameCanvas>()!.Screens;
        UIScreen? first = null;
        // Waits for 20 more frames, in which something may still fail, or cover the screen.
        for (var frames = 0; frames < 20; frames = first == null ? 0 : frames + 1)
        {
            foreach (var notice in SceneObject.FindAll<GDPRPrivacyScreen>()) notice.OnContinueClicked();
            // Any dialog is a failure, since there is no player to close it.
            if (screens.FirstOrDefault(static screen => screen is UIDialog { State: ScreenState.Active }) is { } message)
                End(string.Join(' ', message.GetAllInChildren<TextLabel>().Select(static label => label.Text)));
            yield return null;
            first = screens.FirstOrDefault(
                screen => (awaitsSong ? screen is RhythmGameIntroHUD : screen is PlaySongScreen) && IsInReach(screen));
        }

        yield return WaitForDrawing.Instance;
        arrival = Time.Precise;
        End(FindGap(first!));
    }

    /// <summary>Whether the player could press a button of the screen: nothing covers or blocks it.</summary>
    static bool IsInReach(UIScreen screen) => screen.CanClose() && screen.GetAllInChildren<UIButton>().Any(static button =>
        button.FullyInteractable && EventDispatcher.Current!.FindHit(button.Rect.ScreenArea.Center) is { } hit
        && hit.GetInParents<UIButton>() == button);

    /// <summary>Returns what is missing in the picture, though nothing was logged. Null if it is complete.</summary>
    static string? FindGap(UIScreen screen)
    {
        // The largest letters are solid, so some pixels have exactly the text's colour.
        var title = screen.GetAllInChildren<TextLabel>().MaxBy(static label => label.DrawnFontSize)!;
        var canRead = Drawing.CaptureScreen(title.Rect.ScreenArea).ReadPixels().Chunk(4)
            .Any(pixel => Vector4.Distance(new Vector4(pixel[0], pixel[1], pixel[2], 255) / 255, title.Color) < 0.1f);
        if (!canRead) return $"nobody can read \"{title.Text}\".";
        // If only texts were drawn, without a background, whole parts of the screen would have a single colour.
        var pixels = MemoryMarshal.Cast<byte, uint>(Drawing.CaptureScreen().ReadPixels());
        var part = pixels.Length / 16;
        for (var i = 0; i + part <= pixels.Length; i += part)
            if (!pixels.Slice(i, part).ContainsAnyExcept(pixels[i])) return "a part of the picture is empty.";
        return null;
    }
}
