using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Rewards;

/// <summary>Raised when the transaction is complete, so that screens can present the step.</summary>
public readonly record struct TransactionStepUnseenEvent<T>(T Step) where T : TransactionStep;
/// <summary>Raised when the player has seen the step.</summary>
public readonly record struct TransactionStepSeenEvent<T>(T Step) where T : TransactionStep;

/// <summary>One thing that the player got, lost or unlocked. Only the step's record is stored, with the uid of its parent step.</summary>
public abstract class TransactionStep
{
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    public Transaction ParentTransaction { get; private set; } = null!;
    /// <summary>The step that caused this one. It belongs to the same transaction.</summary>
    public TransactionStep? ParentStep { get; set; }
    public RewardSource Source { get; set; }
    /// <summary>Whether analytics report the step's own source instead of the transaction's.</summary>
    public bool UseRewardSourceFromStep { get; set; }

    public virtual BaseTransactionStepTO? BaseStepTO => null;
    /// <summary>The step's id. It is 0 until the transaction is stored.</summary>
    public int Uid => BaseStepTO?.uid ?? 0;
    public int ParentUid => ParentStep?.Uid ?? 0;
    /// <summary>Whether the player has seen the step. Steps without a record count as seen.</summary>
    public bool Seen => BaseStepTO?.seen ?? true;
    /// <summary>
    /// Whether the player can still choose something or claim a compensation. Nothing else stores that, so such a step must not be dropped.
    /// </summary>
    public virtual bool StillOwes => false;

    public abstract void SetFromTransactionStepTo(BaseTransactionStepTO stepTo);

    /// <summary>Merges a similar step with this one. <paramref name="collatedResult"/> is the step that replaces both.</summary>
    public virtual bool TryCollateWith(TransactionStep other, ref TransactionStep? collatedResult) => false;
    public virtual int CompareTo(TransactionStep other) => 0;

    public virtual void Complete(Transaction parent, IMorvicEventDispatcher events) { }
    public virtual void OnHasBeenSeen(IMorvicEventDispatcher events) { }
    public virtual void SendAnalytic(Transaction parent, IMorvicAnalytics analytics) { }
    public virtual bool CanShowReward() => true;
    public virtual string? GetAnalyticsItemId() => null;

    public void OnAddedToParent(Transaction parentTransaction) => ParentTransaction = parentTransaction;

    public void Cmd_SetSeen(IMorvicEventDispatcher events)
    {
        if (BaseStepTO is { } record) record.seen = true;
        OnHasBeenSeen(events);
    }

    /// <summary>
    /// Subclasses of a listed type match, too. If the list of types to include is null, all types are included; if it is empty, none is.
    /// </summary>
    public bool Matches(YesNoAny isSeen, IReadOnlyList<Type>? stepTypesToInclude, IReadOnlyList<Type>? stepTypesToIgnore)
    {
        var seenMatches = isSeen switch { YesNoAny.Any => true, YesNoAny.Yes => Seen, YesNoAny.No => !Seen, _ => false };
        return seenMatches && this.MatchesType(stepTypesToInclude) && (stepTypesToIgnore == null || !this.MatchesType(stepTypesToIgnore));
    }

    public TransactionStep? TryCollate(List<TransactionStep> steps, int thisIndex, bool collateCategories)
    {
        if (steps[thisIndex] != this) throw new ArgumentException("Bad collation list");
        TransactionStep? result = null;
        for (var j = thisIndex + 1; j < steps.Count;)
            if (TryCollateWith(steps[j], ref result)) steps.RemoveAt(j);
            else j++;
        if (result != null) steps[thisIndex] = result;
        return result;
    }

    /// <summary>Creates the event that reports a collected item, with the data that all such events share.</summary>
    public MorvicAnalyticEvent CreateCollectAnalyticEvent(Transaction parent, string? customEventName = null)
    {
        MorvicAnalyticEvent evt = new(string.IsNullOrEmpty(customEventName) ? CollectEvent : customEventName);
        evt.Add(
            KestrineAnalyticsConstants.RewardSource, parent.GetAnalyticsRewardSourceString(this, ParentStep) ?? parent.Source.ToString());
        AddText(iap_game_product_id, parent.Analytics_IAP_ProductId);
        AddText(iap_purchase_id, parent.Analytics_IAP_PurchaseId);
        if (parent.Analytics_Iap_Bundle_End_Time is { } endTime)
            evt.Add(iap_bundle_end_time, new DateTimeOffset(endTime, default).ToUnixTimeMilliseconds());
        AddText(promo_id, parent.Analytics_PromoId);
        parent.AddSeasonTo(evt);
        if (parent.LiveEventTrackingData is { } liveEvent)
        {
            evt.Add(live_event_id, liveEvent.event_id);
            if (liveEvent.event_type == live_event_type_leaderboard) evt.Add(live_event_index, liveEvent.event_index);
            AddText(live_event_room_id, liveEvent.event_room_id);
            AddText(live_event_type, liveEvent.event_type);
        }
        parent.AddSharedAnalyticsDataTo(evt);
        if (parent.Analytics_AddBalances) currencies.AddCommonCurrenciesToAnalyticEvent(evt);
        if (string.IsNullOrEmpty(customEventName)) deluxeBeatmaps.PopulateCollectAnalytics(evt);
        return evt;

        void AddText(string name, string? text)
        {
            if (!string.IsNullOrEmpty(text)) evt.Add(name, text);
        }
    }

    protected void TrackCollected(Transaction parent, IMorvicAnalytics analytics, string? item, uint? beatmapId = null)
    {
        var evt = CreateCollectAnalyticEvent(parent).Add(Item, item).Add(ItemQuantity, 1);
        if (beatmapId != null) evt.Add(BeatmapId, beatmapId);
        analytics.Track(evt);
    }
}

public abstract class TransactionStepWithTO<T> : TransactionStep where T : BaseTransactionStepTO
{
    /// <summary>The step's record, or null if it has nothing to store.</summary>
    public T? StepTO { get; protected set; }
    public sealed override BaseTransactionStepTO? BaseStepTO => StepTO;
    public sealed override void SetFromTransactionStepTo(BaseTransactionStepTO stepTo) => StepTO = (T)stepTo;
}

/// <summary>A step that raises an event when its transaction is complete, and another one when the player has seen the step.</summary>
/// <typeparam name="TStep">The step's own class, for the events' type.</typeparam>
public abstract class AnnouncedTransactionStep<TStep, T> : TransactionStepWithTO<T>
    where TStep : AnnouncedTransactionStep<TStep, T> where T : BaseTransactionStepTO
{
    public sealed override void Complete(Transaction parent, IMorvicEventDispatcher events) =>
        events.Dispatch(new TransactionStepUnseenEvent<TStep>((TStep)this));
    public override void OnHasBeenSeen(IMorvicEventDispatcher events) => events.Dispatch(new TransactionStepSeenEvent<TStep>((TStep)this));
}
