namespace Kestrine.Rules.Songs;

// Songs leave the game, are switched off in some countries, and come back. Their results are kept meanwhile.
public sealed partial class UserBeatmaps
{
    const string RemovalChannel = "SongRemoval";

    /// <summary>What a session start has changed about the player's songs.</summary>
    public sealed class RemovalResolveComplete
    {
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

    /// <summary>What the player gets for a song that was taken away.</summary>
    public readonly record struct ReplacementAction(
        ReplacementAction.Status State, BeatmapReplacementTemplate? SilentReplacementBeatmap = null)
    {
        public enum Status { NoAction, Compensate, SilentReplacement }
    }

    Dictionary<uint, BeatmapReplacementTemplate>? silentReplacements;

    /// <summary>Brings the collection into line with what can be played now. Lists are walked from their newest song.</summary>
    public RemovalResolveComplete ResolveBeatmapAndSongRemoval(BeatmapUsageData playableSongs, BeatmapUsageData disabledSongs)
    {
        RemovalResolveComplete result = new();
        ApplyVersionChanges(Songs, result.ActiveBeatmapsWithChangedVersion);
        ApplyVersionChanges(RemovedSongs, result.RemovedBeatmapsWithChangedVersion);
        ApplyVersionChanges(DisabledSongs, result.DisabledBeatmapsWithChangedVersion);
        foreach (var song in FromNewest(RemovedSongs))
        {
            if (!playableSongs.HasBeatmap(song.template)) continue;
            Logger.LogCh(RemovalChannel, "Reinstating Beatmap: ", song.template!.idLabel);
            Move(song, RemovedSongs, Songs);
            result.ReinstatedBeatmaps.Add(song);
            events.Dispatch(new BeatmapRestoredToCampaignEvent(song.template));
        }
        foreach (var song in FromNewest(DisabledSongs))
        {
            if (!playableSongs.HasBeatmap(song.template)) continue;
            Logger.LogCh(RemovalChannel, "Reenabling Beatmap: ", song.template!.idLabel);
            Move(song, DisabledSongs, Songs);
            result.ReenabledBeatmaps.Add(song);
            events.Dispatch(new BeatmapReenabledEvent(song.template));
        }
        List<uint?> disabledIds = [];
        foreach (var song in FromNewest(Songs))
        {
            if (disabledSongs.HasBeatmap(song.template))
            {
                events.Dispatch(new BeatmapDisabledEvent(song.template!));
                Logger.LogCh(RemovalChannel, "Song has been disabled: ", song.template!.Song?.idLabel);
                Move(song, Songs, DisabledSongs);
                disabledIds.Add(song.template_id);
                result.BeatmapsDisabled = true;
            }
            else if (!playableSongs.HasBeatmap(song.template)) Remove(song, Songs, result);
        }
        foreach (var song in FromNewest(DisabledSongs))
            if (!playableSongs.HasBeatmap(song.template) && !disabledSongs.HasBeatmap(song.template)) Remove(song, DisabledSongs, result);
        if (disabledIds.Count > 0) CreateSongsDisabledTransaction(disabledIds);
        if (result.BeatmapsReenabled) CreateSongsReenabledTransaction(result.ReenabledBeatmaps.ConvertAll(song => song.template_id));
        return result;
    }

    public Transaction CreateSongRemovedTransaction(uint beatmapId) =>
        CreateRemovalTransaction(new SongRemovedTransactionStep(Data.Root, beatmapId));
    public Transaction CreateSongsDisabledTransaction(List<uint?> beatmapIds) =>
        CreateRemovalTransaction(new SongsDisabledTransactionStep(Data.Root, beatmapIds));
    public Transaction CreateSongsReenabledTransaction(List<uint?> beatmapIds) =>
        CreateRemovalTransaction(new SongsReenabledTransactionStep(Data.Root, beatmapIds));

    public TransactionStep? AddSongRemovedTransactionStep(uint beatmapId, Transaction? transaction, TransactionStep? parentStep)
    {
        if (transaction == null) return null;
        SongRemovedTransactionStep step = new(Data.Root, beatmapId);
        transaction.AddStep(step, parentStep);
        return step;
    }

    void ApplyVersionChanges(List<BeatmapTO> songs, List<BeatmapTO> changed)
    {
        foreach (var song in FromNewest(songs))
        {
            if (!HandleBeatmapVersionChange(song)) continue;
            ResetAllScoring(song);
            changed.Add(song);
        }
    }

    void Remove(BeatmapTO song, List<BeatmapTO> from, RemovalResolveComplete result)
    {
        AnnounceRemoval(song);
        Move(song, from, RemovedSongs);
        result.BeatmapsRemoved = true;
        var action = GetReplacementAction(song);
        if (action.State == ReplacementAction.Status.Compensate && song.template_id is { } id) CreateSongRemovedTransaction(id);
        if (action.SilentReplacementBeatmap is not { } replacement || !CreateSongSilentlyReplacedTransaction(replacement.NewBeatmap))
            return;
        events.Dispatch(new BeatmapSilentlyReplacedEvent(replacement));
        result.BeatmapReplacementsPerformed.Add(replacement);
    }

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

    ReplacementAction GetReplacementAction(BeatmapTO song)
    {
        if (GetReplacement(song) is { } replacement) return new(ReplacementAction.Status.SilentReplacement, replacement);
        return song.RewardedSource != BeatmapRewardSource.FTUETempSong && campaignSongs.ShouldCompensate(song.template)
            ? new(ReplacementAction.Status.Compensate)
            : default;
    }

    BeatmapReplacementTemplate? GetReplacement(BeatmapTO song)
    {
        if (!featureFlags.SilentBeatmapReplacementEnabled || song.template_id is not { } id) return null;
        if (silentReplacements == null)
        {
            silentReplacements = [];
            foreach (var replacement in gameConfig.CampaignSongsConfig.silentBeatmapReplacements)
                if (replacement.OldBeatmap_id is { } old && campaignSongs.IsUserPlayable(replacement.NewBeatmap))
                    silentReplacements.TryAdd(old, replacement);
        }
        return silentReplacements.GetValueOrDefault(id);
    }

    /// <summary>Gives the player a replacement for a song without showing it.</summary>
    bool CreateSongSilentlyReplacedTransaction(BeatmapTemplate? newBeatmap)
    {
        if (!campaignSongs.IsUserPlayable(newBeatmap) || IsOwned(newBeatmap)) return false;
        var transaction = rewardSystem.CreateTransaction(RewardSource.BeatmapReplacement);
        rewardSystem.AddRewardFromTemplate(new BeatmapRewardTemplate(gameConfig.Root) { Beatmap = newBeatmap }, transaction, null);
        transaction.Complete();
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

    static void Move(BeatmapTO song, List<BeatmapTO> from, List<BeatmapTO> to)
    {
        from.Remove(song);
        to.Add(song);
    }

    /// <summary>A copy: songs leave the list while it is walked.</summary>
    static BeatmapTO[] FromNewest(List<BeatmapTO> songs) => [.. Enumerable.Reverse(songs)];
}
