using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Showdown;

namespace Gallery.Scenes;

/// <summary>A Monday's showdown in the events tab, where the player can choose a song.</summary>
public class Showdown : Events
{
    public override float Duration => 5;

    protected T Get<T>() where T : class => session.Resolve<T>()!;
    protected T Menus<T>() where T : class => Get<ContextHolder>().FrontendContext!.Container.Resolve<T>()!;
    protected LiveOpsLeaderboardEvent Event => Get<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>()!;
    protected SongLeaderboardEvent_MainElement? Panel => SceneObject.FindAll<SongLeaderboardEvent_MainElement>().FirstOrDefault();

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        MorvicEnvironment.IsDebug = true;
        var now = Get<KestrineTime>().Timestamp;
        var monday = now.Date.AddDays((8 - (int)now.DayOfWeek) % 7).AddHours(10);
        Skip((monday > now ? monday : monday.AddDays(7)) - now);
        if (Get<Kestrine.Rules.Seasons.UserSeasons>().ShouldChangeSeasonNow())
            Get<IMorvicClient>().Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        foreach (var run in Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Get<KestrineTime>().Timestamp))
            if (run.Game is not LiveOpsTotaliserEventTemplate)
                Get<IMorvicClient>().Execute(new LiveOpsEvent_Start_MorvicAudit(run.Game.Root) { eventToStart = run.Game });
        Begin();
    }

    protected void Skip(TimeSpan time) =>
        Get<IMorvicClient>().Execute(
            new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.SkipTime, value1 = (int)Math.Ceiling(time.TotalMinutes) });

    protected virtual void Begin() { }

    protected void Join()
    {
        var song = Event.GetSegmentNow()!.beatmaps[0].beatmap!;
        if (!Get<UserBeatmaps>().IsOwned(song)) Get<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        Get<IMorvicClient>().Request(new JoinShowdown_MorvicRpcReq(song.Root) { game = Event.Template, beatmap = song }, null);
        Event.ClientOnly_JoinedLeaderboardTime = default;
    }

    protected void PlayFor(double score) => Play(Get<IMorvicClient>(), Event.LeaderboardBeatmap!, score, Event.Template);

    protected static void Press(SceneObject on, string name)
    {
        foreach (var button in on.GetAllInChildren<UIButton>().Where(button => button.Object.Name == name)) button.OnTapped();
    }

    public override void Update(float time)
    {
        if (time < 3 && Panel is { } panel && panel) panel.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = Vector2.UnitY;
    }
}

/// <summary>The events tab scrolls from a joined showdown to the daily shuffle. Only one button at a time draws attention.</summary>
public sealed class EventInFront : Showdown
{
    public override float Duration => 7;

    protected override void Begin() => Join();

    public override void Update(float time)
    {
        if (Panel is { } panel && panel)
            panel.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = new(0, Math.Clamp((7 - time) / 3, 0, 1));
    }
}

/// <summary>The player joins a showdown: the game looks for rivals, and then shows the leaderboard.</summary>
public sealed class ShowdownJoining : Showdown
{
    bool joined;

    public override float Duration => 9;

    protected override void Begin()
    {
        foreach (var set in Event.GetSegmentNow()!.beatmaps)
            if (!Get<UserBeatmaps>().IsOwned(set.beatmap))
                Get<UserBeatmaps>().SubCmd_UnlockSong(set.beatmap!, BeatmapRewardSource.Cheat, null, null);
    }

    public override void Update(float time)
    {
        base.Update(time);
        if (joined || time < 2 || Panel is not { } panel || !panel) return;
        joined = true;
        Press(panel.Object, "Join");
    }
}

/// <summary>A showdown some time after the player joined it: they have played twice, and rivals have passed them.</summary>
public class ShowdownRoom : Showdown
{
    protected override void Begin()
    {
        Join();
        PlayFor(0.8);
        Skip(TimeSpan.FromMinutes(20));
        PlayFor(0.6);
    }
}

/// <summary>The whole leaderboard of a showdown.</summary>
public sealed class ShowdownBoard : ShowdownRoom
{
    bool opened;

    public override void Update(float time)
    {
        base.Update(time);
        if (opened || time < 2 || Panel is not { } panel || !panel) return;
        opened = true;
        Press(panel.Object, "Everybody");
    }
}

/// <summary>The showdown ends while the player looks at its panel, and the result follows.</summary>
public sealed class ShowdownResult : ShowdownRoom
{
    bool skipped;

    public override float Duration => 8;

    public override void Update(float time)
    {
        base.Update(time);
        if (skipped || time < 2) return;
        skipped = true;
        Skip(TimeSpan.FromMinutes(45));
    }
}

/// <summary>The showdown's panel after the player's last play, in the last minutes, after the result, and after the whole event.</summary>
public sealed class ShowdownOver : ShowdownRoom
{
    int done;

    public override float Duration => 11;

    protected override void Begin()
    {
        base.Begin();
        PlayFor(0.7);
    }

    public override void Update(float time)
    {
        if (Panel is not { } panel || !panel) return;
        panel.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = new(0, time > 9 ? 0.5f : 1);
        if (time > 6) foreach (var dialog in SceneObject.FindAll<UIDialog>().Where(static dialog => dialog.CanClose())) dialog.Close();
        (float Time, Func<DateTime> GetMoment)[] steps = [(3, () => Event.LeaderboardWrapUpStartTime), (5, () => Event.LeaderboardEndTime),
            (9, () => Event.EventEndTime)];
        if (done < steps.Length && time > steps[done].Time)
            Skip(steps[done++].GetMoment() - Get<KestrineTime>().Timestamp + TimeSpan.FromMinutes(1));
    }
}

/// <summary>All dialogs of a showdown.</summary>
public sealed class ShowdownDialogs : EventDialogs
{
    static LiveOpsLeaderboardEvent Event => WheelDialog.Showdown;

    protected override Action[] Dialogs { get; } =
    [
        static () => Show<SongLeaderboardEvent_InfoDialog>(static dialog => dialog.Setup(Event, null)),
        static () =>
            Show<SongLeaderboardEvent_BuySongDialog>(
                static dialog => dialog.Setup(Event, Event.GetSegmentNow()!.beatmaps[1], static () => { })),
        static () => Menus.Resolve<LiveOpsLeaderboardEventsFrontEnd>()!
            .ShowBuySongConfirmation(Event, Event.GetSegmentNow()!.beatmaps[1], static () => { }),
        static () => Show<SongLeaderboardEvent_OutOfAttemptsDialog>(static dialog => dialog.Setup(Event, static () => { })),
        static () => Show<SongLeaderboardEvent_LeaderboardDialog>(static dialog => dialog.Setup(Event, null)),
        static () => Show<SongLeaderboardEvent_LeaderboardEndedDialog>(static dialog => dialog.Setup(Event, null)),
        static () => Show<Kestrine.Screens.Profile.EmojiSelectorDialog>(static dialog => dialog.Setup("", static _ => { })),
    ];

    public override void Build()
    {
        Time.UtcNow = new(2026, 12, 21, 12, 0, 0, DateTimeKind.Utc);
        base.Build();
    }

    public override void Update(float time)
    {
        base.Update(time);
        // From the second language on, long lists are scrolled to their middle, to show both of their edges.
        if (time < Dialogs.Length) return;
        foreach (var list in SceneObject.FindAll<UIDialog>().SelectMany(static dialog => dialog.Object.GetAllInChildren<ScrollView>()))
            list.NormalizedPosition = new(0, 0.5f);
    }

    protected override void Start()
    {
        var song = Event.GetSegmentNow()!.beatmaps[0].beatmap!;
        session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        session.Resolve<IMorvicClient>()!.Request(new JoinShowdown_MorvicRpcReq(song.Root) { game = Event.Template, beatmap = song }, null);
        Play(session.Resolve<IMorvicClient>()!, song, 0.8, Event.Template);
        Time.UtcNow = Time.UtcNow.AddMinutes(30);
    }
}

/// <summary>A play for a showdown, with the rivals to beat. The pause screen shows how long the showdown still lasts.</summary>
public sealed class ShowdownPlay : ShowdownRoom
{
    Bot bot = null!;

    public override float Duration => 9;

    protected override void Begin()
    {
        base.Begin();
        Skip(Event.LeaderboardEndTime - Get<KestrineTime>().Timestamp - TimeSpan.FromMinutes(4));
        // Marks the tutorial about harder songs as seen, since it would cover the play.
        Get<IMorvicClient>()
            .Execute(new SetFtueFlag_MorvicAudit(Config.GameConfig.Root) { Flag = Config.GameConfig.FtueFlags.First(
                flag => flag.idLabel == "difficulties-explained"), Value = true });
    }

    public override void Build()
    {
        base.Build();
        Menus<Kestrine.Screens.Events.LiveOpsEventsFrontEnd>()
            .StartRhythmGameForEvent(Event, Event.LeaderboardBeatmap!, fromHomeScreen: false);
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        bot = new(DiSceneContext.Current!.Container);
    }

    public override void Update(float time)
    {
        if (time > 3) bot.Play();
        if (time > 7 && SceneObject.FindAll<RhythmGameHUD>().FirstOrDefault() is { HudState: RhythmGameHUD.StateType.Playing } hud)
            hud.HudState = RhythmGameHUD.StateType.Paused;
    }
}

/// <summary>A showdown that the player wins: its panel while time passes, and then the result.</summary>
public sealed class ShowdownWon : Showdown
{
    int skipped;

    public override float Duration => 11;

    protected override void Begin()
    {
        Join();
        PlayFor(0.99);
    }

    public override void Update(float time)
    {
        if (Panel is { } panel && panel) panel.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = Vector2.UnitY;
        if (skipped >= 5 || time < 2 + skipped * 1.6f) return;
        Skip(TimeSpan.FromMinutes(++skipped < 5 ? 11 : 20));
    }
}
