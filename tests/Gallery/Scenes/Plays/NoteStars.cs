using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Checkpoints on a tap and on a hold, collected on time.</summary>
public sealed class NoteStars : GalleryScene
{
    PlayStage _stage = null!;

    public override float Duration => 1.6f;

    public override void Build()
    {
        _stage = new(PlayStage.AddCamera());
        _stage.Load([Chart.Tap(5, 1), Chart.Tap(5.5f, 2), Chart.Hold(6, 7.5f, 3), Chart.Tap(7, 1), Chart.Tap(7.5f, 2)], [5.5f, 6]);
    }

    public override void Update(float time) => _stage.Play(2.3 + time);
}
