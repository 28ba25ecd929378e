/*
 * Follows transactions from their creation until the player has seen them. A transaction collects
 * steps, and Complete closes it, stores it in the profile and raises it as an event. Marking its
 * steps as seen, one by one or all together, removes it from the profile again. The tests also
 * cover the limit on stored transactions, damaged saved data and the analytics attributes taken
 * from the steps. Many of them rely on the order in which uids are handed out: first the
 * transaction, then its steps.
 */
namespace Kestrine.Rules.Tests.Rewards;

public class TransactionTests : RulesTest
{
    readonly CurrencyDefinition coins;

    public TransactionTests()
    {
        coins = new(Root) { id = 1, idLabel = "Coins" };
        Config.Currencies = [coins];
    }

    Transaction Begin() => Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);

    /// <summary>Gives coins as a gift, and a box from which the player chooses a song.</summary>
    Transaction GiveBoxOfOptions()
    {
        var transaction = Begin();
        RewardGiftedTransactionStep gift = new(new(Root) { id = "gift" });
        transaction.AddStep(gift);
        // The gift is passed as the parent of the coins. The box below has no parent, and its two
        // beatmaps are options, which leaves a choice open.
        transaction.AddStep(new CurrencyTransactionStep(coins, 5, 0), gift);
        transaction.AddStep(
            new GachaBoxTransactionStep(new(Root) { beatmapSelection = new(Root) { beatmaps_id = [7, 8], beatmapsAreOptions = true } }));
        transaction.Complete();
        return transaction;
    }

    [Fact]
    public void A_completed_transaction_is_stored_until_it_is_seen_even_after_a_restart()
    {
        Profile.transactions = new(Root) { lastUid = 10 };
        var transaction = GiveBoxOfOptions();
        // After lastUid 10 the transaction gets 11 and its three steps get 12 to 14.
        Assert.Equal(14, Profile.transactions.lastUid);
        Assert.Equal(transaction, Events[^1]);
        // Complete closes a transaction for good: adding a step or completing it again throws.
        Assert.Throws<InvalidOperationException>(() => transaction.AddStep(new CurrencyTransactionStep(coins, 1, 0)));
        Assert.Throws<InvalidOperationException>(transaction.Complete);

        Reload();
        var stored = Assert.Single(Get<UserTransactions>().UnSeenTransactions);
        Assert.Equal(11, stored.TransactionTo.uid);
        Assert.Equal([12, 13, 14], stored.RawSteps.Select(step => step.Uid));
        // The profile stores a parent by its uid, so after loading, the link has to lead to the
        // loaded gift step itself.
        Assert.Equal([null, stored.RawSteps[0], null], stored.RawSteps.Select(step => step.ParentStep));
        Assert.Equal(5, stored.FindStepOfType<CurrencyTransactionStep>(YesNoAny.No)?.AmountGained);
        // A value outside the enum matches nothing, and an empty list of types means no types
        // rather than no restriction.
        Assert.Empty(stored.FindSteps((YesNoAny)3));
        Assert.Empty(stored.FindSteps(YesNoAny.Any, stepTypesToInclude: []));
    }

    [Fact]
    public void Transactions_that_were_seen_are_no_longer_kept()
    {
        GiveBoxOfOptions();
        // The transaction has uid 1 and its steps 2 to 4. Unknown uids such as 999 are ignored,
        // and the command still succeeds.
        Do(new MarkTransactionStepSeen_MorvicAudit { uids = [2, 999] });
        Do(new MarkTransactionSeen_MorvicAudit { uid = 999 });
        Assert.Equal(2, Get<UserTransactions>().GetAllUnseenSteps().Count());
        // Once its last steps are seen, the transaction goes too, without being marked itself.
        Do(new MarkTransactionStepSeen_MorvicAudit { uids = [3, 4] });
        Assert.Empty(Profile.transactions!.unseenTransactions);

        GiveBoxOfOptions();
        // The second transaction has uid 5 and steps 6 to 8. Marking the whole transaction also
        // raises the event for its coin step, hence two such events in all.
        Do(new MarkTransactionSeen_MorvicAudit { uid = 5 });
        Assert.Empty(Profile.transactions.unseenTransactions);
        Assert.Equal(2, Events.OfType<TransactionStepSeenEvent<CurrencyTransactionStep>>().Count());
    }

    [Fact]
    public void The_oldest_transactions_beyond_the_limit_are_dropped_except_those_with_an_open_choice()
    {
        GiveBoxOfOptions();
        // The loop runs MaxRecords + 1 times. With the box that makes two transactions too many,
        // and the box, though the oldest, must not be one of those dropped.
        for (var i = 0; i <= UserTransactions.MaxRecords; i++) Begin().Complete();
        Assert.Equal(UserTransactions.MaxRecords, Profile.transactions!.unseenTransactions.Count);
        // The oldest transaction is dropped both from the profile and from the running game.
        Assert.Equal(UserTransactions.MaxRecords, Get<UserTransactions>().UnSeenTransactions.Count());
        Reload();
        Get<UserTransactions>().Cmd_SanitiseCompleteTransactions();
        // The empty transactions have no steps left to show, so the clean-up removes them. The box
        // stays because it still owes the player a song.
        var left = Assert.Single(Get<UserTransactions>().UnSeenTransactions);
        Assert.True(left.StillOwes);
        // This marks the gift and the coins as seen but must leave the box unseen, or the player
        // would lose the choice between 7 and 8.
        Get<UserTransactions>().MarkSettledTransactionStepsSeen(left);
        Assert.Equal(
            [7u, 8u],
            Assert.IsType<GachaBoxTransactionStep>(Assert.Single(left.FindUnseenSteps())).GachaBox!.beatmapSelection!.beatmaps_id);
    }

    [Fact]
    public void Readable_steps_of_a_damaged_transaction_are_kept()
    {
        Profile.transactions = new(Root)
        {
            unseenTransactions =
            [
                new(Root)
                {
                    uid = 1, steps =
                    [
                        new BaseTransactionStepTO(Root) { uid = 2 }, // of a kind that this version doesn't know
                        new GachaBoxCollectionTransactionStepTO(Root) { uid = 3, parentUid = 2 },
                        new GachaBoxCollectionTransactionStepTO(Root) { uid = 3 },
                    ],
                },
            ],
        };
        var steps = Get<UserTransactions>().GetAllSteps().ToList();
        // The unknown step is skipped and its child is kept without a parent. Steps that share a
        // uid are both kept.
        Assert.Equal([3, 3], steps.Select(step => step.Uid));
        Assert.All(steps, step => Assert.Null(step.ParentStep));
    }

    [Fact]
    public void Analytics_events_contain_the_source_of_a_reward()
    {
        var transaction = Begin();
        CurrencyTransactionStep step = new(coins, 3, 5);
        transaction.AddStep(step, overwriteSource: RewardSource.Medals);
        Assert.Null(transaction.GetAnalyticsRewardSourceString(step, null));
        transaction.Analytics_RewardSourceString = "Shop";
        // A source for a type applies to that exact type: the one for the base class is not used
        // for a currency step, which keeps "Shop".
        transaction.SetCustomAnalyticSourceForType(typeof(TransactionStep), "Base");
        Assert.Equal("Shop", transaction.GetAnalyticsRewardSourceString(step, null));
        transaction.SetCustomAnalyticSourceForType(typeof(CurrencyTransactionStep), "Case");
        Assert.Equal("Case", transaction.GetAnalyticsRewardSourceString(step, null));
        // The step's own source is Medals. Ignoring it switches off the source set for the type,
        // and the transaction's string is used again.
        transaction.Analytics_RewardSourcesToIgnore = [RewardSource.Medals];
        Assert.Equal("Shop", transaction.GetAnalyticsRewardSourceString(step, null));

        // Analytics are off by default on a device, since the server reports the commands that it runs.
        Assert.False(Get<IMorvicAnalytics>().Enabled);
        Get<IMorvicAnalytics>().Enabled = true;
        transaction.Complete();
        var evt = Assert.Single(Events.OfType<MorvicAnalyticEvent>());
        // The balance is the one after the gain, 5 + 3 = 8. The currency's label is in lower case
        // within the attribute name but unchanged as the item.
        Assert.Equal(
            ["Shop", "Coins", 3, 8],
            new[] { "reward_source", "ig_item", "ig_item_quantity", "ig_coins_balance" }.Select(name => evt.Attributes[name]));
    }

    [Fact]
    public void The_analytics_event_of_a_claimed_reward_names_the_season_in_which_it_was_won()
    {
        var won = Begin();
        won.TransactionTo.trackingData = new(Root) { seasonTracking = new(Root) { activeSeason_id = 77, seasonLevelIndex = 4 } };
        var claimed = Begin();
        claimed.AddSeasonData(won);
        claimed.AddStep(new CurrencyTransactionStep(coins, 3, 5));
        Get<IMorvicAnalytics>().Enabled = true;
        claimed.Complete();
        var evt = Assert.Single(Events.OfType<MorvicAnalyticEvent>());
        // The level index 4 counts from zero, while the reported level counts from one.
        Assert.Equal([77u, 5], new[] { "tour_season_id", "tour_level" }.Select(name => evt.Attributes[name]));
    }
}
