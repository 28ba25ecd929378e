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
    /// <summary>The state "IsWishlistBox" is on if the song comes from the player's wishlist.</summary>
    [Authored] FlowMultiToggle states = null!;
    /// <summary>
    /// Show the cover: it jumps out of the crate, grows in its place if the player has chosen it, or comes down like a present if it was on
    /// the wishlist.
    /// </summary>
    [Authored] FlowMotion reveal = null!, chosenReveal = null!, wishReveal = null!;
    [Authored] FlowMotion leave = null!;
    [Authored] FtueTriggerChainStep? songLesson = null;
    [Authored] uint singleSongRevealAudioEvent = 0, multiSongRevealAudioEvent = 0;

    /// <summary>
    /// Draws the song once, almost invisibly, before it is animated. Otherwise, loading its cover and letters would interrupt the
    /// animation.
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

    /// <summary>Returns the text of the button that continues.</summary>
    /// <param name="beatmap">Null if no song was won.</param>
    /// <param name="left">The number of songs or boxes that are still to come.</param>
    public string GetAcceptText(BeatmapTemplate? beatmap, int left)
    {
        // If the player wanted the song for a showdown, and will join it automatically now, the button says so.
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
