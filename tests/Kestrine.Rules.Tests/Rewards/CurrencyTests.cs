/*
 * Checks how balances grow, shrink and are compared with prices, and how prices themselves are
 * calculated. The wallet tests write a starting balance straight into the profile, change it
 * through UserCurrencies and compare the result with the profile or the returned step. Where a
 * transaction is passed along, it records the changes, from which the last seen balance and the
 * changes since a given step are worked out. The conversion tests at the end call static functions
 * and need no profile.
 */
namespace Kestrine.Rules.Tests.Rewards;

public class CurrencyTests : RulesTest
{
    readonly CurrencyDefinition coins, gems;

    public CurrencyTests()
    {
        coins = new(Root) { id = 1, idLabel = "coins" };
        gems = new(Root) { id = 2, idLabel = "gems" };
        Config.Currencies = [coins, gems];
        Config.CommonCurrencies.SoftCurrency = coins;
        Config.CommonCurrencies.HardCurrency = gems;
    }

    /// <summary>
    /// Resolved anew at each use, so it belongs to the current Context.
    /// </summary>
    UserCurrencies Wallet => Get<UserCurrencies>();

    /// <summary>
    /// At int.MaxValue - 3, adding 5 reports a gain of 3. If nothing can be gained, no step is
    /// returned, and a negative amount leaves the balance as it was.
    /// </summary>
    [Theory]
    [InlineData(0, 5, 5)]
    [InlineData(10, 0, null)]
    [InlineData(10, -5, null)]
    [InlineData(int.MaxValue - 3, 5, 3)]
    [InlineData(int.MaxValue, 5, null)]
    public void A_balance_stops_at_its_maximum_and_only_the_actual_gain_is_reported(int before, int amount, int? gained)
    {
        Profile.currencies = [CurrencyAmounts.Create(coins, 99), CurrencyAmounts.Create(coins, before)]; // the later entry counts
        var step = Wallet.Increase(coins, amount, Get<IRewardSystem>().CreateTransaction(default));
        Assert.Equal(gained, step?.AmountGained);
        Assert.Equal(before + (gained ?? 0), Wallet.GetActualValue(coins));
    }

    /// <summary>
    /// The 30 bought gems are part of the 100, not on top of them. Spending 80 uses up those 30 and
    /// 50 others; spending 10 leaves 90, of which 20 are bought. A refused amount changes neither
    /// number.
    /// </summary>
    [Theory]
    [InlineData(80, true, 20, 0)]
    [InlineData(50, true, 50, 0)]
    [InlineData(10, true, 90, 20)]
    [InlineData(101, false, 100, 30)]
    [InlineData(-1, false, 100, 30)]
    public void Bought_gems_are_spent_first(int amount, bool paid, int left, int boughtLeft)
    {
        Profile.currencies = [CurrencyAmounts.Create(gems, 100)];
        Profile.boughtPremiumBalance = 30;
        Assert.Equal(paid, Wallet.TryDecrease(gems, amount, null));
        Assert.Equal((left, boughtLeft), (Wallet.ActualHardCurrencyAmount, Profile.boughtPremiumBalance));
    }

    [Fact]
    public void A_price_in_an_unknown_currency_cannot_be_afforded()
    {
        Profile.currencies = [CurrencyAmounts.Create(coins, 10)];
        Assert.True(Wallet.CanAfford(CurrencyAmounts.Create(coins, 10)));
        Assert.False(Wallet.CanAfford(CurrencyAmounts.Create(coins, 11)));
        Assert.True(Wallet.CanAfford(null));
        // Currency 99 isn't configured. An amount of zero is still affordable, and only a positive
        // one is refused.
        Assert.True(Wallet.CanAfford(new CurrencyAmountTO(Root) { currency_id = 99 }));
        Assert.False(Wallet.CanAfford(new CurrencyAmountTO(Root) { currency_id = 99, amount = 1 }));
        Assert.False(Wallet.TryDecrease(new CurrencyAmountTO(Root) { currency_id = 99, amount = 1 }, null));
    }

    [Theory]
    [InlineData(1, 11, 3)]
    [InlineData(3, 12, 1)]
    public void The_last_seen_balance_leaves_out_unseen_transactions(int seenFirst, int shown, int seenThen)
    {
        Profile.currencies = [CurrencyAmounts.Create(coins, 10)];
        // A transaction and its steps draw uids from one sequence, so the two transactions get 1
        // and 3, and their steps 2 and 4.
        for (var i = 1; i <= 2; i++)
        {
            var transaction = Get<IRewardSystem>().CreateTransaction(default);
            Wallet.Increase(coins, i, transaction);
            transaction.Complete();
        }
        // The real balance is 13, less the unseen gains of 1 and 2. Once transaction 1 is seen,
        // only the 2 is held back, which gives 11.
        Assert.Equal(10, Wallet.GetLastSeenValue(coins));
        Do(new MarkTransactionSeen_MorvicAudit { uid = seenFirst });
        Assert.Equal(shown, Wallet.GetLastSeenValue(coins));
        Do(new MarkTransactionSeen_MorvicAudit { uid = seenThen });
        Assert.Equal(13, Wallet.GetLastSeenValue(coins));
    }

    [Fact]
    public void Changes_of_the_balance_since_a_given_transaction_step_can_be_calculated()
    {
        var transaction = Get<IRewardSystem>().CreateTransaction(default);
        Wallet.Increase(coins, 1, transaction);
        var first = AuditHelpers.GetBalanceChangesSince(transaction, null);
        Wallet.Increase(coins, 2, transaction);
        Wallet.TryDecrease(coins, 3, transaction);
        var second = AuditHelpers.GetBalanceChangesSince(transaction, first.LastSeenStep);
        Assert.Equal(new BalanceChange(0, 1, 1), first.BalanceChanges[coins]);
        // From 1, adding 2 and taking 3 ends at 0, a net change of -1. Over the whole transaction
        // the net change is 0, yet the currency is still listed.
        Assert.Equal(new BalanceChange(1, 0, -1), second.BalanceChanges[coins]);
        Assert.Equal(new BalanceChange(0, 0, 0), AuditHelpers.GetBalanceChanges(transaction)[coins]);
        Assert.Empty(AuditHelpers.GetBalanceChangesSince(transaction, second.LastSeenStep).BalanceChanges);
    }

    /// <summary>
    /// The last price repeats: 500 pays for 100 + 200 + 200, so three boxes. With one box already
    /// opened, 250 pays for a single box at 200.
    /// </summary>
    [Theory]
    [InlineData(250, 0, 1)]
    [InlineData(250, 1, 1)]
    [InlineData(500, 0, 3)]
    [InlineData(199, 2, 0)]
    public void The_price_of_boxes_rises_with_the_number_already_opened(int amount, int opened, int count)
    {
        Config.TopOfFunnelConfig.SongUnlockGoldDiscCosts = [100, 200];
        Profile.numGoldDiscBoxesOpened = opened;
        Assert.Equal(count, Wallet.HowManyBoxesCanBeOpened(amount));
        // A price of zero must give no boxes, since any number of them would be affordable.
        Config.TopOfFunnelConfig.SongUnlockGoldDiscCosts = [0];
        Assert.Equal(0, Wallet.HowManyBoxesCanBeOpened(amount));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(50, 100)]
    [InlineData(150, 250)]
    public void Each_part_of_a_duration_has_its_own_price_per_second(int seconds, float price)
    {
        // 150 seconds cost 100 * 2 + 50 * 1 = 250.
        CurrencyConversionLookup[] rates = [new() { from = 0, multiplier = 2 }, new() { from = 100, multiplier = 1 }];
        Assert.Equal(price, CurrencyConversions.ConvertFloat(rates, seconds));
        // The half second is dropped before the conversion: 0.5 seconds at a rate of 2 would
        // otherwise cost 1, not 0.
        Assert.Equal((int)price, CurrencyConversions.ConvertFromTimeSpan(rates, TimeSpan.FromSeconds(seconds + 0.5)));
    }

    /// <summary>
    /// Halves are rounded up, so 1250 becomes 1300. Small prices become whole numbers, and negative
    /// ones become 0.
    /// </summary>
    [Theory]
    [InlineData(-1, 0)]
    [InlineData(5.4, 5)]
    [InlineData(56.4, 56)]
    [InlineData(56.7, 57)]
    [InlineData(1234, 1200)]
    [InlineData(1250, 1300)]
    [InlineData(1999, 2000)]
    public void Prices_are_rounded_to_two_significant_digits(double price, int rounded) =>
        Assert.Equal(rounded, CurrencyConversions.RoundToSignificantDigits(price, 2));
}
