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

/// <summary>A showdown's week in the shipped game. The test advances the clock.</summary>
public sealed class ShowdownTests : MenusTest
{
    IMorvicClient Client => Session<IMorvicClient>();
    DateTime Now => Session<KestrineTime>().Timestamp;
    LiveOpsLeaderboardEvent? Showdown => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>();
    SongLeaderboardEvent_MainElement Panel => SceneObject.FindAll<SongLeaderboardEvent_MainElement>().Single();
    LiveOpsLeaderboardEventDataProvider Room => Session<LiveOpsLeaderboardEventsClient>().GetDataProvider(Showdown!);

    public ShowdownTests()
    {
        // Skips the time for which players watch the room fill with rivals.
        foreach (var bucket in Config.GameConfig.LiveOpsLeaderboardMatchMakingBuckets) bucket.matchMakingMaxUiWaitTime = default;
        foreach (var song in Config.SongConfig.Beatmaps.Where(song => !song.IsTutorial() && !Session<UserBeatmaps>().IsOwned(song)))
            Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        foreach (var song in Session<UserBeatmaps>().Songs.Take(12).Select(song => song.template!).ToList()) Play(song, 0.97);
        ClimbTo("rooftop");
        SkipTo(Now.Date.AddDays((8 - (int)Now.DayOfWeek) % 7 + 7).AddHours(10));
        // A player with so many plays has already had the lesson about harder songs.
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
    public void A_showdown_without_colours_does_not_keep_the_colours_of_the_previous_showdown()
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

    /// <summary>After winning a venue, the player is led home first. A later visit to the events then starts at the top.</summary>
    [Theory]
    [InlineData(MainMenuState.Events, true)]
    [InlineData(MainMenuState.PlaySong, false)]
    public void The_events_page_opens_at_the_event_that_the_player_has_just_played(MainMenuState afterPlay, bool isAtEvent)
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
    public void Only_the_button_of_the_event_in_front_is_highlighted()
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
    public void The_showdown_shows_when_todays_songs_end_and_when_the_wheel_ends()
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
    public void The_showdown_panel_shows_every_phase_of_a_day_until_the_next_day_begins()
    {
        Assert.Equal(State.notJoined, Panel.Shown);
        Join();
        // The panel shows the leader, the player and the next rival.
        Until(() => Panel.Object.GetAllInChildren<LeagueLeaderboardElement>().Select(row => row.SocialPlayer).Distinct().Count() == 3);
        Assert.Contains(Room.User.Player, Panel.Object.GetAllInChildren<LeagueLeaderboardElement>().Select(row => row.SocialPlayer));
        var showdown = Showdown!;
        Play(showdown.LeaderboardBeatmap!, 0.4, showdown.Template);
        Until(() => Room is { LeaderboardOutOfDate: false, User.Score: > 0 });
        var before = Room.User.Position;

        // Rivals continue to play while the player is away.
        SkipTo(showdown.LeaderboardWrapUpStartTime.AddMinutes(-5));
        Until(() => Room.User.Position > before);
        // The rivals stay the same when the room is loaded again.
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

        // The player is rewarded for the place that the panel showed.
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

    /// <summary>The dialog with the showdown's result covers the room's rows, but the rows and their banners still change.</summary>
    [Fact]
    public void Hidden_rows_of_a_showdown_ranking_do_not_keep_an_ended_session_in_memory()
    {
        var ended = EndSession();
        Until(static () => SessionContext.Current is { } next && next);
        _ = Client; // Releases the ended session, to which the test itself still refers.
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

    /// <summary>The next day's songs may include some of today's.</summary>
    [Fact]
    public void The_showdown_selects_the_first_song_of_the_new_day()
    {
        var showdown = Showdown!;
        var today = showdown.GetSegmentNow()!.beatmaps;
        var tomorrow = showdown.Template.segments[showdown.GetSegmentIndexNow() + 1].beatmaps;
        var fan = Panel.GetInChildren<SongCarouselView>()!;
        Assert.Equal(today[0].beatmap, fan.CurrentBeatmap);
        tomorrow[1].beatmap = today[0].beatmap;
        SkipTo(showdown.GetCurrentSegmentEndTime());
        Until(() => fan.CurrentBeatmap == tomorrow[0].beatmap);
    }

    [Fact]
    public void A_player_who_leaves_the_tab_while_rivals_are_being_found_still_joins_the_room()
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
    public void Other_tabs_play_music_even_if_the_events_tab_was_left_before_its_music_started()
    {
        Assert.Null(Session<AppMusicSelector>().SongTemplate);
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Customisations));
        Until(IsOpen<CustomisationsScreen>);
        Frames(10);
        Assert.Equal(Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!.Song, Session<AppMusicSelector>().SongTemplate);
    }

    [Fact]
    public void The_result_dialog_fades_in_completely_on_every_day_of_a_showdown()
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
    public void The_wheel_opens_even_if_the_player_closes_the_result_with_the_back_key()
    {
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
        SkipTo(Showdown.LeaderboardEndTime);
        Until(() => SceneObject.FindAll<SongLeaderboardEvent_LeaderboardEndedDialog>().Length > 0);
        // Pressing the back key repeatedly must not skip the wheel.
        Until(() =>
        {
            PressBack();
            return SceneObject.FindAll<SongLeaderboardEvent_LeaderboardEndedDialog>().Length == 0;
        });
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        // The tickets must count as seen. Otherwise home would show them again.
        Assert.DoesNotContain(
            Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>(), step => step.Currency == Showdown.TicketCurrency);
    }

    [Fact]
    public void The_showdown_previews_all_songs_of_the_next_day_after_a_day_has_ended()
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

        // The wheel counts the new tickets, even if the player hasn't seen them arrive.
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(showdown);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Until(() => Find<SongLeaderboardEvent_ClaimRewardsDialog>()
            .GetInChildren<CurrencyTotalizerElement>()!.Value == showdown.GachaClaimTicketsLeft);
    }

    /// <summary>A client that never answers.</summary>
    public class SilentClient : DispatchProxy
    {
        protected override object? Invoke(MethodInfo? method, object?[]? args) => method!.ReturnType == typeof(bool) ? false : null;
    }

    [Fact]
    public void Input_is_unlocked_even_if_the_server_never_answers()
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
    public void The_leaderboard_at_the_start_of_a_song_is_hidden_while_a_dialog_is_open()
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
    public void The_back_key_opens_the_events_tab_if_the_showdown_room_closes_before_the_song_begins()
    {
        Join();
        var showdown = Showdown!;
        var game = BeginSongInTheLastMinute(showdown).Resolve<GameController>()!;
        Until(() => game.CurrentState == GameControllerState.SongIntro);
        SkipTo(showdown.LeaderboardEndTime);
        Until(() => game.CurrentState == GameControllerState.Paused && !Session<InteractionLocker>().Locked);
        // The song's leaderboard is hidden, since it would cover the message to the player.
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
        // The back key leads to the events at once, without asking for confirmation.
        PressBack();
        Until(() => IsOpen<EventsScreen>() && Panel.Shown == State.ended_moreSoon);
    }

    /// <summary>The showdown's tickets can still be spent while its prize dialog is open.</summary>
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
    public void The_wheel_stays_visible_until_the_menus_cover_it()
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
    public void The_song_selected_at_home_plays_after_the_wheel_was_closed()
    {
        Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(Showdown!);
        Until(IsOpen<SongLeaderboardEvent_ClaimRewardsDialog>);
        Menus<PlaySongScreenController>().OpenBeneath(Menus<MainMenuController>());
        Until(IsOpen<PlaySongScreen>);
        Find<SongLeaderboardEvent_ClaimRewardsDialog>().Close();
        Until(() => Menus<AppMusicSelector>().SongTemplate == Menus<PlaySongScreenModel>().CurrentBeatmapTemplate!.Song);
    }

    [Fact]
    public void The_wheel_is_not_visible_in_the_preview_of_a_won_track_skin()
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
    public void Owned_special_prizes_are_ticked_and_none_is_promised_when_the_player_owns_them_all()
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
    public void Players_are_not_asked_to_buy_tickets_if_spins_are_free()
    {
        var showdown = Showdown!;
        // Leaves only coins and gems as prizes: a box may ask for a choice, which the back key doesn't make.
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
    public void Tickets_for_a_wheel_that_has_ended_cannot_be_bought(bool isAsked)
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

    /// <summary>
    /// The showdown's panel is open behind the wheel. It is notified of a spin while the spin's command is still being executed, and must
    /// not close the room at that moment.
    /// </summary>
    [Fact]
    public void A_room_can_close_while_the_player_is_at_the_wheel()
    {
        Join();
        var showdown = Showdown!;
        Play(showdown.LeaderboardBeatmap!, 0.9, showdown.Template);
        Press(Panel.Object, "Info");
        Until(IsOpen<SongLeaderboardEvent_InfoDialog>);
        Press(Find<SongLeaderboardEvent_InfoDialog>().Object, "Prizes");
        // Waits until the dialog that led to the wheel no longer covers it.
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
            return IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>() || loggedErrors.Count > 0;
        });
    }

    [Fact]
    public void No_song_is_sold_for_a_showdown_that_ends_while_the_player_is_asked_to_confirm()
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

    /// <summary>The screens still accept the press, but the time is over when the rules check it a moment later.</summary>
    [Theory, InlineData("attempt"), InlineData("gift"), InlineData("join")]
    public void A_press_has_no_effect_if_the_time_runs_out_in_the_same_frame(string what)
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
        // The changes above weren't made by commands, so they are saved here: with unsaved changes, a refused command would end the
        // session.
        Session<MorvicGameClient>().ForceSave();
        Time.UtcNow += (what == "attempt" ? showdown.LeaderboardWrapUpStartTime : showdown.GetCurrentSegmentEndTime()) - Now;
        if (what == "attempt") Press(Find<SongLeaderboardEvent_OutOfAttemptsDialog>().Object, "Buy");
        else if (what == "gift") Menus<LiveOpsLeaderboardEventsFrontEnd>().DoTryBuySong(showdown, song, static () => { });
        else Press(Panel.Object, "Join");
        Frames(60);
        Assert.Equal((1000, false), (Session<UserCurrencies>().GetActualValue(gems), Session<GameCanvas>().ShowingDialogs));
    }

    /// <summary>Starting a song takes some seconds, so an attempt bought now would begin too late.</summary>
    [Fact]
    public void An_attempt_that_would_begin_too_late_cannot_be_bought()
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
        // No further attempt is offered, since the dialog would close at once.
        Assert.True(Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowOutOfAttemptsDialogIfRequired(Showdown));
        for (var i = 0; i < 30; i++)
        {
            Engine.Frame();
            Assert.False(Session<GameCanvas>().ShowingDialogs);
        }
    }

    /// <summary>The first song is free. After that, the other songs have a price, which their buttons show.</summary>
    [Fact]
    public void A_song_for_the_showdown_costs_the_price_that_its_card_shows()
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
        // Behind the picture of the new song, the panel already offers to join instead of to buy the song.
        Assert.Contains(Panel.Object.GetAllInChildren<UIButton>(), static button => button.Name == "Join");
        PressBack();
        Until(() => CountPriced() == set.Length - 1);
    }

    /// <summary>
    /// Only the first song that the player takes is free. If the dialog didn't say so, players would take the first song that they see, and
    /// then find that the one they wanted costs something.
    /// </summary>
    [Theory, InlineData(1, "songleaderboard-free"), InlineData(2, "songleaderboard-free-choice")]
    public void The_dialog_for_a_free_song_mentions_the_choice_if_the_player_lacks_several_songs(int missing, string text)
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Take(missing).Any(entry => entry.beatmap == song.template));
        Menus<LiveOpsLeaderboardEventsFrontEnd>().BuySong(Showdown, set[0], static () => { });
        Until(IsOpen<SongLeaderboardEvent_BuySongDialog>);
        var labels = Find<SongLeaderboardEvent_BuySongDialog>().Object.GetAllInChildren<TamberText>();
        Assert.Contains(Lang.Tran(text), labels.Select(static label => label.Text));
    }

    [Fact]
    public void A_showdown_song_is_bought_at_once_if_no_purchase_dialog_is_configured()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Any(entry => entry.beatmap == song.template));
        Panel.UpdateState();
        Config.GameConfig.LiveOpsLeaderboardEventSettings.buySongDialog = null;
        Panel.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Buy").OnTapped();
        Until(IsOpen<GenericRewardScreen>);
        // The song is announced as new, like a song from a box.
        string[] news = [Lang.Tran("open-record-box-new-song"), Lang.Tran("open-record-box-new-version")];
        Assert.Single(Find<GenericRewardScreen>().GetAllInChildren<TamberText>(), label => news.Contains(label.Text));
    }

    [Fact]
    public void Buying_a_song_whose_day_has_ended_only_closes_the_dialog()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => set.Any(entry => entry.beatmap == song.template));
        // The free song counts as given, so the next one has a price.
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
    public void The_callback_for_an_ended_room_runs_once_and_only_after_the_wheel_was_closed()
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
    public void The_showdown_continues_without_a_result_dialog_if_none_is_configured()
    {
        Config.GameConfig.LiveOpsLeaderboardEventSettings.leaderboardEndedDialog = null;
        Join();
        Play(Showdown!.LeaderboardBeatmap!, 0.9, Showdown.Template);
        SkipTo(Showdown.LeaderboardEndTime);
        Until(() => Panel.Shown == State.ended_moreSoon);
        Frames(60);
        Assert.False(IsOpen<SongLeaderboardEvent_LeaderboardEndedDialog>());
    }

    /// <summary>
    /// The song collection updates its list as soon as a purchase is reported. So the purchase is reported only after the song was shown.
    /// </summary>
    [Fact]
    public void A_bought_song_is_shown_with_its_music_before_the_purchase_is_reported()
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
    public void The_popup_that_confirms_the_purchase_of_a_showdown_song_can_be_configured()
    {
        var set = Showdown!.GetSegmentNow()!.beatmaps;
        Session<UserBeatmaps>().Songs.RemoveAll(song => song.template == set[0].beatmap);
        // The free song counts as given, so the next one has a price.
        SetFlag("free-event-song-given");
        set[0].buyCost = 1;
        Config.GameConfig.UIConfig.Screens.PopupConfirmScreen = new() { id = "screens/popups/error_popup_screen" };
        Menus<LiveOpsLeaderboardEventsFrontEnd>().BuySong(Showdown, set[0], static () => { });
        Until(IsOpen<SongLeaderboardEvent_BuySongDialog>);
        Press(Find<SongLeaderboardEvent_BuySongDialog>().Object, "Buy");
        Until(static () => SceneObject.FindAll<ErrorPopupScreen>().Any());
    }

    [Fact]
    public void The_info_dialog_closes_after_the_last_missing_song_was_bought()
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
            CloseHomePopup();
            return Session<UserBeatmaps>().IsOwned(last) && !Session<GameCanvas>().ShowingDialogs;
        });
    }

    [Fact]
    public void The_dialog_that_offers_the_box_of_the_showdown_can_be_configured()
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

    /// <summary>Several events are due. When the first one has begun, the others can no longer begin.</summary>
    [Fact]
    public void An_event_is_skipped_if_it_can_no_longer_begin_after_another_one_has_begun()
    {
        List<BaseLiveOpsEventTemplate?> begun = [];
        Session<Signal<EventStartedEvent>>().Add(started =>
        {
            begun.Add(started.Event.BaseTemplate);
            foreach (var other in Config.LiveOpsEventConfig.LiveOpsEvents.Except(begun)) other!.startTime = DateTime.MaxValue;
        });
        SkipTo(Showdown!.CanEndFromTime.AddMinutes(1));
        Until(() => begun.Count > 0 && IsOpen<EventsScreen>() || loggedErrors.Count > 0);
        Frames(10);
        Assert.Single(begun);
    }

    /// <summary>Closes all dialogs at home until the condition is met.</summary>
    void UntilAtHome(Func<bool> condition) => Until(() =>
    {
        foreach (var dialog in SceneObject.FindAll<UIDialog>())
            if (dialog.CanClose()) dialog.Close();
        return condition();
    });

    [Fact]
    public void The_symbol_of_an_attempt_flashes_when_the_attempt_is_used()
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
    public void Home_shows_the_showdown_as_running_if_no_room_was_ever_found()
    {
        (Showdown!.Data.leaderboardSegmentIndex, Showdown.Data.leaderboardId) = (Showdown.GetSegmentIndexNow(), "");
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        SongLeaderboardEvent_PlaySongScreenWidgetState? shown = null;
        UntilAtHome(() => shown = SceneObject.FindAll<SongLeaderboardEvent_PlaySongScreenWidgetState>().FirstOrDefault());
        Assert.True(shown![SongLeaderboardEvent_PlaySongScreenWidgetState.State.activeNoAttempts]);
    }

    [Fact]
    public void Home_shows_a_room_that_was_joined_yesterday_until_the_room_closes()
    {
        (Showdown!.Data.leaderboardSegmentIndex, Showdown.Data.leaderboardId) = (Showdown.GetSegmentIndexNow() - 1, "yesterday's");
        Showdown.Data.leaderboardEndTime = Now.AddMinutes(40);
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        SongLeaderboardEvent_PlaySongScreenWidgetState? shown = null;
        UntilAtHome(() => shown = SceneObject.FindAll<SongLeaderboardEvent_PlaySongScreenWidgetState>().FirstOrDefault());
        Assert.True(shown![SongLeaderboardEvent_PlaySongScreenWidgetState.State.activeWithAttempts]);
    }

    [Fact]
    public void The_showdown_countdown_at_home_starts_again_when_the_next_day_begins()
    {
        SkipTo(Now.Date.AddDays(1).AddHours(23));
        var widget = Menus<VantorFactory>().InstantiateFromPrefab<SongLeaderboardEvent_PlaySongScreenWidget>(
            Assets.Load<Template>("screens/showdown/home_widget")!.Original, Session<GameCanvas>().Object)!;
        widget.Setup(Showdown!);
        SkipTo(Now.Date.AddDays(1).AddMinutes(30));
        Frames(2);
        Assert.Equal("23h", widget.GetInChildren<TimeElement>()!.Get<TamberText>()!.Text);
    }

    /// <summary>An event that has ended, but hasn't been removed yet, must not make home look for changes in every frame.</summary>
    [Fact]
    public void Events_begin_and_end_at_home_without_any_input()
    {
        Run(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        BasePlaySongScreenEventWidget? Widget() => SceneObject.FindAll<BasePlaySongScreenEventWidget>().FirstOrDefault();
        UntilAtHome(() => IsHome() && Widget() is SongLeaderboardEvent_PlaySongScreenWidget);
        var tracker = SceneObject.FindAll<PlaySongScreenEventTrackerElement>().Single();
        UntilAtHome(() => tracker.Tracking);
        var showdown = Showdown!;
        SkipTo(showdown.EventEndTime.AddMinutes(1));
        // The tour has begun with the new day.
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
    public void The_events_tab_announces_the_next_tour_until_it_begins()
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
    public void Players_with_equal_scores_have_the_same_rank_and_keep_their_order()
    {
        Join();
        var (showdown, root) = (Showdown!, Config.GameConfig.Root);
        EnterRoomWith(("a", 300), ("b", 500), ("c", 500), ("d", 0));
        var rows = Room.GetLatestLeaderboardSynced();
        Assert.Equal(["b", "c", "a"], rows.Take(3).Select(row => row.Player!.Clide));
        // A player without a score is last.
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

        // A rival passes the player.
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

    /// <summary>The rivals rise from places below the rows that the panel shows, one rival per frame.</summary>
    [Theory]
    [InlineData(0.0032, 1)]
    [InlineData(0, 0)]
    public void Several_rivals_who_overtake_a_ranked_player_one_after_another_cause_a_single_sound(double played, int expected)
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
    public void The_sound_for_a_rise_in_rank_plays_even_if_rivals_have_just_overtaken_the_player()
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

    /// <summary>Counts how often the test's configured sound is played. That sound pauses the music, which can be observed.</summary>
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
        // There are so many bots that some have the names of known rivals.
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
    public void Players_with_equal_scores_stand_at_the_same_height_on_the_podium()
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
    public void The_info_dialog_plays_the_songs_of_the_showdown_and_restores_the_previous_music_when_it_closes()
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
    public void The_music_of_a_dialog_continues_if_the_window_is_resized()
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
    public void The_open_leaderboard_says_whether_attempts_or_time_have_run_out()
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
    public void The_player_joins_the_showdown_after_a_bought_box_has_shown_its_song()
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
