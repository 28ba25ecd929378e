namespace Kestrine.Play.Hud;

/// <summary>Puts objects where the circle of the HUD is.</summary>
public sealed class CentralHUDElement : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SceneObject?[] toPositionAtCentralHUDPosition = [];

    protected override void OnStarted()
    {
        foreach (var part in toPositionAtCentralHUDPosition) RhythmGameHUDUtils.SetupCentralHUDArea(part, gameConfig.TopOfFunnelConfig);
    }
}
