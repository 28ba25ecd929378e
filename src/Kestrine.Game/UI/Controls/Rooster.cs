namespace Kestrine.Game.UI.Controls;

/// <summary>A badge that says how much is new, or wants attention.</summary>
public sealed class Rooster : Component
{
    [Authored] SceneObject? alertBg = null;
    [Authored] SceneObject? newBg = null;
    [Authored] TamberText? countText = null;

    public bool RoosteringNew { get; private set; }
    public bool RoosteringAlert { get; private set; }
    public bool Roostering => RoosteringNew || RoosteringAlert;

    public void SetNewRooster(bool enabled, int count)
    {
        GameObjectUtils.SetActiveIfExists(newBg, enabled);
        SetCount(count);
        RoosteringNew = enabled;
    }

    public void SetAlertRooster(bool enabled, int count)
    {
        GameObjectUtils.SetActiveIfExists(alertBg, enabled);
        SetCount(count);
        RoosteringAlert = enabled;
    }

    public void SetCount(int count)
    {
        if (!countText) return;
        countText.Object.Active = count > 0;
        countText.SetLoc(count);
    }

    [Inject]
    public void DisableAll()
    {
        SetNewRooster(false, 0);
        SetAlertRooster(false, 0);
    }
}
