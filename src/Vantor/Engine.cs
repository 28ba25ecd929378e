using System.Diagnostics;
using Vantor.Animation;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Sound;
using Vantor.UI;

namespace Vantor;

/// <summary>Starts the engine on a platform and runs its frames.</summary>
public static class Engine
{
    /// <summary>
    /// The frame rate while the game is paused. It is low, since nothing is drawn, but high enough for timers to fire in time.
    /// </summary>
    const int FramesPerSecondWhilePaused = 10;

    static IPlatform? platform;
    static SoundEngine? sound;
    static bool paused, quitting;

    public static IPlatform Platform => platform ?? throw new InvalidOperationException("The engine isn't running.");
    public static SoundEngine Sound => sound ?? throw new InvalidOperationException("The engine isn't running.");
    public static bool IsRunning => platform is not null;
    /// <summary>Whether the window is minimised, or the game is about to end.</summary>
    public static bool IsPaused => paused;
    /// <summary>Whether the game has been asked to quit. In that case, this frame is the last one.</summary>
    public static bool IsQuitting => quitting;

    /// <summary>Raised when the window is minimised (with true) or restored (with false), and with true before the game ends.</summary>
    public static event Action<bool>? Paused;
    public static event Action<bool>? FocusChanged;
    public static event Action? Quitting;
    public static event Action? LowMemory;
    /// <summary>
    /// Raised after the late updates. The sound engine calls its callbacks only at this time, and never while other code posts a sound
    /// event or seeks.
    /// </summary>
    public static event Action? AfterLateUpdate;
    /// <summary>
    /// Raised when a frame's input has been read, before any component's update. The UI's dispatcher sends touches to the UI here.
    /// </summary>
    internal static event Action? InputRead;
    /// <summary>
    /// Raised at shutdown, so that classes can reset their static state. Classes subscribe once, in their static constructor: this is the
    /// only event that keeps its subscribers for the next start.
    /// </summary>
    public static event Action? Resetting;

    public static void Start(IPlatform platform)
    {
        if (IsRunning) throw new InvalidOperationException("The engine is running already.");
        Engine.platform = platform;
        paused = false;
        quitting = false;
        MainThread.Adopt();
        Time.Begin();
        sound = new(platform.OpenSound());
        AfterLateUpdate += sound.DispatchCallbacks;
    }

    /// <summary>Starts the engine, calls <paramref name="begin"/>, and runs frames until the game ends.</summary>
    public static void Run(IPlatform platform, Action begin)
    {
        Start(platform);
        try
        {
            begin();
            do
            {
                var start = Stopwatch.GetTimestamp();
                Frame();
                KeepPace(start);
            }
            while (IsRunning && !quitting);
        }
        finally { Shutdown(); }
    }

    static void KeepPace(long start)
    {
        if (Time.Step != null) return;
        var rate = paused ? FramesPerSecondWhilePaused
            : Time.VSync == 0 || !Platform.HasScreen ? Time.TargetFrameRate
            : 0;
        if (rate <= 0) return;
        var rest = TimeSpan.FromSeconds(1.0 / rate) - Stopwatch.GetElapsedTime(start);
        if (rest > TimeSpan.Zero) Thread.Sleep(rest);
    }

    /// <summary>
    /// Runs one frame: input, continuations, updates, routines, tweens, late updates, sound callbacks, destructions, layout, drawing.
    /// </summary>
    public static void Frame()
    {
        Time.Advance();
        Assets.BeginFrame();
        Guard(Input.Read);
        Guard(InputRead);
        Guard(Continue);

        Lifecycle.RunUpdates();
        Routine.RunAll();
        Guard(Tweens.Update);

        Lifecycle.RunLateUpdates();
        Guard(Tweens.UpdateLate);
        Guard(AfterLateUpdate);

        Lifecycle.RunDestructions();
        Guard(Layouts.Update);
        Guard(Draw);
        Routine.RunAll(afterDrawing: true);
        if (quitting) TellQuitting();
    }

    static void Continue()
    {
        MainThread.Pump();
        Assets.Update();
        Scenes.Update();
        EngineLog.Pump();
    }

    static void Draw()
    {
        Drawing.TidyUp();
        // A minimised window isn't drawn.
        if (paused) return;
        Drawing.DrawFrame();
        Platform.Present();
    }

    /// <summary>
    /// Runs each call and logs its exception, so that one failing phase or listener doesn't keep the others from running.
    /// </summary>
    internal static void Guard(Action? calls)
    {
        foreach (var call in Delegate.EnumerateInvocationList(calls))
        {
            try { call(); }
            catch (Exception e) { EngineLog.Exception(e, "In a frame"); }
        }
    }

    internal static void Raise<T>(Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(value); }
            catch (Exception e) { EngineLog.Exception(e, "In an engine event"); }
        }
    }

    internal static void Accept(PlatformEventKind kind)
    {
        switch (kind)
        {
            case PlatformEventKind.Minimised: Pause(true); break;
            case PlatformEventKind.Restored: Pause(false); break;
            case PlatformEventKind.FocusLost: Focus(false); break;
            case PlatformEventKind.FocusGained: Focus(true); break;
            case PlatformEventKind.Resized: Display.TellResized(); break;
            case PlatformEventKind.LowMemory: Guard(LowMemory); break;
            case PlatformEventKind.QuitRequested: Quit(); break;
        }
    }

    static void Pause(bool on)
    {
        if (paused == on) return;
        paused = on;
        Raise(Paused, on);
        Tell(Notice.Paused, on);
        if (on) Prefs.Save();
    }

    static void Focus(bool on)
    {
        Raise(FocusChanged, on);
        Tell(Notice.Focus, on);
    }

    static void Tell(Notice notice, bool on = false)
    {
        foreach (var scene in Scenes.WithPermanent.ToArray())
        {
            foreach (var root in scene.RootList.ToArray()) root.TellTree(notice, on);
        }
    }

    /// <summary>Ends the game after this frame.</summary>
    public static void Quit() => quitting = true;

    static void TellQuitting()
    {
        Pause(true);
        Guard(Quitting);
        Tell(Notice.Quit);
        Prefs.Save();
        Platform.Quit();
    }

    /// <summary>Destroys all objects and resets all state, so that the engine can be started again, as in tests.</summary>
    public static void Shutdown() => Shutdown(keepArt: false);

    /// <summary>
    /// Shuts the engine down and starts it again. Sprites, fonts and shaders are kept, which takes less time than loading them again.
    /// </summary>
    public static void Restart()
    {
        var platform = Platform;
        Shutdown(keepArt: true);
        Start(platform);
    }

    static void Shutdown(bool keepArt)
    {
        if (!IsRunning) return;

        Routine.StopAll();
        Scenes.Reset();
        Lifecycle.Reset();
        Guard(Resetting);
        Paused = null;
        FocusChanged = null;
        Quitting = null;
        LowMemory = null;
        AfterLateUpdate = null;

        Assets.Reset(keepArt);
        Input.Reset();
        Display.Reset();
        Prefs.Reset();
        EngineLog.Reset();
        MainThread.Release();
        Background.Reset();
        Time.Step = null;

        sound?.Dispose();
        sound = null;
        platform = null;
    }
}
