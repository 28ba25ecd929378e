namespace Kestrine.Workshop.SongList;

/// <summary>Lets a developer choose the languages in which something is filmed.</summary>
public sealed class MarketingLanguageSelectDialog : UIDialog
{
    [Authored] MarketingLanguageDialogElement languageDialogElement = null!;
    [Authored] UIButton closeButton = null!;

    readonly List<LanguageConfig> selectedLanguages = [];

    /// <summary>The selected languages, in the order in which they were ticked.</summary>
    public IReadOnlyList<LanguageConfig> SelectedLanguages => selectedLanguages;

    [Inject]
    void Listen()
    {
        foreach (var language in TamberLang.AvailableLanguages)
            vantorFactory!.InstantiateFromPrefab(languageDialogElement, languageDialogElement.Object.Parent)!.Setup(language, Select);
        languageDialogElement.Object.Active = false;
        AddExits(closeButton);
    }

    void Select(LanguageConfig language, bool selected)
    {
        if (selected) selectedLanguages.Add(language);
        else selectedLanguages.Remove(language);
    }
}

public sealed class MarketingLanguageDialogElement : UIElement
{
    [Authored] TamberText title = null!;
    [Authored] UIButton button = null!;
    [Authored] SceneObject tick = null!;

    bool selected;

    public void Setup(LanguageConfig language, Action<LanguageConfig, bool> selectedCallback)
    {
        title.SetLocalisedText(TamberLang.GetName(language));
        tick.Active = selected;
        button.AddListener(() =>
        {
            selected = !selected;
            tick.Active = selected;
            selectedCallback(language, selected);
        });
    }
}
