using Kestrine.Screens.FirstRun;

namespace Kestrine.Screens.Settings;

/// <summary>Leads to the player's taste in music. Also when no change is left: they still see their answers there, and why.</summary>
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
