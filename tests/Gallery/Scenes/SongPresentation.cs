/*
 * Builds a page from a template and walks through the configured songs on it, one per second.
 * Update passes a song's id to the PlaySongScreenTesting at the template's root. That component
 * looks the song up, colours the background with its gradient, and hands it to each linked
 * element.
 */
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Flow;

namespace Gallery.Scenes;

/// <summary>Several songs, one after another. Each is shown in all elements that can present a song.</summary>
public sealed class SongPresentation : GalleryScene
{
    /// <summary>
    /// The attributes with # refer to objects by the names given further down, so a renamed object
    /// needs its reference changed too.
    /// </summary>
    const string Page = """
        <Template id="gallery/song" at="fill">
          <PlaySongScreenTesting background="#Back" SongInfoElements="#Profile #Card"/>
          <Object name="Back" at="fill"><FlowImage><GradientCore/></FlowImage></Object>
          <Use template="screens/profile/song" name="Profile" at="center" offset="0 520"/>
          <Object name="Card" at="center" size="700 900" offset="0 -160">
            <SongInfoElement SongArtwork="#Art" SongName="#Title" ArtistName="#Artist"/>
            <Object name="Art" at="top" size="640 640"><Image/><SongArtworkElement artworkImage="#."/></Object>
            <Object name="Title" at="bottom" size="900 110" inset="0 110"><TamberText font="@title" fontSize="84" color="#FFF6EA" wrap="false"/></Object>
            <Object name="Artist" at="bottom" size="900 70" inset="0 30"><TamberText fontSize="44" color="#FFF6EA" wrap="false"/></Object>
          </Object>
        </Template>
        """;

    PlaySongScreenTesting testing = null!;
    /// <summary>
    /// Starts at -1, which is no index, so that the first update already counts as a change and
    /// shows song 0.
    /// </summary>
    int shown = -1;

    public override float Duration => 4;

    public override void Build()
    {
        PlayerFixture player = new();
        testing = player.Get<VantorFactory>().InstantiateFromPrefab<PlaySongScreenTesting>(
            Template.Parse("gallery/song", Page).Original, player.Get<GameCanvas>().BottomLayer.Object)!;
    }

    public override void Update(float time)
    {
        var songs = Config.SongConfig.Songs;
        // The remainder starts over after the last song: with three songs, seconds 0 to 3 show
        // songs 0, 1, 2 and 0. The configuration must hold at least one song, as a remainder by
        // zero throws.
        if ((int)time % songs.Length is var next && next != shown) testing.SetSong(songs[shown = next].id);
    }
}

/// <summary>Shows a song in several elements, on a background in the song's colours.</summary>
public sealed class PlaySongScreenTesting : Component
{
    [Authored] GradientCore? background = null;
    [Authored] public SongInfoElement?[] SongInfoElements { get; private set; } = [];
    [Authored] public uint SongTemplateId { get; private set; }

    public void SetSong(uint songTemplateId)
    {
        SongTemplateId = songTemplateId;
        RefreshCurrentSong();
    }

    public void RefreshCurrentSong()
    {
        // An id without a song changes nothing on the screen, though SongTemplateId already holds
        // it.
        if (Array.Find(Config.SongConfig.Songs, song => song.id == SongTemplateId) is { } song) SetSong(song);
    }

    public void SetSong(SongTemplate song)
    {
        if (background) background.Gradient = song.GetColorGradient();
        // Empty entries are skipped. The variant comes from the first beatmap of this song, and is
        // null if the song has none.
        foreach (var element in SongInfoElements)
            if (element)
                element.Setup(song, Array.Find(Config.SongConfig.Beatmaps, beatmap => beatmap.Song == song)?.BeatmapVariantReference);
    }
}
