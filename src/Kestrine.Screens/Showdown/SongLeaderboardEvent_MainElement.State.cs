using System.Collections;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_MainElementState.State;

namespace Kestrine.Screens.Showdown;

// The states of the element, and what it shows in each of them.
public sealed partial class SongLeaderboardEvent_MainElement
{
    /// <summary>By default, the search for rivals is shown for this long at most.</summary>
    static readonly TimeSpan defaultMatchMakingTime = TimeSpan.FromSeconds(5);
    /// <summary>Seconds for which the old ranking is visible before it changes.</summary>
    const float SecondsBeforeChanges = 0.25f;
    /// <summary>Rows move one at a time, so that the player sees whom they have overtaken, and who has overtaken them.</summary>
    const int MovementsAtOnce = 1;

    int? shownDay;

    public State Shown { get; private set; }

    public void UpdateState()
    {
        var next = FindState();
        if (!state[next.ToString()]) PostStateSound(next);
        Shown = next;
        state.Choose(next, State.notJoined, State.ended_lastSong);

        var spins = Event.PullsLeft;
        state[nameof(State.hasRewards)] = Event.GachaClaimTicketsLeft >= Event.TicketsRequiredPerPull;
        var hasChoice = Event.GetSegmentNow()?.beatmaps.Length > 1;
        state[nameof(State.notJoined_1song)] = next == State.notJoined && !hasChoice;
        state[nameof(State.notJoined_2song)] = next == State.notJoined && hasChoice;
        state[nameof(State.showRefreshTimer)] = next == State.notJoined;

        if (currentPhaseTimeLeft) currentPhaseTimeLeft.InitialiseWithDebugOffset(Event.GetCurrentSegmentEndTime());
        foreach (var button in rewardsBtns) button.EnableAlertRooster(spins > 0, spins);
        ShowAdForTokens();
        ShowBoxOffer();
        ShowVisuals(next);
    }

    void ShowBoxOffer()
    {
        var isOffered = boxSystem.HasEligibleSongsToGive(Event.Template);
        state[nameof(State.canBuyPlaylistBox)] = isOffered;
        if (isOffered && unlockViaGachaBtnCostElement)
            unlockViaGachaBtnCostElement.ShowBoxPrice(
                boxSystem.GetBundleShopItem(Event.Template), eventBundleSettings.defaultBundleCurrencyCost);
    }

    State FindState()
    {
        nextRefreshTime = null;
        var now = kestrineTime.Timestamp;
        if (IsMatchMakingInProgress()) return State.joining;
        if (Event.ClientOnly_TryingToEndLeaderboard) return State.ending;
        if (shouldAutoUpdate && leaderboardEventsFrontEnd.TryEndEventIfRequired(Event, OnEventEnded))
        {
            nextRefreshTime = now;
            return Event.CurrentLeaderboardEnded ? FindState() : State.ending;
        }

        if (Event.InAnActiveLeaderboard)
        {
            var isWrappingUp = now >= Event.LeaderboardWrapUpStartTime;
            nextRefreshTime = isWrappingUp ? Event.LeaderboardEndTime : Event.LeaderboardWrapUpStartTime;
            if (isWrappingUp) return State.joined_cooloff;
            return Event.CanPlayMore() ? State.joined : State.joined_playedAll;
        }

        var segment = Event.GetSegmentIndexNow();
        var isOver = now >= Event.EventEndTime;
        if (segment == Event.Template.segments.Length - 1 && (isOver || segment == Event.LeaderboardSegmentIndex))
            return State.ended_lastSong;
        nextRefreshTime = Event.GetCurrentSegmentEndTime();
        return segment != Event.LeaderboardSegmentIndex && !isOver ? State.notJoined : State.ended_moreSoon;
    }

    /// <summary>
    /// Whether the search for rivals has ended, but is still visible. This has to be checked, since nothing else updates the element if the
    /// search ended while another screen was open.
    /// </summary>
    bool HasFoundRivals => Shown == State.joining && !IsMatchMakingInProgress();

    /// <summary>
    /// Whether the search for rivals is shown. During the search, the player sees how the room fills, and can't play yet.
    /// </summary>
    bool IsMatchMakingInProgress()
    {
        if (Event.ClientOnly_TryingToJoinLeaderboard) return true;
        var bucket = dataProvider.MatchMakingBucket;
        var longest = bucket?.matchMakingMaxUiWaitTime ?? defaultMatchMakingTime;
        // After a restart of the game, only the room's data contains when the player joined. This data uses the game's clock, on which
        // developers can skip time.
        if (Event.ClientOnly_JoinedLeaderboardTime <= kestrineTime.RealServerTimeNow() - longest
            && !(dataProvider.TryFindPlayerJoinedTime() > kestrineTime.Timestamp - longest)) return false;
        return bucket is not { matchMakingWaitMinPlayers: > 0 and var enough } || dataProvider.Players.Count <= enough;
    }

    void PostStateSound(State shown)
    {
        var audio = gameConfig.Audio;
        quillAudio.PostEvent(shown switch
        {
            State.notJoined => audio.LeaderboardEventChooseSongState,
            State.joining => audio.LeaderboardEventFindingPlayersState,
            State.joined or State.joined_playedAll => audio.LeaderboardEventPlayingSongState,
            State.joined_cooloff => audio.LeaderboardEventWrappingUpState,
            State.ended_moreSoon => audio.LeaderboardEventWaitingForNextSongState,
            State.ended_lastSong => audio.LeaderboardEventEndOfEventState,
            _ => null,
        });
    }

    void ShowVisuals(State next)
    {
        SetEndTimeDisplay(next switch
        {
            State.ended_moreSoon => Event.GetCurrentSegmentEndTime(),
            // The time until which tickets can still be used.
            State.ended_lastSong => Event.CanEndFromTime,
            _ => Event.EventEndTime,
        });

        if (songInfoElement && Event.LeaderboardBeatmap is { } joined) songInfoElement.Setup(joined);
        if (Event.BestScoreInt > 0) UIUtils.TrySetLoc(scoreText, Event.BestScoreInt);
        else UIUtils.TrySetLoc(scoreText, "rank-not-set-dash");

        switch (next)
        {
            case State.notJoined: PopulateCurrentSongs(); break;
            case State.joined or State.joined_playedAll or State.joined_cooloff: ShowRoom(); break;
            case State.ended_moreSoon or State.ended_lastSong: PopulateNextSongs(); break;
        }
    }

    // The showdown's songs

    void PopulateCurrentSongs()
    {
        var day = Event.GetSegmentIndexNow();
        var songs = ShowSongElements(day);
        // On a new day, the carousel starts again from the beginning, even if its current song is also one of the new ones.
        if (day != shownDay && songCarouselView) songCarouselView.Clear();
        shownDay = day;
        List<BeatmapTemplate> fan = [.. songs.Select(static set => set.beatmap).OfType<BeatmapTemplate>()];
        // The song in front is one that the player owns, since they can join with it.
        if (fan.FindIndex(userBeatmaps.IsOwned) is >= 0 and var own) (fan[own], fan[fan.Count / 2]) = (fan[fan.Count / 2], fan[own]);
        SetCarouselSongs(fan);
    }

    /// <summary>Shows the songs of one of the showdown's days.</summary>
    /// <returns>The songs that are visible.</returns>
    IEnumerable<LiveOpsLeaderboardEventBeatmapSet> ShowSongElements(int segment)
    {
        var songs = Event.Template.segments.GetArraySafe(segment)?.beatmaps ?? [];
        var isSingle = singleSongElement && songs.Length == 1;
        if (singleSongElement) singleSongElement.Object.Active = isSingle;
        if (isSingle) singleSongElement!.Populate(Event, segment, songs[0], OnSongClicked, UpdateIfThere);
        for (var i = 0; i < songElements.Length; i++)
        {
            songElements[i].Object.Active = i < songs.Length && !isSingle;
            if (i < songs.Length && !isSingle) songElements[i].Populate(Event, segment, songs[i], OnSongClicked, UpdateIfThere);
        }
        return isSingle ? songs : songs.Take(songElements.Length);
    }

    void OnSongClicked(BeatmapTemplate beatmap, SongLeaderboardEvent_SongElement.SelectionType selection)
    {
        if (selection == SongLeaderboardEvent_SongElement.SelectionType.Preview)
        {
            PreviewSong(beatmap);
            return;
        }
        // The player can only join with a song of the current day. The next day may have begun since the song was shown.
        if (Event.IsBeatmapInSegmentNow(beatmap) && Event.LeaderboardSegmentIndex < Event.GetSegmentIndexNow())
            leaderboardEvents.JoinLeaderboard(Event, beatmap, () =>
            {
                if (this) StartRoutine(Join());
            });
        UpdateState();
    }

    IEnumerator Join()
    {
        UpdateState();
        while (IsMatchMakingInProgress()) yield return null;
        UpdateState();
        if (!Event.InAnActiveLeaderboard) yield break;
        if (justJoinedAni) justJoinedAni.PlayFromStart();
        if (timeDisplayFill) timeDisplayFill.TriggerOnEnterAudio();
        StartTutorial(joinedFtueTrigger);
    }

    void PopulateNextSongs()
    {
        if (lastResultText && Event.BestScoreInt > 0)
            lastResultText.SetLoc(TamberLang.GetTranslator("event-showdown-result").Bind("position", Event.LeaderboardEndedPosition));
        GameObjectUtils.SetActiveIfExists(lastResultText, Event.BestScoreInt > 0);
        var songs = NextSegment?.beatmaps ?? [];
        for (var i = 0; i < nextSongs.Length; i++)
        {
            nextSongs[i].Object.Active = i < songs.Length;
            if (i < songs.Length) nextSongs[i].Setup(songs[i].beatmap!);
        }
        SetCarouselSongs([.. songs.Take(nextSongs.Length).Select(static set => set.beatmap).OfType<BeatmapTemplate>()]);
    }

    // The player's room

    void ShowRoom()
    {
        ShowSongElements(Event.LeaderboardSegmentIndex);
        SetCarouselSongs([Event.LeaderboardBeatmap!]);
        if (timeDisplay) timeDisplay.UpdateTime(Event);
        if (energyElement) energyElement.Set(Event, playAnimation: false);
        if (!miniLeaderboardView) return;
        dataProvider.LoadPlayersDataIfRequired(() =>
        {
            if (this && !animatingRanks) miniLeaderboardView.Setup(dataProvider.GetLatestLeaderboardUnSynced());
        });
    }

    /// <summary>First shows the ranking as the player last saw it, and then how it has changed.</summary>
    IEnumerator ShowLeaderboardTransitions()
    {
        if (miniLeaderboardView && Event.InAnActiveLeaderboard && dataProvider.LeaderboardOutOfDate)
        {
            yield return new WaitSeconds(SecondsBeforeChanges);
            yield return UpdateLeaderboard();
        }
        if (timeDisplayFill && Event.InAnActiveLeaderboard) timeDisplayFill.TriggerOnEnterAudio();
        shouldAutoUpdate = true;
        UpdateState();
    }

    IEnumerator UpdateLeaderboard()
    {
        animatingRanks = true;
        var hasFallen = false;
        try
        {
            do
            {
                yield return null;
                var rows = dataProvider.GetNextLeaderboardSync(MovementsAtOnce);
                var falls = rows.Exists(static row => row is { IsUser: true, RankedDown: true });
                yield return miniLeaderboardView!.AnimateChanges(rows, mutesFall: hasFallen);
                hasFallen |= falls;
            }
            while (dataProvider.LeaderboardOutOfDate);
        }
        finally { animatingRanks = false; }
    }

    void OnLeaderboardChanged(SongLeaderboardOutOfDateEvent change)
    {
        if (!shouldAutoUpdate || !miniLeaderboardView || change.Event != BaseEvent || !Object.ActiveInHierarchy) return;
        if (string.IsNullOrEmpty(change.VisualChangedOnlyClide))
        {
            if (!animatingRanks) StartRoutine(UpdateLeaderboard());
        }
        else if (miniLeaderboardView.TryFindElement(change.VisualChangedOnlyClide) is { } row && row
            && row.Get<SongLeaderboardEvent_LeaderboardRow>() is { } details && details)
            details.UpdateStatus(animateIfDifferent: true);
    }

    void OnEventEnded()
    {
        if (!this || !Object.ActiveInHierarchy) return;
        UpdateIfThere();
        StartTutorial(endedFtueTrigger);
    }
}
