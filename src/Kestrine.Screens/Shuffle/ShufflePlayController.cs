/*
 * Keeps the current song and the songs around it in ShufflePlayModel up to date. Shuffle moves and
 * selections made elsewhere meet in SetNewCurrentSong, which files the song being left, makes the
 * chosen one current and then lets RefillNext top up the queue. RefillNext asks CalculateNext for
 * songs and records them as recently seen while they are still queued, so that later picks avoid
 * them. Signals are dispatched after the model has changed, so listeners can read the new state
 * from it.
 */
namespace Kestrine.Screens.Shuffle;

/// <summary>
/// Moves through the player's songs, one after another. The next songs are chosen at random, without those that the player has seen
/// recently.
/// </summary>
public sealed class ShufflePlayController
{
    public enum MoveCurrentType { MoveCurrentToPrevious, MoveCurrentToNext }

    [Inject] readonly ShufflePlayModel model = null!;
    [Inject] readonly ShufflePlayPickers pickers = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly FrontendStateData frontendStateData = null!;
    [Inject] readonly Signal<MovedToNextShufflePlayBeatmapEvent> movedToNext = null!;
    [Inject] readonly Signal<MovedToPreviousShuffleBeatmapSongEvent> movedToPrevious = null!;
    [Inject] readonly Signal<RefreshShuffleBeatmapVisualsEvent> refreshRequested = null!;

    ShufflePlaySettings Settings => gameConfig.ShufflePlaySettings;
    /// <summary>
    /// Created at the first pick and then kept, so later picks continue one random sequence instead
    /// of starting again from the date.
    /// </summary>
    MorvicRandom Random => field ??= MorvicRandom.CreateFromDate(Time.UtcNow);

    [Inject]
    void Listen(Signal<BeatmapUnlockedEvent> beatmapUnlocked)
    {
        beatmapUnlocked.Add(HandleBeatmapUnlocked);
        InitialiseIfRequired();
    }

    /// <summary>
    /// When the player gets the full version of a tutorial's song, adds it to the recently seen songs, since they already know it.
    /// </summary>
    void HandleBeatmapUnlocked(BeatmapUnlockedEvent unlocked)
    {
        if (unlocked.rewardSource == BeatmapRewardSource.FTUEFullVersion && userBeatmaps.GetOwnedBeatmap(unlocked.Template) is { } owned)
            model.RecentlySeenBeatmaps.Insert(0, owned);
    }

    void InitialiseIfRequired()
    {
        // There may be no selected song yet at injection, so SetNewCurrentSong calls this again.
        // Once a current song exists, nothing happens.
        if (model.CurrentBeatmap != null || frontendStateData.SelectedBeatmap is not { } selected) return;
        model.CurrentBeatmap = userBeatmaps.GetOwnedBeatmap(selected);
        AddToRecentlySeen(model.CurrentBeatmap);
        RefillNext();
    }

    public void AutoShuffle() => MoveToNextBeatmap(isAutoShuffle: true);

    public void MoveToNextBeatmap(bool isAutoShuffle)
    {
        if (model.NextBeatmap is not { } next) return;
        if (!isAutoShuffle) model.AnalyticsShuffleForwardCount++;
        var left = model.CurrentBeatmap;
        // The covers still have to slide, and ShufflePlayElement refreshes them after that, so no
        // refresh is requested here.
        SetNewCurrentSong(next.template, MoveCurrentType.MoveCurrentToPrevious, refreshVisuals: false);
        movedToNext.Dispatch(new(left, next, isAutoShuffle));
    }

    public void MoveToPreviousBeatmap()
    {
        if (model.PreviousBeatmap is not { } previous) return;
        model.AnalyticsShuffleBackwardCount++;
        var left = model.CurrentBeatmap;
        model.PreviousBeatmaps.RemoveAt(0);
        SetNewCurrentSong(previous.template, MoveCurrentType.MoveCurrentToNext, refreshVisuals: false);
        movedToPrevious.Dispatch(new(left, previous));
    }

    /// <summary>
    /// Does nothing if the player doesn't own the song. The song being left isn't filed if it is a
    /// tutorial or another edition of the chosen song, since going back to it would seem like no
    /// change.
    /// </summary>
    public void SetNewCurrentSong(BeatmapTemplate? song, MoveCurrentType moveCurrentType, bool refreshVisuals)
    {
        InitialiseIfRequired();
        if (userBeatmaps.GetOwnedBeatmap(song) is not { } chosen) return;
        if (model.CurrentBeatmap is { } current && !current.template.IsTutorial()
            && !ShufflePlayPickers.AreEditionsOfOneSong(current.template, chosen.template))
        {
            // This list isn't cut. With 3 calculated songs, a step back makes 4 and RefillNext
            // adds none; the following step forward leaves the same 3.
            if (moveCurrentType == MoveCurrentType.MoveCurrentToNext) PutFirst(model.NextBeatmaps, current);
            else PutFirst(model.PreviousBeatmaps, current, Settings.NumPreviousBeatmapsDisplayed);
        }
        model.NextBeatmaps.Remove(chosen);
        model.PreviousBeatmaps.Remove(chosen);
        model.CurrentBeatmap = chosen;
        // Has to come before RefillNext, so that the chosen song counts as seen when new songs are
        // picked.
        AddToRecentlySeen(chosen);
        RefillNext();
        if (refreshVisuals) RefreshVisuals();
    }

    /// <summary>If the player no longer owns one of the previous or next songs, chooses all of them again.</summary>
    public void Sanitise()
    {
        if (model.NextBeatmaps.Concat(model.PreviousBeatmaps).All(owned => userBeatmaps.IsOwned(owned.template))) return;
        ForceRefreshAll();
        RefreshVisuals();
    }

    public void ForceRefreshAll()
    {
        model.NextBeatmaps.Clear();
        model.PreviousBeatmaps.Clear();
        model.RecentlySeenBeatmaps.Clear();
        if (model.CurrentBeatmap is { } current) model.RecentlySeenBeatmaps.Add(current);
        RefillNext();
    }

    /// <summary>
    /// Keeps the recently seen songs, including those just removed from the queue, so the new
    /// choice tends to differ. Callers have to request the refresh of the covers themselves.
    /// </summary>
    public void ForceRefreshNextBeatmaps()
    {
        model.NextBeatmaps.Clear();
        RefillNext();
    }

    public void RefreshVisuals() => refreshRequested.Dispatch(default);

    void RefillNext()
    {
        // The number of attempts is fixed at the start. A failed attempt isn't repeated, so the
        // loop ends even if no song can be found, and the queue stays shorter.
        for (var missing = Settings.NumCalculatedFutureBeatmaps - model.NextBeatmaps.Count; missing > 0; missing--)
        {
            if (CalculateNext() is not { } next) continue;
            // A queued song may have dropped out of the recently seen ones and be picked again. It
            // then moves to the end instead of appearing twice.
            model.NextBeatmaps.Remove(next);
            model.NextBeatmaps.Add(next);
            AddToRecentlySeen(next);
        }
    }

    /// <summary>Returns a song that an event suggests. If there is none, one of the configured pickers chooses a song.</summary>
    BeatmapTO? CalculateNext()
    {
        // The new song will follow the last queued one, or the current one if the queue is empty.
        var before = (model.NextBeatmaps.LastOrDefault() ?? model.CurrentBeatmap)?.template;
        var offered = userLiveOpsEvents.FindNextBeatmapsToOfferInShuffle(Random)?.FindAll(beatmap =>
            !model.RecentlySeenBeatmaps.Exists(seen => seen.template == beatmap)
            && !ShufflePlayPickers.AreEditionsOfOneSong(beatmap, before));
        return offered is { Count: > 0 } ? userBeatmaps.GetOwnedBeatmap(offered[Random.Range(0, offered.Count)]) : pickers.Pick(Random);
    }

    void AddToRecentlySeen(BeatmapTO? owned)
    {
        if (owned == null || owned.RewardedSource == BeatmapRewardSource.FTUETempSong) return;
        // The cast rounds down: a share of 0.5 with 9 songs gives 4. A limit of 0 leaves the list
        // empty, so players with few songs still get new picks.
        var share = (int)(Settings.MaxPercentageOfRecentlySeenBeatmaps * userBeatmaps.Songs.Count);
        PutFirst(model.RecentlySeenBeatmaps, owned, Math.Min(Settings.MaxNumRecentlySeenBeatmaps, share));
    }

    /// <summary>
    /// Moves the song to the front without duplicating it, then drops the entries at the end that
    /// exceed the limit.
    /// </summary>
    static void PutFirst(List<BeatmapTO> ownedBeatmaps, BeatmapTO owned, int limit = int.MaxValue)
    {
        ownedBeatmaps.RemoveAll(other => other == owned);
        ownedBeatmaps.Insert(0, owned);
        if (ownedBeatmaps.Count > limit) ownedBeatmaps.RemoveRange(limit, ownedBeatmaps.Count - limit);
    }
}

public readonly record struct MovedToNextShufflePlayBeatmapEvent(BeatmapTO? PreviousBeatmap, BeatmapTO NewBeatmap, bool IsAutoShuffle);

public readonly record struct MovedToPreviousShuffleBeatmapSongEvent(BeatmapTO? PreviousBeatmap, BeatmapTO NewBeatmap);

public readonly record struct RefreshShuffleBeatmapVisualsEvent;
