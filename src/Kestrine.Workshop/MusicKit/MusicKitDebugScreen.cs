/*
 * Draws a console window with pages for sign-in status, playlists, storefronts and song export,
 * and runs the requests behind them as coroutines. Draw picks the page from menuState; a button
 * hands a routine to Start, which lets one run at a time and marks it in busy. The routines pass
 * their outcome back through shared fields: report for the message, lines for a page's text,
 * playlists and lastStorefrontsResult for saving. The song export writes numbered batch files,
 * which the next export reads back to skip songs it already has.
 */
using System.Collections;
using System.Globalization;
using Kestrine.Screens.MusicKit;
using Quillon.UI.Console;

namespace Kestrine.Workshop.MusicKit;

/// <summary>
/// Shows the player's playlists at their music service, and finds the game's songs in its catalogue. Opens in the console's window;
/// exported files go to folders beside the saves.
/// </summary>
public sealed class MusicKitDebugScreen : IDiDestroyedHandler
{
    enum MenuStateType { MainMenu, Status, UserDetails, Storefronts, ExportSongs }

    const string MenuPath = "Music service", PlaylistFolder = "MusicKitPlaylists", SongFolder = "MusicKitSongs";
    /// <summary>
    /// Each batch is saved when its search ends, so this is also the number of songs whose search
    /// an interrupted export can lose.
    /// </summary>
    const int SongsInBatch = 5;

    [Inject] readonly MusicKitController musicKitController = null!;
    [Inject] readonly MusicKitStatus musicKitStatus = null!;
    [Inject] readonly MusicKitSongSearcher songSearcher = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly SongConfig songConfig = null!;

    /// <summary>
    /// A key is added only when a page has loaded, so its absence makes Enter request the data
    /// again after a failure.
    /// </summary>
    readonly Dictionary<MenuStateType, IReadOnlyList<string>> lines = [];
    readonly List<Playlist> playlists = [];
    MusicKitRequestResult<Storefront>? lastStorefrontsResult;
    /// <summary>
    /// In busy, MainMenu means that nothing is running. It is the enum's zero value, so the screen
    /// starts idle and on the main menu.
    /// </summary>
    MenuStateType menuState, busy;
    string report = "";
    double scrollPosition;

    IMusicKitAPI Api => musicKitController.MusicKitApi;

    [Inject]
    void Listen() => ZephConsole.AddMenu(MenuPath, () => ZephConsole.instance!.Focus(Draw));

    public void OnDiDestroyed()
    {
        ZephConsole.RemoveMenu(MenuPath);
        // Delegates are equal if target and method are, so this closes the window only while it
        // shows this very screen.
        if (ZephConsole.Exists && ZephConsole.instance!.DrawGUIBodyHandler == Draw) ZephConsole.instance.Defocus();
    }

    // The window's contents

    void Draw(ImmediateGui gui)
    {
        if (gui.Button(menuState == MenuStateType.MainMenu ? "Close" : "Back", Color.White))
        {
            if (menuState == MenuStateType.MainMenu) ZephConsole.instance!.Defocus();
            menuState = MenuStateType.MainMenu;
            return;
        }

        switch (menuState)
        {
            case MenuStateType.Status: DrawStatus(gui); break;
            case MenuStateType.UserDetails:
                DrawButtons(gui, ("Refresh", RefreshUserDetails), ("Show the files", static () => OpenFolder(PlaylistFolder)),
                    ("Save a summary", SavePlaylists));
                break;
            case MenuStateType.Storefronts: DrawButtons(gui, ("Refresh", RefreshStorefronts), ("Export", ExportStorefronts)); break;
            case MenuStateType.ExportSongs:
                DrawButtons(gui, ("Export", ExportSongs), ("Clear", ClearSongs), ("Show the files", static () => OpenFolder(SongFolder)));
                break;
            default:
                DrawButtons(gui, ("Status", () => Enter(MenuStateType.Status)), ("User Library", () => Enter(MenuStateType.UserDetails)),
                    ("Storefronts", () => Enter(MenuStateType.Storefronts)), ("Export Songs", () => Enter(MenuStateType.ExportSongs)));
                break;
        }

        if (report != "") gui.Label(report, Color.White);
        if (lines.TryGetValue(menuState, out var shown)) DrawLines(gui, shown);
    }

    /// <summary>Opens a page. Its data is requested on the first visit, later only with the button "Refresh".</summary>
    void Enter(MenuStateType state)
    {
        menuState = state;
        scrollPosition = 0;
        // While a request runs, its report stays visible on whichever page is opened, and the new
        // page doesn't load by itself.
        if (busy != MenuStateType.MainMenu) return;
        report = state == MenuStateType.ExportSongs ? "Ready For Export" : "";
        if (state == MenuStateType.UserDetails && !lines.ContainsKey(state)) RefreshUserDetails();
        if (state == MenuStateType.Storefronts && !lines.ContainsKey(state)) RefreshStorefronts();
    }

    static void DrawButtons(ImmediateGui gui, params (string Text, Action Press)[] buttons)
    {
        gui.Row(buttons.Length);
        // The action waits until the whole row is drawn, since it may change the page or the
        // report.
        Action? pressed = null;
        foreach (var (text, press) in buttons)
            if (gui.Button(text, Color.White)) pressed = press;
        pressed?.Invoke();
    }

    /// <summary>Draws the visible lines only.</summary>
    void DrawLines(ImmediateGui gui, IReadOnlyList<string> shown)
    {
        var room = gui.RoomLeft;
        gui.BeginScroll(ref scrollPosition, shown.Count * (double)ImmediateGui.LineHeight);
        var first = (int)(scrollPosition / ImmediateGui.LineHeight);
        gui.Skip(first * (double)ImmediateGui.LineHeight);
        for (var i = first; i < shown.Count && i <= first + room / ImmediateGui.LineHeight + 1; i++) gui.Line(shown[i], Color.White);
        gui.EndScroll();
    }

    void DrawStatus(ImmediateGui gui)
    {
        DrawButtons(gui, ("Sign in", () => Start(MenuStateType.Status, SignIn())));
        if (busy != MenuStateType.Status)
            gui.Label(
                $"{musicKitStatus.Status}\nDEVELOPER TOKEN:{Describe(Api.DeveloperToken)}\nUSER TOKEN:{Describe(Api.UserToken)}",
                Color.White);
    }

    /// <summary>
    /// Tells only whether a token is there, not its text. "Exp:True" means that the expiry lies
    /// before the current time.
    /// </summary>
    string Describe(MusicKitTokenData? known) => known is not { } token ? "NOT SET"
        : $"[Token:{(string.IsNullOrEmpty(token.Token) ? "Empty" : "OK")}] [Exp:{token.Expiry < morvicTime.ExecutionTimestamp}]";

    // Running requests, one at a time

    void Start(MenuStateType what, IEnumerator routine)
    {
        // A refused routine does nothing at all: an iterator's body runs only once it is advanced,
        // so a second press of "Refresh" doesn't empty the folder either.
        if (busy != MenuStateType.MainMenu) return;
        busy = what;
        coroutineRunner.StartCoroutine(Run());

        IEnumerator Run()
        {
            try { yield return routine; }
            finally { busy = MenuStateType.MainMenu; }
        }
    }

    IEnumerator SignIn()
    {
        report = "SIGNING IN...";
        yield return Api.SignInCoroutine(result => report = result.Success ? "" : "LAST ERROR:" + result.Error);
    }

    void RefreshStorefronts() => Start(MenuStateType.Storefronts, GetStorefronts());

    IEnumerator GetStorefronts()
    {
        report = "Refreshing";
        // Forgets the old result first, so that a failed refresh can't be followed by an export of
        // outdated storefronts. The page's earlier lines stay.
        lastStorefrontsResult = null;
        yield return Api.GetStorefronts(result => lastStorefrontsResult = result);
        if (lastStorefrontsResult is not { Success: true, HasResults: true } found)
        {
            // Error can be null here, as when a successful answer holds no storefronts; then the
            // fixed text is shown.
            report = lastStorefrontsResult?.Error ?? "No error in request but no storefronts returned";
            yield break;
        }
        lines[MenuStateType.Storefronts] =
            [.. found.Results.Select(static one => one.id + (string.IsNullOrEmpty(one.attributes?.name) ? "" : " - " + one.Name))];
        report = "";
    }

    void ExportStorefronts()
    {
        if (lastStorefrontsResult is not { HasResults: true } found)
        {
            report = "NO Storefronts Data";
            EngineLog.Info(report);
            return;
        }
        Report exported = new()
        {
            body = "MusicKit Storefronts (See Attached)",
            fileData =
            [
                new("Storefronts", string.Join('\n', found.Results)),
                new("StorefrontsCSV", string.Join('\n', found.Results.Select(static one => one.id + "," + one.Name))),
                new("StorefrontsResultJson", found.Response!.jsonResult ?? ""),
            ],
        };
        // Shares the busy mark with the refresh, so the two can't overlap. The report was built
        // from the result held at the press.
        Start(MenuStateType.Storefronts, Share());

        IEnumerator Share()
        {
            yield return BugReport.Prepare(exported);
            exported.Share();
            report = "The files are in " + exported.Folder;
        }
    }

    void RefreshUserDetails() => Start(MenuStateType.UserDetails, GetUserDetails());

    IEnumerator GetUserDetails()
    {
        report = "Refreshing";
        // Emptied before the first request, so that files of playlists that are gone from the
        // library don't remain. After a failure the folder therefore lacks the earlier files, too.
        var folder = OpenEmptyFolder(PlaylistFolder);
        MusicKitRequestResult<Storefront>? own = null;
        yield return Api.GetStorefront(result => own = result);
        if (own?.SingleResult is not { } storefront)
        {
            report = own?.Error ?? "No error in request but not a single storeFront returned";
            yield break;
        }

        playlists.Clear();
        MusicKitRequestResult<Playlist>? library = null;
        yield return Api.GetPlaylists(result => library = result);
        if (library is not { Success: true })
        {
            report = library?.Error ?? "getting playlists";
            yield break;
        }

        playlists.AddRange(library.Results);
        Save(folder, "GetPlaylists", library.Response?.jsonResult);
        // The callback reads i when it is called, not when it is created. That works because the
        // loop waits for each request before i moves on.
        for (var i = 0; i < playlists.Count; i++)
            yield return Api.GetPlaylist(playlists[i].id!, result =>
            {
                // A playlist whose details can't be had keeps its entry from the library list and
                // gets no file of its own.
                if (result.SingleResult is not { } whole) return;
                playlists[i] = whole;
                Save(folder, "Playlist-" + whole.id, result.Response!.jsonResult);
            });

        // The spread runs the iterator now, so the page keeps finished text and doesn't walk the
        // playlists at each redraw.
        lines[MenuStateType.UserDetails] = [.. Describe(storefront)];
        report = "";
    }

    /// <summary>Lists the playlists with their tracks. A heart marks songs that the game has, too.</summary>
    IEnumerable<string> Describe(Storefront storefront)
    {
        // Songs without an ISRC are left out, or a track with an empty one would get a heart.
        var known = songConfig.Songs.Select(static song => song.ISRC).Where(static isrc => !string.IsNullOrEmpty(isrc)).ToHashSet();
        yield return "STOREFRONT: " + storefront.id;
        foreach (var playlist in playlists)
        {
            var access = playlist.attributes == null ? "???"
                : playlist.attributes.canEdit ? "can be edited" : "can't be edited";
            yield return $"{playlist.Name}  {access}";
            foreach (var track in playlist.Tracks.OfType<Track>())
                yield return $"{(known.Contains(track.ISRC) ? "  ♥ " : "    ")}{track.Name} - {track.ArtistName}  ISRC:{track.ISRC}";
        }
    }

    void SavePlaylists()
    {
        // Works from the playlists in memory, without a request. Tracks count from 0, and a
        // missing one keeps its number: as second track it gives "1:  |  ISRC:".
        Save(GetFolder(PlaylistFolder), "allplaylists", string.Join('\n', playlists.SelectMany(static playlist => playlist.Tracks
            .Select(static (track, i) =>
                string.Create(CultureInfo.InvariantCulture, $"{i}: {track?.Name} | {track?.ArtistName} ISRC:{track?.ISRC}"))
            .Prepend("PLAYLIST: " + playlist.Name))));
        OpenFolder(PlaylistFolder);
    }

    // The game's songs in the catalogue

    void ExportSongs() => Start(MenuStateType.ExportSongs, Export());

    IEnumerator Export()
    {
        report = "Getting storefronts";
        IReadOnlyList<Storefront> storefronts = [];
        yield return Api.GetStorefronts(result => storefronts = result.Success ? result.Results : []);
        if (storefronts.Count == 0)
        {
            report = "Error getting storefronts";
            yield break;
        }

        // Read once, before the first batch; the songs saved during this run belong to batches
        // that are already past.
        var done = ReadExported();
        // All songs are split before any are skipped, so 12 songs give batches of 5, 5 and 2, and
        // a song keeps its file number as long as the song list stays the same.
        SongTemplate[][] batches = [.. songConfig.Songs.Chunk(SongsInBatch)];
        foreach (var (i, batch) in batches.Index())
        {
            SongTemplate[] wanted = [.. batch.Where(song => IsWanted(song, done))];
            // Called even if no song is wanted: the searcher then makes no request but still
            // completes, and SaveBatch creates an empty file. Without it the numbering would have
            // a gap, at which ReadExported stops. For the total, half of the second of 4 batches
            // gives (1 + 0.5) / 4, shown as 37.50%.
            yield return songSearcher.SearchGameSongsInAllStorefronts(wanted, storefronts, found => SaveBatch(i, found),
                share => report = string.Create(CultureInfo.InvariantCulture,
                    $"Exporting Song Data.\nBatch {i + 1}/{batches.Length} Progress {share * 100:0.00}%\n"
                    + $"Total Progress {(i + share) / batches.Length * 100:0.00}%"));
        }

        report = "Export Complete";
    }

    static bool IsWanted(SongTemplate song, HashSet<uint> done)
    {
        var reason = FindReasonToSkip(song, done);
        if (reason == null) Logger.LogCh(MusicKitLog.Channel, $"Want to search for {song.idLabel}");
        else Logger.LogCh(MusicKitLog.Channel, $"Skipping song {song.id}:{song.idLabel} as {reason}");
        return reason == null;
    }

    /// <summary>
    /// Returns the first reason that applies, or null if the song is to be searched. Songs without
    /// an ISRC must go, since the search has nothing else to find them by.
    /// </summary>
    static string? FindReasonToSkip(SongTemplate song, HashSet<uint> done) =>
        song.MusicKitData != null ? "MusicKitData already Matched"
        : done.Contains(song.id) ? "Has Cached Export"
        : string.IsNullOrEmpty(song.ISRC) ? "No ISRC" : null;

    static void SaveBatch(int index, IReadOnlyList<SongSearcher_SongInAllStorefrontsForGameSong> found)
    {
        foreach (var (song, byStorefront, _) in found)
            if (byStorefront.Count == 0) Logger.LogCh(MusicKitLog.Channel, $"No match for song {song.id}:{song.idLabel}");
        // Appends, so rows from earlier exports stay. Songs with a failed search get no row and
        // are therefore wanted again next time.
        MusicKitSongExportedCSVData.Export(PathOfBatch(index), found);
    }

    static string PathOfBatch(int index) =>
        Path.Combine(GetFolder(SongFolder), string.Create(CultureInfo.InvariantCulture, $"ExportSong_{index}.txt"));

    /// <summary>Returns the songs that earlier exports have saved, so that the next one skips them.</summary>
    static HashSet<uint> ReadExported()
    {
        HashSet<uint> done = [];
        // Stops at the first missing number, so the files must be numbered from 0 without gaps.
        // The import drops rows whose song the game doesn't have, hence SongTemplate isn't null
        // here.
        for (var i = 0; File.Exists(PathOfBatch(i)); i++)
            done.UnionWith(MusicKitSongExportedCSVData.ImportListFromFile(PathOfBatch(i)).Select(static row => row.SongTemplate!.id));
        return done;
    }

    /// <summary>
    /// Without the files, the next export searches all songs again that have an ISRC and no
    /// MusicKitData.
    /// </summary>
    void ClearSongs()
    {
        OpenEmptyFolder(SongFolder);
        report = "Ready For Export";
    }

    // Files

    static string GetFolder(string name) => Directory.CreateDirectory(Path.Combine(Engine.Platform.DataFolder, name)).FullName;
    static void OpenFolder(string name) => Engine.Platform.OpenFolder(GetFolder(name));

    /// <summary>
    /// Creates the folder if needed and deletes the files directly in it; subfolders stay.
    /// </summary>
    static string OpenEmptyFolder(string name)
    {
        var folder = GetFolder(name);
        foreach (var file in Directory.GetFiles(folder)) File.Delete(file);
        return folder;
    }

    /// <summary>Saves a text file. Characters that a file name can't have are replaced, since the names come from the service.</summary>
    static void Save(string folder, string name, string? text)
    {
        if (string.IsNullOrEmpty(text)) return;
        // For example, "Playlist-a/b:1" becomes "Playlist-a_b_1". Letters outside ASCII are
        // replaced as well.
        var safe = string.Concat(name.Select(static c => char.IsAsciiLetterOrDigit(c) || c is '-' or '.' or '_' ? c : '_'));
        File.WriteAllText(Path.Combine(folder, safe + ".txt"), text);
    }
}
