using Kestrine.Screens.Menu;

namespace Kestrine.Workshop.Overlay;

/// <summary>
/// The overlay, which lies above everything else of a session: panels with tabs, and the round button that shows and hides them.
/// </summary>
public sealed class QAOverlayDialog : UIScreen
{
    [Inject] readonly CheatRunner cheats = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;

    [Authored] MenuTabButton defaultTab = null!;
    [Authored] MenuTabButton[] tabs = [];
    /// <summary>The panels, one for each tab.</summary>
    [Authored] SceneObject[] panels = [];
    [Authored] OverlayWidget widget = null!;
    [Authored] TamberText report = null!;
    /// <summary>Shows an overridden resolution beside the round button, even while the panels are hidden.</summary>
    [Authored] DebugOverlayScreenTextElement quality = null!;

    public OverlayWidget Widget => widget;
    public override bool ShouldLockInteractionDuringTransition => false;

    protected override void OnStarted()
    {
        for (var i = 0; i < tabs.Length; i++)
        {
            var tab = tabs[i];
            var panel = panels[i];
            tab.Setup(() =>
            {
                tab.IsOn = true;
                foreach (var other in panels) other.Active = other == panel;
            }, tab == defaultTab);

            // Developer tools aren't translated.
            tab.Object.Find("Face/Label")!.Get<TamberText>()!.SetLocalisedText(tab.Name);
            panel.Active = tab == defaultTab;
        }

        widget.SetCloseCallback(OnClose);
        cheats.Reported += Show;
        ShowQuality();
    }

    /// <summary>Shows the resolution if it was overridden: the choice survives a restart, and would then look like a bug.</summary>
    public void ShowQuality()
    {
        var settings = deviceSettings.Developer;
        quality.Setup(settings.ScalingOverride_OverrideTargetDPI.Value
            ? $"{settings.ScalingOverride_OverrideTargetDPIValue.Value:0} dpi" : "");
    }

    protected override void OnDestroyed()
    {
        cheats.Reported -= Show;
        base.OnDestroyed();
    }

    /// <summary>Shows a cheat's result with the time, so that a repeated result is noticed, too.</summary>
    void Show(string what) => report.SetLocalisedText($"{DateTime.Now:HH:mm:ss}  {what}");

    public void OnClose() => Close();
}
