using Gallery.Play;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Play;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Results;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shuffle;
using Kestrine.Screens.Totaliser;
using Kestrine.Screens.Tutorials;
using Vantor.Templates;

namespace Kestrine.Screens.Tests;

/// <summary>A weekend's tour, for a player who has just become good enough for it.</summary>
public sealed class TotaliserTests : MenusTest
{
    static readonly DateTime saturday = new(2026, 12, 26, 9, 0, 0, DateTimeKind.Utc);

    const int FirstPrize = 100;

    readonly LiveOpsTotaliserEvent tour;

    public TotaliserTests() : base(saturday)
    {
        foreach (var beatmap in Config.SongConfig.Beatmaps.Where(beatmap => !beatmap.IsTutorial()
            && !Session<UserBeatmaps>().IsOwned(beatmap)).Take(8))
            Session<UserBeatmaps>().SubCmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        foreach (var song in Session<UserBeatmaps>().Songs.Select(song => song.template!).ToList()) Play(song, null, 0);
        ClimbTo("rooftop");
        Menus<ICoroutineRunner>().StartCoroutine(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Until(() => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>() != null);
        tour = Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>()!;
        tour.Template.rewards[0].reward = new CurrencyRewardTemplate(Config.GameConfig.Root)
        {
            Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = FirstPrize,
        };
    }

    void Play(BeatmapTemplate song, BaseLiveOpsEventTemplate? forEvent, int points)
    {
        var (client, root) = (Session<IMorvicClient>(), song.Root);
        client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(
            root) { song = song, uniqueId = Guid.NewGuid().ToString(), associatedLiveOpsEvent = forEvent });
        client.Execute(new RhythmGameEnded_MorvicAudit(root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = forEvent,
            eventPoints = points, score = new(root) { normalizedScore = 0.97, absoluteScore = 97_000 },
            scoreTypeCounts = [new(root) { scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length }],
        });
    }

    LiveOpsTotaliserEventsFrontEnd FrontEnd => Menus<LiveOpsTotaliserEventsFrontEnd>();
    TotaliserEvent_MainDialog Dialog => Find<TotaliserEvent_MainDialog>();
    int Coins => Session<UserCurrencies>().GetActualValue(Config.GameConfig.CommonCurrencies.SoftCurrency);
    int PointsFor(int stop) => tour.Template.rewards[stop].countRequired;
    int PointsSeen => Session<UserCurrencies>().GetLastSeenValue(tour.PointsCurrency);

    void Open()
    {
        FrontEnd.ShowMainDialog(tour, MainMenuState.Events);
        Until(IsOpen<TotaliserEvent_MainDialog>);
    }

    [Fact]
    public void The_song_list_is_darkened_at_the_bottom_only_while_there_are_more_songs_below()
    {
        Open();
        var page = Dialog.GetInChildren<TotaliserEvent_SongListElement>()!.GetInChildren<ScrollView>()!;
        var dark = page.Object.Find("Below")!.Get<CanvasGroup>()!;
        Assert.Equal(1, dark.Alpha);
        // Less than a page of songs is left, so this key scrolls to the end.
        Until(() => !Session<InteractionLocker>().Locked);
        Strike(Key.PageDown);
        Frames(20);
        Assert.Equal(0, dark.Alpha, 0.01f);
    }

    [Fact]
    public void A_tour_without_a_name_does_not_keep_the_name_of_the_previous_tour()
    {
        Open();
        var header = Dialog.GetInChildren<EventHeaderElement>()!;
        var name = header.GetAllInChildren<TamberText>().First(static label => label.Object.Name == "Name");
        var kind = name.Text;

        header.Setup(new LiveOpsTotaliserEventTemplate(tour.Template.Root) { nameTxt = "Winter nights" });
        Until(() => name.Text == "Winter nights");
        header.Setup(new LiveOpsTotaliserEventTemplate(tour.Template.Root));

        Until(() => name.Text == kind);
    }

    [Fact]
    public void The_tour_icon_disappears_when_a_song_outside_the_tour_is_selected()
    {
        var sign = Menus<VantorFactory>().InstantiateFromPrefab<StreamableImageUI>(Template.Parse("sign", """
            <Template id="sign" size="10 10">
              <TotaliserEvent_PlaySongScreenElement state="#." iconElement="#."/><FlowMultiToggle/>
              <TotaliserEvent_IconElement eventIcon="#."/><StreamableImageUI rawImage="#."/><RawImage/>
            </Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        void Focus(BeatmapTemplate song) =>
            Menus<PlaySongScreenController>().SetSong(song, SongSelectSourceType.SongCollection, playAudio: false);

        Focus(tour.GetPlayableBeatmapAtIndex(0)!);
        Until(() => sign.Texture);
        Focus(Session<UserBeatmaps>().Songs.Select(song => song.template!).First(song => !tour.IsBeatmapActive(song)));
        Assert.False(sign.Texture);
    }

    /// <summary>Home isn't rebuilt behind the tour's dialog or when a tour begins, so it must update the tour icon by itself.</summary>
    [Fact]
    public void The_selected_song_has_the_tour_icon_only_while_it_is_part_of_the_tour()
    {
        var sign = Find<PlaySongScreen>().Object.Find("Song/Words/Kind/OnTour")!;
        var song = tour.GetPlayableBeatmapAtIndex(0)!;
        Menus<PlaySongScreenController>().SetSong(song, SongSelectSourceType.SongCollection, playAudio: false);
        Until(() => sign.Active);
        Set(Config.GameConfig.CommonCurrencies.HardCurrency, 1000);
        Assert.True(FrontEnd.SwapSongViaGem(tour, song));
        Frames(3);
        Assert.False(sign.Active);

        // Each weekend has other songs.
        List<bool> counts = [];
        for (var i = 0; i < 24; i++)
        {
            SkipTime(TimeSpan.FromDays(3.5));
            Menus<ICoroutineRunner>().StartCoroutine(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
            Frames(3);
            counts.Add(Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>()?.IsBeatmapActive(song) == true);
            Assert.Equal(counts[^1], sign.Active);
        }
        Assert.Contains(true, counts);
    }

    /// <summary>A song that counts for the tour can't be retried, but this one is only started to beat a friend's score.</summary>
    [Fact]
    public void A_tour_song_can_be_retried_if_it_was_started_to_beat_the_score_of_a_friend()
    {
        GameSetup? begun = null;
        Session<Signal<GotoRhythmGame_Event>>().Add(way => begun = way.GameSetup);
        var song = tour.GetPlayableBeatmapAtIndex(0)!;
        Menus<SocialScreenController>().ToGame(new(song.Root) { beatmap = song });
        Assert.Equal((song, true), (begun!.BeatMap, begun.CanRetry));
    }

    [Fact]
    public void A_tour_reward_can_be_claimed_as_soon_as_a_played_song_has_earned_enough_points()
    {
        Open();
        Assert.Equal(5, Dialog.GetAllInChildren<TotaliserEvent_SongElement>().Length);
        Dialog.Close();
        Until(() => Dialog.State == ScreenState.Inactive);

        var song = tour.GetPlayableBeatmapAtIndex(1)!;
        // A song of the tour counts for the tour, wherever the song is started.
        Assert.Equal(tour.Template, Session<PlaySetups>().Create(song).AssociatedLiveOpsEvent);
        Play(song, tour.Template, PointsFor(0));
        Assert.Equal(0, PointsSeen);
        FrontEnd.ShowMainDialogRewardFlow(tour, song);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        Assert.Equal(tour.TotaliserProgress.TotalPointsCollected, PointsSeen);
        Until(() => Dialog.GetAllInChildren<TotaliserEvent_SongElement>().Length == 4);

        var before = Coins;
        var stop = Dialog.GetAllInChildren<TotaliserRewardElement>()[0];
        Press(stop.Object, "Press");
        Until(() => Coins == before + FirstPrize);
        Assert.True(stop.GetInChildren<FlowMultiToggle>()!["collected"]);
        Press(stop.Object, "Press");
        EngineFrames.Pass(60);
        Assert.Equal(before + FirstPrize, Coins);
    }

    /// <summary>The coins fly within the tour's dialog.</summary>
    [Fact]
    public void Coins_from_a_tour_song_fill_the_record_boxes_while_the_tour_dialog_is_open()
    {
        var slots = Session<UserCampaignGachaBoxSlots>();
        foreach (var slot in Session<CampaignGachaBoxesSystem>().GetActiveSlots()) slots.Cmd_ResetSlot(slot);
        var song = tour.GetPlayableBeatmapAtIndex(1)!;
        Play(song, tour.Template, PointsFor(0));
        bool Waits() => Session<UserTransactions>().GetUnseenSteps<CampaignGachaBoxSlotTransactionStep>(RewardSource.SongEnd).Any();
        Assert.True(Waits());
        FrontEnd.ShowMainDialogRewardFlow(tour, song);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        Assert.False(Waits());
        Dialog.Close();
        Until(() => Dialog.State == ScreenState.Inactive);
    }

    [Fact]
    public void The_tour_dialog_plays_the_next_song_of_the_tour_when_it_opens()
    {
        FrontEnd.ShowMainDialog(tour, MainMenuState.PlaySong);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        Assert.Equal(tour.GetPlayableBeatmapAtIndex(0)!.Song, Session<AppMusicSelector>().SongTemplate);
    }

    [Fact]
    public void The_song_starts_without_delay_if_no_popup_is_configured_for_the_booster_offer()
    {
        Config.GameConfig.LiveOpsTotaliserEventSettings.boostBundlePopupPrefab = null;
        var goesOn = false;
        FrontEnd.ShowBoostBundle(tour.Template, () => goesOn = true);
        Assert.True(goesOn);
    }

    [Fact]
    public void Boosters_bought_in_the_tour_dialog_are_not_shown_again_at_home()
    {
        Set(tour.PayToSwapSongCurrency, 100);
        // Removes the limit on booster purchases.
        tour.Template.boosterShopMaxPurchases = 0;
        Until(() => Menus<PlaySongScreenController>().Active);
        FrontEnd.ShowMainDialog(tour, MainMenuState.PlaySong);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        FrontEnd.ShowBoostBundle(tour.Template, static () => { });
        Until(IsOpen<TotaliserEvent_BoostBundleDialog>);

        Press(Find<TotaliserEvent_BoostBundleDialog>().Object, "Buy");

        Until(() => tour.NumberBoostersLeft > 0);
        Until(() => !Session<UserTransactions>().GetAllUnseenSteps().Any(step => step.Source == RewardSource.TotaliserEventBoosterShop));
        Until(IsOpen<TotaliserEvent_MainDialog>);
    }

    /// <summary>The callback passed with the offer runs when the offer has closed, and checks whether the coins have landed.</summary>
    [Fact]
    public void The_booster_offer_closes_only_after_the_coins_bought_with_it_have_reached_the_counter()
    {
        Set(tour.PayToSwapSongCurrency, 100);
        tour.Template.boosterShopRewards =
        [
            .. tour.Template.boosterShopRewards,
            new CurrencyRewardTemplate(Config.GameConfig.Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 100 },
        ];
        FrontEnd.ShowMainDialog(tour, MainMenuState.PlaySong);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        bool? hasLanded = null;
        FrontEnd.ShowBoostBundle(tour.Template, () => hasLanded = !Menus<FlyingCurrencies>().AnimatingCurrencies);
        Until(IsOpen<TotaliserEvent_BoostBundleDialog>);
        Press(Find<TotaliserEvent_BoostBundleDialog>().Object, "Buy");
        Until(() => Menus<FlyingCurrencies>().AnimatingCurrencies);
        Until(() => hasLanded != null);
        Assert.True(hasLanded);
        // The tour's dialog shows the new boosters, so no other message announces them.
        Frames(30);
        Assert.Null(FindOpen<ToasterScreen>());
    }

    [Fact]
    public void A_news_story_can_open_the_tour()
    {
        var story = Menus<VantorFactory>().InstantiateFromPrefab<LiveopsNewsFeedSectionElement>(
            Assets.Load<Template>("screens/news/button")!.Original, Session<GameCanvas>().TopLayer.Object)!;
        story.SetupForContent(
            new ActionButtonNewsFeedStoryContent(Config.GameConfig.Root) { action = "GotoEvents_Totaliser" }, static () => { });
        story.GetInChildren<UIButton>()!.OnTapped();
        Until(IsOpen<TotaliserEvent_MainDialog>);
        Assert.Equal(MainMenuModel.Tab.Events, Menus<MainMenuModel>().ActiveTab);
    }

    /// <summary>
    /// The player had opened the tour's dialog from home earlier. Now it must start the next song instead of returning home.
    /// </summary>
    [Fact]
    public void The_next_tour_song_can_be_started_from_the_tour_dialog_after_a_tour_song()
    {
        FrontEnd.ShowMainDialog(tour, MainMenuState.PlaySong);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        Dialog.Close();
        Until(() => Dialog.State == ScreenState.Inactive);
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Events));
        Until(IsOpen<EventsScreen>);
        var song = tour.GetPlayableBeatmapAtIndex(1)!;
        Play(song, tour.Template, PointsFor(0));
        FrontEnd.ShowMainDialogRewardFlow(tour, song);
        Until(IsOpen<TotaliserEvent_MainDialog>);

        var frontEnd = Menus<LiveOpsEventsFrontEnd>();
        FrontEnd.EventSongSelected(tour, tour.GetPlayableBeatmapAtIndex(0)!);
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext
            && !Session<InteractionLocker>().Locked);
        Assert.True(frontEnd.IsLastPlayedEvent(tour));
    }

    /// <summary>The popups wait until the tour's dialog has closed. They must not appear if it closes because a song starts.</summary>
    [Fact]
    public void A_song_of_the_tour_starts_even_if_popups_are_waiting_at_home()
    {
        FrontEnd.ShowMainDialog(tour, MainMenuState.PlaySong);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        var rewards = Session<IRewardSystem>();
        foreach (var icon in Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons[^2..])
            rewards.AddRewardFromTemplate(
                new ProfileIconRewardTemplate(icon.Root) { profileIcon = icon }, rewards.CreateTransaction(RewardSource.ClaimableReward),
                null).Complete();
        Menus<HomePopups>().ShowIfNotAlready();
        FrontEnd.EventSongSelected(tour, tour.GetPlayableBeatmapAtIndex(0)!);
        UntilPlaying();
    }

    [Fact]
    public void A_tour_song_counts_for_the_tour_even_if_it_starts_directly_after_another_song()
    {
        var song = tour.GetPlayableBeatmapAtIndex(1)!;
        var other = Session<UserBeatmaps>().Songs.First(
            owned => Session<PlaySetups>().Create(owned.template!).AssociatedLiveOpsEvent == null).template!;
        Session<Signal<GotoRhythmGame_Event>>().Dispatch(new(Session<PlaySetups>().Create(other)));
        UntilPlaying();
        var play = DiSceneContext.Current!;
        Session<ShufflePlayModel>().NextBeatmaps.Insert(0, Session<UserBeatmaps>().GetOwnedBeatmap(song)!);
        play.Container.Resolve<NextPlay>()!.Start();
        // The player's first harder song opens a lesson.
        DifficultyScoringExplainedDialog? FindLesson() =>
            Session<GameCanvas>().Screens.OfType<DifficultyScoringExplainedDialog>().FirstOrDefault();
        Until(() => FindLesson() is { } lesson && lesson.CanClose());
        FindLesson()!.Close();
        Until(() => DiSceneContext.Current is { } next && next && next != play && next != Session<ContextHolder>().FrontendContext);
        var setup = DiSceneContext.Current!.Container.Resolve<GameSetup>()!;
        Assert.Equal((song, tour.Template), (setup.BeatMap, setup.AssociatedLiveOpsEvent));
    }

    [Theory]
    [InlineData(MainMenuState.Events, eMenuAudioSubFlowState.LiveOpsTotaliserScreen)]
    [InlineData(MainMenuState.PlaySong, eMenuAudioSubFlowState.PlayTab)]
    public void The_music_of_the_tour_starts_after_a_tour_song_unless_the_player_goes_home(MainMenuState tab, eMenuAudioSubFlowState sound)
    {
        Open();
        FrontEnd.EventSongSelected(tour, tour.GetPlayableBeatmapAtIndex(0)!);
        UntilPlaying();
        List<eMenuAudioSubFlowState> heard = [];
        Session<Signal<KestrineAudioStateMenuSubFlowChangedEvent>>()
            .Add(_ => heard.Add(Session<KestrineAudioState>().GetCurrentSubflowState()));

        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true, StartingState: tab));

        Until(() => heard.Count > 0);
        Assert.Equal(sound, heard[0]);
    }

    void UntilPlaying()
    {
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext
            && !Session<InteractionLocker>().Locked);
    }

    /// <summary>When the tour ends, all open dialogs close, and the player gets the rewards that were reached.</summary>
    [Theory, InlineData("nothing"), InlineData("nothing for two days"), InlineData("tour"), InlineData("swap"), InlineData("refresh"),
        InlineData("play")]
    public void A_tour_that_ends_during_the_session_gives_the_player_all_reached_rewards(string open)
    {
        Play(tour.GetPlayableBeatmapAtIndex(1)!, tour.Template, PointsFor(0));
        var song = tour.GetPlayableBeatmapAtIndex(0)!;
        if (open is not ("nothing" or "nothing for two days" or "play")) Open();
        if (open == "swap")
        {
            Press(Dialog.GetAllInChildren<TotaliserEvent_SongElement>()[0].Object, "Swap");
            Until(IsOpen<TotaliserEvent_SwapSongDialog>);
        }
        if (open == "refresh")
        {
            Press(Dialog.Object, "Refresh");
            // The tour ends while the dialog is opening.
            Until(() => Find<TotaliserEvent_RefreshSongsConfirmationDlg>() is { State: ScreenState.TransitioningIn });
        }
        Time.UtcNow = open == "nothing for two days" ? saturday.AddDays(2) : tour.EventEndTime.AddSeconds(2);
        if (open == "play") Play(song, tour.Template, 20);
        var before = Coins;
        Until(() =>
        {
            if (IsOpen<TotaliserEvent_EndedDialog>()) return true;
            if (!Session<GameCanvas>().ShowingDialogs)
                Menus<ICoroutineRunner>().StartCoroutine(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
            return false;
        });
        Until(() => Session<GameCanvas>().Screens.OfType<UIDialog>()
            .All(static dialog => dialog is TotaliserEvent_EndedDialog || dialog.State == ScreenState.Inactive));
        Press(Find<TotaliserEvent_EndedDialog>().Object, "Claim");
        Until(() => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>() == null);
        Assert.Equal(before + FirstPrize, Coins);
    }

    /// <summary>
    /// The tour's last reward is a song. The dialog already shows what replaces it, so the replacement needn't be explained when it is
    /// claimed.
    /// </summary>
    [Fact]
    public void A_tour_shows_what_replaces_its_song_reward_if_the_player_owns_all_songs()
    {
        var last = tour.Template.rewards.Length - 1;
        Open();
        Assert.Equal(tour.Template.rewards[last].reward, Step().Reward);
        Dialog.Close();
        Until(() => Dialog.State == ScreenState.Inactive);
        foreach (var song in Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList())
            Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.VinylRecordBox, null, null);
        Open();
        Press(Step().Object, "Press");
        Assert.StartsWith("Instead of a song", Dialog.GetInChildren<RewardDetailsPopup>(true)!.GetInChildren<TamberText>(true)!.Text);
        Dialog.Close();
        Until(() => Dialog.State == ScreenState.Inactive);
        Play(tour.GetPlayableBeatmapAtIndex(1)!, tour.Template, PointsFor(last));

        Open();
        Assert.Equal(Config.GameConfig.StarMilestoneConfig.VenueGachaBoxFallbackBox, (Step().Reward as GachaBoxRewardTemplate)?.GachaBox);
        Press(Step().Object, "Press");
        var isTold = false;
        Until(() =>
        {
            isTold |= IsOpen<ReplacementRewardDialog>();
            return IsOpen<OpenCaseFlow>();
        });
        Assert.False(isTold);

        TotaliserRewardElement Step() =>
            Dialog.GetAllInChildren<TotaliserRewardElement>().First(step => step.RewardIndex == last);
    }

    /// <summary>The player first finishes opening the box. Then the tour gives the other rewards that were reached.</summary>
    [Fact]
    public void A_tour_can_end_while_its_reward_is_being_shown()
    {
        Play(tour.GetPlayableBeatmapAtIndex(1)!, tour.Template, PointsFor(2));
        Open();
        var before = Coins;
        Press(Dialog.GetAllInChildren<TotaliserRewardElement>()[2].Object, "Press");
        Until(IsOpen<OpenCaseFlow>);
        Time.UtcNow = tour.EventEndTime.AddSeconds(2);
        Until(() => Find<TotaliserEvent_MainDialog>().State == ScreenState.Inactive);
        Frames(60);
        Assert.True(IsOpen<OpenCaseFlow>());
        Until(() =>
        {
            if (IsOpen<OpenCaseFlow>()) foreach (var button in Find<OpenCaseFlow>().Object.GetAllInChildren<UIButton>()) button.OnTapped();
            if (!Session<GameCanvas>().ShowingDialogs)
                Menus<ICoroutineRunner>().StartCoroutine(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
            return IsOpen<TotaliserEvent_EndedDialog>();
        });
        Press(Find<TotaliserEvent_EndedDialog>().Object, "Claim");
        Until(() => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>() == null);
        Assert.True(Coins >= before + FirstPrize);
        Assert.False(Session<InteractionLocker>().Locked);
    }

    [Theory, InlineData("Gems"), InlineData("Continue")]
    public void The_result_animations_pause_until_the_player_answers_the_offer_of_more_points(string answer)
    {
        Set(tour.PayToSwapSongCurrency, 100);
        var addon = ShowChainedResults(points: 110);
        var (chain, locker) = (addon.Get<FlowChain>()!, Session<InteractionLocker>());
        locker.BeginLock("results");
        chain.Play();
        Until(() => !locker.Locked);
        Assert.True(chain.IsPlaying);

        Press(addon.Object, answer);
        Until(() => !chain.IsPlaying);
        Assert.True(locker.Locked);
        Assert.Equal(answer == "Gems", Session<UserCurrencies>().GetActualValue(tour.PayToSwapSongCurrency) < 100);
    }

    /// <summary>The offer doubles the points of the play. The tour's next reward needs 250 points.</summary>
    [Theory]
    [InlineData(100, true, false)]
    [InlineData(100, false, false)]
    [InlineData(130, true, true)]
    [InlineData(130, false, true)]
    public void A_tour_that_has_ended_sells_extra_points_only_if_they_reach_the_next_reward(int points, bool endsBefore, bool isOffered)
    {
        if (endsBefore) tour.Data.endTime = Time.UtcNow.AddMinutes(-1);
        var offer = ShowChainedResults(points).Object.Find("Gems")!;
        Assert.Equal(isOffered || !endsBefore, offer.Active);
        tour.Data.endTime = Time.UtcNow.AddMinutes(-1);
        Engine.Frame();
        Assert.Equal(isOffered, offer.Active);
    }

    TotaliserEvent_ResultsAddon ShowChainedResults(int points)
    {
        Open();
        var song = tour.GetPlayableBeatmapAtIndex(1)!;
        var setup = Session<PlaySetups>().Create(song);
        Play(song, tour.Template, points);
        var addon = Menus<VantorFactory>().InstantiateFromPrefab<TotaliserEvent_ResultsAddon>(Template.Parse("chained", """
            <Template id="chained" size="10 10">
              <TotaliserEvent_ResultsAddon infoElement="#." tilePtsTxt="#." difficultyPtsTxt="#." boosterPtsTxt="#." boostByAdTxt="#."
                boostByGemTxt="#." boostByAdBtn="#Ad" boostByGemBtn="#Gems" continueBtn="#Continue"
                boosterToggle="#Booster" getExtraPointsToggle="#Offer" waitProxy="#Wait"/>
              <TotaliserEvent_InfoElement/><TamberText/><FlowChain steps="#Booster #Offer"/>
              <ToggleProxyChainStep id="Booster" StepToToggle="#Long"/><WaitChainStep id="Long" WaitDuration="1000"/>
              <ToggleProxyChainStep id="Offer" StepToToggle="#Wait"/><CoroutineChainStep id="Wait"/>
              <Use template="controls/text_button" name="Ad"/><Use template="controls/text_button" name="Gems"/>
              <Use template="controls/text_button" name="Continue"/>
            </Template>
            """).Original, Dialog.Object)!;
        addon.Setup(null!, new(new()
        {
            GameSetup = setup, Beatmap = song, ResultType = SongResultType.TotallyComplete, ScoreTypeCounts = new(),
            InteractionTypeCounts = new(), ScoreForInteractions = 0, ScoreForStages = 0, AbsoluteMaxScoreForStages = 0,
            CheckpointReached = 5, CheckpointsEarned = 5, MaxStreak = 1, MaxStreakMultiplier = 1,
        }) { Score = new(song.Root), Transaction = FrontEnd.FindUnseenPoints()[0].ParentTransaction });
        return addon;
    }

    [Fact]
    public void The_reward_animation_contains_only_steps_that_have_something_to_show()
    {
        Open();
        var gains = Menus<VantorFactory>().InstantiateFromPrefab<TotaliserEvent_MainDialog_RewardSeq>(Template.Parse("chained", """
            <Template id="chained" size="10 10">
              <TotaliserEvent_MainDialog_RewardSeq postResultsChainWithRewards="#All" allSteps="#All"
                totaliserPtsGroup="#Points" totaliserPtsStep="#Points" seasonPtRewardsGroup="#Season" seasonPtRewardsStep="#Season"/>
              <ParallelChainStep id="All"/><CoroutineChainStep id="Points"/><CoroutineChainStep id="Season"/>
            </Template>
            """).Original, Dialog.Object)!;
        var all = gains.Get<ParallelChainStep>()!;
        Play(tour.GetPlayableBeatmapAtIndex(1)!, tour.Template, PointsFor(0));
        gains.StartRoutine(gains.PlayPostSongRewardFlow(tour));
        Assert.Single(all.Steps);
        Until(() => !all.IsActive);
        Assert.Equal(tour.TotaliserProgress.TotalPointsCollected, PointsSeen);

        gains.StartRoutine(gains.PlayPostSongRewardFlow(tour));
        Assert.Empty(all.Steps);
    }

    [Fact]
    public void A_player_without_a_booster_can_buy_more_points_after_the_song()
    {
        Set(tour.PayToSwapSongCurrency, 100);
        Menus<LiveOpsEventsFrontEnd>().StartRhythmGameForEvent(tour, tour.GetPlayableBeatmapAtIndex(0)!, fromHomeScreen: false);
        UntilPlaying();
        var play = DiSceneContext.Current!.Container;
        Bot bot = new(play);
        Until(() =>
        {
            bot.Play();
            return play.Resolve<RhythmGameTotaliserEventTilesSystem>()!.Points > 0;
        });
        bot.Controller.SkipToEndOfSong();
        UIButton? more = null;
        Until(() =>
        {
            more = SceneObject.FindAll<SongResultsScreen>().SelectMany(
                static screen => screen.GetAllInChildren<UIButton>()).FirstOrDefault(static button => button.Name == "MorePoints");
            return more != null && Finger.IsInReach(more);
        });
        // A tap as soon as the button appears buys nothing: the player wanted to continue, and hasn't noticed the price yet.
        Input.Inject(0, TouchPhase.Began, Finger.MiddleOf(more!));
        Frames(2);
        Input.Inject(0, TouchPhase.Ended, Finger.MiddleOf(more!));
        Frames(2);
        Assert.Equal(100, Session<UserCurrencies>().GetActualValue(tour.PayToSwapSongCurrency));
        var points = Session<UserCurrencies>().GetActualValue(tour.PointsCurrency);
        // The first key press only focuses the continue button. The second one moves the focus to the button with the price.
        Strike(Key.Left);
        Strike(Key.Left);
        Strike(Key.Enter);
        Assert.Equal(
            100 - Config.GameConfig.LiveOpsTotaliserEventSettings.gemPointsBoostCost,
            Session<UserCurrencies>().GetActualValue(tour.PayToSwapSongCurrency));
        Assert.True(Session<UserCurrencies>().GetActualValue(tour.PointsCurrency) > points);
        Assert.False(more!.Object.Active);

        // Points that were added to the total during the animation aren't added again at its end.
        var addon = SceneObject.FindAll<TotaliserEvent_ResultsAddon>().Single();
        var progress = addon.Object.GetInParents<SongResultsScreen>(true)!.GetInChildren<TotaliserRewardElement>(true)!
            .GetAllInChildren<TamberText>().Single(static text => text.Name == "Progress");
        int Shown() => int.Parse(string.Concat(progress.Text.TakeWhile(char.IsDigit)));
        Assert.Equal(points, Shown());
        addon.FlowMotion_AddBoostedPoints(new(null, new FlowMotionStep { Duration = 0.1f }, 0));
        var start = Time.Now;
        Until(() => Time.Now > start + 0.2);
        Assert.Equal(Session<UserCurrencies>().GetActualValue(tour.PointsCurrency), Shown());
        Until(() => Time.Now > start + 2);
        Assert.Equal(Session<UserCurrencies>().GetActualValue(tour.PointsCurrency), Shown());
        Strike(Key.Enter);
        Assert.Equal(ScreenState.TransitioningOut, SceneObject.FindAll<SongResultsScreen>().Single().State);
    }

    /// <summary>If the notes are created again, the same notes must be event tiles.</summary>
    [Fact]
    public void A_tour_song_uses_an_owned_booster_and_always_has_the_same_event_tiles()
    {
        var settings = Config.GameConfig.LiveOpsTotaliserEventSettings;
        Set(settings.boostersCurrency, 1);
        Menus<LiveOpsEventsFrontEnd>().StartRhythmGameForEvent(tour, tour.GetPlayableBeatmapAtIndex(0)!, fromHomeScreen: false);
        UntilPlaying();
        var play = DiSceneContext.Current!.Container;
        Assert.Equal(settings.boosterPointsMultiplier, play.Resolve<RhythmGameTotaliserEventTilesSystem>()!.ActiveBoosterMultiplier);
        var tiles = FindTiles();
        Assert.NotEmpty(tiles);
        play.Resolve<GameInteractionController>()!.CreateInteractions();
        Assert.Equal(tiles, FindTiles());

        int[] FindTiles() => [.. play.Resolve<GameInteractionController>()!.Interactions
            .Where(static note => note.IsTotaliserEventTile).Select(static note => note.Info.Id)];
    }

    [Fact]
    public void The_tour_counter_at_home_never_exceeds_the_collected_points_after_several_songs()
    {
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Events);
        Until(IsOpen<EventsScreen>);
        for (var i = 0; i < 2; i++) Play(tour.GetPlayableBeatmapAtIndex(0)!, tour.Template, 60);
        var (points, most) = (tour.TotaliserProgress.TotalPointsCollected, 0);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(() =>
        {
            CloseHomePopup();
            var counter = Find<PlaySongScreen>().GetInChildren<TotaliserEvent_CurrencyTotaliser>();
            if (counter) most = Math.Max(most, counter.Value);
            return PointsSeen == points && IsHome();
        });
        Assert.Equal(points, most);
    }

    /// <summary>Another event also begins at midnight.</summary>
    [Fact]
    public void The_tour_songs_change_at_midnight_while_the_player_is_at_home()
    {
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Events);
        Until(IsOpen<EventsScreen>);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(() =>
        {
            CloseHomePopup();
            return IsHome() && Find<PlaySongScreen>().GetInChildren<TotaliserEvent_PlaySongScreenWidget>();
        });
        Time.UtcNow = saturday.Date.AddDays(1).AddSeconds(2);
        Until(() => tour.NextRefreshTime > Time.UtcNow || loggedErrors.Count > 0);
    }

    /// <summary>
    /// Plays for the tour fill record boxes, too. A bought hard gate pass applies to any song that the player starts next.
    /// </summary>
    [Fact]
    public void A_tour_song_cannot_start_while_all_record_boxes_are_full()
    {
        Config.GameConfig.Config.HardGateEnabled = true;
        HardGateConfig.SellPass(Session<DiContainer>());
        Set(Config.GameConfig.LiveOpsTotaliserEventSettings.boostersCurrency, 1);
        var gems = Config.GameConfig.CommonCurrencies.HardCurrency!;
        GiveUnseen(gems, 50);
        Open();
        FrontEnd.EventSongSelected(tour, tour.GetPlayableBeatmapAtIndex(0)!);
        // No booster is used yet, so its animation isn't shown.
        Assert.DoesNotContain("totaliserBoostAnim", Session<InteractionLocker>().Debug_GetLockIds);
        Until(IsOpen<CampaignBoxesFullHardGateDialog>);
        Assert.False(Menus<LiveOpsEventsFrontEnd>().IsLastPlayedEvent(tour));
        var gate = Find<CampaignBoxesFullHardGateDialog>();
        Press(gate.Object, "Buy");
        Until(() => gate.State == ScreenState.Inactive);
        Frames(2);
        Assert.True(Session<Rules.Boxes.HardGates>().HasActiveHardGatePassNow());
        Assert.False(Menus<LiveOpsEventsFrontEnd>().IsLastPlayedEvent(tour));
        // The counter doesn't include gems that haven't been shown to the player yet.
        Assert.Equal(
            Session<UserCurrencies>().GetActualValue(gems) - 50, Find<CurrencyHUD>().GetFirstTotalizerElement(gems)!.Value);
    }

    [Fact]
    public void Players_cannot_pay_to_change_tour_songs_that_are_outdated_or_have_no_alternatives()
    {
        Set(tour.PayToSwapSongCurrency, 100);
        Open();
        void Ask(string button) => Press(Dialog.Object, button);
        Ask("Swap");
        Until(IsOpen<TotaliserEvent_SwapSongDialog>);
        Time.UtcNow = tour.NextRefreshTime.AddMinutes(1);
        Until(() => Find<TotaliserEvent_SwapSongDialog>().State == ScreenState.Inactive);
        Ask("Refresh");
        Until(IsOpen<TotaliserEvent_RefreshSongsConfirmationDlg>);
        Time.UtcNow = tour.NextRefreshTime.AddMinutes(1);
        Until(() => Find<TotaliserEvent_RefreshSongsConfirmationDlg>().State == ScreenState.Inactive);

        tour.Template.songSelectionCriteria!.numSongs = 100;
        Session<IMorvicClient>().Execute(
            new LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit(tour.Template.Root) { game = tour.Template });
        Assert.False(tour.FreeToRefreshSongs);
        Assert.False(FrontEnd.PayToRefreshSongs(tour));
        Assert.False(FrontEnd.SwapSongViaGem(tour, tour.GetPlayableBeatmapAtIndex(0)!));
        Dialog.Close();
        Until(() => Dialog.State == ScreenState.Inactive);
        Open();
        Assert.DoesNotContain(Dialog.GetAllInChildren<UIButton>(),
            static button => button.Name is "Swap" or "Refresh" && button.Object.ActiveInHierarchy);
        Assert.Equal(100, Session<UserCurrencies>().GetActualValue(tour.PayToSwapSongCurrency));
    }

    [Fact]
    public void The_tour_songs_change_only_at_their_scheduled_time()
    {
        Open();
        var (first, due) = (tour.GetPlayableBeatmaps(), tour.NextRefreshTime);
        Time.UtcNow = due.AddMinutes(1);
        Until(() => tour.NextRefreshTime > due);
        Assert.NotSame(first, tour.GetPlayableBeatmaps());
        Assert.False(FrontEnd.TryRefreshSongsIfRequired(tour, ignoreUILocks: true, ignoreDialogs: true));

        // Without a refresh time, the old songs stay, and the player isn't told to wait.
        tour.Template.refreshDuration = TimeSpan.Zero;
        (first, due) = (tour.GetPlayableBeatmaps(), tour.NextRefreshTime);
        Time.UtcNow = due.AddMinutes(1);
        EngineFrames.Pass(30);
        Assert.Same(first, tour.GetPlayableBeatmaps());
        Assert.False(IsToldToWait());
    }

    /// <summary>Home checks the tour regularly, even behind the loading screen of a song.</summary>
    [Fact]
    public void New_tour_songs_that_are_due_during_a_play_appear_only_after_that_play()
    {
        var due = tour.NextRefreshTime;
        FrontEnd.EventSongSelected(tour, tour.GetPlayableBeatmapAtIndex(0)!);
        Time.UtcNow = due.AddMinutes(1);
        Engine.Frame();
        Assert.False(FrontEnd.TryRefreshSongsIfRequired(tour, ignoreUILocks: true, ignoreDialogs: false));
        UntilPlaying();
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true, StartingState: MainMenuState.PlaySong));
        Until(() => tour.NextRefreshTime > due);
    }

    /// <summary>An early refresh restarts the whole wait for new songs, so the player must know about that beforehand.</summary>
    [Fact]
    public void The_refresh_dialog_says_that_the_wait_for_new_songs_starts_over()
    {
        Open();
        Assert.True(IsToldToWait());
        var due = tour.NextRefreshTime;
        Press(Find<TotaliserEvent_RefreshSongsConfirmationDlg>().Object, "Refresh");
        Until(() => tour.NextRefreshTime > due);
    }

    bool IsToldToWait()
    {
        Press(Dialog.Object, "Refresh");
        Until(IsOpen<TotaliserEvent_RefreshSongsConfirmationDlg>);
        return Find<TotaliserEvent_RefreshSongsConfirmationDlg>().GetAllInChildren<Graphic>()
            .Any(static part => part.Name is "Warning" or "Wait" && part.Object.ActiveInHierarchy);
    }

    [Fact]
    public void The_song_that_was_just_played_is_listed_first_below_the_heading()
    {
        FrontEnd.ShowMainDialog(tour, MainMenuState.Events);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        var list = Dialog.GetInChildren<TotaliserEvent_SongListElement>(true)!;
        var rows = list.GetInChildren<TotaliserEvent_SongElement>(true)!.Object.Parent!;
        var heading = new SceneObject("Heading", rows) { SiblingIndex = 0 };
        list.AddLastPlayedSongAndAnimateOut(tour.GetPlayableBeatmapAtIndex(0)!);
        Assert.Equal([heading, list.LastPlayedSongElement!.Object], rows.Children.Where(static row => row.Active).Take(2));
    }

    [Fact]
    public void The_other_songs_move_up_smoothly_when_the_played_song_disappears()
    {
        var song = tour.GetPlayableBeatmapAtIndex(0)!;
        Play(song, tour.Template, 20);
        FrontEnd.ShowMainDialogRewardFlow(tour, song);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        var list = Dialog.GetInChildren<TotaliserEvent_SongListElement>()!;
        var played = list.LastPlayedSongElement!;
        var next = list.GetAllInChildren<TotaliserEvent_SongElement>().First(row => row != played).Rect;
        List<float> places = [next.ScreenArea.Y];
        for (var left = 3; left > 0; left -= played ? 0 : 1)
        {
            Engine.Frame();
            places.Add(next.ScreenArea.Y);
        }
        Assert.True(places[^1] > places[0] + next.Height);
        Assert.True(places.Zip(places.Skip(1), static (a, b) => b - a).Max() < next.Height / 2, string.Join(" ", places));
    }

    /// <summary>The played song disappears before the list says that no songs are left, and doesn't return with the new songs.</summary>
    [Fact]
    public void A_played_tour_song_disappears_from_the_list_even_if_it_was_the_last_one()
    {
        tour.Template.songSelectionCriteria!.numSongs = 1;
        Session<IMorvicClient>().Execute(
            new LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit(tour.Template.Root) { game = tour.Template });
        var song = tour.GetPlayableBeatmapAtIndex(0)!;
        Play(song, tour.Template, 20);
        Assert.Equal(0, tour.NumPlayableBeatmaps);
        FrontEnd.ShowMainDialogRewardFlow(tour, song);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        var list = Dialog.GetInChildren<TotaliserEvent_SongListElement>()!;
        var played = list.LastPlayedSongElement!;
        Until(() =>
        {
            Assert.True(!played || played.Object.ActiveInHierarchy);
            return !played;
        });
        Assert.True(list.Get<FlowMultiToggle>()!["noSongs"]);

        Time.UtcNow = tour.NextRefreshTime.AddMinutes(1);
        Until(() => tour.NumPlayableBeatmaps > 0);
        Frames(2);
        Assert.Single(Dialog.GetAllInChildren<TotaliserEvent_SongElement>());
    }
}
