using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Shop;

/// <summary>One cover of the list.</summary>
public sealed class ShopSongListSongElement : UIElement
{
    [Authored] SongInfoElement songInfo = null!;
    [Authored] UIButton previewButton = null!;
    [Authored] SceneObject playing = null!, owned = null!;

    public event Action<BeatmapTemplate>? Chosen;

    public BeatmapTemplate? Song { get; private set; }

    [Inject]
    void Listen() => previewButton.AddListener(() => Chosen?.Invoke(Song!));

    public void Setup(BeatmapTemplate song, bool isOwned)
    {
        Song = song;
        songInfo.Setup(song);
        owned.Active = isOwned;
    }

    public void ShowPlaying(bool isPlaying) => playing.Active = isPlaying;
}
