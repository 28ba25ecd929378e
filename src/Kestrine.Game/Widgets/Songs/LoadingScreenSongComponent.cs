using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows the song's name on the loading screen before a play, even if that screen was opened for something else.</summary>
public sealed class LoadingScreenSongComponent : Component, ILoadingScreenSong
{
    [Authored] SongInfoElement? songInfoElement = null;

    public void SetupForSong(BeatmapTemplate? beatmap)
    {
        if (songInfoElement && beatmap != null) songInfoElement.Setup(beatmap);
    }
}
