using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Giving;
using Kestrine.Rules.Songs;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shuffle;
using Kestrine.Screens.SongCarousels;
using Kestrine.Screens.Tutorials;
using Quillon.UI.Flow;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Tests;

/// <summary>The song collection of the shipped game, opened from home.</summary>
public sealed class CollectionTests : MenusTest
{
    UserBeatmaps Beatmaps => Session<UserBeatmaps>();
    SongCollectionFilterModel Model => Menus<SongCollectionFilterModel>();
    SongCollectionScreen Screen => Session<UIContainer>().GetScreen<SongCollectionScreen>()!;
    List<BeatmapTemplate> Listed =>
        [.. Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Configs.Select(static row => row.Song).OfType<BeatmapTemplate>()];
    static SongCollectionFilter Filter(string label) =>
        Array.Find(Config.GameConfig.SongCollectionFilters, filter => filter.idLabel == label)!;

    void Open()
    {
        Menus<SongCollectionController>().Show();
        Until(() => Screen is { State: ScreenState.Active } && Listed.Count > 0);
    }

    [Fact]
    public void A_genre_tapped_at_home_or_in_the_collection_becomes_a_filter_for_the_songs()
    {
        var filters = Config.GameConfig.SongGenres.Where(static genre => genre.showInSongCollectionList)
            .Select(static genre => Filter(genre.idLabel)).Take(3).ToList();
        var (second, third) = (filters[1], filters[2]);
        Menus<EventBus>().Fire(new SongTagListItemSelectedEvent(third.songTag));
        Until(() => Screen is { State: ScreenState.Active } && Listed.Count > 0);
        Assert.All(Listed, song => Assert.Contains(third.songTag, song.Song!.GenreTags));
        var genres = Screen.Object.GetInChildren<SongTagListFiller>()!;
        // The first genre is completely visible.
        Assert.Equal(0, genres.GetFlowList().ContentPosition);
        genres.ActiveElements.Find(chip => chip.Config!.GenreTag == second.songTag)!.Get<UIButton>()!.OnTapped();
        Assert.Equal([third, second], Model.ActiveFilters);
        Assert.Equal(2, CountLit());
        // The filters are gone when the screen is opened again.
        Screen.Close();
        Until(() => Screen.State == ScreenState.Inactive);
        Open();
        Assert.Equal(0, CountLit());

        int CountLit() => Screen.Object.GetInChildren<SongTagListFiller>()!.ActiveElements
            .Count(static chip => chip.Object.FindInChildren("On")!.ActiveInHierarchy);
    }

    [Fact]
    public void The_page_keys_scroll_the_songs_instead_of_the_genres_above_them()
    {
        Open();
        var songs = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Get<FlowBaseScroll>()!;
        var genres = Screen.Object.GetInChildren<SongTagListFiller>()!.GetFlowList();
        Until(() => !Session<InteractionLocker>().Locked);
        Strike(Key.PageDown);
        Assert.Equal((true, 0), (songs.ContentPosition > 0, genres.ContentPosition));
        // At the end of the songs, the key mustn't scroll the genres instead.
        songs.GoToEnd();
        TurnWheel(songs.Window.ScreenArea.Center, -1);
        Strike(Key.PageDown);
        Assert.Equal((true, 0), (songs.IsAtEnd(), genres.ContentPosition));
    }

    [Fact]
    public void The_genre_list_scrolls_to_a_genre_that_was_tapped_in_a_songs_row()
    {
        Menus<EventBus>().Fire(new SongTagListItemSelectedEvent(Filter("hip_hop").songTag));
        Until(() => Screen is { State: ScreenState.Active } && IsSeen("hip_hop"));
        Menus<EventBus>().Fire(new SongTagListItemSelectedEvent(Filter("funk").songTag));
        Until(() => IsSeen("funk"));

        bool IsSeen(string genre)
        {
            var genres = Screen.Object.GetInChildren<SongTagListFiller>()!;
            var window = genres.GetFlowList().Window.ScreenArea;
            return genres.ActiveElements.Exists(chip => chip.Config!.GenreTag == Filter(genre).songTag
                && chip.Rect.ScreenArea is var area && area.Min.X >= window.Min.X && area.Max.X <= window.Max.X);
        }
    }

    [Theory]
    [InlineData("rock", "rock"), InlineData(null, "all")]
    public void A_request_for_several_genres_shows_the_first_one_that_has_a_filter_or_else_all_songs(string? listed, string shown)
    {
        SongTag unlisted = new(Config.GameConfig.Root) { id = 9999 };
        Menus<EventBus>().Fire(new SongCollectionController.JumpToSongTagListEvent(
            listed == null ? [unlisted] : [unlisted, Filter(listed).songTag!]));
        Until(() => Screen is { State: ScreenState.Active } && Listed.Count > 0);
        Assert.Equal([Filter(shown)], Model.ActiveFilters);
    }

    [Fact]
    public void Requests_to_open_or_close_the_collection_are_executed_after_its_current_animation()
    {
        var controller = Menus<SongCollectionController>();
        controller.Show();
        controller.StopShowingSongCollectionScreen();
        Until(() => Screen is { State: ScreenState.TransitioningOut });
        var isDone = false;
        Menus<EventBus>().Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FiltersToSet = [Filter("rock")], OnCloseCustomCallback = () => isDone = true,
        });
        // The screen is closing already, so this call must not close it again after the jump has reopened it.
        controller.StopShowingSongCollectionScreen();
        Until(() => Screen.State == ScreenState.Active);
        Frames(5);
        Assert.Equal(ScreenState.Active, Screen.State);
        Assert.Equal([Filter("rock")], Model.ActiveFilters);
        Assert.False(isDone);
    }

    [Fact]
    public void The_collection_stays_in_the_requested_layer_only_until_it_closes()
    {
        var canvas = Menus<GameCanvas>();
        var controller = Menus<SongCollectionController>();
        Menus<EventBus>().Fire(new SongCollectionController.JumpToSongCollectionEvent { UiContainer = canvas.TopLayer });
        Until(() => Screen is { State: ScreenState.Active });
        Assert.Same(canvas.TopLayer.Object, Screen.Object.Parent);
        controller.StopShowingSongCollectionScreen();
        Until(() => !controller.IsShowingSongCollection);
        Assert.Same(canvas.DialogLayer.Object, Screen.Object.Parent);
    }

    [Fact]
    public void Opening_the_wishlist_again_removes_songs_that_are_no_longer_liked()
    {
        var song = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First();
        Menus<SongLikes>().Toggle(song);
        Open();
        Screen.ShowWishList();
        var wishes = Screen.Object.GetInChildren<SongCollection_WishListFiller>()!;
        Menus<SongLikes>().Toggle(song);
        Assert.Contains(song, wishes.Configs[0].Songs);
        Screen.ShowWishList();
        Assert.DoesNotContain(song, wishes.Configs[0].Songs);
    }

    [Fact]
    public void Filters_of_different_kinds_narrow_the_list_and_those_of_one_kind_widen_it()
    {
        Open();
        var (controller, all) = (Menus<SongCollectionFilterController>(), Listed);
        Assert.Equal(Beatmaps.Songs.Count, all.Count(Beatmaps.IsOwned));
        Assert.True(all.Count > 20);

        List<BeatmapTemplate> With(params string[] labels)
        {
            controller.ClearFilters();
            foreach (var label in labels) controller.ToggleFilter(Filter(label), enableMultiFilters: false);
            Engine.Frame();
            return Listed;
        }
        bool IsOf(BeatmapTemplate song, string genre) => song.Song!.GenreTags.Contains(Filter(genre).songTag);

        Assert.Equal(all.Where(song => !Beatmaps.IsOwned(song) && IsOf(song, "rock")).ToHashSet(), With("unowned", "rock").ToHashSet());
        Assert.Equal(all.Where(song => IsOf(song, "funk") || IsOf(song, "rock")).ToHashSet(), With("funk", "rock").ToHashSet());
        Assert.Equal(all.Where(song => song.GetDifficulty() == Filter("hard").songDifficulty).ToHashSet(), With("hard").ToHashSet());
        Assert.Empty(With("liked"));
        Assert.Equal(all, With("rock", "all"));
        Assert.Equal([Filter("all")], Model.ActiveFilters);

        Assert.All(Config.GameConfig.SongGenres.Where(static genre => genre.showInSongCollectionList), static genre => Assert.True(
            Config.GameConfig.SongCollectionSettings.Filters.Any(filter => filter.songTag == genre.GenreTag),
            $"{genre.idLabel} needs a filter in SongCollectionFilters.xml, which SongCollectionSettings.xml names"));
    }

    [Fact]
    public void All_filters_can_be_cleared_even_without_a_default_filter()
    {
        Config.GameConfig.SongCollectionSettings.DefaultFilter = null;
        var controller = Menus<SongCollectionFilterController>();
        controller.ClearFilters();
        foreach (var label in (string[])["rock", "funk", "hard"]) controller.ToggleFilter(Filter(label), enableMultiFilters: true);
        Assert.Equal(3, Model.ActiveFilters.Count);
        Assert.True(controller.ClearFilters());
        Assert.Empty(Model.ActiveFilters);
        Assert.False(controller.ClearFilters());
    }

    [Theory]
    [InlineData(2), InlineData(0)]
    public void The_deluxe_dialog_opens_the_list_of_deluxe_songs_only_if_no_owned_song_can_earn_a_deluxe_version(int left)
    {
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, 600);
        while (Session<StarMilestonesSystem>().GetFirstClaimableMilestone(600) is { } milestone)
            Session<IMorvicClient>().Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        Session<DeluxeBeatmaps>().Cmd_NewVenueUnlocked();
        // The stars were given by a cheat, which also raises the grades of all of the player's songs. Some songs must have no grade.
        var toEarn = Beatmaps.Songs.Where(song => Session<DeluxeBeatmaps>().GetDeluxeVersion(song.template) != null).Take(left).ToList();
        foreach (var song in toEarn) song.HighestGrade = null;
        Session<DeluxeBeatmaps>().Initialise();

        Menus<ScreenManager>().RequestDialog<HowToGetDeluxeBeatmapsDialog>(static dialog => dialog.Setup());
        Until(IsOpen<HowToGetDeluxeBeatmapsDialog>);
        Press(Find<HowToGetDeluxeBeatmapsDialog>().Object, "Songs");
        Until(() => Screen is { State: ScreenState.Active } && Listed.Count > 0);
        if (left > 0) Assert.Equal(toEarn.Select(static song => song.template!).ToHashSet(), Listed.ToHashSet());
        else Assert.All(Listed, static song => Assert.Equal(BeatmapVariantType.Promode, song.GetBeatmapType()));

        // A deluxe song can be earned only by players who own its standard version.
        Menus<SongCollectionFilterController>().ClearFilters();
        Menus<SongCollectionFilterController>().SetVariantTypeFilter(BeatmapVariantType.Promode);
        Engine.Frame();
        var toPlayWell = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Configs
            .SkipWhile(static row => !row.ShowDeluxeUnlockInformation).Skip(1).Select(static row => row.Song)
            .TakeWhile(static song => song != null);
        Assert.Equal(toEarn.Select(song => Session<DeluxeBeatmaps>().GetDeluxeVersion(song.template)).ToHashSet(), toPlayWell.ToHashSet());
        // Deluxe songs have an explanation of their own, since record boxes don't contain them.
        Assert.Contains(Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Configs,
            static row => row.ExplanationId == "collection-to-win-deluxe-text");
        if (left == 0) return;
        Press(FindRow(Session<DeluxeBeatmaps>().GetDeluxeVersion(toEarn[0].template)!).Object, "Standard");
        Until(() => Screen.State == ScreenState.Inactive);
        Assert.Equal(toEarn[0].template, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    [Fact]
    public void A_future_song_is_listed_once_even_if_it_has_a_deluxe_version()
    {
        Config.GameConfig.DeluxeModeSettings.FeatureUnlocksAt = null;
        var deluxe = Session<DeluxeBeatmaps>();
        deluxe.RefreshFeatureUnlockStatus();
        var toCome = deluxe.DeluxeBeatmapsUnlockableInFuture.First(song => !Beatmaps.IsOwned(deluxe.GetCampaignVersion(song)));
        toCome.availability = deluxe.GetCampaignVersion(toCome)!.availability = BeatmapAvailability.ComingSoon;
        Session<CampaignSongsSystem>().ClearAllCachingForTests();
        deluxe.Initialise();
        Menus<SongCollectionFilterController>().SetVariantTypeFilter(BeatmapVariantType.Promode);
        Open();
        Assert.Single(Listed, toCome);
    }

    [Fact]
    public void The_filter_for_disabled_songs_lists_only_disabled_songs()
    {
        var (song, campaign) = (Beatmaps.Songs[1].template!, Session<CampaignSongsSystem>());
        song.Song!.banGroup = new(song.Root) { blanketBanned = true, removalType = SongRemovalType.Disable };
        campaign.ClearAllCachingForTests();
        Beatmaps.ResolveBeatmapAndSongRemoval(campaign.AllUserPlayableBeatmaps, campaign.AllDisabledBeatmaps);
        Open();
        Assert.DoesNotContain(song, Listed);
        Menus<ScreenManager>().RequestDialog<SongCollection_FilterPopup>();
        Until(IsOpen<SongCollection_FilterPopup>);
        var name = Lang.Tran(Filter("disabled").NameLoc);
        Find<SongCollection_FilterPopup>().Object.GetAllInChildren<SongCollection_FilterElement>()
            .Single(chip => chip.Object.GetInChildren<TamberText>()!.Text == name).Get<UIButton>()!.OnTapped();
        Engine.Frame();
        Assert.Equal([song], Listed);
    }

    SongListSongElement FindRow(BeatmapTemplate song)
    {
        var list = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!;
        list.GetFlowList().GoToListItem(list.Configs.ToList().FindIndex(row => row.Song == song));
        Engine.Frame();
        return list.ActiveElements.Select(static row => row.Object.Get<SongListSongElement>())
            .First(row => row && row.BeatmapTemplate == song)!;
    }

    [Theory]
    [InlineData(1, 71234, "71,234"), InlineData(1, 0, "0"), InlineData(0, 0, "Not played yet")]
    public void A_row_shows_the_best_score_and_a_tap_on_its_medal_explains_all_medals(int played, int score, string shown)
    {
        var best = Beatmaps.Songs[1];
        (best.PlayedCount, best.HighestScore) = (played, new(best.Root) { absoluteScore = score });
        Open();
        var row = FindRow(best.template!).Object;
        Assert.Equal([shown], row.Find("Known/Reached")!.GetAllInChildren<TamberText>().Select(static label => label.Text));
        Press(row, "Medal");
        Until(IsOpen<ScoreToMedalsBreakdownInfoDialog>);
        var difficulty = Config.GameConfig.SongDifficulty.First(look => look.difficultyTag == best.template.GetDifficulty());
        Assert.Contains(Find<ScoreToMedalsBreakdownInfoDialog>().Object.GetAllInChildren<TamberText>(),
            text => text.Text == Lang.Tran(difficulty.nameLoc));
    }

    /// <summary>
    /// After a tap on a medal, another finger may choose a genre. Then the medal's row shows another song before the dialog about medals
    /// opens.
    /// </summary>
    [Fact]
    public void The_dialog_about_medals_opens_even_if_the_tapped_row_changes_to_another_song()
    {
        Open();
        var row = FindRow(Beatmaps.Songs[1].template!);
        Press(row.Object, "Medal");
        row.Setup(Config.SongConfig.Beatmaps.First(song => !Beatmaps.IsOwned(song)),
            static (_, _) => { }, static _ => { }, static _ => { }, static _ => null);
        Until(IsOpen<ScoreToMedalsBreakdownInfoDialog>);
    }

    [Fact]
    public void The_medal_dialog_shows_the_required_scores_of_every_difficulty_if_no_song_is_given()
    {
        Menus<ScreenManager>().RequestDialog<ScoreToMedalsBreakdownInfoDialog>();
        Until(IsOpen<ScoreToMedalsBreakdownInfoDialog>);
        var texts = Find<ScoreToMedalsBreakdownInfoDialog>().Object.GetAllInChildren<TamberText>()
            .Select(static text => text.Text).ToList();
        var best = Session<GradingSystem>().GetSortedGradesDescending(BeatmapVariantType.Regular).First();
        Assert.All(Config.GameConfig.SongDifficulty, look =>
        {
            Assert.Contains(Lang.Tran(look.nameLoc), texts);
            Assert.Contains($"{Session<GradingSystem>().GetRequiredScoreForGrade(best, look.difficultyTag).absoluteScore:N0}", texts);
            Assert.Contains($"{GradingSystem.GetAbsoluteMaxScoreForDifficulty(Config.GameConfig, look.difficultyTag):N0}", texts);
        });
    }

    [Fact]
    public void New_players_see_marks_on_unplayed_songs_and_on_songs_that_they_can_like()
    {
        var (played, fresh) = (Beatmaps.Songs[0], Beatmaps.Songs[1]);
        played.PlayedCount = 1;
        Open();
        bool IsLit(BeatmapTemplate? song, string highlight) => FindRow(song!).Object.Find(highlight)!.ActiveInHierarchy;
        Assert.Equal((false, true), (IsLit(played.template, "Face/PlayNext"), IsLit(fresh.template, "Face/PlayNext")));

        List<BeatmapTemplate> toWin = [.. Listed.Where(song => !Beatmaps.IsOwned(song)).Take(4)];
        foreach (var song in toWin.Take(3))
        {
            Assert.True(IsLit(song, "Like/Open/WishFor"));
            Press(FindRow(song).Object, "Like");
        }
        Assert.False(IsLit(toWin[3], "Like/Open/WishFor"));

        played.PlayedCount = 20;
        Menus<SongCollectionFilterController>().ToggleFilter(Filter("all"), enableMultiFilters: false);
        Engine.Frame();
        Assert.False(IsLit(fresh.template, "Face/PlayNext"));
    }

    [Fact]
    public void An_empty_list_explains_why_it_is_empty()
    {
        Open();
        string Said() => Assert.Single(Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Configs).TitleId;
        Menus<SongCollectionFilterController>().ToggleFilter(Filter("liked"), enableMultiFilters: false);
        Engine.Frame();
        Assert.Equal("song-list-nothing-filtered", Said());
        Menus<SongCollectionFilterController>().ClearFilters();
        Menus<Signal<SongCollection_SearchEvent>>().Dispatch(new([]));
        Engine.Frame();
        Assert.Equal("song-list-nothing", Said());
    }

    [Fact]
    public void Holding_an_arrow_key_scrolls_down_the_list()
    {
        Open();
        int FindRow() => Screen.Object.GetAllInChildren<Image>().Where(static image => image.Name == "Focus")
            .Select(static image => image.GetInParents<IListItem>() is { } row ? row.Index : 0).FirstOrDefault();
        Input.Inject(Key.Down, true);
        Until(() => FindRow() > 5);
        Input.Inject(Key.Down, false);
        Engine.Frame();
        var row = FindRow();
        Frames(10);
        Assert.Equal(row, FindRow());
    }

    [Theory]
    [InlineData("LANTERN", "lantern_keeper"), InlineData("northlight", "lantern_keeper"), InlineData(" lantern ", "lantern_keeper")]
    [InlineData("ole", "ole_fly")]
    public void A_search_finds_songs_by_parts_of_their_names(string text, string song) =>
        Assert.Equal([song],
            Menus<ClientSongListSearch>().FindBeatmapsContainingText(text)!.Select(static song => song.Song!.idLabel).Distinct());

    [Fact]
    public void Typing_a_search_text_scrolls_the_list_back_to_the_top()
    {
        Open();
        var list = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.GetFlowList();
        var top = list.ContentPosition;
        list.GoToListItem(25);
        Assert.False(list.IsAtStart());
        Screen.Object.GetInChildren<SongCollection_SearchElement>()!.GetInChildren<TamberTextInputField>()!.Text = "e";
        Frames(2);
        Assert.Equal(top, list.ContentPosition);
    }

    [Fact]
    public void A_blank_text_starts_no_search() => Assert.Null(Menus<ClientSongListSearch>().FindBeatmapsContainingText("  "));

    [Fact]
    public void Songs_are_sorted_by_score_and_songs_without_a_score_by_title()
    {
        var owned = Beatmaps.Songs.Take(2).ToList();
        owned[0].HighestScore = new(owned[0].Root) { normalizedScore = 0.2 };
        owned[1].HighestScore = new(owned[1].Root) { normalizedScore = 0.7 };
        Assert.True(Model.SortBeatmaps(owned[1].template!, owned[0].template!) < 0);
        Menus<SongCollectionFilterController>().SetActiveSort(SongCollectionSortType.ScoreAscending);
        Assert.True(Model.SortBeatmaps(owned[1].template!, owned[0].template!) > 0);

        // These normalised scores differ only by a rounding error, so the absolute scores decide. Harder songs have higher ones.
        owned[0].HighestScore = new(owned[0].Root) { normalizedScore = 0.7 - 1e-6, absoluteScore = 105_000 };
        owned[1].HighestScore!.absoluteScore = 87_500;
        Assert.True(Model.SortBeatmaps(owned[1].template!, owned[0].template!) < 0);
        Menus<SongCollectionFilterController>().SetActiveSort(SongCollectionSortType.ScoreDescending);
        Assert.True(Model.SortBeatmaps(owned[1].template!, owned[0].template!) > 0);

        foreach (var sort in (SongCollectionSortType[])[SongCollectionSortType.ScoreAscending, SongCollectionSortType.ScoreDescending])
        {
            Menus<SongCollectionFilterController>().SetActiveSort(sort);
            var titles = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable()
                .Order(Comparer<BeatmapTemplate>.Create(Model.SortBeatmaps))
                .Select(static song => Lang.Tran(song.Song!.SongTitleLoc)).ToList();
            // Unowned songs have no score, so they are sorted by title. For ascending scores, the titles are in reverse order.
            if (sort == SongCollectionSortType.ScoreAscending) titles.Reverse();
            Assert.Equal(titles.Order(StringComparer.OrdinalIgnoreCase), titles);
        }
    }

    [Theory]
    [InlineData(SongSelectionSortCriteria.Alpha)]
    [InlineData(SongSelectionSortCriteria.AlphaArtist)]
    [InlineData(SongSelectionSortCriteria.Score)]
    public void A_songs_versions_are_sorted_from_easy_to_hard_even_if_the_easiest_was_won_last(SongSelectionSortCriteria criteria)
    {
        var versions = Config.SongConfig.Beatmaps.Where(beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Regular)
            .GroupBy(static beatmap => beatmap.Song).First(static song => song.Count() == 3)
            .OrderBy(static beatmap => beatmap.GetDifficulty()!.id).ToList();
        foreach (var beatmap in Enumerable.Reverse(versions))
            Session<UnlockSongProcess>().Cmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        var roosters = Session<UserRoosters>();
        foreach (var beatmap in versions.Take(2)) roosters.Cmd_MarkSeen(UserBeatmaps.GetRoosterQueryFor(beatmap));
        // A song that was played isn't new, even if it is still marked as new.
        if (criteria == SongSelectionSortCriteria.Score)
            foreach (var beatmap in versions) Beatmaps.GetOwnedBeatmap(beatmap)!.PlayedCount = 1;
        Menus<SongCollectionFilterController>().SetSortCriteria(criteria);
        List<BeatmapTemplate> sorted = [versions[2], versions[0], versions[1]];
        Model.Sort(sorted);
        Assert.Equal(versions, sorted);
    }

    /// <summary>The screen shows how many of all songs the player owns.</summary>
    [Fact]
    public void The_collection_never_counts_more_songs_than_there_are()
    {
        var campaign = Session<CampaignSongsSystem>();
        foreach (var song in campaign.GetUnownedBeatmapsInUserCampaignEnumerable().ToList())
            Beatmaps.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);
        // A season's song isn't part of the campaign.
        Beatmaps.Cmd_CreateBeatmapTO(
            Config.SongConfig.Beatmaps.First(song => !song.IsTutorial() && !Beatmaps.IsOwned(song)), BeatmapRewardSource.SeasonPassLevel);
        Open();
        // Counts songs, not their difficulties.
        var count = Beatmaps.Songs.Where(static song => !song.template.IsTutorial())
            .DistinctBy(static song => song.template!.Song_id).Count();
        Assert.Contains(Screen.Object.GetAllInChildren<TamberText>(), text => text.Text == $"{count} of {count}");
    }

    [Fact]
    public void Each_sort_order_applies_to_the_songs_that_the_player_owns()
    {
        foreach (var song in Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(21).ToList())
            Beatmaps.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);
        var (best, often) = (Beatmaps.Songs[5], Beatmaps.Songs[9]);
        foreach (var song in Beatmaps.Songs) song.PlayedCount = 1;
        (best.PlayedCount, best.HighestScore) = (2, new(best.Root) { normalizedScore = 0.9 });
        (often.PlayedCount, often.HighestScore) = (4, new(often.Root) { normalizedScore = 0.5 });
        Open();
        string Title(BeatmapTemplate song) => Lang.Tran(song.Song!.SongTitleLoc)!;
        string Artist(BeatmapTemplate song) => Lang.Tran(song.Song!.SongArtistLoc)!;
        foreach (var (order, isRight) in new (string, Func<List<BeatmapTemplate>, bool>)[]
        {
            ("Title", own => own.Select(Title).SequenceEqual(own.Select(Title).Order(StringComparer.OrdinalIgnoreCase))),
            ("Artist", own => own.Select(Artist).SequenceEqual(own.Select(Artist).Order(StringComparer.OrdinalIgnoreCase))),
            ("Most played", own => own[0] == often.template && own[1] == best.template
                && own.Take(5).SequenceEqual(Session<ProfileStatsDataProvider>().UpdateUserStatsData().MostPlayedSongs)),
            ("Newest", own => own.SequenceEqual(Beatmaps.Songs.Select(song => song.template!).Reverse())),
            ("Nearest to perfect", own => own[0] == best.template && own[1] == often.template),
        })
        {
            var button = Screen.Object.GetInChildren<SongCollection_SortTypeButton>()!;
            button.Get<UIButton>()!.OnTapped();
            Engine.Frame();
            Assert.Equal(order, button.GetInChildren<TamberText>()!.Text);
            Assert.Distinct(Listed);
            var own = Listed[..Beatmaps.Songs.Count];
            Assert.True(isRight(own), $"{order}: {string.Join(", ", own.Select(song => song.idLabel))}");
        }
    }

    [Fact]
    public void The_players_songs_form_one_section_that_begins_with_the_best_score()
    {
        var played = Beatmaps.Songs[^1];
        (played.PlayedCount, played.HighestScore) = (1, new(played.Root) { normalizedScore = 0.1 });
        Open();
        Assert.Equal(played.template, Listed[0]);
        var section = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Configs.Take(1 + Beatmaps.Songs.Count);
        Assert.Equal("collection-yours", Assert.Single(section, static row => row.Song == null).TitleId);
    }

    [Fact]
    public void Every_way_to_close_the_collection_runs_the_callback_and_resets_the_filters()
    {
        var roosters = Session<UserRoosters>();
        var answers = 0;
        void Ask(SongCollectionController.Style style) =>
            Menus<Signal<SongCollectionController.ShowSongCollectionEvent>>().Dispatch(new(style));
        Ask(SongCollectionController.Style.WantsHide);
        foreach (var leave in (Action[])[() => Screen.Close(), () => Ask(SongCollectionController.Style.WantsHide),
            () => Ask(SongCollectionController.Style.Toggle), PressBack])
        {
            roosters.Cmd_Add(UserBeatmaps.GetRoosterQueryFor(Beatmaps.Songs[0].template!));
            Session<EventBus>().Fire(new SongCollectionController.JumpToSongCollectionEvent
            {
                FiltersToSet = [Filter("rock"), Filter("hard")], OnCloseCustomCallback = () => answers++,
            });
            Until(() => Screen is { State: ScreenState.Active });
            Ask(SongCollectionController.Style.WantsShow);
            Assert.Equal([Filter("rock"), Filter("hard")], Model.ActiveFilters);
            var before = answers;
            leave();
            Until(() => answers > before);
            Assert.Equal(ScreenState.Inactive, Screen.State);
            Assert.Equal([Filter("all")], Model.ActiveFilters);
            Assert.False(roosters.Contains(UserBeatmaps.GetRoosterQueryForAllSongs()));
            Until(() => !Session<InteractionLocker>().Locked);
        }
        Assert.Equal(4, answers);
    }

    [Fact]
    public void A_song_chosen_from_the_list_is_selected_at_home_but_a_locked_one_is_only_previewed()
    {
        Open();
        var list = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!;
        var second = Session<FtueTaggedUis>().FindLastActiveElementById("songCollection-song2")!.FtueTaggableGameObject;
        Assert.Equal(Listed[1], second.Get<SongListSongElement>()!.BeatmapTemplate);
        var toWin = Listed.First(song => !Beatmaps.IsOwned(song));
        list.SongItemSelected(isUnlocked: false, toWin);
        Frames(1);
        Assert.Equal(toWin, list.CurrentPreviewingBeatmap);
        Assert.Equal(ScreenState.Active, Screen.State);
        // Selecting music elsewhere, for example in an offer above the list, ends the preview.
        Session<AppMusicSelector>().SelectMusic(Listed[0].Song);
        Frames(1);
        Assert.Null(list.CurrentPreviewingBeatmap);

        var song = Beatmaps.Songs[^1].template!;
        Assert.NotEqual(song, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
        list.SongItemSelected(isUnlocked: true, song);
        Until(() => Screen.State == ScreenState.Inactive);
        Assert.Equal(song, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    [Fact]
    public void Tutorials_are_notified_when_the_first_song_in_the_collections_list_is_tapped()
    {
        Open();
        var list = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!;
        Menus<Signal<SongCollection_SearchEvent>>().Dispatch(new() { beatmapsToShow = [Listed[1]] });
        EngineFrames.Pass(5);
        Session<FtueUiElements>().RefreshAllElements();
        var row = Assert.Single(list.Object.GetAllInChildren<SongListSongElement>());

        List<FtueTriggerEvent> told = [];
        Session<Signal<FtueTriggerEvent>>().Add(told.Add);
        row.Object.Get<UIButton>()!.OnTapped();
        Assert.Equal("songCollection-song1", told.Find(static one => one.EventType == FtueTriggerEventType.OnTriggerableClicked).TriggerId);
    }

    [Fact]
    public void Search_results_are_shown_from_the_first_one_however_far_the_list_was_scrolled()
    {
        Open();
        var list = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!;
        var scroll = list.GetInParents<ScrollView>()!;
        var top = scroll.Content!.AnchoredPosition.Y;
        scroll.NormalizedPosition = default;
        Frames(5);
        Assert.True(scroll.Content.AnchoredPosition.Y > top + 1000);
        // The results fill so many rows that the list could keep its position, but it must scroll to the first result.
        Menus<Signal<SongCollection_SearchEvent>>().Dispatch(new() { beatmapsToShow = [.. Listed.Take(20)] });
        Frames(5);
        Assert.InRange(scroll.Content.AnchoredPosition.Y, top, top + 50);
    }

    /// <summary>A search returns the rows to their pool and reuses them.</summary>
    [Fact]
    public void A_liked_songs_heart_lights_up_even_in_a_reused_row()
    {
        Open();
        foreach (var label in (string[])["rock", "unowned"])
        {
            Menus<SongCollectionFilterController>().ClearFilters();
            Menus<SongCollectionFilterController>().ToggleFilter(Filter(label), enableMultiFilters: false);
            EngineFrames.Pass(5);
        }
        var list = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!;
        var row = list.ActiveElements.OfType<SongCollection_SongList_SingleSongItem>().First().Object.Get<SongListSongElement>()!;
        list.SongItemToggleLiked(row);
        Assert.True(row.Object.Get<FlowMultiToggle>()!["IsLiked"]);
    }

    [Fact]
    public void Liking_and_unliking_a_song_have_their_own_sounds()
    {
        List<AudioTrigger?> heard = [];
        Session<EventBus>().AddListener<PostAudioTrigger>(posted => heard.Add(posted.AudioTrigger));
        var heart = Find<PlaySongScreen>().Object.GetInChildren<PlaySongScreenLikeButton>()!.Get<UIButton>()!;
        var song = Menus<PlaySongScreenModel>().CurrentBeatmapTemplate;
        foreach (var isLiked in (bool[])[true, false])
        {
            heart.OnTapped();
            Assert.Equal(isLiked, Session<UserLikedBeatmaps>().IsLikedBeatmap(song));
            Assert.Equal(isLiked ? Config.GameConfig.Audio.UISongLike : Config.GameConfig.Audio.UISongUnlike, heard[^1]);
        }
    }

    [Fact]
    public void A_long_swipe_leads_only_to_the_next_song_and_a_very_short_swipe_does_nothing()
    {
        var (shuffle, home) = (Session<ShufflePlayModel>(), Menus<PlaySongScreenModel>());
        var (first, next) = (home.CurrentBeatmapTemplate, shuffle.NextBeatmap!.template);
        var element = Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object.GetInChildren<ShufflePlayElement>()!;
        Swipe(-60);
        Assert.False(element.Animating);
        Swipe(-500);
        Assert.True(element.Animating);
        Until(() => !element.Animating);
        Assert.Equal(next, home.CurrentBeatmapTemplate);
        EngineFrames.Pass(10);
        Swipe(200);
        Until(() => !element.Animating);
        Assert.Equal(first, home.CurrentBeatmapTemplate);
        Assert.Null(shuffle.PreviousBeatmap);
        // The swipe doesn't count as a tap on the cover, which would start a play.
        Assert.Equal(ScreenState.Active, Session<UIContainer>().GetScreen<PlaySongScreen>()!.State);
    }

    [Theory]
    [InlineData("Next", "Next", "Next"), InlineData("Next", "Previous")]
    public void Only_the_last_of_the_buttons_pressed_while_the_covers_slide_takes_effect(params string[] wishes)
    {
        var (shuffle, row) = (Session<ShufflePlayModel>(), Find<PlaySongScreen>().Object.GetInChildren<ShufflePlayElement>()!);
        Press(row.Object, "Next");
        Until(() => !row.Animating);
        Press(row.Object, "Next");
        var wished = wishes[^1] == "Next" ? shuffle.NextBeatmap : shuffle.PreviousBeatmap;
        foreach (var wish in wishes) Press(row.Object, wish);
        Until(() => !row.Animating);
        Frames(30);
        Assert.Equal(wished!.template, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    /// <summary>By the second tap, the cover that was tapped first has moved to the middle.</summary>
    [Fact]
    public void Tapping_the_next_cover_twice_moves_on_by_two_songs()
    {
        var second = Session<ShufflePlayModel>().SecondNextBeatmap!.template;
        var row = Find<PlaySongScreen>().GetInChildren<ShufflePlayElement>()!.Rect.ScreenArea;
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended, TouchPhase.Began, TouchPhase.Ended])
        {
            Input.Inject(0, phase, new(row.Max.X - 90, row.Center.Y));
            Frames(4);
        }
        Frames(60);
        Assert.Equal(second, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    [Fact]
    public void Light_and_music_do_not_change_to_the_next_song_if_the_player_leaves_home_while_the_covers_slide()
    {
        var (home, element) = (Find<PlaySongScreen>(), Find<PlaySongScreen>().Object.GetInChildren<ShufflePlayElement>()!);
        var (next, heard) = (Session<ShufflePlayModel>().NextBeatmap!.template, Session<AppMusicSelector>().SongTemplate);
        List<MainMenuBackgroundMode> lights = [];
        Menus<EventBus>().AddListener<SetMainMenuBackgroundEvent>(light => lights.Add(light.Mode));
        Session<ShufflePlayController>().MoveToNextBeatmap(isAutoShuffle: false);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Shop);
        Until(() => !element.Animating && home.State == ScreenState.Inactive);
        Assert.Equal([MainMenuBackgroundMode.Default], lights);
        Assert.Equal((next, heard), (Menus<PlaySongScreenModel>().CurrentBeatmapTemplate, Session<AppMusicSelector>().SongTemplate));
    }

    [Fact]
    public void The_deluxe_filter_names_the_venue_that_unlocks_deluxe_songs()
    {
        Open();
        Press(Screen.Object, "Deluxe");
        Engine.Frame();
        Assert.Empty(Screen.Object.GetInChildren<SongCollection_SongListFiller>()!.Configs);
        var venue = Config.GameConfig.Venues.First(static venue => venue.idLabel == "theatre");
        Assert.Contains(Lang.Tran(venue.nameLoc)!,
            Screen.Object.GetInChildren<DeluxeModeFeatureUnlocksElement>()!.Object.Find("From")!.Get<TamberText>()!.Text);
        Press(Screen.Object, "Deluxe");
        Engine.Frame();
        Assert.False(Screen.Object.GetInChildren<DeluxeModeFeatureUnlocksElement>());
    }

    /// <summary>
    /// The number on the collection's button at home includes new deluxe songs, so players look for them in the collection.
    /// </summary>
    [Fact]
    public void A_badge_on_the_deluxe_filter_counts_new_deluxe_songs_until_they_are_listed()
    {
        var won = Config.SongConfig.Beatmaps.First(song => song.GetBeatmapType() == BeatmapVariantType.Promode && !Beatmaps.IsOwned(song));
        Session<UnlockSongProcess>().Cmd_UnlockSong(won, BeatmapRewardSource.VinylRecordBox, null, null);
        Open();
        var badge = Screen.Object.FindInChildren("NewDeluxe")!;
        Assert.Equal("1", badge.Find("Count")!.Get<TamberText>()!.Text);
        Press(Screen.Object, "Deluxe");
        Engine.Frame();
        Assert.Equal((won, false), (Listed[0], badge.Get<Rooster>()!.Roostering));
    }

    [Fact]
    public void The_deluxe_filter_works_at_the_first_tap_after_the_collection_opened_with_regular_songs()
    {
        Menus<EventBus>().Fire(
            new SongCollectionController.JumpToSongCollectionEvent { BeatmapVariantTypeToSet = BeatmapVariantType.Regular });
        Until(() => Screen is { State: ScreenState.Active });
        Press(Screen.Object, "Deluxe");
        Assert.Equal(BeatmapVariantType.Promode, Model.VariantTypeFilter);
    }

    static void Swipe(float by)
    {
        for (var i = 0; i <= 6; i++)
        {
            Input.Inject(1, i == 0 ? TouchPhase.Began : i == 6 ? TouchPhase.Ended : TouchPhase.Moved,
                new(540 + by * Math.Min(i, 5) / 5, 1400), Time.Unscaled);
            Engine.Frame();
        }
    }

    [Fact]
    public void A_carousel_starts_with_its_first_song_and_repeats_after_the_last()
    {
        var parent = Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object;
        var songs = Beatmaps.Songs.Select(static song => song.template!).ToList();
        // Unlike the shipped template, this one starts with the first song.
        var inOrder = Template.Parse("in_order", """
            <Template id="in_order" extends="screens/season/songs">
              <Set on="." SongCarouselBehaviourSingleItem.RandomizeFirstSong="false"/>
            </Template>
            """);
        foreach (var template in (Template[])[inOrder, Assets.Load<Template>("songs/carousel_band")!])
        {
            var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(template.Original, parent)!;
            carousel.Clear();
            var name = carousel.GetInChildren<SongCarouselNameDisplay>();
            if (name) Assert.Equal(0, name.Object.Get<CanvasGroup>()!.Alpha);
            List<BeatmapTemplate> heard = [];
            carousel.Setup(songs, heard.Add);
            Until(() => heard.Count > songs.Count);
            Assert.Equal([.. songs, songs[0]], heard);
            // If the template shows a song name, the name changes with the song.
            if (name)
                Until(() => name.Object.Find("Title")!.Get<TamberText>()!.Text == Lang.Tran(carousel.CurrentBeatmap!.Song!.SongTitleLoc));
            carousel.Object.Destroy();
        }
    }

    [Fact]
    public void Rows_and_carousels_work_without_the_parts_that_their_template_omits()
    {
        var row = Menus<VantorFactory>().InstantiateFromPrefab<SongListSongElement>(Template.Parse("bare", """
            <Template id="bare" size="10 10"><SongCarouselView/>
              <SongListSongElement selectSongButton="#." toggleLikeButton="#." heartSourceLocation="#."/>
              <UIButton inputComponent="#."/><UIInteractionComponent/>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        var (song, carousel) = (Beatmaps.Songs[0].template!, row.Get<SongCarouselView>()!);
        BeatmapTemplate? chosen = null;
        row.Setup(song, (_, selected) => chosen = selected, static _ => { }, static _ => { }, static _ => null);
        carousel.Setup([song]);
        carousel.PlayCurrentBeatmap();
        Engine.Frame();
        row.Get<UIButton>()!.OnTapped();
        row.Clear();
        Assert.Equal((song, null), (chosen, carousel.CurrentBeatmap));
    }

    [Fact]
    public void A_reused_row_stops_the_like_animation_of_its_last_song()
    {
        var row = Menus<VantorFactory>().InstantiateFromPrefab<SongListSongElement>(Template.Parse("wishful", """
            <Template id="wishful" size="10 10">
              <SongListSongElement selectSongButton="#." toggleLikeButton="#." heartSourceLocation="#." scoreText="#Score"
                addedToWishListAnimation="#Grow"/>
              <UIButton/>
              <FlowMotion id="Grow" Activation="Never">
                <Step Target="#Heart" Duration="0.25"><Scale Direction="OutTo" Scale="2 2 1"/></Step>
              </FlowMotion>
              <Object name="Heart" size="10 10"/>
              <Object name="Score" size="10 10"><TamberText font="@title"/></Object>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        var (heart, score) = (row.Object.FindInChildren("Heart")!, row.Object.FindInChildren("Score")!);
        void Show(BeatmapTemplate song) =>
            row.Setup(song, static (_, _) => { }, _ => Menus<SongLikes>().Toggle(song), static _ => { }, static _ => null);

        Show(Config.SongConfig.Beatmaps.First(song => !Beatmaps.IsOwned(song) && song.GetBeatmapType() == BeatmapVariantType.Regular
            && Session<CampaignSongsSystem>().IsSongAvailableInUserRank(song)));
        row.Get<UIButton>()!.OnTapped();
        Until(() => heart.LocalScale.X > 1.99f);
        Assert.False(score.Active);

        row.Clear();
        Show(Beatmaps.Songs[0].template!);
        Assert.Equal((1, true), (heart.LocalScale.X, score.Active));
    }

    [Fact]
    public void New_players_see_the_song_list_scroll_slowly()
    {
        Open();
        var filler = Screen.Object.GetInChildren<SongCollection_SongListFiller>()!;
        var list = filler.GetFlowList();
        filler.StartFtueScrollInAnimation();
        Frames(60);
        Assert.True(list.IsAutoScrolling);
        Until(() => !list.IsAutoScrolling && !Session<InteractionLocker>().Locked);
    }

    [Fact]
    public void A_star_fades_out_for_a_song_that_lacks_it_and_reappears_for_a_song_that_has_it()
    {
        var star = Menus<VantorFactory>().InstantiateFromPrefab<StarElement>(Template.Parse("star", """
            <Template id="star" size="10 10">
              <StarElement States="#." FadeOutAnim="#Fade" ActiveStar="#Full"/>
              <FlowMultiToggle><state name="Active" activeWhileOn="#Full"/></FlowMultiToggle>
              <FlowMotion id="Fade" Activation="Never"><Step Target="#Full" Duration="0.2"><Fade Direction="OutTo" Alpha="0"/></Step></FlowMotion>
              <Object name="Full" size="10 10"><CanvasGroup/><Image/></Object>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        var full = star.Object.FindInChildren("Full")!;
        bool IsSeen() => full.Active && full.Get<CanvasGroup>()!.Alpha > 0;
        star.Setup(true);
        Frames(2);

        star.Setup(false);
        star.Change(was: true, now: false);
        Frames(2);
        Assert.True(IsSeen());
        Until(() => !IsSeen());

        star.Setup(false);
        Frames(2);
        Assert.False(IsSeen());
        star.Setup(true);
        Frames(2);
        Assert.True(IsSeen());
    }

    [Fact]
    public void The_song_list_can_show_the_number_of_owned_songs_and_keep_its_filters_visible_while_scrolling()
    {
        var list = Menus<VantorFactory>().InstantiateFromPrefab<SongCollection_SongListFiller>(Template.Parse("list", """
            <Template id="list" size="1000 800">
              <FlowListScroll content="#Content" viewport="#." padding="0 0 8 0"/>
              <SongCollection_SongListFiller flowListScroll="#." singleSongItemPrefab="#Song" headerItemPrefab="#Header"
                deluxeUnlockItemPrefab="#DeluxeHow" yourSongsCountItemPrefab="#Yours" filterItemPrefab="#Filters" stickyFilter="#Pinned"/>
              <Object name="Content" at="top" height="400" pivot="0.5 1">
                <Use template="screens/collection/song_row" name="Song"/>
                <Use template="screens/collection/header_row" name="Header"/>
                <Use template="screens/collection/deluxe_row" name="DeluxeHow"/>
                <Object name="Yours" size="1000 90"><SongCollection_SongList_YourSongsCountItem countLabel="#."/><TamberText/></Object>
                <Object name="Filters" size="1000 90"><SongCollection_SongList_FilterItem/></Object>
              </Object>
              <Object name="Pinned" at="top" size="1000 90" pivot="0.5 0.5"><SongCollection_SongList_FilterItem/></Object>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        var pinned = list.Object.Find("Pinned")!;
        Frames(5);
        var yours = Assert.Single(list.ActiveElements.OfType<SongCollection_SongList_YourSongsCountItem>());
        Assert.Equal(list.Configs.Count(row => Beatmaps.IsOwned(row.Song)).ToString(), yours.Get<TamberText>()!.Text);
        Assert.False(pinned.Active);

        list.GetFlowList().GoToListItem(20);
        Frames(5);
        Assert.True(pinned.Active);
    }

    [Fact]
    public void The_deluxe_filter_is_hidden_while_a_wishlist_box_waits_for_likes()
    {
        foreach (var isForBox in (bool[])[true, false])
        {
            Menus<EventBus>().Fire(new SongCollectionController.JumpToSongCollectionEvent { OpeningWishlistBox = isForBox });
            Until(IsOpen<SongCollectionScreen>);
            Assert.Equal(!isForBox, Screen.Object.GetInChildren<SongCollection_DeluxeFilterToggle>() != null);
        }
    }

    [Fact]
    public void The_collections_button_shows_one_cover_after_another_without_a_gap()
    {
        var pictures = Find<PlaySongScreen>().Object.GetInChildren<AlbumArtworkFader>()!.Object.GetAllInChildren<DynamicContextImage>()
            .Select(static picture => picture.Image!).ToList();
        bool IsWhole(Image picture) => picture.IsActiveAndEnabled && picture.Sprite && picture.Color.A == 1;
        Until(() => pictures.All(IsWhole));
        HashSet<Sprite> seen = [];
        for (var frame = 0; frame < 300; frame++)
        {
            Frames(1);
            Assert.Contains(pictures, IsWhole);
            seen.Add(pictures.MaxBy(static picture => picture.Object.SiblingIndex)!.Sprite!);
        }
        Assert.Equal(3, seen.Count);
    }

    [Fact]
    public void A_cover_that_cannot_be_loaded_is_skipped_and_the_next_one_is_shown_for_its_full_time()
    {
        var fader = Find<PlaySongScreen>().Object.GetInChildren<AlbumArtworkFader>()!;
        var songs = Beatmaps.Songs.Select(static song => song.template!).DistinctBy(static song => song.Song).Take(2);
        fader.Setup([.. songs, new() { Song = new() { id = 999, CoverArtAsset = new() { id = "songs/lost/cover" } } }]);
        List<(Sprite? Cover, double Since)> shown = [];
        for (var end = Time.Now + 40; Time.Now < end; Frames(1))
        {
            var cover = fader.Object.GetAllInChildren<DynamicContextImage>().Select(static picture => picture.Image!)
                .Where(static picture => picture.IsActiveAndEnabled && picture.Color.A > 0.5f)
                .OrderByDescending(static picture => picture.Object.SiblingIndex).Select(static picture => picture.Sprite).FirstOrDefault();
            if (shown.Count == 0 || shown[^1].Cover != cover) shown.Add((cover, Time.Now));
        }
        var turns = shown.SkipWhile(static turn => turn.Cover == null).ToList();
        Assert.Equal(2, turns.Select(static turn => turn.Cover).Distinct().Count());
        Assert.InRange(turns.Count, 4, 10);
        Assert.All(turns.Zip(turns.Skip(1)), static pair => Assert.InRange(pair.Second.Since - pair.First.Since, 3.9, 13));
    }

    [Fact]
    public void An_auto_scrolling_carousel_reports_no_duration_for_its_songs()
    {
        var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(
            Assets.Load<Template>("songs/carousel_band")!.Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        carousel.SetSendSetMusicEvents(true);
        carousel.Setup([.. Beatmaps.Songs.Select(static song => song.template!)]);
        Until(() => Menus<SongCarouselModel>().LastBeatmapSet != null);
        Assert.Equal(0, Menus<SongCarouselModel>().LastBeatmapDurationSecs);
    }

    [Fact]
    public void A_background_blends_into_a_songs_colours_unless_another_blend_is_still_running()
    {
        var background = Menus<VantorFactory>().InstantiateFromPrefab<SongBackgroundElement>(Template.Parse("background", """
            <Template id="background"><SongBackgroundElement gradientCore="#."/><FlowImage/><GradientCore/></Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        Color Shown() => background.Object.Get<GradientCore>()!.Gradient!.Evaluate(0);
        static Color Of(SongTemplate song) => song.GetColorGradient().Evaluate(0);
        SongTemplate[] songs = [.. Config.SongConfig.Beatmaps.Select(static beatmap => beatmap.Song!).DistinctBy(Of).Take(3)];

        background.Setup(songs[0], animate: false);
        background.Setup(songs[1], animate: true);
        Engine.Frame();
        // Setting the same song again doesn't skip the animation.
        background.Setup(songs[1], animate: true);
        Assert.NotEqual(Of(songs[1]), Shown());
        background.Setup(songs[2], animate: true);
        Assert.Equal(Of(songs[2]), Shown());
        background.Setup(songs[0], animate: true);
        Assert.Equal(Of(songs[2]), Shown());
        Until(() => Shown() == Of(songs[0]));
        // With a duration of 0, the colours change at once. None of the previous gradient's keys remain.
        background.Setup(Vantor.Animation.Gradient.Parse("0 #000000FF, 0.3 #FFFFFFFF, 1 #000000FF"));
        background.Follow(songs[1], instant: false, duration: 0);
        Engine.Frame();
        Assert.Equal(songs[1].GetColorGradient().ColorKeys, background.CurrentGradient!.ColorKeys);
    }

    [Fact]
    public void A_carousel_mirror_shows_the_song_and_the_progress_of_another_carousel()
    {
        Menus<SongCarouselModel>();
        var song = Beatmaps.Songs[1].template!;
        Menus<Signal<SongCarouselSetMusicEvent>>().Dispatch(new(song, 20));
        EngineFrames.Pass(150);
        var mirror = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselMirrorBehaviour>(Template.Parse("mirror", """
            <Template id="mirror"><SongInfoElement SongName="#Name"/>
              <SongCarouselMirrorBehaviour elementA="#." timeProgressElement="#Bar" setupViewOnInitialiseBeatmap="true"/>
              <Object name="Name"><TamberText/></Object><Object name="Bar"><Image type="Filled"/></Object>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        Engine.Frame();
        Assert.Equal(Lang.Tran(song.Song!.SongTitleLoc), mirror.Object.Find("Name")!.Get<TamberText>()!.Text);
        Assert.Equal(0.25f, mirror.Object.Find("Bar")!.Get<Image>()!.FillAmount, 0.01f);
        // Another carousel announces its first song.
        Menus<Signal<SongCarouselInitialiseMusicEvent>>().Dispatch(new(Beatmaps.Songs[0].template));
        Assert.Equal(Lang.Tran(Beatmaps.Songs[0].template!.Song!.SongTitleLoc), mirror.Object.Find("Name")!.Get<TamberText>()!.Text);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void A_static_song_list_plays_no_song_until_it_moves_to_another_one(bool movesByItself)
    {
        var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(Template.Parse("list", $"""
            <Template id="list"><SongCarouselView behaviour="#."/>
              <SongCarouselBehaviourStaticList AutoScrollBetweenSongs="{(movesByItself ? "true" : "false")}"/>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        BeatmapTemplate[] songs = [Beatmaps.Songs[0].template!, Beatmaps.Songs[1].template!];
        List<BeatmapTemplate> heard = [];
        carousel.Setup(songs, heard.Add);
        Frames(5);
        Assert.Equal(movesByItself ? [songs[1]] : [], heard);
    }

    [Fact]
    public void A_carousel_can_start_its_music_with_the_second_song()
    {
        var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(Template.Parse("late", """
            <Template id="late"><SongCarouselView behaviour="#."/>
              <SongCarouselBehaviourSingleItem AutoPlayFirstSong="false" TimeBetweenSongs="1"/>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        BeatmapTemplate[] songs = [Beatmaps.Songs[0].template!, Beatmaps.Songs[1].template!];
        List<BeatmapTemplate> heard = [];
        carousel.Setup(songs, heard.Add);
        Until(() => heard.Count > 0);
        Assert.Equal(songs[1], heard[0]);
    }

    [Theory]
    [InlineData(1), InlineData(0)]
    public void A_carousels_song_is_shown_for_its_full_time_after_it_has_slid_in(int time)
    {
        var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(Template.Parse("band", $"""
            <Template id="band" extends="songs/carousel_band">
              <Set on="." SongCarouselBehaviourAutoScroll.durationOnSong="{time}"
                SongCarouselBehaviourAutoScroll.animateToNextSongDuration="2"/>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        List<double> heardAt = [];
        carousel.Setup([Beatmaps.Songs[0].template!, Beatmaps.Songs[1].template!], _ => heardAt.Add(Time.Now));
        Until(() => heardAt.Count == 3);
        Assert.Equal(time, heardAt[1] - heardAt[0], 0.1);
        Assert.Equal(time + 2, heardAt[2] - heardAt[1], 0.1);
    }

    [Fact]
    public void A_carousel_with_two_slots_uses_them_alternately()
    {
        var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(Template.Parse("slots", """
            <Template id="slots"><SongCarouselView behaviour="#."/>
              <SongCarouselBehaviourSingleItem elementA="#A" elementB="#B" showElementA="#." RandomizeFirstSong="false"/>
              <FlowMultiToggle><State name="First" activeWhileOn="#A"/></FlowMultiToggle>
              <Object name="A"><SongInfoElement SongName="#."/><TamberText/></Object>
              <Object name="B"><SongInfoElement SongName="#."/><TamberText/></Object>
            </Template>
            """).Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        BeatmapTemplate[] songs = [Beatmaps.Songs[0].template!, Beatmaps.Songs[1].template!];
        carousel.Setup(songs);
        foreach (var (song, slot) in new[] { (songs[0], "A"), (songs[1], "B"), (songs[0], "A") })
        {
            carousel.ChooseBeatmap(song);
            Engine.Frame();
            Assert.Equal(Lang.Tran(song.Song!.SongTitleLoc), carousel.Object.Find(slot)!.Get<TamberText>()!.Text);
            Assert.Equal(slot == "A", carousel.Object.Find("A")!.Active);
        }
    }

    [Theory]
    [InlineData(1, true, 2), InlineData(0, true, 0), InlineData(1, false, 0), InlineData(60, true, 3)]
    public void A_carousel_can_be_configured_to_play_a_sound_once_before_each_change_of_song(float time, bool isEnabled, int expected)
    {
        var audio = Config.GameConfig.Audio;
        (audio.SongChangeAnticipationTime, audio.SongChangeAnticipationEvent) = (time, new(Config.GameConfig.Root));
        if (isEnabled) Config.GameConfig.FeatureFlags.MusicChangeAnticipationEventEnabled = new() { matches = [new()] };
        var announced = 0;
        Menus<EventBus>()
            .AddListener<PostAudioTrigger>(post => announced += post.AudioTrigger == audio.SongChangeAnticipationEvent ? 1 : 0);
        var carousel = Menus<VantorFactory>().InstantiateFromPrefab<SongCarouselView>(
            Assets.Load<Template>("songs/carousel_band")!.Original, Session<UIContainer>().GetScreen<PlaySongScreen>()!.Object)!;
        var heard = 0;
        carousel.Setup([.. Beatmaps.Songs.Select(static song => song.template!)], _ => heard++);
        Until(() => heard == 3);
        Assert.Equal(expected, announced);
    }

    [Fact]
    public void The_wishlist_adds_a_row_of_places_when_the_last_free_place_is_used()
    {
        Open();
        Press(Screen.Object, "ToWishes");
        var list = Screen.Object.GetInChildren<SongCollection_WishListFiller>()!;
        var toWin = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList();
        var liked = 0;
        foreach (var (wishes, places) in ((int, int)[])[(0, 3), (2, 3), (3, 6), (5, 6)])
        {
            for (; liked < wishes; liked++) Menus<SongLikes>().Toggle(toWin[liked]);
            Press(Screen.Object, "ToSongs");
            Press(Screen.Object, "ToWishes");
            Engine.Frame();
            Assert.Equal(toWin.Take(wishes).Concat(Enumerable.Repeat<BeatmapTemplate?>(null, places - wishes)),
                list.Configs.SelectMany(static row => row.Songs));
        }
        // Tapping an empty place of the wishlist lists the songs that can be wished for.
        Screen.Object.GetAllInChildren<WishListElement>().Last().Get<UIButton>()!.OnTapped();
        Engine.Frame();
        Assert.Equal(toWin.ToHashSet(), Listed.ToHashSet());
    }

    [Theory]
    [InlineData(false, "ToWishes", "ToSongs"), InlineData(false, "ToCases", "ToSongs"), InlineData(false, "ToSongs")]
    [InlineData(true, "ToWishes", "ToSongs")]
    public void Filters_set_by_the_wishlist_are_removed_but_the_players_own_filters_stay(
        bool isOwnChoice, params string[] tabs)
    {
        var filters = Menus<SongCollectionFilterController>();
        Open();
        filters.ToggleFilter(Filter("rock"), enableMultiFilters: false);
        if (isOwnChoice) filters.ToggleFilter(Filter("unowned"), enableMultiFilters: false);
        Press(Screen.Object, "ToWishes");
        Engine.Frame();
        Screen.Object.GetAllInChildren<WishListElement>().Last().Get<UIButton>()!.OnTapped();
        Assert.Equal([Filter("rock"), Filter("unowned")], Model.ActiveFilters);
        foreach (var tab in tabs) Press(Screen.Object, tab);
        Assert.Equal(isOwnChoice ? [Filter("rock"), Filter("unowned")] : [Filter("rock")], Model.ActiveFilters);
    }

    [Fact]
    public void Players_who_open_the_collection_for_the_wishlist_see_only_unowned_songs_even_after_changing_tabs()
    {
        // Opens the collection with only unowned songs twice: first with a temporary filter, which a change of tabs removes, and then for a
        // player who comes only for the wishlist, with a filter that stays.
        foreach (var isOnlyForWishes in (bool[])[false, true])
        {
            Menus<EventBus>().Fire(new SongCollectionController.JumpToSongCollectionEvent
            {
                FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OnlyShowWishlistRelated = isOnlyForWishes,
            });
            Until(IsOpen<SongCollectionScreen>);
        }
        Press(Screen.Object, "ToWishes");
        Press(Screen.Object, "ToSongs");
        Assert.Equal([Filter("unowned")], Model.ActiveFilters);
        // This visit didn't show the player's new songs, so they stay marked as new.
        var roosters = Session<UserRoosters>();
        roosters.Cmd_Add(UserBeatmaps.GetRoosterQueryFor(Beatmaps.Songs[0].template!));
        Screen.Close();
        Until(() => Screen.State == ScreenState.Inactive);
        Assert.True(roosters.Contains(UserBeatmaps.GetRoosterQueryForAllSongs()));
    }

    [Theory, InlineData(4, "3 or more"), InlineData(1000, "One wish is enough")]
    public void The_wishlist_says_how_many_wishes_are_needed_to_open_its_box(int songsLeftForJustOne, string said)
    {
        Config.GameConfig.WishlistSettings.numberOfBeatmapsLeftBeforeRequireJustOne = songsLeftForJustOne;
        Open();
        Press(Screen.Object, "ToWishes");
        Assert.Contains(Screen.Object.GetAllInChildren<TamberText>(), label => label.Text.Contains(said));
    }

    [Fact]
    public void The_wishlist_says_how_many_cards_its_next_box_still_needs()
    {
        Open();
        Press(Screen.Object, "ToWishes");
        Assert.Contains(Screen.Object.GetAllInChildren<TamberText>(), static label => label.Text.Contains("next wishlist box: 8"));
    }

    [Fact]
    public void The_wishlist_is_filled_at_random_only_if_the_player_agrees()
    {
        var (likes, isClosed) = (Session<LikedBeatmapsSystem>(), false);
        Menus<EventBus>()
            .Fire(new SongCollectionController.JumpToSongCollectionEvent { OpeningWishlistBox = true, OnCloseCustomCallback = () =>
                isClosed = true });
        foreach (var answer in (string[])["ButtonA", "ButtonB"])
        {
            Until(IsOpen<SongCollectionScreen>);
            Press(Screen.Object, "Fill");
            PopupScreen? question = null;
            Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active } open, ..]
                && !Session<InteractionLocker>().Locked && (question = open));
            Assert.False(isClosed || likes.HasEnoughLikedSongsToOpen());
            Press(question!.Object, answer);
            Until(() => !question);
        }
        Until(() => isClosed);
        Assert.True(likes.HasEnoughLikedSongsToOpen());
    }

    [Fact]
    public void The_tutorial_about_a_wishlist_box_does_not_close_by_itself()
    {
        var config = Config.GameConfig;
        Session<FtueTriggersSystem>().RegisterTrigger(new(config.Root)
        {
            trigger = FtueTriggerEventType.OnTriggerableEntered,
            triggerable = config.FtueTriggerables.First(static at => at.id == "wishlist-box"),
            actions = config.FtueTriggers.First(static lesson => lesson.idLabel == "where-to-play").actions,
        });
        Menus<EventBus>().Fire(new SongCollectionController.JumpToSongCollectionEvent { OpeningWishlistBox = true });
        Until(IsOpen<SongCollectionScreen>);
        Frames(60);
        Assert.NotNull(FindOpen<TutorialPopupBubbleUi>());
    }
}
