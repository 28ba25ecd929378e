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

    /// <summary>The offer is about this song above all.</summary>
    [Authored] SceneObject? featured = null;
    [Authored] FlowMotion? justUnlockedAni = null;

    public BeatmapTemplate? Song { get; private set; }

    public event Action<BeatmapTemplate>? Chosen, LikeToggled;

    [Inject]
    void Listen()
    {
        previewButton.AddListener(() => Chosen?.Invoke(Song!));
        toggleLikeButton.AddListener(() => LikeToggled?.Invoke(Song!));
    }

    public void Setup(BeatmapTemplate song, bool isPlaying, bool isFeatured = false, bool isAboutToUnlock = false)
    {
        GameObjectUtils.SetActiveIfExists(featured, isFeatured);
        if (song != Song) songInfo.Setup(song);
        Song = song;
        playing.Active = isPlaying;
        owned.Active = userBeatmaps.IsOwned(song) && !isAboutToUnlock;
        // Boxes don't give the others.
        toggleLikeButton.Object.Active = !userBeatmaps.IsOwned(song) && song.GetBeatmapType() != BeatmapVariantType.Promode;
        liked.Active = userLikedBeatmaps.IsLikedBeatmap(song);
    }

    public void PlayJustUnlocked()
    {
        if (justUnlockedAni) justUnlockedAni.PlayFromStart();
    }
}
