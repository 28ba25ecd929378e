using System.Collections;
using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.PlayerName;

/// <summary>Lets the player enter a new name. Every name except the first uses up a name change.</summary>
public sealed class PlayerNameChangeScreen : NameEntryDialog
{
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeController = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;

    [Authored] UIButton backButton = null!;
    [Authored] TamberText nameChangesOwnedDescription = null!;

    [Authored] string confirmationTitleTranslation = "are-you-sure",
        confirmationDescriptionTranslation = "player-name-change-confirmation-description",
        confirmationStaysTranslation = "player-name-change-confirmation-stays",
        confirmationConfirmButtonTranslation = "player-name-change-confirmation-confirm",
        confirmationBackButtonTranslation = "player-name-change-confirmation-back";
    [Authored] string sameNameTitleTranslation = "player-name-change-same-name-title",
        sameNameDescriptionTranslation = "player-name-change-same-name-description", sameNameButtonTranslation = "got-it";

    PlayerNameChangeSettings? Settings => gameConfig!.ShopSettings.PlayerNameChangeSettings;
    /// <summary>The number of name changes that are left after this one. The first name doesn't use any.</summary>
    int ChangesLeft => userCurrencies.GetActualValue(Settings?.currency) - (IsFirstName ? 0 : 1);
    bool IsFirstName => string.IsNullOrEmpty(basicInfo.Name);
    protected override string DefaultUsername => basicInfo.Name ?? "";

    [Inject]
    void Listen() => AddExits(backButton);

    protected override IEnumerator TransitionIn()
    {
        var owned = userCurrencies.GetActualValue(Settings?.currency);
        // The first name uses no name change.
        nameChangesOwnedDescription.Object.Active = owned > 0 && !IsFirstName;
        nameChangesOwnedDescription.SetLoc(TamberLang.GetTranslator("player-name-change-screen-owned-description").Bind("amount", owned));
        return base.TransitionIn();
    }

    protected override void Confirm()
    {
        if (Username == basicInfo.Name)
            popupSignal.Dispatch(new()
            {
                TitleLoc = TamberLang.GetTranslator(sameNameTitleTranslation),
                DescriptionLoc = TamberLang.GetTranslator(sameNameDescriptionTranslation),
                ButtonALoc = TamberLang.GetTranslator(sameNameButtonTranslation),
            });
        // The first name needs no confirmation if the player also owns a name change, with which they can correct a mistake later.
        else if (IsFirstName && ChangesLeft > 0) Continue();
        else
            popupSignal.Dispatch(new()
            {
                TitleLoc = TamberLang.GetTranslator(confirmationTitleTranslation),
                DescriptionLoc = GetConfirmation().Bind("name", Username),
                ButtonALoc = TamberLang.GetTranslator(confirmationConfirmButtonTranslation), ActionA = Continue,
                ButtonBLoc = TamberLang.GetTranslator(confirmationBackButtonTranslation),
            });
    }

    TamberLangTranslator GetConfirmation()
    {
        if (ChangesLeft > 0 || Settings is not { } settings) return TamberLang.GetTranslator(confirmationDescriptionTranslation);
        // In a sentence, "1 week" reads better than "7d".
        var time = TimeElement.GenerateTextForTimeSpan(settings.cooldown).ToString();
        return TamberLang.GetTranslator(confirmationStaysTranslation).Bind("time", time);
    }

    protected override void Send(string name, Action<bool> onAnswer) => playerNameChangeController.ProfileSetupComplete(name, onAnswer);

    protected override void OnAccepted()
    {
        var newName = basicInfo.Name;
        base.OnAccepted();
        screenManager!.RequestDialog<PlayerNameChangeSuccessScreen>(screen => screen.Setup(newName));
    }
}

/// <summary>Shows the player's new name after a change.</summary>
public sealed class PlayerNameChangeSuccessScreen : PlayerNameDialog
{
    [Authored] UIButton doneButton = null!;
    [Authored] TamberText newNameLabel = null!;

    [Inject]
    void Listen() => AddExits(doneButton);

    public void Setup(string newName) => newNameLabel.SetLocalisedText(newName);
}
