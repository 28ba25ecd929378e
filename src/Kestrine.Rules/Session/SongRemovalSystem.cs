/*
 * Compensates players with one reward transaction per claim, which is created, filled and then
 * completed. For a removed song, a deluxe song is tried first, then a box, then the configured
 * fallback reward. The two helper methods add their reward to the caller's transaction and return
 * true, or return false and leave it untouched, so the next source can be tried. For disabled
 * songs, the reward is unlimited play time that grows with the number of songs up to a limit.
 */
namespace Kestrine.Rules.Session;

/// <summary>Gives compensations for songs that were removed from the game or disabled.</summary>
public sealed class SongRemovalSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public MorvicResult Cmd_ClaimSongRemovalReward(uint removedSongId)
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongRemoval);
        if (!TryGiveDeluxeSong(removedSongId, transaction) && !TryGiveBox(transaction))
        {
            // Succeeds even if there is nothing to give: after an error, the dialog would appear again and again.
            if (gameConfig.Config.SongRemovalFallbackReward is not { } fallback) return MorvicResult.SuccessfulResult;
            rewardSystem.AddRewardFromTemplate(fallback, transaction, parentStep: null);
        }
        transaction.Complete();
        // Stays null if the rewards added no song, for example when the fallback gave something
        // else; the event is dispatched all the same.
        var beatmap = transaction.GetUnseenTransactionStepsForType<SongAddedTransactionStep>().Find(step => step.Beatmap != null)?.Beatmap;
        events.Dispatch(new BeatmapRemovalCompensationEvent(removedSongId, beatmap, AuditHelpers.GetBalanceChanges(transaction)));
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>Gives a period in which songs can be played without limits.</summary>
    public MorvicResult Cmd_ClaimSongsDisabledReward(List<uint> disabledSongIds)
    {
        if (disabledSongIds.Count == 0) return MorvicResult.SuccessfulResult;
        UnlimitedPlayRewardTO reward = new(gameConfig.Root)
        {
            unlimitedPlayTime = GetUnlimitedPlayTimeSpanForDisabledSongsCount(disabledSongIds.Count),
        };
        rewardSystem.AddRewardFromTO(reward, rewardSystem.CreateTransaction(RewardSource.SongRemoval), parentStep: null).Complete();
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Multiplies the time per song by the count and caps the result. With 10 minutes per song and
    /// a maximum of 60, 4 songs give 40 minutes and 8 give 60 instead of 80.
    /// </summary>
    public TimeSpan GetUnlimitedPlayTimeSpanForDisabledSongsCount(int count)
    {
        var settings = gameConfig.SongDisableSettings;
        var time = settings.unlimitedPlayPerSongDisabled * count;
        return time > settings.maxUnlimitedPlayRewarded ? settings.maxUnlimitedPlayRewarded : time;
    }

    /// <summary>Replaces a deluxe song by another one that the player has earned.</summary>
    bool TryGiveDeluxeSong(uint removedSongId, Transaction transaction)
    {
        if (songConfig.GetBeatmapById(removedSongId).GetBeatmapType() != BeatmapVariantType.Promode) return false;
        BeatmapTemplate[] others = [.. deluxeBeatmaps.UnlockableDeluxeBeatmaps.OrderBy(beatmap => beatmap.id)];
        if (others.Length == 0) return false;
        // The seed is fixed and the list is sorted by id, so the same set of unlockable songs
        // leads to the same pick, whatever order the set arrives in.
        BeatmapRewardTemplate reward = new(gameConfig.Root) { Beatmap = others[new MorvicRandom(1).GetNext() % others.Length] };
        rewardSystem.AddRewardFromTemplate(reward, transaction, parentStep: null);
        return true;
    }

    bool TryGiveBox(Transaction transaction)
    {
        if (gameConfig.Config.SongRemovalGachaBoxReward?.GachaBox is not { } template) return false;
        // A box without songs counts as a failure here, which lets the caller go on to the
        // fallback reward.
        if (gachaBoxSystem.GenerateGachaBox(template) is not { beatmapSelection.beatmaps.Count: > 0 } box) return false;
        rewardSystem.AddRewardFromTO(
            new GachaBoxRewardTO(gameConfig.Root) { GachaBox = box, Source = RewardSource.SongRemoval }, transaction, parentStep: null);
        return true;
    }
}
