using Vantor.Text;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows names in many scripts in any of this device's fonts. A box stands for a character that the font lacks.</summary>
public sealed class NativeFontFindingDialog : UIDialog
{
    [Authored] UIButtonText textButtonPrefab = null!;
    [Authored] TamberText CurrentFontNameField = null!;
    [Authored] TamberText[] LocalisedTexts = [];
    [Authored] TamberTextInputField? LocalisedInputField = null;
    [Authored] UIButton closeButton = null!;

    /// <summary>The global fallback fonts, removed while the dialog is open: they would draw the characters that a font lacks.</summary>
    Font[] fallbackFonts = [];

    [Inject]
    void Listen()
    {
        AddExits(closeButton);
        foreach (var path in FontFallbackHandler.GetSystemFontPaths())
        {
            var button = vantorFactory!.InstantiateFromPrefab(textButtonPrefab, textButtonPrefab.Object.Parent)!;
            var name = Path.GetFileNameWithoutExtension(path);
            button.SetText(name);
            button.AddListener(() => SetFont(path, name));
        }
        textButtonPrefab.Object.Active = false;
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        fallbackFonts = [.. Font.GlobalFallbacks];
        Font.GlobalFallbacks.Clear();
        base.Enter(onTransitionComplete);
    }

    public override void Close(Action? onComplete = null)
    {
        GiveBack();
        base.Close(onComplete);
    }

    protected override void OnDestroyed()
    {
        GiveBack();
        base.OnDestroyed();
    }

    void GiveBack()
    {
        foreach (var font in fallbackFonts) Font.GlobalFallbacks.Add(font);
        fallbackFonts = [];
    }

    public void SetFont(string path, string name)
    {
        if (Font.FromFile(path) is not { } font)
        {
            CurrentFontNameField.SetLocalisedText($"{name} can't be read");
            return;
        }
        CurrentFontNameField.SetLocalisedText(name);
        foreach (var text in LocalisedTexts) text.Font = font;
        if (LocalisedInputField) LocalisedInputField.GetInChildren<TextLabel>()!.Font = font;
    }
}
