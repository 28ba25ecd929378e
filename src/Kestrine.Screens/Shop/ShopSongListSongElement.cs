using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Shop;

/// <summary>One cover of the list.</summary>
public sealed class ShopSongListSongElement : UIElement
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;

    [Authored] SongInfoElement songInfo = null!;
    [Authored] UIButton previewButton = null!, toggleLikeButton = null!;
    [Authored] SceneObject playing = null!, owned = null!, liked = null!;

    BeatmapTemplate? song;

    public event Action<BeatmapTemplate>? Chosen, LikeToggled;

    [Inject]
    void Listen()
    {
        previewButton.AddListener(() => Chosen?.Invoke(song!));
        toggleLikeButton.AddListener(() => LikeToggled?.Invoke(song!));
    }

    public void Setup(BeatmapTemplate song, bool isPlaying)
    {
        if (song != this.song) songInfo.Setup(song);
        this.song = song;
        playing.Active = isPlaying;
        owned.Active = userBeatmaps.IsOwned(song);
        // Boxes don't give the others.
        toggleLikeButton.Object.Active = !owned.Active && song.GetBeatmapType() != BeatmapVariantType.Promode;
        liked.Active = userLikedBeatmaps.IsLikedBeatmap(song);
    }
}
