/*
 * Records gains and losses of currency, extra name changes and periods of unlimited play as
 * transaction steps. The amounts are kept in StepTO, and the amount after a change is computed
 * from the other two instead of being stored. Only the currency step builds its own analytics
 * event, for which it needs the injected UserSeasons.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Rewards;

public sealed class CurrencyTransactionStep : AnnouncedTransactionStep<CurrencyTransactionStep, CurrencyTransactionStepTO>
{
    /// <summary>
    /// Filled by injection, so a step must have been injected before SendAnalytic reaches the
    /// season check.
    /// </summary>
    [Inject] readonly UserSeasons userSeasons = null!;

    public CurrencyTransactionStep() { }

    /// <param name="amountGained">Negative if currency was spent.</param>
    public CurrencyTransactionStep(CurrencyDefinition currency, int amountGained, int amountBefore) =>
        StepTO = new(currency.Root) { currency = currency, amountBefore = amountBefore, amountGained = amountGained };

    public CurrencyDefinition? Currency => StepTO?.currency;
    public int AmountBefore => StepTO?.amountBefore ?? 0;
    public int AmountGained => StepTO?.amountGained ?? 0;
    /// <summary>
    /// Derived on reading: 100 before and -30 gained give 70. Without a StepTO, it is 0.
    /// </summary>
    public int AmountAfter => AmountBefore + AmountGained;

    /// <summary>
    /// Reads the parent transaction, so the step must belong to one before this is called.
    /// </summary>
    public override bool CanShowReward() => ParentTransaction.Source != RewardSource.ReactivationBundle;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        // Only gains are reported as collected: an amount of 0 or -30 ends here, as does a step
        // without a currency.
        if (AmountGained < 1 || Currency is not { } currency) return;
        var evt = CreateCollectAnalyticEvent(parent).Add(Item, currency.idLabel).Add(ItemQuantity, AmountGained)
            .Add(UserCurrencies.GetBalanceAttribute(currency), AmountAfter);
        // The step's own source is added only if the step asks for it and the source is known. The
        // key is written with its class name because plain RewardSource means the enum in this
        // file.
        if (UseRewardSourceFromStep && Source != RewardSource.Unknown) evt.Add(KestrineAnalyticsConstants.RewardSource, Source.ToString());
        // If there is no season points currency, the right side is null and no currency matches,
        // so the event gets no season data.
        if (currency.id == userSeasons.SeasonPointsCurrency?.id) userSeasons.PopulateBasicSeasonAnalytics(evt);
        analytics.Track(evt);
    }
}

/// <summary>Further name changes that the player has received.</summary>
public sealed class PlayerNameChangeTransactionStep
    : AnnouncedTransactionStep<PlayerNameChangeTransactionStep, PlayerNameChangeTransactionStepTO>
{
    public PlayerNameChangeTransactionStep() { }
    public PlayerNameChangeTransactionStep(TesselRoot root, int amountGained) => StepTO = new(root) { amountGained = amountGained };

    public int AmountGained => StepTO?.amountGained ?? 0;
}

/// <summary>A period in which songs can be played without limits.</summary>
public sealed class UnlimitedPlayTransactionStep : AnnouncedTransactionStep<UnlimitedPlayTransactionStep, UnlimitedPlayTransactionStepTO>
{
    public UnlimitedPlayTransactionStep() { }
    public UnlimitedPlayTransactionStep(UnlimitedPlayRewardTO reward) =>
        StepTO = new(reward.Root) { unlimitedPlayTime = reward.unlimitedPlayTime };

    public override bool CanShowReward() => false;
}
