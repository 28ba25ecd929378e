using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Tutorials;
using static Kestrine.Rules.Seasons.UserSeasons;

namespace Kestrine.Screens.Tests;

/// <summary>A season, from its first day to the first day of the next one.</summary>
public sealed class SeasonTests : MenusTest
{
    UserSeasons Seasons => Session<UserSeasons>();
    static CurrencyDefinition Gems => Config.GameConfig.CommonCurrencies.HardCurrency!;
    Season_LevelRewardElement Reward(int level, RewardType type) =>
        Find<SeasonDialog>().Object.GetAllInChildren<Season_LevelRewardElement>()
            .First(reward => reward.LevelRewardPointer == Seasons.CreateRewardPointer(level, type) && reward.Name != "Reward");

    void ComeHome()
    {
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsHomeWithoutOffers);
    }

    /// <summary>Whether home is open. Closes the offer that the shop may show for a new season.</summary>
    bool IsHomeWithoutOffers()
    {
        if (IsOpen<ShopItemDetailsDialog>()) Find<ShopItemDetailsDialog>().Close();
        return IsHome();
    }

    /// <summary>Puts a season that isn't running into the player's profile, as after a long absence. Returns the running season.</summary>
    LiveOpsSeasonTemplate ComeBackInNextSeason()
    {
        BeginSeason(points: 0);
        var running = Seasons.ActiveSeason!;
        Seasons.Data.season = Seasons.Seasons.First(season => season != running);
        return running;
    }

    void BeginSeason(int points)
    {
        BecomeGoodEnough();
        ComeHome();
        Assert.True(Seasons.HasActiveSeason);
        GivePoints(points);
    }

    [Fact]
    public void A_reused_countdown_has_its_usual_colour_again_if_much_time_is_left()
    {
        var countdown = Menus<VantorFactory>().InstantiateFromPrefab<TimeLeftElement>(Template.Parse("time", """
            <Template id="time"><TimeLeftElement label="#." hurryColour="#FF0000"/><TamberText color="#00FF00"/></Template>
            """).Original, Find<PlaySongScreen>().Object)!;
        var now = Session<KestrineTime>().Timestamp;
        Color GetColour(int days)
        {
            countdown.Show(now.AddDays(days), "shop-ends-in", TimeSpan.FromDays(3));
            return countdown.Get<TamberText>()!.Color;
        }
        Assert.Equal((new Color(1, 0, 0), new Color(0, 1, 0), new Color(1, 0, 0)), (GetColour(1), GetColour(30), GetColour(2)));
    }

    /// <summary>Earns the player's first stars, without which there is no season.</summary>
    void BecomeGoodEnough()
    {
        Assert.False(Seasons.HasActiveSeason);
        ClimbTo("milestone-2");
    }

    void GivePoints(int points) =>
        Session<Season_SeasonCmds>().RewardPoints(points, Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.SongEnd));

    void Open()
    {
        Press(Find<PlaySongScreen>().Object.GetInChildren<SeasonHomeScreenElement>()!.Object, "Open");
        Until(IsOpen<SeasonDialog>);
    }

    [Fact]
    public void Home_shows_a_new_level_as_reached_only_after_the_season_dialog_has_shown_it()
    {
        BeginSeason(points: 0);
        Open();
        Find<SeasonDialog>().OnRewardSelected(Reward(0, RewardType.Free));
        Until(() => IsOpen<SeasonDialog>() && !Menus<InteractionLocker>().Locked);
        Find<SeasonDialog>().Close();
        Until(IsHomeWithoutOffers);
        GivePoints(Seasons.GetPointsRequiredForIndex(1));
        var tile = Find<PlaySongScreen>().Object.GetInChildren<SeasonHomeScreenElement>()!.Object;
        tile.GetInChildren<SeasonLevelProgressBar>()!.Draw(Seasons.SeasonPoints);
        var reward = tile.GetInChildren<Season_LevelRewardElement>()!;
        Assert.Equal((1, LevelStatus.NotReached), (reward.LevelRewardPointer.LevelIndex, reward.Status));
        Open();
        Find<SeasonDialog>().Close();
        Until(() => reward.Status == LevelStatus.CanClaim);
    }

    [Fact]
    public void The_pass_dialog_works_without_its_optional_parts()
    {
        BeginSeason(points: 0);
        var page = Menus<VantorFactory>().InstantiateUIScreen<SeasonPurchasePremiumPassDialog>(Template.Parse("page", """
            <Template id="page" extends="screens/dialog"><SeasonPurchasePremiumPassDialog/></Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        page.Enter();
        Until(() => page.State == ScreenState.Active);
    }

    [Fact]
    public void The_pass_dialog_adds_all_rewards_to_the_parent_of_their_template()
    {
        BeginSeason(points: 0);
        var page = Menus<VantorFactory>().InstantiateUIScreen<SeasonPurchasePremiumPassDialog>(Template.Parse("page", """
            <Template id="page" extends="screens/dialog"><SeasonPurchasePremiumPassDialog rewardsArea="#Area" rewardTemplate="#Entry"/>
              <Object name="Area"><Object name="Grid"><Object name="Entry"><RewardWithButtonElement/></Object></Object></Object>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        page.Setup(null);
        page.Enter();
        Until(() => page.State == ScreenState.Active);
        Assert.Equal(
            Seasons.SeasonRewards.premiumCollatedRewards.Count,
            page.Object.FindInChildren("Grid")!.GetAllInChildren<RewardWithButtonElement>().Length);
    }

    [Fact]
    public void The_pass_dialog_adds_reached_rewards_to_the_parent_of_their_template_if_there_is_no_holder()
    {
        BeginSeason(points: 0);
        var page = Menus<VantorFactory>().InstantiateUIScreen<SeasonPurchasePremiumPassDialog>(Template.Parse("page", """
            <Template id="page" extends="screens/dialog"><SeasonPurchasePremiumPassDialog rewardTemplate="#Entry"/>
              <Object name="Grid"><Object name="Entry"><RewardWithButtonElement/></Object></Object>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        page.Setup(null);
        page.Enter();
        Until(() => page.State == ScreenState.Active);
        Assert.Single(page.Object.FindInChildren("Grid")!.GetAllInChildren<RewardWithButtonElement>());
    }

    [Fact]
    public void A_new_season_pass_is_shown_before_newly_reached_levels()
    {
        BeginSeason(points: 0);
        GivePoints(Seasons.GetPointsRequiredForIndex(2));
        Session<UserRoosters>().Cmd_Add(GetPremiumPassNotSeenQuery());
        Menus<ScreenManager>().RequestDialog<SeasonDialog>();
        Until(() => !Session<UserRoosters>().Contains(GetPremiumPassNotSeenQuery()));
        Assert.Equal(0, Find<SeasonDialog>().LastSeenLevelIndex);
        Until(() => Find<SeasonDialog>().LastSeenLevelIndex == 2);
    }

    [Fact]
    public void A_season_header_shows_its_song_title_unless_its_options_hide_it()
    {
        BeginSeason(points: 0);
        var header = Menus<VantorFactory>().InstantiateFromPrefab<Season_HeaderElement>(Template.Parse("header", """
            <Template id="header"><Season_HeaderElement songTitle="#Title"/><Object name="Title"/><Season_HeaderOptions/></Template>
            """).Original)!;
        var title = header.Object.Find("Title")!;
        header.Setup(Seasons.ActiveSeason!, options: null);
        Assert.True(title.Active);
        header.Setup(Seasons.ActiveSeason!, header.Get<Season_HeaderOptions>());
        Assert.False(title.Active);
    }

    /// <summary>Claiming a reward pauses the season's songs and closes the dialog.</summary>
    [Fact]
    public void The_songs_of_the_season_keep_changing_after_its_dialog_was_reopened()
    {
        BeginSeason(points: 0);
        Seasons.ActivePassLevels[0].freeReward = new HardGatePassRewardTemplate(Config.Root) { duration = TimeSpan.FromHours(1) };
        Open();
        Find<SeasonDialog>().OnRewardSelected(Reward(0, RewardType.Free));
        Until(() => Find<SeasonDialog>().State == ScreenState.Inactive);
        Menus<ScreenManager>().RequestDialog<SeasonDialog>();
        Until(IsOpen<SeasonDialog>);
        var carousel = Find<SeasonDialog>().GetInChildren<SeasonElement>()!.SongCarousel!;
        var first = carousel.CurrentBeatmap;
        Until(() => carousel.CurrentBeatmap != first);
    }

    /// <summary>Events belong to a season, so no event begins before the next season has begun.</summary>
    [Fact]
    public void The_next_season_and_its_events_begin_after_the_player_has_collected_the_rewards_of_the_last_season()
    {
        BeginSeason(points: 40);
        var last = Seasons.ActiveSeason!;
        SkipTime(Seasons.ActiveSeasonTimeLeft + TimeSpan.FromMinutes(1));
        Until(IsOpen<SeasonEndedDialog>);
        Press(Find<SeasonEndedDialog>().Object, "Collect");
        Until(() =>
        {
            CloseHomePopup();
            return IsHomeWithoutOffers() && Seasons.ActiveSeason != last;
        });
        Assert.True(Menus<MainMenuController>().Has(MainMenuModel.Tab.Events));
    }

    [Fact]
    public void The_progress_to_the_first_level_is_shown_if_that_level_requires_points()
    {
        BeginSeason(points: 0);
        Seasons.ActivePassLevels[0].pointsRequired = Seasons.GetPointsRequiredForIndex(1) / 5 * 4;
        var points = Seasons.GetPointsRequiredForIndex(0) / 2;
        GivePoints(points);
        Open();
        Assert.Equal(-1, Find<SeasonDialog>().LastSeenLevelIndex);
        Assert.Equal(points, Find<SeasonDialog>().GetInChildren<SeasonLevelProgressBar>()!.DrawnPoints!.Value, tolerance: 0.1f);
    }

    [Fact]
    public void The_reward_of_a_reached_level_can_be_claimed_once()
    {
        BeginSeason(points: 0);
        GivePoints(Seasons.GetPointsRequiredForIndex(3) - 1);
        Open();
        Assert.Equal((LevelStatus.CanClaim, LevelStatus.NotReached, LevelStatus.NotReached),
            (Reward(2, RewardType.Free).Status, Reward(3, RewardType.Free).Status, Reward(2, RewardType.Premium).Status));
        Assert.False(Seasons.GetIsNewLevel(2));
        var before = Seasons.GetAllClaimableRewards().Count;
        Menus<SeasonsFrontEnd>().ClaimLevel(Reward(2, RewardType.Free).LevelRewardPointer, null, null);
        Assert.Null(Menus<SeasonsFrontEnd>().ClaimLevel(Reward(2, RewardType.Free).LevelRewardPointer, null, null));
        Assert.Equal(before - 1, Seasons.GetAllClaimableRewards().Count);
    }

    [Fact]
    public void The_replacement_of_a_claimed_reward_is_still_known_after_a_restart()
    {
        BeginSeason(points: 0);
        foreach (var song in Seasons.ActiveSeason!.beatmaps)
            Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.FTUEStartingRewards, null, null);
        Seasons.ActivePassLevels[1].freeReward = new SeasonSongRewardTemplate(Config.Root);
        GivePoints(Seasons.GetPointsRequiredForIndex(2));
        var claimed = Seasons.CreateRewardPointer(1, RewardType.Free);
        var shown = Assert.IsType<CurrencyRewardTemplate>(Menus<SeasonsFrontEnd>().FindRewardToShow(claimed));
        Menus<SeasonsFrontEnd>().ClaimLevel(claimed, null, null);
        Menus<SeasonsFrontEnd>().ClaimLevel(Seasons.CreateRewardPointer(2, RewardType.Free), null, null);
        var given = Assert.IsType<CurrencyRewardTemplate>(Restart().Find(claimed));
        Assert.Equal((shown.Currency, shown.Amount), (given.Currency, given.Amount));
        Assert.Null(Restart().Find(claimed with { LevelIndex = 2 }));
        Restart().Clear();
        Assert.Null(Restart().Find(claimed));

        SeasonReplacementRewards Restart() => Menus<DiInjector>().CreateInstance<SeasonReplacementRewards>();
    }

    [Fact]
    public void The_pass_dialog_shows_the_same_rewards_before_and_after_they_are_claimed()
    {
        BeginSeason(points: 0);
        var last = Seasons.ActiveSeason!.beatmaps[^1];
        foreach (var song in Seasons.ActiveSeason.beatmaps.Where(song => song != last))
            Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.FTUEStartingRewards, null, null);
        // Both levels promise a song of the season, but the player lacks only one. So the first level gives that song, and the second gives
        // gems instead.
        foreach (var level in Seasons.ActivePassLevels.Take(2)) level.premiumReward = new SeasonSongRewardTemplate(Config.Root);
        GivePoints(Seasons.GetPointsRequiredForIndex(1));
        Session<Season_SeasonCmds>().SetPremiumPassActive(true);
        SeasonPurchasePremiumPassDialog? page = null;
        Menus<ScreenManager>().RequestScreen<SeasonPurchasePremiumPassDialog>(loaded => page = loaded);
        Until(() => page);
        page!.Setup(null);
        page.Enter();
        Until(IsOpen<SeasonPurchasePremiumPassDialog>);

        var (text, promised) = Read();
        var someSong = Lang.Tran("reward-song");
        Assert.Contains(someSong, promised);
        Assert.Equal("Yours already", page.Object.FindInChildren("ReachedTitle")!.Get<TamberText>()!.Text);
        foreach (var level in new[] { 0, 1 })
            Assert.NotNull(Menus<SeasonsFrontEnd>().ClaimLevel(Seasons.CreateRewardPointer(level, RewardType.Premium), null, null));
        var given = Read();
        Assert.Equal(text, given.Text);
        Assert.Equal(promised.Where(static text => text != "?")
            .Select(text => text == someSong ? Lang.Tran(last.Song!.SongTitleLoc!.id) : text), given.Rewards);
        // Another device doesn't know which songs the player got.
        Menus<SeasonReplacementRewards>().Clear();
        Assert.Equal([someSong, someSong], Read().Rewards);

        (string Text, string[] Rewards) Read()
        {
            page.Setup(null);
            Engine.Frame();
            return (page.Object.Find("Text")!.Get<TamberText>()!.Text, [.. page.Object.FindInChildren("Reached")!
                .GetAllInChildren<TamberText>().Select(static text => text.Text).Where(static text => text != "")]);
        }
    }

    [Fact]
    public void A_claimed_level_shows_the_song_that_it_gave()
    {
        BeginSeason(points: 0);
        foreach (var level in Seasons.ActivePassLevels.Take(3)) level.freeReward = new SeasonSongRewardTemplate(Config.Root);
        GivePoints(Seasons.GetPointsRequiredForIndex(2));
        foreach (var level in new[] { 2, 0, 1 })
        {
            var pointer = Seasons.CreateRewardPointer(level, RewardType.Free);
            Menus<SeasonsFrontEnd>().ClaimLevel(pointer, null, null);
            Assert.Same(Session<UserBeatmaps>().Songs[^1].template, ShownSong(pointer));
        }
        var again = Menus<DiInjector>().CreateInstance<SeasonReplacementRewards>().Find(Seasons.CreateRewardPointer(1, RewardType.Free));
        Assert.Same(Session<UserBeatmaps>().Songs[^1].template, Assert.IsType<BeatmapRewardTemplate>(again).Beatmap);
        // Another device doesn't know which song the player got.
        Menus<SeasonReplacementRewards>().Clear();
        Assert.Null(ShownSong(Seasons.CreateRewardPointer(0, RewardType.Free)));

        BeatmapTemplate? ShownSong(LevelRewardPointer claimed) =>
            Assert.IsType<BeatmapRewardTemplate>(Menus<SeasonsFrontEnd>().FindRewardToShow(claimed)).Beatmap;
    }

    /// <summary>Claimed coins fly to the coin counter, and also fill a record box. The player needn't wait for either.</summary>
    [Fact]
    public void More_season_rewards_can_be_claimed_while_coins_are_still_flying_to_the_counter()
    {
        BeginSeason(points: 0);
        OpenSlots();
        var coins = Config.GameConfig.CommonCurrencies.SoftCurrency!;
        foreach (var level in Seasons.ActivePassLevels.Take(3))
            level.freeReward = new CurrencyRewardTemplate(Config.Root) { Currency = coins, Amount = 70 };
        GivePoints(Seasons.GetPointsRequiredForIndex(2));
        Open();
        Until(() => !Menus<InteractionLocker>().Locked);
        var before = Session<UserCurrencies>().GetActualValue(coins);
        for (var level = 0; level < 3; level++)
        {
            Find<SeasonDialog>().OnRewardSelected(Reward(level, RewardType.Free));
            Frames(5);
            Assert.True(Menus<FlyingCurrencies>().AnimatingCurrencies);
            Assert.False(Menus<InteractionLocker>().Locked);
        }
        Until(() => !Menus<FlyingCurrencies>().AnimatingCurrencies);
        Frames(5);
        Assert.Equal(before + 210, Session<UserCurrencies>().GetActualValue(coins));
        Assert.Equal(before + 210, Find<CurrencyHUD>().GetFirstTotalizerElement(coins)!.Value);
    }

    [Fact]
    public void A_player_who_has_opened_the_season_gets_no_lesson_about_it()
    {
        BecomeGoodEnough();
        Session<IMorvicClient>().Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        Assert.True(IsDue("explain-season"));
        Open();
        Until(() => !IsDue("explain-season"));
    }

    /// <summary>
    /// A good player's second song unlocks the lessons about the season and the events, while older lessons are still due.
    /// </summary>
    [Fact]
    public void Older_lessons_are_not_shown_directly_after_the_lessons_about_the_season_and_the_events()
    {
        BecomeGoodEnough();
        SetFlag("league-open");
        foreach (var song in Session<UserBeatmaps>().Songs) song.PlayedCount = 2;
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        foreach (var lesson in (string[])["season-explained", "events-explained"])
        {
            Until(() => IsHomeWithoutOffers() & IsSet(lesson) && SceneObject.FindAll<TutorialPopupBubbleUi>().Any());
            Frames(60);
            SceneObject.FindAll<TutorialPopupBubbleUi>().First().Exits[^1].OnTapped();
        }
        Frames(120);
        Assert.False(IsSet("record-boxes-explained"));

        bool IsSet(string label) => Session<UserFtueFlags>().IsFlagSet(Config.GameConfig.FtueFlags.First(flag => flag.idLabel == label));
    }

    [Theory]
    [InlineData(-1, false)]
    [InlineData(0, true)]
    public void The_next_season_level_can_be_bought_if_the_player_has_enough_gems(int more, bool isBought)
    {
        BeginSeason(points: 0);
        var price = Seasons.TryGetSkipLevelCost()!.amount;
        Set(Gems, price + more);
        Open();
        var tag = Find<SeasonDialog>().Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Skip");
        Assert.Equal(isBought, tag.GetInChildren<TamberText>()!.Color.A == 1);
        Find<SeasonDialog>().OnSkipLevelClicked();
        Until(IsOpen<SkipSeasonLevelConfirmationDialog>);
        Press(Find<SkipSeasonLevelConfirmationDialog>().Object, "Buy");
        Press(Find<SkipSeasonLevelConfirmationDialog>().Object, "Buy");
        Until(() => isBought ? IsOpen<SeasonDialog>()
            && Find<SkipSeasonLevelConfirmationDialog>().State == ScreenState.Inactive : IsOpen<WarningPopup>());
        Assert.Equal((isBought ? 1 : 0, isBought ? 0 : price - 1), (Seasons.LevelIndex, Session<UserCurrencies>().GetActualValue(Gems)));
        var home = Find<PlaySongScreen>().Object.GetInChildren<SeasonLevelProgressBar>(includeInactive: true)!;
        Assert.Equal(Seasons.SeasonPoints, home.DrawnPoints);
    }

    [Fact]
    public void Levels_of_a_season_that_has_ended_cannot_be_bought()
    {
        BeginSeason(points: 0);
        Set(Gems, 1000);
        Open();
        Find<SeasonDialog>().OnSkipLevelClicked();
        Until(IsOpen<SkipSeasonLevelConfirmationDialog>);
        SkipTime(Seasons.ActiveSeasonTimeLeft + TimeSpan.FromMinutes(1));
        Press(Find<SkipSeasonLevelConfirmationDialog>().Object, "Buy");
        Assert.Equal(1000, Session<UserCurrencies>().GetActualValue(Gems));
        Until(() => Find<SkipSeasonLevelConfirmationDialog>().State == ScreenState.Inactive);
    }

    [Fact]
    public void Buying_a_season_level_does_not_add_gems_of_unseen_rewards_to_the_counter()
    {
        BeginSeason(points: 0);
        Set(Gems, Seasons.TryGetSkipLevelCost()!.amount + 7);
        GiveUnseen(Gems, 50);
        Assert.True(Menus<SeasonsFrontEnd>().BuyLevel());
        Assert.Equal(7, Find<CurrencyHUD>().GetFirstTotalizerElement(Gems)!.Value);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_season_that_has_ended_gives_its_unclaimed_rewards(bool hasPass)
    {
        BeginSeason(points: 0);
        var running = Seasons.ActiveSeason!;
        Seasons.Data.season = Seasons.Seasons.First(season => season != running && season.levels[1].freeReward is CurrencyRewardTemplate);
        // These points reach the first bonus levels.
        GivePoints(Seasons.GetPointsRequiredForIndex(Seasons.FirstBonusLevel!.Value + 2));
        var free = Seasons.GetAllClaimableRewards().Count;
        Seasons.Data.premiumPassActive = hasPass;
        Assert.Equal(hasPass, Seasons.GetAllClaimableRewards().Count > free);
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<SeasonEndedDialog>);
        Assert.Equal(running, Seasons.FindSeasonNow());
        Press(Find<SeasonEndedDialog>().Object, "Collect");
        // The rewards are boxes that open one after another. In some, the player chooses a song.
        Until(() =>
        {
            CloseHomePopup();
            return Seasons.ActiveSeason == running;
        });
        // The first level needs no points, so its reward can be claimed at once.
        Assert.Equal((0, 1, false), (Seasons.SeasonPoints, Seasons.GetAllClaimableRewards().Count, Seasons.PremiumPassActive));
        Until(IsHomeWithoutOffers);
    }

    [Fact]
    public void The_player_is_told_if_the_season_ends_while_its_dialog_is_open()
    {
        BeginSeason(points: 10);
        Open();
        Press(Find<SeasonDialog>().Object, "Songs");
        Until(IsOpen<SeasonBoxDetailsDialog>);
        SkipTime(Seasons.ActiveSeasonTimeLeft + TimeSpan.FromMinutes(1));
        Frames(20);
        // The dialog that the player is reading stays open.
        Assert.True(IsOpen<SeasonBoxDetailsDialog>());
        Find<SeasonBoxDetailsDialog>().Close();
        Until(IsOpen<SeasonEndedDialog>);
        Assert.Equal(ScreenState.Inactive, Find<SeasonDialog>().State);
    }

    /// <summary>Songs that the player already owns are listed apart, below the others.</summary>
    [Fact]
    public void All_songs_of_a_season_are_visible_without_scrolling()
    {
        BeginSeason(points: 10);
        Session<UserBeatmaps>().SubCmd_UnlockSong(Seasons.ActiveSeason!.beatmaps[0], BeatmapRewardSource.Cheat, null, null);
        Open();
        Press(Find<SeasonDialog>().Object, "Songs");
        Until(IsOpen<SeasonBoxDetailsDialog>);
        var songs = Find<SeasonBoxDetailsDialog>().GetInChildren<ShopSongListElement>()!;
        Assert.Equal(songs.GetScrollHeight(), songs.ViewportHeight, 1f);
    }

    /// <summary>The season's button can be tapped while home is still showing a play's rewards.</summary>
    [Fact]
    public void The_end_of_a_season_is_shown_only_once_even_if_the_player_taps_the_season_button()
    {
        var running = ComeBackInNextSeason();
        GivePoints(1);
        Seasons.GetClaimedListToUse(RewardType.Free).Add(Seasons.CreateRewardPointer(0, RewardType.Free).GetLevelIdForStorage());
        var ended = 0;
        Menus<ScreenManager>().RequestScreen<SeasonEndedDialog>(dialog => dialog!.OnDialogEnter += _ => ended++);
        Until(() => !Session<InteractionLocker>().Locked);
        Menus<HomePopups>().ShowIfNotAlready(BringRewards());
        Press(Find<PlaySongScreen>().Object.GetInChildren<SeasonHomeScreenElement>()!.Object, "Open");
        Until(IsOpen<SeasonEndedDialog>);
        Frames(20);
        Press(Find<SeasonEndedDialog>().Object, "Collect");
        Until(() =>
        {
            if (IsOpen<SeasonEndedDialog>()) Press(Find<SeasonEndedDialog>().Object, "Collect");
            return Seasons.ActiveSeason == running && IsHomeWithoutOffers();
        });
        Assert.Equal(1, ended);

        static IEnumerator BringRewards()
        {
            for (var frame = 0; frame < 10; frame++) yield return null;
        }
    }

    /// <summary>The points may still be flying to the season's tile when the next season begins.</summary>
    [Fact]
    public void Points_earned_in_one_season_do_not_count_for_the_next_season()
    {
        var running = ComeBackInNextSeason();
        var transaction = Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.SongEnd);
        Session<Season_SeasonCmds>().RewardPoints(10, transaction);
        transaction.Complete();
        var tile = Find<PlaySongScreen>().Object.GetInChildren<SeasonHomeScreenElement>()!.Object;
        Press(tile, "Open");
        Until(IsOpen<SeasonEndedDialog>);
        Press(Find<SeasonEndedDialog>().Object, "Collect");
        Until(() => Seasons.ActiveSeason == running);
        ComeHome();
        Assert.Equal(0, tile.GetInChildren<SeasonLevelProgressBar>()!.DrawnPoints);
    }

    /// <summary>
    /// If two dialogs were open at the same time, the player couldn't reach the lower one, and the upper one would wait for it.
    /// </summary>
    [Fact]
    public void Home_does_not_open_a_dialog_below_one_that_the_player_has_opened()
    {
        var running = ComeBackInNextSeason();
        GivePoints(1);
        var system = Session<IRewardSystem>();
        var transaction = system.CreateTransaction(Model.Player.RewardSource.SongEnd);
        system.AddRewardFromTemplate(Seasons.GetAllRewardsOfType<GachaBoxRewardTemplate>().First(), transaction, null).Complete();
        Press(Find<PlaySongScreen>().Object.GetInChildren<SeasonHomeScreenElement>()!.Object, "Open");
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<SeasonEndedDialog>);
        Frames(20);
        Assert.False(IsOpen<OpenCaseFlow>());
        Press(Find<SeasonEndedDialog>().Object, "Collect");
        Until(() =>
        {
            CloseHomePopup();
            return Seasons.ActiveSeason == running && IsHomeWithoutOffers();
        });
    }

    [Fact]
    public void Another_dialog_for_the_season_pass_can_be_configured()
    {
        BeginSeason(points: 0);
        Session<SeasonSettingsTemplate>().premiumPassShopPreviewDialogAsset =
            Config.GameConfig.UIConfig.Screens.SeasonPassPurchasePremiumDialog;
        Menus<ShopItemDialogs>().Open(Session<PremiumSeasonPassShopSystem>().GetActiveShopItem()!);
        SeasonPurchasePremiumPassDialog? page = null;
        Until(() => page = SceneObject.FindAll<SeasonPurchasePremiumPassDialog>()
            .FirstOrDefault(static one => one.State == ScreenState.Active));
        page!.Close();
        // A page that the configuration names is destroyed when it closes. Only the usual page is kept for its next use.
        Until(() => !page);
    }

    [Fact]
    public void The_highlights_in_the_pass_dialog_name_the_current_season()
    {
        BeginSeason(points: 0);
        Session<SeasonSettingsTemplate>().premiumPassSeasonRewardHighlights = [new() { id = "season-number" }];
        SeasonPurchasePremiumPassDialog? dialog = null;
        Menus<ScreenManager>().RequestScreen<SeasonPurchasePremiumPassDialog>(loaded => dialog = loaded);
        Until(() => dialog);
        foreach (var season in Seasons.Seasons.Take(2).ToList())
        {
            Seasons.Data.season = season;
            dialog!.Setup(null);
            Engine.Frame();
            var line = Assert.Single(dialog.Object.GetAllInChildren<SeasonRewardHilightElement>(true), static line => line.Object.Active);
            Assert.Equal($"Season {season.seasonNumber}", line.Get<TamberText>()!.Text);
        }
    }

    [Fact]
    public void Pass_rewards_of_reached_levels_can_be_claimed_after_the_pass_was_bought()
    {
        BeginSeason(points: 40);
        Set(Gems, ((SkuMappingGameCurrency)Seasons.ActiveSeason!.premiumPassPricePoint!).currency!.amount);
        Open();
        Press(Find<SeasonDialog>().Object, "Pass");
        Until(IsOpen<SeasonPurchasePremiumPassDialog>);
        // The pass's songs can be listened to before it is bought.
        Find<SeasonPurchasePremiumPassDialog>().Object.GetAllInChildren<RewardElement>()
            .Select(reward => reward.Get<UIButton>()).First(button => button is { Interactable: true })!.OnTapped();
        Until(IsOpen<SeasonBoxDetailsDialog>);
        PressBack();
        Until(() => Find<SeasonBoxDetailsDialog>().State == ScreenState.Inactive);
        Press(Find<SeasonPurchasePremiumPassDialog>().Object, "Buy");
        Press(Find<SeasonPurchasePremiumPassDialog>().Object, "Buy");
        Until(IsOpen<SeasonDialog>);
        Until(() => Reward(0, RewardType.Premium).Status == LevelStatus.CanClaim);
        Assert.Equal(0, Session<UserCurrencies>().GetActualValue(Gems));
        // Gives home another reward to show first.
        var transaction = Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.SongEnd);
        Session<IRewardSystem>().AddRewardFromTemplate(Seasons.GetAllRewardsOfType<EmojiRewardTemplate>().First(), transaction, null);
        transaction.Complete();
        Find<SeasonDialog>().Close();
        Until(IsOpen<EmoteUnlockedDialog>);
        Find<EmoteUnlockedDialog>().Close();
        // Home doesn't reopen the season's dialog, which the player has just seen.
        Until(IsHomeWithoutOffers);
        Assert.Equal(ScreenState.Inactive, Find<SeasonDialog>().State);
    }

    /// <summary>When the player comes home, the season of the bought pass may already have ended.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_new_pass_opens_the_season_dialog_only_while_its_season_is_running(bool runs)
    {
        BeginSeason(points: 0);
        var season = Seasons.Seasons.First(season => season == Seasons.ActiveSeason == runs);
        var transaction = Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.ShopItemList);
        transaction.AddStep(new SeasonPremiumPassUnlockTransansactionStep(season.Root, season));
        transaction.Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        if (runs) Until(IsOpen<SeasonDialog>);
        else
        {
            // The season is already over: a popup tells the player so, and where to get help.
            Until(() => FindOpen<PopupScreen>() != null);
            // However the player closes the popup, home continues with its other popups.
            Until(() =>
            {
                if (FindOpen<PopupScreen>() is not { } popup) return true;
                popup.OnCloseClicked();
                return false;
            });
            Until(() => !Menus<PlaySongScreenController>().IsShowingPostTransitionPopup);
        }
        Assert.Empty(Session<UserTransactions>().GetUnseenSteps<SeasonPremiumPassUnlockTransansactionStep>());
    }

    /// <summary>The season's dialog plays the season's songs. At home, the song that the player has won is selected and played.</summary>
    [Fact]
    public void A_song_won_in_the_season_is_selected_at_once_but_plays_only_when_the_player_returns_home()
    {
        BeginSeason(points: 0);
        Open();
        var (home, music) = (Menus<PlaySongScreenModel>(), Session<AppMusicSelector>());
        // The won song must be neither the one that is selected at home nor the one that the season is playing.
        var heard = music.SongTemplate;
        var won = Session<UserBeatmaps>().Songs
            .Last(song => song.template != home.CurrentBeatmapTemplate && song.template!.Song != heard).template!;
        Assert.NotEqual(won.Song, heard);
        Menus<PlaySongScreenController>().TriggerPlaySongScreenCollectedAnimation(won);
        Until(() => home.CurrentBeatmapTemplate == won);
        Assert.Equal(heard, music.SongTemplate);
        Find<SeasonDialog>().Close();
        Until(() => music.SongTemplate == won.Song);
    }

    /// <summary>Seasons are repeated, with the same cosmetic rewards.</summary>
    [Fact]
    public void A_season_reward_that_the_player_already_owns_is_shown_as_its_replacement()
    {
        BeginSeason(points: 0);
        var level = Array.FindIndex(
            Seasons.ActivePassLevels, static level => level.freeReward is EmojiRewardTemplate or ProfileIconRewardTemplate);
        var own = Seasons.CreateRewardPointer(level, RewardType.Free);
        Session<IRewardSystem>()
            .AddRewardFromTemplate(own.GetReward()!, Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.SongEnd), null);
        GivePoints(Seasons.GetPointsRequiredForIndex(level));
        Open();
        Assert.IsType<CosmeticGachaBoxRewardTemplate>(Reward(level, RewardType.Free).Reward);
        // The list already shows the replacement, so no dialog announces it.
        Find<SeasonDialog>().OnRewardSelected(Reward(level, RewardType.Free));
        var isTold = false;
        Until(() =>
        {
            isTold |= IsOpen<ReplacementRewardDialog>();
            if (IsOpen<GenericRewardScreen>()) PressBack();
            return Reward(level, RewardType.Free).Status == LevelStatus.Claimed && !Session<InteractionLocker>().Locked;
        });
        Assert.False(isTold);
        // After the claim, the list shows what the replacement box contained.
        var given = Reward(level, RewardType.Free).Reward;
        Assert.IsNotType<CosmeticGachaBoxRewardTemplate>(given);
        Assert.NotEqual(own.GetReward(), given);
        Assert.False(Session<IRewardSystem>().HasContentToBeRewarded(given));
    }

    [Fact]
    public void The_list_scrolls_steadily_to_the_next_special_reward()
    {
        BeginSeason(points: 0);
        Open();
        Until(() => !Session<InteractionLocker>().Locked);
        var levels = Find<SeasonDialog>().GetInChildren<Season_LevelsFiller>()!;
        var start = levels.VerticalNormalizedPosition;
        var next = Find<SeasonDialog>().GetInChildren<SeasonDialogStickyElement>()!;
        next.GetInChildren<Season_LevelRewardElement>()!.Get<UIButton>()!.OnTapped();
        var begun = Time.Now;
        Until(() => Time.Now >= begun + 0.5);
        var half = levels.VerticalNormalizedPosition;
        Until(() => Time.Now >= begun + 1.1);
        var end = levels.VerticalNormalizedPosition;
        Assert.True(end < start);
        Assert.InRange((half - start) / (end - start), 0.3, 0.7);
    }

    /// <summary>If the reward weren't marked, players would collect points for a reward that they can't get without the pass.</summary>
    [Fact]
    public void A_special_reward_that_needs_the_pass_is_marked_and_stays_locked_without_the_pass()
    {
        BeginSeason(points: 0);
        Open();
        Until(() => !Session<InteractionLocker>().Locked);
        var next = Find<SeasonDialog>().GetInChildren<SeasonDialogStickyElement>()!.Object;
        var levels = Find<SeasonDialog>().GetInChildren<Season_LevelsFiller>()!;
        var card = next.Find("Shown/Reward/Shown/Card/PassCard")!;
        Assert.False(card.Active);

        levels.ShowPlace(Array.FindIndex(Seasons.ActivePassLevels, static level => level.freeRewardIsInteresting));
        Until(() => card.ActiveInHierarchy);
        Assert.Equal(RewardType.Premium, next.GetInChildren<Season_LevelRewardElement>()!.LevelRewardPointer.RewardType);
        Assert.True(card.Find("Lock")!.Active);
        Seasons.Data.premiumPassActive = true;
        Frames(2);
        Assert.Equal((true, false), (card.Active, card.Find("Lock")!.Active));
    }

    [Fact]
    public void Gems_that_replace_a_special_reward_are_not_announced_as_a_special_reward()
    {
        BeginSeason(points: 0);
        Open();
        Until(() => !Session<InteractionLocker>().Locked);
        var first = Announced();
        Find<SeasonDialog>().Close();
        Until(IsHomeWithoutOffers);
        var level = Seasons.ActivePassLevels[first.LevelIndex];
        var song = new SeasonSongRewardTemplate(Config.GameConfig.Root);
        if (first.RewardType == RewardType.Free) level.freeReward = song;
        else level.premiumReward = song;
        Seasons.ActiveSeason!.beatmaps = [Session<UserBeatmaps>().Songs[0].template!];
        Open();
        Until(() => !Session<InteractionLocker>().Locked);
        Assert.NotEqual(first, Announced());

        LevelRewardPointer Announced() => Find<SeasonDialog>().GetInChildren<SeasonDialogStickyElement>()!
            .GetInChildren<Season_LevelRewardElement>()!.LevelRewardPointer;
    }

    /// <summary>The reward was already claimed, but the screen hasn't been refreshed since. So the rules refuse another claim.</summary>
    [Fact]
    public void A_refused_claim_does_not_change_the_screen()
    {
        BeginSeason(points: 40);
        Open();
        var next = Find<SeasonDialog>().Object.GetInChildren<SeasonDialogStickyElement>()!.Object.Find("Shown")!;
        Assert.True(next.Active);
        var music = Session<Game.Sound.AppMusicSelector>();
        var reward = Reward(0, RewardType.Free);
        Session<IMorvicClient>().Execute(new Season_ClaimLevel_MorvicAudit(Config.GameConfig.Root));
        reward.Get<UIButton>()!.OnTapped();
        Assert.Equal(LevelStatus.Claimed, reward.Status);
        // The season's songs keep changing.
        var first = music.SongTemplate;
        Until(() => music.SongTemplate != first);
        Find<SeasonDialog>().Close();
        Until(IsHomeWithoutOffers);
        Open();
        Frames(2);
        Assert.True(next.Active);
    }

    /// <summary>All bonus levels share one row, which shows the first reward that wasn't claimed yet.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    public void Bonus_levels_can_be_bought_up_to_the_last_one(int levelsLeft, bool isSold)
    {
        BeginSeason(points: 0);
        Seasons.Data.premiumPassActive = true;
        GivePoints(Seasons.GetPointsRequiredForIndex(Seasons.MaxLevelIndex - levelsLeft));
        Set(Gems, Seasons.TryGetSkipLevelCost()!.amount);
        Open();
        var filler = Find<SeasonDialog>().Object.GetInChildren<Season_LevelsFiller>()!;
        filler.GoToLevel(Seasons.MaxLevelIndex);
        Frames(2);
        var row = filler.ActiveElements.Single(static row => row.Config!.IsBonusLevel).Object;
        Assert.Equal(isSold, row.GetAllInChildren<UIButton>().Any(static button => button.Name == "Skip"));
        if (!isSold) return;
        Press(row, "Skip");
        Until(IsOpen<SkipSeasonLevelConfirmationDialog>);
        Press(Find<SkipSeasonLevelConfirmationDialog>().Object, "Buy");
        Assert.Equal(Seasons.MaxLevelIndex, Seasons.LevelIndex);
    }

    [Fact]
    public void The_progress_bar_is_empty_without_points()
    {
        BeginSeason(points: 0);
        Open();
        var bar = Find<SeasonDialog>().Object.GetInChildren<SeasonLevelProgressBar>()!;
        Assert.All(bar.Object.GetAllInChildren<Quillon.UI.Flow.FlowImage>(), static image => Assert.Equal(0, image.FillAmount));
    }

    [Fact]
    public void The_last_row_represents_all_bonus_levels_and_can_offer_free_rewards()
    {
        BeginSeason(points: 0);
        var season = Seasons.ActiveSeason!;
        season.firstBonusLevel = season.levels.Length;
        GivePoints(season.levels[^1].pointsRequired);
        Open();
        var filler = Find<SeasonDialog>().Object.GetInChildren<Season_LevelsFiller>()!;
        Assert.Equal((season.levels.Length, true), (filler.Configs.Count, filler.Configs[^1].IsBonusLevel));
        Assert.Equal(LevelStatus.CanClaim, Reward(season.levels.Length - 1, RewardType.Free).Status);
    }

    [Fact]
    public void The_shared_row_of_the_bonus_levels_shows_the_highest_reached_level()
    {
        BeginSeason(points: 0);
        Seasons.Data.premiumPassActive = true;
        var first = Seasons.FirstBonusLevel!.Value - 1;
        GivePoints(Seasons.GetPointsRequiredForIndex(first + 2));
        Open();
        var filler = Find<SeasonDialog>().Object.GetInChildren<Season_LevelsFiller>()!;
        filler.GoToLevel(Seasons.MaxLevelIndex);
        Frames(2);
        var row = filler.ActiveElements.Single(static row => row.Config!.IsBonusLevel).Object;
        Assert.Equal($"{first + 3}", row.GetAllInChildren<TamberText>().First(static text => text.Name == "Number").Text);
        Assert.Equal(LevelStatus.CanClaim, Reward(first, RewardType.Premium).Status);
        Assert.All(
            filler.ActiveElements,
            static shown => Assert.Equal(shown.Config!.IsBonusLevel, shown.Object.FindInChildren("Several")!.Active));
    }

    [Fact]
    public void The_shared_row_of_the_bonus_levels_is_animated_at_each_new_bonus_level()
    {
        BeginSeason(points: 0);
        Seasons.Data.premiumPassActive = true;
        var first = Seasons.FirstBonusLevel!.Value - 1;
        GivePoints(Seasons.GetPointsRequiredForIndex(first));
        Open();
        Find<SeasonDialog>().Close();
        Until(IsHomeWithoutOffers);
        GivePoints(Seasons.GetPointsRequiredForIndex(first + 1) - Seasons.SeasonPoints);
        Menus<ScreenManager>().RequestDialog<SeasonDialog>();
        var filler = Find<SeasonDialog>().GetInChildren<Season_LevelsFiller>()!;
        Until(() => filler.GetLevelElement(first + 1) is { } row && row.Get<FlowMotion>()!.IsPlaying);
        Assert.Equal(first + 1, Find<SeasonDialog>().LastSeenLevelIndex);
    }

    [Fact]
    public void The_season_list_opens_at_the_first_unclaimed_reward_if_there_is_no_new_level()
    {
        BeginSeason(points: 0);
        GivePoints(Seasons.GetPointsRequiredForIndex(12));
        Open();
        var filler = Find<SeasonDialog>().GetInChildren<Season_LevelsFiller>()!;
        Assert.Null(filler.GetLevelElement(0));
        Find<SeasonDialog>().Close();
        Until(IsHomeWithoutOffers);
        GivePoints(1);
        Open();
        Assert.NotNull(filler.GetLevelElement(0));
        Assert.Equal(Seasons.SeasonPoints, Find<SeasonDialog>().GetInChildren<SeasonLevelProgressBar>()!.DrawnPoints!.Value, 0.1f);
    }

    /// <summary>Home must still tell the player about the pass that was delivered after its season.</summary>
    [Fact]
    public void A_new_pass_does_not_suppress_the_message_about_a_pass_that_arrived_too_late()
    {
        BeginSeason(points: 0);
        Open();
        var transaction = Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.ShopItemList);
        foreach (var season in new[] { Seasons.Seasons.First(season => season != Seasons.ActiveSeason), Seasons.ActiveSeason! })
            Session<Season_SeasonCmds>().ClaimPremiumPass(
                new(season.Root) { season = season }, transaction, null, Model.Player.RewardSource.ShopItemList);
        transaction.Complete();
        Until(() => !Session<UserRoosters>().Contains(GetPremiumPassNotSeenQuery()));
        Assert.False(Assert.Single(Session<UserTransactions>().GetUnseenSteps<SeasonPremiumPassUnlockTransansactionStep>()).IsValidNow);
    }
}
