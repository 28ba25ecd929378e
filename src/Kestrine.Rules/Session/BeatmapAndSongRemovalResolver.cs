namespace Kestrine.Rules.Session;

/// <summary>
/// When a session starts, removes unplayable songs from everything that the player has. Compensations are stored as transactions, which the
/// player sees later.
/// </summary>
public sealed class BeatmapAndSongRemovalResolver
{
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly CasesSystem cases = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly UserGrades userGrades = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly UserShopItems userShopItems = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly FrontendStateData frontEnd = null!;
    [Inject] readonly SongRemovalSystem songRemovalSystem = null!;
    [Inject] readonly SongSelectionCurator songSelectionCurator = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly PurchasingSystemV2 purchasingSystem = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly GlobalLeaderboards globalLeaderboards = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>The songs for which the player was compensated. A song may be found twice, in a reward and in the reward's box.</summary>
    readonly HashSet<uint> compensated = [];

    public void ResolveBeatmapsRemoved()
    {
        compensated.Clear();
        var playable = campaignSongs.AllUserPlayableBeatmaps;
        var disabled = campaignSongs.AllDisabledBeatmaps;
        SanitiseSongUnlockableTransactions(playable, disabled);
        SanitiseBoxesInTransactions(playable);
        userLikedBeatmaps.Cmd_ClearAnyRemovedBeatmaps(playable, campaignSongs.AllBeatmapsInUserCampaign);

        var changes = userBeatmaps.ResolveBeatmapAndSongRemoval(playable, disabled);
        var songsChanged = changes.BeatmapsRemoved || changes.BeatmapsDisabled || changes.BeatmapsReinstated || changes.BeatmapsReenabled
            || changes.ActiveBeatmapVersionChanged || changes.RemovedBeatmapVersionChanged || changes.BeatmapReplacements;
        if (songsChanged) RefreshWhatDependsOnSongs(changes.ReinstatedBeatmaps);
        gachaBoxSystem.Cmd_RefreshNextGachaBox();
        if (!playable.HasBeatmap(frontEnd.SelectedBeatmap) && userBeatmaps.Songs.Count > 0)
            frontEnd.SelectedBeatmap = userBeatmaps.Songs[0].template;
        userShopItems.ClearFeaturedSongsHistoryOfNullReferences();
        if (songsChanged) SanitiseEvents(playable);
    }

    void RefreshWhatDependsOnSongs(List<BeatmapTO> reinstated)
    {
        userGrades.Recalculate(null);
        // The content of boxes depends on deluxe songs and cases. Their cached results are outdated, so they are updated before the boxes.
        deluxeBeatmaps.RefreshFeatureUnlockStatus();
        deluxeBeatmaps.Initialise();
        cases.ClearCaches();
        campaignGachaBoxesSystem.Cmd_EnsureGachaBoxesAreValid();
        campaignGachaBoxesSystem.Cmd_RefreshAnyVenueBoxes();
        userFriendBrags.Cmd_EnsureAllBragsAreValid();
        purchasingSystem.Cmd_EnsureAllocatedBeatmapsValid();

        globalLeaderboards.UploadAll();
        foreach (var owned in reinstated)
        {
            if (owned.HighestScore is not { normalizedScore: > 0 } score) continue;
            var leaderboard = leaderboardNaming.GetBeatmapLeaderboardName(owned.template);
            events.Dispatch(new HighScoreChangedEvent(owned.template, leaderboard, leaderboard, score));
        }
    }

    /// <summary>Removes unavailable songs that the player has won, but hasn't been shown yet.</summary>
    void SanitiseSongUnlockableTransactions(BeatmapUsageData playable, BeatmapUsageData disabled)
    {
        foreach (var transaction in userTransactions.UnSeenTransactions.ToList())
        {
            var songs = transaction.FindAllStepsOfType<SongAddedTransactionStep>();
            var withdrawn = songs.FindAll(step => !playable.HasBeatmap(step.Beatmap));
            foreach (var step in withdrawn)
            {
                // The player keeps a disabled song and its scores. A song that the game no longer knows is removed later, when the whole
                // collection is checked.
                if (step.Beatmap == null || disabled.HasBeatmap(step.Beatmap)) continue;
                userBeatmaps.SubCmd_LockSong(step.Beatmap);
                if (campaignSongs.ShouldCompensate(step.Beatmap)) Compensate(step.Beatmap.id);
            }

            if (withdrawn.Count == 0) continue;
            if (withdrawn.Count == songs.Count) userTransactions.MarkSettledTransactionStepsSeen(transaction);
            else
                foreach (var step in withdrawn) userTransactions.MarkTransactionStepSeen(step);
        }
    }

    /// <summary>Removes unavailable songs from boxes that the player hasn't opened yet, or can still choose from.</summary>
    void SanitiseBoxesInTransactions(BeatmapUsageData playable)
    {
        var claimed = userTransactions.GetUnseenSteps<CardsClaimedTransactionStep>().Select(step => ((TransactionStep)step, step.GachaBox));
        var boxes = userTransactions.GetUnseenSteps<GachaBoxTransactionStep>().Select(step => ((TransactionStep)step, step.GachaBox));
        HashSet<Transaction> emptied = [];
        foreach (var (step, box) in claimed.Concat(boxes).ToList())
            if (box?.beatmapSelection is { } selection && RemovesEverySong(selection, playable)) emptied.Add(step.ParentTransaction);
        foreach (var transaction in emptied) userTransactions.MarkSettledTransactionStepsSeen(transaction);
    }

    /// <summary>
    /// Removes unavailable songs from a box, and returns whether the box is empty now. Deluxe songs are replaced by others that the player
    /// has earned and that aren't in the box yet, if any.
    /// </summary>
    bool RemovesEverySong(BeatmapSelectionTO selection, BeatmapUsageData playable)
    {
        var beatmaps = selection.beatmaps;
        List<BeatmapTemplate>? others = null;
        uint lastRemoved = 0;
        for (var i = beatmaps.Count - 1; i >= 0; i--)
        {
            if (playable.HasBeatmap(beatmaps[i])) continue;
            if (beatmaps[i].GetBeatmapType() == BeatmapVariantType.Promode)
                others ??= [.. deluxeBeatmaps.UnlockableDeluxeBeatmaps.Except(beatmaps).OrderBy(beatmap => beatmap.id)];
            if (beatmaps[i].GetBeatmapType() == BeatmapVariantType.Promode && others is { Count: > 0 })
            {
                var drawn = new MorvicRandom(i).GetNext() % others.Count;
                beatmaps[i] = others[drawn];
                others.RemoveAt(drawn);
                continue;
            }
            lastRemoved = selection.beatmaps_id[i];
            beatmaps.RemoveAt(i);
        }

        if (lastRemoved == 0 && others == null) return false;
        selection.beatmaps = beatmaps;
        if (beatmaps.Count > 0) return false;
        Compensate(lastRemoved);
        return true;
    }

    void Compensate(uint beatmapId)
    {
        if (compensated.Add(beatmapId)) songRemovalSystem.Cmd_ClaimSongRemovalReward(beatmapId);
    }

    void SanitiseEvents(BeatmapUsageData playable)
    {
        Predicate<BeatmapTemplate?> isPlayable = playable.HasBeatmap, isKnown = static beatmap => beatmap != null;
        foreach (var running in liveOpsEvents.Data.activeEvents)
        {
            if (running is LiveOpsSongShuffleEventTO shuffle)
            {
                shuffle.pickedBeatmaps = ReplaceInvalidBeatmapsWithOwnedOnes(shuffle.pickedBeatmaps, isPlayable).FindAll(isKnown);
                // The lengths of these two lists tell how many songs were played in the event, so they must not change.
                shuffle.completedBeatmaps = ReplaceInvalidBeatmapsWithOwnedOnes(shuffle.completedBeatmaps, isPlayable);
                shuffle.incompleteBeatmaps = ReplaceInvalidBeatmapsWithOwnedOnes(shuffle.incompleteBeatmaps, isPlayable);
            }
            if (running is LiveOpsTotaliserEventTO totaliser)
                totaliser.playableBeatmaps = ReplaceInvalidBeatmapsWithOwnedOnes(totaliser.playableBeatmaps, isKnown).FindAll(isKnown);
        }

        // The totaliser event replaces disabled songs by its own rules. The loop above only removed songs that the game no longer has.
        if (liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>() is not { } tour) return;
        foreach (var beatmap in tour.GetPlayableBeatmaps().Where(beatmap => !isPlayable(beatmap)).ToList())
            tour.RefreshBeatmap(beatmap, fromVideoAd: false);
    }

    List<BeatmapTemplate> ReplaceInvalidBeatmapsWithOwnedOnes(List<BeatmapTemplate> beatmaps, Predicate<BeatmapTemplate?> isValid)
    {
        for (var i = beatmaps.Count - 1; i >= 0; i--)
            if (!isValid(beatmaps[i]) && FindReplacement(beatmaps, i) is { } other) beatmaps[i] = other;
        return beatmaps;
    }

    /// <summary>Returns an owned song that isn't in the list yet, preferably of the same genre.</summary>
    BeatmapTemplate? FindReplacement(List<BeatmapTemplate> beatmaps, int index)
    {
        var owned = userBeatmaps.Songs;
        if (owned.Count == 0) return null;
        var song = beatmaps[index]?.Song;
        var start = MorvicRandom.CreateFromLong(song?.id ?? (uint)index).GetNext() % owned.Count;
        var candidates = Enumerable.Range(0, owned.Count).Select(i => owned[(start + i) % owned.Count].template)
            .Where(candidate => candidate != null && !beatmaps.Contains(candidate)).ToList();
        return candidates.Find(
            candidate => songSelectionCurator.MatchesGenreTags(candidate, song?.GenreTags)) ?? candidates.FirstOrDefault();
    }
}
