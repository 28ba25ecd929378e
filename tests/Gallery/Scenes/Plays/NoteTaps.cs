using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Taps come down the track. Those on the left are hit, those in the middle pass by, and those on the right are missed.</summary>
public sealed class NoteTaps : GalleryScene
{
    const double Start = 2.35;

    readonly HashSet<Interaction> failed = [];
    PlayStage stage = null!;

    public override float Duration => 0.7f;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load([.. Enumerable.Range(0, 12).Select(i => Chart.Tap(5 + i * 0.5f, i % 3 + 1))]);
        stage.SetStreak(3, instant: true);
    }

    public override void Update(float time)
    {
        var now = Start + time;
        stage.Show(now);
        foreach (var note in stage.Notes)
        {
            if (note.LogicComplete || now < note.Info.StartExecuteTime) continue;
            if (note.Info.FirstLaneIndex == 0) note.OnTouchStart(new TouchInput(1), now, now);
            if (note.Info.FirstLaneIndex == 2 && now > note.Info.StartExecuteTime + 0.1 && failed.Add(note))
                note.InteractionHasSoftFailed(now);
        }
    }
}
