/*
 * Fills a popup from one of two kinds of request and leads its buttons to a common way out. Each
 * Initialise first resets the buttons, then sets the texts and the callback, and adds the buttons
 * that the request needs. The popup's buttons, its close buttons and the back button all reach
 * Close, which does nothing while CanClose is false. When the popup leaves, TransitionOut calls
 * OnClose, so a callback set there also runs for exits that have no action of their own.
 */
using System.Collections;
using System.Text;

namespace Kestrine.Screens.Popups;

/// <summary>The general popup: a title, a text and up to three buttons.</summary>
public class PopupScreen : UIDialog, IBackButtonHandler
{
    [Inject(Optional = true)] readonly MyProfileTO? profile = null;
    [Inject(Optional = true)] readonly LegalTexts? legalTexts = null;

    [Authored] TamberText TitleText = null!;
    [Authored] TamberText? DescriptionText = null;
    [Authored] UIButton? descriptionTextButton = null;
    /// <summary>Copied if a popup needs more buttons than the template has.</summary>
    [Authored] UIButtonText? ButtonPrefab = null;
    [Authored] UIButtonText[] BakedButtons = [];
    [Authored] UIButton[] closeBtns = [];
    /// <summary>
    /// Closes a popup that only informs the player, like <see cref="closeButtons"/>. If the template has no such button, the popup gets an
    /// "OK" button.
    /// </summary>
    [Authored] UIButton? closeButton = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] TamberText? VersionText = null;
    [Authored] TamberText? ClideText = null;

    string? analayticsTrackingName;
    bool disableBackButton;
    /// <summary>
    /// The index of the next button to fill. It can exceed the number of baked buttons, since
    /// copies of the prefab are counted too.
    /// </summary>
    int numButtons;

    /// <summary>Called when the popup begins to close.</summary>
    public Action? OnClose { get; set; }

    public override string? AnalayticsTrackingName =>
        string.IsNullOrEmpty(analayticsTrackingName) ? base.AnalayticsTrackingName : analayticsTrackingName;

    public void SetAnalyticTrackingName(string? name) => analayticsTrackingName = name;

    [Inject]
    void PostInjectInitialise()
    {
        // The prefab is an object in the popup itself, so it is hidden here, and AddButton
        // activates each copy.
        GameObjectUtils.SetActiveIfExists(ButtonPrefab, false);
        AddExits(OnCloseClicked, closeBtns);
        if (descriptionTextButton)
            descriptionTextButton.AddListener(OnTextAreaClicked);
    }

    public virtual void Initialise(ShowPopupWithButtonsEvent popup)
    {
        // The reset has to come first: it clears OnClose and hides the baked buttons, so it would
        // undo the steps below.
        ResetButtons();
        Show(TitleText, popup.TitleLoc, popup.Title);
        if (DescriptionText) Show(DescriptionText, popup.DescriptionLoc, popup.Description);
        ShowFacts();
        // A button without text and translation takes no place. If B is empty, C follows A
        // directly and gets the second baked button.
        AddButton(popup.ButtonA, popup.ButtonALoc, popup.ActionA, popup.ActionAAfterClose);
        AddButton(popup.ButtonB, popup.ButtonBLoc, popup.ActionB, popup.ActionBAfterClose);
        AddButton(popup.ButtonC, popup.ButtonCLoc, popup.ActionC, popup.ActionCAfterClose);
        disableBackButton = popup.DisableBackButton;
        OnClose = popup.OnClose;
    }

    /// <summary>Shows a popup that only informs the player. The action is called when the popup closes, no matter how.</summary>
    public void Initialise(Translation? title, Translation? description, Action? onAcknowledged)
    {
        ResetButtons();
        TitleText.SetLoc(title);
        if (DescriptionText) DescriptionText.SetLoc(description);
        OnClose = onAcknowledged;
        ShowFacts();
        // The "OK" button has no action, since the acknowledgement is called through OnClose, as
        // it is for the close buttons.
        if (closeButton || closeButtons.Length > 0) AddExits(OnCloseClicked, [closeButton, .. closeButtons]);
        else AddButton(null, TamberLang.GetTranslator("ok"), null, false);
    }

    static void Show(TamberText label, TamberLangTranslator? translator, string? text)
    {
        // A translation takes precedence, and the plain text is used only without one.
        if (translator is not null)
            label.SetLoc(translator);
        else
            label.SetLocalisedText(text);
    }

    void ResetButtons()
    {
        numButtons = 0;
        OnClose = null;
        foreach (var button in BakedButtons)
            button.Object.Active = false;
    }

    public void AddButton(string? text, TamberLangTranslator? translator, Action? action, bool afterClose)
    {
        if (string.IsNullOrEmpty(text) && translator is null) return;
        // Baked buttons are used up before the prefab is copied. With two of them, the third call
        // finds 2 < 2 false and makes a copy beside the prefab. If there is no prefab either, the
        // button is left out.
        var button = numButtons < BakedButtons.Length ? BakedButtons[numButtons]
            : ButtonPrefab ? vantorFactory.InstantiateFromPrefab(ButtonPrefab, ButtonPrefab.Object.Parent) : null;
        numButtons++;
        if (!button) return;
        button.Object.Active = true;
        if (translator is not null)
            button.SetLoc(translator);
        else
            button.SetText(text);
        // A baked button may still have the listener of an earlier Initialise, which would run
        // together with the new one.
        button.ClearListener();
        AddExits(() => Close(action, afterClose), button);
    }

    /// <summary>
    /// Runs the action either before closing or, if afterClose is set, by handing it to the base
    /// class's Close. If the popup can't close now, the action isn't run at all.
    /// </summary>
    public void Close(Action? action, bool afterClose)
    {
        if (!CanClose()) return;
        if (!afterClose)
            action?.Invoke();
        // The action may have destroyed this popup, so it is checked again before it is closed.
        if (this)
            Close(afterClose ? action : null);
    }

    public void OnCloseClicked() => Close(null, false);

    public bool OnBackButton()
    {
        // Returns true if the popup stays open and false if it closes. CanClose is checked here as
        // well as in Close, because the result depends on it.
        if (disableBackButton || !CanClose()) return true;
        OnCloseClicked();
        return false;
    }

    void OnTextAreaClicked()
    {
        if (DescriptionText && DescriptionText.LinkAt(Input.PointerPosition) is "privacy")
            legalTexts?.ShowPrivacyPolicy();
    }

    void ShowFacts()
    {
        if (VersionText)
            VersionText.SetLocalisedText(AppConfig.AppVersion);
        if (!ClideText) return;
        // The support code needs a player profile, so the label is hidden without one.
        ClideText.Object.Active = profile is not null;
        if (profile is not null)
            ClideText.SetLocalisedText(GetSupportCode(profile.morvicData?.clide ?? "", profile.name));
    }

    /// <summary>Returns the code that players tell customer support.</summary>
    public static string GetSupportCode(string clide, string name)
    {
        // Only the part before the first hyphen is used: "ab12-cd34" gives "ab12". The result is
        // "ab12-", followed by the name, combined with "ab12" by XOR and written in Base64.
        var id = clide.Split('-')[0];
        return $"{id}-{Convert.ToBase64String(Encoding.ASCII.GetBytes(name.XOR(id)))}";
    }

    protected override IEnumerator TransitionOut()
    {
        // This method isn't an iterator itself, so OnClose runs as soon as it is called, before
        // the first step of the base class's animation.
        OnClose?.Invoke();
        return base.TransitionOut();
    }
}
