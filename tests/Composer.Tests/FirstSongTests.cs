/*
 * Checks the shipped content itself, so a change to songs, scores or weights can fail these tests
 * without any change in code. FindSongs locates the content folder for both. One test runs the
 * questionnaire's taste answers through the game's own beatmap weighting and examines the song
 * that comes first; the other reads each song's score and compares it with the song's folder.
 */
using Composer.Scores;
using Kestrine.Baker;
using Kestrine.Model.Songs;
using Kestrine.Rules.Songs;

namespace Composer.Tests;

public sealed class FirstSongTests
{
    /// <summary>
    /// Whatever kinds of music new players choose in the questionnaire, their first song is of such a kind, has drums and a fast beat, and
    /// soon brings its first note.
    /// </summary>
    [Fact]
    public void A_new_players_first_song_is_lively_and_matches_the_chosen_taste()
    {
        const double SlowestBeat = 95, LongestWait = 3.5; // beats a minute, seconds
        var songs = FindSongs();
        var content = ContentBaker.Load(Path.Combine(songs, ".."));
        var answers = content.Game.QuestionnaireQuestions.Single(static question => question.idLabel == "taste").answers;
        BeatmapTemplate[] campaign = [.. TesselModelGameConfigExtensions.GetAllBeatmapsInGameEnumerable(content.Game, content.Songs)
            .Where(static beatmap => beatmap.availability == BeatmapAvailability.InCampaign)];
        BeatmapWeightingProcessor processor = new(content.Game);
        // Each bit of ticked stands for one answer, so three answers give eight rounds: 5 (binary
        // 101) ticks the first and third, and 0 ticks none.
        for (var ticked = 0; ticked < 1 << answers.Length; ticked++)
        {
            SongWeightingScore[] taste = [.. answers.Where((_, i) => (ticked >> i & 1) == 1)
                .SelectMany(static answer => answer.weightingTagModifiers)
                .Select(modifier => new SongWeightingScore(content.Root) { tag = modifier.tag, weight3dp = modifier.values3dp[0] })];
            var profile = BeatmapWeightingProcessor.CreateWeightingProfile(content.Game, taste, null, "");
            // The profile is built afresh for each combination, and only the top-ranked beatmap
            // counts as the first song.
            var first = processor.FindAllBeatmapsOrdered(campaign, profile)[0].Song!;

            // Serves as the failure message, to show which combination of tastes led to which
            // song.
            var name = $"{string.Join(" + ", taste.Select(static score => score.tag!.idLabel))}: {first.idLabel}";
            var score = ScoreReader.Read(Path.Combine(songs, first.idLabel, "score.txt"));
            Assert.True(score.Notes["kick"].Count > 0 && score.Notes["snare"].Count > 0, name);
            Assert.True(first.BPM >= SlowestBeat, name);
            // Single also demands that the song has exactly one campaign beatmap whose label ends
            // in "-easy"; none or several would throw.
            var easy = campaign.Single(beatmap => beatmap.Song == first && beatmap.idLabel.EndsWith("-easy"));
            // Converts beats to seconds: a first interaction at beat 4 and 120 BPM comes after 4 *
            // 60 / 120 = 2 s.
            var touch = easy.BeatmapVariantReference!.InteractionsReference!.InteractionData[0].GetStartBeatIndex() * 60 / first.BPM;
            Assert.True(touch <= LongestWait, $"{name} waits for {touch:0.0} s");
            // The song's own weights, or those of its genre, must contain a chosen taste.
            var kinds = first.weightingTags.Concat(content.Game.SongGenres.Where(genre => first.GenreTags.Contains(genre.GenreTag))
                .SelectMany(static genre => genre.weightingTags)).Select(static score => score.tag_id);
            // With no answer ticked there is no taste to match, so that round passes here but
            // still has to meet the checks above.
            Assert.True(taste.Length == 0 || taste.Any(score => kinds.Contains(score.tag_id)), name);
        }
    }

    [Fact]
    public void Every_score_can_be_read_and_agrees_with_its_song_xml()
    {
        foreach (var song in Directory.GetDirectories(FindSongs()))
            SongSheet.Check(song, ScoreReader.Read(Path.Combine(song, "score.txt")));
        Assert.NotEmpty(ScoreReader.ReadPieces(Path.Combine(FindSongs(), "..", "sounds", "score.txt")));
    }

    static string FindSongs()
    {
        // Climbs from the test's output folder until a parent contains content/songs. If none
        // does, the folder becomes null above the root and Path.Combine throws, so the loop can't
        // run forever.
        var folder = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(folder, "content", "songs"))) folder = Path.GetDirectoryName(folder)!;
        return Path.Combine(folder, "content", "songs");
    }
}
