using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Totaliser;

/// <summary>Shows a song of the event. The player can play it, listen to it, or replace it with another one.</summary>
public sealed class TotaliserEvent_SongElement : UIElement
{
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    /// <summary>Has the states "notPlayed", "played", "hardGated" and "unlimitedPlay".</summary>
    [Authored] FlowMultiToggle state = null!;
    [Authored] SongInfoElement songElement = null!;
    [Authored] GradeDisplayElement gradeDisplay = null!;
    [Authored] UIButton playBtn = null!, previewBtn = null!, rerollBtn = null!;
    [Authored] FlowMotion? justPlayedAni = null, swappedAni = null, allSongsRefreshedAni = null;

    LiveOpsTotaliserEvent totaliserEvent = null!;
    BeatmapTemplate? beatmap;
    int beatmapIndex;
    bool hasReplacement;
    /// <summary>Called when the song has left the list. Null if it isn't leaving.</summary>
    Action? queuedEndedCb;

    [Inject]
    void Listen()
    {
        playBtn.AddListener(() => totaliserFrontEnd.TryAutoShowBoostBundle(totaliserEvent, Play));
        previewBtn.AddListener(() =>
        {
            quillAudio.PostEvent(gameConfig.Audio.SetMusicPreviewEvent);
            if (beatmap?.Song is { } song) appMusicSelector.SelectMusic(song);
        });
        rerollBtn.AddListener(() =>
        {
            if (beatmap is { } current) totaliserFrontEnd.ShowSwapSong(totaliserEvent, current, OnSwapped);
        });
    }

    public void Setup(LiveOpsTotaliserEvent evt, int songIndex, bool paidToRefresh)
    {
        totaliserEvent = evt;
        beatmapIndex = songIndex;
        Refresh();
        if (paidToRefresh && allSongsRefreshedAni) allSongsRefreshedAni.PlayFromStart();
    }

    public void Refresh() => Refresh(totaliserEvent.GetPlayableBeatmapAtIndex(beatmapIndex), played: false);

    public void SetPlayedBeatmap(LiveOpsTotaliserEvent evt, BeatmapTemplate played)
    {
        totaliserEvent = evt;
        Refresh(played, played: true);
    }

    public void Refresh(BeatmapTemplate? beatmap, bool played)
    {
        this.beatmap = beatmap;
        Object.Active = beatmap != null;
        if (beatmap == null) return;
        songElement.Setup(beatmap);
        gradeDisplay.Setup(userBeatmaps.GetOwnedBeatmap(beatmap));
        state["played"] = played;
        state["notPlayed"] = !played;
        state["hardGated"] = !played && hardGates.IsUserHardGated();
        state["unlimitedPlay"] = !played && hardGates.HasActiveHardGatePassNow();
        hasReplacement = !played && totaliserEvent.FindReplacement(beatmap) != null;
        ShowSwap();
    }

    /// <summary>
    /// Shows the button for replacing the song if that is possible. Called in each frame, since ads can become available or unavailable at
    /// any time.
    /// </summary>
    void ShowSwap() => rerollBtn.Object.Active = hasReplacement
        && (totaliserEvent.PayToSingleSongSwapCost > 0 || videoAdShowHelper?.CanSwapSong(totaliserEvent) == true);

    protected override void OnUpdate()
    {
        if (hasReplacement) ShowSwap();
    }

    void Play()
    {
        if (this && beatmap != null && totaliserEvent.IsBeatmapActive(beatmap) && !totaliserEvent.CanEndEventNow())
            totaliserFrontEnd.EventSongSelected(totaliserEvent, beatmap);
    }

    void OnSwapped()
    {
        if (!this) return;
        Refresh();
        if (swappedAni) swappedAni.PlayFromStart();
    }

    /// <summary>
    /// Removes the song from the list with an animation. If the song is hidden, the animation waits until it is visible again. If the event
    /// is complete, there is no animation.
    /// </summary>
    public void PlayJustPlayedAniAndDestroy(Action onEnded)
    {
        if (queuedEndedCb != null) return;
        queuedEndedCb = onEnded;
        if (!justPlayedAni || totaliserEvent.IsTotaliserComplete) End();
        else StartRoutine(Leave());
    }

    protected override void OnEnabled()
    {
        if (queuedEndedCb != null) StartRoutine(Leave());
    }

    IEnumerator Leave()
    {
        yield return justPlayedAni!.PlayCoroutine(SequenceEventActions.PlayFromStart);
        End();
    }

    void End()
    {
        Object.Destroy();
        queuedEndedCb?.Invoke();
        queuedEndedCb = null;
    }
}
