namespace Kestrine.Screens.Popups;

/// <summary>A popup that also shows an error code for customer support.</summary>
public sealed class ErrorPopupScreen : PopupScreen
{
    [Authored] TamberText? ErrorCodeLabel = null;

    public override void Initialise(ShowPopupWithButtonsEvent popup)
    {
        base.Initialise(popup);
        if (!ErrorCodeLabel) return;
        ErrorCodeLabel.Object.Active = popup.ErrorCode != 0;
        if (popup.ErrorCode != 0)
            ErrorCodeLabel.SetLoc(TamberLang.GetTranslator("error-code").Bind("errorCode", $"{popup.ErrorCode}"));
    }
}
