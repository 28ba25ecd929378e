using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>
/// Notes in quick succession, each of which overlaps the end of the previous one. Those on the left are hit, those in the middle pass by,
/// and those on the right are missed.
/// </summary>
public sealed class NotesInARow : GalleryScene
{
    const double Start = 2.1;

    readonly HashSet<Interaction> begun = [];
    PlayStage stage = null!;

    public override float Duration => 2.1f;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load([.. Enumerable.Range(1, 3).SelectMany(static lane => (InteractionData[])
        [
            Chart.Tap(4.5f, lane), Chart.Hold(5, 6, lane), Chart.Tap(6.25f, lane), Chart.Tap(6.5f, lane), Chart.Hold(6.75f, 7.5f, lane),
            Chart.Hold(7.75f, 8.5f, lane, FlickDirection.Up), Chart.Tap(9, lane, FlickDirection.Left), Chart.Tap(9.25f, lane),
        ])]);
    }

    public override void Update(float time)
    {
        var now = Start + time;
        stage.Get<GameInteractionController>().TickLogic(now);
        stage.Show(now);
        foreach (var note in stage.Notes)
        {
            if (note.LogicComplete || now < note.Info.StartExecuteTime || !begun.Add(note)) continue;
            if (note.Info.FirstLaneIndex == 0) note.OnTouchStart(new TouchInput(note.Info.Id), now, note.Info.StartExecuteTime);
            if (note.Info.FirstLaneIndex != 2) continue;
            note.LeaveOut();
            note.InteractionHasSoftFailed(now);
        }
    }
}
