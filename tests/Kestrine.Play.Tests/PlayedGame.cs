using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Vantor.Platforms;

namespace Kestrine.Play.Tests;

/// <summary>The whole game without a window. It runs many times faster than the music.</summary>
public abstract class PlayedGame : IDisposable
{
    protected readonly HeadlessPlatform platform = new();

    /// <param name="prepare">Sets up the device before the game starts.</param>
    protected PlayedGame(Action? prepare = null)
    {
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Vantor.Graphics.Drawing.IsOn = false;
        prepare?.Invoke();
        GameStart.Begin();
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.NoOverride;
        Flow = new();
    }

    protected static DiContainer Session => SessionContext.Current!.Container;
    protected static DeviceSettings Settings => Session.Resolve<DeviceSettings>()!;
    protected static DiContainer Play => DiSceneContext.Current!.Container;
    protected static GameController Controller => Play.Resolve<GameController>()!;
    protected static GameScoring Scoring => Play.Resolve<GameScoring>()!;
    protected static RecordingFlow Flow { get; private set; } = null!;

    /// <summary>Records the end of a play. It replaces the game's own screens that are shown after a song.</summary>
    protected sealed class RecordingFlow
    {
        public RhythmGameResult? Result;
        public Action? Continue, End;
        public Func<IEnumerator>? Retry;
        public Action? AboutToRetry;
        public bool HasQuit;
    }

    protected sealed class FlowListener : IRhythmGameFlowListener
    {
        public void HandleGameIntro() { }
        public void HandleGameStart() { }
        public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry) =>
            (Flow.Result, Flow.Retry, Flow.AboutToRetry) = (results, onRetry, onAboutToRetry);
        public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) =>
            (Flow.Continue, Flow.End) = (onResumeGame, onEndGame);
        public void QuitGameImmediately() => Flow.HasQuit = true;
    }

    /// <summary>Creates a chart that contains only these notes, for a real song with 120 beats per minute.</summary>
    protected static BeatmapTemplate ChartOf(params InteractionData[] notes)
    {
        var real = Config.SongConfig.Beatmaps[0];
        var song = (SongTemplate)real.Song!.DeepCopy();
        song.BPM = 120;
        return new(Config.Root)
        {
            id = 999,
            Song = song,
            BeatmapVariantReference = new(Config.Root)
            {
                id = 999, MaxNumLanes = 3, MaxScore = 1000, Difficulty = real.GetDifficulty(),
                InteractionsReference = new(Config.Root) { id = 999, InteractionData = notes },
            },
        };
    }

    /// <summary>Opens a play, and waits until its intro begins.</summary>
    protected static void Open(
        BeatmapTemplate beatmap, GameSetup.GameBehaviour behaviour = GameSetup.GameBehaviour.Normal,
        BaseLiveOpsEventTemplate? liveOpsEvent = null)
    {
        Flow = new();
        var isOpen = false;
        var listening = Session.Resolve<EventBus>()!.AddListenerWithToken<GameControllerStateChangedEvent>(_ => isOpen = true);
        Send(beatmap, behaviour, liveOpsEvent);
        Eventually.Await(() => isOpen, Engine.Frame);
        listening.Unsubscribe();
    }

    protected static void Send(
        BeatmapTemplate beatmap, GameSetup.GameBehaviour behaviour = GameSetup.GameBehaviour.Normal,
        BaseLiveOpsEventTemplate? liveOpsEvent = null)
    {
        var setup = GameSetup.CreateSimple(beatmap, null, Session.Resolve<FeatureFlags>());
        (setup.GameOverFlowType, setup.Behaviour, setup.AssociatedLiveOpsEvent) = (typeof(FlowListener), behaviour, liveOpsEvent);
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
    }

    /// <summary>Returns the number of notes in a result. Each note counts once, even if it was judged several times.</summary>
    protected static int CountNotes(RhythmGameResult result) =>
        result.InteractionTypeCounts.Values.Sum(static kind => kind.ScoreTypeAndCounts.Values.Sum());

    /// <summary>Runs the game, with the bot as its player, until a condition is true. Fails after this many seconds of game time.</summary>
    protected static void Run(Bot? bot, Func<bool> until, double seconds = 300)
    {
        for (var end = Time.Now + seconds; !until(); Engine.Frame())
        {
            Assert.True(Time.Now < end, "It never came to that.");
            bot?.Play();
        }
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        GC.SuppressFinalize(this);
    }
}
