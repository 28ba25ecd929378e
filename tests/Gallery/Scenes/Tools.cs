namespace Gallery.Scenes;

/// <summary>The developers' overlay over the home screen, with one tab after another.</summary>
public sealed class Tools : OverlayScene
{
    public override float Duration => 8;

    public override void Build()
    {
        Open(typeof(Kestrine.Automation.Running.Trialwick).Assembly);
        At(0, () => Overlay.Widget.HideVisuals(false));
        for (var i = 0; i < 8; i++)
        {
            var tab = i;
            At(i, () => Overlay.GetAllInChildren<Kestrine.Screens.Menu.MenuTabButton>()[tab].IsOn = true);
        }
    }
}
