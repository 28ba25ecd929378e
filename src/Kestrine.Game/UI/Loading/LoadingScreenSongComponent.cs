using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Game.UI.Loading;

/// <summary>Names the song on a loading screen under which a play begins, whatever it was opened for.</summary>
public sealed class LoadingScreenSongComponent : Component
{
    [Authored] SongInfoElement? songInfoElement = null;

    public void SetupForSong(BeatmapTemplate? beatmap)
    {
        if (songInfoElement && beatmap != null) songInfoElement.Setup(beatmap);
    }
}
