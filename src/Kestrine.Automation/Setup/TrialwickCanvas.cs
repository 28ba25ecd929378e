namespace Kestrine.Automation.Setup;

/// <summary>The game's canvas, as automation uses it.</summary>
/// <param name="UICamera">Null where the UI is drawn straight onto the screen.</param>
/// <param name="TrialwickUILayer">The top layer, which contains automation's own dialogs.</param>
/// <param name="PopupLayers">The game's layers in which something may pop up at any time.</param>
public sealed record TrialwickCanvas(Canvas Canvas, Camera? UICamera, UIRect TrialwickUILayer, List<SceneObject> PopupLayers)
{
    /// <summary>Clamps a position to the screen, including its edges.</summary>
    public static Vector2 ClampWithinScreenBounds(Vector2 screenPos) =>
        Vector2.Clamp(screenPos, Vector2.Zero, new(Display.Width, Display.Height));
}

public interface ITrialwickCanvasGetter
{
    /// <summary>Returns the game's canvas. Null while there is none.</summary>
    TrialwickCanvas? GetUICanvas();
}

public sealed class GameTrialwickCanvasGetter : ITrialwickCanvasGetter
{
    const int Order = GameCanvas.SortOrder_TutorialOverlay + 100;

    [Inject] readonly TrialwickResolver resolver = null!;

    TrialwickCanvas? trialwickCanvas;

    public TrialwickCanvas? GetUICanvas()
    {
        if (trialwickCanvas is { TrialwickUILayer: var there } && there) return trialwickCanvas;
        if (resolver.ResolveApp<GameCanvas>() is not { } game || !game || !game.Canvas) return null;
        SceneObject layer = new("Trialwick Layer", game.Canvas.Object);
        var rect = layer.Add<UIRect>();
        rect.Fill();
        var canvas = layer.Add<Canvas>();
        canvas.OverridesOrder = true;
        canvas.Order = Order;
        trialwickCanvas = new(
            game.Canvas, game.UICamera, rect, [game.DialogLayer.Object, game.TutorialLayer.Object, game.TopLayer.Object]);
        return trialwickCanvas;
    }
}
