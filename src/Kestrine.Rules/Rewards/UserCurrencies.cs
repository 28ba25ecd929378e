using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Rewards;

/// <summary>
/// The player's currencies. Balances are never negative. A change that belongs to a transaction is added to it as a step.
/// </summary>
public sealed class UserCurrencies
{
    const string Channel = "Profile";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserTransactions unseenTransactions = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;

    readonly Dictionary<uint, CurrencyAmountTO> currenciesById = [];

    public UserCurrencies(MyProfileTO profileTo)
    {
        Data = profileTo;
        foreach (var record in profileTo.currencies)
            if (record.currency is { } currency) currenciesById[currency.id] = record;
    }

    public MyProfileTO Data { get; }

    public CurrencyDefinition? SoftCurrencyDefinition => gameConfig.CommonCurrencies.SoftCurrency;
    public CurrencyDefinition? HardCurrencyDefinition => gameConfig.CommonCurrencies.HardCurrency;
    public CurrencyDefinition? StarCurrencyDefinition => gameConfig.CommonCurrencies.StarsCurrency;

    public int ActualSoftCurrencyAmount => GetActualValue(SoftCurrencyDefinition);
    public int ActualHardCurrencyAmount => GetActualValue(HardCurrencyDefinition);
    public int ActualStarCurrencyAmount => GetActualValue(StarCurrencyDefinition);
    public int MusicPreferenceChangeCurrencyAmount => GetActualValue(gameConfig.CommonCurrencies.MusicPreferenceChangeCurrency);

    /// <summary>How many boxes the player has bought with soft currency. The price rises with this number.</summary>
    public int NumGoldDiscBoxesOpened
    {
        get => Data.numGoldDiscBoxesOpened;
        set => Data.numGoldDiscBoxesOpened = value;
    }

    public int GetActualValue(CurrencyDefinition? currency) =>
        currency == null ? 0 : currenciesById.GetValueOrDefault(currency.id)?.amount ?? 0;

    /// <summary>
    /// The balance without the changes that the player hasn't seen yet. Displays count up from this value. The player may see changes in a
    /// different order than they happened.
    /// </summary>
    public int GetLastSeenValue(CurrencyDefinition? currency)
    {
        if (currency == null) return 0;
        var unseen = unseenTransactions.GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => step.StepTO?.currency_id == currency.id).Sum(static step => (long)step.AmountGained);
        return (int)Math.Clamp(GetActualValue(currency) - unseen, 0, int.MaxValue);
    }

    /// <summary>The balance to display after a payment. It leaves out earlier gains that the player hasn't seen yet.</summary>
    public int GetSeenValueAfter(CurrencyTransactionStep payment)
    {
        var waiting = unseenTransactions.GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => step.Currency == payment.Currency && step.AmountGained > 0 && step.Uid < payment.Uid)
            .Sum(static step => (long)step.AmountGained);
        return (int)Math.Max(0, payment.AmountAfter - waiting);
    }

    /// <summary>
    /// Whether the player has enough currency. Null and an amount of 0 can always be afforded; a negative amount or an unknown currency
    /// can't.
    /// </summary>
    public bool CanAfford(CurrencyAmountTO? cost) =>
        cost == null || (cost.currency is { } currency ? CanAfford(currency, cost.amount) : cost.amount == 0);

    public bool CanAfford(CurrencyDefinition? currency, int amount) => amount >= 0 && GetActualValue(currency) >= amount;

    /// <returns>The step of the change, or null if the balance stayed the same or there is no transaction.</returns>
    public CurrencyTransactionStep? Increase(
        CurrencyDefinition currency, int amountToIncrease, Transaction? transaction, TransactionStep? parentStep = null,
        RewardSource? overwriteSource = null)
    {
        if (amountToIncrease < 0)
            Logger.WarnCh(Channel, "Ignored attempt to increase currency by negative amount.", currency.idLabel, amountToIncrease);
        var before = GetActualValue(currency);
        // The balance can't exceed the largest integer.
        var gained = Math.Min(amountToIncrease, int.MaxValue - Math.Max(0, before));
        if (gained <= 0) return null;
        var step = transaction == null
            ? null : new CurrencyTransactionStep(currency, gained, before) { UseRewardSourceFromStep = overwriteSource != null };
        if (step != null) transaction!.AddStep(step, parentStep, overwriteSource);
        Write(currency, before + gained);
        return step;
    }

    public void Increase(CurrencyAmountTO currencyAmount, Transaction? transaction)
    {
        if (currencyAmount.currency is { } currency) Increase(currency, currencyAmount.amount, transaction);
    }

    /// <summary>Pays the whole amount. Returns false, and takes nothing, if the player has less.</summary>
    public bool TryDecrease(CurrencyDefinition currency, int amountToDecrease, Transaction? transaction, TransactionStep? parentStep = null)
    {
        if (amountToDecrease < 0)
        {
            Logger.WarnCh(Channel, "Ignored attempt to decrease currency by negative amount.", currency.idLabel, amountToDecrease);
            return false;
        }
        if (amountToDecrease == 0) return true;
        var before = GetActualValue(currency);
        if (before < amountToDecrease) return false;
        transaction?.AddStep(new CurrencyTransactionStep(currency, -amountToDecrease, before), parentStep);
        Write(currency, before - amountToDecrease);
        return true;
    }

    public bool TryDecrease(CurrencyAmountTO? cost, Transaction? transaction) =>
        cost?.currency is { } currency ? TryDecrease(currency, cost.amount, transaction) : CanAfford(cost);

    /// <returns>Whether the balance changed.</returns>
    public bool Set(CurrencyDefinition? currencyDef, int amountToSet, Transaction? transaction, TransactionStep? parentStep = null)
    {
        if (currencyDef == null) return false;
        var balance = GetActualValue(currencyDef);
        if (amountToSet == balance) return false;
        if (amountToSet > balance) Increase(currencyDef, amountToSet - balance, transaction);
        else if (!TryDecrease(currencyDef, balance - amountToSet, transaction))
            throw new InvalidOperationException($"Failed to Decrease currency {currencyDef.idLabel} to {amountToSet}");
        return true;
    }

    /// <summary>Records that the transaction's hard currency was bought in a store. Bought currency is spent first.</summary>
    public void AddToBoughtIAPPremiumBalance(Transaction transaction)
    {
        foreach (var step in transaction.FindAllStepsOfType<CurrencyTransactionStep>())
            if (step.AmountGained > 0 && IsHardCurrency(step.Currency)) Data.boughtPremiumBalance += step.AmountGained;
    }

    public int HowManyBoxesCanBeOpened() => HowManyBoxesCanBeOpened(ActualSoftCurrencyAmount);

    public int HowManyBoxesCanBeOpened(int currencyAmount)
    {
        var costs = gameConfig.TopOfFunnelConfig.SongUnlockGoldDiscCosts;
        if (costs.Length == 0) return 0;
        for (var count = 0; ; count++)
        {
            var cost = costs[Math.Min(NumGoldDiscBoxesOpened + count, costs.Length - 1)];
            // A price of 0 would make this loop endless.
            if (cost <= 0 || cost > currencyAmount) return count;
            currencyAmount -= cost;
        }
    }

    public static string GetBalanceAttribute(CurrencyDefinition currency) =>
        (CURRENCY_BALANCE_PREFIX + currency.idLabel + CURRENCY_BALANCE_SUFFIX).ToLowerInvariant();

    public void AddCurrencyBalanceAnalytic(CurrencyDefinition? currencyDefinition, MorvicAnalyticEvent evt)
    {
        if (currencyDefinition == null) return;
        evt.Add(GetBalanceAttribute(currencyDefinition), GetActualValue(currencyDefinition));
        if (IsHardCurrency(currencyDefinition)) evt.Add(PLAYER_PAID_HARD_BALANCE, Data.boughtPremiumBalance);
    }

    public void AddCommonCurrenciesToAnalyticEvent(MorvicAnalyticEvent evt)
    {
        AddCurrencyBalanceAnalytic(HardCurrencyDefinition, evt);
        AddCurrencyBalanceAnalytic(SoftCurrencyDefinition, evt);
        AddCurrencyBalanceAnalytic(StarCurrencyDefinition, evt);
        AddCurrencyBalanceAnalytic(seasonSettings.pointsCurrency, evt);
    }

    bool IsHardCurrency(CurrencyDefinition? currency) => currency != null && currency.id == HardCurrencyDefinition?.id;

    void Write(CurrencyDefinition currency, int value)
    {
        if (currency.deprecated) Logger.WarnCh(Channel, "Giving currency that is marked deprecated:", currency.idLabel);
        if (!currenciesById.TryGetValue(currency.id, out var record))
        {
            record = CurrencyAmounts.Create(currency, 0);
            currenciesById[currency.id] = record;
            Data.currencies.Add(record);
        }
        if (value < record.amount && IsHardCurrency(currency))
            Data.boughtPremiumBalance = Math.Max(0, Data.boughtPremiumBalance + value - record.amount);
        record.amount = value;
    }
}

public static class CurrencyAmounts
{
    public static CurrencyAmountTO Create(CurrencyDefinition currency, int amount) =>
        new(currency.Root) { currency = currency, amount = amount };
}
