namespace Kestrine.Game.Play.Visuals;

/// <summary>An event's picture on a tile that counts for the event.</summary>
public sealed class InteractionTotaliserEventTile3DBendy : CollectableVisual
{
    [Inject] readonly TileIconFactory tileIconFactory = null!;

    [Authored] RhythmGameSpriteElement iconSpriteElement = null!;

    protected override RhythmGameSpriteElement Icon => iconSpriteElement;

    public override void Setup()
    {
        base.Setup();
        iconSpriteElement.SetSprite(tileIconFactory.GetTileIconSprite());
        Initialise(iconSpriteElement);
    }
}
