using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Giving;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Tests;

/// <summary>Cases, and boxes that wait to be opened, as the player finds them from home.</summary>
public sealed class CasesTests : MenusTest
{
    static CaseTemplate Case(string label) => Array.Find(Config.GameConfig.CardBoxes, entry => entry.idLabel == label)!;

    void Open<T>(Action<T> setup) where T : UIDialog
    {
        Session<ICoroutineRunner>().StartCoroutine(Menus<ScreenManager>().ShowDialog(setup));
        Until(IsOpen<T>);
    }

    void Earn(RewardSource source, int coins)
    {
        var rewards = Session<IRewardSystem>();
        rewards.AddRewardFromTemplate(
            new CurrencyRewardTemplate(Config.GameConfig.Root)
            {
                Currency = Config.GameConfig.CommonCurrencies.SoftCurrency,
                Amount = coins,
            },
            rewards.CreateTransaction(source), null).Complete();
    }

    string ReadPromise(CampaignGachaBoxSlotTemplate slot)
    {
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot));
        var text = Find<CampaignGachaBoxSlotDialog>().Object.GetAllInChildren<TamberText>().First(static text => text.Name == "Text").Text;
        Find<CampaignGachaBoxSlotDialog>().Close();
        Until(IsHome);
        return text;
    }

    float Filled() => Find<Home.PlaySongScreen>().Object.GetAllInChildren<CampaignGachaBoxSlotElement>(true)
        .Where(static slot => slot.Object.Active)
        .Max(static slot => slot.Object.FindInChildren("Ring")!.Get<Vantor.UI.Image>()!.FillAmount);

    [Fact]
    public void Coins_from_a_cheat_fill_the_slots_at_once()
    {
        OpenSlots();
        Assert.Equal(0, Filled());
        var boxes = Session<CampaignGachaBoxesSystem>();
        Set(boxes.CurrencyForCampaignGachaBoxes(), boxes.GetAmountRequired(boxes.GetActiveSlots()[0].template) / 2);
        Assert.InRange(Filled(), 0.3f, 0.7f);
    }

    [Fact]
    public void Coins_earned_without_an_animation_soon_fill_the_slots()
    {
        OpenSlots();
        var boxes = Session<CampaignGachaBoxesSystem>();
        Earn(RewardSource.SeasonLevelFreeReward, boxes.GetAmountRequired(boxes.GetActiveSlots()[0].template));
        Until(() => SceneObject.FindAll<CampaignGachaBoxSlotElementState>()
            .Any(static slot => slot[CampaignGachaBoxSlotElementState.State.HasBox]));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Coins_earned_on_another_screen_fill_the_slots_as_soon_as_the_slots_are_visible(bool isBehindDialog)
    {
        OpenSlots();
        var (boxes, menus) = (Session<CampaignGachaBoxesSystem>(), Menus<MainMenuController>());
        var slot = boxes.GetActiveSlots()[0].template!;
        if (isBehindDialog) Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot));
        else
        {
            menus.Open(MainMenuModel.Tab.Customisations);
            Until(IsOpen<CustomisationsScreen>);
        }
        Earn(RewardSource.SeasonLevelFreeReward, boxes.GetAmountRequired(slot) / 2);
        Menus<CampaignGachaBoxesVisualController>().RequestVisualsRefresh();
        Frames(90);
        Assert.Equal(0, Filled());
        if (isBehindDialog) Find<CampaignGachaBoxSlotDialog>().Close();
        else menus.Open(MainMenuModel.Tab.Main);
        Until(() => Filled() > 0);
        Assert.InRange(Filled(), 0, 0.2f);
        Until(() => Filled() > 0.4f);
    }

    [Fact]
    public void The_wishlist_case_shows_the_liked_songs_in_the_order_of_the_wishlist_and_plays_the_first_one()
    {
        var wishes = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(4)
            .OrderByDescending(static song => song.Song!.idLabel).ToArray();
        Session<IMorvicClient>().Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root) { toAdd = wishes });
        var liked = Session<UserLikedBeatmaps>().GetLikedBeatmaps().Where(song => !Session<UserBeatmaps>().IsOwned(song)).ToList();
        Assert.True(liked.Count > 1);

        Open<CaseSongInfoDialog>(static dialog => dialog.Setup(Case("wishlist")));
        Assert.Equal(liked, Find<CaseSongInfoDialog>().Object.GetAllInChildren<CaseSongInfoListElement>()
            .Select(static element => element.Beatmap).OfType<BeatmapTemplate>());
        Assert.Equal(liked[0].Song, Menus<AppMusicSelector>().SongTemplate);
    }

    [Fact]
    public void The_wishlist_case_has_a_button_to_the_collection_only_while_no_song_is_liked()
    {
        Open<CaseSongInfoDialog>(static dialog => dialog.Setup(Case("wishlist")));
        Press(Find<CaseSongInfoDialog>().Object, "Choose");
        Until(IsOpen<SongCollectionScreen>);
        Menus<SongCollectionController>().StopShowingSongCollectionScreen();
        Until(IsHome);

        Menus<SongLikes>().Toggle(Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First());
        Open<CaseSongInfoDialog>(static dialog => dialog.Setup(Case("wishlist")));
        Assert.False(Find<CaseSongInfoDialog>().Object.FindInChildren("Wish")!.Active);
    }

    [Fact]
    public void A_case_that_gives_a_wishlist_box_shows_the_liked_songs_even_if_it_needs_another_kind_of_card()
    {
        var wishes = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3).ToArray();
        Session<IMorvicClient>().Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root) { toAdd = wishes });
        CaseTemplate odd = new(Config.GameConfig.Root)
        {
            card = Case("gems").card, gachaBoxToGenerate = Case("wishlist").gachaBoxToGenerate, countRequiredToOpenCase = [5],
        };
        Open<CaseSongInfoDialog>(dialog => dialog.Setup(odd));
        Assert.Equal(Session<UserLikedBeatmaps>().GetLikedBeatmaps().Where(song => !Session<UserBeatmaps>().IsOwned(song)),
            Find<CaseSongInfoDialog>().Object.GetAllInChildren<CaseSongInfoListElement>().Select(static element => element.Beatmap));
    }

    [Fact]
    public void A_case_does_not_announce_songs_that_unlock_later_if_the_player_owns_them()
    {
        var later = Session<CasesSystem>().GetAllUnlockData(Case("hard"))!.LockedSongsForUI.Select(static song => song.Beatmap).ToList();
        Assert.NotEmpty(later);
        foreach (var isOwned in (ReadOnlySpan<bool>)[false, true])
        {
            if (isOwned)
                foreach (var song in later) Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
            Open<CaseSongInfoDialog>(static dialog => dialog.Setup(Case("hard")));
            Assert.Equal(!isOwned, Find<CaseSongInfoDialog>().Object.GetAllInChildren<CaseUnlockDetailsElement>()
                .Any(static element => element.Name == "Divider"));
            Find<CaseSongInfoDialog>().Close();
            Until(IsHome);
        }
    }

    [Fact]
    public void The_song_list_of_a_case_opens_at_its_top_even_if_it_was_scrolled_before()
    {
        for (var turn = 0; turn < 2; turn++)
        {
            Open<CaseSongInfoDialog>(static dialog => dialog.Setup(Case("hard")));
            var list = Find<CaseSongInfoDialog>().Object.GetInChildren<ScrollView>()!;
            Assert.Equal(0, list.Content!.AnchoredPosition.Y, tolerance: 1);
            list.NormalizedPosition = default;
            Frames(2);
            Assert.True(list.Content.AnchoredPosition.Y > 100);
            Find<CaseSongInfoDialog>().Close();
            Until(IsHome);
        }
    }

    [Fact]
    public void Cases_without_available_songs_are_sorted_by_the_stars_that_unlock_new_songs()
    {
        var cases = Config.GameConfig.CaseSettings.allCardBoxes;
        // The order of the cases in the dialog must not depend on their order in the configuration.
        for (var turn = 0; turn < 2; turn++)
        {
            Array.Reverse(cases);
            Open<CaseInventoryDialog>(static _ => { });
            var shown = Find<CaseInventoryDialog>().Object.GetAllInChildren<CaseElement>().Select(static element => element.CaseTemplate)
                .OfType<CaseTemplate>().ToList();
            var stars = shown.Select(Session<CasesSystem>().GetAllUnlockData).Where(
                static data => data!.CaseStateForUI != CasesSystem.CaseStateUI.CanAdd)
                .Select(static data => data!.FirstLockedSongAvailableForUI!.StarsRequired).ToList();
            Assert.True(stars.Count > 1);
            Assert.Equal(stars.Order(), stars);
            Find<CaseInventoryDialog>().Close();
            Until(IsHome);
        }
    }

    [Fact]
    public void A_case_without_remaining_songs_names_the_venue_that_unlocks_new_songs()
    {
        var cases = Session<CasesSystem>();
        var (open, data) = Config.GameConfig.CaseSettings.allCardBoxes.Select(entry => (entry, cases.GetAllUnlockData(entry)!))
            .First(static found => found.Item2 is { AvailableSongs.Count: > 0, FirstLockedSongAvailableForUI.Venue: not null });
        foreach (var song in data.AvailableSongs.ToList())
            Session<UnlockSongProcess>().Cmd_UnlockSong(song.Beatmap, BeatmapRewardSource.Cheat, null, null);

        Open<CaseInventoryDialog>(static _ => { });
        var cell = Find<CaseInventoryDialog>().Object.GetAllInChildren<CaseInventoryListElement>()
            .Single(cell => cell.GetInChildren<CaseElement>()!.CaseTemplate == open);
        Assert.Equal((true, false), (cell.Object.Find("Waiting")!.Active, cell.Object.Find("Locked")!.Active));
        var next = cases.GetAllUnlockData(open)!.FirstLockedSongAvailableForUI!.Venue!.badge!.BadgeNumber;
        Assert.Contains(
            Find<CaseInventoryDialog>().Object.GetAllInChildren<TamberText>(), text => text.Text == $"New songs at venue {next}");
    }

    [Fact]
    public void A_box_that_the_player_cannot_pay_for_stays_in_its_slot_with_a_warning()
    {
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        ForceBox("cards");
        Menus<CampaignGachaBoxesVisualController>().Unlock(slot);
        Set(Session<CampaignGachaBoxesSystem>().GetCurrencyToSkip(), 0);
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot));
        Press(Find<CampaignGachaBoxSlotDialog>().Object, "Pay");
        Until(IsOpen<WarningPopup>);
        Assert.Equal(ScreenState.Active, Find<CampaignGachaBoxSlotDialog>().State);
        Assert.NotNull(Session<CampaignGachaBoxesSystem>().GetGachaBox(slot));
    }

    [Fact]
    public void Boxes_that_wait_for_another_countdown_cannot_be_paid_for()
    {
        var boxes = Session<CampaignGachaBoxesSystem>();
        Earn(RewardSource.SongEnd, 110);
        foreach (var slot in boxes.GetActiveSlots().Where(static slot => slot.countingDown))
        {
            Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot.template!));
            var dialog = Find<CampaignGachaBoxSlotDialog>().Object;
            var isFirst = boxes.IsFirstInCountingDownQueue(slot.template);
            Assert.Equal(isFirst, dialog.GetAllInChildren<UIButton>().Any(static button => button.Name == "Pay"));
            Assert.Equal(!isFirst, dialog.GetAllInChildren<TamberText>().Any(static text => text.Name == "Queue"));
            Find<CampaignGachaBoxSlotDialog>().Close();
            Until(IsHome);
        }
        Assert.Equal(2, boxes.GetActiveSlots().Count(static slot => slot.countingDown));
    }

    [Fact]
    public void A_queued_box_shows_the_time_until_its_own_countdown_ends()
    {
        var boxes = Session<CampaignGachaBoxesSystem>();
        Box("song").CampaignBoxCountdownDuration = TimeSpan.FromMinutes(30);
        Box("cards").CampaignBoxCountdownDuration = TimeSpan.FromMinutes(20);
        ForceBox("song");
        ForceBox("cards", 1);
        var waiting = boxes.GetActiveSlots()[1].template!;
        Until(() => boxes.IsCountingDown(boxes.GetActiveSlots()[0].template!));
        boxes.Cmd_BeginCountdown(waiting, fromAutoQueueLogic: false);
        Assert.False(boxes.IsFirstInCountingDownQueue(waiting));
        var label = Find<Home.PlaySongScreen>().Object.GetAllInChildren<CampaignGachaBoxSlotElement>()
            .Single(element => element.SlotTemplate == waiting).Object.FindInChildren("Time")!.Get<TamberText>()!;
        Until(() => label.Text.StartsWith("49m", StringComparison.Ordinal));
    }

    [Fact]
    public void A_wishlist_box_starts_its_countdown_only_after_enough_likes()
    {
        var boxes = Session<CampaignGachaBoxesSystem>();
        var slot = boxes.GetActiveSlots()[0].template!;
        ForceBox("wishlist");
        Assert.True(boxes.HasWishlistBoxWithoutEnoughLikes(slot));
        var end = Time.Now + 2;
        Until(() => Time.Now > end);
        Assert.False(boxes.IsCountingDown(slot));
        Session<IMorvicClient>().Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root)
        {
            toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(6)],
        });
        Until(() => boxes.IsCountingDown(slot));
    }

    [Fact]
    public void Only_one_empty_slot_fills_at_a_time()
    {
        OpenSlots();
        Assert.Single(SceneObject.FindAll<CampaignGachaBoxSlotElementState>(),
            static slot => slot[CampaignGachaBoxSlotElementState.State.Empty]);
    }

    [Fact]
    public void Tapping_an_empty_slot_explains_what_fills_it()
    {
        ForceBox("song");
        Menus<CampaignGachaBoxesVisualController>().RequestVisualsRefresh();
        Frames(2);
        var slots = Find<Home.PlaySongScreen>().GetAllInChildren<CampaignGachaBoxSlotElement>().ToList();
        var bubble = Find<Home.PlaySongScreen>().GetInChildren<CampaignGachaBoxesElement>()!
            .GetInChildren<RewardDetailsPopup>(true)!.Object;
        slots[1].Object.Get<UIButton>()!.OnTapped();
        Assert.True(bubble.Active);
        bubble.Active = false;
        slots[0].Object.Get<UIButton>()!.OnTapped();
        Assert.False(bubble.Active);
    }

    [Fact]
    public void The_animation_of_a_box_that_falls_into_its_slot_is_shown_only_once()
    {
        ForceBox("song");
        Menus<CampaignGachaBoxesVisualController>().RequestVisualsRefresh();
        Assert.True(Falls(Find<Home.PlaySongScreen>().Object));
        Assert.False(Falls(Menus<VantorFactory>().InstantiateFromPrefab<CampaignGachaBoxesElement>(
            Assets.Load<Template>("screens/boxes/slots")!.Original, Session<GameCanvas>().BottomLayer.Object)!.Object));

        static bool Falls(SceneObject slots)
        {
            Frames(2);
            var box = slots.GetInChildren<CampaignGachaBoxSlotElement>()!.Object.FindInChildren("Crate")!;
            var height = box.LocalPosition.Y;
            Frames(30);
            return height > box.LocalPosition.Y + 1;
        }
    }

    [Fact]
    public void A_box_that_can_be_opened_is_marked_at_home_except_while_rewards_fly()
    {
        ForceBox("song");
        Menus<CampaignGachaBoxesVisualController>().RequestVisualsRefresh();
        var slot = Find<Home.PlaySongScreen>().Object.GetInChildren<CampaignGachaBoxSlotElementState>()!;
        bool CallsPlayer() => slot[CampaignGachaBoxSlotElementState.State.CanClaim];
        Until(() => Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].countingDown);
        SkipTime(TimeSpan.FromDays(2));
        Until(CallsPlayer);

        Menus<MainMenuController>().Open(MainMenuModel.Tab.Customisations);
        Until(IsOpen<CustomisationsScreen>);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(() =>
        {
            Assert.True(CallsPlayer());
            return IsHome();
        });

        Menus<Signal<Menu.PlaySongScreenAnimationStart>>().Dispatch(default);
        Assert.False(CallsPlayer());
        Menus<Signal<Menu.PlaySongScreenAnimationEnd>>().Dispatch(default);
        Assert.True(CallsPlayer());
    }

    [Fact]
    public void Tutorials_are_notified_of_a_box_only_after_it_was_opened()
    {
        var told = 0;
        Menus<Signal<FtueTriggerEvent>>().Add(moment => told += moment.EventType == FtueTriggerEventType.OnCampaignBoxClaimed ? 1 : 0);
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        Menus<CampaignGachaBoxOpener>().ForceOpenSlot(slot);
        Assert.Equal(0, told);
        ForceBox("song");
        Set(Session<CampaignGachaBoxesSystem>().GetCurrencyToSkip(), 10_000);
        Menus<CampaignGachaBoxOpener>().ForceOpenSlot(slot);
        Assert.Equal(1, told);
    }

    [Fact]
    public void The_currency_bar_shows_the_balance_after_a_countdown_was_skipped()
    {
        var boxes = Session<CampaignGachaBoxesSystem>();
        ForceBox("song");
        var currency = boxes.GetCurrencyToSkip();
        Set(currency, 100);
        Find<CurrencyHUD>().UpdateCurrencyToCurrent(currency);
        Menus<CampaignGachaBoxesVisualController>().SkipSlot(boxes.GetActiveSlots()[0].template!);
        Until(IsOpen<OpenCaseFlow>);
        var left = Session<UserCurrencies>().GetActualValue(currency);
        Assert.True(left < 100);
        Assert.Equal(left, Find<CurrencyHUD>().GetFirstTotalizerElement(currency)!.Value);
    }

    [Fact]
    public void A_box_in_a_slot_shows_its_contents()
    {
        var slots = Session<CampaignGachaBoxesSystem>().GetActiveSlots();
        (string Label, string Content)[] boxes = [("song", "A song, or a new version of one you have"),
            ("cards", "Cards for songs, sometimes gems"), ("treasure", "Gems or coins: you choose"),
            ("wishlist", "Brings 1 of the songs you wish for, at random")];
        for (var i = 0; i < boxes.Length; i++)
        {
            ForceBox(boxes[i].Label, i);
            Assert.Equal(boxes[i].Content, ReadPromise(slots[i].template!));
        }
    }

    [Theory, InlineData("cards", true), InlineData("treasure", false), InlineData("song", false)]
    public void Only_boxes_that_may_contain_cards_have_a_button_to_the_cases(string box, bool leadsThere)
    {
        ForceBox(box);
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!));
        Assert.Equal(leadsThere,
            Find<CampaignGachaBoxSlotDialog>().Object.GetAllInChildren<UIButton>().Any(static button => button.Name == "Cases"));
    }

    [Fact]
    public void A_box_keeps_its_description_when_its_song_is_won_in_another_difficulty()
    {
        ForceBox("song");
        var boxes = Session<CampaignGachaBoxesSystem>();
        var slot = boxes.GetActiveSlots()[0].template!;
        var drawn = boxes.GetGachaBox(slot)!.GetSongsToGive()[0];
        var promise = ReadPromise(slot);
        var other = Config.SongConfig.Beatmaps.First(chart => chart.Song == drawn.Song && chart != drawn);
        Session<UserBeatmaps>().SubCmd_UnlockSong(other, BeatmapRewardSource.VinylRecordBox, null, null);
        Assert.Equal(promise, ReadPromise(slot));
    }

    [Fact]
    public void A_reused_box_light_shows_no_colours_of_the_previous_box()
    {
        var light = Menus<VantorFactory>().InstantiateFromPrefab<BoxLight>(Assets.Load<Template>("screens/boxes/box_light")!.Original)!;
        (Color, Color) Show(GradientTO? colours)
        {
            light.Setup(new(Config.GameConfig.Root) { boxVisualBackgroundGradient = colours });
            var shown = light.Object.Get<GradientCore>()!.Gradient!;
            return (shown.Evaluate(0), shown.Evaluate(1));
        }
        var plain = Show(null);
        Assert.Equal((Color.FromRgba(0xFF0000FF), Color.FromRgba(0x0000FFFF)),
            Show(new() { ColorKeys = [new() { Color = "FF0000" }, new() { Color = "0000FF", Time = 1 }] }));
        Assert.Equal(plain, Show(null));
    }

    [Fact]
    public void The_dialog_to_skip_a_countdown_shows_the_duration_of_the_offered_hard_gate_pass()
    {
        var config = Config.GameConfig;
        config.Config.HardGateEnabled = true;
        config.FeatureFlags.HardGatePassFromChestSkipping = new() { matches = [new()] };
        config.CampaignGachaBoxesSettings.hardGatePassRewardByChestDurations =
            [new(config.Root) { min = TimeSpan.FromMinutes(5), duration = TimeSpan.FromHours(2) }];
        ForceBox("cards");
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!));
        Assert.Contains(Find<CampaignGachaBoxSlotDialog>().Object.GetAllInChildren<TamberText>(), static text => text.Text.Contains("2h"));
    }

    [Fact]
    public void The_dialog_about_disabled_songs_mentions_unlimited_play_only_if_the_player_gets_it_as_a_reward()
    {
        var settings = Config.GameConfig.SongDisableSettings;
        var songs = Session<UserBeatmaps>().Songs.Take(2).Select(static song => song.template?.id);
        SongsDisabledTransactionStep step = new(Config.GameConfig.Root, songs);
        foreach (var hours in (ReadOnlySpan<int>)[0, 3])
        {
            settings.unlimitedPlayPerSongDisabled = settings.maxUnlimitedPlayRewarded = TimeSpan.FromHours(hours);
            Open<RemovalDialog>(dialog => dialog.Setup(step));
            var texts = Find<RemovalDialog>().Object.GetAllInChildren<TamberText>().Select(static text => text.Text).ToList();
            Assert.Equal(hours > 0, texts.Exists(static text => text.Contains("3h")));
            Assert.Contains(Lang.Tran("ok"), texts);
            Find<RemovalDialog>().Close();
            Until(IsHome);
        }
    }

    [Fact]
    public void The_player_is_told_about_a_removed_song_even_if_its_name_is_unknown()
    {
        const uint gone = 987654321;
        var song = Session<UserBeatmaps>().Songs[0].template!;
        var title = Lang.Tran(song.Song!.SongTitleLoc!)!;
        (TransactionStep Step, string Text)[] news =
        [
            (new SongRemovedTransactionStep(Config.GameConfig.Root, gone), Lang.Tran("removal-song-unknown")!),
            (new SongsReenabledTransactionStep(Config.GameConfig.Root, [gone, song.id]), title),
            (new SongsDisabledTransactionStep(Config.GameConfig.Root, [gone, song.id]), title),
        ];
        foreach (var (step, expected) in news)
        {
            Open<RemovalDialog>(dialog => dialog.Setup(step));
            Assert.Contains(Find<RemovalDialog>().Object.GetAllInChildren<TamberText>(), text => text.Text.Contains(expected));
            Find<RemovalDialog>().Close();
            Until(IsHome);
        }
    }

    [Fact]
    public void A_countdown_that_began_while_its_dialog_was_closing_is_not_restarted()
    {
        var boxes = Session<CampaignGachaBoxesSystem>();
        var slot = boxes.GetActiveSlots()[0].template!;
        Config.GameConfig.FeatureFlags.AutoQueueEnabled = null;
        ForceBox("song");
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot));
        Press(Find<CampaignGachaBoxSlotDialog>().Object, "Go");
        Assert.False(boxes.IsCountingDown(slot));
        Menus<CampaignGachaBoxesVisualController>().Unlock(slot);
        Until(IsHome);
        Assert.True(boxes.IsCountingDown(slot));
    }

    [Fact]
    public void A_countdown_starts_by_itself_only_after_the_last_coins_have_landed()
    {
        var (boxes, flags) = (Session<CampaignGachaBoxesSystem>(), Config.GameConfig.FeatureFlags);
        var (slot, queue) = (boxes.GetActiveSlots()[0].template!, flags.AutoQueueEnabled);
        flags.AutoQueueEnabled = null;
        OpenSlots();
        Earn(RewardSource.SongEnd, boxes.GetAmountRequired(slot));
        var row = Find<Home.PlaySongScreen>().Object.GetInChildren<CampaignGachaBoxesElement>()!;
        row.SetNewValue(slot, 1);
        flags.AutoQueueEnabled = queue;
        var later = Time.Now + 3;
        Until(() => Time.Now > later);
        Assert.False(boxes.IsCountingDown(slot));
        row.Refresh();
        Until(() => boxes.IsCountingDown(slot));
    }

    [Fact]
    public void The_dialog_of_an_empty_slot_has_no_pay_button()
    {
        OpenSlots();
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!));
        var buttons = Find<CampaignGachaBoxSlotDialog>().Object.GetAllInChildren<UIButton>();
        Assert.DoesNotContain(buttons, static button => button.Name == "Pay");
    }

    [Fact]
    public void Skipping_a_countdown_that_has_ended_is_free()
    {
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        ForceBox("song");
        Menus<CampaignGachaBoxesVisualController>().Unlock(slot);
        SkipTime(TimeSpan.FromDays(2));
        var dialog = Menus<VantorFactory>().InstantiateFromPrefab<CampaignGachaBoxSlotDialog>(Template.Parse("own", """
            <Template id="own" extends="screens/boxes/open_campaign_gacha_box_confirmation_dialog">
              <Set on="." CampaignGachaBoxSlotDialog.confirmationButtons=""/>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer.Object)!;
        dialog.Setup(slot);
        var pay = dialog.Object.GetAllInChildren<UIButtonText>(true).Single(static button => button.Name == "Pay");
        Assert.Equal((true, Lang.Tran("currency-free")), (pay.Object.Active, pay.Label!.Text));
    }

    [Fact]
    public void The_configuration_can_name_another_dialog_for_a_box_with_a_countdown()
    {
        var (screens, controller) = (Config.GameConfig.UIConfig.Screens, Menus<CampaignGachaBoxesVisualController>());
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        ForceBox("song");
        controller.Unlock(slot);
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot));
        var usual = Find<CampaignGachaBoxSlotDialog>();
        usual.Close();
        Until(() => usual.State == ScreenState.Inactive);
        screens.SkipGachaBoxConfirmationDialog = screens.OpenCampaignGachaBoxConfirmationDialog;
        try
        {
            controller.Select(slot);
            Until(() => FindOpen<CampaignGachaBoxSlotDialog>() != null);
            Assert.NotSame(usual, FindOpen<CampaignGachaBoxSlotDialog>());
        }
        finally { screens.SkipGachaBoxConfirmationDialog = null; }
    }

    /// <summary>The dialog is closed with its button or with the back key.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Tutorials_are_notified_of_the_return_to_home_after_a_boxs_dialog_has_closed(bool byKey)
    {
        ForceBox("song");
        Open<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!));
        var told = 0;
        Menus<Signal<FtueTriggerEvent>>().Add(moment => told += moment.EventType == FtueTriggerEventType.OnMainMenuActive ? 1 : 0);
        if (byKey) PressBack();
        else Press(Find<CampaignGachaBoxSlotDialog>().Object, "Cross");
        Until(IsHome);
        Assert.Equal(1, told);
    }
}
