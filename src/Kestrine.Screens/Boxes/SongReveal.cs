using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Music;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Boxes;

/// <summary>A song that was won, with its music and its colours.</summary>
public sealed class SongReveal : UIElement
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly LeaderboardEventBundleClientSystem? intendedPurchase = null;

    [Authored] PrizeShowControls pace = null!;
    [Authored] CanvasGroup panel = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] AudioEqualizerElement audioEqualizerElement = null!;
    /// <summary>"IsWishlistBox": the player has wished for it.</summary>
    [Authored] FlowMultiToggle states = null!;
    /// <summary>The cover jumps out of the crate, grows in its place, or comes down like a present.</summary>
    [Authored] FlowMotion reveal = null!, chosenReveal = null!, wishReveal = null!;
    [Authored] FlowMotion leave = null!;
    [Authored] FtueTriggerChainStep? songLesson = null;
    [Authored] uint singleSongRevealAudioEvent = 0, multiSongRevealAudioEvent = 0;

    /// <summary>
    /// Draws the song once, almost invisibly: a new cover and new letter sizes take time, which would be noticed in the animation.
    /// </summary>
    public IEnumerator PrepareSong(BeatmapTemplate beatmap)
    {
        panel.Object.Active = true;
        panel.Alpha = 0.004f;
        songInfoElement.Setup(beatmap);
        yield return null;
        panel.Alpha = 1;
        panel.Object.Active = false;
    }

    /// <param name="outOf">How many songs the box has.</param>
    /// <param name="isChosen">Whether the player has chosen the song, and so has seen its cover already.</param>
    public IEnumerator Show(BeatmapTemplate beatmap, int outOf, bool isChosen, bool isWish)
    {
        if (beatmap.Song is { } song) appMusicSelector?.SelectMusic(song);
        Hide();
        panel.Object.Active = true;
        songInfoElement.Setup(beatmap);
        audioEqualizerElement.Setup(beatmap.Song);
        states["IsWishlistBox"] = isWish;
        var sound = outOf > 1 ? multiSongRevealAudioEvent : singleSongRevealAudioEvent;
        eventBus.Fire(new PostAudioEvent(Config.AudioConfig.GetAudioEventById(sound)));
        yield return pace.Run(isChosen ? chosenReveal : isWish ? wishReveal : reveal);
        if (songLesson) yield return songLesson.Play(null, 1);
    }

    /// <summary>The text of the button that continues.</summary>
    /// <param name="beatmap">Null where no song was won.</param>
    /// <param name="left">How much is still to come.</param>
    public string GetAcceptText(BeatmapTemplate? beatmap, int left)
    {
        // The button mentions joining only if the player really joins the event next.
        if (beatmap != null && beatmap == intendedPurchase?.IntendedBeatmap
            && gameConfig.LiveOpsLeaderboardEventSettings.autoJoinAfterBuyingSong) return "songleaderboard-joinbtn";
        return left > 0 ? "open-record-box-open-next" : "open-record-box-continue";
    }

    public IEnumerator Leave() => pace.Run(leave);

    public void Hide()
    {
        leave.RestoreToOriginalState();
        panel.Object.Active = false;
    }
}
