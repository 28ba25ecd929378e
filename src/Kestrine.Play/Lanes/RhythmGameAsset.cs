namespace Kestrine.Play.Lanes;

/// <summary>Provides the camera that shows the track and its notes, and the colours of misses.</summary>
public sealed class RhythmGameAsset : Component
{
    /// <summary>These layers can be left out of the picture, to measure how much time each of them takes to draw.</summary>
    public const int BackgroundLayer = 1, CharactersLayer = 2, NotesLayer = 3;

    [Authored] Camera? interactionCamera = null;
    [Authored] Color laneFeedbackHitBeforeInteractionColor = new(1, 0.89f, 0, 0.4f);
    [Authored] Color laneFeedbackMissedInteractionColor = new(0.97f, 0.36f, 0.38f, 0.7f);
    [Authored] Color interactionMissedLaneFeedbackColor = new(0.97f, 0.36f, 0.38f, 0.7f);
    [Authored] Color interactionMissedColor = new(0.97f, 0.36f, 0.38f);

    int drawnLayers = -1;

    /// <summary>The camera that shows the track and its notes. Code that builds the scene itself can set it.</summary>
    public Camera InteractionCamera { get => interactionCamera!; set => interactionCamera = value; }
    /// <summary>Whether the camera draws the stage and the track. Otherwise, the screen is as dark as the sky behind the stage.</summary>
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

    /// <summary>Returns the point on a canvas that covers a point of the track.</summary>
    public Vector3 WorldToUISpace(Canvas parentCanvas, Vector3 worldPos)
    {
        var screen = InteractionCamera.WorldToScreen(worldPos);
        if (parentCanvas.Mode == CanvasMode.Overlay) return screen;
        parentCanvas.Object.Rect!.ScreenToLocal(new(screen.X, screen.Y), out var onCanvas);
        return parentCanvas.Object.ToWorld(new(onCanvas, 0));
    }
}
