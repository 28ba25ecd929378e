/*
 * Shows one of three flag icons on a checkpoint's tile and plays a sound when it is collected.
 * Setup prepares all three sprites once. Each SetupForInteraction hides them, picks a size from
 * the tile's proportions and hands the result to the base class through Icon, which is null if no
 * size applies.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>A checkpoint's flag. Its size depends on its tile.</summary>
public sealed class InteractionCollectableVisual3DBendy : CollectableVisual
{
    [Authored] RhythmGameSpriteElement largeIconSpriteElement = null!;
    [Authored] RhythmGameSpriteElement mediumIconSpriteElement = null!;
    [Authored] RhythmGameSpriteElement smallIconSpriteElement = null!;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject(Optional = true)] readonly InteractionSoundPlayer? interactionSoundPlayer = null;

    RhythmGameSpriteElement? activeIconSpriteElement;

    protected override RhythmGameSpriteElement? Icon => activeIconSpriteElement;

    public override void Setup()
    {
        base.Setup();
        Initialise(largeIconSpriteElement);
        Initialise(mediumIconSpriteElement);
        Initialise(smallIconSpriteElement);
    }

    public override void SetupForInteraction(InteractionVisual interactionVisual)
    {
        // All sizes are hidden first, because the object may still show the one chosen for its
        // previous note.
        smallIconSpriteElement.Object.Active = false;
        mediumIconSpriteElement.Object.Active = false;
        largeIconSpriteElement.Object.Active = false;
        activeIconSpriteElement = ChooseSize(interactionVisual) switch
        {
            CheckpointSize.Large => largeIconSpriteElement,
            CheckpointSize.Medium => mediumIconSpriteElement,
            CheckpointSize.Small => smallIconSpriteElement,
            _ => null,
        };
        // Runs after the choice, so that Icon already returns the sprite for this note.
        base.SetupForInteraction(interactionVisual);
    }

    /// <summary>
    /// Chooses the flag's size for the tile's proportions. The configuration lists the sizes from those for wide tiles to those for long
    /// ones, and the last one that fits is chosen.
    /// </summary>
    CheckpointSize? ChooseSize(InteractionVisual visual)
    {
        if (visual.Interaction is not { IsCheckpoint: true } interaction) return null;
        var aspect = visual.MainVisualLaneWidthScale * interaction.VisualWidth / interaction.VisualHeight;
        CheckpointSize? chosen = null;
        // The loop relies on limits that decrease. With limits 3, 1.5 and 0.8, an aspect of 1
        // passes the first two and stops at the third, so the second size is chosen. An aspect of
        // 4 fails at once, and the result is null.
        foreach (var size in gameConfig.GameModeTemplates.CheckpointSizes)
        {
            if (aspect > size.MaxAspectRatio) break;
            chosen = size.CheckpointSize;
        }
        return chosen;
    }

    public override void ShowCollection(double songTime, int starIndex)
    {
        interactionSoundPlayer?.PlayStarSound();
        base.ShowCollection(songTime, starIndex);
    }
}
