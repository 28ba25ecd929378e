namespace Kestrine.Play.NoteVisuals;

/// <summary>The icon of the current event, on notes that count towards it.</summary>
public sealed class InteractionTotaliserEventTile3DBendy : CollectableVisual
{
    [Authored] RhythmGameSpriteElement iconSpriteElement = null!;

    [Inject] readonly TileIconFactory tileIconFactory = null!;

    bool hasIcon;

    protected override RhythmGameSpriteElement? Icon => iconSpriteElement;

    public override void Setup()
    {
        base.Setup();
        TakeIcon();
    }

    /// <summary>Requests the icon again, since a slow server may send it only after the tiles were created.</summary>
    public override void SetupForInteraction(InteractionVisual interactionVisual)
    {
        if (!hasIcon) TakeIcon();
        base.SetupForInteraction(interactionVisual);
    }

    void TakeIcon()
    {
        hasIcon = tileIconFactory.IsTileIconLoaded;
        if (hasIcon) iconSpriteElement.SetSprite(tileIconFactory.GetTileIconSprite());
        Initialise(iconSpriteElement);
    }
}
