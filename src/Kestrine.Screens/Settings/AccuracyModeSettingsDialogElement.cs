using Kestrine.Game.Commands;
using Quillon.UI.Animation.Controls;

namespace Kestrine.Screens.Settings;

/// <summary>Switches the setting "Strict timing" on or off.</summary>
public sealed class AccuracyModeSettingsDialogElement : Component
{
    [Inject] readonly UserPlayerCustomisations playerCustomisations = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] FlowToggle toggle = null!;

    [Inject]
    void PostInjectInitialise()
    {
        toggle.IsOn = playerCustomisations.AccuracyModeEnabled;
        toggle.Changed += on => morvicClient.Execute(new SetPlayerCustomisation_MorvicAudit(Config.Root)
        {
            Data = new SetAccuracyModeAuditData(Config.Root) { Enabled = on },
        });
    }
}
