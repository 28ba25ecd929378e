using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.PlayerName;

/// <summary>A dialog with a field for the player's public name, and a text about the limits for names.</summary>
public abstract class NameEntryDialog : PlayerNameDialog
{
    const double SecondsAfterLeaving = 0.2;

    [Inject] protected readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly PlayerNamingUtils namingUtils = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> stateInvalidatedDispatcher = null!;

    [Authored] InputField? inputField = null;
    [Authored(Inline = true)] readonly InputFieldCover cover = new();
    [Authored] UIButton continueButton = null!;
    [Authored] FlowMotion enterNamePulse = null!;
    [Authored] TamberText? nameLimitDescription = null;

    bool waitingToContinue, isIncomplete;

    /// <summary>The entered name without a space at its end. The field itself keeps this space, since a second word may follow.</summary>
    protected string Username { get; private set; } = "";
    public bool HasEnteredUsername => namingUtils.IsValid(Username);

    /// <summary>The field's initial text.</summary>
    protected abstract string DefaultUsername { get; }

    /// <param name="onAnswer">
    /// Called with true if the player has the name now. Called with false if the name was refused or the request failed.
    /// </param>
    protected abstract void Send(string name, Action<bool> onAnswer);

    protected virtual void OnAccepted() => TryClose();

    /// <summary>Called when the button is pressed. Subclasses can ask for a confirmation before they call <see cref="Continue"/>.</summary>
    protected virtual void Confirm() => Continue();

    [Inject]
    void ListenToField()
    {
        continueButton.AddListener(ContinueButtonClicked);
        continueButton.AddLockedListener(enterNamePulse.PlayFromStart);

        if (!inputField) return;
        cover.LeadInto(inputField);
        inputField.Changed += SetName;
        inputField.Submitted += _ =>
        {
            isIncomplete = !HasEnteredUsername;
            if (isIncomplete) enterNamePulse.PlayFromStart();
            else ContinueButtonClicked();
        };

        // If the player pressed Enter before the name was complete, they can go on typing.
        inputField.Ended += _ =>
        {
            if (isIncomplete) inputField.Focus();
            isIncomplete = false;
        };
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (inputField) cover.SetTyping(inputField.IsFocused);
    }

    protected override IEnumerator TransitionIn()
    {
        if (nameLimitDescription) nameLimitDescription.SetLoc(GetLimitDescription());
        SetName(DefaultUsername);
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        // The name is checked here, since the rules would end the session because of an invalid one.
        if (AppProfile.IsMarketingBuild && gameConfig!.MarketingAutoRunner.UserName is { } name && namingUtils.IsValid(name.TrimEnd()))
        {
            SetName(name);
            Continue();
        }
        else if (inputField) inputField.Focus();
    }

    /// <summary>When the dialog closes, updates which parts of the screens are visible, since some of them require a name.</summary>
    protected override IEnumerator TransitionOut()
    {
        stateInvalidatedDispatcher.Dispatch(default);
        yield return base.TransitionOut();
        if (!TakesItsTime) yield break;
        DisableBackgroundBlur();
        yield return new WaitSeconds(SecondsAfterLeaving);
    }

    public TamberLangTranslator GetLimitDescription() => TamberLang.GetTranslator("create-profile-screen-limits")
        .Bind("minCharacters", namingUtils.MinLength).Bind("maxCharacters", namingUtils.MaxLength);

    public void SetName(string name)
    {
        var typed = PlayerNamingUtils.RemoveSpareBlanks(name);
        if (inputField) inputField.Text = typed;
        Username = typed.TrimEnd();
        continueButton.Locked = !HasEnteredUsername;
    }

    public void ContinueButtonClicked()
    {
        if (!waitingToContinue && CanClose()) Confirm();
    }

    protected void Continue()
    {
        if (waitingToContinue) return;
        waitingToContinue = true;
        Send(Username, OnContinueResponse);
    }

    void OnContinueResponse(bool success)
    {
        waitingToContinue = false;
        if (!this) return;
        if (success) OnAccepted();
        else
            popupSignal.Dispatch(new()
            {
                TitleLoc = TamberLang.GetTranslator("setname-fail-title"), DescriptionLoc = TamberLang.GetTranslator("setname-fail-desc"),
                ButtonALoc = TamberLang.GetTranslator("setname-fail-button"),
            });
    }
}
