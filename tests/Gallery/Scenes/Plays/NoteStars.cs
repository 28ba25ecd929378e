using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Checkpoints on a tap and on a hold, collected on time.</summary>
public sealed class NoteStars : GalleryScene
{
    PlayStage stage = null!;

    public override float Duration => 1.6f;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load([Chart.Tap(5, 1), Chart.Tap(5.5f, 2), Chart.Hold(6, 7.5f, 3), Chart.Tap(7, 1), Chart.Tap(7.5f, 2)], [5.5f, 6]);
    }

    public override void Update(float time) => stage.Play(2.3 + time);
}
