/*
 * Groups the steps of a reward into a transaction with an id and a source, and keeps the player's
 * unseen transactions in PlayerTransactionsTO. Optional tracking data says which season, shop item
 * or live event a transaction belongs to.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class TransactionTO : TesselItem
{
    [F(1)] public List<BaseTransactionStepTO> steps;
    [F(2)] public RewardSource source;
    [F(3)] public int uid;
    [F(4)] public TransactionTrackingTO? trackingData;
}

[Record]
public partial class PlayerTransactionsTO : TesselItem
{
    [F(1)] public List<TransactionTO> unseenTransactions;
    /// <summary>
    /// Stored apart from the list, so the last id is still known when unseenTransactions is empty.
    /// </summary>
    [F(2)] public int lastUid;
}

[Record]
public partial class TransactionTrackingTO : TesselItem
{
    /// <summary>
    /// This part and the two below can each be null independently, so a reader has to check the one
    /// it needs.
    /// </summary>
    [F(1)] public SeasonTransactionTrackingTO? seasonTracking;
    [F(2)] public ShopTransactionTrackingTO? shopItemTracking;
    [F(3)] public LiveEventTransactionTrackingTO? liveEventTracking;
}

[Record]
public partial class SeasonTransactionTrackingTO : TesselItem
{
    [F(1)] public partial LiveOpsSeasonTemplate? activeSeason { get; set; }
    [F(3)] public int seasonLevelIndex;
}

[Record]
public partial class ShopTransactionTrackingTO : TesselItem
{
    [F(1)] public partial ShopItemTemplate? shopItem { get; set; }
    [F(2)] public string shopItemTitle;
    [F(3)] public string shopItemSubtitle;
}

[Record]
public partial class LiveEventTransactionTrackingTO : TesselItem
{
    [F(1)] public uint event_id;
    [F(2)] public int event_index;
    [F(3)] public string event_room_id;
    [F(4)] public string event_type;
}
