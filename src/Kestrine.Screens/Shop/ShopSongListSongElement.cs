using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Shop;

/// <summary>
/// States of a cover, for templates that have an animation for songs that are being played, are on the wishlist, or are owned.
/// </summary>
public sealed class ShopSongListSongStateElement : TypedFlowMultiToggle<ShopSongListSongStateElement.State>
{
    public enum State { Playing = 0, Liked = 1, Owned = 2 }

    public void Show(bool isPlaying, bool isLiked, bool isOwned)
    {
        Setup();
        this[State.Playing] = isPlaying;
        this[State.Liked] = isLiked;
        this[State.Owned] = isOwned;
    }
}

/// <summary>Shows one of the covers in the list.</summary>
public sealed class ShopSongListSongElement : UIElement
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;

    [Authored] SongInfoElement songInfo = null!;
    [Authored] UIButton? previewButton = null, toggleLikeButton = null;
    [Authored] SceneObject? playing = null, owned = null, liked = null;
    [Authored] ShopSongListSongStateElement? playingState = null;

    /// <summary>Marks a song that the offer features.</summary>
    [Authored] SceneObject? featured = null;
    /// <summary>Marks a song that the offer may give, but too late to be played in the song's event.</summary>
    [Authored] SceneObject? late = null;
    [Authored] FlowMotion? justUnlockedAni = null;

    public BeatmapTemplate? Song { get; private set; }

    public event Action<BeatmapTemplate>? Chosen, LikeToggled;

    [Inject]
    void Listen()
    {
        previewButton.TryAddListener(() => Chosen?.Invoke(Song!));
        toggleLikeButton.TryAddListener(() => LikeToggled?.Invoke(Song!));
    }

    public void Setup(BeatmapTemplate beatmap, bool isPlaying, bool isFeatured = false, bool isAboutToUnlock = false, bool isLate = false)
    {
        GameObjectUtils.SetActiveIfExists(featured, isFeatured);
        if (beatmap != Song) songInfo.Setup(beatmap);
        Song = beatmap;
        var isOwned = userBeatmaps.IsOwned(beatmap);
        var isLiked = userLikedBeatmaps.IsLikedBeatmap(beatmap);
        GameObjectUtils.SetActiveIfExists(playing, isPlaying);
        GameObjectUtils.SetActiveIfExists(liked, isLiked);
        GameObjectUtils.SetActiveIfExists(owned, isOwned && !isAboutToUnlock);
        GameObjectUtils.SetActiveIfExists(late, isLate && !isOwned);
        if (playingState) playingState.Show(isPlaying, isLiked, isOwned && !isAboutToUnlock);
        // Songs that the player owns, and deluxe songs, can't be put on the wishlist.
        GameObjectUtils.SetActiveIfExists(toggleLikeButton, !isOwned && beatmap.GetBeatmapType() != BeatmapVariantType.Promode);
    }

    public void PlayJustUnlocked()
    {
        if (justUnlockedAni) justUnlockedAni.PlayFromStart();
    }
}
