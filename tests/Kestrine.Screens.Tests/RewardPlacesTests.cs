/*
 * Collects one example of each kind of reward from the configuration and gives them at home, in
 * the shop, on season levels and after a play. The constructor finds the examples by reflection
 * and prepares the player. Each test then gives rewards and starts the showing, and See records
 * and dismisses dialogs until a condition holds. SeeEverything compares the recorded dialogs with
 * the rewards given. Further tests cover hard gate passes, the currency counter and the track skin
 * preview. Some tests change the shared configuration while they run.
 */
using System.Collections;
using System.Reflection;
using Gallery.Play;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Shop;
using Vantor;

namespace Kestrine.Screens.Tests;

/// <summary>Every kind of reward in the configuration is shown to the player, in each place that can give rewards.</summary>
public sealed class RewardPlacesTests : MenusTest
{
    readonly List<BaseRewardTemplate> rewards;
    /// <summary>
    /// See adds to this list and nothing clears it, so a test can call See several times before
    /// SeeEverything counts the dialogs.
    /// </summary>
    readonly List<UIDialog> shown = [];

    /// <summary>All rewards except venues, which only stars can unlock.</summary>
    IEnumerable<BaseRewardTemplate> Sold => rewards.Where(static reward => reward is not VenueRewardTemplate);
    static Quillon.Serialisation.TesselRoot Root => Config.GameConfig.Root;

    public RewardPlacesTests()
    {
        rewards = FindKinds();
        // Season songs are only listed in the table of seasons, so finding one proves that this table was searched, too.
        Assert.Contains(rewards, static reward => reward is SeasonSongRewardTemplate);
        var client = Session<IMorvicClient>();
        // The player climbs far enough up the star road for every kind of box, and likes some songs, which the wishlist box requires.
        ClimbTo("theatre");
        client.Execute(new UpdateLikedBeatmaps_MorvicAudit(
            Root) { toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(8)] });
        client.Execute(new Season_UpdateSeason_MorvicAudit(Root));
    }

    /// <summary>Returns one reward of each kind, and one for every box.</summary>
    static List<BaseRewardTemplate> FindKinds()
    {
        // Records can be reached in more than one way, perhaps even in circles. Each is entered
        // once, without which a circle would never end.
        HashSet<object> known = [];
        List<BaseRewardTemplate> found = [];
        foreach (var table in Root.GetDbs().ToList()) Search(table);
        // Boxes are compared by the box they hold, other rewards by their type, of which the first
        // one found stays. Two currency rewards with different amounts shrink to one, while
        // rewards for two different boxes both remain.
        return [.. found.DistinctBy(static reward => reward is GachaBoxRewardTemplate box ? (object)box.GachaBox! : reward.GetType())];

        void Search(object? value)
        {
            // A string is a sequence, too, but one of characters, which can't hold records.
            if (value is IEnumerable items and not string)
                foreach (var item in items) Search(item);
            // Null ends here as well, and so do plain lists, whose items have been searched above
            // by then.
            if (value is not Quillon.Serialisation.TesselItem record || !known.Add(record)) return;
            if (record is BaseRewardTemplate reward) found.Add(reward);
            // Fields of value types, such as numbers, are skipped. Properties and non-public
            // fields aren't looked at.
            foreach (var field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
                if (!field.FieldType.IsValueType) Search(field.GetValue(record));
        }
    }

    [Fact]
    public void All_rewards_given_at_home_are_shown()
    {
        var system = Session<IRewardSystem>();
        foreach (var reward in rewards)
        {
            // Each reward gets a transaction of its own, so the check below can name the one for
            // which nothing was given.
            var transaction = system.AddRewardFromTemplate(reward, system.CreateTransaction(RewardSource.ClaimableReward), null);
            Assert.True(transaction.HasTransactionSteps(), $"Nothing was given for {reward}.");
            transaction.Complete();
        }
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        // Coins, stars and season points get no dialog: they just fly to the bar.
        SeeEverything(rewards, rewards.Count(
            static reward => reward is CurrencyRewardTemplate { Currency.idLabel: not ("coins" or "season-points" or "stars") }));
    }

    /// <summary>The gift's dialog was shown, but the game was closed before the gems flew to the bar.</summary>
    [Fact]
    public void Gems_of_an_interrupted_welcome_gift_are_added_to_the_counter_at_home()
    {
        var gems = Config.GameConfig.CommonCurrencies.HardCurrency!;
        var counter = Find<CurrencyHUD>().GetFirstTotalizerElement(gems)!;
        // Read before the gift is given: the counter has to reach exactly this value plus 50.
        var before = counter.Value;
        var system = Session<IRewardSystem>();
        system.AddRewardFromTemplate(
            new CurrencyRewardTemplate(Root) { Currency = gems, Amount = 50 },
            system.CreateTransaction(RewardSource.ReactivationBundle), null)
            .Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() => counter.Value == before + 50);
    }

    [Fact]
    public void All_rewards_from_the_shop_are_shown()
    {
        Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Shop));
        // An open screen isn't enough, because the offers are read from its content right after
        // this.
        Until(() => IsOpen<ShopScreen>() && Find<ShopScreen>().Content.IsFinishedInitialising);
        var gift = Find<ShopScreen>().Content.Elements.First(
            static element => element.Offer!.Item is LegacyShopItem item && item.GetTemplate()!.idLabel == "daily-gift");
        // The contents of the gift are replaced before it is taken, so a single press gives every
        // reward in Sold.
        var system = Session<IRewardSystem>();
        ((LegacyShopItem)gift.Offer!.Item).ItemTO.PreCalculatedRewards = new(Root)
        {
            Rewards = [.. Sold.Select(reward => system.CalculateRewardTOFromTemplate(reward)!)],
        };
        Press(gift.Object, "Take");
        // The gift contains songs. The player is therefore led home, where songs are played.
        SeeEverything(Sold);
    }

    [Fact]
    public void All_rewards_of_season_levels_are_shown()
    {
        var seasons = Session<UserSeasons>();
        Session<Season_SeasonCmds>().RewardPoints(
            seasons.GetPointsRequiredForIndex(2), Session<IRewardSystem>().CreateTransaction(RewardSource.SongEnd));
        // This level belongs to the shared configuration, so its reward is put back at the end
        // even if a check fails.
        var level = seasons.ActiveSeason!.levels[1];
        var before = level.freeReward;
        try
        {
            foreach (var reward in Sold)
            {
                level.freeReward = reward;
                // Forgets the claim of the previous round, so that the same level can be claimed
                // again with another reward.
                foreach (var claimed in (List<uint>[])[seasons.Data.claimedFreeLevels, seasons.Data.claimedPremiumLevels]) claimed.Clear();
                var isOver = false;
                Assert.NotNull(Menus<SeasonsFrontEnd>()
                    .ClaimLevel(seasons.CreateRewardPointer(1, UserSeasons.RewardType.Free), null, () => isOver = true));
                // The callback tells when the claim is over. Until then, the dialogs it opens are
                // recorded and closed here.
                See(() => isOver);
            }
            // Cards for a case that was already full were paid out as currency. Home shows this, and all other rewards that weren't shown
            // yet.
            Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
            SeeEverything(Sold);
        }
        finally { level.freeReward = before; }
    }

    [Fact]
    public void All_rewards_of_a_play_are_shown()
    {
        var (client, ftue) = (Session<IMorvicClient>(), Config.GameConfig.FtueConfig);
        var song = Session<UserBeatmaps>().Songs[0].template!;
        var before = ftue.checkpointRewardsOverride;
        try
        {
            // One entry holds all rewards, venues included, so a single play gives them together.
            ftue.checkpointRewardsOverride = [new(Root) { reward = [.. rewards] }];
            // These three commands stand for a whole play, in this order, without a song being
            // played on screen. The last one reports as many hits as the song has interactions.
            client.Execute(new RhythmGameIntro_MorvicAudit(Root) { song = song });
            client.Execute(new RhythmGameStarted_MorvicAudit(Root) { song = song, uniqueId = "play" });
            client.Execute(new RhythmGameEnded_MorvicAudit(Root)
            {
                song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, score = new(Root)
                {
                    normalizedScore = 0.5, absoluteScore = 50_000,
                }, scoreTypeCounts = [new(Root)
                {
                    scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length,
                }],
            });
        }
        finally { ftue.checkpointRewardsOverride = before; }
        // The override is already gone here: the rewards were given while the commands ran, and
        // home just has to show them.
        LeaveForHome();
        SeeEverything(rewards);
    }

    [Fact]
    public void Coins_land_before_an_opening_box_covers_the_currency_bar()
    {
        var system = Session<IRewardSystem>();
        // Coins and box share one transaction, so both are waiting when home starts to show
        // rewards.
        var transaction = system.CreateTransaction(RewardSource.ClaimableReward);
        var coins = Config.GameConfig.CommonCurrencies.SoftCurrency;
        system.AddRewardFromTemplate(new CurrencyRewardTemplate(Root) { Currency = coins, Amount = 20 }, transaction, null);
        system.AddRewardFromTemplate(
            rewards.First(static reward => reward is GachaBoxRewardTemplate { GachaBox.idLabel: "song" }), transaction, null);
        transaction.Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        // Waits for the flight to start. Otherwise the last check could pass simply because no
        // coin had moved yet.
        Until(() => Find<CurrencyHUD>().AnimatingCurrency);
        Until(() =>
        {
            // No play may start before the box has opened.
            Press(Find<PlaySongScreen>().Object, "Play");
            Assert.NotEqual(AppStateType.RhythmGame, Session<AppStateMonitor>().appState);
            return Find<OpenCaseFlow>().State != ScreenState.Inactive;
        });
        // As soon as the box starts to appear, the flight seen above must be over.
        Assert.False(Find<CurrencyHUD>().AnimatingCurrency);
    }

    /// <summary>
    /// If full boxes prevent the next play, home's counter shows the gained time. Otherwise a single dialog announces it.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Several_hard_gate_passes_are_announced_together(bool isGated)
    {
        Config.GameConfig.Config.HardGateEnabled = isGated;
        var system = Session<IRewardSystem>();
        var transaction = system.CreateTransaction(RewardSource.ClaimableReward);
        // Passes of 1 and 2 hours go into one transaction, so two separate announcements would be
        // wrong.
        for (var hours = 1; hours < 3; hours++)
            system.AddRewardFromTemplate(new HardGatePassRewardTemplate(Root) { duration = TimeSpan.FromHours(hours) }, transaction, null);
        transaction.Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        See(IsHome);
        Assert.Equal(isGated ? 0 : 1, shown.Count(static dialog => dialog is GenericRewardScreen));
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
    }

    [Fact]
    public void The_countdown_of_a_hard_gate_pass_includes_gained_time_only_after_the_animation_has_ended()
    {
        Config.GameConfig.Config.HardGateEnabled = true;
        var gate = SceneObject.FindAll<HardGateStatusElement>().Single();
        var left = gate.GetAllInChildren<TimeLeftElement>(true).Single().Get<TamberText>()!;
        var gained = gate.Object.Find("Gained")!;
        Until(IsHome);
        // A pass of 1 hour soon counts down to 59 minutes and some seconds, which shows that its
        // time has been added.
        Routine.Start(Win(RewardSource.ClaimableReward, 1));
        Until(() => left.Text.Contains("59m", StringComparison.Ordinal));
        Assert.False(gained.Active);
        // With 2 more hours, a little less than 3 remain, so the text goes from 59 minutes to 2
        // hours and 59 minutes. Finding "2h" is therefore the sign that the gain was added.
        var showing = Routine.Start(Win(RewardSource.ClaimableReward, 2));
        Until(IsCelebrated);
        // Looks at the text some way into the animation, since a change that comes too early might
        // not be visible in its first frame.
        Frames(10);
        Assert.True(gained.Active);
        Assert.DoesNotContain("2h", left.Text, StringComparison.Ordinal);
        Until(() => showing.IsDone);
        Assert.Contains("2h", left.Text, StringComparison.Ordinal);

        // Time gained with boosters is only shown on the next visit to home, as a single sum.
        Routine.Start(Win(RewardSource.TotaliserEventBoosterShop, 3));
        Routine.Start(Win(RewardSource.TotaliserEventBoosterShop, 4));
        Frames(60);
        Assert.False(IsCelebrated());
        Menus<PlaySongScreenController>().ShowQueuedHardGateAnimation();
        Assert.True(IsCelebrated());
        // The queued 3 and 4 hours appear as one sum of 7, while the countdown still shows the
        // time without them.
        Assert.Contains("7h", gained.Get<TamberText>()!.Text, StringComparison.Ordinal);
        Assert.Contains("2h", left.Text, StringComparison.Ordinal);
        // The passes add up to 1 + 2 + 3 + 4 = 10 hours. Less the time that has passed, 9 hours
        // and 59 minutes or so remain.
        Until(() => left.Text.Contains("9h", StringComparison.Ordinal));
        // The first call has used up the queue, so a second one has nothing to celebrate.
        Menus<PlaySongScreenController>().ShowQueuedHardGateAnimation();
        Assert.False(IsCelebrated());

        // Any motion that plays below the gate's element counts as the animation.
        bool IsCelebrated() => gate.GetAllInChildren<FlowMotion>().Any(static motion => motion.IsPlaying);

        // This method has no yield, so the pass is given as soon as Win is called. Only the
        // showing runs as a routine.
        IEnumerator Win(RewardSource source, int hours)
        {
            var system = Session<IRewardSystem>();
            var transaction = system.CreateTransaction(source);
            system.AddRewardFromTemplate(
                new HardGatePassRewardTemplate(Root) { duration = TimeSpan.FromHours(hours) }, transaction, null).Complete();
            return Menus<GenericRewardProcess>().ShowRewardsProcess(new() { Transaction = transaction });
        }
    }

    [Fact]
    public void The_play_button_starts_no_song_while_the_boxes_are_full()
    {
        HardGateConfig.Close(Session<DiContainer>());
        Press(Find<PlaySongScreen>().Object, "Play");
        var start = Time.Now;
        // Lets the game run on for a while, because a song that starts with a delay would be
        // missed right after the press.
        Until(() => Time.Now > start + 1);
        Assert.True(IsHome());
        Assert.NotEqual(AppStateType.RhythmGame, Session<AppStateMonitor>().appState);
    }

    [Fact]
    public void A_new_track_skin_is_previewed_on_a_track_and_equipped_there()
    {
        var skin = Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[^1];
        var system = Session<IRewardSystem>();
        var transaction = system.CreateTransaction(RewardSource.ClaimableReward);
        system.AddRewardFromTemplate(new TrackSkinRewardTemplate(Root) { trackSkin = skin }, transaction, null).Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<GenericRewardScreen>);
        // Two presses are needed: this one leads to the preview, and the one there equips the
        // skin.
        Press(Find<GenericRewardScreen>().Object, "Equip");
        Until(IsOpen<TrackSkinPreviewDialog>);
        Press(Find<TrackSkinPreviewDialog>().Object, "Equip");
        Until(IsHome);
        Assert.Equal(skin, Session<UserTrackSkins>().GetSelectedTrackSkinForGenre(null));
        // The track that was built for the preview must not stay behind in the scene.
        Assert.Empty(SceneObject.FindAll<TrackSkinPreviewTrack>());
    }

    /// <param name="currencies">The number of currencies that are announced in dialogs of their own.</param>
    void SeeEverything(IEnumerable<BaseRewardTemplate> given, int currencies = 0)
    {
        // This comes first, since it fills the list that is counted below and lets the last steps
        // be marked as seen.
        See(IsHome);
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
        // Each of these rewards has a dialog of its own, while boxes that were given together share one.
        Assert.Equal(
            currencies + given.Count(
                static reward =>
                    reward is TrackSkinRewardTemplate or CosmeticGachaBoxRewardTemplate or CallingCardRewardTemplate
                        or ProfileIconRewardTemplate or EmojiRewardTemplate or HardGatePassRewardTemplate),
            shown.Count(static dialog => dialog is GenericRewardScreen or CallingCardUnlockedDialog or EmoteUnlockedDialog));
        Assert.Contains(shown, static dialog => dialog is OpenCaseFlow);
        // Works in both directions: the venue dialog must appear if a venue was given, and must
        // not appear otherwise, as with Sold.
        Assert.Equal(
            given.Any(static reward => reward is VenueRewardTemplate), shown.Any(static dialog => dialog is StarMilestoneVenueInfoDialog));
    }

    /// <summary>Records and closes each dialog that opens, until the condition is met.</summary>
    void See(Func<bool> isOver)
    {
        // Holds the active dialogs of the previous check, so one that stays open for many frames
        // is recorded once.
        List<UIDialog> open = [];
        Until(() =>
        {
            List<UIDialog> dialogs = [.. Session<GameCanvas>().DialogLayer.Object.GetAllInChildren<UIDialog>()
                .Where(static dialog => dialog.State == ScreenState.Active)];
            shown.AddRange(dialogs.Except(open));
            open = dialogs;
            // A box is opened by tapping its buttons, other dialogs are left with the back button.
            // The buttons are copied to a list first, so a tap may change the children during the
            // loop.
            if (IsOpen<OpenCaseFlow>())
                foreach (var button in Find<OpenCaseFlow>().Object.GetAllInChildren<UIButton>().ToList()) button.OnTapped();
            else if (open.Count > 0) PressBack();
            // Asked last, so that dialogs active in this frame are recorded even if the condition
            // already holds.
            return isOver();
        });
    }
}
