/*
 * Sells one chosen song of an event, finding the event through the song because the audit names no
 * event. The ownership, segment, buyability and price checks all come before the transaction, so a
 * refusal changes nothing. Payment comes next, then the purchase reports, and then
 * UnlockSongProcess gives the song within the same transaction.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Buys a song of a showdown's present segment, to take part with it.</summary>
sealed class BuySongForLeaderboardEvent_MorvicAuditCmd(
    LiveOpsLeaderboardEventSettings settings, UserLiveOpsEvents liveOpsEvents, UserBeatmaps beatmaps, UserCurrencies currencies,
    UserFtueFlags ftueFlags, IRewardSystem rewardSystem, UnlockSongProcess unlockSongProcess, UserTransactions userTransactions,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events) : AuditCommand<BuySongForLeaderboardEvent_MorvicAudit>
{
    public override MorvicResult Execute(BuySongForLeaderboardEvent_MorvicAudit audit)
    {
        if (audit.beatmap is not { } beatmap)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Beatmap template is null in BuySongForLeaderboardEvent_MorvicAudit");
        // Needed here because Cmd_UnlockSong merely warns about an owned song, and the player
        // would pay for nothing new.
        if (beatmaps.IsOwned(beatmap))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidSongToBuy, "Beatmap already owned " + beatmap.idLabel);
        // If several showdowns have the song in their present segment, the first active one makes
        // the sale and sets the price.
        var showdown = liveOpsEvents.ActiveEvents.OfType<LiveOpsLeaderboardEvent>()
            .FirstOrDefault(showdown => showdown.IsBeatmapInSegmentNow(beatmap));
        if (showdown?.GetBeatmapSetInCurrentSegment(beatmap) is not { } set)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidSongToBuy,
                "Failed to find matching beatmap to buy for event " + beatmap.idLabel);
        if (!showdown.CanBuySong(set))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_SongNotBuyable, "Beatmap can not be bought " + beatmap.idLabel);
        var currency = showdown.BuySongCurrency;
        var price = showdown.GetBuySongCost(set);
        if (!currencies.CanAfford(currency, price))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_CanNotAfford,
                $"Can not afford to buy event song {beatmap.idLabel}, cost {price}. owned {currencies.GetActualValue(currency)}");

        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEventBuySong);
        // Without a currency no payment is booked, but the song is still given and the price still
        // appears in the event.
        if (currency != null) currencies.TryDecrease(currency, price, transaction);
        // Dispatched before the unlock, so the balance changes are those of the payment.
        events.Dispatch(new LeaderboardEventSongBoughtEvent(showdown.Template, beatmap, currency, price,
            AuditHelpers.GetBalanceChanges(transaction)));
        EventPurchases.Track(analytics, currencies, showdown, KestrineAnalyticsConstants.live_event_item_event_song, 1, currency, price);
        // Attached before the unlock, which receives this transaction.
        transaction.AddLiveOpsLeaderboardData(showdown.Template.id, showdown.LeaderboardSegmentIndex, showdown.LeaderboardId);
        unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.SongLeaderboardEvent, transaction, null);
        // The bundle box command sets the same flag when it gives its first song, so a bought song
        // counts the same way.
        ftueFlags.SetFlag(settings.ftureFirstFreeSongGivenFlag);
        transaction.Complete();
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        return MorvicResult.SuccessfulResult;
    }
}
