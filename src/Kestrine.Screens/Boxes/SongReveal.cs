using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Vantor.UI;

namespace Kestrine.Screens.Boxes;

/// <summary>A song that was won, with its music and its colours.</summary>
public sealed class SongReveal : UIElement
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;

    [Authored] ShowPace pace = null!;
    [Authored] CanvasGroup panel = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    /// <summary>The cover jumps out of the crate, or grows in its place.</summary>
    [Authored] FlowMotion reveal = null!, chosenReveal = null!;
    [Authored] FlowMotion leave = null!;
    [Authored] uint singleSongRevealAudioEvent = 0, multiSongRevealAudioEvent = 0;

    /// <summary>
    /// Draws it once where nobody sees it: a first cover, and letters of a new size, take time that would be missed at the burst.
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
    /// <param name="isChosen">The player has seen its cover already.</param>
    public IEnumerator Show(BeatmapTemplate beatmap, int outOf, bool isChosen)
    {
        if (beatmap.Song is { } song) appMusicSelector?.SelectMusic(song);
        Hide();
        panel.Object.Active = true;
        songInfoElement.Setup(beatmap);
        var sound = outOf > 1 ? multiSongRevealAudioEvent : singleSongRevealAudioEvent;
        eventBus.Fire(new PostAudioEvent(Config.AudioConfig.GetAudioEventById(sound)));
        yield return pace.Run(isChosen ? chosenReveal : reveal);
    }

    public IEnumerator Leave() => pace.Run(leave);

    public void Hide()
    {
        leave.RestoreToOriginalState();
        panel.Object.Active = false;
    }
}
