/*
 * Moves songs between the stored lists Songs, RemovedSongs and DisabledSongs, according to the
 * sets of playable and disabled songs that ResolveBeatmapAndSongRemoval is given. Version changes
 * are applied first, then songs return, and only then are songs disabled or removed. Remove
 * handles a song that leaves for good or until it is playable again: it is announced, moved, and
 * then silently replaced, compensated or neither. Completed transactions record what concerns the
 * player, while events and the returned RemovalResolveComplete tell callers what changed.
 */
namespace Kestrine.Rules.Songs;

// Updates the collection when songs are removed, disabled or available again. The player's results are kept in the meantime.
public sealed partial class UserBeatmaps
{
    const string RemovalChannel = "SongRemoval";

    /// <summary>The changes to the player's songs when a session started.</summary>
    public sealed class RemovalResolveComplete
    {
        /// <summary>
        /// Also set for tutorial songs, whose removal may raise no event.
        /// </summary>
        public bool BeatmapsRemoved { get; set; }
        public bool BeatmapsDisabled { get; set; }
        public List<BeatmapTO> ActiveBeatmapsWithChangedVersion { get; } = [];
        public List<BeatmapTO> RemovedBeatmapsWithChangedVersion { get; } = [];
        public List<BeatmapTO> DisabledBeatmapsWithChangedVersion { get; } = [];
        public List<BeatmapTO> ReinstatedBeatmaps { get; } = [];
        public List<BeatmapTO> ReenabledBeatmaps { get; } = [];
        public List<BeatmapReplacementTemplate> BeatmapReplacementsPerformed { get; } = [];

        public bool ActiveBeatmapVersionChanged => ActiveBeatmapsWithChangedVersion.Count > 0;
        public bool RemovedBeatmapVersionChanged => RemovedBeatmapsWithChangedVersion.Count > 0;
        public bool BeatmapsReinstated => ReinstatedBeatmaps.Count > 0;
        public bool BeatmapsReenabled => ReenabledBeatmaps.Count > 0;
        public bool BeatmapReplacements => BeatmapReplacementsPerformed.Count > 0;
    }

    /// <summary>The compensation for a song that was removed.</summary>
    public readonly record struct ReplacementAction(
        ReplacementAction.Status State, BeatmapReplacementTemplate? SilentReplacementBeatmap = null)
    {
        /// <summary>
        /// NoAction has to stay first, because GetReplacementAction returns default for it, which
        /// is the value 0.
        /// </summary>
        public enum Status { NoAction, Compensate, SilentReplacement }
    }

    /// <summary>
    /// Replacements by the id of the old song. Null until the first lookup, then kept as long as
    /// this object, so later config changes aren't picked up.
    /// </summary>
    Dictionary<uint, BeatmapReplacementTemplate>? silentReplacements;

    /// <summary>Updates the collection to the songs that can be played now. The newest songs are processed first.</summary>
    public RemovalResolveComplete ResolveBeatmapAndSongRemoval(BeatmapUsageData playableSongs, BeatmapUsageData disabledSongs)
    {
        RemovalResolveComplete result = new();
        // All three lists are checked before any song moves. If a chart changed while its song was
        // away, the old results are thus reset before the song is back in Songs.
        ApplyVersionChanges(Songs, result.ActiveBeatmapsWithChangedVersion);
        ApplyVersionChanges(RemovedSongs, result.RemovedBeatmapsWithChangedVersion);
        ApplyVersionChanges(DisabledSongs, result.DisabledBeatmapsWithChangedVersion);

        foreach (var removed in FromNewest(RemovedSongs))
        {
            if (!playableSongs.HasBeatmap(removed.template)) continue;
            Logger.LogCh(RemovalChannel, "Reinstating Beatmap: ", removed.template!.idLabel);
            Move(removed, RemovedSongs, Songs);
            result.ReinstatedBeatmaps.Add(removed);
            events.Dispatch(new BeatmapRestoredToCampaignEvent(removed.template));
        }

        foreach (var disabled in FromNewest(DisabledSongs))
        {
            if (!playableSongs.HasBeatmap(disabled.template)) continue;
            Logger.LogCh(RemovalChannel, "Reenabling Beatmap: ", disabled.template!.idLabel);
            Move(disabled, DisabledSongs, Songs);
            result.ReenabledBeatmaps.Add(disabled);
            events.Dispatch(new BeatmapReenabledEvent(disabled.template));
        }

        List<uint?> disabledIds = [];
        foreach (var owned in FromNewest(Songs))
        {
            // This check comes first, so a song that is in both sets ends up disabled.
            if (disabledSongs.HasBeatmap(owned.template))
            {
                // Dispatched before the move, so listeners still find the song in Songs. The
                // events for returning songs come after the move, for the same view of the list.
                events.Dispatch(new BeatmapDisabledEvent(owned.template!));
                Logger.LogCh(RemovalChannel, "Song has been disabled: ", owned.template!.Song?.idLabel);
                Move(owned, Songs, DisabledSongs);
                disabledIds.Add(owned.template_id);
                result.BeatmapsDisabled = true;
            }
            else if (!playableSongs.HasBeatmap(owned.template)) Remove(owned, Songs, result);
        }
        // Catches songs that were disabled earlier and are now in neither set. Songs disabled by
        // the loop above stay, because disabledSongs contains them.
        foreach (var disabled in FromNewest(DisabledSongs))
            if (!playableSongs.HasBeatmap(disabled.template) && !disabledSongs.HasBeatmap(disabled.template))
                Remove(disabled, DisabledSongs, result);

        // One transaction covers all songs disabled in this run, whereas Remove creates one for
        // each compensated song.
        if (disabledIds.Count > 0) CreateSongsDisabledTransaction(disabledIds);
        if (result.BeatmapsReenabled) CreateSongsReenabledTransaction(result.ReenabledBeatmaps.ConvertAll(owned => owned.template_id));
        return result;
    }

    public Transaction CreateSongRemovedTransaction(uint beatmapId) =>
        CreateRemovalTransaction(new SongRemovedTransactionStep(Data.Root, beatmapId));
    public Transaction CreateSongsDisabledTransaction(List<uint?> beatmapIds) =>
        CreateRemovalTransaction(new SongsDisabledTransactionStep(Data.Root, beatmapIds));
    public Transaction CreateSongsReenabledTransaction(List<uint?> beatmapIds) =>
        CreateRemovalTransaction(new SongsReenabledTransactionStep(Data.Root, beatmapIds));

    /// <summary>
    /// Adds the step to the caller's transaction and leaves completing it to the caller, unlike
    /// CreateSongRemovedTransaction, which makes and completes its own. Without a transaction,
    /// nothing is added.
    /// </summary>
    public TransactionStep? AddSongRemovedTransactionStep(uint beatmapId, Transaction? transaction, TransactionStep? parentStep)
    {
        if (transaction == null) return null;
        SongRemovedTransactionStep step = new(Data.Root, beatmapId);
        transaction.AddStep(step, parentStep);
        return step;
    }

    void ApplyVersionChanges(List<BeatmapTO> ownedBeatmaps, List<BeatmapTO> changed)
    {
        foreach (var owned in FromNewest(ownedBeatmaps))
        {
            // The call also stores the new version, so a second call would return false. The
            // results have to be reset here, or the change would go unnoticed.
            if (!HandleBeatmapVersionChange(owned)) continue;
            ResetAllScoring(owned);
            changed.Add(owned);
        }
    }

    void Remove(BeatmapTO owned, List<BeatmapTO> from, RemovalResolveComplete result)
    {
        AnnounceRemoval(owned);
        Move(owned, from, RemovedSongs);
        result.BeatmapsRemoved = true;
        // Decided after the move, when the song is no longer in Songs and so doesn't count as
        // owned.
        var action = GetReplacementAction(owned);
        if (action.State == ReplacementAction.Status.Compensate && owned.template_id is { } id) CreateSongRemovedTransaction(id);
        // If the player already owns the new song, nothing is given: no event is raised, and no
        // compensation takes its place.
        if (action.SilentReplacementBeatmap is not { } replacement || !CreateSongSilentlyReplacedTransaction(replacement.NewBeatmap))
            return;
        events.Dispatch(new BeatmapSilentlyReplacedEvent(replacement));
        result.BeatmapReplacementsPerformed.Add(replacement);
    }

    /// <summary>
    /// The first matching case gives the reason, and each case relies on the ones before it: the
    /// approval check needs a beatmap that has a song. An approved tutorial song matches none and
    /// leaves without event or log entry.
    /// </summary>
    void AnnounceRemoval(BeatmapTO removed)
    {
        var beatmap = removed.template;
        if (beatmap == null) Announce(BeatmapRemovedFromCampaignReason.BeatmapNull, "Beatmap has become null: ", removed.template_id);
        else if (beatmap.Song is not { } song)
            Announce(BeatmapRemovedFromCampaignReason.SongNull, "Song has become null: ", beatmap.Song_id);
        else if (!beatmap.IsApproved()) Announce(BeatmapRemovedFromCampaignReason.SongIsInternal, "Song has been disabled: ", song.idLabel);
        else if (!beatmap.IsTutorial())
            Announce(BeatmapRemovedFromCampaignReason.NotInLocalisedCampaign, "Song has been removed as not in campaign: ", song.idLabel);

        void Announce(BeatmapRemovedFromCampaignReason reason, string text, object? what)
        {
            events.Dispatch(new BeatmapRemovedFromCampaignEvent(beatmap, reason));
            Logger.LogCh(RemovalChannel, text, what);
        }
    }

    ReplacementAction GetReplacementAction(BeatmapTO owned)
    {
        // A configured replacement takes precedence over compensation, so a song never gets both.
        // Temporary tutorial songs can be replaced but aren't compensated.
        if (GetReplacement(owned) is { } replacement) return new(ReplacementAction.Status.SilentReplacement, replacement);
        return owned.RewardedSource != BeatmapRewardSource.FTUETempSong && campaignSongs.ShouldCompensate(owned.template)
            ? new(ReplacementAction.Status.Compensate)
            : default;
    }

    BeatmapReplacementTemplate? GetReplacement(BeatmapTO owned)
    {
        if (!featureFlags.SilentBeatmapReplacementEnabled || owned.template_id is not { } id) return null;
        if (silentReplacements == null)
        {
            silentReplacements = [];
            // Entries whose new song can't be played are left out. If several remain for one old
            // song, TryAdd keeps the first: with 5 to 8 and then 5 to 9, song 5 is replaced by 8.
            foreach (var replacement in gameConfig.CampaignSongsConfig.silentBeatmapReplacements)
                if (replacement.OldBeatmap_id is { } old && campaignSongs.IsUserPlayable(replacement.NewBeatmap))
                    silentReplacements.TryAdd(old, replacement);
        }
        return silentReplacements.GetValueOrDefault(id);
    }

    /// <summary>Gives the player a replacement for a song without showing it.</summary>
    bool CreateSongSilentlyReplacedTransaction(BeatmapTemplate? newBeatmap)
    {
        // Playability is checked again, because the stored replacements may date from an earlier
        // lookup.
        if (!campaignSongs.IsUserPlayable(newBeatmap) || IsOwned(newBeatmap)) return false;
        var transaction = rewardSystem.CreateTransaction(RewardSource.BeatmapReplacement);
        rewardSystem.AddRewardFromTemplate(new BeatmapRewardTemplate(gameConfig.Root) { Beatmap = newBeatmap }, transaction, null);
        transaction.Complete();
        // Marks the steps as seen, so that the new song isn't presented to the player as a reward.
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        return true;
    }

    Transaction CreateRemovalTransaction(TransactionStep step)
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongRemoval);
        transaction.AddStep(step);
        transaction.Complete();
        return transaction;
    }

    static void Move(BeatmapTO owned, List<BeatmapTO> from, List<BeatmapTO> to)
    {
        // The song goes to the end of the other list and so counts as its newest. As callers loop
        // from the newest, several songs arrive in reverse: A, B in RemovedSongs become B, A at
        // the end of Songs.
        from.Remove(owned);
        to.Add(owned);
    }

    /// <summary>Returns the songs in a new list, so that callers can remove songs from the original list while they loop.</summary>
    static BeatmapTO[] FromNewest(List<BeatmapTO> ownedBeatmaps) => [.. Enumerable.Reverse(ownedBeatmaps)];
}
