namespace Kestrine.Screens.Settings;

/// <summary>Shows a language. If the player chooses it, the session restarts in that language.</summary>
public sealed class LanguageDialogElement : UIElement
{
    [Inject] readonly LocalisationSystem locSystem = null!;

    [Authored] TamberText title = null!;
    [Authored] UIButton button = null!;
    [Authored] SceneObject tick = null!;

    public void Setup(LanguageConfig language)
    {
        title.SetLocalisedText(TamberLang.GetName(language));
        tick.Active = language.transifexId == Lang.Language;
        button.AddListener(() => locSystem.SetNewLanguage(language.transifexId));
    }
}
