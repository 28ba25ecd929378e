/*
 * Shows a new judgement twice a second, with milestone, reduction and stage messages at chosen
 * counts. The fixture gets two extra bindings before the feedback is added, and the feedback is
 * set up in the first Update after a frame has passed.
 */
using Kestrine.Rules.Play;

namespace Gallery.Scenes.Plays;

/// <summary>The words that tell how well a note was hit, one after another, while a streak grows and breaks.</summary>
public sealed class Judgements : GalleryScene
{
    static readonly ScoreType[] Types = [ScoreType.APLUS, ScoreType.A, ScoreType.B, ScoreType.C, ScoreType.Miss];

    PlayScreensFixture play = null!;
    RhythmGameAccuracyFeedback feedback = null!;
    int shown = -1;

    public override float Duration => 4;

    public override void Build()
    {
        play = new(install: container =>
        {
            container.Bind<CacheScoreTypeNames>().Lazy();
            container.Bind<RhythmGameColours>().Lazy();
        });
        play.AddStage();
        feedback = play.Add<RhythmGameAccuracyFeedback>("screens/play/rhythm_game_accuracy_feedback_ui");
    }

    public override void Update(float time)
    {
        if (shown < 0)
        {
            if (Time.FrameCount > 0) feedback.Setup();
        }
        // The 0.12 s lead brings the changes to 0.38 s, 0.88 s and so on. Count 4, at 1.88 s, is
        // the Miss, together with the streak reduction below.
        var now = (int)((time + 0.12f) / 0.5f);
        if (now == shown || Time.FrameCount < 1) return;
        shown = now;
        feedback.ShowFeedback(Types[now % Types.Length], ScoreTypeTiming.Early);
        var colours = play.Get<GameSongStreakColorData>();
        if (now == 1) feedback.ShowStreakMilestone(colours.GetStreakColorData(0), 10);
        if (now == 4) feedback.ShowStreakReduction(colours.GetStreakColorData(0));
        if (now == 6) feedback.ShowStageComplete(0, 2000);
    }
}
