using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Giving;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Tests;

public sealed class StarRoadTests : MenusTest
{
    StarMilestonesScreen Road => Find<ProfileScreen>().StartMilestoneScreen!;
    bool IsOnRoad() => IsOpen<ProfileScreen>() && Road.Object.Active;

    [Fact]
    public void The_progress_on_the_road_matches_the_number_of_stars()
    {
        var model = Menus<StarMilestonesScreenModel>();
        var stars = Config.GameConfig.StarMilestones.Select(static milestone => milestone.starsRequired).Order().ToList();
        Assert.Equal([0, 1 / (float)stars[1], 1, 5], new[] { 0, 1, stars[1], stars[5] }.Select(model.GetProgressFor));
        Assert.Equal(model.EntryData.Count - 1, model.GetProgressFor(100_000));
    }

    [Fact]
    public void A_venue_can_have_one_background_behind_all_of_its_places()
    {
        var road = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreen>(Template.Parse("road", """
            <Template id="road" extends="screens/journey/star_milestones_screen">
              <StarMilestonesScreenVenueBackgrounds listElement="#Road" venueBackgroundElementPrefab="#Stretch"/>
              <Object name="Stretch" at="bottom" height="10" pivot="0.5 0">
                <StarMilestonesScreenVenueBackgroundElement moveableRectTransform="#."/>
              </Object>
            </Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        Frames(1);
        road.Setup();
        Frames(30);
        var venues = Menus<StarMilestonesScreenModel>().EntryData.FindAll(static entry => entry.Venue != null);
        var list = road.GetInChildren<StarMilestonesScreenListElement>()!;
        road.MoveToMilestone(venues[3].MilestoneGroup);
        Frames(5);
        var backgrounds = road.Object.GetAllInChildren<StarMilestonesScreenVenueBackgroundElement>()
            .Select(static shown => shown.Rect).ToList();
        // The upper background is first in the list. The two meet just below the venue's middle.
        Assert.Equal(2, backgrounds.Count);
        Assert.Equal(backgrounds[0].ScreenArea.Min.Y, backgrounds[1].ScreenArea.Max.Y, tolerance: 1f);
        var place = list.ActiveElements.Single(element => element.Config == venues[3]).Rect.ScreenArea;
        Assert.InRange(backgrounds[0].ScreenArea.Min.Y, place.Min.Y, place.Center.Y);
    }

    [Fact]
    public void A_venue_promises_only_songs_that_the_player_does_not_own()
    {
        var road = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreen>(
            Assets.Load<Template>("screens/journey/star_milestones_screen")!.Original, Find<PlaySongScreen>().Object)!;
        Frames(1);
        var place = Menus<StarMilestonesScreenModel>().EntryData.FindAll(static entry => entry.Venue != null)[2];
        var songs = Session<CampaignSongsSystem>().GetNewBeatmapsUnlockedInVenueEnumerable(place.Venue).ToList();
        var window = Menus<VantorFactory>().InstantiateFromPrefab<VenueElement>(Template.Parse("test/venue", """
            <Template id="test/venue" at="fill"><VenueElement numSongsUnlockedWithVenue="#."/><TamberText/></Template>
            """).Original)!;
        for (var won = 0; won < 2; won++)
        {
            road.Setup();
            Frames(30);
            road.MoveToMilestone(place.MilestoneGroup);
            Frames(5);
            var shown = road.GetInChildren<StarMilestonesScreenListElement>()!.ActiveElements.Single(element => element.Config == place);
            Assert.Equal(
                TamberLang.GetTranslator("milestone-screen-venue-new-songs-available").Bind("numSongs", songs.Count - won).ToString(),
                shown.Object.FindInChildren("Number")!.Get<TamberText>()!.Text);
            window.Setup(place.Venue);
            Assert.Equal(
                TamberLang.GetTranslator("venue-details-num-songs-unlocked").Bind("num", songs.Count - won).ToString(),
                window.Object.Get<TamberText>()!.Text);
            Session<UnlockSongProcess>().Cmd_UnlockSong(songs[won], BeatmapRewardSource.Cheat, null, null);
        }
    }

    [Fact]
    public void The_name_of_a_venue_stays_visible_above_the_tabs_until_the_road_has_scrolled_to_the_next_place()
    {
        const float tabs = 210;
        var road = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreen>(
            Assets.Load<Template>("screens/journey/star_milestones_screen")!.Original, Find<PlaySongScreen>().Object)!;
        Frames(1);
        road.Setup();
        Frames(30);
        var list = road.GetInChildren<StarMilestonesScreenListElement>()!;
        var place = list.Configs.Where(static entry => entry.Venue != null).ElementAt(1);
        foreach (var passed in new[] { 0, 0.2f, 0.9f })
        {
            list.MoveTo(list.GetRest(place.Index + passed));
            Frames(5);
            var plate = list.ActiveElements.Single(element => element.Config == place).Object.FindInChildren("Plate")!.Rect!.ScreenArea;
            Assert.InRange(plate.Min.Y, tabs, plate.Max.Y);
        }
        Assert.Equal(place.Index + 1.5f, list.GetRest(place.Index + 1.5f));
    }

    [Fact]
    public void One_line_behind_the_whole_star_road_can_show_the_players_progress()
    {
        var road = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreen>(Template.Parse("road", """
            <Template id="road" extends="screens/journey/star_milestones_screen">
              <StarMilestonesScreenProgressBar listElement="#Road" progressParentTransform="#Lines" progressBackgroundImage="#Way" progressBarImage="#Light"/>
              <Object name="Lines" at="fill"><Object name="Way" at="fill"/><Object name="Light" at="fill"/></Object>
            </Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        Frames(1);
        road.Setup();
        Frames(30);
        var (model, list) = (Menus<StarMilestonesScreenModel>(), road.GetInChildren<StarMilestonesScreenListElement>()!);
        UIRect FindLine(string name) => road.Object.GetAllInChildren<UIRect>().Single(rect => rect.Object.Name == name);
        var (first, last) = (model.EntryData[0], model.EntryData[^1]);

        road.MoveToMilestone(first.MilestoneGroup);
        model.ShownProgress = 0.5f;
        Frames(5);
        Assert.Equal(FindMiddle(first), FindLine("Light").ScreenArea.Min.Y, tolerance: 1f);
        Assert.Equal((FindMiddle(first) + FindMiddle(model.EntryData[1])) / 2, FindLine("Light").ScreenArea.Max.Y, tolerance: 1f);
        Assert.Equal(FindLine("Lines").ScreenArea.Max.Y, FindLine("Way").ScreenArea.Max.Y, tolerance: 1f);

        road.MoveToMilestone(last.MilestoneGroup);
        model.ShownProgress = last.Index;
        Frames(5);
        Assert.True(FindLine("Light").ScreenArea.Min.Y < FindLine("Lines").ScreenArea.Min.Y);
        foreach (var line in new[] { "Light", "Way" }) Assert.Equal(FindMiddle(last), FindLine(line).ScreenArea.Max.Y, tolerance: 1f);

        float FindMiddle(StarMilestonesListEntryData place) =>
            list.ActiveElements.Single(element => element.Config == place).Rect.ScreenArea.Center.Y;
    }

    [Fact]
    public void A_mark_beside_a_place_on_the_star_road_changes_sides_if_the_place_is_mirrored()
    {
        var place = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreenElement>(Template.Parse("place", """
            <Template id="place" extends="screens/journey/place"><Set on="Mark" at="left" size="104 104" inset="40 0"/></Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        var mark = place.Object.Children.Single(static child => child.Name == "Mark").Rect!;
        Frames(1);
        var left = mark.ScreenArea.Center.X - place.Rect.ScreenArea.Center.X;
        foreach (var flipped in new[] { true, true, false })
        {
            place.SetFlipped(flipped);
            Frames(1);
            Assert.Equal(flipped ? -left : left, mark.ScreenArea.Center.X - place.Rect.ScreenArea.Center.X, tolerance: 0.5f);
        }
    }

    [Fact]
    public void A_template_for_places_on_the_star_road_needs_no_road_images()
    {
        var place = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreenElement>(Template.Parse("place", """
            <Template id="place" size="900 200">
              <StarMilestonesScreenElement reached="#Reached"/>
              <Object name="Reached" at="fill"/>
            </Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        place.Config = Menus<StarMilestonesScreenModel>().EntryData[1];
        Assert.False(place.Object.Children.Single().Active);
    }

    [Fact]
    public void The_progress_line_can_stop_below_a_venue_and_continue_above_it()
    {
        var road = Menus<VantorFactory>().InstantiateFromPrefab<StarMilestonesScreen>(Template.Parse("road", """
            <Template id="road" extends="screens/journey/star_milestones_screen">
              <Set on="Road/Content/Venue" StarMilestonesScreenElement.topOffset="245" StarMilestonesScreenElement.bottomOffset="98"/>
            </Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        Frames(1);
        road.Setup();
        Frames(30);
        var (model, list) = (Menus<StarMilestonesScreenModel>(), road.GetInChildren<StarMilestonesScreenListElement>()!);
        var venue = model.EntryData.FindAll(static entry => entry.Venue != null)[1];
        road.MoveToMilestone(venue.MilestoneGroup);
        Frames(5);
        Assert.Equal(343, list.GetYPositionOfMilestone(venue.MilestoneGroup, ElementYPositionType.Top)
            - list.GetYPositionOfMilestone(venue.MilestoneGroup, ElementYPositionType.Bottom), tolerance: 0.01f);
        var place = list.ActiveElements.Single(element => element.Config == venue);
        var light = place.Object.GetAllInChildren<Vantor.UI.Image>().Single(static image => image.Object.Name == "Lit");
        foreach (var (beyond, lit) in new[] { (-1, 0), (-0.25f, 0.2f), (0, 0.75f), (0.25f, 0.875f), (1f, 1f) })
        {
            model.ShownProgress = venue.Index + beyond;
            place.ShowProgress();
            Assert.Equal(lit, light.FillAmount, tolerance: 0.001f);
        }
    }

    [Fact]
    public void The_road_closes_when_the_player_opens_the_list_of_deluxe_songs_to_earn()
    {
        var (config, road) = (Config.GameConfig, Menus<StarMilestonesScreenController>());
        road.Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        Set(config.CommonCurrencies.StarsCurrency, 600);
        while (!Session<DeluxeBeatmaps>().IsDeluxeFeatureUnlocked())
            road.Give(Session<StarMilestonesSystem>().GetFirstClaimableMilestone(600)!);
        // Sets up a deluxe box that has no songs left and no configured replacement.
        foreach (var song in Session<UserBeatmaps>().Songs) song.HighestGrade = null;
        Session<DeluxeBeatmaps>().Initialise();
        (config.CaseSettings.songRewardReplacements, config.StarMilestoneConfig.VenueGachaBoxFallbackBox) = ([], null);
        var milestone = Session<StarMilestonesSystem>().GetFirstClaimableMilestone(600)!;
        Session<UserStarMilestoneGachaBoxes>().Cmd_GachaBoxClaimed(milestone);
        milestone.reward = new GachaBoxRewardTemplate(config.Root)
        {
            GachaBox = config.GachaBoxTemplates.First(static box => box.TestIsDeluxeBox()),
        };
        Assert.False(road.ClaimMilestones([milestone], null, static () => { }));
        Until(IsOpen<HowToGetDeluxeBeatmapsDialog>);
        Press(Find<HowToGetDeluxeBeatmapsDialog>().Object, "Songs");
        Until(() => IsOpen<SongCollectionScreen>() && Find<ProfileScreen>().State == ScreenState.Inactive);
    }

    [Fact]
    public void A_tap_on_a_future_deluxe_box_explains_how_to_get_deluxe_songs()
    {
        var milestone = Session<UserStarMilestones>().StarMilestones.First(static milestone => milestone.starsRequired > 0);
        milestone.reward = new GachaBoxRewardTemplate(milestone.Root)
        {
            GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.TestIsDeluxeBox()),
        };
        Menus<StarMilestonesScreenController>().Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        Press(Road.Object.GetAllInChildren<StarMilestonesScreenElement>().First(element => element.Milestone == milestone).Object, "Card");
        Until(IsOpen<HowToGetDeluxeBeatmapsDialog>);
    }

    [Fact]
    public void Taps_explain_future_rewards_and_open_the_pages_of_venues()
    {
        Menus<StarMilestonesScreenController>().Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        var bubble = Road.GetInChildren<RewardDetailsPopup>(true)!.Object;
        Assert.False(bubble.Active);
        Press(Road.Object.GetAllInChildren<StarMilestonesScreenElement>()
            .First(static element => element.Config is { Index: 1 }).Object, "Card");
        Assert.True(bubble.Active);
        Assert.NotEqual("", bubble.GetInChildren<TamberText>()!.Text);

        var venue = Menus<StarMilestonesScreenModel>().EntryData.FindAll(static entry => entry.Venue != null)[1];
        Road.MoveToMilestone(venue.MilestoneGroup);
        Frames(5);
        var name = Road.Object.GetAllInChildren<StarMilestonesScreenElement>().Single(element => element.Config == venue).Object
            .FindInChildren("Plate")!.Rect!.ScreenArea.Center;
        Input.Inject(1, TouchPhase.Began, name);
        Engine.Frame();
        Input.Inject(1, TouchPhase.Ended, name);
        Until(IsOpen<StarMilestoneVenueInfoDialog>);
    }

    [Fact]
    public void Any_key_closes_a_reward_bubble_unless_it_is_the_held_key_that_opened_the_bubble()
    {
        Menus<StarMilestonesScreenController>().Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        var bubble = Road.GetInChildren<RewardDetailsPopup>(true)!.Object;
        for (var i = 0; i < 30 && !bubble.Active; i++)
        {
            Input.Inject(Key.Enter, false);
            Strike(Key.Up);
            Input.Inject(Key.Enter, true);
            Frames(20);
        }
        Assert.True(bubble.Active);
        Input.Inject(Key.Enter, false);
        Strike(Key.J);
        Assert.False(bubble.Active);

        // The next press of Enter opens the bubble again.
        Strike(Key.Enter);
        Assert.True(bubble.Active);
        PressBack();
        Until(() => !IsOnRoad());
    }

    /// <summary>When the player has won every song, the road shows other rewards in place of its boxes with songs.</summary>
    [Fact]
    public void A_tap_on_a_reward_that_replaces_a_song_explains_the_reason()
    {
        foreach (var song in Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList())
            Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        Menus<StarMilestonesScreenController>().Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        var place = Menus<StarMilestonesScreenModel>().EntryData.Find(static entry => entry.Venue == null
            && entry.MilestoneGroup.Milestones.Exists(
                static milestone => milestone.reward is GachaBoxRewardTemplate { GachaBox.BeatmapPicker: not null }))!;
        Road.MoveToMilestone(place.MilestoneGroup);
        Frames(5);
        Press(Road.Object.GetAllInChildren<StarMilestonesScreenElement>().Single(element => element.Config == place).Object, "Card");
        Assert.Equal(
            Lang.Tran("reward-instead-of-song"), Road.GetInChildren<RewardDetailsPopup>(true)!.Object.GetInChildren<TamberText>()!.Text);
    }

    /// <summary>The player opens the road before the flying stars have arrived.</summary>
    [Fact]
    public void The_star_road_counts_stars_that_arrive_while_it_is_opening()
    {
        Menus<StarMilestonesScreenController>().Show();
        Until(() => Find<ProfileScreen>() is { } profile && profile && profile.StartMilestoneScreen!.IsBusy);
        var rewards = Session<IRewardSystem>();
        CurrencyRewardTemplate stars = new(Config.GameConfig.Root)
        {
            Currency = Config.GameConfig.CommonCurrencies.StarsCurrency, Amount = 2,
        };
        rewards.AddRewardFromTemplate(stars, rewards.CreateTransaction(RewardSource.SongEnd), null).Complete();
        Session<IMorvicClient>().Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
        {
            uids = [.. Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>().Select(static step => step.Uid)],
        });
        Assert.True(Road.IsBusy);
        Until(() => IsOnRoad() && !Road.IsBusy);
        Frames(60);
        var model = Menus<StarMilestonesScreenModel>();
        Assert.Equal((2, model.GetProgressFor(2)), (model.SeenStars, model.ShownProgress));
    }

    /// <summary>If two venues are reached at the same time, the second one is presented.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_new_venue_is_shown_once(int venues)
    {
        var reached = Session<UserStarMilestones>().SortedVenueUnlockData[venues];
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, reached.StarsRequired, null);
        foreach (var milestone in Session<UserStarMilestones>().StarMilestones.Where(milestone => milestone.starsRequired > 0
            && milestone.starsRequired <= reached.StarsRequired))
            Session<IMorvicClient>().Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        Session<IMorvicClient>().Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
        {
            uids = [.. Session<UserTransactions>().GetAllSteps().Where(step => step is not VenueUnlockedTransactionStep)
                .Select(step => step.Uid)],
        });
        bool HasSeenAll() => Session<UserStarMilestones>().SortedVenueUnlockData.Take(venues + 1)
            .All(venue => Session<UserStarMilestones>().HasSeenVenueReward(venue.Venue));
        Assert.False(HasSeenAll());

        List<object> events = [];
        Menus<Signal<EnableTabsEvent>>().Add(tabs => events.Add(tabs));
        Menus<Signal<StarMilestoneVenueInfoDialogEvent>>().Add(dialog => events.Add(dialog));
        Config.GameConfig.FtueTriggerablesConfig.starRoadVenueUnlocked = new(Config.GameConfig.Root) { id = "new_venue" };
        FtueTriggerEvent lessonMayBegin = new(FtueTriggerEventType.OnTriggerableEntered, "new_venue");
        Menus<Signal<FtueTriggerEvent>>().Add(moment =>
        {
            if (moment == lessonMayBegin) events.Add(moment);
        });
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<StarMilestoneVenueInfoDialog>);
        Press(Find<StarMilestoneVenueInfoDialog>().Object, "Ok");
        Until(() => HasSeenAll() && IsOnRoad() && !Road.IsBusy);
        Assert.Equal(
            [
                new EnableTabsEvent(false), new StarMilestoneVenueInfoDialogEvent(true), new StarMilestoneVenueInfoDialogEvent(false),
                new EnableTabsEvent(true), lessonMayBegin,
            ],
            events);
        Press(Road.Object, "Cross");
        Until(() => Find<ProfileScreen>().State == ScreenState.Inactive);
        // A tap on the bar opens the road, even at the bar's end below the currencies.
        var end = Find<CurrencyHUDProfileElement>()
            .GetInChildren<StarMilestonesHomescreenTotalizer>()!.Rect.ScreenArea.Max - new Vector2(20, 30);
        Input.Inject(1, TouchPhase.Began, end);
        Engine.Frame();
        Input.Inject(1, TouchPhase.Ended, end);
        Until(IsOnRoad);
        Assert.Equal(ScreenState.Inactive, Find<StarMilestoneVenueInfoDialog>().State);
    }

    /// <summary>The road opens at the player's place, without presenting a venue.</summary>
    [Fact]
    public void The_star_road_opens_normally_if_the_newly_unlocked_venue_no_longer_exists()
    {
        var reached = Session<UserStarMilestones>().SortedVenueUnlockData[1];
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, reached.StarsRequired, null);
        var unlocked = Session<UserStarMilestones>().StarMilestones.First(
            milestone => milestone.starsRequired == reached.StarsRequired && milestone.reward is VenueRewardTemplate);
        Session<IMorvicClient>().Execute(new ClaimStarMilestone_MorvicAudit(unlocked.Root) { milestone = unlocked });
        var steps = Session<UserTransactions>().GetUnseenSteps<VenueUnlockedTransactionStep>().ToList();
        Assert.NotEmpty(steps);
        foreach (var step in steps) step.StepTO!.venue = null;
        var tabs = 0;
        Menus<Signal<EnableTabsEvent>>().Add(_ => tabs++);
        Menus<StarMilestonesScreenController>().Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        var model = Menus<StarMilestonesScreenModel>();
        Assert.Equal((0, model.GetProgressFor(reached.StarsRequired)), (tabs, model.ShownProgress));
        Assert.Empty(Session<UserTransactions>().GetUnseenSteps<VenueUnlockedTransactionStep>());
    }

    /// <summary>If the player could leave early, the presentation would start again on the next visit.</summary>
    [Fact]
    public void The_presentation_of_a_new_venue_cannot_be_interrupted()
    {
        var reached = Session<UserStarMilestones>().SortedVenueUnlockData[2];
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, reached.StarsRequired, null);
        Menus<StarMilestonesScreenController>().Show();
        Until(IsOnRoad);
        var screen = Find<ProfileScreen>();
        Until(() =>
        {
            PressBack();
            Assert.True(screen.State == ScreenState.Active || !Road.IsBusy);
            return screen.State != ScreenState.Active;
        });
        Assert.True(Session<UserStarMilestones>().HasSeenVenueReward(reached.Venue));
    }

    [Fact]
    public void A_box_from_the_star_road_shows_the_number_of_required_stars_when_it_opens()
    {
        var milestone = Array.Find(Config.GameConfig.StarMilestones, static milestone => milestone.idLabel == "milestone-3")!;
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, milestone.starsRequired, null);
        Assert.True(Menus<StarMilestonesScreenController>().ClaimMilestones([milestone], source: null, onComplete: null));
        Until(() => IsOpen<OpenCaseFlow>() && Find<OpenCaseFlow>().Object.Find("Stars")!.ActiveInHierarchy);
        Assert.Equal($"{milestone.starsRequired}", Find<OpenCaseFlow>().Object.Find("Stars/Star/Count")!.Get<TamberText>()!.Text);
    }

    /// <summary>Home has opened the road, and continues only after the player has closed it.</summary>
    [Fact]
    public void The_road_stays_open_after_a_reward_was_claimed()
    {
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, 12, null);
        var (popups, finished) = (Menus<HomePopups>(), 0);
        popups.Finished += () => finished++;
        popups.ShowIfNotAlready(Menus<StarMilestonesScreenController>().ShowCoroutine());
        Until(() => IsOnRoad() && !Road.IsBusy);
        var screen = Find<ProfileScreen>();
        StarMilestonesScreenElement Place(bool claimed) => screen.Object.GetAllInChildren<StarMilestonesScreenElement>()
            .First(element => element.Milestone is { starsRequired: <= 12 } milestone && Session<UserStarMilestones>().GetMilestoneStatus(
                milestone) == (claimed ? UserStarMilestones.MilestoneState.Claimed : UserStarMilestones.MilestoneState.Claimable));
        var place = Place(claimed: false);
        Press(place.Object, "Card");
        // A second press has no effect.
        Press(place.Object, "Card");
        Until(() =>
        {
            if (!IsOnRoad() || Session<GameCanvas>().HasOtherDialogsApartFrom(screen)) CloseHomePopup();
            return !Session<GameCanvas>().HasOtherDialogsApartFrom(screen) && !Session<InteractionLocker>().Locked;
        });
        Assert.Equal((ScreenState.Active, true, 0), (screen.State, popups.IsShowing, finished));
        // The gems are changed without being saved. Now any refused command would end the session, so the test notices if a press on a
        // claimed reward sends one.
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.HardCurrency, 1, null);
        Press(Place(claimed: true).Object, "Card");
        PressBack();
        Until(() => screen.State == ScreenState.Inactive);
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        Assert.Equal(1, finished);
    }

    /// <summary>The player claims the reward, or home gives it by itself.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Home_marks_a_reward_on_the_road_until_it_is_claimed(bool byPlayer)
    {
        var box = Session<UserStarMilestones>().StarMilestones.First(milestone => milestone.reward is GachaBoxRewardTemplate);
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, box.starsRequired, null);
        var stars = Find<CurrencyHUDProfileElement>().GetInChildren<StarMilestonesHomescreenTotalizer>()!;
        stars.UpdateToLatestValues();
        var light = stars.Object.FindInChildren("Waiting")!;
        Assert.True(light.Active);
        if (byPlayer) Assert.True(Menus<StarMilestonesScreenController>().ClaimMilestones([box], null, () => { }));
        else Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() => Session<UserStarMilestones>().HasClaimed(box));
        Assert.False(light.Active);
    }

    /// <summary>If gems replace the songs, a dialog explains that. A replacement box simply opens.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_box_whose_songs_are_all_won_gives_a_replacement(bool isBox)
    {
        if (!isBox) Config.GameConfig.StarMilestoneConfig.VenueGachaBoxFallbackBox = null;
        var stars = Find<CurrencyHUDProfileElement>().GetInChildren<StarMilestonesHomescreenTotalizer>()!;
        var milestone = Session<UserStarMilestones>().StarMilestones.First(
            static milestone => milestone.reward is GachaBoxRewardTemplate { GachaBox.BeatmapPicker: not null });
        Assert.False(ShowsGift());
        foreach (var song in Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList())
            Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        stars.RefreshState();
        Assert.Equal(isBox, ShowsGift());
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, milestone.starsRequired, null);
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(isBox ? IsOpen<OpenCaseFlow> : IsOpen<ReplacementRewardDialog>);
        Assert.True(Session<UserStarMilestones>().HasClaimed(milestone));
        // After the claim, the road shows the reward that was really given.
        Assert.Equal(isBox, Menus<StarMilestonesScreenModel>().GetShownReward(milestone) is GachaBoxRewardTemplate { GachaBox: { } given }
            && given == Config.GameConfig.StarMilestoneConfig.VenueGachaBoxFallbackBox);

        bool ShowsGift() => stars.Object.FindInChildren("Rewards")!.Children.First(static marker => marker.Active)
            .GetInChildren<CardsFanElement>() != null;
    }

    /// <summary>A box that contains only gems is shown as gems.</summary>
    [Fact]
    public void Home_shows_a_box_on_the_star_road_as_gems_if_it_contains_only_gems()
    {
        var stars = Find<CurrencyHUDProfileElement>().GetInChildren<StarMilestonesHomescreenTotalizer>()!;
        var groups = Session<StarMilestonesSystem>().MilestoneGroups;
        var rewards = groups.Skip(1).TakeWhile(static group => group.GetVenueReward() == null)
            .Select(static group => group.Milestones[0].reward as GachaBoxRewardTemplate);
        Assert.Equal(
            rewards.Select(static reward => reward?.TryExtractFixedCards() != null),
            stars.Object.FindInChildren("Rewards")!.Children.Where(static marker => marker.Active)
                .Select(static marker => marker.GetInChildren<CardsFanElement>() != null));
    }

    /// <summary>If there are many rewards on the way to the next venue, home can't show them all.</summary>
    [Fact]
    public void Home_shows_the_next_star_reward_even_if_there_are_many_before_the_next_venue()
    {
        const float behindStar = 0.11f;
        var stars = Find<CurrencyHUDProfileElement>().GetInChildren<StarMilestonesHomescreenTotalizer>()!;
        var road = Session<StarMilestonesSystem>();
        var way = road.CalcRewardListBetweenVenues(Session<UserStarMilestones>().SortedVenues[^2]).Groups;
        Assert.True(way.Count > 12);
        foreach (var (i, next) in way.Index())
        {
            Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, next.StarsRequired - 1, null);
            stars.UpdateToLatestValues();
            while (road.GetFirstClaimableMilestone(next.StarsRequired - 1) is { } reached)
                Assert.NotNull(Menus<StarMilestonesScreenController>().Give(reached));
            Frames(1);
            var place = Math.Max(behindStar, (i + 1) / (way.Count + 1f));
            Assert.Contains(stars.Object.FindInChildren("Rewards")!.Children,
                marker => marker.Active && Math.Abs(marker.Rect!.AnchorMin.X - place) < 0.001f);
        }
    }

    [Fact]
    public void Home_shows_no_next_reward_after_the_last_one()
    {
        var last = Session<UserStarMilestones>().StarMilestones[^1];
        var stars = Find<CurrencyHUDProfileElement>().GetInChildren<StarMilestonesHomescreenTotalizer>()!;
        var next = stars.Object.FindInChildren("Next")!;
        Assert.False(IsAllWon(last.starsRequired - 1));
        // The picture of the last reward appears as soon as it is loaded.
        Until(() => next.Active);
        Assert.True(IsAllWon(last.starsRequired));
        Assert.False(next.Active);

        bool IsAllWon(int count)
        {
            Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, count, null);
            stars.UpdateToLatestValues();
            return stars.Object.FindInChildren("AllWon")!.Active;
        }
    }

    [Fact]
    public void A_single_tap_claims_all_rewards_at_a_place()
    {
        var groups = Session<StarMilestonesSystem>().MilestoneGroups;
        var place = groups[2];
        place.Milestones.AddRange(groups[1].Milestones);
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, place.StarsRequired, null);
        Press(Find<CurrencyHUDProfileElement>().Object, "Place");
        Until(() => IsOnRoad() && !Road.IsBusy);
        Press(Road.Object.GetAllInChildren<StarMilestonesScreenElement>().First(
            element => element.Config?.MilestoneGroup == place).Object, "Card");
        Assert.Equal(2, place.Milestones.Count(Session<UserStarMilestones>().HasClaimed));
    }

    /// <summary>While the road shows a claimed reward, this reward still counts as unseen. Home must not show it a second time.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_road_can_close_while_a_claimed_reward_is_shown(bool isBox)
    {
        var road = Menus<StarMilestonesScreenController>();
        Menus<HomePopups>().ShowIfNotAlready(road.ShowCoroutine());
        Until(() => IsOnRoad() && !Road.IsBusy);
        var place = Session<StarMilestonesSystem>().MilestoneGroups[1];
        if (!isBox)
            place.Milestones[0].reward = new CurrencyRewardTemplate(Config.GameConfig.Root)
            {
                Currency = Config.GameConfig.CommonCurrencies.HardCurrency, Amount = 5,
            };
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, place.StarsRequired, null);
        var shown = 0;
        Assert.True(road.HandleMilestoneSelected(place, null, null, hideScreen: true, () => shown++));
        Assert.False(IsOnRoad());
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        Assert.Equal(1, shown);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_song_of_a_venue_stops_when_the_star_road_closes_unless_the_music_should_continue(bool isTakenAlong)
    {
        var (music, road) = (Session<AppMusicSelector>(), Menus<StarMilestonesScreenController>());
        var home = music.SongTemplate;
        road.Show();
        Until(() => IsOnRoad() && !Road.IsBusy);
        Road.MoveToMilestone(Menus<StarMilestonesScreenModel>().EntryData.Where(entry => entry.Venue != null).ElementAt(1).MilestoneGroup);
        Until(() => music.SongTemplate != home);
        if (isTakenAlong) road.HideAndKeepCurrentSong();
        else Find<ProfileScreen>().GotoTab(ProfileScreen.ProfileScreenTab.Stats);
        Until(() => !Road.Object.Active);
        Assert.Equal(isTakenAlong, music.SongTemplate != home);
    }

    [Fact]
    public void Claiming_a_box_without_contents_shows_a_warning()
    {
        var milestone = Session<UserStarMilestones>().StarMilestones.First(milestone => milestone.starsRequired > 0);
        milestone.reward = new GachaBoxRewardTemplate(milestone.Root);
        Session<UserCurrencies>().Set(Config.GameConfig.CommonCurrencies.StarsCurrency, milestone.starsRequired, null);
        Press(Find<CurrencyHUDProfileElement>().Object, "Place");
        Until(() => IsOnRoad() && !Road.IsBusy);
        Press(Road.Object.GetAllInChildren<StarMilestonesScreenElement>().First(element => element.Milestone == milestone).Object, "Card");
        Until(IsOpen<WarningPopup>);
        Assert.Equal(UserStarMilestones.MilestoneState.Claimable, Session<UserStarMilestones>().GetMilestoneStatus(milestone));
    }

    [Fact]
    public void The_profile_has_two_pages()
    {
        Menus<ScreenManager>().RequestDialog<ProfileScreen>();
        Until(IsOpen<ProfileScreen>);
        Assert.False(Road.Object.Active);
        var tabs = Find<ProfileScreen>().Object.GetAllInChildren<MenuTabButton>();
        tabs[1].IsOn = true;
        Until(() => IsOnRoad() && !Road.IsBusy);
        tabs[0].IsOn = true;
        Until(() => IsOpen<ProfileScreen>() && !Road.Object.Active);
        Assert.Equal((true, false), (tabs[0].IsOn, tabs[1].IsOn));
    }

    /// <summary>While the whole road scrolls by, the player can't press anything. So this happens only once.</summary>
    [Fact]
    public void The_screen_scrolls_along_the_whole_road_only_on_the_first_visit()
    {
        Assert.Equal((true, false), (LooksDown(), LooksDown()));

        bool LooksDown()
        {
            Menus<StarMilestonesScreenController>().Show();
            Until(() => Find<ProfileScreen>() is { } profile && profile && profile.StartMilestoneScreen!.IsBusy);
            var start = Time.Now;
            Until(() => IsOnRoad() && !Road.IsBusy);
            var seconds = Time.Now - start;
            Press(Road.Object, "Cross");
            Until(() => Find<ProfileScreen>().State == ScreenState.Inactive);
            return seconds > 2;
        }
    }

    /// <summary>For a new player, the screen first scrolls along the whole road.</summary>
    [Fact]
    public void The_road_plays_the_songs_of_the_venue_that_is_in_the_middle_of_the_screen()
    {
        var music = Session<AppMusicSelector>();
        var home = music.SongTemplate;
        Press(Find<CurrencyHUDProfileElement>().Object, "Place");
        Until(() => Find<ProfileScreen>() is { State: ScreenState.Active });
        var (screen, list) = (Road, Road.Object.GetInChildren<StarMilestonesScreenListElement>()!);
        Assert.True(screen.IsBusy && list.FindMiddle() > 10);
        Until(() => !screen.IsBusy);
        Assert.True(list.FindMiddle() < 5);

        var rooftop = Menus<StarMilestonesScreenModel>().EntryData.Where(entry => entry.Venue != null).ElementAt(1);
        list.MoveTo(rooftop.Index);
        var songs = Session<CampaignSongsSystem>().GetNewBeatmapsUnlockedInVenueEnumerable(rooftop.Venue!)
            .Select(song => song.Song).ToList();
        Until(() => songs.Contains(music.SongTemplate));
        var first = music.SongTemplate;
        Until(() => music.SongTemplate != first && songs.Contains(music.SongTemplate));

        // If the road moves by itself, for example because stars arrive, the current song continues.
        var heard = music.SongTemplate;
        screen.StartRoutine(screen.LerpToMilestone(rooftop.MilestoneGroup, 0.5f, Vantor.Animation.Ease.Linear, rooftop.MilestoneGroup));
        Until(() => !screen.IsLerping);
        Frames(20);
        Assert.Equal(heard, music.SongTemplate);

        // At a venue without new songs, home's music plays again.
        var theatre = Menus<StarMilestonesScreenModel>().EntryData.Where(entry => entry.Venue != null).ElementAt(2).Venue!;
        theatre.numCampaignSongs = rooftop.Venue!.numCampaignSongs;
        list.MoveTo(Menus<StarMilestonesScreenModel>().FindVenue(theatre));
        Until(() => music.SongTemplate == home);
        Press(screen.Object, "Cross");
        Until(IsHome);
        Assert.Equal(home, music.SongTemplate);
    }

    [Fact]
    public void A_venue_without_a_picture_shows_no_blank_picture()
    {
        var element = Menus<VantorFactory>().InstantiateFromPrefab<VenueElement>(Template.Parse("test/venue", """
            <Template id="test/venue" at="fill"><VenueElement backgroundImage="#."/><TamberFlowImage/></Template>
            """).Original)!;
        var picture = element.Object.Get<Graphic>()!;
        element.Setup(new(Config.GameConfig.Root) { id = 901 });
        Assert.Equal((false, true), (picture.Enabled, element.Object.Active));
        element.Setup(new(Config.GameConfig.Root) { id = 902, backgroundImage = new() { id = "journey/cellar" } });
        Assert.True(picture.Enabled);
    }

    [Fact]
    public void The_background_of_a_venue_is_shown_only_after_it_has_loaded()
    {
        var element = Menus<VantorFactory>().InstantiateFromPrefab<VenueElement>(Template.Parse("test/venue", """
            <Template id="test/venue" at="fill"><VenueElement backgroundParent="#Place"/><Object name="Place" at="fill"/></Template>
            """).Original)!;
        var place = element.Object.Find("Place")!;
        element.Setup(new(Config.GameConfig.Root) { id = 901, venueElementBackgroundPrefab = new() { id = "controls/toggle" } });
        Assert.False(place.Active);
        Until(() => place.Active);
        Assert.Single(place.Children);
        element.Setup(new(Config.GameConfig.Root) { id = 902, venueElementBackgroundPrefab = new() { id = "test/missing" } });
        Frames(30);
        Assert.False(place.Active);
    }
}
