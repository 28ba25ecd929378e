using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Model.App;
using Kestrine.Model.Commands;
using Kestrine.Model.Languages;
using Kestrine.Model.Play;
using Kestrine.Model.Requirements;
using Kestrine.Model.Tutorials;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Conditions;
using Kestrine.Rules.Player;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Tutorials;
using Vantor;
using static Kestrine.Model.Tutorials.FtueTriggerEventType;

namespace Kestrine.Screens.Tests;

public sealed class TutorialTests : MenusTest
{
    static readonly RequirementTemplate Never = new()
    {
        id = "never", requirements = [new RequireFtueFlag { Flag = new FtueFlag { id = 999 }, Value = true }],
    };

    static FtueCounter Counter { get; } = new() { id = 77, idLabel = "lessons" };

    int Count => Session<UserFtueCounters>().GetCount(Counter);

    static ModifyFtueCounterAction Add(int amount) => new() { Counter = Counter, ValueDelta = amount };

    static FtueTriggerTemplate On(FtueTriggerEventType moment, int priority, params BaseActionTemplate[] actions) =>
        new() { trigger = moment, priority = priority, actions = actions, idLabel = $"{moment} {priority}" };

    /// <summary>Dispatches an event for which only these triggers are registered, and returns its result.</summary>
    FtueTriggerEvent.Result Fire(FtueTriggerEvent evt, params FtueTriggerTemplate[] triggers)
    {
        Signal<FtueTriggerEvent> signal = new();
        _ = new FtueTriggersSystem(
            new GameConfig { FtueTriggers = triggers, FtueConfig = new() },
            Session<Requirements>(),
            Session<ActionsSystem>(),
            Session<UserFtueFlags>(),
            Session<KestrineAppAnalytics>(),
            signal);
        signal.Dispatch(evt);
        return evt.ResultOutput!;
    }

    [Fact]
    public void The_matching_trigger_with_the_highest_priority_runs()
    {
        FtueTriggerEvent moment = new(OnSongSelected, "", true);
        var result = Fire(moment, On(OnSongSelected, 5, Add(100)), On(OnSongSelected, 10, Add(1)));
        Assert.Equal((1, true, true, false), (Count, result.Found, result.ActionComplete, result.ShouldCancelNormalFlow));

        var (first, closed) = (On(OnSongSelected, 9, Add(1)), On(OnSongSelected, 20, Add(1000)));
        (first.continueTriggeringOthers, first.cancelNormalFlow, closed.requirement) = (true, true, Never);
        result = Fire(moment, On(OnSongSelected, 5, Add(1)), first, closed, On(OnFriendAdded, 30, Add(1000)));
        Assert.Equal((3, true), (Count, result.ShouldCancelNormalFlow));

        result = Fire(new(OnSongSelected, "other", true), first);
        Assert.Equal((3, false, true), (Count, result.Found, result.ActionComplete));
        result = Fire(new(OnSongSelected, null, true), closed);
        Assert.Equal((3, false, true), (Count, result.Found, result.ActionComplete));
    }

    [Fact]
    public void Actions_run_one_after_another_until_they_are_cancelled()
    {
        var isComplete = false;
        var request = ActionRequest.FromActions([Add(1), new WaitAction { waitSeconds = 0.2f, lockInteraction = true }, Add(10)]);
        request.OnComplete = () => isComplete = true;
        Session<ActionsSystem>().Run(request);
        Assert.Equal((1, true), (Count, Session<InteractionLocker>().Locked));
        Until(() => isComplete);
        Assert.Equal((11, false), (Count, Session<InteractionLocker>().Locked));

        // Unknown actions are skipped.
        request = ActionRequest.FromActions([new UnknownAction(), new ConditionalAction { requirement = Never, actions = [Add(100)] },
            new WaitAction { waitSeconds = 0.1f }, Add(100)]);
        request.OnComplete = () => Assert.Fail("It was called off.");
        var run = Session<ActionsSystem>().Run(request)!;
        request.CancelRemainingActions();
        Until(() => run.IsDone);
        Assert.Equal(11, Count);
    }

    sealed class UnknownAction : BaseActionTemplate;

    [Fact]
    public void The_loading_screen_stays_until_the_first_song_begins_if_only_one_song_can_be_chosen()
    {
        foreach (var lesson in Config.GameConfig.FtueTriggers)
            if (lesson.trigger == OnBeforeFtueSongSelect) lesson.requirement = Never;
        var songs = Session<UserBeatmaps>().Songs;
        foreach (var song in songs)
            song.template!.availability = song == songs[0] ? BeatmapAvailability.Tutorial : BeatmapAvailability.InCampaign;
        var loading = Session<LoadingScreenController>();
        loading.Show(LoadingScreenType.IntroQuestionnaire, overrideVantorFactory: Session<VantorFactory>());
        Until(() => loading is { Showing: true, Transitioning: false });
        var picture = loading.ActiveLoadingScreen;
        var isOver = false;
        var request = ActionRequest.FromActions([new ShowFtueSelectSongAction(Config.Root)]);
        request.OnComplete = () => isOver = true;
        Session<ActionsSystem>().Run(request);
        Until(() => isOver);
        Assert.Equal((true, picture), (loading.Showing, loading.ActiveLoadingScreen));
    }

    [Fact]
    public void A_replaced_loading_screen_plays_its_closing_animation_when_it_is_used_again()
    {
        var loading = Session<LoadingScreenController>();
        var usual = TimeLeaving();
        Show();
        Routine.Start(loading.SwitchLoadingScreen(LoadingScreenType.Default));
        Until(() => loading.ActiveLoadingScreenType == LoadingScreenType.Default);
        loading.Hide();
        Until(() => !loading.Showing);
        Assert.Equal(usual, TimeLeaving(), tolerance: 0.05);

        void Show()
        {
            loading.Show(LoadingScreenType.IntroQuestionnaire, overrideVantorFactory: Session<VantorFactory>());
            Until(() => loading is { Showing: true, Transitioning: false });
        }

        double TimeLeaving()
        {
            Show();
            var start = Time.Now;
            loading.Hide();
            Until(() => !loading.Showing);
            return Time.Now - start;
        }
    }

    [Fact]
    public void Switching_to_the_home_tab_does_not_hang_if_a_tutorial_keeps_the_home_screen_closed()
    {
        var menus = Menus<MainMenuController>();
        Routine.Start(menus.StartFlow(MainMenuModel.Tab.Shop));
        Until(() => IsOpen<ShopScreen>() && !IsOpen<PlaySongScreen>());
        Session<Signal<FtueTriggerEvent>>().Add(static evt =>
        {
            if (evt.TriggerId == "home") evt.ResultOutput?.ShouldCancelNormalFlow = true;
        });
        var way = Routine.Start(menus.StartFlow(MainMenuModel.Tab.Main));
        Until(() => way.IsDone);
        Assert.False(IsOpen<PlaySongScreen>());
    }

    [Fact]
    public void A_tutorial_bubble_points_at_its_target_and_closes_with_any_button()
    {
        var play = Find<PlaySongScreen>().Object.Find("Play")!;
        // The button that the lesson points at may have been created just before.
        play.Add<FtueTaggableUiElement>(tagged => Session<VantorFactory>().Inject(tagged)).SetElementTag("just-come");
        var isOver = false;
        var request = ActionRequest.FromActions(
        [
            new ShowTutorialPopupAction
            {
                prefab = new() { id = "screens/tutorials/bubble" }, text = new Translation { id = "play" }, pointToUiElement = "just-come",
                onDismissAction = [], pointToTriggerable_id = "",
            },
        ]);
        request.OnComplete = () => isOver = true;
        Session<ActionsSystem>().Run(request);
        TutorialPopupBubbleUi? bubble = null;
        Until(() => (bubble = Session<GameCanvas>().Screens.OfType<TutorialPopupBubbleUi>()
            .FirstOrDefault()) is { State: ScreenState.Active });
        var (shown, target) = (bubble!.Object.Find("Bubble")!.Rect!.ScreenArea, play.Rect!.ScreenArea);
        Assert.True(shown.Min.Y >= target.Max.Y - 1 || shown.Max.Y <= target.Min.Y + 1);
        Assert.InRange(shown.Min.X + shown.Width / 2, target.Min.X, target.Max.X);
        Assert.False(isOver);
        // While the player hesitates, no second bubble appears.
        for (var end = Time.Now + 12; Time.Now < end; Engine.Frame())
            Assert.Single(Session<GameCanvas>().Screens.OfType<TutorialPopupBubbleUi>());
        Press(Session<GameCanvas>().Object, "Like");
        Until(() => isOver && !Session<InteractionLocker>().Locked);
    }

    [Theory]
    [InlineData("Play", 0, false)]
    [InlineData("Title", 1, false)]
    [InlineData("Title", 1, true)]
    public void A_tap_on_the_target_of_a_tutorial_presses_it_and_any_other_tap_runs_the_dismiss_action(
        string tapped, int goesOn, bool hasOwnOrder)
    {
        var home = Find<PlaySongScreen>().Object;
        var lit = home.Find("Play")!;
        if (hasOwnOrder) lit.Add<Canvas>(static own => (own.Order, own.OverridesOrder) = (7, true));
        Session<ActionsSystem>().Run(ActionRequest.FromActions(
        [
            new ShowTutorialPopupAction
            {
                prefab = new() { id = "screens/tutorials/bubble" }, text = new Translation { id = "play" }, pointToUiElement = "play",
                onDismissAction = [Add(1)], pointToTriggerable_id = "",
            },
        ]));
        TutorialPopupBubbleUi? bubble = null;
        Until(() => (bubble = Session<GameCanvas>().Screens.OfType<TutorialPopupBubbleUi>()
            .FirstOrDefault()) is { State: ScreenState.Active } && !Session<InteractionLocker>().Locked);
        var isPlayed = false;
        lit.Get<UIButton>()!.AddListener(() => isPlayed = true);

        var at = home.GetAllInChildren<UIRect>().First(part => part.Object.Name == tapped).ScreenArea.Center;
        Input.Inject(0, TouchPhase.Began, at, Time.Now);
        Engine.Frame();
        Input.Inject(0, TouchPhase.Ended, at, Time.Now);
        Until(() => !bubble);
        Assert.Equal((tapped == "Play", goesOn), (isPlayed, Count));
        Assert.Equal((hasOwnOrder ? 7 : 0, hasOwnOrder), (lit.Get<Canvas>()!.Order, lit.Get<Canvas>()!.OverridesOrder));
    }

    [Fact]
    public void A_target_of_two_consecutive_tutorials_stays_highlighted_until_the_second_closes()
    {
        static ShowTutorialPopupAction Lesson(BaseActionTemplate next) => new()
        {
            prefab = new() { id = "screens/tutorials/bubble" }, text = new Translation { id = "play" }, pointToUiElement = "play",
            onDismissAction = [next], pointToTriggerable_id = "",
        };
        Session<ActionsSystem>().Run(ActionRequest.FromActions([Lesson(Lesson(Add(1)))]));
        var lit = Find<PlaySongScreen>().Object.Find("Play")!;
        for (var i = 0; i < 2; i++)
        {
            TutorialPopupBubbleUi? bubble = null;
            Until(() => (bubble = Session<GameCanvas>().Screens.OfType<TutorialPopupBubbleUi>()
                .FirstOrDefault()) is { State: ScreenState.Active } && !Session<InteractionLocker>().Locked);
            Assert.True(lit.Get<Canvas>()!.OverridesOrder);
            bubble!.Exits[^1].OnTapped();
            Until(() => !bubble);
        }
        Assert.False(lit.Get<Canvas>()!.OverridesOrder);
    }

    [Fact]
    public void A_bubble_shows_the_id_of_a_missing_text()
    {
        Session<ActionsSystem>().Run(ActionRequest.FromActions(
        [
            new ShowTutorialPopupAction(Config.Root)
            {
                prefab = new() { id = "screens/tutorials/bubble" }, text_id = "not-written-yet", onDismissAction = [],
            },
        ]));
        Until(() => SceneObject.FindAll<TutorialPopupBubbleUi>() is [{ State: ScreenState.Active }]);
        Assert.Contains(SceneObject.FindAll<TutorialPopupBubbleUi>()[0].Object.GetAllInChildren<TamberText>(),
            static text => text.Text == "not-written-yet");
    }

    [Fact]
    public void A_tutorial_action_that_continues_without_waiting_still_opens_its_bubble_first()
    {
        int? bubbles = null;
        var request = ActionRequest.FromActions(
        [
            new ShowTutorialPopupAction(Config.Root)
            {
                prefab = new() { id = "screens/tutorials/bubble" }, text_id = "play", continueWithoutWaiting = true,
            },
        ]);
        request.OnComplete = () => bubbles = SceneObject.FindAll<TutorialPopupBubbleUi>().Length;
        Session<ActionsSystem>().Run(request);
        Until(() => bubbles != null);
        Assert.Equal(1, bubbles);
    }

    [Fact]
    public void A_bubble_has_no_arrow_while_its_target_is_hidden()
    {
        Find<PlaySongScreen>().Object.Find("Play")!.Active = false;
        Session<ActionsSystem>().Run(ActionRequest.FromActions(
            [Config.GameConfig.FtueTriggers.First(static lesson => lesson.idLabel == "where-to-play").actions[0]]));
        Until(() => SceneObject.FindAll<TutorialPopupBubbleUi>() is [{ State: ScreenState.Active }]);
        Assert.False(SceneObject.FindAll<TutorialPopupBubbleUi>()[0].Object.Find("Bubble/Arrow")!.Active);
    }

    [Fact]
    public void A_player_who_waits_at_home_gets_a_hint_where_to_play()
    {
        TutorialPopupBubbleUi? hint = null;
        var start = Time.Now;
        Until(
            () => (hint = Session<GameCanvas>().Screens.OfType<TutorialPopupBubbleUi>().FirstOrDefault()) is { State: ScreenState.Active });
        Assert.InRange(Time.Now - start, 8, 12);
        Until(() => !Session<InteractionLocker>().Locked);
        Press(Find<PlaySongScreen>().Object, "Play");
        Until(() => !hint && Find<PlaySongScreen>().State == ScreenState.Inactive);
    }

    [Fact]
    public void The_hint_where_to_play_does_not_block_other_buttons()
    {
        TutorialPopupBubbleUi? hint = null;
        Until(() => (hint = Session<GameCanvas>().Screens.OfType<TutorialPopupBubbleUi>().FirstOrDefault())
            is { State: ScreenState.TransitioningIn });
        Until(() => !Session<InteractionLocker>().Locked);
        Assert.Equal(ScreenState.TransitioningIn, hint!.State);
        Press(Find<PlaySongScreen>().Object, "Like");
        Until(() => !hint);
    }

    /// <summary>The options can also be opened on other tabs, and at home while a play's rewards are still flying.</summary>
    [Theory, InlineData(MainMenuModel.Tab.Shop), InlineData(MainMenuModel.Tab.Main)]
    public void A_tutorial_that_is_due_after_the_options_have_closed_opens_only_at_home(MainMenuModel.Tab tab)
    {
        // So few stars win no reward on the star road, which home would show before the tutorial.
        PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, 0.3);
        if (tab == MainMenuModel.Tab.Main) Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true));
        else Menus<MainMenuController>().Open(tab);
        Frames(3);
        Until(() => Menus<MainMenuModel>().ActiveTab == tab && !Session<InteractionLocker>().Locked);
        Press(Find<CurrencyHUD>().Object, "Gear");
        Until(IsOpen<OptionsDialog>);
        Find<OptionsDialog>().Close();
        Frames(40);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(() => FindOpen<TutorialPopupBubbleUi>());
        Assert.True(IsHome());
    }

    /// <summary>
    /// The player opens a dialog before the medal count screen is due, or while that screen waits for rewards that are still flying.
    /// </summary>
    [Theory, InlineData(5), InlineData(60)]
    public void The_medal_count_screen_never_covers_a_dialog_that_the_player_opened(int frames)
    {
        PlayToEnd(Session<UserBeatmaps>().Songs[0].template!, 0.97);
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true));
        Frames(3);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked);
        Frames(frames);
        Press(Find<CurrencyHUD>().Object, "Gear");
        bool IsShowing() => Find<MedalCountAchievedScreen>() is { State: ScreenState.TransitioningIn };
        for (var i = 0; i < 120; i++)
        {
            Frames(1);
            Assert.False(IsShowing() && Find<OptionsDialog>() is { State: not ScreenState.Inactive });
        }
        if (IsOpen<OptionsDialog>()) Find<OptionsDialog>().Close();
        Until(IsShowing);
    }

    [Fact]
    public void The_medal_count_screen_appears_after_the_next_song_if_it_was_not_shown_before_that_song()
    {
        var song = Session<UserBeatmaps>().Songs[0].template!;
        PlayToEnd(song, 0.97);
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true));
        Frames(3);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked);
        Menus<SongCollectionController>().Show();
        Until(IsOpen<SongCollectionScreen>);
        // Waits until all flying rewards have landed.
        Frames(150);
        Menus<PlaySongScreenController>().ToRhythmGame(song);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Inactive && !Session<InteractionLocker>().Locked);
        PlayToEnd(song, 0.97);
        Session<Signal<GotoMainMenu_Event>>().Dispatch(new(ComingFromSong: true));
        Until(() => Find<MedalCountAchievedScreen>() is { State: ScreenState.TransitioningIn });
    }

    [Fact]
    public void Difficulty_scores_are_explained_before_the_first_harder_song()
    {
        var (client, beatmaps, controller) = (Session<IMorvicClient>(), Session<UserBeatmaps>(), Menus<PlaySongScreenController>());
        var easy = beatmaps.Songs[0].template!;
        for (var play = 0; play < 2; play++)
        {
            client.Execute(new RhythmGameStarted_MorvicAudit(easy.Root) { song = easy, uniqueId = $"play{play}" });
            client.Execute(
                new RhythmGameEnded_MorvicAudit(easy.Root)
                {
                    song = easy, resultType = SongResultType.TotallyComplete, checkpointReached = 5, score = new(easy.Root)
                    {
                        normalizedScore = 0.1, absoluteScore = 10_000,
                    },
                });
        }
        var harder = Config.SongConfig.Beatmaps.First(
            beatmap => beatmap.GetDifficulty()!.idLabel == "medium" && !beatmaps.IsOwned(beatmap));
        beatmaps.SubCmd_UnlockSong(harder, BeatmapRewardSource.VinylRecordBox, null, null);
        DifficultyScoringExplainedDialog? Explained() =>
            Session<GameCanvas>().Screens.OfType<DifficultyScoringExplainedDialog>().FirstOrDefault();
        Session<Signal<FtueTriggerEvent>>().Dispatch(new(OnMainMenuActive));
        for (var end = Time.Now + 1; Time.Now < end; Engine.Frame()) Assert.Null(Explained());

        controller.SetSong(harder, SongSelectSourceType.SongCollection, playAudio: false);
        Until(() => !Session<InteractionLocker>().Locked);
        controller.TryPlaySong();
        Until(() => Explained() is { State: ScreenState.Active } && !Session<InteractionLocker>().Locked);
        string[] worth = [.. Explained()!.GetAllInChildren<TamberText>().Where(text => text.Name == "Score").Select(text => text.Text)];
        Assert.Equal(["100,000", "125,000", "150,000"], worth);
        Press(Explained()!.Object, "Ok");
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext
            && !Session<InteractionLocker>().Locked);
    }

    [Fact]
    public void The_league_can_be_used_as_soon_as_the_player_has_five_stars()
    {
        SceneObject Closed() => Find<LeagueScreen>().Object.Find("Closed")!;
        void OpenLeague()
        {
            Find<MainMenu>().FindTab(MainMenuModel.Tab.Leaderboard)!.IsOn = true;
            Until(IsOpen<LeagueScreen>);
        }

        OpenLeague();
        Assert.Equal((true, "5"), (Closed().Active, Closed().Find("Why/Count")!.Get<TamberText>()!.Text));
        Press(Closed(), "ToSongs");
        Until(IsHome);

        var (client, song) = (Session<IMorvicClient>(), Session<UserBeatmaps>().Songs[0].template!);
        client.Execute(new RhythmGameIntro_MorvicAudit(song.Root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(song.Root) { song = song, uniqueId = "play" });
        client.Execute(new RhythmGameEnded_MorvicAudit(song.Root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, score = new(song.Root)
            {
                normalizedScore = 0.97, absoluteScore = 97_000,
            }, scoreTypeCounts = [new(song.Root)
            {
                scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length,
            }],
        });
        List<FtueTriggerEventType> heard = [];
        Session<Signal<FtueTriggerEvent>>().Add(moment => heard.Add(moment.EventType));
        Session<Signal<FtueTriggerEvent>>().Dispatch(new(OnMainMenuActive));
        var isSeen = false;
        Until(() => (isSeen |= Find<MedalCountAchievedScreen>() is { State: ScreenState.TransitioningIn })
            && Find<MedalCountAchievedScreen>().State == ScreenState.Inactive);
        Assert.Single(heard, OnBeforeMedalMilestoneShown);
        OpenLeague();
        Assert.False(Closed().Active);
    }

    [Theory]
    [InlineData(0.6, false, 2.5, 3.5)]
    [InlineData(0.6, true, 0.3, 1.2)]
    [InlineData(0.97, false, 4, 5.2)]
    public void One_short_medal_count_screen_appears_before_the_record_boxes(double score, bool isTapped, double least, double most)
    {
        var slots = Find<PlaySongScreen>().Object.Find("Boxes/Slots")!;
        var song = Session<UserBeatmaps>().Songs[0].template!;
        bool IsShowing() => Find<MedalCountAchievedScreen>() is { State: ScreenState.TransitioningIn };
        PlayToEnd(song, score);
        Menus<HomePopups>().ShowIfNotAlready(slots.Get<CampaignGachaBoxesElement>()!.ShowRewards(Find<PlaySongScreen>()));
        Until(IsShowing);
        var (start, view) = (Time.Now, Find<MedalCountAchievedScreen>().GetInChildren<ScrollView>()!);
        Frames(2);
        Assert.Equal(0, view.NormalizedPosition.Y, 0.01);
        if (isTapped)
        {
            Input.Inject(0, TouchPhase.Began, new(540, 960));
            Input.Inject(0, TouchPhase.Ended, new(540, 960));
        }
        var (cover, highest) = (Find<MedalCountAchievedScreen>().GetInChildren<MedalCountAchievedSongElement>()!.Object, 0f);
        while (IsShowing())
        {
            highest = Math.Max(highest, cover.LocalPosition.Y);
            Assert.False(slots.ActiveInHierarchy && slots.Parent!.Get<CanvasGroup>()!.Alpha > 0);
            Frames(1);
        }
        Assert.True(highest > 200, "The songs stayed in their box.");
        Assert.InRange(Time.Now - start, least, most);
        Assert.Equal(1, view.NormalizedPosition.Y, 0.01);
        Until(() => slots.ActiveInHierarchy && slots.Parent!.Get<CanvasGroup>()!.Alpha == 1);

        Until(() =>
        {
            Assert.False(IsShowing());
            CloseHomePopup();
            return FindOpen<TutorialPopupBubbleUi>();
        });
        // Only the play with the highest score gives five stars, which unlock the league.
        var league = Find<MainMenu>().FindTab(MainMenuModel.Tab.Leaderboard)!.GetInChildren<MenuTabButtonState>()!;
        Assert.Equal(score < 0.9, league[MenuTabLook.Locked]);
    }

    [Fact]
    public void Tutorials_are_notified_of_opened_boxes_and_free_shop_items()
    {
        List<FtueTriggerEventType> heard = [];
        Session<Signal<FtueTriggerEvent>>().Add(moment => heard.Add(moment.EventType));
        ForceBox("song");
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        var boxes = Menus<CampaignGachaBoxesVisualController>();
        boxes.Unlock(slot);
        SkipTime(TimeSpan.FromDays(1));
        Until(() => heard.Contains(OnCampaignBoxReadyToClaim));
        boxes.Select(slot);
        Until(() =>
        {
            CloseHomePopup();
            return heard.Contains(OnGachaBoxOpeningDialogClosed) && IsHome();
        });

        Find<MainMenu>().FindTab(MainMenuModel.Tab.Shop)!.IsOn = true;
        Until(() => heard.Contains(OnShopMenuActive) && !Session<InteractionLocker>().Locked);
        Press(Find<ShopScreen>().Content.Elements.First(static offer => offer.Offer is { IsFree: true, IsSoldOut: false }).Object, "Take");
        Until(() => heard.Contains(OnAfterFreeShopItemBought));
        FtueTriggerEventType[] inOrder = [OnCampaignBoxStartedOpening, OnCampaignBoxReadyToClaim, OnCampaignBoxClaimed,
            OnGachaBoxOpeningDialogClosed, OnShopMenuActive, OnAfterFreeShopItemBought];
        Assert.Equal(inOrder, heard.Where(inOrder.Contains));
    }

    [Fact]
    public void A_part_of_a_screen_is_hidden_while_its_requirement_is_unmet()
    {
        Signal<FtueStateInvalidatedEvent> changed = new();
        FtueUiElements elements = new(
            new GameConfig
            {
                FtueConfig = new(),
                FtueUiElements = [new FtueUiElementTemplate { abGroups = [], uiElements = ["shop"], showRequirement = Never }],
            }, Session<Requirements>(), Session<UserFtueFlags>(), changed);
        Assert.False(elements.CanShowElementId("shop", true));
        Assert.True(elements.CanShowElementId("songs", true));
        Assert.False(elements.CanShowElementId(null, false));
    }

    [Theory]
    [InlineData(12, "12")]
    [InlineData(0, "")]
    public void A_part_of_a_screen_unlocked_by_medals_shows_how_many_medals_it_needs(int medals, string shown) =>
        Says("FtueMedalRequirementDisplayUi", "medalCountLbl", shown, _ => new()
        {
            requirements = [new RequireTotalMedalScoreMilestone { milestone = new() { requiredTotalMedalScore = medals } }],
        });

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_part_of_a_screen_unlocked_by_a_tutorial_shows_how_many_stars_the_tutorial_needs(bool isItem) =>
        Says("FtueStarRequirementDisplayUi", "starCountLbl", "5", lesson => isItem
            ? new() { requirements = [new SharedRequirement { requirement = lesson }] } : new() { sharedRequirement = lesson });

    void Says(string display, string labelField, string shown, Func<RequirementTemplate, RequirementTemplate> change)
    {
        var league = Config.GameConfig.FtueUiElements.First(static element => element.idLabel == "league");
        var own = league.showRequirement!;
        try
        {
            league.showRequirement = change(own);
            var label = Session<VantorFactory>().InstantiateFromPrefab<TamberText>(Template.Parse("test/count", $"""
                <Template id="test/count"><{display} ftueUiElement="#Tab" {labelField}="#Count"/><Object name="Count"><TamberText/></Object><Object name="Tab"><FtueUiElement elementTag="league"/></Object></Template>
                """).Original, Session<GameCanvas>().TopLayer.Object)!;
            label.SetLocalisedText("?");
            Engine.Frame();
            Assert.Equal(shown, label.Text);
        }
        finally { league.showRequirement = own; }
    }
}
