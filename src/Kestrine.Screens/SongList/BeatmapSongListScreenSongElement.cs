/*
 * Passes taps on its two buttons to the callbacks that Setup received, with itself as the
 * argument, so that the list knows which row was meant. The row doesn't mark itself when tapped;
 * its owner sets Selected.
 */
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongList;

/// <summary>A row of the song list: a tap plays it, a tap on its cover lets it be heard.</summary>
public sealed class BeatmapSongListScreenSongElement : UIElement
{
    [Authored] SongInfoElement songInfo = null!;
    [Authored] UIButton button = null!;
    [Authored] UIButton previewButton = null!;
    [Authored] SceneObject selectedImage = null!;

    Action<BeatmapSongListScreenSongElement>? onSelected, onPreview;

    public BeatmapTemplate Beatmap { get; private set; } = null!;
    public bool Selected { set => selectedImage.Active = value; }

    protected override void OnCreated()
    {
        // The listeners read the callbacks at the time of the tap, so calling Setup again replaces
        // them without adding listeners.
        button.AddListener(() => onSelected?.Invoke(this));
        previewButton.AddListener(() => onPreview?.Invoke(this));
    }

    public void Setup(BeatmapTemplate beatmap, Action<BeatmapSongListScreenSongElement> onSelected, Action<BeatmapSongListScreenSongElement> onPreview)
    {
        (Beatmap, this.onSelected, this.onPreview) = (beatmap, onSelected, onPreview);
        songInfo.Setup(beatmap);
        Selected = false;
    }
}
