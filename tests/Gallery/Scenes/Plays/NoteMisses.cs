/*
 * Lets notes run past their start without playing them, and fails them by hand. Update ticks the
 * visuals and then marks the notes that are overdue.
 */
using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Every kind of note is missed during a long streak. The last one blinks.</summary>
public sealed class NoteMisses : GalleryScene
{
    /// <summary>
    /// Notes already failed, so that a note fails once.
    /// </summary>
    readonly HashSet<Interaction> failed = [];
    PlayStage stage = null!;

    public override float Duration => 2.1f;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load(Chart.Tap(5, 1), Chart.Tap(5.2f, 2, FlickDirection.RightUp), Chart.Hold(5.2f, 6.4f, 3),
            Chart.SwitchHold(FlickDirection.Right, (5.9f, 2), (6.3f, 2), (6.7f, 2)), Chart.Hold(6, 7.2f, 1, FlickDirection.Left),
            Chart.SwitchHold(FlickDirection.None, (7.4f, 2), (7.8f, 2), (8.2f, 3), (8.6f, 3)), Chart.Tap(8, 1));
        stage.SetStreak(4, instant: true);
    }

    public override void Update(float time)
    {
        var now = 2.3 + time;
        foreach (var note in stage.Notes)
        {
            // A failed note is ticked only as long as it still has a visual.
            if (!failed.Contains(note) || note.HasVisual) note.TickVisual(now);
            // Add both records the note and tells whether it is new. A note that starts at 2.5
            // fails from 2.75 on.
            if (now < note.Info.StartExecuteTime + 0.25 || !failed.Add(note)) continue;
            if (note is SwitchHoldInteraction) note.Visual!.HighlightMissed();
            else note.InteractionHasSoftFailed(now);
        }
    }
}
