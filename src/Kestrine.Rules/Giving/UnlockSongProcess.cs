/*
 * Cmd_UnlockSong adds the song to the collection first, because the shop, box, case and ad systems
 * called after it react to the new state. The two events go out last, so their listeners find
 * those systems already updated. RefreshBoxes is shared by the normal pass and a second pass for
 * deluxe songs, while the season helpers turn a transaction's tracking data into the event's
 * season part.
 */
namespace Kestrine.Rules.Giving;

/// <summary>The season in which a song was won.</summary>
public sealed record BeatmapUnlockedSeasonData(LiveOpsSeasonTemplate? optionalSeason, int seasonId, int optionalSeasonLevelIndex);

/// <param name="optionalGachaSource">The box that the song came from.</param>
public readonly record struct BeatmapUnlockedEvent(
    BeatmapTemplate Template, BeatmapRewardSource rewardSource, GachaBoxTemplate? optionalGachaSource,
    BeatmapUnlockedSeasonData? optionalSeasonData);

/// <summary>Gives a song, then tells each system that depends on the collection, in an order that matters.</summary>
public sealed class UnlockSongProcess : IUnlockSongProcess
{
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly LiveOpsSeasonConfig liveOpsSeasonConfig = null!;
    [Inject] readonly UserBeatmaps beatmaps = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starGachaBoxes = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly AdTotaliserSystem adTotaliserSystem = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly ShopSubSystems shopSubSystems = null!;

    /// <summary>
    /// Both transaction and parentStep may be null; the event then carries no season data or no
    /// box.
    /// </summary>
    public void Cmd_UnlockSong(
        BeatmapTemplate song, BeatmapRewardSource rewardSource, Transaction? transaction, TransactionStep? parentStep)
    {
        // Checked before the unlock, since afterwards the song would count as owned in any case.
        // An owned song is logged but not refused, so callers that must not give duplicates have
        // to check first.
        if (beatmaps.IsOwned(song)) Logger.Warn("UnlockSongProcess - gave a song we already own:", song.idLabel);
        beatmaps.SubCmd_UnlockSong(song, rewardSource, transaction, parentStep);
        shopSystem.Cmd_RefreshShopItemsIfRequired(morvicTime.ExecutionTimestamp);
        shopSubSystems.Cmd_OnSongUnlocked(song);
        RefreshBoxes();
        starGachaBoxes.Cmd_CheckExistingBoxesAreValid();
        deluxeBeatmaps.Cmd_SongUnlocked(song);
        casesSystem.Cmd_SongUnlocked();
        adTotaliserSystem.Cmd_OnSongUnlocked();
        // Boxes depend on the available deluxe songs, which have only been updated just now.
        if (deluxeBeatmaps.IsValidDeluxeBeatmap(song)) RefreshBoxes();

        // Stays null when the parent step is missing or is not a gacha box step.
        var box = (parentStep as GachaBoxTransactionStep)?.GachaBox?.box;
        events.Dispatch(new BeatmapUnlockedEvent(song, rewardSource, box, GetSeasonData(transaction?.SeasonTrackingData)));
        events.Dispatch(new SongCollectionDataChanged(OwnedListChanged: true, SongDetailChanged: false));
    }

    public LiveOpsSeasonTemplate? GetSeasonFromTrackingData(SeasonTransactionTrackingTO? seasonTrackingData) =>
        seasonTrackingData?.activeSeason_id is { } id ? liveOpsSeasonConfig.GetSeasonById(id) : null;

    /// <summary>
    /// Without tracking data there is no season part. Tracking data without a season id still gives
    /// one, with a null season, seasonId 0 and the tracked level index.
    /// </summary>
    BeatmapUnlockedSeasonData? GetSeasonData(SeasonTransactionTrackingTO? tracking) =>
        tracking == null ? null : new(GetSeasonFromTrackingData(tracking), (int)(tracking.activeSeason_id ?? 0), tracking.seasonLevelIndex);

    void RefreshBoxes()
    {
        gachaBoxSystem.Cmd_RefreshNextGachaBox();
        campaignGachaBoxesSystem.Cmd_EnsureGachaBoxesAreValid();
    }
}
