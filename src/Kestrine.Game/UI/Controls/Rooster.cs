namespace Kestrine.Game.UI.Controls;

/// <summary>A badge that shows how many items are new, or need attention.</summary>
public sealed class Rooster : Component
{
    [Authored] SceneObject? alertBg = null;
    [Authored] SceneObject? newBg = null;
    [Authored] TamberText? countText = null;
    /// <summary>The number's colour on <see cref="newBg"/>.</summary>
    [Authored] Color countOnNew = Color.White;
    /// <summary>The number's colour on <see cref="alertBg"/>.</summary>
    [Authored] Color countOnAlert = Color.White;

    public bool RoosteringNew { get; private set; }
    public bool RoosteringAlert { get; private set; }
    public bool Roostering => RoosteringNew || RoosteringAlert;

    public void SetNewRooster(bool enabled, int count)
    {
        GameObjectUtils.SetActiveIfExists(newBg, enabled);
        RoosteringNew = enabled;
        SetCount(count);
    }

    public void SetAlertRooster(bool enabled, int count)
    {
        GameObjectUtils.SetActiveIfExists(alertBg, enabled);
        RoosteringAlert = enabled;
        SetCount(count);
    }

    public void SetCount(int count)
    {
        if (!countText) return;
        countText.Object.Active = count > 0;
        countText.SetLoc(count);
        countText.Color = RoosteringAlert ? countOnAlert : countOnNew;
    }

    [Inject]
    public void DisableAll()
    {
        SetNewRooster(false, 0);
        SetAlertRooster(false, 0);
    }
}
