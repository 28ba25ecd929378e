using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Play;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shuffle;
using Vantor;

namespace Kestrine.Screens.Tests;

/// <summary>The shipped game without a window, from the start of a session to its home screen.</summary>
public sealed class HomeTests : SessionTest
{
    CurrencyHUD Hud => Find<CurrencyHUD>();
    static CurrencyDefinition Coins => Config.GameConfig.CommonCurrencies.SoftCurrency!;

    void GoHome()
    {
        LeaveForHome();
        Until(() => Find<PlaySongScreen>() is { State: ScreenState.TransitioningIn });
    }

    [Theory]
    [InlineData(false, false, 2.5, 5)]
    [InlineData(true, false, 0.8, 2.6)]
    [InlineData(false, true, 0, 1.6)]
    public void Home_accepts_input_while_the_rewards_of_a_play_fly_to_their_counters(
        bool isTapped, bool isLeft, double atLeast, double atMost)
    {
        PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, 0.97);
        var (currencies, transactions) = (Session<UserCurrencies>(), Session<UserTransactions>());
        var (coins, stars) = (currencies.ActualSoftCurrencyAmount, currencies.ActualStarCurrencyAmount);
        Assert.True(coins > 0 && stars > 0);
        GoHome();
        Assert.Equal(0, Hud.GetFirstTotalizerElement(Coins)!.Value);
        var locker = Session<InteractionLocker>();
        Assert.True(locker.Locked);

        Until(() => !Session<LoadingScreenController>().Showing);
        var start = Time.Now;
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active && !locker.Locked);
        Assert.InRange(Time.Now - start, 0, 0.6);
        Until(() => Time.Now > start + 0.6);
        if (isTapped) Input.Inject(1, TouchPhase.Began, new(500, 900));
        if (isLeft) Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Shop));
        Until(() => !Menus<FlyingCurrencies>().AnimatingCurrencies
            && !transactions.GetAllUnseenSteps()
                .Any(step => step is CurrencyTransactionStep { ParentTransaction.Source: RewardSource.SongEnd }));
        Assert.InRange(Time.Now - start, atLeast, atMost);
        Assert.Equal(coins, Hud.GetFirstTotalizerElement(Coins)!.Value);
        Assert.Equal(stars, Hud.GetFirstTotalizerElement(currencies.StarCurrencyDefinition)!.Value);
        Assert.DoesNotContain(
            transactions.GetAllUnseenSteps(),
            step => step is CurrencyTransactionStep { ParentTransaction.Source: RewardSource.SongEnd } or GradeAchievedTransactionStep);
        Assert.False(Hud.AnimatingCurrency);
    }

    int CountStarsOnCover() => Find<PlaySongScreen>().GetInChildren<SongBestScoreElement>()!.GetAllInChildren<StarElement>()
        .Count(static star => star.GetInChildren<FlowMultiToggle>()!["Active"]);

    /// <summary>Rewards fly to the cover first, and from there to the currency bar.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Rewards_are_counted_once_even_if_the_player_leaves_home_while_they_fly(bool isToBar)
    {
        PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, 0.97);
        GoHome();
        var flying = Menus<FlyingCurrencies>();
        Until(() => isToBar ? Hud.AnimatingCurrency : flying.AnimatingCurrencies);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Shop);
        Frames(3);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        var currencies = Session<UserCurrencies>();
        var (coins, stars) = (Hud.GetFirstTotalizerElement(Coins)!, Hud.GetFirstTotalizerElement(currencies.StarCurrencyDefinition)!);
        var most = (Coins: 0, Stars: 0);
        List<int> onCover = [];
        var haveLanded = false;
        for (var i = 0; i < 200; i++)
        {
            Engine.Frame();
            most = (Math.Max(most.Coins, coins.Value), Math.Max(most.Stars, stars.Value));
            onCover.Add(CountStarsOnCover());
            haveLanded |= !flying.AnimatingCurrencies;
            Assert.False(haveLanded && flying.AnimatingCurrencies);
        }
        Assert.Equal(onCover.Order(), onCover);
        Assert.Equal((currencies.ActualSoftCurrencyAmount, currencies.ActualStarCurrencyAmount), most);
    }

    /// <summary>The player leaves for another tab, or for a song.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_star_counter_never_drops_if_the_player_leaves_home_while_stars_fly(bool isForSong)
    {
        PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, 0.97);
        var currencies = Session<UserCurrencies>();
        // Marks all other rewards as seen, so that only stars fly. With these slow frames, each star lands before the next one starts.
        Session<IMorvicClient>().Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
        {
            uids = [.. Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>()
                .Where(step => step.Currency != currencies.StarCurrencyDefinition).Select(static step => step.Uid)],
        });
        GoHome();
        Until(() => Hud.AnimatingCurrency);
        Time.Step = 0.1;
        if (isForSong)
        {
            LookIntoSong();
            Until(() => Find<PlaySongScreen>() is { State: ScreenState.TransitioningIn });
        }
        else Menus<MainMenuController>().Open(MainMenuModel.Tab.Shop);
        List<int> shown = [];
        for (var i = 0; i < 50; i++)
        {
            shown.Add(Hud.GetFirstTotalizerElement(currencies.StarCurrencyDefinition)!.Value);
            Engine.Frame();
        }
        Assert.Equal(shown.Order(), shown);
        Assert.Equal((0, currencies.ActualStarCurrencyAmount), (shown[0], shown[^1]));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Rewards_that_the_player_has_already_seen_appear_at_home_without_animation(bool hasFriends)
    {
        var config = Session<Kestrine.Model.App.Config>();
        var flag = config.FriendsSongLeaderboardEnabled;
        if (!hasFriends) config.FriendsSongLeaderboardEnabled = [];
        try
        {
            OpenSlots();
            PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, 0.97);
            GoHome();
            Until(() => !Session<UserTransactions>().GetAllUnseenSteps()
                .Any(step => step is CurrencyTransactionStep { ParentTransaction.Source: RewardSource.SongEnd }));
            LeaveForHome();
            Until(() => Find<PlaySongScreen>() is { State: ScreenState.TransitioningIn });
            Assert.Equal(5, CountStarsOnCover());
            Assert.Contains(Find<PlaySongScreen>().GetAllInChildren<TamberText>(), text => text.Text == "97,000");
            Frames(60);
            Assert.False(Menus<FlyingCurrencies>().AnimatingCurrencies);
        }
        finally { config.FriendsSongLeaderboardEnabled = flag; }
    }

    [Fact]
    public void Home_first_shows_the_stars_that_a_song_had_before_its_last_play()
    {
        var (last, before) = (Session<UserBeatmaps>().Songs[0].template!, Session<UserBeatmaps>().Songs[1].template!);
        PlayToEnd(last, 0.35);
        Session<IMorvicClient>()
            .Execute(new MarkTransactionStepSeen_MorvicAudit(
                last.Root) { uids = [.. Session<UserTransactions>().GetAllSteps().Select(static step => step.Uid)] });
        PlayToEnd(before, 0.97);
        PlayToEnd(last, 0.65);
        GoHome();
        Assert.Equal(3, CountStarsOnCover());
        Until(() => CountStarsOnCover() == 4);
    }

    [Fact]
    public void The_stars_of_a_song_disappear_when_another_song_is_shown()
    {
        var (played, other) = (Session<UserBeatmaps>().Songs[0].template!, Session<UserBeatmaps>().Songs[1].template!);
        PlayToEnd(played, 0.97);
        GoHome();
        int CountGold() => Find<PlaySongScreen>().GetInChildren<SongBestScoreElement>()!.GetAllInChildren<StarElement>()
            .Count(static star => star.Object.Find("Full")!.ActiveInHierarchy);
        Until(() => CountGold() == 5);
        Menus<PlaySongScreenController>().SetSong(other, SongSelectSourceType.SongCollection, playAudio: false);
        Frames(1);
        Assert.Equal(0, CountGold());
    }

    /// <summary>Both plays earn the same grade, but the second one is perfect.</summary>
    [Fact]
    public void Home_shows_the_best_medal_of_several_plays_of_a_song()
    {
        var song = Session<UserBeatmaps>().Songs[0].template!;
        PlayToEnd(song, 0.99);
        PlayToEnd(song, 1);
        GoHome();
        SceneObject Medal() =>
            Find<PlaySongScreen>().GetAllInChildren<GradeElement>(true).First(static medal => medal.Name == "Reached").Object;
        Assert.False(Medal().Active);
        Until(() => Medal().Active);
        Assert.True(Medal().Find("Perfect")!.Active);
    }

    [Fact]
    public void A_box_won_in_a_play_is_opened_at_home()
    {
        var rewards = Session<IRewardSystem>();
        rewards.AddRewardFromTemplate(new GachaBoxRewardTemplate(
            Config.Root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song") },
            rewards.CreateTransaction(RewardSource.SongEnd), null).Complete();
        GoHome();
        Until(IsOpen<OpenCaseFlow>);
    }

    [Fact]
    public void A_new_song_that_cannot_be_played_shows_a_warning()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        Menus<PlaySongScreenModel>().CollectedBeatmapTemplate = new(Config.Root)
        {
            id = 999_999, Song = Config.SongConfig.Beatmaps[0].Song,
        };
        Menus<PlaySongScreenController>().TryPlaySong();
        Until(IsOpen<WarningPopup>);
        Assert.Equal(ScreenState.Active, Find<PlaySongScreen>().State);
    }

    [Fact]
    public void Home_accepts_input_soon_after_a_new_song_has_appeared()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked);
        var won = Session<UserBeatmaps>().Songs[1].template!;
        var start = Time.Now;
        Menus<PlaySongScreenController>().TriggerPlaySongScreenCollectedAnimation(won);
        Until(() => Menus<PlaySongScreenModel>().CurrentBeatmapTemplate == won);
        Assert.True(Session<InteractionLocker>().Locked);
        Until(() => !Session<InteractionLocker>().Locked);
        Assert.InRange(Time.Now - start, 0, 0.6);
    }

    [Fact]
    public void Home_stays_visible_until_it_has_faded_out()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        var home = Find<PlaySongScreen>();
        Menus<PlaySongScreenController>().Shutdown();
        Frames(2);
        Assert.Equal((ScreenState.TransitioningOut, true), (home.State, home.Object.ActiveInHierarchy));
        Until(() => home.State == ScreenState.Inactive);
        Assert.False(home.Object.ActiveInHierarchy);
    }

    [Fact]
    public void A_counter_adds_up_rewards_that_are_still_flying()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        var counter = Hud.GetFirstTotalizerElement(Coins)!;
        counter.SetNewValue(1000, CurrencyTotaliserSource.FromCode);
        List<int> shown = [];
        var completed = 0;
        void Gain(int amount, int uid)
        {
            CurrencyTransactionStep step = new(Coins, amount, 1000);
            step.BaseStepTO!.uid = uid;
            Hud.UpdateCurrency(step, onSingleElementComplete: (_, _) => shown.Add(counter.Value), onComplete: () => completed++);
        }

        Gain(100, 1);
        Gain(50, 2);
        // Repeats the second step, which is already being animated.
        Gain(50, 2);
        Assert.Equal(1, completed);
        Until(() => completed == 3);
        Assert.Equal(1150, counter.Value);
        Assert.Equal(shown.Order(), shown);
        Assert.InRange(shown[0], 1001, 1020);

        // When currency is spent, the counter changes at once.
        Gain(-400, 3);
        Assert.Equal((4, 600, false), (completed, counter.Value, Hud.AnimatingCurrency));
    }

    [Fact]
    public void Each_star_is_counted_when_it_lands()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        var stars = Session<UserCurrencies>().StarCurrencyDefinition!;
        var counter = Hud.GetFirstTotalizerElement(stars)!;
        List<int> shown = [];
        var isComplete = false;
        CurrencyTransactionStep step = new(stars, 4, counter.Value);
        step.BaseStepTO!.uid = 1;
        Hud.UpdateCurrency(step, onSingleElementComplete: (_, _) => shown.Add(counter.Value), onComplete: () => isComplete = true);
        Until(() => isComplete);
        Assert.Equal([1, 2, 3, 4], shown);
    }

    [Fact]
    public void Home_can_be_closed_while_it_is_still_opening()
    {
        GoHome();
        var controller = Menus<PlaySongScreenController>();
        controller.Shutdown();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Inactive);
        Assert.False(Menus<HomePopups>().IsShowing);
        Routine.Start(controller.ShowCoroutine());
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        Assert.False(Session<InteractionLocker>().Locked);
    }

    void LookIntoSong()
    {
        Menus<PlaySongScreenController>().TryPlaySong();
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext
            && !Session<InteractionLocker>().Locked);
        DiSceneContext.Current!.Container.Resolve<Func<IRhythmGameFlowListener>>()!().QuitGameImmediately();
    }

    [Fact]
    public void Home_reopens_with_the_same_song_if_the_player_quits_it_immediately()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        var song = Menus<PlaySongScreenModel>().CurrentBeatmapTemplate;
        LookIntoSong();
        Until(() => Find<PlaySongScreen>() is { State: ScreenState.Active });
        Assert.Equal(song, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    [Theory]
    [InlineData(0.97, true)]
    [InlineData(0.1, false)]
    public void The_result_of_a_play_says_whether_the_play_has_earned_the_deluxe_version(double score, bool isEarned)
    {
        Config.GameConfig.DeluxeModeSettings.FeatureUnlocksAt = null;
        var deluxe = Session<DeluxeBeatmaps>();
        deluxe.RefreshFeatureUnlockStatus();
        var song = deluxe.GetCampaignVersion(deluxe.DeluxeBeatmapsList[0])!;
        Session<IMorvicClient>().Execute(
            new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.UnlockSong, longvalue1 = song.id });
        Assert.True(deluxe.CanEarnDeluxeVersionOf(song));

        var result = PlayToEnd(song, score, song.GetInteractionsReference()!.InteractionData.Length);
        Assert.NotNull(result.SongCompletedData);
        Assert.Equal(isEarned, result.DeluxeSongNowAvailableInGachaBox);
    }

    [Fact]
    public void A_refused_play_does_not_block_the_next_one()
    {
        Config.GameConfig.Gameplay.validationEnabled = true;
        Assert.Null(PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, score: 1, hits: 1).SongCompletedData);
        Assert.False(Session<UserActiveRhythmGame>().HasActiveGame);
    }

    /// <summary>A template that changes a single part of the stage needn't copy all other parts.</summary>
    [Fact]
    public void A_separate_template_can_replace_the_tracks_shadow_or_the_colour_of_missed_notes()
    {
        static VantorAsset Provide(string id, string parts)
        {
            Assets.Provide(id, Template.Parse(id, $"<Template id=\"{id}\">{parts}</Template>"));
            return new(Config.Root) { id = id, name = id };
        }
        var templates = Config.GameConfig.GameModeTemplates;
        templates.TrackDropShadow = Provide("other_shade", "<TrackDropShadow meshRenderer=\"#.\"/><MeshRenderer/>");
        templates.GameModeAsset = Provide("other_colours", "<RhythmGameAsset interactionMissedColor=\"#00FF00\"/>");
        PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, score: 1, hits: 1);
        var play = DiSceneContext.Current!.Container;
        var shade = Assert.Single(play.Resolve<TrackViewBendyRhythmGame>()!.Object.GetAllInChildren<TrackDropShadow>(true));
        Assert.Equal("other_shade", shade.Name);
        Assert.True(shade.TrackDataSet);
        var colours = play.Resolve<RhythmGameAsset>()!;
        Assert.Equal(new Color(0, 1, 0), colours.InteractionMissedColor);
        Assert.Equal(play.Resolve<GameCamera>()!.Cam, colours.InteractionCamera);
    }

    GameResultPlayerData PlayToEnd(BeatmapTemplate song, double score, int hits)
    {
        var isLoaded = false;
        Session<EventBus>().AddListener<GameControllerStateChangedEvent>(_ => isLoaded = true);
        var setup = Session<PlaySetups>().Create(song);
        Session<Signal<GotoRhythmGame_Event>>().Dispatch(new(setup));
        Until(() => isLoaded);
        var flow = (LumoraRhythmGameFlowListener)DiSceneContext.Current!.Container.Resolve<Func<IRhythmGameFlowListener>>()!();
        flow.HandleGameStart();
        ScoreTypeDictionary<int> counts = new();
        foreach (var type in Enum.GetValues<ScoreType>()) counts[type] = 0;
        counts[ScoreType.APLUS] = hits;
        flow.HandleGameOver(new()
        {
            GameSetup = setup, Beatmap = song, ResultType = SongResultType.TotallyComplete, ScoreTypeCounts = counts,
            InteractionTypeCounts = new(), ScoreForInteractions = (int)(song.GetMaxScore() * score), ScoreForStages = 0,
            AbsoluteMaxScoreForStages = 0, CheckpointReached = 5, CheckpointsEarned = 5, MaxStreak = 1, MaxStreakMultiplier = 1,
        }, () => null!, () => { }, () => { });
        return flow.LastResult!;
    }

    [Fact]
    public void The_configured_beatmap_override_applies_to_songs_that_are_started_at_home()
    {
        LeaveForHome();
        Until(IsHome);
        BeatmapOverrideTemplate gentler = new(Config.Root) { id = "gentler" };
        Config.GameConfig.Gameplay.activeBeatmapOverride = gentler;
        GameSetup? setup = null;
        Session<Signal<GotoRhythmGame_Event>>().Add(play => setup = play.GameSetup);
        Menus<PlaySongScreenController>().TryPlaySong();
        Assert.Equal(gentler, setup!.BeatmapOverrideTemplate);
    }

    /// <summary>The game may take songs away from players, even the song that home shows.</summary>
    [Fact]
    public void Home_only_selects_songs_that_the_player_owns()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        var (beatmaps, controller) = (Session<UserBeatmaps>(), Menus<PlaySongScreenController>());
        UIButton Play() => Find<PlaySongScreen>().GetAllInChildren<UIButton>(true).First(button => button.Name == "Play");
        var (lost, next) = (beatmaps.Songs[0].template, beatmaps.Songs[1].template);
        beatmaps.SubCmd_LockSong(lost);
        controller.SetSong(lost, SongSelectSourceType.SongCollection, playAudio: false);
        Assert.Equal((next, true), (Menus<PlaySongScreenModel>().CurrentBeatmapTemplate, Play().Object.Active));

        beatmaps.Songs.Clear();
        controller.SetSong(next, SongSelectSourceType.SongCollection, playAudio: false);
        Assert.False(Play().Object.Active);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Home_moves_on_to_the_next_song_after_a_play_if_auto_shuffle_is_on(bool wanted)
    {
        Config.GameConfig.FeatureFlags.ShufflePlayAutoShuffleEnabled = new FeatureFlagGroup { matches = [new DeviceFilter()] };
        Config.GameConfig.ShufflePlaySettings.CanAutoShuffleFlagRequirement = null;
        Session<UserPlayerCustomisations>().Cmd_SetAutoShuffleEnabled(wanted);
        LeaveForHome();
        Until(IsHome);
        var next = Session<ShufflePlayModel>().NextBeatmap!.template;
        var before = Menus<PlaySongScreenModel>().CurrentBeatmapTemplate;
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true));
        Engine.Frame();
        Until(IsHome);
        Until(() => !Find<PlaySongScreen>().GetInChildren<ShufflePlayElement>()!.Animating);
        Assert.Equal(wanted ? next : before, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    [Fact]
    public void An_error_during_the_animation_of_the_covers_does_not_disable_the_play_button()
    {
        GoHome();
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active);
        var covers = Find<PlaySongScreen>().GetInChildren<ShufflePlayElement>()!;
        Menus<Signal<PlaySongScreenSetSongEvent>>().Add(_ => throw new InvalidOperationException("Something went wrong."));
        Session<ShufflePlayController>().MoveToNextBeatmap(isAutoShuffle: false);
        Assert.True(covers.Animating);
        Until(() => !covers.Animating);
        Assert.True(Find<PlaySongScreen>().GetAllInChildren<UIButton>().First(button => button.Name == "Play").Interactable);
        loggedErrors.RemoveAll(static error => error.Contains("Something went wrong."));
    }

    bool CoversSlide => Find<PlaySongScreen>().GetInChildren<ShufflePlayElement>()!.Animating;

    /// <summary>Swipes over the cover and keeps the finger down. During another finger's swipe, the first finger moves a little.</summary>
    static void Swipe(int finger, float way)
    {
        for (var i = 0; i <= 6; i++)
        {
            Input.Inject(finger, i == 0 ? TouchPhase.Began : TouchPhase.Moved, new(540 + way * i / 6, 1300));
            if (finger > 1) Input.Inject(1, TouchPhase.Moved, new(240, 1300 + i));
            Engine.Frame();
        }
    }

    [Fact]
    public void A_finger_left_on_the_screen_after_a_swipe_does_not_reverse_the_next_swipe()
    {
        LeaveForHome();
        Until(IsHome);
        var model = Session<ShufflePlayModel>();
        var (first, second) = (model.CurrentBeatmap, model.NextBeatmap);
        Swipe(1, -300);
        Assert.Equal(second, model.CurrentBeatmap);
        Until(() => !CoversSlide);
        Swipe(2, 300);
        Assert.Equal(first, model.CurrentBeatmap);
    }

    [Fact]
    public void Enter_does_not_start_the_previous_song_while_the_covers_slide()
    {
        LeaveForHome();
        Until(IsHome);
        BeatmapTemplate? played = null;
        Session<Signal<GotoRhythmGame_Event>>().Add(play => played = play.GameSetup!.BeatMap);
        TurnWheel(new(540, 1300), -1);
        Assert.True(CoversSlide);
        StrikeEnter();
        Assert.Null(played);
        Until(() => !CoversSlide);
        StrikeEnter();
        Assert.Equal(Session<ShufflePlayModel>().CurrentBeatmap!.template, played);

        static void StrikeEnter()
        {
            Input.Inject(Key.Enter, true);
            Engine.Frame();
            Input.Inject(Key.Enter, false);
            Engine.Frame();
        }
    }

    /// <summary>One finger opens the song's versions while another finger swipes on to the next song.</summary>
    [Fact]
    public void A_song_version_chosen_during_a_swipe_is_selected_and_its_music_plays()
    {
        LeaveForHome();
        Until(IsHome);
        var song = Config.SongConfig.Beatmaps.First(beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Regular
            && Session<DeluxeBeatmaps>().GetDeluxeVersion(beatmap) != null);
        Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.VinylRecordBox, null, null);
        Menus<PlaySongScreenController>().SetSong(song, SongSelectSourceType.SongCollection, playAudio: true);
        Frames(1);
        Swipe(1, -300);
        Press(Find<PlaySongScreen>().Object, "Type");
        Until(IsOpen<PlaySongScreenSongTypeSelect>);
        Until(() => !CoversSlide);
        Find<PlaySongScreenSongTypeSelect>().GetInChildren<SongTypeSelectElement>()!.GetInChildren<UIButton>()!.OnTapped();
        Until(IsHome);
        Assert.Equal(song, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
        Assert.Equal(song.Song, Session<AppMusicSelector>().SongTemplate);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_deluxe_version_of_a_song_is_shown_in_gold_only_if_it_exists(bool hasDeluxe)
    {
        LeaveForHome();
        Until(IsHome);
        var song = Config.SongConfig.Beatmaps.First(beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Regular
            && Session<DeluxeBeatmaps>().GetDeluxeVersion(beatmap) != null == hasDeluxe);
        Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.VinylRecordBox, null, null);
        Menus<PlaySongScreenController>().SetSong(song, SongSelectSourceType.SongCollection, playAudio: false);
        Menus<ScreenManager>().RequestDialog<PlaySongScreenSongTypeSelect>(static dialog => dialog.Setup());
        Until(IsOpen<PlaySongScreenSongTypeSelect>);
        var versions = Find<PlaySongScreenSongTypeSelect>().GetAllInChildren<SongTypeSelectElementState>();
        Assert.Equal([false, hasDeluxe], versions.Select(static version => version[SongTypeSelectElementState.State.IsDeluxe]));
    }

    [Fact]
    public void The_deluxe_animation_closes_by_itself_and_unlocks_the_dialog_behind_it()
    {
        LeaveForHome();
        Until(IsHome);
        Menus<ScreenManager>().RequestDialog<HowToGetDeluxeBeatmapsDialog>(static dialog => dialog.Setup());
        Until(IsOpen<HowToGetDeluxeBeatmapsDialog>);
        Press(Find<HowToGetDeluxeBeatmapsDialog>().Object, "Info");
        Until(static () => SceneObject.FindAll<DeluxeUnlockedStandaloneDialog>() is [{ State: ScreenState.Active }]);
        Assert.True(Session<InteractionLocker>().Locked);
        Assert.Matches("<sprite=[0-9]+>", Find<DeluxeUnlockedStandaloneDialog>().Object.Find("Panel/Hint")!.Get<TextLabel>()!.Text);
        Until(static () => SceneObject.FindAll<DeluxeUnlockedStandaloneDialog>().Length == 0);
        Until(IsOpen<HowToGetDeluxeBeatmapsDialog>);
    }

    [Fact]
    public void The_currency_bar_can_slide_in_as_a_step_of_another_animation()
    {
        GoHome();
        var button = Hud.Object.GetAllInChildren<UIButton>().First();
        var place = button.Object.Position;
        Hud.SetVisible(false, instant: true);
        Assert.NotEqual(place, button.Object.Position);
        Hud.MarkAsTransitionedIn();
        Menus<ICoroutineRunner>().StartCoroutine(Hud.ShowAnimationStep!.Play(null, 1));
        Until(() => System.Numerics.Vector3.Distance(place, button.Object.Position) < 0.01f);
    }
}
