/*
 * Turns the song elements among the content's banks into rows of the configuration, and reports
 * what is wrong with them as findings. Read checks that a song has what it needs, then ReadSong
 * adds the song's own rows and calls ReadChart for each chart file that exists. Both append to the
 * tables in the shared ContentSet and register their rows with the RecordReader, which fills in
 * genres and difficulties only in Resolve. So Read has to run before Resolve, and after the genres
 * and languages were read. If a song has errors, the names of its charts are registered as
 * expected, which keeps references to them from being reported, too.
 */
using System.Globalization;
using System.Xml.Linq;
using Kestrine.Rules.Authoring;
using Kestrine.Rules.Songs;
using Quillon.Base.Text;
using Vantor;
using Vantor.Sound;

namespace Kestrine.Baker;

/// <summary>
/// Reads songs/NAME/song.xml with its charts, and creates the rows that the game needs for each song: the song, its artist, and a beatmap
/// for each chart. Row ids are made from the names, so authors needn't choose them.
/// </summary>
public static class SongFiles
{
    /// <summary>
    /// Serves both the check of a chart's notes and the MaxNumLanes of its variant, so the two
    /// agree.
    /// </summary>
    const int Lanes = 3;
    const string Reward = "FFC14D";

    /// <summary>
    /// Handles each song on its own: an error in one leaves the others to be read.
    /// </summary>
    public static void Read(ContentSet content, RecordReader reader)
    {
        // Searches the folders rather than the banks, so it also finds folders that have a score
        // but no song.xml.
        NameMissing(content);

        // The songs' files are among the banks, since the sound project reads them, too.
        foreach (var song in content.Banks.Where(
            static bank => bank.Name == "Song" || bank.BaseUri.EndsWith("/song.xml", StringComparison.Ordinal)))
        {
            // LocalPath turns the URI back into a path and undoes its escapes, such as %20 for a
            // space.
            var folder = Path.GetDirectoryName(new Uri(song.BaseUri).LocalPath)!;
            // Findings from here on belong to this song, so the test after the catch ignores
            // mistakes of earlier songs.
            var before = content.Findings.Count;
            try
            {
                // The tests stop at the first that fails, so missing elements are reported only
                // once all attributes are there. ReadSong relies on them wherever it uses an
                // attribute without testing for null.
                if (SongNotation.IsSong(content, reader, song) && Has(content, song, "id", "title", "artist", "genre", "bpm", "bars")
                    && HasElement(content, song, "Files", "music") && HasElement(content, song, "Colours", "first", "second"))
                    ReadSong(content, reader, song, folder);
            }
            catch (FormatException e)
            {
                // A number that can't be parsed ends the reading of this song only. Rows that were
                // added before it stay.
                content.Add(Finding.At(song, e.Message));
            }

            if (content.Findings.Skip(before).Any(static finding => finding.IsError)) ExpectCharts(reader, song, folder);
        }
    }

    /// <summary>
    /// Registers a song's charts that couldn't be read, or aren't made yet, so that references to them aren't reported as mistakes.
    /// </summary>
    static void ExpectCharts(RecordReader reader, XElement song, string folder)
    {
        // Takes the file attribute of any element within the song, so a chart that has no file yet
        // is expected under its name, too.
        var named = song.Descendants().Attributes("file").Select(static file => file.Value);
        foreach (var chart in Directory.GetFiles(folder, "*.chart").Concat(named))
            reader.Expect(GetChartName(Path.GetFileName(folder), chart));
    }

    /// <summary>
    /// ReadChart labels its rows with the same name, so what is expected here matches what others
    /// refer to: the folder dawn and the file easy.chart give dawn-easy, with or without a path
    /// before the file.
    /// </summary>
    static string GetChartName(string song, string file) => $"{song}-{Path.GetFileNameWithoutExtension(file)}";

    /// <summary>Reports scores without a song.xml, and songs outside of songs/: the game would play neither.</summary>
    static void NameMissing(ContentSet content)
    {
        var songs = Path.Combine(content.Folder, "songs");
        // A template may be called song.xml, too.
        var templates = Path.Combine(content.Folder, "templates") + Path.DirectorySeparatorChar;
        foreach (var song in Directory.EnumerateFiles(content.Folder, "song.xml", SearchOption.AllDirectories)
            .Where(song => Path.GetDirectoryName(Path.GetDirectoryName(song)) != songs
                && !song.StartsWith(templates, StringComparison.Ordinal)))
            content.Add(new(song, 1, 1, "The game finds no song here: each has a folder of its own in songs/, as songs/NAME/song.xml"));
        // Enumerating a folder that doesn't exist would throw.
        if (!Directory.Exists(songs)) return;
        foreach (var missing in Directory.EnumerateDirectories(songs).Where(static song => File.Exists(Path.Combine(song, "score.txt")))
            .Select(static song => Path.Combine(song, "song.xml")).Where(static file => !File.Exists(file)))
            content.Add(new(missing, 1, 1, "There is no such file, so the game won't know this song", IsError: false));
    }

    /// <summary>
    /// Tells whether all attributes are there and not empty, and reports those that aren't.
    /// </summary>
    public static bool Has(ContentSet content, XElement element, params string[] attributes)
    {
        var missing = attributes.Where(name => string.IsNullOrEmpty((string?)element.Attribute(name))).ToList();
        // A mistyped attribute has been reported already.
        foreach (var name in missing.Where(name => !content.IsUnread(element, name)))
            content.Add(Finding.At(element, $"{element.Name} needs the attribute {name}"));
        // Counts the mistyped attributes, too: they aren't reported again, but the caller still
        // can't use the element.
        return missing.Count == 0;
    }

    /// <summary>
    /// Looks only at the first element with this name. The result is false even if the element's
    /// absence was reported elsewhere.
    /// </summary>
    static bool HasElement(ContentSet content, XElement song, string name, params string[] attributes)
    {
        if (song.Element(name) is { } element) return Has(content, element, attributes);
        if (!content.IsUnread(song, name))
            content.Add(Finding.At(song, $"{song.Name} needs an element {name}, with {string.Join(" and ", attributes)}"));
        return false;
    }

    /// <summary>
    /// Needs an element that passed the tests in Read. The song's row comes before its charts,
    /// which point to it, and the weights come last, since the gentleness is computed from the
    /// charts.
    /// </summary>
    static void ReadSong(ContentSet content, RecordReader reader, XElement element, string folder)
    {
        // Ids, labels, texts and asset names all derive from the folder's name, not from the id
        // attribute. If the two differ, that is reported, and reading goes on.
        var name = Path.GetFileName(folder);
        if ((string)element.Attribute("id")! is var id && id != name)
            content.Add(Finding.At(
                element.Attribute("id")!, $"The song is called {id}, and its folder {name}: its id must be the folder's name"));
        if (element.Element("Chart") is null && !content.IsUnread(element, "Chart"))
            content.Add(Finding.At(element, "Nobody could play this song: it needs an element Chart, with difficulty and file"));
        // Runs before any row is added, so a song whose bars can't be parsed leaves no rows
        // behind.
        CheckSegments(content, element);
        CheckLooks(content, element, folder);
        foreach (var music in SoundBank.SoundsOf(element).Where(music => !File.Exists(Path.Combine(folder, music))))
            content.Add(Finding.At(
                element.Element("Files")!, $"There is no file {music}, and the song stays silent{MadeBy("render", name)}", isError: false));

        var colours = element.Element("Colours")!;
        var first = Colour(colours, "first");
        var second = Colour(colours, "second");
        // A song in the folder dawn by "The Dawn!" gets the texts song-dawn and artist-the-dawn-,
        // the artist the-dawn- and the audio asset dawn/song.
        var song = new SongTemplate(content.Root)
        {
            id = Number(name),
            idLabel = name,
            BPM = (float)Values.Parse((string)element.Attribute("bpm")!, typeof(float)),
            LegalState = LegalState.Approved,
            SongContentState = SongContentState.Master,
            // The list of songs uses this id to recognise songs that are meant for players.
            BibleId = element.Attribute("availability") == null ? $"MST {name}" : "",
            BaseColor = first,
            DarkColor = second,
            TrackIntensityGlow = first,
            CheckpointOutlineColour = Reward,
            VFXColor = first,
            VFXAlternativeColor = second,
            ColorGradient = Blend(first, second),
            ColorGradientInGame = AtDusk(first, second),
            StreakConfig = Streak(first, second),
            WwiseSwitch = new() { switchId = SoundId.Of("song"), switchState = SoundId.Of(name) },
            SongTitleLoc_id = AddText(content, $"song-{name}", (string)element.Attribute("title")!),
            SongArtistLoc_id = AddText(
                content, $"artist-{Slug((string)element.Attribute("artist")!)}", (string)element.Attribute("artist")!),
            artist_id = Slug((string)element.Attribute("artist")!),
            CoverArtAsset_id = $"songs/{name}/cover",
            audioAsset_id = $"{name}/song",
        };
        Add(content, reader, song, name, element);
        content.Songs.Songs = [.. content.Songs.Songs, song];

        // The game uses this record to find a song's other charts.
        var meta = new SongMetaTemplate(content.Root) { id = song.id, idLabel = name };
        // The meta row can have the song's number, since ids need to be unique only within a
        // table.
        song.SongMeta_id = meta.id;
        Add(content, reader, meta, name, element);
        content.Songs.SongMetas = [.. content.Songs.SongMetas, meta];

        var genre = element.Attribute("genre")!;
        // The genres must have their labels by now, since the attribute is compared with these. It
        // has no @, so it goes through Refer, and Resolve fills in the id later.
        string[] genres = [.. content.Songs.SongTags.Select(content.LabelOf)];
        if (genres.Contains(genre.Value)) reader.Refer(genre, song, nameof(song.GenreTags));
        else if (!content.LacksFiles)
            content.Add(Finding.At(genre, $"There is no genre \"{genre.Value}\". There are {string.Join(", ", genres)}"));

        // Songs by the same artist share one row, which is found by the slug.
        if (content.Songs.GetSongArtistById(song.artist_id) is null)
            content.Songs.SongArtists = [.. content.Songs.SongArtists,
                new(content.Root) { id = song.artist_id, albumArtSuitableForLoadingScreen = true }];
        var assets = content.Get<AssetsConfig>();
        assets.assets = [.. assets.assets, new(content.Root) { id = song.audioAsset_id, name = song.audioAsset_id }];

        // A chart without difficulty or file is reported by Has and left out, and the others are
        // still read.
        foreach (var chart in element.Elements("Chart").Where(chart => Has(content, chart, "difficulty", "file")))
        {
            var file = Path.Combine(folder, (string)chart.Attribute("file")!);
            if (File.Exists(file))
            {
                ReadChart(content, reader, song, chart, file);
                continue;
            }
            var charts = Directory.GetFiles(folder, "*.chart").Select(static other => Path.GetFileName(other));
            // Suggest returns an empty text if no chart in the folder has a similar name. Then the
            // finding gives the command that makes the chart.
            var near = Typos.Suggest(Path.GetFileName(file), charts);
            content.Add(Finding.At(
                chart, $"There is no file {Path.GetFileName(file)}" + (near.Length > 0 ? near : MadeBy("chart", name))));
        }

        // The weights that the song's file gives for players' tastes, and how gentle the song is.
        song.weightingTags = [.. element.Elements(nameof(SongWeightingScore))
            .Select(weight => reader.Read(weight, typeof(SongWeightingScore))).OfType<SongWeightingScore>()];
        // Comes after the loop over the charts, since the gentleness is computed from their
        // variants. It is added to the weights from the file, and left out if there is no tag
        // labelled gentle.
        if (Array.Find(content.Songs.SongWeightingTags, static tag => tag.idLabel == "gentle") is { } gentle)
            song.weightingTags = [.. song.weightingTags, new(content.Root) { tag = gentle, weight3dp = GetGentleness3dp(content, song) }];
    }

    /// <summary>
    /// Begins with a full stop because it continues a finding's sentence.
    /// </summary>
    static string MadeBy(string command, string song) =>
        $". From the repository's root, this makes it: dotnet run -c Release --project tools/Composer {command} {song}";

    /// <summary>Checks that segments lie within the song: beyond its end there is nothing to hear.</summary>
    static void CheckSegments(ContentSet content, XElement song)
    {
        // Bars may be fractions. A segment may end exactly where the song ends: of 64 bars, 32 to
        // 64 is right, while 64 to 65 or 8 to 8 is reported.
        var end = Bar(song.Attribute("bars")!);
        foreach (var segment in song.Elements("Segment").Where(segment => Has(content, segment, "from", "to")))
        {
            var from = Bar(segment.Attribute("from")!);
            var to = Bar(segment.Attribute("to")!);
            if (from < 0 || to <= from || to > end)
                content.Add(Finding.At(segment,
                    $"The segment {(string?)segment.Attribute("name")} goes from bar {from} to {to}, and the song from 0 to {end}"));
        }

        static float Bar(XAttribute bar) => (float)Values.Parse(bar.Value, typeof(float));
    }

    /// <summary>
    /// Tests every attribute of Colours, not only first and second. A song without a cover
    /// attribute passes, but one that names a cover must call it cover, with any extension, and
    /// have the file.
    /// </summary>
    static void CheckLooks(ContentSet content, XElement song, string folder)
    {
        foreach (var colour in song.Elements("Colours").Attributes().Where(static colour => !Color.TryParse(colour.Value, out _)))
            content.Add(Finding.At(colour, $"\"{colour.Value}\" is no colour: write it as #FF6B5E"));
        // The game looks for the cover under this name.
        if (song.Element("Files")?.Attribute("cover") is { } cover
            && (Path.GetFileNameWithoutExtension(cover.Value) != "cover" || !File.Exists(Path.Combine(folder, cover.Value))))
            content.Add(Finding.At(cover, "The cover is called cover.svg, and lies beside song.xml"));
    }

    /// <summary>
    /// Returns how gentle a song is: from 1000 if its fullest chart has two notes a second, for beginners, to 0 if it has five.
    /// </summary>
    static int GetGentleness3dp(ContentSet content, SongTemplate song)
    {
        // Reaches the notes through the variant's reference to its chart, so ReadChart must have
        // added both.
        var fullest = content.Songs.BeatmapVariants.Where(variant => variant.Song == song)
            .Select(static variant => variant.InteractionsReference!.InteractionData).MaxBy(static notes => notes.Length);
        // Without charts, fullest is null, and a single note spans no time from which to count
        // notes a second.
        if (fullest is not { Length: > 1 }) return 0;
        // At 120 beats a minute, 240 beats from first to last note take 120 seconds. With 420
        // notes that is 3.5 a second, and 1000 * (5 - 3.5) / 3 gives 500.
        var seconds = (fullest[^1].GetStartBeatIndex() - fullest[0].GetStartBeatIndex()) * 60 / song.BPM;
        return (int)Math.Clamp(1000 * (5 - fullest.Length / seconds) / 3, 0, 1000);
    }

    /// <summary>
    /// Reports what is wrong with a chart and adds its three rows: the notes, the variant and the
    /// beatmap. Faults in the notes don't keep the rows from being added.
    /// </summary>
    static void ReadChart(ContentSet content, RecordReader reader, SongTemplate song, XElement element, string file)
    {
        var name = GetChartName(song.idLabel, file);
        var faults = new MidiBuildResult();
        // The file is read as text, whatever the name of the class suggests.
        var built = new CreateBeatmapFromMidi(content.Game, content.Songs).Create(File.ReadAllText(file), faults);
        foreach (var fault in (faults.Errors ?? []).Concat(PlayableChart.GetFaults(built.Interactions, built.Tempo, Lanes)))
            content.Add(new(file, faults.Line, 1, fault));
        // These are warnings, so they don't make the baker fail.
        foreach (var warning in PlayableChart.GetEarlySwipes(built.Interactions, built.Tempo))
            content.Add(new(file, 1, 1, warning, IsError: false));
        // Reported once for all charts of a song.
        var tempo = Finding.At(element.Parent!.Attribute("bpm")!,
            $"The charts run at {built.Tempo} beats a minute, and the song is said to run at {song.BPM}");
        // The tempos must be exactly equal. A chart that had errors while it was read isn't
        // compared. The text contains the chart's tempo, so charts with different wrong tempos get
        // a finding each.
        if (built.Tempo != song.BPM && faults.Success && !content.Findings.Contains(tempo)) content.Add(tempo);
        if (built.TimeSignature != Metre.Read((string?)element.Parent!.Attribute("metre")).WholeBeats)
            content.Add(new(file, 1, 1, $"The chart counts bars of {built.TimeSignature} beats, which isn't the song's metre"));

        var chart = built.Interactions;
        // Notes, variant and beatmap share this number, each in its own table. If two names hash
        // to the same number, or one to 0, AddRow reports it.
        chart.id = Number(name);
        chart.idLabel = name;
        // Each chart sets this, so the last one decides. A chart that disagrees with the song's
        // metre was reported above.
        song.TimeSignature = built.TimeSignature;
        // Without a version attribute the version is 1. One that can't be parsed throws here,
        // before any of this chart's rows is added.
        var variant = new BeatmapVariant(content.Root)
        {
            id = chart.id,
            idLabel = name,
            Song = song,
            MaxNumLanes = Lanes,
            IsComplete = true,
            InteractionsReference_id = chart.id,
            NumStars = chart.Stars.Length,
            BeatmapType = built.BeatmapVariantType,
            Version = element.Attribute("version") is { } version ? (int)Values.Parse(version.Value, typeof(int)) : 1,
        };
        // Players win deluxe charts by playing the song's other charts well.
        var isDeluxe = built.BeatmapVariantType == BeatmapVariantType.Promode;
        var availability = isDeluxe ? BeatmapAvailability.OutsideCampaign : BeatmapAvailability.InCampaign;
        // The song's attribute overrides the choice for all its charts, deluxe ones included. In
        // ReadSong, the same attribute leaves BibleId empty.
        if (element.Parent!.Attribute("availability") is { } other)
            availability = (BeatmapAvailability)Values.Parse(other.Value, typeof(BeatmapAvailability));
        var beatmap = new BeatmapTemplate(content.Root)
        {
            id = chart.id, idLabel = name, availability = availability, Song = song, BeatmapVariantReference = variant,
        };
        Add(content, reader, chart, name, element);
        Add(content, reader, variant, name, element);
        Add(content, reader, beatmap, name, element);
        // The attribute names a row without the @. Resolve looks it up and stores its id in the
        // variant.
        reader.Refer(element.Attribute("difficulty")!, variant, nameof(variant.Difficulty));
        content.Get<BeatmapsConfig>().beatmapInteractions = [.. content.Get<BeatmapsConfig>().beatmapInteractions, chart];
        content.Songs.BeatmapVariants = [.. content.Songs.BeatmapVariants, variant];
        content.Songs.Beatmaps = [.. content.Songs.Beatmaps, beatmap];
    }

    /// <summary>
    /// The row must have its id already, and its label is set before AddRow, which reports a
    /// numbered row that has none. The row is registered under its own class, so only fields of
    /// exactly this type can refer to it.
    /// </summary>
    static void Add(ContentSet content, RecordReader reader, ProtoItem row, string label, XElement place)
    {
        content.Locate(row, place);
        content.SetLabel(row, label);
        reader.AddRow(row.GetType(), row);
    }

    /// <summary>Adds a name that is the same in every language, and returns its id.</summary>
    static string AddText(ContentSet content, string id, string text)
    {
        // The first text under an id stays: if two songs spell an artist as "The Dawn" and "the
        // dawn", both show the spelling that was read first.
        if (content.Texts.GetTranslationById(id) is null)
        {
            // The fallback language gets the text even if the configuration doesn't list it, and
            // Distinct keeps it from coming twice if it does.
            var languages = content.Texts.languages.Select(static language => language.id)
                .Append(LangTranslator.FallbackLanguage).Distinct();
            content.Texts.translations = [.. content.Texts.translations, new(content.Root)
            {
                id = id, translations = [.. languages.Select(language => new LangStrings(content.Root) { key = language, value = text })],
            }];
        }
        return id;
    }

    /// <summary>Returns the row id for a name. It has at most 28 bits, so that it takes only four bytes in a save.</summary>
    static uint Number(string name) => (uint)StableHash.Of(name) & 0xFFFFFFF;

    /// <summary>
    /// Each sign other than a letter or digit becomes a hyphen of its own: "A &amp; B" gives a---b.
    /// Names that differ only in such signs, such as "A+B" and "A B", give the same slug and so
    /// share an artist.
    /// </summary>
    static string Slug(string text) => string.Concat(text.ToLowerInvariant().Select(letter => char.IsLetterOrDigit(letter) ? letter : '-'));

    /// <summary>
    /// The rows hold colours without the #, as Text writes them, too.
    /// </summary>
    static string Colour(XElement colours, string name) => ((string)colours.Attribute(name)!).TrimStart('#');

    /// <summary>
    /// Goes evenly from one colour to the other and is opaque throughout.
    /// </summary>
    static GradientTO Blend(string from, string to) => new()
    {
        ColorKeys = [new() { Color = from, Time = 0 }, new() { Color = to, Time = 1 }],
        AlphaKeys = [new() { Alpha = 1, Time = 0 }, new() { Alpha = 1, Time = 1 }],
    };

    /// <summary>
    /// Creates a gradient like an evening sky, tinted with the song's two colours. If these are opposites, a gradient from one to the other
    /// would be grey in the middle.
    /// </summary>
    static GradientTO AtDusk(string rim, string middle)
    {
        Color.TryParse(rim, out var bright);
        Color.TryParse(middle, out var dark);
        // The gradient starts with a dark violet that is moved 18 percent towards the song's
        // second colour, and ends halfway between a lighter violet and the first.
        return Blend(Text(Color.Lerp(Color.FromRgba(0x1B1040FF), dark, 0.18f)), Text(Color.Lerp(Color.FromRgba(0x4A2288FF), bright, 0.5f)));
    }

    /// <summary>
    /// Returns the colours for all milestones of the streak: from the song's second colour to its first, and on to white.
    /// </summary>
    static SongStreakColorTemplate[] Streak(string first, string second)
    {
        Color.TryParse(first, out var bright);
        Color.TryParse(second, out var dark);
        // The five stages are the second colour, the middle between both, the first colour, and
        // the first moved 30 and 60 percent towards white. Bars, scores and the interface use
        // still lighter shades of the stage, while WhizzbangColor is the first colour at every
        // stage.
        return [.. new[] { dark, Color.Lerp(dark, bright, 0.5f), bright, Color.Lerp(bright, Color.White, 0.3f), Color.Lerp(
            bright, Color.White, 0.6f) }.Select(stage => new SongStreakColorTemplate
        {
            GlowColor = Text(stage), PerfectBarColor = Text(Color.Lerp(stage, Color.White, 0.7f)), VFXColor = Text(stage),
            WhizzbangColor = ColourUtils.ToInt(bright), SpeakerConeColor = ColourUtils.ToInt(stage),
            ScoreColor = ColourUtils.ToInt(Color.Lerp(stage, Color.White, 0.8f)),
            UIStageColor = ColourUtils.ToInt(Color.Lerp(stage, Color.White, 0.45f)),
        })];
    }

    /// <summary>
    /// The shift drops the alpha in the lowest eight bits, and X6 keeps leading zeros: 0x000A5EFF
    /// becomes 000A5E.
    /// </summary>
    static string Text(Color colour) => (ColourUtils.ToUint(colour) >> 8).ToString("X6", CultureInfo.InvariantCulture);
}
