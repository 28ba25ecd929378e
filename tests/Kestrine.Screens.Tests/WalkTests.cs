using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Kestrine.Game.Start;
using Kestrine.Model.Rpc;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>
/// Somebody who presses whatever they see, at any moment, also while things move. KESTRINE_WALK makes the walk as many steps long,
/// KESTRINE_SEED leads elsewhere.
/// </summary>
public sealed class WalkTests : IDisposable
{
    /// <summary>Seconds that nobody may press anything: of the game's time, and of real time, by which a server on a busy machine goes.</summary>
    const double LongestLock = 25, LongestRealLock = 100;

    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly Queue<string> lately = [];
    readonly HashSet<string> seen = [];
    readonly List<string> errors = [];
    /// <summary>Frames go on while the server thinks.</summary>
    bool mayWait;
    readonly NetworkConfiguration? shippedPatience;

    public WalkTests()
    {
        MorvicEnvironment.IsDebug = true;
        Engine.Start(platform);
        shippedPatience = Config.GameConfig.Config.RpcServicesConfig!.NetConfig;
        Time.Step = 1 / 30.0;
        // The walk is the same on every day. On this one there are all kinds of events.
        Time.UtcNow = new(2026, 12, 26, 10, 0, 0, DateTimeKind.Utc);
        Assets.MillisecondsPerFrame = 10_000;
        EngineLog.Written += entry =>
        {
            if (entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert) errors.Add(entry.Message + "\n" + entry.StackTrace);
        };
    }

    public void Dispose()
    {
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig = shippedPatience;
        Engine.Shutdown();
        platform.Dispose();
    }

    static DiContainer App => Quillon.Hosting.Contexts.AppContext.Instance.Container;

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void Whatever_is_pressed_something_can_be_pressed_after_it(int seed, bool isRich)
    {
        var session = GameStart.Begin();
        if (isRich) MakeRich(session);
        Walk(session, seed, int.Parse(Environment.GetEnvironmentVariable("KESTRINE_WALK") ?? "250", CultureInfo.InvariantCulture));
    }

    [Fact]
    public void The_same_holds_for_a_player_of_a_slow_server()
    {
        using PeerProcess peer = new(moreOptions: "--debug --their-time");
        using OnServer on = new(peer);
        // A busy machine holds answers back, too; that the server is gone isn't what is looked at here.
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig = new() { responseTimeoutMsecs = 60_000, retryTimeoutMsecs = 120_000 };
        DiContainer? session = null;
        Routine.Start(GameStart.Begin(begun => session = begun));
        Eventually.Await(() => session != null, Engine.Frame);
        GiveCurrencies(session!);
        peer.Tell("delay 2000");
        mayWait = true;
        Walk(session!, 3, 50);
    }

    void Walk(DiContainer session, int seed, int steps)
    {
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Random random = new(seed + int.Parse(Environment.GetEnvironmentVariable("KESTRINE_SEED") ?? "0", CultureInfo.InvariantCulture));
        for (var step = 1; step <= steps; step++)
        {
            // The back key may have put the window away.
            platform.Send(new(PlatformEventKind.Restored, platform.Clock));
            Act(random);
            for (var frames = random.Next(1, random.Next(4) == 0 ? 90 : 20); frames > 0; frames--) Frame();
            WaitWhileLocked();
            Assert.True(errors.Count == 0, $"Step {step}: {string.Join('\n', errors)}\nafter\n{string.Join('\n', lately)}");
            if (step % 1000 == 0) Report(step);
        }
        Report(steps);
    }

    static void MakeRich(DiContainer session)
    {
        var beatmaps = session.Resolve<UserBeatmaps>()!;
        foreach (var song in session.Resolve<CampaignSongsSystem>()!.AllBeatmapsInUserCampaign.Skip(3).Take(30))
            beatmaps.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);
        GiveCurrencies(session);
    }

    static void GiveCurrencies(DiContainer session)
    {
        var client = session.Resolve<Kestrine.Game.Commands.IMorvicClient>()!;
        foreach (var currency in Config.GameConfig.Currencies)
            client.Execute(new Kestrine.Model.Commands.Cheat_MorvicAudit(
                currency.Root) { cheat = Kestrine.Model.Commands.CheatType.Currency, value1 = 100, longvalue1 = currency.id });
    }

    void Act(Random random)
    {
        Vector2 Anywhere() => new(random.Next(1080), random.Next(1920));
        switch (random.Next(20))
        {
            case 0:
                Press(Key.Escape);
                break;
            case 1:
                Press(new[] { Key.Enter, Key.Left, Key.Right, Key.Up, Key.Down, Key.Tab, Key.A }[random.Next(7)]);
                break;
            case 2:
                Tap(Anywhere(), "somewhere");
                break;
            case 3:
                Note("wheel");
                platform.Send(new(PlatformEventKind.Wheel, platform.Clock, Position: new(0, random.Next(-3, 4))));
                break;
            case 4:
                var (from, to) = (Anywhere(), Anywhere());
                Note($"drag {from} {to}");
                Input.Inject(1, TouchPhase.Began, from);
                for (var i = 1; i <= 4; i++)
                {
                    Frame();
                    Input.Inject(1, TouchPhase.Moved, Vector2.Lerp(from, to, i / 4f));
                }
                Frame();
                Input.Inject(1, TouchPhase.Ended, to);
                break;
            default:
                UIButton[] buttons = [.. SceneObject.FindAll<UIButton>()
                    .Where(static button => button.IsActiveAndEnabled && button.Interactable)
                    .Where(button => Middle(button) is { X: >= 0 and < 1080, Y: >= 0 and < 1920 })];
                if (buttons.Length == 0) break;
                // What lies on top is pressed more often than what it covers.
                var chosen = buttons[Math.Max(random.Next(buttons.Length), random.Next(buttons.Length))];
                Tap(Middle(chosen), chosen.Object.Name);
                break;
        }
    }

    /// <summary>Loads answer in the next frame, however long they take: the walk depends on its seed alone.</summary>
    void Frame()
    {
        if (!mayWait) SpinWait.SpinUntil(static () => !Background.IsBusy);
        Engine.Frame();
        // It ends the session, which the player didn't ask for.
        if (errors.Count == 0 && App.Resolve<ErrorHandling>()!.QueuedIncident is { } incident) errors.Add(incident.ToString());
    }

    static Vector2 Middle(UIButton button) => button.Rect.ScreenArea.Min + button.Rect.ScreenArea.Size / 2;

    void Tap(Vector2 at, string what)
    {
        Note($"tap {what} {at}");
        Input.Inject(1, TouchPhase.Began, at);
        Frame();
        Input.Inject(1, TouchPhase.Ended, at);
    }

    void Press(Key key)
    {
        Note($"{key}");
        Input.Inject(key, true);
        Frame();
        Input.Inject(key, false);
    }

    void Note(string what)
    {
        var screens = string.Join(" ", App.Resolve<GameCanvas>()!.Screens.Where(static screen => screen
            && screen.State == ScreenState.Active).Select(static screen => screen.GetType().Name));
        foreach (var screen in screens.Split(' ')) seen.Add(screen);
        lately.Enqueue($"{what} on {screens}");
        if (lately.Count > 12) lately.Dequeue();
    }

    void WaitWhileLocked()
    {
        var (start, clock) = (Time.Now, Stopwatch.StartNew());
        for (var locker = App.Resolve<InteractionLocker>()!; locker.Locked
            && (Time.Now - start < LongestLock || clock.Elapsed.TotalSeconds < LongestRealLock); Frame()) { }
        var left = App.Resolve<InteractionLocker>()!;
        Assert.False(left.Locked, $"Locked by {string.Join(", ", left.Debug_GetLockIds)} after\n{string.Join('\n', lately)}");
    }

    void Report(int step)
    {
        // Whoever comes this far doesn't hang, however long the walk is.
        PatienceAttribute.Begin();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        TestContext.Current.TestOutputHelper?.WriteLine(
            $"{step} steps: {GC.GetTotalMemory(true) >> 20} MB, {SceneObject.FindAll<Component>().Length} components, {seen.Count} screens: {string.Join(" ", seen.Order())}");
    }
}
