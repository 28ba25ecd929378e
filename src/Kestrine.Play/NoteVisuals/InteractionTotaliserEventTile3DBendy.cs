namespace Kestrine.Play.NoteVisuals;

/// <summary>The running event's icon, on notes that count for it.</summary>
public sealed class InteractionTotaliserEventTile3DBendy : CollectableVisual
{
    [Authored] RhythmGameSpriteElement iconSpriteElement = null!;

    [Inject] readonly TileIconFactory tileIconFactory = null!;

    protected override RhythmGameSpriteElement? Icon => iconSpriteElement;

    public override void Setup()
    {
        base.Setup();
        iconSpriteElement.SetSprite(tileIconFactory.GetTileIconSprite());
        Initialise(iconSpriteElement);
    }
}
