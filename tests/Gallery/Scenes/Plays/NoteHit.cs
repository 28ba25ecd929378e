/*
 * Plays a small chart up to 2.45 s while building, and Update carries on from there for a quarter
 * of a second.
 */
using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Notes in the first 0.2 seconds after a touch.</summary>
public sealed class NoteHit : GalleryScene
{
    PlayStage stage = null!;

    public override float Duration => 0.25f;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load(
            Chart.Tap(5, 1), Chart.Hold(4, 5, 2), Chart.Tap(5, 3, FlickDirection.Right), Chart.Tap(6.1f, 1), Chart.Hold(6, 7, 3),
            Chart.Tap(7, 2));
        // About 33 steps of 1/60 s take the stage through the time before the scene.
        for (var time = 1.9; time < 2.45; time += 1 / 60.0) stage.Play(time);
    }

    public override void Update(float time) => stage.Play(2.45 + time);
}
