using Kestrine.Screens.FirstRun;

namespace Kestrine.Screens.Settings;

/// <summary>
/// Opens the player's music preferences. The button also works when no change is left: the dialog shows the answers, and why they can't be
/// changed.
/// </summary>
public sealed class MusicPreferenceSettingsDialogElement : Component
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] UIButton changeButton = null!;

    protected override void OnStarted()
    {
        if (featureFlags.MusicPreferenceChangeEnabled) changeButton.AddListener(screenManager.RequestDialog<ChangeMusicPreferenceDialog>);
        else Object.Active = false;
    }
}
