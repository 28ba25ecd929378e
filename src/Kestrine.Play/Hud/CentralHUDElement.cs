namespace Kestrine.Play.Hud;

/// <summary>Moves objects to the position of the HUD's circle.</summary>
public sealed class CentralHUDElement : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SceneObject?[] toPositionAtCentralHUDPosition = [];

    protected override void OnStarted()
    {
        foreach (var part in toPositionAtCentralHUDPosition) RhythmGameHUDUtils.SetupCentralHUDArea(part, gameConfig.TopOfFunnelConfig);
    }
}
