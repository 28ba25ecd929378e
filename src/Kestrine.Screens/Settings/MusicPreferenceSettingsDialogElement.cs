using Kestrine.Screens.FirstRun;

namespace Kestrine.Screens.Settings;

/// <summary>
/// Opens the player's music preferences. The button also works if the player has no changes left: then the dialog shows their answers, and
/// why they can't change them.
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
