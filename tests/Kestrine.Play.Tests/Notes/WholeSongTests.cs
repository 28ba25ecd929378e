/*
 * Plays whole charts from the game's song list, once perfectly and once without touching anything.
 * A PerfectPlayer supplies the touches and ticks for the perfect play, and its result must match
 * the score that the chart predicts for itself. The other test ticks the logic alone.
 */
namespace Kestrine.Play.Tests.Notes;

public sealed class WholeSongTests : PlayTest
{
    [Fact]
    public void Playing_every_chart_perfectly_gives_the_predicted_score()
    {
        Assert.NotEmpty(Songs.Beatmaps);
        foreach (var beatmap in Songs.Beatmaps)
        {
            Load(beatmap);
            new PerfectPlayer(Notes, OnLane).PlayAll();
            Assert.All(Notes.Interactions, note => Assert.True(note.LogicComplete));
            Assert.DoesNotContain(Recorder.Names, name => name.Contains("Failed"));
            // The label is on both sides so that a failure names the chart.
            Assert.Equal((beatmap.idLabel, beatmap.GetMaxScore()), (beatmap.idLabel, Scoring.InteractionScore));
            Assert.Equal(beatmap.GetNumStars(), Scoring.StageCount);
            Assert.Empty(Recorder.Visible);
            var score = Get<GradingSystem>().CalculateBeatmapScore(
                Scoring.InteractionScore, Scoring.StageScore, Scoring.AbsoluteMaxScoreForStages, beatmap);
            Assert.Equal(
                (1.0, GradingSystem.GetAbsoluteMaxScoreForDifficulty(Config, beatmap.GetDifficulty())),
                (score.normalizedScore, score.absoluteScore));
        }
    }

    [Fact]
    public void A_play_without_touches_misses_every_note_once_and_has_a_score_of_0()
    {
        Load(Songs.Beatmaps[0]);
        // Steps of 0.25 s suffice, since misses don't depend on the frame rate. The extra 2 s let
        // the last note's time window run out.
        for (double time = 0; time < Notes.LatestTimeReleventToInteractions + 2; time += 0.25) Notes.TickLogic(time);
        Assert.Equal(0, Scoring.TotalScore);
        Assert.All(Notes.Interactions, note => Assert.True(note.LogicComplete));
        // Together with the check above, the equal count shows that no note is missed twice.
        Assert.Equal(Notes.InteractionCount, Recorder.Names.Count(static name => name is "StartMissed" or "Failed"));
    }
}
