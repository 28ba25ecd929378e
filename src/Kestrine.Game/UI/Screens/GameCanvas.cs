namespace Kestrine.Game.UI.Screens;

/// <summary>The game's only canvas, which exists as long as the game runs.</summary>
public sealed class GameCanvas : UICanvas
{
    public const int SortOrder_FlyingElements = 2500;
    public const int SortOrder_TutorialOverlay = 3100;

    [Authored] Camera? uiCamera = null;

    public Camera? UICamera => uiCamera;
    public UIRect FlyingElementsLayer { get; private set; } = null!;
    public UIRect TutorialLayer { get; private set; } = null!;

    protected override void CreateLayers()
    {
        FlyingElementsLayer = CreateLayer("FlyingElements", SortOrder_FlyingElements, true);
        TutorialLayer = CreateLayer("Tutorial", SortOrder_TutorialOverlay, false);
        base.CreateLayers();
    }

    /// <summary>Sets whether the UI's background hides what other cameras have drawn.</summary>
    public void SetCameraBGOpaque(bool opaque)
    {
        if (uiCamera)
            uiCamera.ClearColor = opaque ? Color.Black : null;
    }

    /// <summary>Whether the canvas is drawn straight onto the screen rather than by the UI's camera.</summary>
    public bool ScreenSpaceRenderMode
    {
        get => Canvas && Canvas.Mode == CanvasMode.Overlay;
        set
        {
            if (ScreenSpaceRenderMode == value) return;
            Canvas.Mode = value ? CanvasMode.Overlay : CanvasMode.Camera;
            if (uiCamera)
                uiCamera.Enabled = !value;
        }
    }

    public Vector3 ScreenToWorldPoint(Vector3 screenPosition) =>
        ScreenSpaceRenderMode || !uiCamera ? screenPosition : uiCamera.ScreenToWorld(screenPosition);

    /// <summary>Destroys everything on the canvas before a restart, except for loading screens, which cover the restart.</summary>
    public void DestroyAllForRestart()
    {
        DestroyScreensExceptOn(TransitionLayer);
        foreach (var layer in (UIRect[])[HudLayer, BottomLayer, TutorialLayer, FlyingElementsLayer])
            layer.Object.DestroyChildren();
        ClearAllDialogEntries();
    }
}
