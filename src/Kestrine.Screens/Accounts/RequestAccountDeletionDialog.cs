namespace Kestrine.Screens.Accounts;

/// <summary>Explains what is lost with an account, and asks for confirmation before it is deleted.</summary>
public sealed class RequestAccountDeletionDialog : UIDialog
{
    const string Confirmation = "delete-account-final-confirmation-";

    [Inject] readonly Signal<DeleteAccount_Event> deleteAccountSignal = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    [Authored] UIButton deleteButton = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] string confirmTitleLoc = Confirmation + "title", confirmDescriptionLoc = Confirmation + "body",
        confirmButtonALoc = Confirmation + "confirm-button", confirmButtonBLoc = Confirmation + "cancel-button";

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        deleteButton.AddListener(DeleteAccount);
    }

    /// <summary>Asks for confirmation. The popup's first button is the most prominent one, so it keeps the account.</summary>
    void DeleteAccount() => popupSignal.Dispatch(new()
    {
        PrefabAsset = gameConfig!.UIConfig.Screens.PopupScreen,
        TitleLoc = TamberLang.GetTranslator(confirmTitleLoc), DescriptionLoc = TamberLang.GetTranslator(confirmDescriptionLoc),
        ButtonALoc = TamberLang.GetTranslator(confirmButtonBLoc), ActionA = () => TryClose(),
        ButtonBLoc = TamberLang.GetTranslator(confirmButtonALoc), ActionB = () => deleteAccountSignal.Dispatch(default),
        ActionBAfterClose = true,
    });
}
