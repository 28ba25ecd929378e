using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Names the song on a loading screen under which a play begins, whatever it was opened for.</summary>
public sealed class LoadingScreenSongComponent : Component, ILoadingScreenSong
{
    [Authored] SongInfoElement? songInfoElement = null;

    public void SetupForSong(BeatmapTemplate? beatmap)
    {
        if (songInfoElement && beatmap != null) songInfoElement.Setup(beatmap);
    }
}
