namespace Kestrine.Screens.Settings;

/// <summary>Lists the game's languages. When it closes, the settings open again.</summary>
public sealed class LanguageSelectDialog : UIDialog
{
    [Authored] LanguageDialogElement languageDialogElement = null!;
    [Authored] UIButton closeButton = null!;

    [Inject]
    void PostInjectInitialise()
    {
        languageDialogElement.Object.Active = true;
        foreach (var language in TamberLang.AvailableLanguages)
            vantorFactory.InstantiateFromPrefab(languageDialogElement, languageDialogElement.Object.Parent)!.Setup(language);
        languageDialogElement.Object.Active = false;
        AddExits(closeButton);
    }

    public override void Close(Action? onComplete = null)
    {
        base.Close();
        screenManager!.RequestDialog<SettingsDialog>();
    }
}
