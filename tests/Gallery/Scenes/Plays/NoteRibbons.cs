using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Holds that change lanes, with a finger that follows them.</summary>
public sealed class NoteRibbons : GalleryScene
{
    PlayStage _stage = null!;

    public override float Duration => 3;

    public override void Build()
    {
        _stage = new(PlayStage.AddCamera());
        _stage.Load(
            Chart.Tap(5, 3), Chart.SwitchHold(FlickDirection.None, (5, 1), (6, 1), (7, 2), (8, 3), (9, 3)),
            Chart.SwitchHold(FlickDirection.Left, (9.5f, 3), (10, 3), (10.5f, 2), (11, 1)), Chart.Tap(9.5f, 1));
    }

    public override void Update(float time) => _stage.Play(2.2 + time);
}
