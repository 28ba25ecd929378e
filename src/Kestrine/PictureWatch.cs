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
/// Leads a new player home, or into the song that the game was started with, and ends the game there. The start has failed when anything
/// complained before that, or when the picture isn't whole.
/// </summary>
sealed class PictureWatch : ILogHandler
{
    /// <summary>A busy machine without a graphics card takes half a minute.</summary>
    static readonly TimeSpan patience = TimeSpan.FromMinutes(2);

    readonly bool awaitsSong;
    string? fault;
    /// <summary>In seconds after the window.</summary>
    double? arrival;

    /// <summary>The time runs from here on, on a thread of its own: a game can hang before its first frame and after its last.</summary>
    public PictureWatch(bool awaitsSong)
    {
        this.awaitsSong = awaitsSong;
        new Thread(() =>
        {
            Thread.Sleep(patience);
            var missing = arrival is not null ? "the game's end" : awaitsSong ? "the song" : "home";
            Tell($"{missing} didn't come within {patience.TotalMinutes} minutes.");
            Environment.Exit(1);
        }) { IsBackground = true }.Start();
        // It may complain before the game has a log.
        EngineLog.Written += entry =>
        {
            if (entry.Kind != LogKind.Info) End(entry.Message);
        };
    }

    /// <summary>Before the game opens, whose first step can fail.</summary>
    public void Start()
    {
        Logger.Ring.AddHandler(this);
        Routine.Start(Watch());
    }

    void ILogHandler.Init() { }
    void ILogHandler.Destroy() { }

    /// <summary>Warnings count: a file that is missing is no more than that.</summary>
    void ILogHandler.HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.level >= LogLevel.Warn) End(entry.message?.ToString());
    }

    void End(string? fault)
    {
        this.fault ??= fault;
        Engine.Quit();
    }

    static void Tell(string fault) => Console.Error.WriteLine("The start has failed: " + fault);

    /// <summary>To be asked when the game has ended. It says why not.</summary>
    public bool HasPassed()
    {
        if (arrival is null) fault ??= "the game has ended before.";
        if (fault is not null) Tell(fault);
        else Console.WriteLine($"The first screen came {arrival:0.0} s after the window.");
        return fault is null;
    }

    IEnumerator Watch()
    {
        while (!AppContext.Exists) yield return null;
        var app = AppContext.Instance.Container;
        app.Resolve<Signal<Performance_AppStateChangedEvent>>()!.Add(static change =>
        {
            // Nobody is there to say which music they like.
            if (change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadedIntoSession)
                PlayerSession.GiveFirstSongs(SessionContext.Current!.Container.Resolve<MorvicGameClient>()!);
        });
        var screens = app.Resolve<GameCanvas>()!.Screens;
        UIScreen? first = null;
        // What it brings along may still complain, or lay itself over it.
        for (var frames = 0; frames < 20; frames = first == null ? 0 : frames + 1)
        {
            foreach (var notice in SceneObject.FindAll<GDPRPrivacyScreen>()) notice.OnContinueClicked();
            // Whatever it says, nobody would close it.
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

    /// <summary>A finger can press something on it: nothing lies over it, or holds it up.</summary>
    static bool IsInReach(UIScreen screen) => screen.CanClose() && screen.GetAllInChildren<UIButton>().Any(static button =>
        button.FullyInteractable && EventDispatcher.Current!.FindHit(button.Rect.ScreenArea.Center) is { } hit
        && hit.GetInParents<UIButton>() == button);

    /// <summary>What the picture lacks, though nothing complained.</summary>
    static string? FindGap(UIScreen screen)
    {
        // Its letters are solid, so they have the very colour.
        var title = screen.GetAllInChildren<TextLabel>().MaxBy(static label => label.DrawnFontSize)!;
        var canRead = Drawing.CaptureScreen(title.Rect.ScreenArea).ReadPixels().Chunk(4)
            .Any(pixel => Vector4.Distance(new Vector4(pixel[0], pixel[1], pixel[2], 255) / 255, title.Color) < 0.1f);
        if (!canRead) return $"nobody can read \"{title.Text}\".";
        // Words alone, without what lies behind them, leave whole parts of the screen in one colour.
        var pixels = MemoryMarshal.Cast<byte, uint>(Drawing.CaptureScreen().ReadPixels());
        var part = pixels.Length / 16;
        for (var i = 0; i + part <= pixels.Length; i += part)
            if (!pixels.Slice(i, part).ContainsAnyExcept(pixels[i])) return "a part of the picture is empty.";
        return null;
    }
}
