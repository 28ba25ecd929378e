using System.Numerics;
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The shipped game without a window, at home.</summary>
public abstract class MenusTest : SessionTest
{
    protected MenusTest(DateTime? now = null, Task<INotices?>? notices = null, string? dataFolder = null) : base(now, dataFolder, notices)
    {
        LeaveForHome();
        Until(IsHome);
    }

    /// <summary>Past whatever home shows, boxes and presents with something to choose among it.</summary>
    protected void GoOn()
    {
        if (IsOpen<FreeSongChoicePromoScreen>())
        {
            var present = Find<FreeSongChoicePromoScreen>();
            present.GetInChildren<FtueSelectSongElement>()!.Get<UIButton>()!.OnTapped();
            Press(present.Object, "Take");
        }
        if (IsOpen<OpenCaseFlow>())
            foreach (var button in Find<OpenCaseFlow>().Object.GetAllInChildren<UIButton>().ToList()) button.OnTapped();
        if (IsOpen<PlaySongScreen>() && Menus<HomePopups>().IsShowing && Session<GameCanvas>().ShowingDialogs) PressBack();
    }
}

/// <summary>The shipped game without a window, when a session has begun and nothing is on show yet.</summary>
public abstract class SessionTest : IDisposable
{
    /// <summary>Errors in the log, each of which would restart the game. No test ends well with one.</summary>
    protected readonly List<string> complaints = [];

    /// <summary>
    /// Events, seasons and offers follow the calendar, and would come and go in the middle of a test. On a Tuesday none of them comes home
    /// by itself, and at this hour none changes.
    /// </summary>
    static readonly DateTime ordinaryDay = new(2026, 12, 29, 10, 0, 0, DateTimeKind.Utc);

    readonly HeadlessPlatform platform;
    DiContainer session;

    /// <param name="now">An ordinary day, unless given.</param>
    /// <param name="dataFolder">Where the player has played before; otherwise they are new.</param>
    /// <param name="notices">What the system shows beside the window; usually nothing.</param>
    protected SessionTest(DateTime? now = null, string? dataFolder = null, Task<INotices?>? notices = null)
    {
        platform = new(1080, 1920, dataFolder: dataFolder) { Notices = notices ?? Task.FromResult<INotices?>(null) };
        MorvicEnvironment.IsDebug = true;
        // Tests change what the game is configured to do.
        Config.ResetConfigs();
        Engine.Start(platform);
        EngineLog.Written += entry =>
        {
            if (entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert) complaints.Add(entry.Message + "\n" + entry.StackTrace);
        };
        Time.Step = 1 / 30.0;
        Vantor.Graphics.Drawing.IsOn = false;
        Time.UtcNow = now ?? ordinaryDay;
        session = GameStart.Begin();
    }

    protected void LeaveForHome() => Session<Signal<GotoMainMenu_Event>>().Dispatch(new(IsSessionStartEvent: true));

    public void Dispose()
    {
        Engine.Shutdown();
        // The next test may take the configuration as it finds it.
        Config.ResetConfigs();
        platform.Dispose();
        Assert.Empty(complaints);
    }

    /// <summary>Of the latest session: a change of language or taste begins another.</summary>
    protected T Session<T>()
    {
        if (SessionContext.Current is { } latest && latest) session = latest.Container;
        return session.Resolve<T>()!;
    }

    protected T Menus<T>() => Session<ContextHolder>().FrontendContext!.Container.Resolve<T>()!;
    /// <summary>Of those that are made anew each time, only the canvas knows.</summary>
    protected T Find<T>() where T : UIScreen =>
        Session<UIContainer>().GetScreenDef<T>() is { PersistenceType: ScreenPersistenceType.NeverPersist }
            ? Session<GameCanvas>().Screens.OfType<T>().LastOrDefault(static screen => screen)! : Session<UIContainer>().GetScreen<T>()!;
    protected bool IsOpen<T>() where T : UIScreen =>
        Find<T>() is { State: ScreenState.Active } screen && screen && !Session<InteractionLocker>().Locked;
    protected bool IsHome() => IsOpen<PlaySongScreen>() && !Menus<HomePopups>().IsShowing;

    /// <summary>Also one that is made anew each time.</summary>
    protected static T? FindOpen<T>() where T : UIScreen =>
        SceneObject.FindAll<T>().FirstOrDefault(static screen => screen.State == ScreenState.Active);

    /// <summary>Until it is open: once it can be seen, it never gets fainter.</summary>
    protected void AssertFadesIn<T>() where T : UIScreen
    {
        List<float> alphas = [];
        Until(() =>
        {
            if (Find<T>() is { State: not ScreenState.Inactive } screen && screen) alphas.Add(screen.Get<CanvasGroup>()!.Alpha);
            return IsOpen<T>();
        });
        Assert.Equal(alphas.Order(), alphas);
        Assert.Equal(1, alphas[^1], 3);
    }

    protected static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    protected static void Frames(int count) => Moments.Pass(count);

    /// <summary>What a box has given, if one is open: the next one follows, or its end.</summary>
    protected void AcceptFromBox()
    {
        if (IsOpen<OpenCaseFlow>()) Find<OpenCaseFlow>().Object.Get<ShowPace>()!.Accept();
    }

    protected void Minimise() => platform.Minimise();
    protected void Restore() => platform.Send(new(PlatformEventKind.Restored, 0));

    /// <summary>Upwards, unless negative.</summary>
    protected void TurnWheel(Vector2 at, int notches)
    {
        Input.Inject(0, TouchPhase.Moved, at);
        platform.Send(new(PlatformEventKind.Wheel, platform.Clock, Position: new(0, notches)));
        Frames(2);
    }

    protected static void Strike(Key key)
    {
        Input.Inject(key, true);
        Frames(2);
        Input.Inject(key, false);
        Frames(2);
    }

    protected static void PressBack()
    {
        Input.Inject(Key.Escape, true);
        Engine.Frame();
        Input.Inject(Key.Escape, false);
        Engine.Frame();
    }

    protected void Set(CurrencyDefinition? currency, int amount) =>
        Cheat(CheatType.Currency, amount - Session<UserCurrencies>().GetActualValue(currency), currency!.id);

    /// <summary>Waits until somebody shows it.</summary>
    protected void GiveUnseen(CurrencyDefinition? currency, int amount) => Cheat(CheatType.Currency, amount, currency!.id, isSeen: false);

    /// <summary>A new player's home has none yet.</summary>
    protected void OpenSlots()
    {
        SetFlag("record-boxes-open");
        Session<Game.Tutorials.FtueUiElements>().RefreshAllElements();
    }

    /// <summary>Puts a box into a slot.</summary>
    protected void ForceBox(string label, int slot = 0)
    {
        OpenSlots();
        Cheat(CheatType.ForceGachaBox, (int)Array.Find(Config.GameConfig.GachaBoxTemplates, box => box.idLabel == label)!.id, slot);
    }

    protected void SetFlag(string label) => Session<IMorvicClient>().Execute(new SetFtueFlag_MorvicAudit(Config.GameConfig.Root)
    {
        Flag = Config.GameConfig.FtueFlags.First(flag => flag.idLabel == label), Value = true,
    });

    /// <summary>To its end, without a look at it.</summary>
    /// <param name="places">In the song's ranking, before and after.</param>
    protected void PlayToEnd(BeatmapTemplate song, double score, (int Before, int After) places = default)
    {
        var (client, root) = (Session<IMorvicClient>(), song.Root);
        client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(root) { song = song, uniqueId = "play" });
        client.Execute(new RhythmGameEnded_MorvicAudit(root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5,
            previousBeatmapLeaderboardRank = places.Before, currentBeatmapLeaderboardRank = places.After,
            score = new(root)
            {
                normalizedScore = score, absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                    score, song.GetDifficulty()!, Config.GameConfig),
            }, scoreTypeCounts = [new(root)
            {
                scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length,
            }],
        });
    }

    protected static int StarsOf(string milestone) =>
        Array.Find(Config.GameConfig.StarMilestones, row => row.idLabel == milestone)!.starsRequired;

    protected void SkipTime(TimeSpan time) => Cheat(CheatType.SkipTime, (int)time.TotalMinutes);

    void Cheat(CheatType cheat, int amount, long row = 0, bool isSeen = true) =>
        Session<IMorvicClient>().Execute(new Cheat_MorvicAudit(Config.GameConfig.Root)
        {
            cheat = cheat, value1 = amount, longvalue1 = row, dontMarkTransactionsAsSeen = !isSeen,
        });

    /// <summary>As a finger would: a locked screen doesn't hear it, nor does what isn't there any more.</summary>
    protected void Press(SceneObject on, string button)
    {
        if (Session<InteractionLocker>().Locked) return;
        foreach (var found in on.GetAllInChildren<UIButton>().Where(candidate => candidate.Name == button).Take(1)) found.OnTapped();
    }
}
