using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Notes with swipes in all directions. Each note is on the side to which its arrow points.</summary>
public sealed class NoteArrows : GalleryScene
{
    PlayStage stage = null!;

    public override float Duration => 0;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load(
            Chart.Tap(5, 1, FlickDirection.LeftDown), Chart.Tap(5, 2, FlickDirection.Down), Chart.Tap(5, 3, FlickDirection.RightDown),
            Chart.Tap(6, 1, FlickDirection.Left), Chart.Tap(6, 2), Chart.Tap(6, 3, FlickDirection.Right),
            Chart.Tap(7, 1, FlickDirection.LeftUp), Chart.Tap(7, 2, FlickDirection.Up), Chart.Tap(7, 3, FlickDirection.RightUp));
    }

    public override void Update(float time) => stage.Show(2.5);
}
