using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Tests;

/// <summary>The events' tab of the shipped game, for a player who has just become good enough for it.</summary>
public sealed class EventsTests : SessionTest
{
    public EventsTests()
    {
        // Events may start even shortly before their end: otherwise, these tests would fail in the day's last minutes.
        Config.GameConfig.LiveOpsEventSettings.shuffleEvt!.preventStartingNearEndDuration = default;
        LeaveForHome();
        Until(() => Session<UIContainer>().GetScreen<PlaySongScreen>() is { State: ScreenState.Active });
    }

    MainMenuController Menu => Menus<MainMenuController>();
    LiveOpsSongShuffleEvent? Shuffle => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsSongShuffleEvent>();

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

    void Play(BeatmapTemplate song, BaseLiveOpsEventTemplate? liveOpsEvent = null)
    {
        var (client, root) = (Session<IMorvicClient>(), song.Root);
        client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(
            root) { song = song, uniqueId = Guid.NewGuid().ToString(), associatedLiveOpsEvent = liveOpsEvent });
        client.Execute(new RhythmGameEnded_MorvicAudit(root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = liveOpsEvent,
            score = new(root) { normalizedScore = 0.97, absoluteScore = 97_000 },
            scoreTypeCounts = [new(root) { scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length }],
        });
    }

    void BecomeGoodEnough()
    {
        foreach (var song in Session<UserBeatmaps>().Songs.Select(song => song.template!).ToList()) Play(song);
        ClimbTo("rooftop");
        if (Session<UserSeasons>().ShouldChangeSeasonNow())
            Session<IMorvicClient>().Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
    }

    [Fact]
    public void The_events_tab_appears_with_the_first_event_and_songs_played_there_earn_points()
    {
        Assert.False(Menu.Has(MainMenuModel.Tab.Events));
        BecomeGoodEnough();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() =>
        {
            // Home shows other dialogs first, which are closed here.
            foreach (var dialog in SceneObject.FindAll<UIDialog>())
                if (dialog.CanClose()) dialog.Close();
            return Menu.Has(MainMenuModel.Tab.Events);
        });

        Run(Menu.StartFlow(MainMenuModel.Tab.Events));
        Until(() => Session<UIContainer>().GetScreen<EventsScreen>() is { State: ScreenState.Active });
        var panel = Session<UIContainer>().GetScreen<EventsScreen>()!.Object.GetInChildren<SongShuffleEventElement>()!;
        bool CanPressPlay() => panel.Object.GetAllInChildren<UIButton>().Any(button => button.Object.Name == "Play");
        Assert.Equal(Shuffle, panel.BaseEvent);
        Assert.True(CanPressPlay());
        var pointedAt = Session<FtueTaggedUis>().FindLastActiveElementById("events-shuffle-item1");
        Assert.True(pointedAt?.FtueTaggableGameObject.ActiveInHierarchy);

        var before = Session<UserSeasons>().SeasonPoints;
        for (var plays = 0; Shuffle!.CanPlayMore(); plays++)
        {
            Assert.True(plays < 3);
            Assert.Equal(Shuffle.SongChoices.Count, panel.Object.GetAllInChildren<SongShuffleEventSongElement>().Length);
            Play(Shuffle.SongChoices[0], Shuffle.Template);
            panel.Refresh();
            Engine.Frame();
        }
        Assert.True(Shuffle.PointsEarned > 0);
        Assert.Equal(before + Shuffle.PointsEarned, Session<UserSeasons>().SeasonPoints);
        Assert.False(CanPressPlay());
    }

    [Fact]
    public void The_events_tab_stays_invisible_while_its_panels_load()
    {
        BecomeGoodEnough();
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Menu.Open(MainMenuModel.Tab.Events);
        AssertFadesIn<EventsScreen>();
    }

    /// <summary>
    /// After the screen's opening animation, each panel plays its own. That mustn't make the song cards appear a second time.
    /// </summary>
    [Fact]
    public void Song_cards_never_shrink_while_the_events_appear()
    {
        BecomeGoodEnough();
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Menu.Open(MainMenuModel.Tab.Events);
        Until(() => Find<EventsScreen>() is { State: ScreenState.Active });
        var cards = Find<EventsScreen>().GetAllInChildren<SongFanCard>();
        List<float> widths = [];
        for (var i = 0; i < 20; i++)
        {
            widths.Add(cards.Min(static card => card.Cover.ScreenArea.Width));
            Engine.Frame();
        }
        Assert.True(widths.Min() > 0.9f * widths[^1], string.Join(" ", widths));
    }

    [Fact]
    public void A_player_who_has_visited_the_events_gets_no_tutorial_about_them()
    {
        BecomeGoodEnough();
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Assert.True(IsDue("explain-events"));
        Menu.Open(MainMenuModel.Tab.Events);
        Until(() => IsOpen<EventsScreen>() && !IsDue("explain-events"));
    }

    [Fact]
    public void A_shuffle_event_ends_even_if_the_songs_on_its_panel_stay_the_same()
    {
        var template = Session<LiveOpsEventConfig>().LiveOpsEvents.OfType<LiveOpsSongShuffleEventTemplate>().Single();
        (template.numSongs, template.numPlays) = (1, 1);
        OpenShuffle();
        var panel = Find<EventsScreen>().Object.GetInChildren<SongShuffleEventElement>()!;
        var song = Shuffle!.SongChoices[0];
        Play(song, Shuffle.Template);
        Assert.Equal([song], Shuffle.CompletedBeatmaps);

        Run(Menu.StartFlow(MainMenuModel.Tab.Main));
        Run(Menu.StartFlow(MainMenuModel.Tab.Events));
        Until(() => panel.Get<SongShuffleEventElementState>()![SongShuffleEventElementState.State.PlayedAll]);
    }

    [Fact]
    public void A_shuffle_event_shows_best_scores_even_from_plays_outside_the_event()
    {
        OpenShuffle();
        var song = Shuffle!.SongChoices[0];
        var card = SceneObject.FindAll<SongShuffleEventSongElement>().First(card => card.BeatmapTemplate == song);
        Run(Menu.StartFlow(MainMenuModel.Tab.Main));
        PlayToEnd(song, 1);
        var best = Session<UserBeatmaps>().GetOwnedBeatmap(song)!.HighestScore!.absoluteScore;

        Run(Menu.StartFlow(MainMenuModel.Tab.Events));
        Until(() => card.Object.GetAllInChildren<TamberText>(includeInactive: true)
            .Any(text => text.Text.Contains($"{best:N0}", StringComparison.Ordinal)));
    }

    [Fact]
    public void Tapping_one_songs_label_in_a_shuffle_shows_or_hides_the_best_scores_of_all_songs()
    {
        OpenShuffle();
        var cards = SceneObject.FindAll<SongShuffleEventSongElement>();
        Until(() => AllShow("Bonus") && !AllShow("Score"));
        Press(Find<EventsScreen>().Object, "Turn");
        Until(() => AllShow("Score") && AllShow("Bonus"));
        Press(Find<EventsScreen>().Object, "Turn");
        Until(() => AllShow("Bonus") && !AllShow("Score"));

        bool AllShow(string label) => cards.All(card => card.Object.Find("Place/Cover/Labels/" + label)!.Active);
    }

    [Fact]
    public void The_back_key_leads_home_from_the_events()
    {
        OpenShuffle();
        PressBack();
        Until(IsOpen<PlaySongScreen>);
        Assert.Equal(MainMenuModel.Tab.Main, Menus<MainMenuModel>().ActiveTab);
    }

    void SeeNewVenues() => Session<IMorvicClient>().Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
    {
        uids = [.. Session<UserTransactions>().GetUnseenSteps<VenueUnlockedTransactionStep>().Select(step => step.Uid)],
    });

    [Fact]
    public void The_player_sees_a_new_venue_before_returning_to_the_events_screen()
    {
        BecomeGoodEnough();
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        var last = Session<UserStarMilestones>().SortedVenueUnlockData[^1];
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, last.StarsRequired, null);
        Session<IMorvicClient>().Execute(new ClaimStarMilestone_MorvicAudit(Config.GameConfig.Root) { milestone = last.Milestone });
        void ReturnToEvents()
        {
            Session<Signal<GotoMainMenu_Event>>().Dispatch(new(MainMenuState.Events, ComingFromSong: true));
            Engine.Frame();
            Until(() => !Session<InteractionLocker>().Locked);
        }
        ReturnToEvents();
        Assert.NotEqual(MainMenuModel.Tab.Events, Menus<MainMenuModel>().ActiveTab);
        SeeNewVenues();
        ReturnToEvents();
        Assert.Equal(MainMenuModel.Tab.Events, Menus<MainMenuModel>().ActiveTab);
    }

    [Fact]
    public void Stars_won_in_an_event_are_counted_on_the_bar_at_home()
    {
        var songs = Session<UserBeatmaps>().Songs.Select(static song => song.template!).ToList();
        foreach (var song in songs.Skip(1)) Play(song);
        Session<IMorvicClient>().Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        var frontEnd = Menus<LiveOpsEventsFrontEnd>();
        Run(frontEnd.UpdateEventStartsAndEnds());
        Play(songs[0]);
        Run(frontEnd.AnimateSeasonPassXp(Shuffle!, null));
        Assert.Equal(
            Session<UserCurrencies>().GetActualValue(Config.GameConfig.CommonCurrencies.StarsCurrency),
            Session<UIContainer>().GetScreen<CurrencyHUDProfileElement>()!.ActiveTotalizer!.Value);
    }

    void GoToPlay(BeatmapTemplate song)
    {
        Menus<LiveOpsEventsFrontEnd>().StartRhythmGameForEvent(Shuffle!, song, fromHomeScreen: false);
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext
            && !Session<InteractionLocker>().Locked);
    }

    void ReturnFromPlay()
    {
        // The play's stars may have opened a venue, which home would show first.
        SeeNewVenues();
        DiSceneContext.Current!.Container.Resolve<Func<IRhythmGameFlowListener>>()!().QuitGameImmediately();
        Until(() => DiSceneContext.Current == Session<ContextHolder>().FrontendContext
            && Session<UIContainer>().GetScreen<EventsScreen>() is { State: ScreenState.Active });
        Assert.Equal(MainMenuModel.Tab.Events, Menus<MainMenuModel>().ActiveTab);
    }

    bool HasSeenPoints() => Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd)
        .All(step => step.Currency != Session<UserSeasons>().SeasonPointsCurrency);

    void OpenShuffle()
    {
        // A play may be the player's first harder song, which comes with a lesson.
        SetFlag("difficulties-explained");
        BecomeGoodEnough();
        Run(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Run(Menu.StartFlow(MainMenuModel.Tab.Events));
        Until(() => Session<UIContainer>().GetScreen<EventsScreen>() is { State: ScreenState.Active }
            && !Session<InteractionLocker>().Locked);
    }

    [Fact]
    public void The_events_screen_reopens_after_a_play_for_an_event()
    {
        OpenShuffle();
        var (played, offered) = (Shuffle!.SongChoices[0], Shuffle.SongChoices.ToList());
        GoToPlay(played);
        Play(played, Shuffle.Template);
        // The event's next songs are chosen at random. Any of them may be the song that was just played, even the panel's current one. So
        // they are fixed here.
        var others = Config.SongConfig.Beatmaps.Where(song => !offered.Exists(other => other.Song == song.Song)).Take(2).ToList();
        Shuffle.Data.pickedBeatmaps = [others[0], played, others[1]];
        ReturnFromPlay();

        // The points fly to the season, and the panel offers other songs.
        Assert.False(HasSeenPoints());
        Until(HasSeenPoints);
        Until(() => SceneObject.FindAll<SongShuffleEventSongElement>().Select(song => song.BeatmapTemplate!).ToHashSet()
            .SetEquals(Shuffle.SongChoices));
        Assert.NotEqual(offered, Shuffle.SongChoices);
        // The panel's current song is now another one, and its music plays.
        var front = others[0];
        // Searches this panel only, since a showdown on the same page has song cards, too.
        var panel = Session<UIContainer>().GetScreen<EventsScreen>()!.Object.GetInChildren<SongShuffleEventElement>()!;
        Assert.Equal(front, panel.Object.GetInChildren<SongCarouselView>()!.CurrentBeatmap);
        Until(() => Session<AppMusicSelector>().SongTemplate == front.Song);
    }

    /// <summary>A deluxe song has the name of its standard version, but other notes and a best score of its own.</summary>
    [Fact]
    public void A_deluxe_song_is_marked_as_such_in_the_shuffle()
    {
        OpenShuffle();
        var deluxe = Config.SongConfig.Beatmaps.First(static beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Promode);
        Shuffle!.Data.pickedBeatmaps = [deluxe, Shuffle.SongChoices[0]];
        SceneObject.FindAll<SongShuffleEventElement>()[0].Refresh();
        foreach (var song in SceneObject.FindAll<SongShuffleEventSongElement>())
            Assert.Equal(song.BeatmapTemplate == deluxe, song.Object.Find("Words/Version/Deluxe")!.Active);
    }

    [Fact]
    public void The_points_of_a_play_that_outlasts_its_event_are_still_shown()
    {
        OpenShuffle();
        var shuffle = Shuffle!;
        GoToPlay(shuffle.SongChoices[0]);
        Play(shuffle.SongChoices[0], shuffle.Template);
        shuffle.Data.endTime = DateTime.UnixEpoch;
        ReturnFromPlay();
        Assert.NotSame(shuffle, Shuffle);
        Until(HasSeenPoints);
    }

    [Fact]
    public void No_event_begins_or_ends_while_a_play_is_starting()
    {
        BecomeGoodEnough();
        var frontEnd = Menus<LiveOpsEventsFrontEnd>();
        // An update that was started and then abandoned doesn't block the next one.
        frontEnd.UpdateEventStartsAndEnds().MoveNext();
        Run(frontEnd.UpdateEventStartsAndEnds());
        var shuffle = Shuffle!;
        frontEnd.StartRhythmGameForEvent(shuffle, shuffle.SongChoices[0], fromHomeScreen: false);
        shuffle.Data.endTime = DateTime.UnixEpoch;
        var told = false;
        Run(frontEnd.UpdateEventStartsAndEnds(_ => told = true));
        Assert.False(told);
        Assert.Same(shuffle, Shuffle);

        Menus<Signal<ContextEnabledEvent>>().Dispatch(default);
        Run(frontEnd.UpdateEventStartsAndEnds(changed => told = changed));
        Assert.True(told);
        Assert.NotSame(shuffle, Shuffle);
    }
}
