namespace Kestrine.Rules.Shop;

/// <summary>Replaces songs in an offer by currency if the player already owns them or can't play them.</summary>
public sealed class ShopOwnedSongRefundsSystem
{
    [Inject] readonly ShopSettings shopSettings = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;

    public CurrencyDefinition? RefundCurrencyDefinition => shopSettings.ownedSongCurrencyRefund?.currency;
    public int RefundAmountPerSong => shopSettings.ownedSongCurrencyRefund?.amount ?? 0;

    public bool QualifiesForRefund(BeatmapTemplate? beatmap) =>
        !campaignSongs.IsUserPlayable(beatmap) || userBeatmaps.IsOwned(beatmap) && !userPurchasing.IsTrackingBeatmap(beatmap);

    /// <summary>If a refund is configured, removes from the list all songs that qualify for it.</summary>
    /// <returns>The refund for all removed songs.</returns>
    public int ProcessBeatmapsListForRefund(List<BeatmapTemplate> beatmapTemplates) =>
        RefundCurrencyDefinition == null || RefundAmountPerSong < 1
            ? 0 : beatmapTemplates.RemoveAll(QualifiesForRefund) * RefundAmountPerSong;

    /// <summary>
    /// Removes from the rewards all songs that qualify for a refund. If a refund is configured, it is added to the rewards.
    /// </summary>
    public void Cmd_ProcessRewardsForRefund(List<BaseRewardTO> rewardTos)
    {
        var first = rewardTos.Find(IsRefunded);
        var count = rewardTos.RemoveAll(IsRefunded);
        if (first == null || RefundCurrencyDefinition is not { } currency || RefundAmountPerSong < 1) return;
        rewardTos.Add(
            new CurrencyRewardTO(first.Root)
            {
                Currency = CurrencyAmounts.Create(currency, count * RefundAmountPerSong), Source = first.Source,
            });
    }

    bool IsRefunded(BaseRewardTO reward) => reward is BeatmapRewardTO song && QualifiesForRefund(song.Beatmap);
}
