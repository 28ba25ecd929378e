namespace Kestrine.Play.NoteVisuals;

/// <summary>The running event's icon, on notes that count for it.</summary>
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

    /// <summary>Tries to get the icon again: a slow server may send it only after the tiles were made.</summary>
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
