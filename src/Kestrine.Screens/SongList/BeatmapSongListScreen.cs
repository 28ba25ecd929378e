/*
 * Builds one row for each chart by copying a template, and keeps one song as the heard one, whose
 * colours light the screen. Setup replaces all rows and previews an opening song. From then on,
 * rows report taps through two callbacks: one leaves for the chosen chart, the other leads to
 * Preview, which marks the row, plays its song and changes the light. Searching creates no rows;
 * it only hides, shows and reorders those that Setup made.
 */
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Vantor.Animation;

namespace Kestrine.Screens.SongList;

/// <summary>Every song there is, one row a chart. What is heard lights the screen.</summary>
public sealed class BeatmapSongListScreen : UIAnimationScreen, IBackButtonHandler
{
    const float LightChange = 0.5f;

    [Inject(Optional = true)] readonly MusicPlayer? musicPlayer = null;
    [Inject(Optional = true)] readonly Signal<ManualCalibrationRestartSongEvent>? calibrationEnded = null;

    [Authored] BeatmapSongListScreenSongElement elementTemplate = null!;
    [Authored] InputField searchField = null!;
    [Authored] ScrollView scroll = null!;
    [Authored] Graphic lightTop = null!;
    [Authored] Graphic lightBottom = null!;

    readonly Dictionary<BeatmapTemplate, BeatmapSongListScreenSongElement> elements = [];
    IReadOnlyList<BeatmapTemplate> songs = [];
    /// <summary>
    /// Null until the first preview, and also when the previewed chart has no song.
    /// </summary>
    SongTemplate? heard;

    protected override void OnCreated()
    {
        elementTemplate.Object.Active = false;
        searchField.Changed += SearchTextEntered;
        calibrationEnded?.Add(_ => PlayHeardSong(), this);
    }

    /// <param name="onSelected">Takes the player into the song.</param>
    public void Setup(IReadOnlyList<BeatmapTemplate> songs, Action<BeatmapTemplate> onSelected)
    {
        // The list is kept, not copied. A search looks up a row for each match, so a song added to
        // the list later would make that lookup throw.
        this.songs = songs;
        foreach (var old in elements.Values) old.Object.Destroy();
        elements.Clear();
        elementTemplate.Object.Active = true;
        foreach (var beatmap in songs)
        {
            var element = vantorFactory.InstantiateFromPrefab(elementTemplate, elementTemplate.Object.Parent)!;
            element.Setup(beatmap, chosen =>
            {
                if (CanClose()) onSelected(chosen.Beatmap);
            }, Preview);
            // A chart may occur only once in the list, since adding a key twice throws.
            elements.Add(beatmap, element);
        }
        elementTemplate.Object.Active = false;
        searchField.Text = "";
        ShowTop();
        if (songs.Count == 0) return;
        // The list is never silent: what was played last goes on, or the first song introduces itself.
        var opening = songs.FirstOrDefault(beatmap => beatmap.Song is { } song && musicPlayer?.IsMusicPlaying(song) == true) ?? songs[0];
        Preview(elements[opening]);
        // Replaces the gradual change that Preview has just started, so that the screen opens in
        // the song's colours at once.
        Light(opening.Song, 0);
    }

    void SearchTextEntered(string text)
    {
        // All rows are hidden first. Each match is then shown and moved to the end in turn, so the
        // rows finish in the order of the search results.
        foreach (var element in elements.Values) element.Object.Active = false;
        foreach (var beatmap in BeatmapSongListSearch.FindSongsContainingText(songs, text))
        {
            var row = elements[beatmap].Object;
            row.Active = true;
            row.SiblingIndex = int.MaxValue;
        }
        ShowTop();
    }

    // The content hangs from its top, whatever length it is about to get.
    void ShowTop()
    {
        scroll.StopMoving();
        scroll.Content!.AnchoredPosition = Vector2.Zero;
    }

    void Preview(BeatmapSongListScreenSongElement chosen)
    {
        foreach (var element in elements.Values) element.Selected = element == chosen;
        heard = chosen.Beatmap.Song;
        PlayHeardSong();
        Light(heard, LightChange);
    }

    void PlayHeardSong()
    {
        // A song that is already playing isn't started again, so previewing it doesn't interrupt
        // it.
        if (heard == null) musicPlayer?.StopCurrentMusic();
        else if (musicPlayer?.IsMusicPlaying(heard) != true) musicPlayer?.PrepareNextMusic(heard, playImmediately: true);
    }

    void Light(SongTemplate? song, float duration)
    {
        // Ends a change that is still running, which would otherwise compete for the same two
        // colours.
        Tweens.KillAll(this);
        Tweens.To(() => lightTop.Color, colour => lightTop.Color = colour, song.GetBaseColor(), duration).SetOwner(this);
        Tweens.To(() => lightBottom.Color, colour => lightBottom.Color = colour, song.GetDarkColor(), duration).SetOwner(this);
    }

    /// <summary>There is nothing behind it but the way out.</summary>
    public bool OnBackButton()
    {
        BackButton?.QuitScreen();
        return true;
    }
}
