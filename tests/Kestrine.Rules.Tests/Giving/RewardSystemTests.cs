using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Giving;

public class RewardSystemTests : BoxesTest
{
    IRewardSystem Rewards => Get<IRewardSystem>();

    Transaction Give(BaseRewardTemplate reward, RewardSystemOptions options = default) =>
        Rewards.AddRewardFromTemplate(reward, Rewards.CreateTransaction(RewardSource.StarMilestone), null, options);

    [Theory]
    [InlineData(5, false, false, 35)]
    [InlineData(-50, false, false, 30)]
    [InlineData(-50, true, false, 30)]
    [InlineData(-50, true, true, 0)]
    [InlineData(-20, true, true, 10)]
    public void A_currency_reward_takes_currency_away_only_when_allowed(int amount, bool allowed, bool capped, int left)
    {
        Profile.currencies = [CurrencyAmounts.Create(Hard, 30)];
        var transaction = Give(
            new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = amount }, RewardSystemOptions.Create(allowed, capped));
        Assert.Equal(left, Balance(Hard));
        Assert.Equal(left - 30, transaction.FindStepOfType<CurrencyTransactionStep>(YesNoAny.Any)?.AmountGained ?? 0);
    }

    [Fact]
    public void A_song_is_given_only_once_and_its_source_is_recorded()
    {
        BeatmapRewardTemplate reward = new(Root) { Beatmap = Beatmaps[0] };
        Assert.True(Rewards.HasContentToBeRewarded(reward));
        Assert.Single(Give(reward).RawSteps);
        Assert.Empty(Give(reward).RawSteps);
        Assert.False(Rewards.HasContentToBeRewarded(reward));
        Assert.Equal(BeatmapRewardSource.StarMilestone, Assert.Single(Profile.beatmaps!.beatmaps).RewardedSource);
        Assert.Single(Events.OfType<BeatmapUnlockedEvent>());

        Rewards.AddRewardFromTO(
            new BeatmapRewardTO(Root) { Beatmap = Beatmaps[1], RewardedSource = BeatmapRewardSource.Gift }, null, null, default,
            RewardSource.Cheat);
        Rewards.AddRewardFromTemplate(new BeatmapRewardTemplate(Root) { Beatmap = Beatmaps[2] }, null, null, default, RewardSource.Cheat);
        Assert.Equal(
            [BeatmapRewardSource.Gift, BeatmapRewardSource.Cheat], Profile.beatmaps.beatmaps.Skip(1).Select(song => song.RewardedSource));
    }

    [Fact]
    public void Card_rewards_are_recorded_as_the_content_of_the_box_that_is_configured_for_them()
    {
        CardRewardTemplate reward = new(Root) { card = GenreCard, amount = 3 };
        Assert.Empty(Give(reward).RawSteps);
        Config.GachaBoxSettings.cardRewardGachaBoxVisualTemplate = CardBox;
        var transaction = Give(reward);
        transaction.Complete();
        Assert.Equal(3, Get<UserCases>().GetCardCountForCase(GenreCase));
        Reload();
        Assert.Equal(CardBox, Get<UserTransactions>().GetSteps<GachaBoxTransactionStep>().Single().GachaBox!.box);
        Assert.Equal(
            3, Get<UserTransactions>().GetStepsWithAnyParent<CardsClaimedTransactionStep,
            GachaBoxTransactionStep>(RewardSource.StarMilestone).Single().ChosenOption!.count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_box_reward_gives_its_song_whether_the_box_is_filled_when_created_or_when_opened(bool late)
    {
        var transaction = Give(new GachaBoxRewardTemplate(Root) { GachaBox = late ? LateBox : SongBox });
        var song = Assert.Single(transaction.FindAllStepsOfType<SongAddedTransactionStep>());
        Assert.True(Owns(song.Beatmap!));
        Assert.IsType<GachaBoxTransactionStep>(song.ParentStep);
    }

    [Fact]
    public void A_wishlist_box_stays_closed_until_enough_songs_are_liked()
    {
        Config.WishlistSettings.minimumNumLikedBeatmapsToOpenWishlistBox = 3;
        var transaction = Give(new GachaBoxRewardTemplate(Root) { GachaBox = WishlistBox });
        Assert.True(Assert.IsType<LikeSongsToOpenWishlistTransactionStep>(Assert.Single(transaction.RawSteps)).StillOwes);
        Assert.Empty(Get<UserBeatmaps>().Songs);
    }

    /// <summary>The player may win the last songs elsewhere before they open a wishlist box.</summary>
    [Fact]
    public void A_wishlist_box_is_compensated_when_no_song_is_left_to_like()
    {
        Config.WishlistSettings.minimumNumLikedBeatmapsToOpenWishlistBox = 3;
        Begin();
        var transaction = Give(new GachaBoxRewardTemplate(Root) { GachaBox = WishlistBox });
        transaction.Complete();
        Win(Beatmaps);
        var before = Balance(Hard);
        Do(new ContinueWithWishlistBoxOpen_MorvicAudit
        {
            likeSongsToOpenWishlistTransactionStep =
                transaction.FindStepOfType<LikeSongsToOpenWishlistTransactionStep>(YesNoAny.Any)!.StepTO,
        });
        Assert.Equal(before + 7, Balance(Hard));
        Assert.Empty(Get<UserTransactions>().GetUnseenSteps<LikeSongsToOpenWishlistTransactionStep>());
    }

    /// <summary>Neither later rewards nor songs won meanwhile may take an open choice of songs away from the player.</summary>
    [Fact]
    public void A_choice_between_songs_stays_open_until_the_player_has_chosen_one()
    {
        Begin();
        var transaction = Rewards.CreateTransaction(RewardSource.CaseCards);
        GachaBoxTO box = new(Root)
        {
            box = SongBox, beatmapSelection = new(Root)
            {
                beatmaps = [Beatmaps[0], Beatmaps[1]], beatmapPool = [.. Beatmaps], beatmapsAreOptions = true,
            },
        };
        Rewards.AddRewardFromTO(new GachaBoxRewardTO(Root) { GachaBox = box }, transaction, null);
        transaction.Complete();
        var uid = transaction.RawSteps[0].Uid;
        for (var i = 0; i <= UserTransactions.MaxRecords; i++) Earn(1);
        Reload();
        Assert.Empty(Get<UserBeatmaps>().Songs);

        // If the player chooses a song that they have won elsewhere in the meantime, they can still choose another one.
        Win([Beatmaps[0]]);
        Do(new ChooseBeatmapOption_MorvicAudit(Root) { transactionId = uid, beatmapId = Beatmaps[0].id });
        var offered = ((GachaBoxTransactionStep)Get<UserTransactions>().FindStepByUid(uid)!).GachaBox!.beatmapSelection!.beatmaps;
        Assert.DoesNotContain(Beatmaps[0], offered);
        Do(new ChooseBeatmapOption_MorvicAudit(Root) { transactionId = uid, beatmapId = offered[0].id });
        Assert.Equal([Beatmaps[0], offered[0]], Profile.beatmaps!.beatmaps.Select(song => song.template));
        Refuses(
            ErrorCodes.ChooseBeatmapOptionCouldNotFindTransaction,
            new ChooseBeatmapOption_MorvicAudit(Root) { transactionId = uid, beatmapId = offered[0].id });
    }

    [Fact]
    public void Each_claimed_reward_raises_an_event_of_its_own()
    {
        Profile.currencies = [CurrencyAmounts.Create(Hard, 1)];
        CurrencyRewardTemplate gems = new(Root) { Currency = Hard, Amount = 2 };
        Get<ClaimableRewardCmds>().Cmd_RewardRewards(
        [
            new(Root) { id = "words" }, null,
            new(Root) { id = "things", rewards = [gems, new EmojiRewardTemplate(Root), gems] },
        ]);
        Assert.Equal(["words", "things", "things", "things"], Events.OfType<ClaimableRewardClaimedEvent>().Select(evt => evt.Id));
        Assert.Equal(
            [new(1, 3, 2), new(3, 5, 2)],
            Events.OfType<ClaimableRewardClaimedEvent>().Where(evt => evt.BalanceChances != null).Select(evt => evt.BalanceChances![Hard]));
        Assert.Single(Profile.transactions!.unseenTransactions);
        Get<ClaimableRewardCmds>().Cmd_RewardRewards([]);
        Assert.Single(Profile.transactions.unseenTransactions);
    }

    [Fact]
    public void Rewards_of_the_same_kind_are_combined_into_one_entry_with_a_count()
    {
        CurrencyRewardTemplate coins = new(Root) { Currency = Soft, Amount = 25 };
        GachaBoxTemplate twoCards = new(Root)
        {
            id = 99, DropCards = new(Root) { fixedCards = [new(Root) { card = GenreCard, count = 2 }] },
        };
        Config.GachaBoxTemplates = [.. Config.GachaBoxTemplates, twoCards];
        GachaBoxRewardTemplate cards = new(Root) { GachaBox = twoCards };

        var entry = RewardTemplateWrapper.Create(coins);
        Assert.Equal((true, false, 50), (entry.TryAddToCount(coins), entry.TryAddToCount(cards), entry.Count));
        entry = RewardTemplateWrapper.Create(cards);
        Assert.Equal(
            (true, false, 4),
            (entry.TryAddToCount(cards), entry.TryAddToCount(new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }), entry.Count));
        entry = RewardTemplateWrapper.Create(new CardRewardTemplate(Root) { card = GenreCard });
        Assert.Equal((null, 0, true), (entry.FirstReward, entry.Count, entry.AllRewardsPass(_ => false)));
    }

    [Fact]
    public void Songs_outside_a_bundle_are_ignored_if_the_list_of_rewards_contains_a_bundle()
    {
        LiveOpsBundleRewardTO bundle = new(Root)
        {
            rewards = [new BeatmapRewardTO(Root) { Beatmap = Beatmaps[1] },
                new CurrencyRewardTO(Root) { Currency = CurrencyAmounts.Create(Soft, 10) }],
        };
        BaseRewardTO[] rewards = [new BeatmapRewardTO(Root) { Beatmap = Beatmaps[0] },
            new CurrencyRewardTO(Root) { Currency = CurrencyAmounts.Create(Soft, 25) }, bundle];
        Assert.Equal(35, rewards.GetCurrencyAmount(Soft));
        Assert.Equal([Beatmaps[1]], rewards.GetBeatmapRewards().Beatmaps);
    }
}
