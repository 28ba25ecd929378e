using System.Reflection;
using System.Runtime.CompilerServices;
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Calibration;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Showdown;
using Kestrine.Screens.SongCarousels;
using Kestrine.Screens.Totaliser;
using Quillon.UI.Flow;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_MainElementState.State;

namespace Kestrine.Screens.Tests;

/// <summary>A showdown's week in the shipped game, with a clock that the test moves on.</summary>
public sealed class ShowdownTests : MenusTest
{
    IMorvicClient Client => Session<IMorvicClient>();
    DateTime Now => Session<KestrineTime>().Timestamp;
    LiveOpsLeaderboardEvent? Showdown => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>();
    SongLeaderboardEvent_MainElement Panel => SceneObject.FindAll<SongLeaderboardEvent_MainElement>().Single();
    LiveOpsLeaderboardEventDataProvider Room => Session<LiveOpsLeaderboardEventsClient>().GetDataProvider(Showdown!);

    public ShowdownTests()
    {
        // Skips the wait in which players watch the room fill.
        foreach (var bucket in Config.GameConfig.LiveOpsLeaderboardMatchMakingBuckets) bucket.matchMakingMaxUiWaitTime = default;
        foreach (var song in Config.SongConfig.Beatmaps.Where(song => !song.IsTutorial() && !Session<UserBeatmaps>().IsOwned(song)))
            Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        foreach (var song in Session<UserBeatmaps>().Songs.Take(12).Select(song => song.template!).ToList()) Play(song, 0.97);
        ClimbTo("rooftop");
        SkipTo(Now.Date.AddDays((8 - (int)Now.DayOfWeek) % 7 + 7).AddHours(10));
        // Whoever has played so much has heard of harder songs.
        SetFlag("difficulties-explained");
        if (Session<UserSeasons>().ShouldChangeSeasonNow()) Client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        SeeEverything();
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        OpenTab();
    }

    void SkipTo(DateTime moment) =>
        Client.Execute(new Cheat_MorvicAudit(
            Config.GameConfig.Root) { cheat = CheatType.SkipTime, value1 = (int)Math.Ceiling((moment - Now).TotalMinutes) });

    void Run(System.Collections.IEnumerator routine)
    {
        var done = false;
        Menus<ICoroutineRunner>().StartCoroutine(Whole());
        Until(() => done);

        System.Collections.IEnumerator Whole()
        {
            yield return routine;
            done = true;
        }
    }

    void OpenTab()
    {
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Events));
        Until(IsOpen<EventsScreen>);
        // The rarest event comes first.
        var panels = Find<EventsScreen>().Object.GetAllInChildren<EventElement>();
        int[] orders = [.. panels.Select(static panel => panel.BaseEvent.DisplaySortOrder)];
        Assert.True(orders.Length > 1);
        Assert.Equal(orders.OrderDescending(), orders);
    }

    void Play(BeatmapTemplate song, double score, BaseLiveOpsEventTemplate? liveOpsEvent = null)
    {
        var root = song.Root;
        Client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
        Client.Execute(new RhythmGameStarted_MorvicAudit(
            root) { song = song, uniqueId = Guid.NewGuid().ToString(), associatedLiveOpsEvent = liveOpsEvent });
        Client.Execute(new RhythmGameEnded_MorvicAudit(root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = liveOpsEvent,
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

    void Join()
    {
        Press(Panel.Object, "Join");
        Until(() => Panel.Shown == State.joined);
    }

    [Fact]
    public void A_showdown_without_colours_does_not_wear_those_of_the_one_before()
    {
        var header = Template.Parse("coloured", """
            <Template id="coloured" size="10 10">
              <LiveOpsLeaderboardEventHeaderElement bannerGradient="#."/><FlowImage/><GradientCore gradient="0 #FF0000, 1 #0000FF"/>
            </Template>
            """).Original.Instantiate().Get<EventHeaderElement>()!;
        var banner = header.Get<GradientCore>()!;
        var plain = banner.Gradient;

        header.Setup(new LiveOpsLeaderboardEventTemplate(Config.Root) { bannerGradient = new() });
        Assert.NotSame(plain, banner.Gradient);
        header.Setup(new LiveOpsLeaderboardEventTemplate(Config.Root));

        Assert.Same(plain, banner.Gradient);
    }

    /// <summary>A player who has won a venue is led home first, and then comes to the events for another reason.</summary>
    [Theory]
    [InlineData(MainMenuState.Events, true)]
    [InlineData(MainMenuState.PlaySong, false)]
    public void The_page_opens_at_the_event_that_the_player_comes_from(MainMenuState afterPlay, bool isAtEvent)
    {
        var shuffle = Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsSongShuffleEvent>()!;
        Menus<LiveOpsEventsFrontEnd>().StartRhythmGameForEvent(shuffle, shuffle.SongChoices[0], fromHomeScreen: false);
        Until(() => SceneObject.FindAll<SongShuffleEventIntroOverlay>().Length > 0 && !Session<InteractionLocker>().Locked);
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(afterPlay, ComingFromSong: true));
        if (afterPlay == MainMenuState.PlaySong)
        {
            UntilAtHome(IsHome);
            OpenTab();
        }
        Until(IsOpen<EventsScreen>);
        Assert.Equal(isAtEvent, Find<EventsScreen>().GetInChildren<ScrollView>()!.NormalizedPosition.Y < 0.99f);
    }

    [Fact]
    public void Only_the_event_in_front_highlights_its_button()
    {
        Join();
        var panels = Find<EventsScreen>().Object.GetAllInChildren<EventElement>().ToList();
        var calling = Panel.Object.GetAllInChildren<EventButtonHighlight>().First(static button => button.Name == "Play");
        Sprite Face() => calling.Object.Find("Face")!.Get<Image>()!.Sprite!;
        HashSet<Sprite> looks = [];
        foreach (var front in panels)
        {
            front.HandleAudioFocusStart();
            Assert.Equal([front], panels.Where(static panel => panel.IsInFront));
            Engine.Frame();
            looks.Add(Face());
        }
        Assert.Equal(2, looks.Count);
    }

    [Fact]
    public void The_days_songs_end_sooner_than_the_wheel_and_its_tickets_and_each_says_so()
    {
        Assert.Matches("^Today’s songs end in 1[34]h$", Read(Panel, "TodaysSongs"));
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        Assert.Matches("^Wheel and tickets end in 5d ", Read(Find<SongLeaderboardEvent_InfoDialog>(), "WheelTime"));
        Press(Find<SongLeaderboardEvent_InfoDialog>().Object, "Prizes");
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Assert.Matches("^Wheel and tickets end in 5d ", Read(Find<SongLeaderboardEvent_ClaimRewardsDialog>(), "TimeLeft"));
        Find<SongLeaderboardEvent_ClaimRewardsDialog>().Close();
        SkipTo(Showdown!.EventEndTime.AddHours(1));
        Until(() => Panel.Shown == State.ended_lastSong);
        Assert.Matches("^Wheel and tickets end in 1[01]h$", Read(Panel, "Time"));

        static string Read(Component on, string name) =>
            on.Object.GetAllInChildren<TamberText>().Single(text => text.Name == name).Text;
    }

    static int[] Positions(IEnumerable<LeagueLeaderboardListData> rows) => [.. rows.Select(row => row.Position)];

    [Fact]
    public void A_showdown_day_runs_from_joining_to_the_songs_of_the_next_day()
    {
        Assert.Equal(State.notJoined, Panel.Shown);
        Join();
        // The leader, the player, and who is next.
        Until(() => Panel.Object.GetAllInChildren<LeagueLeaderboardElement>().Select(row => row.SocialPlayer).Distinct().Count() == 3);
        Assert.Contains(Room.User.Player, Panel.Object.GetAllInChildren<LeagueLeaderboardElement>().Select(row => row.SocialPlayer));
        var showdown = Showdown!;
        Play(showdown.LeaderboardBeatmap!, 0.4, showdown.Template);
        Until(() => Room is { LeaderboardOutOfDate: false, User.Score: > 0 });
        var before = Room.User.Position;

        // Rivals go on playing while the player is away.
        SkipTo(showdown.LeaderboardWrapUpStartTime.AddMinutes(-5));
        Until(() => Room.User.Position > before);
        // They stay the same when the room is loaded again.
        List<(string, int)> LoadRivals()
        {
            Room.LoadPlayersDataIfRequired(null, forcedReload: true);
            return [.. Room.Players.Where(player => player != Room.User).Select(player => (player.Player.Name, player.Score))];
        }
        var rivals = LoadRivals();
        Assert.True(rivals.Count > 5);
        Assert.Equal(rivals.Count, rivals.Select(static rival => rival.Item1).Distinct().Count());
        Assert.Equal(rivals, LoadRivals());
        Assert.Equal(State.joined, Panel.Shown);
        SkipTo(showdown.LeaderboardWrapUpStartTime);
        Until(() => Panel.Shown == State.joined_cooloff);

        // The place that is paid is the one that is shown.
        var tickets = showdown.GachaClaimTicketsLeft;
        SkipTo(showdown.LeaderboardEndTime);
        Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
        Assert.True(showdown.CurrentLeaderboardEnded);
        Assert.Equal(showdown.LeaderboardEndedPosition, Room.User.Position);
        Assert.Equal(tickets + showdown.GetTicketRewardCountForPosition(Room.User.Position), showdown.GachaClaimTicketsLeft);
        Find<SongLeaderboardEvent_LeaderboardEndedDialog>().Close();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.ended_moreSoon);

        SkipTo(showdown.GetCurrentSegmentEndTime());
        Until(() => Panel.Shown == State.notJoined);
    }

    /// <summary>The rows of the room change, with their banners, while the result covers them.</summary>
    [Fact]
    public void Unseen_rows_of_a_room_do_not_keep_an_ended_session_in_memory()
    {
        var ended = EndSession();
        Until(static () => SessionContext.Current is { } next && next);
        _ = Client; // the test itself has held the last one
        Until(() =>
        {
            GC.Collect();
            return !ended.IsAlive;
        });

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference EndSession()
        {
            Join();
            Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
            SkipTo(Showdown.LeaderboardEndTime);
            Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
            WeakReference session = new(SessionContext.Current!.Container);
            Session<Signal<RestartEvent>>().Dispatch(default);
            return session;
        }
    }

    /// <summary>Songs may come again the next day.</summary>
    [Fact]
    public void A_new_day_begins_with_its_first_song()
    {
        var showdown = Showdown!;
        var (today, tomorrow) = (showdown.GetSegmentNow()!.beatmaps, showdown.Template.segments[showdown.GetSegmentIndexNow() + 1].beatmaps);
        var fan = Panel.GetInChildren<SongCarouselView>()!;
        Assert.Equal(today[0].beatmap, fan.CurrentBeatmap);
        tomorrow[1].beatmap = today[0].beatmap;
        SkipTo(showdown.GetCurrentSegmentEndTime());
        Until(() => fan.CurrentBeatmap == tomorrow[0].beatmap);
    }

    [Fact]
    public void Leaving_the_tab_while_rivals_are_found_does_not_prevent_joining_the_room()
    {
        foreach (var bucket in Config.GameConfig.LiveOpsLeaderboardMatchMakingBuckets)
            bucket.matchMakingMaxUiWaitTime = TimeSpan.FromSeconds(20);
        Press(Panel.Object, "Join");
        Until(() => Showdown!.InAnActiveLeaderboard);
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        OpenTab();
        Assert.Equal(State.joining, Panel.Shown);
        Until(() => Panel.Shown == State.joined);
    }

    [Fact]
    public void No_tab_is_silent_after_leaving_the_events_before_their_music_starts()
    {
        Assert.Null(Session<AppMusicSelector>().SongTemplate);
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Customisations));
        Until(IsOpen<CustomisationsScreen>);
        Frames(10);
        Assert.Equal(Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!.Song, Session<AppMusicSelector>().SongTemplate);
    }

    [Fact]
    public void The_second_result_is_seen_as_well_as_the_first()
    {
        for (var day = 0; day < 2; day++)
        {
            Until(() => Panel.Shown == State.notJoined);
            Join();
            Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
            SkipTo(Showdown.LeaderboardEndTime);
            Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
            var result = Find<SongLeaderboardEvent_LeaderboardEndedDialog>();
            Until(() => result.Object.Find("Panel")!.Get<CanvasGroup>()!.Alpha > 0.99);
            result.Close();
            Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.ended_moreSoon);
            SkipTo(Showdown!.GetCurrentSegmentEndTime());
        }
    }

    [Fact]
    public void A_result_leads_to_the_wheel_by_a_key_too()
    {
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
        SkipTo(Showdown.LeaderboardEndTime);
        Until(() => SceneObject.FindAll<SongLeaderboardEvent_LeaderboardEndedDialog>().Length > 0);
        // Also when it is pressed again and again.
        Until(() =>
        {
            PressBack();
            return SceneObject.FindAll<SongLeaderboardEvent_LeaderboardEndedDialog>().Length == 0;
        });
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        // Otherwise home would show the tickets once more.
        Assert.DoesNotContain(
            Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>(), step => step.Currency == Showdown.TicketCurrency);
    }

    [Fact]
    public void The_next_days_songs_are_heard_one_after_another()
    {
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
        SkipTo(Showdown.LeaderboardEndTime);
        Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
        Find<SongLeaderboardEvent_LeaderboardEndedDialog>().Close();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.ended_moreSoon);
        Panel.HandleAudioFocusStart();
        var unheard = Showdown.Template.segments[Showdown.GetSegmentIndexNow() + 1].beatmaps
            .Select(static set => set.beatmap!.Song).ToHashSet();
        for (var end = Time.Now + 30; Time.Now < end; Engine.Frame()) unheard.Remove(Menus<AppMusicSelector>().SongTemplate);
        Assert.Empty(unheard);
    }

    [Fact]
    public void A_player_who_returns_after_two_days_still_gets_the_result_and_its_tickets()
    {
        Join();
        var (showdown, tickets) = (Showdown!, Showdown!.GachaClaimTicketsLeft);
        Play(showdown.LeaderboardBeatmap!, 0.97, showdown.Template);
        SkipTo(Now.AddDays(2));
        Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
        Assert.True(showdown.GachaClaimTicketsLeft > tickets);
        Find<SongLeaderboardEvent_LeaderboardEndedDialog>().Close();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.notJoined);
        Assert.Same(showdown, Showdown);

        // The wheel counts the new tickets, though the player hasn't seen them arrive.
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(showdown);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Until(() => Find<SongLeaderboardEvent_ClaimRewardsDialog>()
            .GetInChildren<CurrencyTotalizerElement>()!.Value == showdown.GachaClaimTicketsLeft);
    }

    /// <summary>Never answers.</summary>
    public class SilentClient : DispatchProxy
    {
        protected override object? Invoke(MethodInfo? method, object?[]? args) => method!.ReturnType == typeof(bool) ? false : null;
    }

    [Fact]
    public void An_answer_that_never_comes_locks_nobody_out()
    {
        DiContainer lost = new(Session<DiContainer>());
        lost.Bind<IMorvicClient>().FromInstance(DispatchProxy.Create<IMorvicClient, SilentClient>());
        LiveOpsLeaderboardEventsClient client = new();
        lost.Inject(client);
        Until(() => !Session<InteractionLocker>().Locked);
        var isOver = false;
        client.JoinLeaderboard(Showdown!, Showdown!.GetSegmentNow()!.beatmaps[0].beatmap!, () => isOver = true);
        Assert.True(Session<InteractionLocker>().Locked);
        Time.Step = 1;
        for (var end = Time.Unscaled + 65; Time.Unscaled < end;) Engine.Frame();
        Assert.True(isOver);
        Assert.False(Session<InteractionLocker>().Locked);
    }

    DiContainer BeginSongInTheLastMinute(LiveOpsLeaderboardEvent showdown)
    {
        SkipTo(showdown.LeaderboardWrapUpStartTime.AddMinutes(-1));
        Menus<LiveOpsEventsFrontEnd>().StartRhythmGameForEvent(showdown, showdown.LeaderboardBeatmap!, fromHomeScreen: false);
        Until(() => SceneObject.FindAll<SongLeaderboardEvent_SongIntroOverlay>().Length > 0 && !Session<InteractionLocker>().Locked);
        return DiSceneContext.Current!.Container;
    }

    [Fact]
    public void The_leaderboard_at_the_start_of_a_song_makes_way_for_a_dialog()
    {
        Join();
        BeginSongInTheLastMinute(Showdown!);
        var board = SceneObject.FindAll<SongLeaderboardEvent_SongIntroOverlay>().Single().Get<CanvasGroup>()!;
        Session<ScreenManager>().RequestDialog<ManualCalibrationNumericScreen>();
        Until(IsOpen<ManualCalibrationNumericScreen>);
        Assert.Equal(0, board.Alpha);
        Press(Find<ManualCalibrationNumericScreen>().Object, "Cross");
        Until(() => board.Alpha == 1);
    }

    [Fact]
    public void If_the_room_closes_before_the_song_the_back_key_leads_to_the_events()
    {
        Join();
        var showdown = Showdown!;
        var game = BeginSongInTheLastMinute(showdown).Resolve<GameController>()!;
        Until(() => game.CurrentState == GameControllerState.SongIntro);
        SkipTo(showdown.LeaderboardEndTime);
        Until(() => game.CurrentState == GameControllerState.Paused && !Session<InteractionLocker>().Locked);
        // The song's leaderboard would cover the message to the player.
        Assert.Empty(SceneObject.FindAll<SongLeaderboardEvent_SongIntroOverlay>());
        PressBack();
        Until(IsOpen<EventsScreen>);
    }

    [Fact]
    public void A_song_that_is_paused_until_the_room_closes_cannot_be_resumed()
    {
        Join();
        var showdown = Showdown!;
        var play = BeginSongInTheLastMinute(showdown);
        var (game, bot) = (play.Resolve<GameController>()!, new Bot(play));
        Until(() =>
        {
            bot.Play();
            return game.CurrentState == GameControllerState.Playing;
        });
        game.HandlePause();
        var hud = SceneObject.FindAll<RhythmGameHUD>().Single();
        var goOn = hud.Object.Find("Paused/Panel/Buttons/Resume")!;
        Engine.Frame();
        Assert.True(goOn.Active);
        SkipTo(showdown.LeaderboardEndTime);
        Until(() => !goOn.Active && !Session<InteractionLocker>().Locked);
        // Without being asked whether they want to.
        PressBack();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.ended_moreSoon);
    }

    /// <summary>The event's tickets can still be spent in its dialog.</summary>
    [Fact]
    public void The_event_ends_only_after_its_prize_dialog_was_closed()
    {
        var showdown = Showdown!;
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(showdown);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        SkipTo(showdown.CanEndFromTime.AddMinutes(1));
        EngineFrames.Pass(10);
        Assert.Same(showdown, Showdown);
        Find<SongLeaderboardEvent_ClaimRewardsDialog>().Close();
        Until(() => Showdown == null);
        Until(() => IsOpen<EventsScreen>() || IsHome());
    }

    [Fact]
    public void The_wheel_stays_until_the_menus_cover_it()
    {
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(Showdown!);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        var (wheel, menus) = (SceneObject.FindAll<RewardWheel3D>().Single(), Session<GameCanvas>().HudLayer.Get<CanvasGroup>()!);
        Find<SongLeaderboardEvent_ClaimRewardsDialog>().Close();
        Until(() =>
        {
            Assert.True(wheel.Object.Active || menus.Alpha == 1);
            return !wheel.Object.Active;
        });
    }

    [Fact]
    public void Closing_the_wheel_at_home_plays_the_song_of_home()
    {
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(Showdown!);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Menus<PlaySongScreenController>().OpenBeneath(Menus<MainMenuController>());
        Until(IsOpen<PlaySongScreen>);
        Find<SongLeaderboardEvent_ClaimRewardsDialog>().Close();
        Until(() => Menus<AppMusicSelector>().SongTemplate == Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!.Song);
    }

    [Fact]
    public void The_preview_of_a_won_track_skin_does_not_show_the_wheel()
    {
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(Showdown!);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Menus<ScreenManager>().RequestDialog<TrackSkinPreviewDialog>(static dialog => dialog.Setup(
            TrackSkinPreviewDialog.PreviewSource.rewardFlow, null, Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[^1]));
        Until(IsOpen<TrackSkinPreviewDialog>);
        var camera = SceneObject.FindAll<TrackSkinPreviewTrack>().Single().GetInChildren<Camera>()!;
        var wheel = SceneObject.FindAll<RewardWheel3D>().Single().GetAllInChildren<Renderer>();
        Assert.NotEmpty(wheel);
        Assert.All(wheel, part => Assert.True(Vector3.Distance(part.Object.Position, camera.Object.Position) > camera.Far));
    }

    [Fact]
    public void Special_prizes_that_the_player_owns_are_ticked_and_no_longer_promised()
    {
        var rewards = Session<IRewardSystem>();
        var won = 0;
        foreach (var prize in Showdown!.Template.gachaRewards!.uniqueTier!.rewards)
        {
            Assert.True(IsPromised());
            rewards.AddRewardFromTemplate(prize, rewards.CreateTransaction(RewardSource.SongEnd), null);
            won++;
        }
        Assert.False(IsPromised());

        bool IsPromised()
        {
            Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(Showdown!);
            Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
            var wheel = Find<SongLeaderboardEvent_ClaimRewardsDialog>();
            var isPromised = wheel.Object.GetAllInChildren<TamberText>().Any(static text => text.Name == "Guarantee");
            Assert.Equal(won, SceneObject.FindAll<RewardWheel3D>().Single().GetAllInChildren<RewardWheelSegment>(includeInactive: true)
                .Count(static field => field.RewardTemplate != null && field.Object.FindInChildren("Claimed") is { Active: true }));
            wheel.Close();
            Until(() => wheel.State == ScreenState.Inactive);
            return isPromised;
        }
    }

    [Fact]
    public void Where_spins_are_free_nobody_is_asked_to_buy_tickets()
    {
        var showdown = Showdown!;
        // Only coins and gems: a box may ask for a choice, which the back key doesn't make.
        var prizes = showdown.Template.gachaRewards!;
        prizes.uniqueTier!.weight = 0;
        foreach (var tier in prizes.repeatableTiers) tier.rewards = [.. tier.rewards.OfType<CurrencyRewardTemplate>()];
        showdown.Template.spinTicketCost!.amount = 0;
        Session<DeviceSettings>().Developer.DebugSettings_SkipWheel.Value = true;
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(showdown);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        var wheel = Find<SongLeaderboardEvent_ClaimRewardsDialog>();
        Press(wheel.Object, "Spin");
        Assert.Equal(1, showdown.NumAnyRewardsClaimed);
        Until(() => Session<GameCanvas>().HasOtherDialogsApartFrom(wheel));
        Until(() =>
        {
            if (Session<GameCanvas>().HasOtherDialogsApartFrom(wheel)) PressBack();
            return IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>() && !Session<GameCanvas>().HasOtherDialogsApartFrom(wheel);
        });
        Frames(100);
        Assert.False(Session<GameCanvas>().HasOtherDialogsApartFrom(wheel));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Nobody_is_sold_tickets_for_a_wheel_that_is_over(bool isAsked)
    {
        var (showdown, gems) = (Showdown!, Config.GameConfig.CommonCurrencies.HardCurrency);
        Set(showdown.TicketCurrency, 0);
        Set(gems, 1000);
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(showdown);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        var wheel = Find<SongLeaderboardEvent_ClaimRewardsDialog>();
        if (isAsked)
        {
            Press(wheel.Object, "Spin");
            Until(IsOpen<SongLeaderboardEvent_BuyGachaTicketsDialog>);
            SkipTo(showdown.CanEndFromTime.AddMinutes(1));
            Find<SongLeaderboardEvent_BuyGachaTicketsDialog>().GetInChildren<SongLeaderboardEvent_BuyGachaTicketItem>()!
                .GetInChildren<UIButton>()!.OnTapped();
            Assert.Equal(1000, Session<UserCurrencies>().GetActualValue(gems));
            Until(() => !Session<GameCanvas>().HasOtherDialogsApartFrom(wheel) && !Session<InteractionLocker>().Locked);
        }
        else SkipTo(showdown.CanEndFromTime.AddMinutes(1));
        Press(wheel.Object, "Spin");
        Until(() => wheel.State == ScreenState.Inactive);
    }

    /// <summary>The panel below is told about the spin while the command is still running, and must not close the room then.</summary>
    [Fact]
    public void A_room_can_close_while_the_player_is_at_the_wheel()
    {
        Join();
        var showdown = Showdown!;
        Play(showdown.LeaderboardBeatmap!, 0.9, showdown.Template);
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        Press(Find<SongLeaderboardEvent_InfoDialog>().Object, "Prizes");
        // The dialog that led to the wheel no longer covers it.
        Until(() => IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>()
            && Find<SongLeaderboardEvent_InfoDialog>().State == ScreenState.Inactive);
        SkipTo(showdown.LeaderboardEndTime);
        Press(Find<SongLeaderboardEvent_ClaimRewardsDialog>().Object, "Spin");
        Assert.Equal(1, showdown.NumAnyRewardsClaimed);
        Until(() =>
        {
            foreach (var dialog in SceneObject.FindAll<UIDialog>())
                if (dialog is not SongLeaderboardEvent_LeaderboardEndedDialog && dialog.CanClose() && !Session<InteractionLocker>().Locked)
                    dialog.Close();
            return IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>() || complaints.Count > 0;
        });
    }

    [Fact]
    public void No_song_is_sold_for_a_showdown_that_ends_at_the_question()
    {
        var (showdown, gems) = (Showdown!, Config.GameConfig.CommonCurrencies.HardCurrency);
        SetFlag("free-event-song-given");
        Set(gems, 1000);
        SkipTo(showdown.EventEndTime.AddMinutes(-5));
        var set = showdown.GetSegmentNow()!.beatmaps[^1];
        Session<UserBeatmaps>().Songs.RemoveAll(song => song.template == set.beatmap);
        Menus<LiveOpsLeaderboardEventsFrontEnd>().DoTryBuySong(showdown, set, static () => { });
        Until(() => FindOpen<PopupScreen>() != null);
        SkipTo(showdown.EventEndTime);
        Press(FindOpen<PopupScreen>()!.Object, "ButtonB");
        Frames(60);
        Assert.Equal((1000, false), (Session<UserCurrencies>().GetActualValue(gems), Session<GameCanvas>().ShowingDialogs));
    }

    /// <summary>When the rules run, it is already later than when the screens checked the time.</summary>
    [Theory, InlineData("attempt"), InlineData("gift"), InlineData("join")]
    public void A_press_in_the_very_frame_in_which_time_runs_out_does_nothing(string what)
    {
        var (showdown, gems) = (Showdown!, Config.GameConfig.CommonCurrencies.HardCurrency);
        Set(gems, 1000);
        var song = showdown.GetSegmentNow()!.beatmaps[0];
        if (what == "attempt")
        {
            Join();
            showdown.Debug_Data.attemptsLeft = 0;
            Menus<LiveOpsLeaderboardEventsFrontEnd>().PlayEventOrShowEnergyPopup(showdown);
            Until(IsOpen<SongLeaderboardEvent_OutOfAttemptsDialog>);
        }
        if (what == "gift") Session<UserBeatmaps>().Songs.RemoveAll(owned => owned.template == song.beatmap);
        // Only commands change a player, and a refused one has to leave them as they were saved.
        Session<MorvicGameClient>().ForceSave();
        Time.UtcNow += (what == "attempt" ? showdown.LeaderboardWrapUpStartTime : showdown.GetCurrentSegmentEndTime()) - Now;
        if (what == "attempt") Press(Find<SongLeaderboardEvent_OutOfAttemptsDialog>().Object, "Buy");
        else if (what == "gift") Menus<LiveOpsLeaderboardEventsFrontEnd>().DoTryBuySong(showdown, song, static () => { });
        else Press(Panel.Object, "Join");
        Frames(60);
        Assert.Equal((1000, false), (Session<UserCurrencies>().GetActualValue(gems), Session<GameCanvas>().ShowingDialogs));
    }

    /// <summary>The way into a song takes some seconds.</summary>
    [Fact]
    public void Nobody_pays_for_an_attempt_that_would_come_too_late()
    {
        Join();
        Set(Config.GameConfig.CommonCurrencies.HardCurrency, 1000);
        Showdown!.Debug_Data.attemptsLeft = 0;
        Menus<LiveOpsLeaderboardEventsFrontEnd>().PlayEventOrShowEnergyPopup(Showdown);
        Until(IsOpen<SongLeaderboardEvent_OutOfAttemptsDialog>);
        Time.UtcNow += Showdown.LeaderboardWrapUpStartTime - Now - TimeSpan.FromSeconds(5);
        Engine.Frame();
        Press(Find<SongLeaderboardEvent_OutOfAttemptsDialog>().Object, "Buy");
        Assert.Equal(1000, Session<UserCurrencies>().ActualHardCurrencyAmount);
        Until(() => Find<SongLeaderboardEvent_OutOfAttemptsDialog>().CanEnter());
        // No attempt is offered any more, either: the dialog would close at once.
        Assert.True(Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowOutOfAttemptsDialogIfRequired(Showdown));
        for (var i = 0; i < 30; i++)
        {
            Engine.Frame();
            Assert.False(Session<GameCanvas>().ShowingDialogs);
        }
    }

    /// <summary>The first one is a gift. From then on the others cost something, and say so.</summary>
    [Fact]
    public void A_song_to_take_part_with_costs_what_its_card_says()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Any(entry => entry.beatmap == song.template));
        Panel.UpdateState();
        HashSet<string> prices = [.. set.Select(static entry => $"{entry.buyCost}")];
        int CountPriced() => Panel.Object.GetAllInChildren<UIButton>(includeInactive: true)
            .Count(button => button.Name == "Buy" && prices.Contains(button.GetInChildren<TamberText>(true)!.Text));
        Assert.Equal(0, CountPriced());
        Panel.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Buy").OnTapped();
        Until(IsOpen<SongLeaderboardEvent_BuySongDialog>);
        Press(Find<SongLeaderboardEvent_BuySongDialog>().Object, "Buy");
        Until(IsOpen<GenericRewardScreen>);
        // Behind the picture of the new song, the panel already offers to join, and no longer to buy it.
        Assert.Contains(Panel.Object.GetAllInChildren<UIButton>(), static button => button.Name == "Join");
        PressBack();
        Until(() => CountPriced() == set.Length - 1);
    }

    /// <summary>Otherwise players take the first song that they see, and then find that the one they wanted costs something.</summary>
    [Theory, InlineData(1, "songleaderboard-free"), InlineData(2, "songleaderboard-free-choice")]
    public void A_free_song_is_offered_as_a_choice_if_several_are_missing(int missing, string text)
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Take(missing).Any(entry => entry.beatmap == song.template));
        Menus<LiveOpsLeaderboardEventsFrontEnd>().BuySong(Showdown, set[0], static () => { });
        Until(IsOpen<SongLeaderboardEvent_BuySongDialog>);
        var labels = Find<SongLeaderboardEvent_BuySongDialog>().Object.GetAllInChildren<TamberText>();
        Assert.Contains(Lang.Tran(text), labels.Select(static label => label.Text));
    }

    [Fact]
    public void Where_nothing_asks_first_a_song_is_bought_at_once()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Any(entry => entry.beatmap == song.template));
        Panel.UpdateState();
        Config.GameConfig.LiveOpsLeaderboardEventSettings.buySongDialog = null;
        Panel.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Buy").OnTapped();
        Until(IsOpen<GenericRewardScreen>);
        // The song is announced as new, like one out of a box.
        string[] news = [Lang.Tran("open-record-box-new-song"), Lang.Tran("open-record-box-new-version")];
        Assert.Single(Find<GenericRewardScreen>().GetAllInChildren<TamberText>(), label => news.Contains(label.Text));
    }

    [Fact]
    public void Buying_a_song_whose_day_has_ended_only_closes_the_dialog()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Any(entry => entry.beatmap == song.template));
        // The first one is a gift.
        SetFlag("free-event-song-given");
        Assert.True(Showdown.GetBuySongCost(set[^1]) > 0);
        Menus<LiveOpsLeaderboardEventsFrontEnd>().BuySong(Showdown, set[^1], static () => Assert.Fail("bought"));
        Until(IsOpen<SongLeaderboardEvent_BuySongDialog>);
        SkipTo(Showdown.GetCurrentSegmentEndTime());
        Press(Find<SongLeaderboardEvent_BuySongDialog>().Object, "Buy");
        Until(() => Find<SongLeaderboardEvent_BuySongDialog>().State == ScreenState.Inactive);
        Frames(60);
        Assert.False(Session<GameCanvas>().ShowingDialogs);
    }

    [Fact]
    public void The_end_of_a_room_is_told_once_when_the_player_is_back_from_the_wheel()
    {
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        SkipTo(Showdown.LeaderboardEndTime);
        var told = 0;
        Assert.True(Menus<LiveOpsLeaderboardEventsFrontEnd>().TryEndEventIfRequired(Showdown, () => told++));
        Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
        Until(() => !Session<InteractionLocker>().Locked);
        Press(Find<SongLeaderboardEvent_LeaderboardEndedDialog>().Object, "Go");
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Frames(60);
        Assert.Equal(0, told);
        Find<SongLeaderboardEvent_ClaimRewardsDialog>().Close();
        Frames(60);
        Assert.Equal(1, told);
    }

    [Fact]
    public void A_result_that_the_configuration_does_not_show_holds_up_nothing()
    {
        Config.GameConfig.LiveOpsLeaderboardEventSettings.leaderboardEndedDialog = null;
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
        SkipTo(Showdown.LeaderboardEndTime);
        Until(() => Panel.Shown == State.ended_moreSoon);
        Frames(60);
        Assert.False(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>());
    }

    /// <summary>The collection listens for the event at the end, so that it can begin with the new song.</summary>
    [Fact]
    public void A_bought_song_is_played_when_it_is_shown_and_reported_afterwards()
    {
        var beatmap = Showdown!.GetSegmentNow()!.beatmaps[^1].beatmap!;
        List<BeatmapTemplate> seen = [];
        Menus<EventBus>().AddListener<BeatmapPurchasedSequenceEnded>(ended => seen.Add(ended.Beatmap));
        Menus<ScreenManager>().RequestDialog<GenericRewardScreen>(
            screen => screen.Setup(new BeatmapRewardTemplate(beatmap.Root) { Beatmap = beatmap }));
        Until(IsOpen<GenericRewardScreen>);
        Assert.Same(beatmap.Song, Session<AppMusicSelector>().SongTemplate);
        Assert.Empty(seen);
        PressBack();
        Until(() => seen.Count > 0);
        Assert.Equal([beatmap], seen);
    }

    [Fact]
    public void The_configuration_says_how_one_is_asked_before_paying_for_a_song()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => song.template == set[0].beatmap);
        // The first one is a gift.
        SetFlag("free-event-song-given");
        set[0].buyCost = 1;
        Config.GameConfig.UIConfig.Screens.PopupConfirmScreen = new() { id = "screens/popups/error_popup_screen" };
        Menus<LiveOpsLeaderboardEventsFrontEnd>().BuySong(Showdown, set[0], static () => { });
        Until(IsOpen<SongLeaderboardEvent_BuySongDialog>);
        Press(Find<SongLeaderboardEvent_BuySongDialog>().Object, "Buy");
        Until(static () => SceneObject.FindAll<ErrorPopupScreen>().Any());
    }

    [Fact]
    public void The_info_dialog_closes_once_the_last_missing_song_was_bought()
    {
        var last = Showdown!.GetSegmentNow()!.beatmaps[0].beatmap;
        Session<UserBeatmaps>().Songs.RemoveAll(song => song.template == last);
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        Press(Find<SongLeaderboardEvent_InfoDialog>().Object, "Box");
        Until(IsOpen<ShopItemDetailsDialog>);
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(() =>
        {
            GoOn();
            return Session<UserBeatmaps>().IsOwned(last) && !Session<GameCanvas>().ShowingDialogs;
        });
    }

    [Fact]
    public void The_info_dialog_offers_the_box_in_the_dialog_that_the_configuration_names()
    {
        const string own = "screens/shop/shop_bundle_fullscreen_dialog";
        Config.GameConfig.ShopSettings.LeaderboardEventBundleSettings!.shopDetailsDialogPrefab = new() { id = own, name = own };
        var missing = Showdown!.GetSegmentNow()!.beatmaps[0].beatmap;
        Session<UserBeatmaps>().Songs.RemoveAll(song => song.template == missing);
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        Press(Find<SongLeaderboardEvent_InfoDialog>().Object, "Box");
        ShopItemDetailsDialog? offer = null;
        Until(() => offer = SceneObject.FindAll<ShopItemDetailsDialog>().FirstOrDefault(static one => one.State == ScreenState.Active));
        Assert.Contains("fullscreen", offer!.Name);
    }

    /// <summary>For example, the first event to begin may take the place of the other.</summary>
    [Fact]
    public void An_event_that_can_no_longer_begin_is_skipped()
    {
        List<BaseLiveOpsEventTemplate?> begun = [];
        Session<Signal<EventStartedEvent>>().Add(started =>
        {
            begun.Add(started.Event.BaseTemplate);
            foreach (var other in Config.LiveOpsEventConfig.LiveOpsEvents.Except(begun)) other!.startTime = DateTime.MaxValue;
        });
        SkipTo(Showdown!.CanEndFromTime.AddMinutes(1));
        Until(() => begun.Count > 0 && IsOpen<EventsScreen>() || complaints.Count > 0);
        Frames(10);
        Assert.Single(begun);
    }

    /// <summary>Waits for a condition at home, and closes whatever else appears there.</summary>
    void UntilAtHome(Func<bool> condition) => Until(() =>
    {
        foreach (var dialog in SceneObject.FindAll<UIDialog>())
            if (dialog.CanClose()) dialog.Close();
        return condition();
    });

    [Fact]
    public void The_tile_of_a_play_that_is_used_flashes()
    {
        var row = Menus<VantorFactory>().InstantiateFromPrefab<SongLeaderboardEvent_AttemptsLeftElement>(
            Assets.Load<Template>("screens/showdown/attempts")!.Original, Session<GameCanvas>().Object)!;
        bool[] Lit() => [.. row.Object.GetAllInChildren<CanvasGroup>().Select(static flash => flash.Alpha > 0)];
        row.Set(3, 3, playAnimation: false);
        row.Set(2, 3, playAnimation: true);
        Frames(3);
        Assert.Equal([false, false, true], Lit());
        Until(() => !Lit().Contains(true));
    }

    [Fact]
    public void A_room_that_was_never_found_is_not_shown_as_over_at_home()
    {
        (Showdown!.Data.leaderboardSegmentIndex, Showdown.Data.leaderboardId) = (Showdown.GetSegmentIndexNow(), "");
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        SongLeaderboardEvent_PlaySongScreenWidgetState? shown = null;
        UntilAtHome(() => shown = SceneObject.FindAll<SongLeaderboardEvent_PlaySongScreenWidgetState>().FirstOrDefault());
        Assert.True(shown![SongLeaderboardEvent_PlaySongScreenWidgetState.State.activeNoAttempts]);
    }

    [Fact]
    public void A_room_that_was_joined_yesterday_keeps_its_time_at_home()
    {
        (Showdown!.Data.leaderboardSegmentIndex, Showdown.Data.leaderboardId) = (Showdown.GetSegmentIndexNow() - 1, "yesterday's");
        Showdown.Data.leaderboardEndTime = Now.AddMinutes(40);
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        SongLeaderboardEvent_PlaySongScreenWidgetState? shown = null;
        UntilAtHome(() => shown = SceneObject.FindAll<SongLeaderboardEvent_PlaySongScreenWidgetState>().FirstOrDefault());
        Assert.True(shown![SongLeaderboardEvent_PlaySongScreenWidgetState.State.activeWithAttempts]);
    }

    [Fact]
    public void The_countdown_at_home_goes_on_with_the_next_day()
    {
        SkipTo(Now.Date.AddDays(1).AddHours(23));
        var widget = Menus<VantorFactory>().InstantiateFromPrefab<SongLeaderboardEvent_PlaySongScreenWidget>(
            Assets.Load<Template>("screens/showdown/home_widget")!.Original, Session<GameCanvas>().Object)!;
        widget.Setup(Showdown!);
        SkipTo(Now.Date.AddDays(1).AddMinutes(30));
        Frames(2);
        Assert.Equal("23h", widget.GetInChildren<TimeElement>()!.Get<TamberText>()!.Text);
    }

    /// <summary>An event that has ended, but hasn't been removed yet, must not cause another check in every frame.</summary>
    [Fact]
    public void At_home_events_come_and_go_by_themselves()
    {
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        BasePlaySongScreenEventWidget? Widget() => SceneObject.FindAll<BasePlaySongScreenEventWidget>().FirstOrDefault();
        UntilAtHome(() => IsHome() && Widget() is SongLeaderboardEvent_PlaySongScreenWidget);
        var tracker = SceneObject.FindAll<PlaySongScreenEventTrackerElement>().Single();
        UntilAtHome(() => tracker.Tracking);
        var showdown = Showdown!;
        SkipTo(showdown.EventEndTime.AddMinutes(1));
        // What has come with the new day.
        UntilAtHome(() => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>() != null);
        Assert.Equal(showdown.CanEndFromTime, tracker.CalculateNextEventStartOrEnd());
        UntilAtHome(() => Widget() != null);
        var widget = Widget();
        EngineFrames.Pass(10);
        Assert.Same(widget, Widget());
        SkipTo(showdown.CanEndFromTime);
        UntilAtHome(() => Showdown == null && Widget() is not SongLeaderboardEvent_PlaySongScreenWidget);
        Assert.True(tracker.CalculateNextEventStartOrEnd() >= Now.AddSeconds(1));
    }

    [Fact]
    public void The_tab_tells_of_the_next_tour_until_it_begins()
    {
        static bool IsAnnounced() => SceneObject.FindAll<TotaliserEventComingSoonElement>().Length > 0;
        Assert.False(IsAnnounced());
        var saturday = Now.Date.AddDays(5);
        SkipTo(saturday.AddDays(-1.5));
        Until(IsAnnounced);
        SkipTo(saturday.AddMinutes(1));
        Until(() => SceneObject.FindAll<TotaliserEvent_ListElement>().Length > 0 && !IsAnnounced());
    }

    /// <summary>Moves the player to another room with the given players, and without the game's own rivals.</summary>
    void EnterRoomWith(params (string Clide, int Score)[] others)
    {
        var (showdown, root) = (Showdown!, Config.GameConfig.Root);
        showdown.Data.leaderboardEndTime += TimeSpan.FromSeconds(1);
        var room = showdown.CreateRoom();
        room.bucket = null;
        room.players.AddRange(others.Select(other => new ShowdownPlayerEntry(root)
        {
            clide = other.Clide, status = new(root), scores = [new(root) { beatmap = showdown.LeaderboardBeatmap, score = other.Score }],
        }));
        Room.OnShowdownDataLoaded(room);
    }

    [Fact]
    public void Equal_scores_share_a_place_that_stays_while_nothing_changes()
    {
        Join();
        var (showdown, root) = (Showdown!, Config.GameConfig.Root);
        EnterRoomWith(("a", 300), ("b", 500), ("c", 500), ("d", 0));
        var rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal(["b", "c", "a"], rows.Take(3).Select(row => row.Player!.Clide));
        // Without a score, the player comes last.
        Assert.True(rows[^1].IsUser);
        Assert.Equal([1, 1, 3, 4, 4], Positions(rows));
        Assert.DoesNotContain(rows, row => row.RankedUp || row.RankedDown);

        Play(showdown.LeaderboardBeatmap!, 0.0032, showdown.Template);
        var score = showdown.BestScoreInt;
        Assert.InRange(score, 301, 499);
        rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal([1, 1, 3, 4, 5], Positions(rows));
        Assert.True(rows[2] is { IsUser: true, RankedUp: true });
        rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal(["b", "c"], rows.Take(2).Select(row => row.Player!.Clide));
        Assert.DoesNotContain(rows, row => row.RankedUp || row.RankedDown);

        // Somebody passes the player.
        Room.OnPlayerScoreUpdated(new ShowdownScore_Notification(root) { clide = "a", beatmap = showdown.LeaderboardBeatmap, score = 200 });
        Assert.False(Room.LeaderboardOutOfDate);
        Room.OnPlayerScoreUpdated(new ShowdownScore_Notification(root) { clide = "a", beatmap = showdown.LeaderboardBeatmap, score = 600 });
        Assert.True(Room.LeaderboardOutOfDate);
        rows = Room.GetNextLeaderboardSync(1);
        Assert.True(rows[3] is { IsUser: true, RankedDown: true });
        Assert.True(Room.LeaderboardOutOfDate);
        Room.GetNextLeaderboardSync(1);
        Assert.False(Room.LeaderboardOutOfDate);
    }

    /// <summary>The rivals come from below the rows that the panel shows, one in each frame.</summary>
    [Theory]
    [InlineData(0.0032, 1)]
    [InlineData(0, 0)]
    public void Rivals_who_pass_a_ranked_player_unseen_cause_a_single_sound(double played, int expected)
    {
        Join();
        string[] rivals = ["a", "b", "c", "d"];
        EnterRoomWith([("first", 900_000), ("next", 0), .. rivals.Select(static rival => (rival, 0))]);
        if (played > 0) Play(Showdown!.LeaderboardBeatmap!, played, Showdown.Template);
        Frames(200);
        Config.GameConfig.Audio.LeaderboardEventPositionWorsen = Config.GameConfig.Audio.GameplayPause;
        Score(rivals);
        Assert.Equal(expected, CountPauses());
        Assert.False(Room.LeaderboardOutOfDate);
    }

    [Fact]
    public void A_rise_in_rank_is_heard_even_after_rivals_passed_unseen()
    {
        Join();
        string[] rivals = ["a", "b", "c", "d"];
        EnterRoomWith([("first", 900_000), ("next", 0), .. rivals.Select(static rival => (rival, 0))]);
        Play(Showdown!.LeaderboardBeatmap!, 0.0032, Showdown.Template);
        Frames(200);
        Config.GameConfig.Audio.LeaderboardEventPositionImprove = Config.GameConfig.Audio.GameplayPause;
        Score(rivals);
        Frames(1);
        Play(Showdown.LeaderboardBeatmap!, 0.5, Showdown.Template);
        Assert.Equal(1, CountPauses());
    }

    void Score(string[] rivals)
    {
        foreach (var rival in rivals)
            Room.OnPlayerScoreUpdated(new(Config.GameConfig.Root) { clide = rival, beatmap = Showdown!.LeaderboardBeatmap, score = 1000 });
    }

    /// <summary>Counts how often the tests' sound is heard. It pauses the music, which can be observed.</summary>
    int CountPauses()
    {
        var (sounds, audio, heard) = (Config.GameConfig.Audio, Session<QuillAudio>(), 0);
        for (var frame = 0; frame < 200; frame++)
        {
            Engine.Frame();
            if (!audio.QueryRTPC(sounds.IsMusicPlayingRtpc!.rtpcId, out var isPlaying) || isPlaying > 0) continue;
            heard++;
            audio.PostEvent(sounds.GameplayUnpause);
        }
        return heard;
    }

    [Fact]
    public void A_rival_of_the_league_looks_the_same_in_a_showdown()
    {
        Join();
        // So many bots that some have the names of known rivals.
        EnterRoomWith([.. Enumerable.Range(0, 400).Select(static index => ($"{ShowdownBotSimulation.BOT_CLIDE_PREFIX}{index}_1", 0))]);
        var rivals = (LocalRivals)Session<IReadOnlyGameService>();
        var known = Room.Players.Select(bot => (bot.Player, Rival: rivals.FindByName(bot.Player.Name)!))
            .Where(static pair => pair.Rival != null).ToList();
        Assert.NotEmpty(known);
        Assert.All(known, static pair => Assert.Equal(
            (pair.Rival.visuals!.profileIcon, pair.Rival.visuals.callingCard!.template, pair.Rival.totalStars),
            (pair.Player.Visuals!.profileIcon, pair.Player.Visuals.callingCard!.template, pair.Player.TotalStars)));
    }

    [Fact]
    public void Equals_stand_equally_high_on_the_podium()
    {
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.5, Showdown.Template);
        foreach (var (other, places) in new[] { (Showdown.BestScoreInt, "1 1 3"), (301, "1 2 3") })
        {
            EnterRoomWith(("a", other), ("b", 300));
            Menus<ScreenManager>().RequestDialog<SongLeaderboardEvent_LeaderboardEndedDialog>(dialog => dialog.Setup(Showdown, null));
            Until(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>);
            var result = Find<SongLeaderboardEvent_LeaderboardEndedDialog>();
            var steps = new[] { "First", "Second", "Third" }.Select(name => result.Object.Find("Panel/Risers/" + name)!).ToList();
            Assert.Equal(places, string.Join(' ', steps.Select(static step => step.Find("Block/Number")!.Get<TamberText>()!.Text)));
            Assert.Equal(places.StartsWith("1 1"), steps[0].LocalPosition.Y == steps[1].LocalPosition.Y);
            Assert.True(steps[1].LocalPosition.Y > steps[2].LocalPosition.Y);
            result.Close();
            Until(result.CanEnter);
        }
    }

    [Fact]
    public void The_info_dialog_plays_the_showdown_songs_in_turn_and_then_returns_the_music()
    {
        var music = Menus<AppMusicSelector>();
        Until(() => music.SongTemplate != null);
        var before = music.SongTemplate;
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        HashSet<SongTemplate?> heard = [];
        Until(() => heard.Add(music.SongTemplate) && heard.Count == 3);
        Assert.Contains(before, heard);
        PressBack();
        Until(() => music.SongTemplate == before);
    }

    [Fact]
    public void What_is_heard_in_a_dialog_goes_on_in_a_window_of_another_size()
    {
        var music = Menus<AppMusicSelector>();
        Until(() => music.SongTemplate != null);
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        var dialog = Find<SongLeaderboardEvent_InfoDialog>();
        var chosen = Showdown!.Template.segments[^1].beatmaps[^1].beatmap!;
        dialog.SongPreviewClicked(chosen);
        Assert.Equal(chosen.Song, music.SongTemplate);
        ((Vantor.Platforms.HeadlessPlatform)Engine.Platform).Resize(540, 960);
        Frames(10);
        Assert.Equal((chosen, chosen.Song), (dialog.GetCurrentBeatmapPlaying(), music.SongTemplate));
    }

    [Fact]
    public void An_open_leaderboard_distinguishes_used_attempts_from_expired_time()
    {
        Join();
        Press(Panel.Object, "Everybody");
        Until(IsOpen<SongLeaderboardEvent_LeaderboardDialog>);
        Assert.Equal("", Read());
        var plays = Showdown!.Data.attemptsLeft;
        Showdown.Data.attemptsLeft = 0;
        Frames(2);
        Assert.Equal(Lang.Tran("event-showdown-played-all"), Read());
        Showdown.Data.attemptsLeft = plays;
        SkipTo(Showdown.LeaderboardWrapUpStartTime);
        Frames(2);
        Assert.Equal(Lang.Tran("event-showdown-wrapup"), Read());

        string Read() => string.Concat(Find<SongLeaderboardEvent_LeaderboardDialog>().Object.FindInChildren("Running")!
            .GetAllInChildren<TamberText>().Select(static text => text.Text));
    }

    [Fact]
    public void Buying_a_box_for_a_song_joins_the_showdown_once_the_song_was_seen()
    {
        Config.GameConfig.LiveOpsLeaderboardEventSettings.autoJoinAfterBuyingSong = true;
        var (set, joins) = (Showdown!.GetSegmentNow()!.beatmaps[0], false);
        Session<UserBeatmaps>().Songs.RemoveAll(song => song.template == set.beatmap);
        Set(Config.GameConfig.CommonCurrencies.HardCurrency, 500);
        var card = Menus<VantorFactory>().InstantiateFromPrefab<SongLeaderboardEvent_SongElement>(Vantor.Templates.Template.Parse("card", """
            <Template id="card" extends="screens/showdown/song">
              <Set on="." SongLeaderboardEvent_SongElement.unlockViaGachaBtn="#Box"/><Use template="controls/icon_button" name="Box"/>
            </Template>
            """).Original, Session<GameCanvas>().TopLayer.Object)!;
        card.Populate(Showdown, Showdown.GetSegmentIndexNow(), set, (_, _) => joins = true, static () => { });

        Press(card.Object, "Box");
        Until(IsOpen<ShopItemDetailsDialog>);
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(() => IsOpen<OpenCaseFlow>() && Find<OpenCaseFlow>().GetInChildren<UIButtonText>());
        Assert.Equal(("Join", false), (Find<OpenCaseFlow>().GetInChildren<UIButtonText>()!.GetInChildren<TamberText>()!.Text, joins));
        AcceptFromBox();
        Until(() => joins);
    }
}
