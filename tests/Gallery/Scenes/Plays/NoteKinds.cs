/*
 * Loads a chart of taps, swipes and holds, and plays it on the stage at the scene's time plus a
 * fixed offset.
 */
using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Every kind of note, played perfectly.</summary>
public sealed class NoteKinds : GalleryScene
{
    /// <summary>
    /// Song time at which the scene begins; with a duration of 3 it runs from 2.2 to 5.2.
    /// </summary>
    const double Start = 2.2;

    PlayStage stage = null!;

    public override float Duration => 3;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load(
            Chart.Tap(5, 1), Chart.Tap(5.5f, 2), Chart.Tap(6, 3, FlickDirection.Up),
            Chart.Hold(6.5f, 8.5f, 1), Chart.Tap(6.5f, 2, FlickDirection.Right), Chart.Hold(7, 8.5f, 3, FlickDirection.LeftUp),
            Chart.Tap(7.5f, 2), Chart.Tap(9, 2, FlickDirection.Left), Chart.Tap(9.5f, 1), Chart.Tap(9.5f, 3));
    }

    public override void Update(float time)
    {
        var now = Start + time;
        stage.Play(now);
    }
}
