using Kestrine.Screens.Settings;
using Kestrine.Screens.Support;

[assembly: Feature<SettingsFeature>]

namespace Kestrine.Screens.Settings;

/// <summary>Adds the dialogs behind the gear button: switches, languages, calibration and help.</summary>
public sealed class SettingsFeature : Feature
{
    public override void BindSession(DiVantorContainer container) => container.Bind<ContactCustomerSupport>().Lazy();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<OptionsDialog>(templates.OptionsDialog);
        screens.AddDialog<SettingsDialog>(templates.SettingsDialog);
        screens.AddDialog<SupportDialog>(templates.SupportDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<LanguageSelectDialog>(templates.LanguageSelectDialog);
    }
}
