namespace Kestrine.Play.Lanes;

/// <summary>Stands in the play's scene: the camera that sees track and notes, and the colours of misses.</summary>
public sealed class RhythmGameAsset : Component
{
    /// <summary>Layers that a play can be drawn without, to measure what each of them costs.</summary>
    public const int BackgroundLayer = 1, CharactersLayer = 2, NotesLayer = 3;

    [Authored] Camera? interactionCamera = null;
    [Authored] Color laneFeedbackHitBeforeInteractionColor = new(1, 0.89f, 0, 0.4f);
    [Authored] Color laneFeedbackMissedInteractionColor = new(0.97f, 0.36f, 0.38f, 0.7f);
    [Authored] Color interactionMissedLaneFeedbackColor = new(0.97f, 0.36f, 0.38f, 0.7f);
    [Authored] Color interactionMissedColor = new(0.97f, 0.36f, 0.38f);

    int drawnLayers = -1;

    /// <summary>Code that builds the scene itself may set it.</summary>
    public Camera InteractionCamera { get => interactionCamera!; set => interactionCamera = value; }
    /// <summary>Whether the camera draws the stage. Without it, the screen is as dark as the sky behind the stage.</summary>
    public bool IsStageVisible { set => InteractionCamera.LayerMask = value ? drawnLayers : 0; }
    public Color LaneFeedbackHitBeforeInteractionColor => laneFeedbackHitBeforeInteractionColor;
    public Color LaneFeedbackMissedInteractionColor => laneFeedbackMissedInteractionColor;
    public Color InteractionMissedLaneFeedbackColor => interactionMissedLaneFeedbackColor;
    public Color InteractionMissedColor => interactionMissedColor;

    public void DrawOnly(GameSetup.RenderSettings parts)
    {
        drawnLayers = -1;
        if (!parts.RenderBackground) drawnLayers &= ~(1 << BackgroundLayer);
        if (!parts.RenderCharacters) drawnLayers &= ~(1 << CharactersLayer);
        if (!parts.RenderInteractions) drawnLayers &= ~(1 << NotesLayer);
        IsStageVisible = true;
    }

    /// <summary>Returns the position on a canvas that covers a point of the track.</summary>
    public Vector3 WorldToUISpace(Canvas parentCanvas, Vector3 worldPos)
    {
        var screen = InteractionCamera.WorldToScreen(worldPos);
        if (parentCanvas.Mode == CanvasMode.Overlay) return screen;
        parentCanvas.Object.Rect!.ScreenToLocal(new(screen.X, screen.Y), out var onCanvas);
        return parentCanvas.Object.ToWorld(new(onCanvas, 0));
    }
}
