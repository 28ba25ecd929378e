using System.Numerics;
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Conditions;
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

/// <summary>The shipped game without a window, with the player at home.</summary>
public abstract class MenusTest : SessionTest
{
    protected MenusTest(DateTime? now = null, Task<INotices?>? notices = null, string? dataFolder = null) : base(now, dataFolder, notices)
    {
        LeaveForHome();
        Until(IsHome);
    }

    /// <summary>Closes the popup that home shows, if there is one. If it requires a choice, chooses something.</summary>
    protected void CloseHomePopup()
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

/// <summary>The shipped game without a window, right after a session has begun. No screen is open yet.</summary>
public abstract class SessionTest : IDisposable
{
    /// <summary>The errors in the log. Each of them would restart the game, so a test fails if there is one at its end.</summary>
    protected readonly List<string> loggedErrors = [];

    /// <summary>
    /// The default date. Events, seasons and offers follow the calendar, and might change in the middle of a test. On a Tuesday none of
    /// them appears at home by itself, and at this hour none changes.
    /// </summary>
    static readonly DateTime ordinaryDay = new(2026, 12, 29, 10, 0, 0, DateTimeKind.Utc);

    readonly HeadlessPlatform platform;
    DiContainer session;

    /// <param name="now">The date on which the game starts. Null for an ordinary day.</param>
    /// <param name="dataFolder">The folder with an earlier game's data. Null for a new player.</param>
    /// <param name="notices">The desktop's notifications. Null if there are none.</param>
    protected SessionTest(DateTime? now = null, string? dataFolder = null, Task<INotices?>? notices = null)
    {
        platform = new(1080, 1920, dataFolder: dataFolder) { Notices = notices ?? Task.FromResult<INotices?>(null) };
        MorvicEnvironment.IsDebug = true;
        // An earlier test may have changed the configuration.
        Config.ResetConfigs();
        Engine.Start(platform);
        EngineLog.Written += entry =>
        {
            if (entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert)
                loggedErrors.Add(entry.Message + "\n" + entry.StackTrace);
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
        // The next test may use the configuration without resetting it.
        Config.ResetConfigs();
        platform.Dispose();
        Assert.Empty(loggedErrors);
    }

    /// <summary>Resolves a service of the latest session. Changing the language or the music preference starts a new session.</summary>
    protected T Session<T>()
    {
        if (SessionContext.Current is { } latest && latest) session = latest.Container;
        return session.Resolve<T>()!;
    }

    protected T Menus<T>() => Session<ContextHolder>().FrontendContext!.Container.Resolve<T>()!;
    /// <summary>
    /// Returns the screen of this type, whether it is open or not. A screen that is created anew each time can only be found on the canvas.
    /// </summary>
    protected T Find<T>() where T : UIScreen =>
        Session<UIContainer>().GetScreenDef<T>() is { PersistenceType: ScreenPersistenceType.NeverPersist }
            ? Session<GameCanvas>().Screens.OfType<T>().LastOrDefault(static screen => screen)! : Session<UIContainer>().GetScreen<T>()!;
    protected bool IsOpen<T>() where T : UIScreen =>
        Find<T>() is { State: ScreenState.Active } screen && screen && !Session<InteractionLocker>().Locked;
    protected bool IsHome() => IsOpen<PlaySongScreen>() && !Menus<HomePopups>().IsShowing;

    /// <summary>Returns the open screen of this type, or null. Includes screens that are created anew each time.</summary>
    protected static T? FindOpen<T>() where T : UIScreen =>
        SceneObject.FindAll<T>().FirstOrDefault(static screen => screen.State == ScreenState.Active);

    /// <summary>Waits until the screen is open, and checks that its opacity never decreases meanwhile.</summary>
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

    protected static void Frames(int count) => EngineFrames.Pass(count);

    /// <summary>If a box is open, accepts the reward that it shows.</summary>
    protected void AcceptFromBox()
    {
        if (IsOpen<OpenCaseFlow>()) Find<OpenCaseFlow>().Object.Get<PrizeShowControls>()!.Accept();
    }

    protected void Minimise() => platform.Minimise();
    protected void Restore() => platform.Send(new(PlatformEventKind.Restored, 0));

    /// <summary>Turns the wheel upwards, or downwards if <paramref name="notches"/> is negative.</summary>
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

    /// <summary>Returns the total amount of a currency in these rewards.</summary>
    protected static int CountIn(IEnumerable<BaseRewardTemplate> rewards, CurrencyDefinition? currency) =>
        rewards.OfType<CurrencyRewardTemplate>().Where(reward => reward.Currency == currency).Sum(static reward => reward.Amount);

    /// <summary>Gives the player an amount that no screen has shown yet.</summary>
    protected void GiveUnseen(CurrencyDefinition? currency, int amount) => Cheat(CheatType.Currency, amount, currency!.id, isSeen: false);

    /// <summary>Takes the player up the star road to a milestone. All rewards on the way are claimed and seen.</summary>
    protected void ClimbTo(string milestone)
    {
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, StarsOf(milestone));
        while (Session<StarMilestonesSystem>().GetFirstClaimableMilestone(StarsOf(milestone)) is { } next)
            Session<IMorvicClient>().Execute(new ClaimStarMilestone_MorvicAudit(next.Root) { milestone = next });
        SeeEverything();
    }

    protected void SeeEverything() => Session<IMorvicClient>().Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
    {
        uids = [.. Session<UserTransactions>().GetAllSteps().Select(static step => step.Uid)],
    });

    /// <summary>Unlocks the slots for boxes, which a new player doesn't have yet.</summary>
    protected void OpenSlots()
    {
        SetFlag("record-boxes-open");
        Session<Game.Tutorials.FtueUiElements>().RefreshAllElements();
    }

    protected static GachaBoxTemplate Box(string label) => Array.Find(Config.GameConfig.GachaBoxTemplates, box => box.idLabel == label)!;

    /// <summary>Puts a box into a slot.</summary>
    protected void ForceBox(string label, int slot = 0)
    {
        OpenSlots();
        Cheat(CheatType.ForceGachaBox, (int)Box(label).id, slot);
    }

    /// <summary>Whether the lesson's own requirement is met. Other lessons may still come first.</summary>
    protected bool IsDue(string lesson) => Session<Requirements>().IsRequirementsMet(
        Config.GameConfig.FtueTriggers.First(trigger => trigger.idLabel == lesson).requirement);

    protected void SetFlag(string label) => Session<IMorvicClient>().Execute(new SetFtueFlag_MorvicAudit(Config.GameConfig.Root)
    {
        Flag = Config.GameConfig.FtueFlags.First(flag => flag.idLabel == label), Value = true,
    });

    /// <summary>Completes a play through commands alone, without its screens.</summary>
    /// <param name="places">The player's places in the song's ranking, before and after the play.</param>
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

    /// <summary>
    /// Presses a button by its name, as a finger would: a locked screen ignores it, and so does a button that no longer exists.
    /// </summary>
    protected void Press(SceneObject on, string button)
    {
        if (Session<InteractionLocker>().Locked) return;
        foreach (var found in on.GetAllInChildren<UIButton>().Where(candidate => candidate.Name == button).Take(1)) found.OnTapped();
    }
}
