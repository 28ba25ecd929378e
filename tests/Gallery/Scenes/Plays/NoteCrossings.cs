using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Two ribbons that cross each other. The one that begins first is on top.</summary>
public sealed class NoteCrossings : GalleryScene
{
    PlayStage stage = null!;

    public override float Duration => 1.5f;

    public override void Build()
    {
        stage = new(PlayStage.AddCamera()) { IsDeluxe = true };
        stage.Load(
            Chart.SwitchHold(FlickDirection.None, (5, 1), (5.5f, 1), (6.5f, 3), (7.5f, 3)),
            Chart.SwitchHold(FlickDirection.RightUp, (5.25f, 3), (5.5f, 3), (6.5f, 1), (7.5f, 1)),
            // A very late note makes the chart as long as a whole song's.
            Chart.Tap(320, 2));
    }

    public override void Update(float time) => stage.Play(2.3 + time);
}
