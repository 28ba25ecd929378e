using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.PlayerName;

/// <summary>One field for the name that others see, and what it may be like.</summary>
public sealed class PlayerNameChangeScreen : PlayerNameDialog
{
    const double SecondsAfterLeaving = 0.2;

    [Inject] readonly PlayerNameChangeScreenController playerNameChangeController = null!;
    [Inject] readonly PlayerNamingUtils namingUtils = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> stateInvalidatedDispatcher = null!;

    [Authored] InputField? inputField = null;
    [Authored(Inline = true)] readonly InputFieldCover cover = new();
    [Authored] UIButton continueButton = null!, backButton = null!;
    [Authored] FlowMotion enterNamePulse = null!;
    [Authored] TamberText nameChangesOwnedDescription = null!;
    [Authored] TamberText? nameLimitDescription = null;

    [Authored] string confirmationTitleTranslation = "are-you-sure",
        confirmationDescriptionTranslation = "player-name-change-confirmation-description",
        confirmationConfirmButtonTranslation = "player-name-change-confirmation-confirm",
        confirmationBackButtonTranslation = "player-name-change-confirmation-back";
    [Authored] string sameNameTitleTranslation = "player-name-change-same-name-title",
        sameNameDescriptionTranslation = "player-name-change-same-name-description", sameNameButtonTranslation = "got-it";

    string username = "";
    bool waitingToContinue;

    /// <summary>It costs nothing, so nothing has to be confirmed.</summary>
    bool IsFirstName => string.IsNullOrEmpty(basicInfo.Name);
    public bool HasEnteredUsername => namingUtils.IsValid(username);

    [Inject]
    void Listen()
    {
        continueButton.AddListener(ContinueButtonClicked);
        continueButton.AddLockedListener(enterNamePulse.PlayFromStart);
        AddExits(backButton);
        if (!inputField) return;
        cover.LeadInto(inputField);
        inputField.Changed += SetName;
        inputField.Submitted += _ =>
        {
            if (HasEnteredUsername) ContinueButtonClicked();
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
        var owned = userCurrencies.GetActualValue(gameConfig!.ShopSettings.PlayerNameChangeSettings?.currency);
        nameChangesOwnedDescription.Object.Active = owned > 0;
        nameChangesOwnedDescription.SetLoc(TamberLang.GetTranslator("player-name-change-screen-owned-description").Bind("amount", owned));
        SetName(basicInfo.Name ?? "");
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (!AppProfile.IsMarketingBuild)
        {
            if (inputField) inputField.Focus();
            return;
        }
        SetName(gameConfig!.MarketingAutoRunner.UserName);
        Continue();
    }

    /// <summary>Some things come only with a name.</summary>
    protected override IEnumerator TransitionOut()
    {
        stateInvalidatedDispatcher.Dispatch(default);
        yield return base.TransitionOut();
        if (!TakesItsTime) yield break;
        DisableBackgroundBlur();
        yield return new WaitSeconds(SecondsAfterLeaving);
    }

    TamberLangTranslator GetLimitDescription() => TamberLang.GetTranslator("create-profile-screen-limits")
        .Bind("minCharacters", namingUtils.MinLength).Bind("maxCharacters", namingUtils.MaxLength);

    public void SetName(string name)
    {
        username = name;
        if (inputField) inputField.Text = name;
        continueButton.Locked = !HasEnteredUsername;
    }

    public void ContinueButtonClicked()
    {
        if (waitingToContinue || !CanClose()) return;
        if (username == basicInfo.Name)
            popupSignal.Dispatch(new()
            {
                TitleLoc = TamberLang.GetTranslator(sameNameTitleTranslation),
                DescriptionLoc = TamberLang.GetTranslator(sameNameDescriptionTranslation),
                ButtonALoc = TamberLang.GetTranslator(sameNameButtonTranslation),
            });
        else if (IsFirstName) Continue();
        else
            popupSignal.Dispatch(new()
            {
                TitleLoc = TamberLang.GetTranslator(confirmationTitleTranslation),
                DescriptionLoc = TamberLang.GetTranslator(confirmationDescriptionTranslation).Bind("name", username),
                ButtonALoc = TamberLang.GetTranslator(confirmationConfirmButtonTranslation), ActionA = Continue,
                ButtonBLoc = TamberLang.GetTranslator(confirmationBackButtonTranslation),
            });
    }

    void Continue()
    {
        if (waitingToContinue) return;
        waitingToContinue = true;
        playerNameChangeController.ProfileSetupComplete(username.TrimEnd(), OnContinueResponse);
    }

    void OnContinueResponse(bool success)
    {
        waitingToContinue = false;
        if (!this) return;
        if (success)
        {
            var newName = basicInfo.Name;
            TryClose();
            screenManager!.RequestDialog<PlayerNameChangeSuccessScreen>(screen => screen.Setup(newName));
        }
        else
            popupSignal.Dispatch(new()
            {
                TitleLoc = TamberLang.GetTranslator("setname-fail-title"), DescriptionLoc = TamberLang.GetTranslator("setname-fail-desc"),
                ButtonALoc = TamberLang.GetTranslator("setname-fail-button"),
            });
    }
}

/// <summary>The new name, large.</summary>
public sealed class PlayerNameChangeSuccessScreen : PlayerNameDialog
{
    [Authored] UIButton doneButton = null!;
    [Authored] TamberText newNameLabel = null!;

    [Inject]
    void Listen() => AddExits(doneButton);

    public void Setup(string newName) => newNameLabel.SetLocalisedText(newName);
}
