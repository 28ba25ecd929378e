using Kestrine.Game.Commands;
using Kestrine.Game.Sound;

namespace Kestrine.Screens.Home;

/// <summary>Puts a song on the player's wishlist, or takes it off, wherever its heart is tapped.</summary>
public sealed class SongLikes(LikedBeatmapsSystem likedBeatmapsSystem, IMorvicClient morvicClient, GameConfig gameConfig, EventBus eventBus)
{
    /// <returns>Whether the song is on the wishlist now.</returns>
    public bool Toggle(BeatmapTemplate beatmap)
    {
        var audit = likedBeatmapsSystem.GetAuditToggleBeatmap(beatmap);
        morvicClient.Execute(audit);
        var isLiked = audit.toAdd.Length > 0;
        if ((isLiked ? gameConfig.Audio.UISongLike : gameConfig.Audio.UISongUnlike) is { } sound)
            eventBus.Fire(new PostAudioTrigger(sound));
        return isLiked;
    }
}
