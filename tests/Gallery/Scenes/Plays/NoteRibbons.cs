using Gallery.Play;

namespace Gallery.Scenes.Plays;

/// <summary>Long notes that change lanes, with a finger that follows them.</summary>
public class NoteRibbons : GalleryScene
{
    PlayStage stage = null!;

    public override float Duration => 3;

    protected virtual InteractionData[] Notes =>
    [
        Chart.Tap(5, 3), Chart.SwitchHold(FlickDirection.None, (5, 1), (6, 1), (7, 2), (8, 3), (9, 3)),
        Chart.SwitchHold(FlickDirection.Left, (9.5f, 3), (10, 3), (10.5f, 2), (11, 1)), Chart.Tap(9.5f, 1),
    ];

    public override void Build()
    {
        stage = new(PlayStage.AddCamera());
        stage.Load(Notes);
    }

    public override void Update(float time) => stage.Play(2.2 + time);
}

/// <summary>Ribbons that bend just before they end, as many do in real charts.</summary>
public sealed class NoteRibbonsTight : NoteRibbons
{
    protected override InteractionData[] Notes =>
    [
        Chart.SwitchHold(FlickDirection.None, (5, 1), (5.625f, 1), (6.125f, 2), (6.5f, 2)),
        Chart.SwitchHold(FlickDirection.None, (7, 1), (7.5f, 1), (8.125f, 2), (8.5f, 2)),
        Chart.SwitchHold(FlickDirection.None, (9, 1), (9.125f, 1), (10.125f, 3), (10.5f, 3)),
        Chart.SwitchHold(FlickDirection.Left, (11.25f, 3), (11.5f, 3), (12, 2), (12.5f, 2)),
    ];
}
