namespace Kestrine.Game.UI.Loading;

/// <summary>Marks what of a loading screen is put in the middle of a play's display once the play is built.</summary>
public sealed class LoadingScreenGamePositioningComponent : Component
{
    [Authored] public SceneObject elementToPositionInCentralHUD = null!;
}
