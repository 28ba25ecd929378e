namespace Kestrine.Game.UI.Loading;

/// <summary>Marks the element of a loading screen that is moved to the middle of the HUD as soon as the play is built.</summary>
public sealed class LoadingScreenGamePositioningComponent : Component
{
    [Authored] public SceneObject elementToPositionInCentralHUD = null!;
}
