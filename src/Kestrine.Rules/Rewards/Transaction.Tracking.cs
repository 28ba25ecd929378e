/*
 * Records where a transaction came from (a season, a shop item or a live event) in the tracking
 * data of its stored record. The public properties only read and give null for what was never
 * added, while the Add methods go through Tracking, which creates the container on first use.
 * There is one record of each kind, so a later call overwrites the values that it sets.
 * CreateCollectAnalyticEvent reads the season and live event data back for analytics, so add them
 * before the transaction is completed.
 */
namespace Kestrine.Rules.Rewards;

public sealed partial class Transaction
{
    public SeasonTransactionTrackingTO? SeasonTrackingData => TransactionTo.trackingData?.seasonTracking;
    public ShopTransactionTrackingTO? ShopItemTrackingData => TransactionTo.trackingData?.shopItemTracking;
    public LiveEventTransactionTrackingTO? LiveEventTrackingData => TransactionTo.trackingData?.liveEventTracking;
    public bool HasSeasonTrackingData => SeasonTrackingData != null;
    public bool HasShopItemTrackingData => ShopItemTrackingData != null;
    public bool HasLiveEventTrackingData => LiveEventTrackingData != null;

    /// <summary>
    /// Reading this creates the container, so queries use TransactionTo.trackingData instead and
    /// leave the stored record as it is.
    /// </summary>
    TransactionTrackingTO Tracking => TransactionTo.trackingData ??= new(TransactionTo.Root);

    /// <summary>
    /// The level index counts from 0; analytics report it plus one, so index 4 appears as level 5.
    /// A null season still creates the record, and HasSeasonTrackingData becomes true.
    /// </summary>
    public void AddSeasonData(LiveOpsSeasonTemplate? activeSeason, int seasonLevelIndex)
    {
        var season = Tracking.seasonTracking ??= new(TransactionTo.Root);
        season.activeSeason = activeSeason;
        season.seasonLevelIndex = seasonLevelIndex;
    }

    /// <summary>Copies the season data of the transaction that this one continues.</summary>
    public void AddSeasonData(Transaction? sourceTransaction)
    {
        if (sourceTransaction?.SeasonTrackingData is not { } theirs) return;
        // Only the id is used, since the season may no longer be configured.
        AddSeasonData(null, theirs.seasonLevelIndex);
        // The record exists by now because the call above created it. The id is set after that
        // call, since the call assigns a null season.
        SeasonTrackingData!.activeSeason_id = theirs.activeSeason_id;
    }

    public void AddShopItemData(ShopItemTemplate? shopItem, string title, string subtitle)
    {
        // Returning before Tracking is read keeps HasShopItemTrackingData false when there is no
        // item.
        if (shopItem == null) return;
        var item = Tracking.shopItemTracking ??= new(TransactionTo.Root);
        item.shopItem = shopItem;
        item.shopItemTitle = title;
        item.shopItemSubtitle = subtitle;
    }

    /// <summary>
    /// Copies the id, index and room, but not the type: the result is marked as a leaderboard
    /// whatever the given record says. Null changes nothing.
    /// </summary>
    public void AddLiveOpsLeaderboardData(LiveEventTransactionTrackingTO? liveEventTransactionTrackingTO)
    {
        if (liveEventTransactionTrackingTO is { } theirs)
            AddLiveOpsLeaderboardData(theirs.event_id, theirs.event_index, theirs.event_room_id);
    }

    public void AddLiveOpsLeaderboardData(uint eventId, int segmentIndex, string leaderboardId)
    {
        var liveEvent = AddLiveEvent(eventId, KestrineAnalyticsConstants.live_event_type_leaderboard);
        liveEvent.event_index = segmentIndex;
        liveEvent.event_room_id = leaderboardId;
    }

    /// <summary>
    /// Sets just the id and the type; the index and the room id are left as the record has them.
    /// </summary>
    public void AddLiveOpsTotaliserData(uint eventId) => AddLiveEvent(eventId, KestrineAnalyticsConstants.live_event_type_totaliser);

    LiveEventTransactionTrackingTO AddLiveEvent(uint id, string type)
    {
        var liveEvent = Tracking.liveEventTracking ??= new(TransactionTo.Root);
        liveEvent.event_id = id;
        liveEvent.event_type = type;
        return liveEvent;
    }
}
