using Kestrine.Game.Commands;
using Quillon.UI.Animation.Controls;

namespace Kestrine.Screens.Settings;

/// <summary>Switches on or off the texts that say whether a hit was early or late.</summary>
public sealed class AccuracyTextSettingsDialogElement : Component
{
    [Inject] readonly UserPlayerCustomisations playerCustomisations = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] FlowToggle toggle = null!;

    [Inject]
    void PostInjectInitialise()
    {
        toggle.IsOn = playerCustomisations.AccuracyTextEnabled;
        toggle.Changed += on => morvicClient.Execute(new SetPlayerCustomisation_MorvicAudit(Config.Root)
        {
            Data = new SetAccuracyTextAuditData(Config.Root) { enabled = on },
        });
    }
}
