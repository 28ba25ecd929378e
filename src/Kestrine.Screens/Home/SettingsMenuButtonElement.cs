using Kestrine.Screens.Settings;

namespace Kestrine.Screens.Home;

/// <summary>Leads to the settings and to help.</summary>
public sealed class SettingsMenuButtonElement : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] UIButton button = null!;

    [Inject]
    void PostInjectInitialize() => button.AddListener(screenManager.RequestDialog<OptionsDialog>);
}
